#pragma once

#include "data/MatchEnums.h"
#include "match/MatchTypes.h"
#include "match/skills/SkillKinds.h"
#include "math/IntVector3.h"

#include <array>
#include <string_view>
#include <variant>
#include <vector>

namespace drevan {

// The messages that a match sends to the application. The texts in them are keys, constants or belong to the match's
// abilities and teams, so they live as long as the match.

// Sound
enum class MatchSound { Whistle, ThreeWhistles, Pass, Shot, HomeAttackFailed, AwayAttackFailed };
struct PlaySound {
    MatchSound sound = MatchSound::Whistle;
    SFix strength = 1;
};
struct CrowdPhase {
    CrowdAudioPhase phase = CrowdAudioPhase::Default;
};

// Camera
/// Zooms in for a moment, during play only.
struct CameraZoom {
    int32_t ms = 0;
};
/// Points the camera at a set piece. With the kind None, the camera follows play again.
struct CameraRestart {
    SetPieceType kind = SetPieceType::None;
    int32_t side = -1;
    IntVector3 position{};
};
/// The players have been placed for a kick-off, so the camera jumps there.
struct CameraReset {};

// The match screen
struct GoalScored {
    int32_t side = -1; ///< the side that scored
    PlayerIndex scorer = kNobody;
    bool ownGoal = false;
    PlayerIndex passer = kNobody; ///< the player with the assist
};
struct PlayerEvent {
    PlayerEventKind kind = PlayerEventKind::None;
    PlayerIndex player = kNobody;
    uint64_t shownClock = 0;
};
struct StrategyEvent {
    StrategyEventKind kind = StrategyEventKind::None;
    PlayerIndex player = kNobody;
    SFix before{}, after{}; ///< stamina, or the power of a strategy
    int32_t side = -1;      ///< the side whose ability it is
    SkillKind ability = SkillKind::None;
    std::string_view name{}, icon{};
};
/// A text for the banner.
struct Announcement {
    std::string_view text{};       ///< key of the text
    int32_t seconds = 0, icon = 0; ///< icon: 0 whistle, 1 restart, 2 clock, 3 advantage
    bool own = false;              ///< the user's side is about to kick off
};
/// The referee lets play go on after a foul.
struct AdvantageShown {};
struct PhaseShown {
    MatchPhase phase = MatchPhase::PreMatch;
    bool ends = false; ///< true at the end of the phase before it, false when `phase` begins
};
/// Shows or hides the board with crests and score at the beginning of a phase.
struct TeamLogosShown {
    bool on = false;
};
/// Lets the screen show strategies that have become active although play hasn't resumed yet.
struct StrategyNoticesAllowed {};
/// Covers the screen while the players are placed for a restart.
struct RestartMask {
    SetPieceType kind = SetPieceType::None;
    bool isAfterReplay = false;
};
/// The match has paused for the replay of a goal. Match::EndReplay resumes it.
struct ReplayRequested {};
/// Tells a side what has become of its request for a time-out.
struct TimeoutAnswered {
    int32_t side = -1;
    int32_t answer = 0; ///< 1 if it comes at the next stoppage, 0 if none is left, 2 if one was requested already
};
/// A time-out begins.
struct TimeoutBegun {};
/// A time-out that needs no agreement, because the match isn't online. It begins at the next restart.
struct TimeoutGranted {
    int32_t side = -1;
    uint64_t time = 0; ///< SimTime from which it is due
};
struct StoryProgress {
    enum class Kind {
        MayEnd, ///< `value` is the state of the button that ends the match: 2 enabled, 1 disabled, 0 hidden
        Failed, ///< the user has lost and may try again
        Over,
    } kind = Kind::MayEnd;
    int32_t value = 0;
};
/// The match is over. The driver then calls Match::GameOver between two batches of ticks.
struct MatchEnded {
    MatchEndType type = MatchEndType::MatchEnd;
};
/// The score of a match that counts damage instead of goals.
struct ScoreDamage {
    SFix most{}, total{};
};

// Above the players
/// An ability or a hard hit has changed a player's stamina.
struct StaminaChanged {
    PlayerIndex player = kNobody;
    FloatingTextStyle style = FloatingTextStyle::None;
    SFix change{}; ///< in percentage points, as actually applied
};
struct FloatingText {
    PlayerIndex player = kNobody, source = kNobody;
    FloatingTextStyle style = FloatingTextStyle::None;
    std::string_view text{};             ///< a name; if empty, `amount` is shown
    SkillKind ability = SkillKind::None; ///< the kind of ability that shows the text
    std::string_view icon{};             ///< the ability's icon
    SFix amount{};
    bool critical = false;
};

// Effects on players, screen and ball
/// Starts or ends an effect. An effect with a duration ends by itself; to end it earlier, send `Stop` or `Delete`.
struct EffectShown {
    EffectRecordOp op = EffectRecordOp::Add;
    std::string_view name{};
    PlayerIndex player = kNobody;     ///< kNobody for an effect on the ball
    int32_t attachPoint = 0;          ///< EffectAttachPoint
    int32_t ms = 0;                   ///< duration; 0 for an effect that lasts until `Stop` or `Delete`
    int32_t owner = -1;               ///< side whose colours it has
    PlayerIndex linked = kNobody;     ///< the player at the other end of a line, or who put the effect on the ball
    int32_t scaleMode = 0, scale = 0; ///< mode 0: original size, 1: times `scale`, 2: length and width in tenths
    bool isReplayed = true;
    bool turns = true; ///< turns with its player; otherwise it keeps its first direction
    bool fades = true; ///< fades out around its end; otherwise it vanishes at once
};
/// A player has touched the ball, which ends the effects that other players have put on it.
struct BallTouched {
    PlayerIndex player = kNobody;
};

// Abilities
/// A tip about an ability of the user's player.
struct SkillTip {
    PlayerIndex player = kNobody;
    std::string_view name{};
    int32_t ms = 0;
    int32_t scale = 0; ///< in tenths of the original size
    bool on = true;
};
/// A side has completed a tactic routine.
struct RoutineShown {
    struct Step {
        PlayerIndex player = kNobody, receiver = kNobody;
        SFix value{};      ///< the player's share of the power
        int32_t skill = 0; ///< ID of the ability behind his action, or 0
    };
    int32_t side = -1;
    int32_t routine = 0, group = 0;
    SFix power{};
    std::array<Step, 4> steps{}; ///< in order; the last one is by the player who completed the routine
    int32_t stepCount = 0;
};

// Scripts
/// The events that the scripts' function "MatchEventNotify" receives, with the numbers that scripts use.
namespace ScriptEvent {
inline constexpr int32_t kTimeoutBegun = 1, kInjury = 2, kYellowCard = 4, kRedCard = 5, kMatchOver = 6, kGaveUp = 7,
                         kReplayBegun = 8, kReplayLeft = 9, kSetPieceBegun = 11, kSetPieceOver = 12, kMinuteMark = 13;
}
struct ScriptCall {
    std::string_view function{}; ///< a function of the script module "Network"
    std::array<int64_t, 5> arguments{};
    int32_t count = 0;
    bool onlineOnly = false;
};

// The driver and its devices
struct StickFixed {
    bool on = false; ///< the on-screen stick stays in one place, for a corner
};
/// Where a user's stick points at the start of a set piece.
struct FirstAim {
    int32_t side = -1;
    IntVector3 direction{};
};
struct SetPieceBegun {};
/// Asks the recorder, which also leads tutorials and training sessions, to act.
struct RecorderCalled {
    enum class For {
        SetPiece, ///< place the players of both sides
        Training, ///< decide how play continues after a stoppage
        Recording ///< record the set piece that begins now
    } what = For::SetPiece;
};

/// Checksums by which the server compares two clients: one for each active player, side 0 first, then one for the ball.
struct StateVerified {
    int32_t tick = 0;
    std::array<uint32_t, 23> checksums{};
};

/// Any message that a match sends to the application.
using OutboxEntry =
    std::variant<PlaySound, CrowdPhase, CameraZoom, CameraRestart, CameraReset, GoalScored, PlayerEvent, StrategyEvent,
                 Announcement, AdvantageShown, PhaseShown, TeamLogosShown, StrategyNoticesAllowed, RestartMask,
                 ReplayRequested, TimeoutAnswered, TimeoutBegun, TimeoutGranted, StoryProgress, MatchEnded, ScoreDamage,
                 StaminaChanged, FloatingText, EffectShown, BallTouched, SkillTip, RoutineShown, ScriptCall, StickFixed,
                 FirstAim, SetPieceBegun, RecorderCalled, StateVerified>;

/// The messages of a match, in order. The main thread collects them between two batches of ticks, once no rollback can
/// take them back.
class Outbox {
public:
    void Send(OutboxEntry entry) { (isBetweenTicks ? settled : entries).push_back(entry); }
    bool isBetweenTicks = false; ///< messages sent now depend on no prediction, so `Cut` keeps them

    /// Returns the number of messages that ticks have sent so far, which each snapshot stores.
    uint64_t Mark() const { return taken + entries.size(); }
    /// Drops the messages that ticks have sent after the mark, unless they have already been taken.
    void Cut(uint64_t mark) { entries.resize(mark > taken ? mark - taken : 0); }

    /// Passes on and removes the messages from before the mark. Those that were sent between ticks come first.
    template <class Visit>
    void Take(uint64_t mark, Visit&& visit)
    {
        for (const OutboxEntry& entry : settled)
            visit(entry);
        settled.clear();
        const size_t count = mark > taken ? mark - taken : 0;
        for (size_t i = 0; i < count; ++i)
            visit(entries[i]);
        entries.erase(entries.begin(), entries.begin() + count);
        taken += count;
    }

private:
    std::vector<OutboxEntry> entries; // sent by ticks
    std::vector<OutboxEntry> settled; // sent between ticks
    uint64_t taken = 0;
};

} // namespace drevan
