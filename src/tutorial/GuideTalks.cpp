// How people talk to the user of a match that teaches, and what he chooses.

#include "data/ConfigMgr.h"
#include "driver/Launch.h"
#include "match/Match.h"
#include "tutorial/MatchRecorder.h"

namespace drevan {

/// The match stands still until he has read or chosen.
void MatchRecorder::BeginGuide(Match& match)
{
    SetState(match, RecorderState::Guide);
    Hold(true);
}

void MatchRecorder::ShowDialogue(Match& match)
{
    constexpr double kLeast = 1;
    if (dialogID == 0) return GuideToPlay(match);
    GuideLayer* screen = Screen();
    tapTime = Now() + (screen ? screen->ShowGuideDialog(dialogID, kLeast) : kLeast);
}

/// Its speaker says something before its record follows.
void MatchRecorder::ChooseTeam(Match& match, int32_t team)
{
    const TutorialEvent* event = Event();
    if (state != RecorderState::Guide || !event || team < 0 || team >= std::ssize(event->choice)) return;
    nextRecord = event->choice[team];
    dialogID = event->dialogues[team];
    ShowDialogue(match);
}

/// He has touched the screen, or a key that goes on.
void MatchRecorder::OnTap(Match& match)
{
    if (due || Now() < tapTime) return;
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
    Show(&GuideLayer::HideGuideDialog);
    GuideToPlay(match);
}

void MatchRecorder::GuideToPlay(Match& match)
{
    SetState(match, playback ? RecorderState::Playing : RecorderState::None);
    Hold(false);
    Show(&GuideLayer::ShowCtrlBtn, GuideLayer::kAllButtons);
    if (Event()->type == RecorderEventType::TeamChoice) {
        GiveMatchToUser(match);
        return UpdateNextRecord(match);
    }
    UpdateNextEvent(match);
    if (!playback) GoOn(match);
}

} // namespace drevan
