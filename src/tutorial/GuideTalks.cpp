// Part of MatchRecorder: dialogue and the user's choices.

#include "data/ConfigMgr.h"
#include "driver/Launch.h"
#include "match/Match.h"
#include "tutorial/MatchRecorder.h"

namespace drevan {

/// Stops the match until the user has read a text or made a choice.
void MatchRecorder::BeginGuide(Match& match)
{
    SetState(match, RecorderState::Guide);
    Hold(true);
}

void MatchRecorder::ShowDialogue(Match& match)
{
    constexpr double kMinSeconds = 1;
    if (dialogID == 0) return GuideToPlay(match);
    GuideLayer* screen = Screen();
    tapTime = Now() + (screen ? screen->ShowGuideDialog(dialogID, kMinSeconds) : kMinSeconds);
}

/// Plays the dialogue of the chosen team's speaker, and then the team's record.
void MatchRecorder::ChooseTeam(Match& match, int32_t team)
{
    const TutorialEvent* event = Event();
    if (state != RecorderState::Guide || !event || team < 0 || team >= std::ssize(event->choice)) return;
    nextRecord = event->choice[team];
    dialogID = event->dialogues[team];
    ShowDialogue(match);
}

/// Called when the user has touched the screen or pressed a key to continue.
void MatchRecorder::OnTap(Match& match)
{
    if (pending || Now() < tapTime) return;
    const TutorialEvent* event = Event();
    if (state == RecorderState::Paused && event->type == RecorderEventType::ClickScreen) return Continue(match);
    if (state != RecorderState::Guide || dialogID == 0) return;
    const auto table = ConfigMgr::Instance().Table();
    const auto* row = table->GetFirstMatchGuideByID(dialogID);
    if (row && row->Continue) {
        ++dialogID;
        return ShowDialogue(match);
    }
    dialogID = 0;
    CallScreen(&GuideLayer::HideGuideDialog);
    GuideToPlay(match);
}

/// Continues the match after a dialogue, a choice or a countdown.
void MatchRecorder::GuideToPlay(Match& match)
{
    SetState(match, playback ? RecorderState::Playing : RecorderState::None);
    Hold(false);
    CallScreen(&GuideLayer::ShowCtrlBtn, GuideLayer::kAllButtons);
    if (Event()->type == RecorderEventType::TeamChoice) {
        GiveMatchToUser(match);
        return UpdateNextRecord(match);
    }
    UpdateNextEvent(match);
    if (!playback) BeginNext(match);
}

} // namespace drevan
