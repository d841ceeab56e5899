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

/// Connects the parts of a story: the conversation, the timeline that moves its actors, and the script table that
/// controls it. It is on the root object of the stage, which has the tag "DialogueRoot". Below that are
/// "SceneFaderCanvas/DialogRoot" with everything on the screen, and "ActorPlayer" with the actors.
class DialogueHelper : public Base {
public:
    static constexpr const char* kTag = "DialogueRoot";

    /// Returns the current story, or null.
    static DialogueHelper* Find(const engine::Scene& scene);

    std::string StartConversation; ///< the conversation with which the story begins
    engine::Handle<BindingItems> bindingItems;
    std::vector<engine::Handle<TimeLineBindings>> timelineBindings;
    engine::Handle<stage::Director> playableDirector;
    script::Table L_table; ///< the script table that controls the story
    script::Value args;    ///< passed to its function "Start"

    /// Connects the story with its script table and calls the table's function "Start". The arguments are left out if
    /// they are nil.
    void Init(script::Table table, script::Value startArguments);
    /// Calls a function of the script table with the table and up to three arguments. Does nothing if there is no such
    /// function.
    void CallFunction(const std::string& name, const std::vector<script::Value>& arguments = {}) const;
    void Close() const { CallFunction("Close"); }
    /// Called when the user presses the button to skip. Lets the script table skip, and hides the button.
    void SkipToNextNode() const;
    void ConversationEnd() const { CallFunction("CheckClose"); }
    /// Tells the script table that a variable of the dialogue has changed.
    void OnValueChanged(int value) const;

    // The conversation
    void SetVariable(const std::string& key, const std::string& value) { GetSequencer().SetVariable(key, value); }
    /// Sets whether the first click only shows the rest of the line. Otherwise it already continues.
    void SetContinueMode(bool showsRestFirst) { GetSequencer().skips = !showsRestFirst; }
    /// Sets the commands that run when the conversation continues.
    void SetSequenceCode(std::string code) { SequenceCode = std::move(code); }
    void SetTextCentered(bool isCentered) const;
    /// Sets after how many seconds the first answer is chosen for the user; 0 for never.
    void SetTimeOut(int seconds) { GetSequencer().answerSeconds = seconds; }
    /// Blocks the button to continue if `canContinue` is false, and frees it otherwise.
    void SetContinueBlock(bool canContinue) const;
    /// Moves the timeline to a time in seconds, and the conversation to a line unless `entryID` is 0.
    void TimeTravel(float time, int entryID);

    // The timeline
    /// Gives the stage's Director the story's timeline of that name. Without a name, the Director keeps its timeline.
    stage::Director* InitTimeLine(engine::SceneObject* stageObject, const std::optional<std::string>& folder,
                                  const std::optional<std::string>& name, float time);
    /// Finds the tracks for the dialogue and for actors in the timeline, and binds those for the dialogue.
    void InitTracks(stage::Director& director);
    /// Binds the next free actor track to the actor, and sets how shiny his head, body and shirt are.
    void BindingActor(engine::SceneObject* actor, engine::SceneObject* head, engine::SceneObject* body,
                      float headSmoothness, float bodySmoothness, float shirtSmoothness);
    void PauseTimeline() const;
    void ResumeTimeline() const;
    /// Plays another timeline. `stop` also ends the conversation.
    void SwitchTimeline(const std::string& name, bool stop);
    /// Stops the timeline or lets it continue, if it has begun.
    void SwitchTimeline(bool play) const;
    /// Called when the conversation continues: moves the timeline on to the next clip of the dialogue.
    void SkipToNextClips();

    // Cards and tips on the screen
    /// Shows the card that introduces a character, given by its row in the scripts' table "RPNPC". Meanwhile the actor
    /// `name` makes room; when the card is closed, he moves to the place `pos`.
    void ShowActorInfo(int id, const std::string& name, const std::string& pos);
    /// Shows a card with a ChoiceCardHelper. The path is that of its prefab.
    void ShowChoiceCard(const std::string& path);
    /// Shows the name of an actor's skill, given by its row in PlayerTalentList.
    void ShowSkillTips(engine::SceneObject* actor, int talentID) const;
    /// Shows what an actor gains or, with a negative value, loses. The value is the number of arrows, up to 3.
    void ShowTips(engine::SceneObject* actor, const std::string& name, const std::string& des, int value) const;
    /// Blurs the background, or makes it sharp again, within `time` seconds after a delay.
    void ShowBlurPanel(bool active, float time, float delay) const;
    /// Fades the stage out and then destroys it.
    void DestroyStage(engine::SceneObject* stageObject) const;
    void PlayClickSound() const;

    /// "SceneFaderCanvas/DialogRoot", or null.
    engine::SceneObject* DialogRoot() const;
    /// Finds an actor by the name that conversations use.
    engine::SceneObject* FindActor(const std::string& name) const;
    Sequencer& GetSequencer() const { return *sequencer; }

    std::string SequenceCode; ///< see SetSequenceCode

    static void Describe(auto& fields) { fields.Field("StartConversation", &DialogueHelper::StartConversation); }

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnLateFrame() override { functions.L_LateUpdate.Call(); }
    void OnDestroy() override;

private:
    using Tracks = std::vector<stage::Timeline::Track*>;

    /// Lets the actors' camera draw to a texture as large as the screen, which `roleImage` shows.
    void UpdateActorTexture() const;
    /// Gives the Director the timeline at a path. If it is missing, logs an error and leaves the Director without one.
    void SetTimeline(const std::string& path, float time);
    engine::SceneObject* AddPart(const std::string& path) const;
    /// Returns the place for a tip in line with an actor on the screen. `height` is its distance above the centre, as a
    /// share of the height of `roleImage`.
    engine::Vector3 PlaceOver(const engine::SceneObject& actor, float height) const;
    void CloseActorInfo(engine::SceneObject& card, bool hasImage, const std::string& name, const std::string& pos);

    Sequencer* sequencer = nullptr;
    TableFunctions functions;
    std::string storyFolder;
    Tracks dialogTracks;                      ///< tracks of the dialogue
    Tracks actorTracks;                       ///< tracks for actors that are still free
    engine::Handle<stage::Timeline> tracksOf; ///< the timeline that these tracks belong to
};

} // namespace drevan
