/*
 * Loads a guide prefab, plays its timeline and relays its pauses to the scripts. A start runs
 * through GetGuide or GetFeatureTipsGuide to Load, which fills TLObj and curGuide, and then
 * through Start, which records the name. From there GuidePause halts the timeline and
 * GuideContinue releases it, until DestroyGuide drops the object, the name and the package. One
 * guide is held at a time, so the old one must be destroyed before another is loaded.
 */
#include "tutorial/GuideManager.h"

#include "data/AppConst.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "script/ScriptHost.h"
#include "script/State.h"
#include "services/ResourceManager.h"
#include "services/Util.h"
#include "stage/Prefab.h"
#include "stage/sound/AudioSource.h"
#include "tutorial/clips/GuideClips.h"
#include "tutorial/GuideDataInfo.h"

namespace drevan {

GuideManager* Base::GuideManager() const { return facade().GetManager<drevan::GuideManager>("GuideManager"); }

namespace {

constexpr std::string_view kGuidePackage = "guides";
constexpr std::string_view kSpeakTrack = "Speak Track";
// The character who explains new features
constexpr const char* kTipsImage = "Img_Coach";
constexpr const char* kTipsName = "Guide_Coach";

/// Gives each step a second: half of it for the text, the rest for the pause.
void AddTips(stage::Timeline::Track& track, int stepsNum)
{
    track.clips.clear();
    for (int step = 1; step <= stepsNum; ++step) {
        // With 3 steps the texts begin at 0, 1 and 2 and last half a second each; only the third
        // hides the character at its end.
        auto& talk = track.Add<TalkTrackControlAsset>(step - 1, 0.5);
        talk.role = kTipsImage;
        talk.image = "TipsImage|" + std::to_string(step);
        talk.direction = 1;
        talk.roleName = kTipsName;
        talk.talkText = "TipsText|" + std::to_string(step);
        talk.hideOnEnd = step == stepsNum;
    }
}

void AddPauses(stage::Timeline::Track& track, int stepsNum)
{
    track.clips.clear();
    for (int step = 1; step <= stepsNum; ++step) {
        // Begins where the text of the same step ends: 0.5, 1.5 and 2.5 for 3 steps. With a single
        // step, the same pause is both first and last.
        auto& pause = track.Add<PauseTrackControlAsset>(step - 0.5, 0.5);
        pause.isFinish = step == stepsNum;
        pause.node = step == 1 ? 2 : 0;
        pause.setup = step;
    }
}

} // namespace

void GuideManager::SetGuideIndex(const Name& index)
{
    if (index) guideIndex = index;
}

void GuideManager::SetCurGuideName(const Name& name)
{
    if (name && curGuide) curGuideName = name;
}

stage::Director* GuideManager::GetGuide(const Name& name)
{
    if (name == curGuideName) return curGuide.Get();
    stage::Director* guide = name ? Load(*name) : nullptr;
    if (!guide) return nullptr;
    for (const auto& track : guide->timeline->tracks) {
        if (track->name != kSpeakTrack) continue;
        // The guide's own object carries the AudioSource that Load added, so clips on this track
        // find it there.
        guide->Bind(*track, TLObj.Get());
        break;
    }
    return guide;
}

stage::Director* GuideManager::GetFeatureTipsGuide(const Name& name, int stepsNum)
{
    if (name == curGuideName) return curGuide.Get();
    stage::Director* guide = GetGuide(name);
    if (!guide) return nullptr;
    for (const auto& track : guide->timeline->tracks) {
        // Only tracks listed before the speak track are refilled; the search ends here.
        if (track->name == kSpeakTrack) break;
        if (track->name == "Talk Control Track") AddTips(*track, stepsNum);
        if (track->name == "Pause Control Track") AddPauses(*track, stepsNum);
    }
    return guide;
}

stage::Director* GuideManager::Load(const std::string& name)
{
    engine::AssetPackage* package = ResManager()->LoadAssetBundle(kGuidePackage);
    const auto prefab = package ? package->Load<stage::Prefab>(name + ".prefab") : engine::Asset<stage::Prefab>();
    engine::SceneObject* object = prefab ? &prefab->Instantiate() : nullptr;
    auto* director = object ? object->GetComponent<stage::Director>() : nullptr;
    if (!director || !director->timeline) {
        engine::Log::Error("There is no guide \"{}\"", name);
        // Otherwise the unusable instance would stay in the scene.
        if (object) object->Destroy();
        return nullptr;
    }
    TLObj = object;
    curGuide = director;
    auto& voice = object->AddComponent<stage::AudioSource>();
    const engine::Settings& settings = GetEngine().settings;
    const std::string soundKey = AppConst::SettingKey("BackSound");
    // A stored value below 1 mutes the voice. Without a stored value the AudioSource keeps its
    // default volume of 1.
    if (settings.Has(soundKey)) voice.volume = settings.GetInt(soundKey) >= 1 ? 1 : 0;
    return director;
}

void GuideManager::Start(stage::Director* guide, const Name& name, float time)
{
    if (!guide) return;
    // Must come before Play, since the time is set only while the guide isn't playing.
    GuideBeginTime(time);
    guide->Play();
    if (name) curGuideName = name;
}

void GuideManager::GuideBeginTime(float time)
{
    if (curGuide && !curGuide->IsPlaying()) curGuide->SetTime(time);
}

void GuideManager::GuideTime(float time)
{
    if (curGuide) curGuide->SetTime(curGuide->Time() + time);
}

void GuideManager::GuidePause(stage::Director* playable, bool isFinish, int node, int step, bool finishNow)
{
    curPlayable = playable;
    // GuideContinue recognises a pause by this zero speed, on a director that still counts as
    // playing.
    if (playable) playable->speed = 0;
    if (isFinish) Util::CallMethod("Game", "finishCallBack", {finishNow});
    Util::CallMethod("Game", "nodeCallBack", {node, step});
}

bool GuideManager::GuideContinue()
{
    if (!curGuideName) return false;
    engine::Log::Info("timeline时间 {}", curGuide ? curGuide->Time() : 0);
    // curPlayable is set by GuidePause, so before the first pause this ends in the error.
    if (!curPlayable || !curPlayable->IsPlaying()) {
        engine::Log::Error("引导Playable不存在");
        return false;
    }
    // A call while the timeline is running changes nothing and still returns true, so repeated
    // calls don't skip steps. After the pause at 0.5, the jump leads to 1, where the text of step
    // 2 begins.
    if (curPlayable->speed == 0) {
        curPlayable->speed = 1;
        GuideTime(0.5f); // past the pause
    }
    return true;
}

void GuideManager::TryDoGuide(const std::shared_ptr<GuideDataInfo>& data) const
{
    script::ScriptHost* host = script::ScriptHost::Current();
    if (script::State* state = host ? host->GetState() : nullptr) state->Call("Game.guideCallBack", data);
}

void GuideManager::DestroyGuide()
{
    engine::Log::Info("=============DestroyGuide===========");
    if (TLObj) TLObj->Destroy();
    TLObj = {};
    curGuide = {};
    // Without this, GetGuide would take the name for the current guide and return the emptied
    // handle instead of loading it again.
    curGuideName.reset();
    ResManager()->UnloadAssetBundle(kGuidePackage);
}

void GuideManager::CloseGuide()
{
    // The scripts are told while the guide and its index still exist. DestroyGuide alone keeps the
    // index.
    Util::CallMethod("Game", "CloseGameGuide");
    DestroyGuide();
    guideIndex.reset();
}

} // namespace drevan
