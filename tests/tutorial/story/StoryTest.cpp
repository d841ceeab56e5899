/*
 * Leads conversations across a small stage and checks the texts, the objects and the calls that
 * reach the scripts. The fixture registers the conversations, the timeline and the stage as
 * resources, creates the stage and gives its DialogueHelper a script table named Story. Tests then
 * either start a conversation in the sequencer and click through it, or play single commands with
 * PlaySequence. The functions of Story append to the text calls, so its content shows both what
 * was called and in which order. The test of StoryCommand needs none of this and only reads text.
 */
#include "data/ConfigMgr.h"
#include "data/DemoTables.h"
#include "engine/Log.h"
#include "stage/motion/Animation.h"
#include "stage/Prefab.h"
#include "stage/screen/Button.h"
#include "tutorial/story/ChoiceCardHelper.h"
#include "tutorial/story/DialogueHelper.h"
#include "tutorial/story/PlayerInfoHelper.h"
#include "tutorial/story/StoryCommand.h"
#include "tutorial/TutorialNames.h"
#include "ui/PanelStage.h"

#include <gtest/gtest.h>

namespace drevan {
// Declared here by hand, so the parameter and the namespace must agree with the definition, or the
// program doesn't link.
void RegisterSceneObject(script::State& state);
}

using namespace drevan;
using engine::SceneObject;

namespace {

/// A stage with only the parts that stories need.
constexpr const char* kStage = R"(
<Object tag="DialogueRoot">
  <BindingItems continueButton="SceneFaderCanvas/DialogRoot/Continue" menuPanel="SceneFaderCanvas/DialogRoot/Answers"
                subtitleText="SceneFaderCanvas/DialogRoot/Text" tips="SceneFaderCanvas/DialogRoot/Tips"
                roleImage="SceneFaderCanvas/DialogRoot/Actors" playerCamera="ActorPlayer/Camera"/>
  <Sequencer conversations="Talk Film"/>
  <DialogueHelper/>
  <Director timeline="Scene" starts="false"/>
  <Object name="ActorPlayer">
    <Object name="Camera"><Camera/></Object>
    <Object name="Coach" at="0 0 10"><Object name="Body"><Object name="shirt"/></Object><Object name="Head"/></Object>
    <Object name="left" at="-2 0 5"/>
  </Object>
  <Object name="SceneFaderCanvas"><Canvas/><Object name="DialogRoot">
    <Widget size="1280 720"/>
    <Object name="Actors"><Widget size="1280 720"/></Object>
    <Object name="Continue"><Widget/><Button/></Object>
    <Object name="Text"><Widget size="600 200"/><Label/></Object>
    <Object name="Answers">
      <Object name="0"><Widget/><Button/></Object><Object name="1"><Widget/><Button/></Object>
      <Object name="2"><Widget/><Button/></Object>
    </Object>
    <Object name="Tips">
      <Clip name="TipsUp" length="9"/><Clip name="TipsDown" length="9"/>
      <Object><Object><Label/></Object><Object><Object><Label/></Object>
        <Object><CanvasSelectorGroup/><Object/><Object/><Object/></Object></Object></Object>
    </Object>
  </Object></Object>
</Object>)";

/// A conversation; docs/tutorials.md explains the format.
constexpr const char* kTalk = R"xml(<Conversation title="Talk">
  <Line id="1" actor="Coach" text="One" do="SwitchLight(Coach, true); OnEnd(ShowTips(2, Coach, Pass, 1));"/>
  <Line id="2" actor="Coach" text="Two" do="CallLuaFunction(Record, a, b)">
    <Answer text="Shy" to="3" when="shy=yes"/><Answer text="Yes" to="3"/><Answer text="No" to="0"/>
  </Line>
  <Line id="3" text="Three"/>
</Conversation>)xml";

// The starts at 0, 2 and 5 s are the places where continuing can take the timeline. Tracks A and B
// are given to actors, whose names they then take.
constexpr const char* kTimeline = R"(<Timeline length="10">
  <Track name="Dialogue"><Track name="Speak Track">
    <Movement start="0"/><Movement start="2"/><Movement start="5"/></Track></Track>
  <Track name="Actor"><Track name="A"/><Track name="B"/></Track>
</Timeline>)";

class StoryTest : public testing::Test, public PanelStage {
protected:
    StoryTest()
    {
        ConfigMgr::Instance().ReadBinDone(DemoTables());
        RegisterSceneObject(*scripts);
        AddTutorialNames(engine);
        // The stage names Talk, Film and Scene in its markup, so they are added before it is
        // loaded.
        engine.resources.Add("Talk", kTalk);
        engine.resources.Add("Film",
                             "<Conversation title='Film' continue='never'><Line id='1'/><Line id='2'/></Conversation>");
        engine.resources.Add("Scene", kTimeline);
        engine.resources.Add("Stage", kStage);
        SceneObject& root = engine.resources.Load<stage::Prefab>("Stage")->Instantiate();
        story = root.GetComponent<DialogueHelper>();
        // Record joins its arguments with commas and adds a space, so Record(a, b) leaves "a,b "
        // in calls. CheckClose leaves "end" when a conversation is over. Both take the table
        // itself as their first argument, which isn't recorded.
        scripts->Run("calls = '' Story = {CheckClose = function(self) calls = calls .. 'end' end, "
                     "Record = function(self, ...) calls = calls .. table.concat({...}, ',') .. ' ' end}",
                     "test");
        story->Init(scripts->Globals().Get<script::Table>("Story"), {});
        Frames(1);
    }

    std::string Calls() const { return scripts->Globals().Get<std::string>("calls"); }
    // The name must belong to a part of the stage, as the result of Find is used without a check.
    // Inactive parts are found too.
    SceneObject& Part(std::string_view name) const { return *story->DialogRoot()->Find(name); }
    void ClickOn(std::string_view name)
    {
        engine.Get<stage::Pointer>().Click(Part(name));
        Frames(2);
    }
    const std::string& Text() const { return Part("Text").GetComponent<stage::Label>()->text; }

    DialogueHelper* story;
};

} // namespace

TEST(StoryCommandTest, BracketsKeepTheirCommasAndSemicolons)
{
    // Commas and semicolons only separate at the outer level: B gets the single parameter
    // "OnEnd(C(3; 4), D())". A command without brackets, with an open bracket or followed by
    // another without a semicolon gives nothing. After a surplus bracket only that command is
    // lost, and reading continues behind the semicolon with B(2).
    const std::pair<const char*, std::vector<std::vector<std::string>>> kCases[] = {
        {"Shake", {}},
        {"Shake()", {{"Shake"}}},
        {" A(1, 2) ; B(OnEnd(C(3; 4), D())) ;;", {{"A", "1", "2"}, {"B", "OnEnd(C(3; 4), D())"}}},
        {"A(1; B(2)", {}},
        {"A(1)); B(2)", {{"B", "2"}}},
        {"A(1) B(2)", {}},
    };
    const engine::LogCapture log;
    for (const auto& [text, expected] : kCases) {
        std::vector<std::vector<std::string>> read;
        for (const StoryCommand& command : StoryCommand::ReadAll(text)) {
            // The name is put before the parameters, so that one list can be compared for each
            // command.
            read.push_back(command.parameters);
            read.back().insert(read.back().begin(), command.name);
        }
        EXPECT_EQ(read, expected) << text;
    }
    // One error for each of the four faulty texts. The empty commands at the end of the third text
    // are no error.
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 4);
}

TEST_F(StoryTest, ClicksAndAnswersLeadThroughAConversation)
{
    story->GetSequencer().StartConversation("Talk");
    Frames(2);
    EXPECT_EQ(Text(), "[NoDefine]One"); // the tables have no text with the key "One"
    // What stands in OnEnd is kept here while the line is shown. Leaving the line plays it, after
    // which SequenceCode is empty.
    EXPECT_EQ(story->SequenceCode, "ShowTips(2, Coach, Pass, 1)");
    EXPECT_GE(Part("Text").GetComponent<stage::Label>()->letters, 0) << "the letters appear one by one";
    ClickOn("Continue"); // shows the rest of the line
    EXPECT_EQ(Part("Text").GetComponent<stage::Label>()->letters, -1);
    EXPECT_EQ(Text(), "[NoDefine]One");
    story->SetContinueMode(false);
    ClickOn("Continue");
    EXPECT_EQ(story->SequenceCode, "");
    EXPECT_EQ(Text(), "[NoDefine]Two");
    EXPECT_EQ(Calls(), "a,b ");
    // The answers are checked a second after the text has appeared. Shy keeps its place as number
    // 0 although it is hidden, so Yes is number 1.
    Wait(1);
    EXPECT_FALSE(Part("Answers/0").IsActive()); // the variable "shy" isn't set
    EXPECT_EQ(Part("Answers/1").GetComponent<stage::Button>()->title, "[NoDefine]Yes");
    ClickOn("Answers/1");
    EXPECT_EQ(Text(), "[NoDefine]Three");
    ClickOn("Continue"); // one click is enough since SetContinueMode
    EXPECT_EQ(Calls(), "a,b end");

    story->SetVariable("shy", "yes");
    story->SetTimeOut(2);
    story->GetSequencer().StartConversation("Talk");
    Frames(2);
    story->TimeTravel(0, 2);
    Wait(1);
    EXPECT_TRUE(Part("Answers/0").IsActive());
    Wait(2);
    EXPECT_EQ(Text(), "[NoDefine]Three");
}

TEST_F(StoryTest, AFilmContinuesByItself)
{
    story->GetSequencer().StartConversation("Film");
    // The film has two lines without text and allows no click. It must still be running after 2.8
    // s and be over after 6.2 s.
    Wait(2.8);
    EXPECT_FALSE(Part("Continue").IsActive());
    EXPECT_EQ(Calls(), "");
    Wait(3.4);
    EXPECT_EQ(Calls(), "end");
}

TEST_F(StoryTest, ContinuingAdvancesTheTimeline)
{
    stage::Director& director = *story->InitTimeLine(&story->Object(), "", "", 0);
    story->InitTracks(director);
    story->SwitchTimeline(false); // has no effect before the timeline has begun
    EXPECT_EQ(director.speed, 1);
    director.Play();
    Wait(1);
    story->SwitchTimeline(false);
    EXPECT_EQ(director.speed, 0);
    // The timeline stands near 1 s. Two clicks are used up by notSkip, the third goes to the clip
    // at 2 s and the fourth to the one at 5 s; the fifth finds no later clip and stays. Each of
    // them also sets the speed to 1, so a stopped timeline runs again.
    story->bindingItems->notSkip = 2; // the first two of these clicks don't move the timeline
    for (const double time : {1.0, 1.0, 2.0, 5.0, 5.0}) {
        story->SkipToNextClips();
        EXPECT_NEAR(director.Time(), time, 0.05);
        EXPECT_EQ(director.speed, 1);
    }
    SceneObject &first = engine.scene.Create("First"), &second = engine.scene.Create("Second");
    // The first actor is bound twice but must keep its track; otherwise it would take the one of
    // the second.
    for (SceneObject* actor : {&first, &second, &first})
        story->BindingActor(actor, nullptr, nullptr, 0, 0, 0);
    EXPECT_EQ(director.timeline->tracks[1]->tracks[0]->name, "First");
    EXPECT_EQ(director.timeline->tracks[1]->tracks[1]->name, "Second");
}

TEST_F(StoryTest, TipsShowWhatSomebodyGainsOrLoses)
{
    Render();
    struct {
        int value, arrows;
        float height; ///< of the tip above the middle of the screen, as a share of the screen's height
        const char* clip;
    } const kCases[] = {{-2, 2, -0.15f, "TipsDown"}, {3, 3, -0.2f, "TipsUp"}};
    // The sign chooses the animation and the place, the amount the number of arrows: -2 shows two
    // arrows and TipsDown at -0.15 * 720 = -108, while 3 shows three arrows and TipsUp at -144.
    for (const auto& [value, arrows, height, clip] : kCases) {
        // A tip of kind 2 shows how much a value has changed.
        story->GetSequencer().PlaySequence(fmt::format("ShowTips(2, Coach, Pass, {})", value));
        // These parts have no names, so they are reached by their order in kStage. The object
        // found here carries the CanvasSelectorGroup and has three children, the arrows.
        const SceneObject& group = *Part("Tips").Children()[0]->Children()[1]->Children()[1];
        EXPECT_EQ(std::ranges::count_if(group.Children(), [](const auto& child) { return child->IsActive(); }), arrows);
        EXPECT_NEAR(Part("Tips").transform.LocalPosition().y, height * 720, 0.1f);
        EXPECT_TRUE(Part("Tips").GetComponent<stage::Animation>()->IsPlaying(clip));
    }
}

TEST_F(StoryTest, CommandsMoveTheStage)
{
    const SceneObject& coach = *story->FindActor("Coach");
    // The coach begins at a depth of 10, so the value 3.8 can only come from this command.
    story->GetSequencer().PlaySequence("SwitchLight(Coach, true)");
    EXPECT_EQ(coach.transform.LocalPosition().z, 3.8f); // nearer to the camera than dark actors
    EXPECT_EQ(coach.Find("Body/shirt")->layer, 13);     // the layer of what is lit
    // The first name says where to go and the second who goes: the coach walks to x = -2, the
    // place of left. Halfway through the 0.4 s he must still be on his way, and at the end stand
    // exactly there.
    story->GetSequencer().PlaySequence("SwitchLight(Coach, false, 1, 2); MoveTo(left, Coach, 0.4)");
    EXPECT_EQ(coach.Find("Head")->layer, 12); // the layer of what is in the dark
    Wait(0.2);
    EXPECT_GT(coach.transform.LocalPosition().x, -2);
    Wait(0.4);
    EXPECT_EQ(coach.transform.LocalPosition().x, -2);

    story->GetSequencer().PlaySequence("Shake(0.5)");
    float farthest = 0;
    // A single frame may happen to lie near the middle, so the largest distance of twelve frames
    // is measured.
    for (int i = 0; i < 12; ++i) {
        Frames(1);
        farthest = std::max(farthest, story->DialogRoot()->transform.LocalPosition().Length());
    }
    EXPECT_GT(farthest, 0.5f);
    EXPECT_LE(farthest, 2);
    Wait(0.3);
    // The shaking must leave no offset behind, however small, or repeated commands would make the
    // dialogue drift away.
    EXPECT_EQ(story->DialogRoot()->transform.LocalPosition(), engine::Vector3());
}

TEST_F(StoryTest, ACardIntroducesSomebody)
{
    // These functions replace the tables and note the name of each one that is asked. RPNPC gives
    // back the id as the PlayerID, in the form of a text.
    scripts->Run(R"(
        asked = ""
        ConfigMgr = {
            GetLineForCS = function(id, name)
                asked = asked .. name .. " "
                return name == "RPNPC" and {NPCName = "Sami", PlayerID = id .. ""} or {BaseStat = 71.5, Role = {1, 2}}
            end,
            GetValueForCS = function() return "crest_1" end,
        })",
                 "test");
    engine.resources.Add("Card", "<Object><PlayerInfoHelper Name='Name' Power='Power' Position='Position'/>"
                                 "<Object name='Name'><Label/></Object><Object name='Power'><Label/></Object>"
                                 "<Object name='Position'><Label/></Object></Object>");
    SceneObject& card = engine.resources.Load<stage::Prefab>("Card")->Instantiate();
    auto& info = *card.GetComponent<PlayerInfoHelper>();
    // The limit lies between these two ids: 4999 is looked up in PlayerDiy, 5000 in PlayerBasic.
    // The collected names prove which table was asked.
    EXPECT_FALSE(info.Init(4999, "none")); // a player whom a user has made
    EXPECT_FALSE(info.Init(5000, "none")); // a player who comes with the game
    EXPECT_EQ(scripts->Globals().Get<std::string>("asked"), "RPNPC PlayerDiy RPNPC PlayerBasic ");
    EXPECT_EQ(card.Find("Power")->GetComponent<stage::Label>()->text, "71.5");
    EXPECT_TRUE(card.Find("Position")->GetComponent<stage::Label>()->text.ends_with("  "));

    int closed = 0;
    info.SetCallback([&] { ++closed; });
    Wait(2);
    info.Close(); // has no effect in the first two seconds
    EXPECT_EQ(closed, 0);
    // Two frames more are enough to pass the limit of two seconds, after which Close calls back
    // exactly once.
    Frames(2);
    info.Close();
    EXPECT_EQ(closed, 1);

    // If a card can't be loaded, the user must still be able to continue.
    const engine::LogCapture log;
    story->ShowActorInfo(1, "Coach", "left");
    EXPECT_TRUE(Part("Continue").GetComponent<stage::Button>()->isUsable);
    EXPECT_GT(log.Count(engine::LogLevel::Error), 0);
}

TEST_F(StoryTest, AChoiceGoesToTheScripts)
{
    engine.resources.Add("Choice", "<Object><ChoiceCardHelper storyID='11 12' playerID='5 6'/></Object>");
    SceneObject& card = engine.resources.Load<stage::Prefab>("Choice")->Instantiate();
    auto& choice = *card.GetComponent<ChoiceCardHelper>();
    choice.dialogueHelper = story;
    // Record takes the place of the function that a choice calls, so its arguments end up in
    // calls.
    scripts->Run("Story.UpdateStoryByID = Story.Record", "test");
    // Counts from 0 and takes the same place in both lists: the second story is 12 and the second
    // player 6.
    choice.Select(1);
    EXPECT_EQ(Calls(), "12,6 ");
}

/// A conversation that is cut off or changed anywhere must be reported or played, and never stop the program.
TEST_F(StoryTest, SurvivesDamagedConversations)
{
    const std::string good = kTalk;
    const engine::LogCapture log;
    const auto play = [&](const std::string& text) {
        const auto conversation = engine::Asset<Conversation>(Conversation::Read({"Talk", text}));
        // Text that can't be read gives no conversation, and there is nothing to play.
        if (!conversation) return;
        // The damage may have hit the title, so it is set to one by which StartConversation finds
        // the conversation.
        conversation->title = "Wrong";
        story->GetSequencer().conversations = {conversation};
        story->GetSequencer().StartConversation("Wrong");
        // With a time limit, a line with answers can't hold up the rounds below, in which only
        // Click is called.
        story->SetTimeOut(1);
        for (int i = 0; i < 8; ++i) {
            Frames(1, 1);
            story->GetSequencer().Click();
        }
        story->GetSequencer().StopConversation();
    };
    // Each position gives five texts: one that ends there, and four in which a zero byte, a digit,
    // a quotation mark or a bracket replaces the character.
    for (size_t i = 0; i < good.size(); ++i) {
        play(good.substr(0, i));
        for (const char wrong : {'\0', '9', '"', ')'}) {
            std::string changed = good;
            changed[i] = wrong;
            play(changed);
        }
    }
    // Many of the texts are faulty, so a short log would mean that damage went unnoticed.
    EXPECT_GT(log.Count(engine::LogLevel::Error), 100);
}
