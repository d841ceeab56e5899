#pragma once

#include "script/Value.h"
#include "services/Base.h"
#include "services/TableFunctions.h"
#include "stage/motion/Director.h"
#include "tutorial/story/BindingItems.h"
#include "tutorial/story/Sequencer.h"

#include <optional>
#include <string>
#include <vector>

namespace drevan {

/// Holds a story together: the conversation, the timeline that moves its actors, and the script table that owns it. It
/// lies on the top object of the stage, which has the tag "DialogueRoot". Below that are "SceneFaderCanvas/DialogRoot"
/// with all that is shown over the picture, and "ActorPlayer" with the actors.
class DialogueHelper : public Base {
public:
    static constexpr const char* kTag = "DialogueRoot";

    /// Null when no story is told.
    static DialogueHelper* Find(const engine::Scene& scene);

    std::string StartConversation; ///< begins with the story
    engine::Handle<BindingItems> bindingItems;
    std::vector<engine::Handle<TimeLineBindings>> timelineBindings;
    engine::Handle<stage::Director> playableDirector;
    script::Table L_table;
    script::Value args;

    /// The table's function "Start" gets `args` too unless it is nil.
    void Init(script::Table table, script::Value startArguments);
    /// With the table and up to three arguments. Nothing happens when there is no such function.
    void CallFunction(const std::string& name, const std::vector<script::Value>& arguments = {}) const;
    void Close() const { CallFunction("Close"); }
    void SkipToNextNode() const;
    void ConversationEnd() const { CallFunction("CheckClose"); }
    /// For who watches a variable of the dialogue.
    void OnValueChanged(int value) const;

    // The conversation
    void SetVariable(const std::string& key, const std::string& value) { Player().SetVariable(key, value); }
    /// False lets the first click go on, however much of the line is there.
    void SetContinueMode(bool showsRestFirst) { Player().skips = !showsRestFirst; }
    /// It is played when the user goes on.
    void SetSequenceCode(std::string code) { SequenceCode = std::move(code); }
    void SetTextCentered(bool isCentered) const;
    void SetTimeOut(int seconds) { Player().timeOut = seconds; }
    void SetContinueBlock(bool canContinue) const;
    /// The timeline goes to that time, the conversation to that line unless it is 0.
    void TimeTravel(float time, int entryID);

    // The timeline
    /// Puts the story's timeline of that name on the stage's director; without a name that stays as it is.
    stage::Director* InitTimeLine(engine::SceneObject* stageObject, const std::optional<std::string>& folder,
                                  const std::optional<std::string>& name, float time);
    void InitTracks(stage::Director& director);
    /// The next track for actors acts on him. The numbers say how much head, body and shirt shine.
    void BindingActor(engine::SceneObject* actor, engine::SceneObject* head, engine::SceneObject* body,
                      float headSmoothness, float bodySmoothness, float shirtSmoothness);
    void PauseTimeline() const;
    void ResumeTimeline() const;
    /// Plays another one; `stop` ends the conversation.
    void SwitchTimeline(const std::string& name, bool stop);
    /// One that has begun stands still or goes on.
    void SwitchTimeline(bool play) const;
    /// The user goes on: the timeline does, too, with the next thing that is said.
    void SkipToNextClips();

    // What lies over the picture
    void ShowActorInfo(int id, const std::string& name, const std::string& pos);
    void ShowChoiceCard(const std::string& path);
    void ShowSkillTips(engine::SceneObject* actor, int talentID) const;
    void ShowTips(engine::SceneObject* actor, const std::string& name, const std::string& des, int value) const;
    void ShowBlurPanel(bool active, float time, float delay) const;
    void DestroyStage(engine::SceneObject* stageObject) const;
    void PlayClickSound() const;

    /// "SceneFaderCanvas/DialogRoot", or null.
    engine::SceneObject* DialogRoot() const;
    /// By the name that conversations use.
    engine::SceneObject* FindActor(const std::string& name) const;
    Sequencer& Player() const { return *sequencer; }

    std::string SequenceCode;

    static void Describe(auto& fields) { fields.Field("StartConversation", &DialogueHelper::StartConversation); }

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnLateFrame() override { functions.L_LateUpdate.Call(); }
    void OnDestroy() override;

private:
    using Tracks = std::vector<stage::Timeline::Track*>;

    /// The picture of the actors is as large as the screen, also when that has changed.
    void FilmActors() const;
    /// Gives the director the timeline at that path; none, after an error line, when it is missing.
    void SetTimeline(const std::string& path, float time);
    engine::SceneObject* AddPart(const std::string& path) const;
    /// Above somebody's shirt, as shares of the picture of the actors.
    engine::Vector3 PlaceOver(const engine::SceneObject& actor, float height) const;
    void CloseActorInfo(engine::SceneObject& card, bool hasImage, const std::string& name, const std::string& pos);

    Sequencer* sequencer = nullptr;
    TableFunctions functions;
    std::string storyFolder;
    Tracks dialogTracks; ///< what is said
    Tracks actorTracks;  ///< those that nobody acts for yet
    engine::Handle<stage::Timeline> tracksOf;
};

} // namespace drevan
