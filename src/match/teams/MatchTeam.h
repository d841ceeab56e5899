#pragma once

#include "data/GameDefines.h"
#include "data/TeamData.h"
#include "match/ai/PlayersNear.h"
#include "match/ai/UserControlSlot.h"
#include "match/players/MatchPlayer.h"
#include "match/teams/KeeperDamage.h"
#include "match/teams/TeamAi.h"
#include "match/teams/TeamTacticRoutines.h"

#include <deque>
#include <optional>
#include <set>

namespace drevan {

struct TeamState {
    // The team's last touch
    PlayerIndex lastToucher = kNobody;
    TouchIntent lastTouchKind = TouchIntent::None;
    PlayerAction lastTouchAction = PlayerAction::None;
    SFix lastTouchQuality = 0; ///< how much a cross helps its receiver to win the header; 0 for other kicks
    // The target of a short pass that is about to be played, and the receiver of the pass under way
    PlayerIndex shortPassTarget = kNobody, passReceiver = kNobody;

    // The race for the ball; times are in ms from now
    bool hasBallInReach = false;
    int32_t bestBallReachTime = 100; ///< when the team's fastest player meets the ball
    int32_t bestArrivalTime = 100;   ///< when a player could be there at the earliest, perhaps before the ball
    SFix ballReachRatio = 1;         ///< above 1 if the team gets to the ball before its opponents
    SFix momentum = 1;               ///< the smoothed ratio, from 0.5 to 1.5
    PlayerIndex activePlayer = kNobody;
    PlayerIndex lastDefender = kNobody;
    bool isAttacking = false;
    bool highBallFlag = false; ///< a high pass has just been played, so the active player is chosen anew

    // Users
    bool hasUserControl = false;
    PlayerIndex switchCandidate = kNobody;
    int32_t switchCooldownMs = 1000;
    bool longPassSwitch = false;         ///< a long pass by the opponents is about to switch the user's player
    FixedList<int32_t, 8> userSlotQueue; ///< indices of user slots; the first one gets the next active player
    TeamFocus focus = TeamFocus::focusNone;
    int32_t focusLevel = 0; ///< how strongly the team follows the order, 0 to 100
    uint64_t focusTime = 0;
    TeamTacticFocus tacticStyle = TeamTacticFocus::balance;
    uint64_t tacticStyleTime = 0;
    PlayerIndex coachSelectedPlayer = kNobody; ///< the player who should get the ball

    KeeperDamage keeperDamage; ///< done to the opponents' goalkeeper
    int32_t goalCount = 0;     ///< a second count, to detect a manipulated score; without goals from before the match

    // Time wasting
    int32_t keeperHoldMs = 0, ownHalfHoldMs = 0;
};

/// One of the two teams of a match.
class MatchTeam : public Rollback<TeamState> {
public:
    /// Returns whether any player of the line-up can be fielded. Both teams of a match need at least one.
    static bool CanPlay(const TeamData& data, const std::vector<int32_t>& lineup);

    MatchTeam(Match& match, int32_t index, TeamData& data);

    /// Visits every state of the team that a rollback restores. With several teams, their matching states are visited
    /// together.
    template <class Visit, class... Teams>
    static void ForEachState(Visit&& visit, Teams&... teams);

    // The steps of a tick, in order
    void UpdateUserControl();
    void Tick();
    void ResetPlayerFrameFlags();
    void ProcessPlayers();
    void UpdateBallReach();
    /// Chooses the player who leads the team's play at the ball, and lets users switch players.
    void UpdateActivePlayer();
    /// Has to be called whenever a player of this team has touched the ball.
    void RegisterBallTouch(MatchPlayer& player, const AnimationPlan* plan, TouchIntent kind);

    /// Resets the team at a restart, before the players are placed. All players turn to the point.
    void ResetState(IntVector3 point);
    void ResetForRecording();
    void RecoverStaminaAtHalfTime(SFix ratio);
    /// Restores some stamina to the goalkeeper after a goal against him.
    void AddKeeperCapacity();

    Match& GetMatch() const { return match; }
    int32_t TeamIndex() const { return index; }
    TeamData& GetTeamData() const { return data; }
    TeamAi& GetTeamAi() { return teamAi; }
    const TeamAi& GetTeamAi() const { return teamAi; }
    TeamTacticRoutines& Routines() { return routines; }
    const TeamTacticRoutines& Routines() const { return routines; }
    MatchTeam& Opponent() const;
    /// Returns whether this is the user's team. True for both teams in an online match, where each has a user.
    bool IsLocalTeam() const;

    // The sign of x at the team's own goal, and at the one that it attacks. Teams change ends at half-time.
    int32_t OwnGoalSide() const;
    int32_t AttackSide() const { return -OwnGoalSide(); }
    IntVector3 OwnGoalVector() const { return {OwnGoalSide() * int64_t{10000}, 0, 0}; }

    // Players; those who have left the pitch stay in the list.
    const std::vector<MatchPlayer*>& Players() const { return players; }
    MatchPlayer* PlayerByIndex(PlayerIndex player) const
    {
        const PlayerIndex slot = player - FirstIndex();
        return slot >= 0 && slot < GameDefines::kPlayerNum ? bySlot[slot] : nullptr;
    }
    MatchPlayer* PlayerByDatabaseId(int32_t id) const;
    /// Returns a player by the number that stories use: from 1 in the line-up, or 99 for the hero.
    MatchPlayer* PlayerAtLineupNumber(int32_t number) const;
    MatchPlayer* Goalkeeper() const;
    // Players on the pitch
    PlayerList CollectActivePlayers() const;
    PlayerList CollectByRole(PlayerRole role) const;
    PlayerList CollectByRoleDefine(PlayerRoleDefine line) const;
    PlayerList CollectByLeague(int32_t league) const;
    void CollectSkillIds(std::set<int32_t>& ids) const;
    void CollectTechniqueIds(std::set<int32_t>& ids) const;
    /// Returns a slot of the formation, counted from 0.
    const FormationEntry& FormationSlot(int32_t slot) const;
    MatchPlayer* ChooseSetPieceTaker(SetPieceType kind) const;
    /// Removes a player who has left the pitch from the team's plans, and gives his user another player.
    void OnPlayerLeft(MatchPlayer& player);

    // Around the ball
    /// Returns the player who leads the team's play at the ball, with or without it. UpdateActivePlayer chooses him.
    MatchPlayer& ActivePlayer() const;
    /// Returns the receiver of the pass under way or, without one, the player who can get to the ball first.
    MatchPlayer& BallChaser() const;
    /// Returns the player's team-mate who has the ball or is about to get it. For null, it is the receiver of the
    /// current pass.
    MatchPlayer* BallPartner(const MatchPlayer* player) const;
    bool HasBallInReach() const { return state.hasBallInReach; }
    bool HasSoleBallReach() const { return state.hasBallInReach && !Opponent().state.hasBallInReach; }
    int32_t BestBallReachTime() const { return state.bestBallReachTime; }
    SFix BallReachRatio() const { return state.ballReachRatio; }
    SFix Momentum() const { return state.momentum; }
    void SetMomentum(SFix value);
    bool IsAttacking() const { return state.isAttacking; }
    MatchPlayer* LastToucher() const;
    /// Returns how recently the team's last toucher has played the ball: 1 for just now, 0 after `windowMs` or more.
    /// With `useControlTime`, only his touches that were meant to keep the ball count.
    SFix LastTouchRecency(int32_t windowMs, bool useControlTime, uint64_t at = 0) const;
    SFix LastTouchQuality() const { return state.lastTouchQuality; }
    void SetLastTouchQuality(SFix quality) { state.lastTouchQuality = quality; }
    MatchPlayer* ShortPassTarget() const;
    void SetShortPassTarget(MatchPlayer* player);
    void SetPassReceiver(const MatchPlayer* player);
    void FlagHighBall() { state.highBallFlag = true; }

    // Users
    void AddUserControl(int32_t device, UserSlotColor color);
    /// Hands the team to the computer. Its users keep their slots, to take over again, unless `removeSlots` is set.
    void ReleaseUserControl(bool removeSlots);
    void SetActivePlayer(MatchPlayer& player);
    bool HasUserControl() const { return state.hasUserControl; }
    bool IsUserControlled(PlayerIndex player) const;
    UserSlotColor UserSlotOf(PlayerIndex player) const;
    std::deque<UserControlSlot>& UserSlots() { return userSlots; }
    const std::deque<UserControlSlot>& UserSlots() const { return userSlots; }
    MatchPlayer* CurrentUserPlayer() const;
    MatchPlayer* SwitchCandidate() const;

    // Orders from the user and the coach
    TeamFocus Focus() const { return state.focus; }
    int32_t FocusLevel() const { return state.focusLevel; }
    void SetFocus(TeamFocus focus, int32_t level);
    void ClearFocus();
    TeamTacticFocus TacticStyle() const { return state.tacticStyle; }
    void SetTacticStyle(TeamTacticFocus style);
    MatchPlayer* CoachSelectedPlayer() const;
    void SetCoachSelectedPlayer(const MatchPlayer* player);

    /// Returns the damage to the opponents' goalkeeper.
    KeeperDamage& DamageToKeeper() { return state.keeperDamage; }
    int32_t GoalCount() const { return state.goalCount; }
    void CountGoal() { ++state.goalCount; }

    // Time wasting and time-outs
    int32_t KeeperHoldMs() const { return state.keeperHoldMs; }
    int32_t OwnHalfHoldMs() const { return state.ownHalfHoldMs; }
    /// Requests a time-out. With `forced`, as after a bad injury, the team may exceed its number of time-outs.
    void RequestPause(bool forced);
    /// Grants the team a time-out at the next stoppage. In an online match, both clients call this in the same tick.
    void GrantTimeout();

private:
    /// Returns whether the team has a player and a slot of the formation for that number of a line-up.
    static bool CanField(const TeamData& data, int32_t number);
    /// Replaces the positions of the formation for matches on small pitches. Only for team 0.
    void UseSmallSidedPositions();

    // Parts of a tick
    void TakeDueTimeout();
    void AnswerTimeoutRequest(int32_t answer);
    void FindLastDefender();
    void UpdateAttackingFlag();
    void CountHeldTime();

    // Users
    MatchPlayer* FreePlayerAtBall() const;
    const MatchPlayer* SavingKeeper() const;
    void AssignIdleUserSlots();
    void RotateSlotQueue();
    void PassUserControlAway(MatchPlayer& player);
    void SwitchUser(UserControlSlot& slot);
    MatchPlayer* PickSwitchCandidate() const;
    bool HasOpponentPlayedLong(const MatchPlayer& userPlayer) const;
    /// Returns whether the chaser should become the active player.
    bool IsBetterPlaced(const MatchPlayer& chaser, const MatchPlayer& active) const;

    /// Returns the DatabaseID of the player who is named for this set piece, or 0 if the nearest player takes it.
    int32_t NamedTaker(SetPieceType kind, IntVector3 ball) const;

    PlayerIndex FirstIndex() const { return index * GameDefines::kPlayerNum; }
    PlayerList CollectIf(auto&& fits) const;

    Match& match;
    const int32_t index;
    TeamData& data;
    TeamAi teamAi;
    TeamTacticRoutines routines;
    std::deque<MatchPlayer> playerStore;
    std::vector<MatchPlayer*> players; // in the order of the line-up
    std::array<MatchPlayer*, GameDefines::kPlayerNum> bySlot = {};
    std::array<std::optional<FormationEntry>, GameDefines::kPlayerNum> ownSlots; // in place of the formation's slots
    std::deque<UserControlSlot> userSlots;
};

template <class Visit, class... Teams>
void MatchTeam::ForEachState(Visit&& visit, Teams&... teams)
{
    visit("team", teams...);
    visit("team data", teams.data...);
    visit("team AI", teams.teamAi...);
    visit("routines", teams.routines...);
    for (size_t i = 0; i < std::min({teams.routines.Strategies().size()...}); ++i)
        visit("strategy", teams.routines.Strategies()[i]...);
    for (size_t i = 0; i < std::min({teams.userSlots.size()...}); ++i) {
        visit("user", teams.userSlots[i]...);
        visit("user controller", teams.userSlots[i].Controller()...);
    }
    for (size_t i = 0; i < std::min({teams.playerStore.size()...}); ++i)
        MatchPlayer::ForEachState(visit, teams.playerStore[i]...);
}

} // namespace drevan
