/*
 * Registers three classes with a script state, so that scripts can drive a story by the same calls
 * as C++ code. The two binding classes hand over their fields through their own Describe, while
 * the helper's functions and fields are listed by hand. The strings are the names that scripts
 * see, so a method can be renamed in C++ as long as its string stays. BindingActor and
 * SwitchTimeline are each registered twice under one name with different parameters.
 */
#include "script/Class.h"
#include "tutorial/story/DialogueHelper.h"

namespace drevan {

void RegisterDialogueHelper(script::State& state)
{
    using Items = BindingItems;
    script::Class<Items> items(state, "BindingItems");
    items.Base<engine::Component>();
    // Describe passes on the fields that the class itself lists, so a field added there reaches
    // scripts without a change here. The helper's own Describe names only StartConversation, which
    // is why its fields are registered one by one below.
    Items::Describe(items);
    script::Class<TimeLineBindings> binding(state, "TimeLineBindings");
    binding.Base<engine::Component>();
    TimeLineBindings::Describe(binding);

    using Helper = DialogueHelper;
    script::Class<Helper> helper(state, "DialogueHelper");
    // The two forms of SwitchTimeline also share their name in C++, so a plain pointer to the
    // method would be ambiguous; each lambda picks one of them by its parameter types.
    helper.Base<Base>()
        .Function("Init", [](Helper& story, script::Table table,
                             script::Value args) { story.Init(std::move(table), std::move(args)); })
        .Function("SetVariable", &Helper::SetVariable)
        .Function("Close", &Helper::Close)
        .Function("SetContinueMode", &Helper::SetContinueMode)
        .Function("SetSequenceCode", &Helper::SetSequenceCode)
        .Function("SetTextCentered", &Helper::SetTextCentered)
        .Function("test", [](const Helper&) {}) // does nothing; scripts may call it
        .Function("TimeTravel", &Helper::TimeTravel)
        .Function("SkipToNextNode", &Helper::SkipToNextNode)
        .Function("CallFunction",
                  [](const Helper& story, const std::string& name, const script::Table& arguments) {
                      // A script gives all arguments in one table, whose elements become separate
                      // arguments: {5, "a"} arrives as 5 and "a".
                      story.CallFunction(name, script::Value(arguments).As<std::vector<script::Value>>());
                  })
        .Function("InitTimeLine", &Helper::InitTimeLine)
        .Function("InitTracks", &Helper::InitTracks)
        .Function("BindingActor", &Helper::BindingActor)
        .Function("BindingActor",
                  [](Helper& story, engine::SceneObject* actor, const engine::Transform& head,
                     const engine::Transform& body, float headSmoothness, float bodySmoothness, float shirtSmoothness) {
                      // This form is for scripts that hold the transforms of head and body. It
                      // takes the object of each and goes through the same method, so both forms
                      // bind alike.
                      story.BindingActor(actor, &head.Object(), &body.Object(), headSmoothness, bodySmoothness,
                                         shirtSmoothness);
                  })
        .Function("PauseTimeline", &Helper::PauseTimeline)
        .Function("ResumeTimeline", &Helper::ResumeTimeline)
        .Function("SetTimeOut", &Helper::SetTimeOut)
        .Function("SwitchTimeline",
                  [](Helper& story, const std::string& name, bool stop) { story.SwitchTimeline(name, stop); })
        .Function("SwitchTimeline", [](const Helper& story, bool play) { story.SwitchTimeline(play); })
        .Function("SkipToNextClips", &Helper::SkipToNextClips)
        .Function("ShowActorInfo", &Helper::ShowActorInfo)
        .Function("ShowChoiceCard", &Helper::ShowChoiceCard)
        .Function("ShowSkillTips", &Helper::ShowSkillTips)
        .Function("ShowTips", &Helper::ShowTips)
        .Function("ShowBlurPanel", &Helper::ShowBlurPanel)
        .Function("SetContinueBlock", &Helper::SetContinueBlock)
        .Function("DestroyStage", &Helper::DestroyStage)
        .Function("ConversationEnd", &Helper::ConversationEnd)
        .Function("PlayClickSound", &Helper::PlayClickSound)
        .Field("L_table", &Helper::L_table)
        .Field("args", &Helper::args)
        .Field("StartConversation", &Helper::StartConversation)
        .Field("timelineBindings", &Helper::timelineBindings)
        .Field("playableDirector", &Helper::playableDirector)
        .Field("bindingItems", &Helper::bindingItems);
}

} // namespace drevan
