/*
 * Ties string names to the C++ types of the tutorial's components and timeline clips, so that they
 * can be found by name. The names go into two separate registries owned by the engine, one for
 * components and one for clips. Registration has to happen before anything looks up one of these
 * names.
 */
#include "tutorial/TutorialNames.h"

#include "engine/Engine.h"
#include "presentation/PlayerModelInfo.h"
#include "stage/ComponentNames.h"
#include "stage/motion/TimelineClips.h"
#include "tutorial/clips/ClickToSkip.h"
#include "tutorial/clips/ExitControlAsset.h"
#include "tutorial/clips/FadeControlAsset.h"
#include "tutorial/clips/FocusControlAsset.h"
#include "tutorial/clips/GuideClips.h"
#include "tutorial/clips/MatchFade.h"
#include "tutorial/clips/PauseControlAsset.h"
#include "tutorial/clips/PlayTimeline.h"
#include "tutorial/clips/ResetPosControlAsset.h"
#include "tutorial/clips/SpeakClip.h"
#include "tutorial/clips/StateControlAsset.h"
#include "tutorial/DisableNotifier.h"
#include "tutorial/films/DrawCardVideo.h"
#include "tutorial/films/GuideVideo.h"
#include "tutorial/films/IntroVideo.h"
#include "tutorial/films/LoginVideo.h"
#include "tutorial/films/TvVideo.h"
#include "tutorial/story/ActorAnimatorController.h"
#include "tutorial/story/CardView.h"
#include "tutorial/story/ChoiceCardHelper.h"
#include "tutorial/story/DialogueHelper.h"
#include "tutorial/story/PlayerInfoHelper.h"
#include "tutorial/TutorialTimeline.h"

namespace drevan {

void AddTutorialNames(engine::Engine& engine)
{
    // The reference matters: a copy would take the names and be thrown away at the end of the
    // function.
    auto& components = engine.Get<stage::ComponentNames>();
    // Each string equals the name of its class but is written out by hand. Renaming a class
    // therefore doesn't change the name it is found by, and a new component needs a line of its
    // own here.
    components.Add<DisableNotifier>("DisableNotifier");
    components.Add<TutorialTimeline>("TutorialTimeline");
    components.Add<MatchFade>("MatchFade");
    components.Add<IntroVideo>("IntroVideo");
    components.Add<GuideVideo>("GuideVideo");
    components.Add<DrawCardVideo>("DrawCardVideo");
    components.Add<LoginVideo>("LoginVideo");
    components.Add<AdVideo>("AdVideo");
    components.Add<MoviePlay>("MoviePlay");
    components.Add<TvVideo>("TvVideo");
    components.Add<ClickToSkip>("ClickToSkip");
    components.Add<PlayTimeline>("PlayTimeline");
    components.Add<PauseTimeline>("PauseTimeline");
    components.Add<BindingItems>("BindingItems");
    components.Add<TimeLineBindings>("TimeLineBindings");
    components.Add<Sequencer>("Sequencer");
    components.Add<DialogueHelper>("DialogueHelper");
    components.Add<ChoiceCardHelper>("ChoiceCardHelper");
    components.Add<CardView>("CardView");
    components.Add<ActorAnimatorController>("ActorAnimatorController");
    components.Add<PlayerInfoHelper>("PlayerInfoHelper");
    components.Add<PlayerHumanoidInfo>("PlayerHumanoidInfo");

    // Clips have their own registry, so a clip added to the components above would not be found
    // among the clips.
    auto& clips = engine.Get<stage::TimelineClips>();
    clips.Add<ClickTrackControlAsset>("ClickTrackControlAsset");
    clips.Add<TalkTrackControlAsset>("TalkTrackControlAsset");
    clips.Add<PlotTrackControlAsset>("PlotTrackControlAsset");
    // Not to be confused with PauseControlAsset below or the component PauseTimeline above, which
    // are types of their own.
    clips.Add<PauseTrackControlAsset>("PauseTrackControlAsset");
    clips.Add<LuaFunctionAsset>("LuaFunctionAsset");
    clips.Add<FocusControlAsset>("FocusControlAsset");
    clips.Add<FadeControlAsset>("FadeControlAsset");
    clips.Add<PauseControlAsset>("PauseControlAsset");
    clips.Add<StateControlAsset>("StateControlAsset");
    clips.Add<SpeakClip>("SpeakClip");
    clips.Add<ResetPosControlAsset>("ResetPosControlAsset");
    clips.Add<ExitControlAsset>("ExitControlAsset");
}

} // namespace drevan
