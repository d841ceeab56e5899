// Statistics of a footballer and his team.

#include "data/MatchData.h"
#include "match/Match.h"

namespace drevan {

// Counts what a player does in his own data and, for several events, in his team's match totals,
// and raises a skill trigger for some of them. Shots are linked to their outcome by
// state.lastShotTime: RecordShot stamps it, and both ways of counting a shot on goal reset it to
// 0. A goal that follows RecordShotOnGoal therefore doesn't count the same shot again.
void MatchPlayer::Raise(SkillTrigger trigger) { match.events.Dispatch({.trigger = trigger, .player = index}); }

void MatchPlayer::RecordPass()
{
    match.data.AddPass(TeamIndex());
    data.AddPass(1);
}

void MatchPlayer::RecordPassSuccess()
{
    match.data.AddPassSuccess(TeamIndex());
    data.AddPassSuccess(1);
    Raise(SkillTrigger::PasssSccess);
}

void MatchPlayer::RecordSteal()
{
    match.data.AddSteals(TeamIndex());
    data.AddSteals();
    Raise(SkillTrigger::DefenseSccess);
}

void MatchPlayer::RecordSave()
{
    data.AddSaves(1);
    Raise(SkillTrigger::SaveSccess);
}

void MatchPlayer::RecordAssist()
{
    match.data.AddAssists(TeamIndex());
    data.AddAssists();
}

void MatchPlayer::RecordShot()
{
    match.data.AddShot(TeamIndex());
    state.lastShotTime = match.SimTime();
    data.AddShot(1);
}

void MatchPlayer::RecordShotOnGoal()
{
    state.lastShotTime = 0;
    data.AddShotForGoal(1);
    Raise(SkillTrigger::ShotSccess);
}

void MatchPlayer::RecordGoal()
{
    data.AddGoalCount(match.PlayingTime());
    ConfirmShotOnGoal();
    Raise(SkillTrigger::GoalEvent);
    match.outbox.Send(PlayerEvent{PlayerEventKind::Goal, index, match.ShownClock()});
}

void MatchPlayer::ConfirmShotOnGoal()
{
    // A stamp of 0 means no shot is waiting. A shot at 10000 ms still counts at 11999, but not at
    // 12000.
    if (state.lastShotTime == 0 || match.SimTime() - state.lastShotTime >= 2000) return;
    state.lastShotTime = 0;
    match.data.AddShotForGoal(TeamIndex());
    data.AddShotForGoal(1);
}

void MatchPlayer::SetDribbling(bool on)
{
    // The attempt is counted when the dribble ends, so repeated calls with false add nothing.
    if (state.isDribbling && !on) data.AddDribble(1);
    state.isDribbling = on;
}

void MatchPlayer::DribbleSucceeded()
{
    if (!state.isDribbling) return;
    SetDribbling(false);
    data.AddDribbleSuccess(1);
}

} // namespace drevan
