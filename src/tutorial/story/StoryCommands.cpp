/*
 * Carries out the commands of a sequence on the current story. Run looks up the name in a table
 * and calls the function beside it with the story and the command. These functions read their
 * parameters by position, and many only pass them on to the story, while others move, animate or
 * light the actors themselves. A command that can't be carried out is logged and the sequence goes
 * on. A new command needs an entry in the table.
 */
#include "engine/Engine.h"
#include "services/LTLocalization.h"
#include "services/SoundManager.h"
#include "services/Util.h"
#include "stage/motion/Animation.h"
#include "stage/motion/Tween.h"
#include "tutorial/story/DialogueHelper.h"
#include "tutorial/story/StoryCommand.h"

#include <algorithm>

namespace drevan {

using engine::SceneObject;
using engine::Vector3;

namespace {

using Parameters = const StoryCommand&;

// The name is that of an object directly below "ActorPlayer", which isn't looked up in the same
// way as the names given to FindActor.
SceneObject* OnStage(const DialogueHelper& story, const std::string& actor)
{
    return story.Object().Find("ActorPlayer/" + actor);
}

void CallLuaFunction(DialogueHelper& story, Parameters command)
{
    std::vector<script::Value> arguments(command.parameters.begin(), command.parameters.end());
    if (arguments.empty()) return;
    // The first parameter is the function's name and isn't passed on. Of "f, a, b, c, d" the
    // function f gets a, b and c, and each of them as text, even if it looks like a number.
    arguments.erase(arguments.begin());
    if (arguments.size() > 3) arguments.resize(3);
    // CallFunction would silently do nothing, so a misspelt name is reported here.
    if (!story.L_table.Get<script::Function>(command.Text(0)))
        return engine::Log::Error("The story's script has no function {}", command.Text(0));
    story.CallFunction(command.Text(0), arguments);
}

/// Moves an actor to a place on the stage, at once or within some seconds.
void MoveTo(DialogueHelper& story, Parameters command)
{
    const SceneObject* place = story.Object().FindBelow(command.Text(0));
    SceneObject* actor = story.FindActor(command.Text(1));
    if (!place || !actor)
        return engine::Log::Error("{} can't move to {}: the actor or the place is missing", command.Text(1),
                                  command.Text(0));
    // The place may have another parent than the actor. Its world position is therefore converted
    // to the space of the actor's parent, in which both the tween and SetLocalPosition work.
    const Vector3 to =
        actor->Parent() ? actor->Parent()->transform.ToLocal(place->transform.Position()) : place->transform.Position();
    auto& tweens = story.GetEngine().Get<stage::Tweens>();
    // An earlier movement would otherwise go on pulling the actor away from the new place.
    tweens.EndAll(*actor);
    // A duration that was left out is 0, which moves the actor at once.
    const auto seconds = command.As<float>(2);
    if (seconds > 0)
        tweens.Move(*actor, to, seconds);
    else
        actor->transform.SetLocalPosition(to);
}

void PlayAction(DialogueHelper& story, Parameters command)
{
    const SceneObject* actor = OnStage(story, command.Text(0));
    bool isPlayed = false;
    // Body and head have animations of their own. It is enough if one of them knows the action; an
    // error is logged only if neither does.
    for (const char* part : {"Body", "Head"})
        if (auto* animator = Util::Get<stage::Animation>(actor, part); animator && animator->Play(command.Text(1))) {
            animator->Advance(0, 0);
            isPlayed = true;
        }
    if (!isPlayed) engine::Log::Error("{} can't play {}", command.Text(0), command.Text(1));
}

/// Shakes everything on the story's screen.
void Shake(DialogueHelper& story, Parameters command)
{
    SceneObject* root = story.DialogRoot();
    if (!root) return;
    const Vector3 origin = root->transform.LocalPosition();
    const auto given = command.As<float>(1);
    // An amplitude of 0, given or left out, becomes 2.
    const float amplitude = given == 0 ? 2 : given;
    // The values are captured by copy because the tween runs after this function has returned.
    const auto move = [=](float) {
        Vector3 offset; // a random point within a sphere
        // Points in the corners of the cube are drawn again. The sphere fills about 52 % of the
        // cube, so this takes about two tries on average.
        do
            offset = {Util::Randomf(-1, 1), Util::Randomf(-1, 1), Util::Randomf(-1, 1)};
        while (offset.Length() > 1);
        // Each offset is added to the starting position and not to the last one, so the steps
        // don't add up.
        root->transform.SetLocalPosition(origin + offset * amplitude);
    };
    stage::Tween& tween = story.GetEngine().Get<stage::Tweens>().Add(std::max(command.As<float>(0), 0.0f), move);
    tween.SetTarget(*root);
    tween.onComplete = [root] { root->transform.SetLocalPosition({}); };
}

void ShowTips(DialogueHelper& story, Parameters command)
{
    constexpr int kSkill = 1, kValue = 2;
    const std::string name = command.Text(1);
    // The kind decides what the parameter after the name means: the number of a talent for 1, the
    // key of a text for 2. Other kinds show nothing.
    const auto kind = command.As<int>(0);
    if (kind == kSkill) story.ShowSkillTips(story.FindActor(name), command.As<int>(2));
    if (kind == kValue)
        story.ShowTips(story.FindActor(name), LTLocalization::GetText("Actor_" + name),
                       LTLocalization::GetText(command.Text(2)), command.As<int>(3));
}

void SwitchBacksound(DialogueHelper& story, Parameters command)
{
    if (SoundManager* sounds = story.SoundManager()) sounds->SwitchBacksound(command.Text(0));
}

/// Moves a speaking actor a step forward into the light, or back again.
void SwitchLight(DialogueHelper& story, Parameters command)
{
    constexpr int kDark = 12, kLight = 13; ///< layers
    SceneObject* actor = OnStage(story, command.Text(0));
    if (!actor) return engine::Log::Error("{} isn't on the stage", command.Text(0));
    const bool isLit = command.IsTrue(1);
    Vector3 place = actor->transform.LocalPosition();
    // Only the depth changes, by half a unit, so the actor keeps his place across the stage.
    // Anything but "true" counts as dark.
    place.z = isLit ? 3.8f : 4.3f;
    actor->transform.SetLocalPosition(place);
    // The last two parameters replace the light layer of the head and of the body. "Coach, true,
    // 15" puts the head on 15 and the body on 13; in the dark both go to 12, whatever was given.
    for (const auto& [part, layer] :
         {std::pair("Head", command.As<int>(2, kLight)), {"Body", command.As<int>(3, kLight)}})
        if (SceneObject* object = actor->Find(part)) Util::ChangeTransLayer(*object, isLit ? layer : kDark);
}

void SwitchTimeline(DialogueHelper& story, Parameters command)
{
    // The first parameter is either a switch or a name, so a timeline called "true" or "false"
    // can't be reached by this command. The second counts only with a name.
    const std::string what = command.Text(0);
    if (what == "true" || what == "false")
        story.SwitchTimeline(what == "true");
    else
        story.SwitchTimeline(what, command.IsTrue(1));
}

using Story = DialogueHelper;
// Names have to match exactly, including upper and lower case. The lambdas capture nothing, as
// they are stored as plain function pointers. OnEnd gets its whole sequence as one parameter and
// only stores it; it runs when the conversation continues.
constexpr std::pair<std::string_view, void (*)(Story&, Parameters)> kCommands[] = {
    {"CallLuaFunction", CallLuaFunction},
    {"MoveTo", MoveTo},
    {"NotSkip", [](Story& story, Parameters command) { story.bindingItems->notSkip = command.As<int>(0); }},
    {"OnEnd", [](Story& story, Parameters command) { story.SetSequenceCode(command.Text(0)); }},
    {"PlayAction", PlayAction},
    {"SetContinueBlock", [](Story& story, Parameters command) { story.SetContinueBlock(command.IsTrue(0)); }},
    {"SetTextCentered", [](Story& story, Parameters command) { story.SetTextCentered(command.IsTrue(0)); }},
    {"Shake", Shake},
    {"ShowActorInfo",
     [](Story& story, Parameters command) {
         story.ShowActorInfo(command.As<int>(0), command.Text(1), command.Text(2));
     }},
    {"ShowBlurPanel",
     [](Story& story, Parameters command) {
         story.ShowBlurPanel(command.IsTrue(0), command.As<float>(1), command.As<float>(2));
     }},
    {"ShowChoiceCard", [](Story& story, Parameters command) { story.ShowChoiceCard(command.Text(0)); }},
    {"ShowTips", ShowTips},
    {"SwitchBacksound", SwitchBacksound},
    {"SwitchLight", SwitchLight},
    {"SwitchTimeline", SwitchTimeline},
    {"TimeTravel",
     [](Story& story, Parameters command) { story.TimeTravel(command.As<float>(0), command.As<int>(1)); }},
};

} // namespace

void StoryCommand::Run(const engine::Scene& scene) const
{
    DialogueHelper* story = DialogueHelper::Find(scene);
    // The name is checked first, so an unknown command is reported as such even if no story is
    // running.
    const auto command = std::ranges::find(kCommands, name, [](const auto& known) { return known.first; });
    if (command == std::end(kCommands))
        engine::Log::Error("There is no story command {}", name);
    else if (story)
        command->second(*story, *this);
    else
        engine::Log::Error("{}: no story is running", name);
}

} // namespace drevan
