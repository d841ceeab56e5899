/*
 * Runs a story's dialogue by tying a conversation sequencer, a timeline and a script table to the
 * parts of the screen. OnCreate sets up the sequencer, whose callbacks lead back here;
 * InitTimeLine chooses the director and collects its tracks, and BindingActor then hands out the
 * actor tracks. A request to continue arrives in SkipToNextClips, which runs pending commands,
 * moves the timeline to its next dialogue clip and lets it run again. Cards and tips appear on
 * top: an actor's card can borrow the shared role image and gives it back when it closes.
 */
#include "tutorial/story/DialogueHelper.h"

#include "data/ConfigMgr.h"
#include "data/MatchSetting.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "services/ColorConst.h"
#include "services/LTLocalization.h"
#include "services/ResourceManager.h"
#include "services/SoundManager.h"
#include "services/Util.h"
#include "stage/Graphics.h"
#include "stage/MeshRenderer.h"
#include "stage/motion/Animation.h"
#include "stage/motion/Tween.h"
#include "stage/Prefab.h"
#include "stage/screen/Blur.h"
#include "stage/screen/Button.h"
#include "stage/screen/Canvas.h"
#include "stage/screen/Image.h"
#include "stage/sound/AudioSource.h"
#include "tutorial/story/ChoiceCardHelper.h"
#include "tutorial/story/PlayerInfoHelper.h"
#include "ui/PanelManager.h"
#include "ui/widgets/CanvasSelector.h"

#include <algorithm>
#include <cmath>

namespace drevan {

using engine::SceneObject;
using engine::Vector3;
using stage::Director;
using stage::Timeline;

namespace {

/// Inserts the object among the parent's children at an index. Later children are drawn over it.
void InsertChild(SceneObject& object, SceneObject& parent, size_t index)
{
    // The object joins at the end, and the children that belong after it are then taken off and
    // added again. With children A, B, C and index 1, B and C are added again, which gives A,
    // object, B, C.
    object.SetParent(&parent, false);
    // The list is a copy because changing parents alters Children() during the loop.
    std::vector<SceneObject*> after;
    for (const auto& child : parent.Children())
        if (child.get() != &object) after.push_back(child.get());
    // An index beyond the end is cut to the number of siblings, so nothing moves and the object
    // stays last.
    after.erase(after.begin(), after.begin() + std::ptrdiff_t(std::min(index, after.size())));
    for (SceneObject* child : after) {
        child->SetParent(nullptr, false);
        child->SetParent(&parent, false);
    }
}

void SetUsable(const BindingItems::Part& part, bool on)
{
    if (auto* button = part ? part->GetComponent<stage::Button>() : nullptr) button->isUsable = on;
}

/// Follows a path of child indices from the object. Returns null if there is no such descendant.
SceneObject* ChildAt(const SceneObject* object, std::initializer_list<size_t> path)
{
    SceneObject* found = nullptr;
    for (const size_t index : path) {
        if (!object || index >= object->Children().size()) return nullptr;
        object = found = object->Children()[index].get();
    }
    // An empty path gives null, not the object itself.
    return found;
}

void SetText(const SceneObject* object, const std::string& text)
{
    if (auto* label = object ? object->GetComponent<stage::Label>() : nullptr) label->text = text;
}

} // namespace

DialogueHelper* DialogueHelper::Find(const engine::Scene& scene)
{
    // Returns null both when no object has the tag and when the tagged one lacks this component.
    const SceneObject* root = scene.FindByTag(kTag);
    return root ? root->GetComponent<DialogueHelper>() : nullptr;
}

void DialogueHelper::OnCreate()
{
    // Both components are added if the object has none, so the other methods can use these two
    // without a check once OnCreate has run.
    bindingItems = &ComponentOf<BindingItems>(Object());
    sequencer = &ComponentOf<Sequencer>(Object());
    sequencer->onContinue = [this] { SkipToNextClips(); };
    sequencer->onEnd = [this] { ConversationEnd(); };
    // The order of the components matters: InitTracks uses the first for animation tracks and the
    // second for speech.
    for (TimeLineBindings* binding : Object().GetComponents<TimeLineBindings>())
        timelineBindings.emplace_back(binding);
    if (auto* voice = Object().FindComponent<stage::AudioSource>("Voice"))
        voice->volume = MatchSetting::Instance().MusicMode ? 1 : 0;
    if (const SceneObject* screen = DialogRoot()) PanelManager::ScreenAdaption(*screen);
    if (auto* canvas = Object().FindComponent<stage::Canvas>("SceneFaderCanvas"))
        canvas->camera = Util::StageCamera(Object().GetScene());
}

void DialogueHelper::OnStart()
{
    if (!StartConversation.empty()) sequencer->StartConversation(StartConversation);
    if (auto* button = bindingItems->skipButton ? bindingItems->skipButton->GetComponent<stage::Button>() : nullptr)
        button->onClick = [this] { SkipToNextNode(); };
    // The arrow is optional, so whatever doesn't depend on it has to be set up above this line.
    if (!bindingItems->arrow) return;
    SceneObject& arrow = *bindingItems->arrow;
    stage::Tween& bob =
        GetEngine().Get<stage::Tweens>().Move(arrow, arrow.transform.LocalPosition() - Vector3{0, 3, 0}, 0.3f);
    bob.ease = stage::Ease::InOutQuad;
    bob.loops = -1;
    bob.loop = stage::Loop::BackAndForth;
}

void DialogueHelper::OnFrame()
{
    // Runs each frame, which is how the picture of the actors follows a change of the screen size.
    UpdateActorTexture();
    functions.L_Update.Call();
}

void DialogueHelper::UpdateActorTexture() const
{
    stage::Camera* camera = bindingItems->playerCamera.Get();
    const SceneObject* shown = bindingItems->roleImage ? &bindingItems->roleImage->Object() : nullptr;
    auto* image = shown ? shown->GetComponent<stage::Image>() : nullptr;
    const auto& graphics = GetEngine().Get<stage::Graphics>();
    const int width = graphics.ScreenWidth(), height = graphics.ScreenHeight();
    // Stops here if the target already has the size of the screen, so a new texture is made only
    // the first time and after a resize.
    if (!camera || !image || (camera->target && camera->target->Size() == std::pair(width, height))) return;
    camera->target = engine::Asset<stage::Texture>::Make(width, height);
    // The camera's target is also the texture of this material, so the image shows what the camera
    // draws. Both have to be replaced together.
    const auto material = engine::Asset<stage::Material>::Make("Flat", engine::Colour(), camera->target);
    material->blend = stage::Blend::Transparent;
    image->sprite = engine::Asset<stage::Sprite>::Make(material, engine::Vector2{float(width), float(height)},
                                                       stage::Rect{{0, 0}, {1, 1}}, stage::Sprite::Border());
}

void DialogueHelper::OnDestroy()
{
    // Without OnCreate, bindingItems is still null.
    if (bindingItems && bindingItems->menuPanel)
        for (stage::Button* button : bindingItems->menuPanel->GetComponentsBelow<stage::Button>()) {
            button->sprite = button->pressed = button->disabled = button->selected = {};
            if (auto* image = button->Object().GetComponent<stage::Image>()) image->sprite = {};
        }
    // The script's function has to run before the table and the arguments are released below, as
    // it may still use them.
    functions.L_OnDestroy.Call();
    functions = {};
    L_table = {};
    args = {};
}

// The script table

void DialogueHelper::Init(script::Table table, script::Value startArguments)
{
    // The table and arguments are stored before Start runs, so a script that calls back into this
    // object from there finds L_table set.
    args = std::move(startArguments);
    L_table = std::move(table);
    functions = {L_table, Object()};
    functions.Start(L_table, args);
}

void DialogueHelper::CallFunction(const std::string& name, const std::vector<script::Value>& arguments) const
{
    // The table itself goes first, as a script method expects, followed by up to three arguments.
    // A longer list calls nothing.
    const auto function = L_table.Get<script::Function>(name);
    switch (arguments.size()) {
    case 0: function.Call(L_table); break;
    case 1: function.Call(L_table, arguments[0]); break;
    case 2: function.Call(L_table, arguments[0], arguments[1]); break;
    case 3: function.Call(L_table, arguments[0], arguments[1], arguments[2]); break;
    default: break;
    }
}

void DialogueHelper::SkipToNextNode() const
{
    // The button is hidden after the call, so the user can't skip again until something shows it.
    CallFunction("SkipToNextNode");
    if (bindingItems->skipButton) bindingItems->skipButton->SetActive(false);
}

void DialogueHelper::OnValueChanged(int value) const
{
    // There is no table before Init and after OnDestroy, and changes are then ignored. The value
    // goes only to the log; UpdateData gets no number.
    if (!L_table) return;
    CallFunction("UpdateData");
    engine::Log::Info("Number of credits changed to: {}", value);
}

// The conversation

void DialogueHelper::SetTextCentered(bool isCentered) const
{
    if (bindingItems->subtitleText)
        bindingItems->subtitleText->across = isCentered ? stage::Align::Middle : stage::Align::Start;
}

void DialogueHelper::SetContinueBlock(bool canContinue) const
{
    if (bindingItems->block) bindingItems->block->SetActive(!canContinue);
}

void DialogueHelper::TimeTravel(float time, int entryID)
{
    if (playableDirector) playableDirector->SetTime(time);
    // Line ids start above 0, so 0 can mean that the conversation stays where it is and only the
    // timeline moves.
    if (entryID != 0) sequencer->GoTo(entryID);
}

// The timeline

void DialogueHelper::SetTimeline(const std::string& path, float time)
{
    // Callers must have checked playableDirector, which is used below without a test.
    const AnyAsset found = ResManager() ? ResManager()->LoadCanvasAsset(path + ".playable") : AnyAsset();
    const auto* timeline = std::get_if<engine::Asset<Timeline>>(&found);
    // A missing timeline is logged but still replaces the old one: the director ends up with none,
    // and InitTracks leaves both track lists empty.
    if (!timeline) engine::Log::Error("There is no timeline {}", path);
    playableDirector->Stop();
    playableDirector->speed = 1; // the previous timeline may have stopped itself
    playableDirector->timeline = timeline ? *timeline : engine::Asset<Timeline>();
    playableDirector->SetTime(time);
    // Must come after the assignment of the timeline, because the tracks are read from the
    // director.
    InitTracks(*playableDirector);
}

Director* DialogueHelper::InitTimeLine(SceneObject* stageObject, const std::optional<std::string>& folder,
                                       const std::optional<std::string>& name, float time)
{
    playableDirector = stageObject ? stageObject->GetComponent<Director>() : nullptr;
    // Without a name the director is returned with the timeline it already has, and no tracks are
    // collected.
    if (!playableDirector || name.value_or("").empty()) return playableDirector.Get();
    storyFolder = folder.value_or("");
    // Folder "Arrival" and name "Intro" load "Arrival/Intro.playable". The folder is kept because
    // ShowActorInfo needs it later.
    SetTimeline(storyFolder + "/" + *name, time);
    return playableDirector.Get();
}

void DialogueHelper::InitTracks(Director& director)
{
    // The lists hold plain pointers into a timeline's tracks, so they are emptied before another
    // timeline is taken.
    dialogTracks.clear();
    actorTracks.clear();
    tracksOf = director.timeline.Get();
    if (!tracksOf) return;
    const auto collect = [&](size_t index, std::string_view name, Tracks& tracks) {
        // A group counts only if both its position and its name fit. A timeline with "Actor" first
        // and "Dialogue" second yields no tracks at all.
        if (index >= tracksOf->tracks.size() || tracksOf->tracks[index]->name != name) return;
        for (const auto& track : tracksOf->tracks[index]->tracks)
            tracks.push_back(track.get());
    };
    collect(0, "Dialogue", dialogTracks);
    collect(1, "Actor", actorTracks);

    const auto bind = [&](const Timeline::Track& track, size_t binding) {
        const bool exists = binding < timelineBindings.size() && timelineBindings[binding];
        // A track without a usable target is bound to null, which also replaces an earlier
        // binding.
        director.Bind(track, exists ? timelineBindings[binding]->target.Get() : nullptr);
    };
    for (const Timeline::Track* track : dialogTracks) {
        if (track->name == "Animation Track") bind(*track, 0);
        if (track->name == "Speak Track") bind(*track, 1);
    }
}

void DialogueHelper::BindingActor(SceneObject* actor, SceneObject* head, SceneObject* body, float headSmoothness,
                                  float bodySmoothness, float shirtSmoothness)
{
    // Each call uses up one track: the first actor gets the first track, the second actor the
    // next. Once none are left, an actor is no longer bound, but the materials below are still
    // set.
    if (tracksOf && playableDirector && actor && !actorTracks.empty()) {
        actorTracks.front()->name = actor->name;
        playableDirector->Bind(*actorTracks.front(), actor);
        actorTracks.erase(actorTracks.begin());
    }
    const auto polish = [](const SceneObject* model, const char* part, float smoothness) {
        auto* renderer = Util::Get<stage::MeshRenderer>(model, part);
        // A uniform for shaders that come with a story; those in content/shaders don't have it.
        if (renderer && !renderer->materials.empty()) renderer->Own().Set("_Glossiness", {smoothness});
    };
    polish(head, "head", headSmoothness);
    polish(body, "body", bodySmoothness);
    polish(body, "shirt", shirtSmoothness);
}

void DialogueHelper::PauseTimeline() const
{
    if (playableDirector) playableDirector->Pause();
}

void DialogueHelper::ResumeTimeline() const
{
    if (playableDirector) playableDirector->Play();
}

void DialogueHelper::SwitchTimeline(const std::string& name, bool stop)
{
    if (stop) sequencer->StopConversation();
    if (!playableDirector) return;
    SetTimeline(name, 0);
    playableDirector->Play();
}

void DialogueHelper::SwitchTimeline(bool play) const
{
    // A director that stands at time 0 without playing hasn't begun, and is left alone. Otherwise
    // only the speed changes, so the timeline halts at speed 0 and later goes on from the same
    // place.
    if (!playableDirector || (!playableDirector->IsPlaying() && playableDirector->Time() == 0)) return;
    playableDirector->speed = play ? 1 : 0;
}

void DialogueHelper::SkipToNextClips()
{
    // The code is emptied before it runs, so it runs once, and a sequence that sets SequenceCode
    // anew keeps its new value for the next time.
    if (!SequenceCode.empty()) sequencer->PlaySequence(std::exchange(SequenceCode, {}));
    if (bindingItems->notSkip > 0) {
        // Uses up one of the clicks that don't skip: the time stays, but the timeline runs on
        // through the call at the end.
        --bindingItems->notSkip;
    } else if (sequencer->ContinueMode() == Conversation::Continue::Never) {
        return;
    } else if (tracksOf && playableDirector && !dialogTracks.empty()) {
        const auto& clips = dialogTracks.front()->clips;
        // Takes the first clip in the list that starts later than now, so the clips must be sorted
        // by start. With starts 0, 4 and 9 at time 5, the jump goes to 9; after the last start the
        // time stays.
        const auto next =
            std::ranges::find_if(clips, [&](const auto& clip) { return clip->start > playableDirector->Time(); });
        if (next != clips.end()) playableDirector->SetTime((*next)->start);
    }
    // Also needed without a jump, since the timeline may be waiting at speed 0.
    SwitchTimeline(true);
}

// Cards and tips on the screen

SceneObject* DialogueHelper::DialogRoot() const { return Object().Find("SceneFaderCanvas/DialogRoot"); }

SceneObject* DialogueHelper::FindActor(const std::string& name) const
{
    // The whole scene is searched for the prefixed name first, and only then the bare name below
    // ActorPlayer.
    SceneObject* actor = Object().GetScene().Find("Actor_" + name);
    return actor ? actor : Object().Find("ActorPlayer/" + name);
}

SceneObject* DialogueHelper::AddPart(const std::string& path) const
{
    // An empty path, a missing manager and an asset of another type all end in the error below and
    // a null result.
    const AnyAsset found = ResManager() && !path.empty() ? ResManager()->LoadCanvasAsset(path) : AnyAsset();
    const auto* prefab = std::get_if<engine::Asset<stage::Prefab>>(&found);
    if (prefab && *prefab) return &(*prefab)->Instantiate(DialogRoot());
    engine::Log::Error("There is no card {}", path);
    return nullptr;
}

void DialogueHelper::ShowActorInfo(int id, const std::string& name, const std::string& pos)
{
    const auto values = Util::CallMethod("ConfigMgr", "GetValueForCS", {id, "ShowPrefab", "RPNPC"});
    const std::string path = values.empty() ? "" : values[0].As<std::string>();
    // Returns before anything on the screen has changed, so a person without a prefab can't leave
    // the continue button disabled.
    if (path.empty()) return engine::Log::Error("RPNPC has no ShowPrefab for person {}", id);
    SceneObject* card = AddPart(path);
    if (!card) return;
    SetUsable(bindingItems->continueButton, false);
    auto& info = ComponentOf<PlayerInfoHelper>(*card);
    // Init always runs; the role image is used only if Init asks for it and the screen has one.
    const bool needsImage = info.Init(id, storyFolder) && bindingItems->roleImage;
    sequencer->PlaySequence(fmt::format("MoveTo(pos5, {});", name)); // out of the picture
    if (needsImage) {
        InsertChild(bindingItems->roleImage->Object(), *card, 4);             // behind the card's texts
        sequencer->PlaySequence(fmt::format("MoveTo(pos7, {}, 0.4);", name)); // beside the card
    }
    // Closing the card is what enables the continue button again, so this callback must be set on
    // every card shown.
    info.SetCallback([=, this] { CloseActorInfo(*card, needsImage, name, pos); });
    if (SoundManager()) SoundManager()->PlaySoundEffect("Audio/UI/key_player_show", false);
}

void DialogueHelper::CloseActorInfo(SceneObject& card, bool hasImage, const std::string& name, const std::string& pos)
{
    // Undoes the steps of ShowActorInfo, then continues the story as a click would.
    SetUsable(bindingItems->continueButton, true);
    // Back to its usual place, behind the texts
    if (hasImage && bindingItems->roleImage) InsertChild(bindingItems->roleImage->Object(), *DialogRoot(), 6);
    // By now the role image must have left the card, because a child would be destroyed along with
    // it.
    card.Destroy();
    sequencer->PlaySequence(fmt::format("MoveTo({}, {});", pos, name));
    SkipToNextClips();
}

void DialogueHelper::ShowChoiceCard(const std::string& path)
{
    SceneObject* card = AddPart(path);
    // Select reaches the script table through this handle. A card without the component still
    // appears, but reports no choice.
    if (auto* choice = card ? card->GetComponent<ChoiceCardHelper>() : nullptr) choice->dialogueHelper = this;
}

Vector3 DialogueHelper::PlaceOver(const SceneObject& actor, float height) const
{
    const SceneObject* shirt = actor.Find("Body/shirt");
    // Without these parts the tip goes to the middle, at position zero.
    if (!shirt || !bindingItems->playerCamera || !bindingItems->roleImage) return {};
    const engine::Vector2 size = bindingItems->roleImage->Area().Size();
    const float across = bindingItems->playerCamera->WorldToView(shirt->transform.Position()).x;
    // The view's x runs from 0 to 1, and positions count from the middle. On an image 1000 wide
    // and 600 high, x = 0.75 and height 0.3 give (250, 180).
    return {(across - 0.5f) * size.x, height * size.y, 0};
}

void DialogueHelper::ShowSkillTips(SceneObject* actor, int talentID) const
{
    const auto table = ConfigMgr::Instance().Table();
    const auto* talent = table ? table->GetPlayerTalentListByID(talentID) : nullptr;
    SceneObject* tip = bindingItems->skillTips.Get();
    if (!actor || !talent || !tip) return;
    tip->SetActive(false);
    tip->transform.SetLocalPosition(PlaceOver(*actor, 0.3f));

    constexpr std::string_view kColours[] = {"yellow", "blue", "green", "red"};
    const SceneObject* back = ChildAt(tip, {0, 0});
    auto* image = back ? back->GetComponent<stage::Image>() : nullptr;
    // A colour name outside the list leaves the image's colour as it is.
    if (image && std::ranges::count(kColours, talent->Color)) image->colour = ColorConst::GetColor(talent->Color);
    if (SceneObject* mark = ChildAt(tip, {0, 1})) mark->SetActive(talent->Quality == 2);
    SetText(ChildAt(tip, {0, 2}), LTLocalization::GetText(talent->Name));
    tip->SetActive(true);
}

void DialogueHelper::ShowTips(SceneObject* actor, const std::string& name, const std::string& des, int value) const
{
    SceneObject* tip = bindingItems->tips.Get();
    if (!actor || !tip) return;
    tip->SetActive(false);
    SetText(ChildAt(tip, {0, 0}), name);
    SetText(ChildAt(tip, {0, 1, 0}), des);
    SceneObject* arrows = ChildAt(tip, {0, 1, 1});
    if (auto* selector = arrows ? arrows->GetComponent<CanvasSelectorGroup>() : nullptr) {
        // A value of -2 selects index 1, shows the first two of three arrows and plays "TipsDown".
        // Zero selects index 0, shows no arrows and also plays "TipsDown".
        selector->SetIndex(value < 0 ? 1 : 0);
        for (size_t i = 0; i < std::min<size_t>(arrows->Children().size(), 3); ++i)
            arrows->Children()[i]->SetActive(int(i) < std::abs(value));
    }
    tip->transform.SetLocalPosition(PlaceOver(*actor, value >= 1 ? -0.2f : -0.15f));
    tip->SetActive(true);
    if (auto* animation = tip->GetComponent<stage::Animation>()) animation->Play(value >= 1 ? "TipsUp" : "TipsDown");
}

void DialogueHelper::ShowBlurPanel(bool active, float time, float delay) const
{
    constexpr float kSize = 1.2f, kReach = 14; // strength of the blur, and its reach in canvas units at strength 1
    SceneObject* panel = bindingItems->blurPanel ? &bindingItems->blurPanel->Object() : nullptr;
    auto* blur = panel ? panel->GetComponent<stage::Blur>() : nullptr;
    if (!blur) return;
    if (active) {
        blur->reach = 0;
        panel->SetActive(true);
    }
    auto& tweens = GetEngine().Get<stage::Tweens>();
    // Ends earlier changes first, as two tweens would otherwise set the same reach.
    tweens.EndAll(*blur);
    // Showing raises the reach from 0 to 1.2 * 14 = 16.8. Hiding lowers it to 0, and only then is
    // the panel switched off, so the blur fades instead of vanishing.
    stage::Tween& tween = tweens.Change([blur] { return blur->reach; }, [blur](float reach) { blur->reach = reach; },
                                        active ? kSize * kReach : 0.0f, time);
    tween.SetTarget(*blur);
    tween.delay = delay;
    if (!active) tween.onComplete = [panel] { panel->SetActive(false); };
}

void DialogueHelper::DestroyStage(SceneObject* stageObject) const
{
    if (!stageObject) return;
    // The widget is held by a handle and tested at each step, since it may be gone before the
    // tween ends. Without a widget nothing fades, but the object is still destroyed at the end.
    const auto widget = engine::Handle(stageObject->GetComponent<stage::Widget>());
    stage::Tween& tween = GetEngine().Get<stage::Tweens>().Add(1, [widget](float passed) {
        // The minimum keeps a faint widget from lighting up: at alpha 0.4 it stays so until 0.6
        // has passed, and then fades.
        if (widget) widget->alpha = std::min(widget->alpha, 1 - passed);
    });
    tween.SetTarget(*stageObject);
    tween.onComplete = [stageObject] { stageObject->Destroy(); };
}

void DialogueHelper::PlayClickSound() const
{
    if (SoundManager()) SoundManager()->PlaySoundEffect("Audio/UI/click", false);
}

} // namespace drevan
