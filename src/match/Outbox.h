#pragma once

#include "data/MatchWords.h"
#include "match/skills/SkillKinds.h"
#include "match/Words.h"
#include "math/IntVector3.h"

#include <array>
#include <string_view>
#include <variant>
#include <vector>

namespace drevan {

// What a match tells the outside. Texts are keys, constants or belong to what abilities and teams say, so they live as
// long as the match.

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
struct CameraZoom {
    int32_t ms = 0;
};
struct CameraRestart {
    SetPieceType kind = SetPieceType::None;
    int32_t side = -1;
    IntVector3 position{};
};
struct CameraReset {};

// The match screen
struct GoalScored {
    int32_t side = -1; ///< the one that has scored
    PlayerIndex scorer = kNobody;
    bool ownGoal = false;
    PlayerIndex passer = kNobody; ///< who made it possible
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
    int32_t side = -1;      ///< whose ability shows its name and icon
    SkillKind ability = SkillKind::None;
    std::string_view name{}, icon{};
};
/// A line for the banner.
struct Announcement {
    std::string_view text{}; ///< a key
    int32_t seconds = 0, icon = 0;
    bool own = false; ///< it is about the user's side
};
struct AdvantageShown {};
struct PhaseShown {
    MatchPhase phase = MatchPhase::PreMatch;
    bool ends = false; ///< the phase before it has just ended
};
struct TeamLogosShown {
    bool on = false;
};
struct StrategyAhead {};
struct RestartMask {
    SetPieceType kind = SetPieceType::None;
    bool flag = false;
};
struct ReplayWanted {
    bool starts = false;
};
struct PauseShown {
    int32_t kind = 0;
    int32_t side = -1;
};
/// Outside of online matches nobody else has to agree to a pause.
struct PauseGranted {
    int32_t side = -1;
    uint64_t time = 0; ///< when it begins
};
struct StoryProgress {
    enum class Kind {
        MayEnd, ///< whether the user may end it: 2 yes, 1 not yet, 0 no
        Failed, ///< he has lost and may try again
        Over,
    } kind = Kind::MayEnd;
    int32_t value = 0;
};
/// The match is over; whoever runs it calls Match::GameOver between two batches.
struct MatchEnded {
    MatchEndType type = MatchEndType::MatchEnd;
};
/// How a match stands that is scored by damage.
struct ScoreDamage {
    SFix most{}, total{};
};

// Above the players
/// An ability or a hard hit has changed what he has left.
struct StaminaChanged {
    PlayerIndex player = kNobody;
    FloatingTextStyle style = FloatingTextStyle::None;
    SFix change{}; ///< percent points that he really got or lost
};
struct FloatingText {
    PlayerIndex player = kNobody, source = kNobody;
    FloatingTextStyle style = FloatingTextStyle::None;
    std::string_view text{};             ///< a name; empty for a number
    SkillKind ability = SkillKind::None; ///< that says it
    std::string_view icon{};             ///< of that ability
    SFix amount{};
    bool critical = false;
};

// Effects on players, screen and ball
/// One with a time ends by itself; whatever ends earlier is told with `Delete`.
struct EffectShown {
    EffectRecordOp op = EffectRecordOp::Add;
    std::string_view name{};
    PlayerIndex player = kNobody; ///< nobody for the ball
    int32_t attachPoint = 0;      ///< EffectAttachPoint
    int32_t ms = 0;               ///< 0 until it is taken away
    int32_t owner = -1;           ///< side whose colours it has
    PlayerIndex linked = kNobody; ///< to whom a line leads, or who has put it on the ball
    int32_t scaleMode = 0, scale = 0;
    bool isReplayed = true;
    bool turns = true; ///< with its player; otherwise it stays as he faced when it came
    bool fades = true; ///< around its end; otherwise it is gone just then
};
/// Ends what others have put on the ball.
struct BallTouched {
    PlayerIndex player = kNobody;
};

// Abilities
/// A tip about an ability of the user's player.
struct SkillTip {
    PlayerIndex player = kNobody;
    std::string_view name{};
    int32_t ms = 0, kind = 0;
    bool on = true;
};
/// A tactic routine has come off.
struct RoutineShown {
    struct Step {
        PlayerIndex player = kNobody, receiver = kNobody;
        SFix value{};
        int32_t skill = 0;
    };
    int32_t side = -1;
    int32_t routine = 0, group = 0;
    SFix power{};
    std::array<Step, 4> steps{}; ///< the one who finishes it last
    int32_t stepCount = 0;
};

// Scripts
/// What their function "MatchEventNotify" hears of, as they number it.
namespace ScriptEvent {
inline constexpr int32_t kHalfTimePause = 1, kInjury = 2, kYellowCard = 4, kRedCard = 5, kMatchOver = 6, kGaveUp = 7,
                         kReplayBegun = 8, kReplayLeft = 9, kSetPieceBegun = 11, kSetPieceOver = 12, kMinuteMark = 13;
}
struct ScriptCall {
    std::string_view function{}; ///< of the module "Network"
    std::array<int64_t, 5> arguments{};
    int32_t count = 0;
    bool onlineOnly = false;
};

// The driver and its devices
struct StickFixed {
    bool on = false; ///< the stick of the screen stands still during a corner
};
struct FirstAim {
    int32_t side = -1;
    IntVector3 direction{};
};
struct SetPieceBegun {};
/// The recorder, which also leads tutorials and trainings, has its turn.
struct RecorderCalled {
    enum class For {
        SetPiece, ///< it places the sides
        Training, ///< it says how play goes on after a restart
        Recording ///< of the set piece that begins
    } what = For::SetPiece;
};

/// By these checksums a server compares two clients: of each active player, side 0 first, then of the ball.
struct StateVerified {
    int32_t tick = 0;
    std::array<uint32_t, 23> checksums{};
};

/// One thing that a match tells the outside.
using OutboxEntry =
    std::variant<PlaySound, CrowdPhase, CameraZoom, CameraRestart, CameraReset, GoalScored, PlayerEvent, StrategyEvent,
                 Announcement, AdvantageShown, PhaseShown, TeamLogosShown, StrategyAhead, RestartMask, ReplayWanted,
                 PauseShown, PauseGranted, StoryProgress, MatchEnded, ScoreDamage, StaminaChanged, FloatingText,
                 EffectShown, BallTouched, SkillTip, RoutineShown, ScriptCall, StickFixed, FirstAim, SetPieceBegun,
                 RecorderCalled, StateVerified>;

/// What a match has to tell the outside, in order. The main thread takes it between two batches of ticks, and only what
/// no rollback can take back any more.
class Outbox {
public:
    void Send(OutboxEntry entry) { (isBetweenTicks ? settled : entries).push_back(entry); }
    bool isBetweenTicks = false; ///< what is sent now depends on no guess: no `Cut` forgets it

    /// The number of entries that ticks have sent; snapshots hold it.
    uint64_t Mark() const { return taken + entries.size(); }
    /// Forgets what was sent after the mark and is still here.
    void Cut(uint64_t mark) { entries.resize(mark > taken ? mark - taken : 0); }

    /// Hands over what was sent before the mark, and first what depends on no guess.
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
    std::vector<OutboxEntry> entries, settled;
    uint64_t taken = 0;
};

} // namespace drevan
