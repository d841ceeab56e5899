// Part of MatchRecorder: making records.

#include "driver/Launch.h"
#include "engine/Files.h"
#include "match/Match.h"
#include "math/GameLog.h"
#include "services/Util.h"
#include "tutorial/MatchRecorder.h"

namespace drevan {

void MatchRecorder::StartRecord(Match& match)
{
    // Needs a player on the ball, and an idle recorder whose match isn't about to be replaced.
    if (state != RecorderState::None || isBeginning || !match.BallOwner()) return;
    recording = InputRecord::Of(match);
    // Replaces the value taken from the match. It is used for making the record and stored with
    // it, so playback begins with the same one.
    recording.difficulty = 0.8f;
    MakeRecord();
}

void MatchRecorder::MakeRecord()
{
    // Without Enable, OnHandOver would return early and ProcessPrepare would never run.
    Enable = isBeginning = true;
    Hold(true);
    launch->BeginAnew(recording.seed, recording.difficulty, [recorder = engine::Handle(this)](Match& next) {
        if (recorder) recorder->PrepareRecord(next);
    });
}

void MatchRecorder::PrepareRecord(Match& match)
{
    isBeginning = false;
    match.inputs.recorderLeads = true;
    SetState(match, RecorderState::Prepare);
    // After RestartRecord the old steps are still there, while the starting situation is kept.
    recording.steps.clear();
    recording.Begin(match, 0, false);
    if (recording.time == 0) {
        recording.steps.emplace_back(); // for the beginning of the kick-off
        // Lets the kick-off happen, since OnHandOver waits for it. ProcessPrepare then holds the
        // match again.
        Hold(false);
    } else if (match.CollectActivePlayers().size() < kMaxPlayers) {
        GameLog::Error("场上球员不足22");
        StopRecord();
    }
}

/// Starts recording as soon as the stick is moved.
void MatchRecorder::ProcessPrepare(Match& match)
{
    Hold(true);
    if (!launch->userInput.IsStickMoved()) return;
    InputState& input = match.LocalInput();
    // The match gets the recorded steps from the start, exactly as it will during playback.
    recording.steps.push_back({.buttons = input.buttons, .direction = input.direction, .swipe = input.swipe});
    // The loop enters this input again as the last step. At a kick-off it plays two: the empty one
    // and this one.
    input = {};
    for (const InputFrame& step : recording.steps)
        StepDevice(match, recording.side, 0, InputRecord::AsPlayed(step), false);
    SetState(match, RecorderState::Recording);
    Hold(false);
}

void MatchRecorder::ProcessRecording(Match& match)
{
    InputState& input = match.LocalInput();
    InputFrame step{.buttons = input.buttons, .direction = input.direction, .swipe = input.swipe};
    // A step has no place for double taps, so a double tap on sprint is stored as a swipe up.
    if (input.doubleTaps != 0 && input.Pressed(e_ButtonFunction_Sprint)) step.swipe = SwipeDirection::Up;
    recording.steps.push_back(step);
    // The running match gets the swipe as playback will deliver it, or the two would drift apart.
    input.swipe = InputRecord::AsPlayed(step).swipe;
}

void MatchRecorder::StopRecord()
{
    Do([this](Match& match) {
        if (state != RecorderState::Prepare && state != RecorderState::Recording) return;
        // Must come before the change of state, which WriteRecord checks.
        WriteRecord();
        Hold(false);
        SetState(match, RecorderState::None);
        Enable = match.inputs.recorderLeads = false;
    });
}

void MatchRecorder::RestartRecord()
{
    Do([this](Match&) {
        if (state != RecorderState::Prepare && state != RecorderState::Recording) return;
        // Must come first, since PrepareRecord clears the steps.
        WriteRecord();
        MakeRecord();
    });
}

void MatchRecorder::WriteRecord()
{
    if (state == RecorderState::Prepare || state == RecorderState::Recording)
        engine::WriteFile(Util::DataPath() + "Art/SceneFirstMatchPrefab/record0.txt", recording.Write());
}

} // namespace drevan
