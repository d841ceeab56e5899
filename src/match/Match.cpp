#include "match/Match.h"

#include "data/MatchData.h"
#include "match/ball/BallContacts.h"
#include "match/players/BodyContests.h"
#include "match/StateWalk.h"
#include "math/FixMath.h"

namespace drevan {

namespace {

/// Puts the match's generator in the place of the one that everybody draws from, and takes it back in the end, so that
/// matches can tick in turn.
class RandomTurn {
public:
    explicit RandomTurn(uint32_t& state) : state(state) { FixMath::SharedRandom().SetState(state); }
    ~RandomTurn() { state = FixMath::SharedRandom().GetState(); }

private:
    uint32_t& state;
};

// What of each object takes part in a rollback.
template <class S>
const S& StateOf(const Rollback<S>& object)
{
    return object.State();
}
const PlayerMatchCounters& StateOf(const PlayerData& data) { return data; }
const TeamDataLists& StateOf(const TeamData& data) { return data; }

} // namespace

Match::Match(MatchConstants theConstants, Parts parts)
    : constants(std::move(theConstants)), data(parts.data), animations(parts.animations), rig(parts.rig), events(*this),
      ball(*this), referee(*this), perception(64), isLockstep(constants.isLockstep)
{
    state.RandomState = constants.seed;
    state.Difficulty = constants.difficulty;
    const RandomTurn turn(state.RandomState);
    for (int32_t side = 0; side < 2; ++side)
        teams[side] = std::make_unique<MatchTeam>(*this, side, *data.GetTeamData(side));
    officials = std::make_unique<MatchOfficials>(*this);
    for (const auto& team : teams) {
        for (MatchPlayer* player : team->Players())
            player->Init();
    }
    state.BallOwner = teams[0]->Players().front()->GetPlayerIndex();
}

Match::~Match() = default;

bool Match::AdvanceTimeTarget()
{
    targetTime = SFix::FromULong(state.SimTime + GameDefines::kLogicFrameTime);
    return true;
}

void Match::PreTick()
{
    const RandomTurn turn(state.RandomState);
    if (state.IsPaused) return;
    referee.Tick();
    state.BallPosition = ball.CurrentPos();
    ball.Process();
    perception[state.PerceptionCount++ % perception.size()].Capture(*this);
    for (const auto& team : teams)
        team->UpdateUserControl();
    for (const auto& team : teams)
        team->Tick();
}

void Match::Tick()
{
    const RandomTurn turn(state.RandomState);
    if (state.IsPaused) return;
    for (const auto& team : teams)
        team->ProcessPlayers();
    state.SimTime += GameDefines::kLogicFrameTime;
    ++state.TickCount;
}

void Match::TakeSnap()
{
    state.OutboxMark = outbox.Mark();
    ForEachState([](std::string_view, auto& object) { object.TakeSnap(); }, *this);
}

void Match::RestoreSnap(bool front)
{
    ForEachState([front](std::string_view, auto& object) { object.RestoreSnap(front); }, *this);
}

void Match::DiscardSnap(bool front)
{
    ForEachState([front](std::string_view, auto& object) { object.DiscardSnap(front); }, *this);
}

void Match::ResetSnap()
{
    ForEachState([](std::string_view, auto& object) { object.ResetSnap(); }, *this);
}

uint64_t Match::CheckValue() const
{
    walk::Digest digest;
    ForEachState([&](std::string_view, const auto& object) { digest(StateOf(object)); }, *this);
    return digest.value;
}

std::string Match::Difference(const Match& other) const
{
    std::string result;
    int player = -1;
    ForEachState(
        [&](std::string_view name, const auto& a, const auto& b) {
            if (name == "player") ++player;
            if (!result.empty()) return;
            result = walk::Difference(StateOf(a), StateOf(b));
            if (!result.empty()) result = std::string(name) + (player < 0 ? "" : " " + std::to_string(player)) + result;
        },
        *this, other);
    return result;
}

MatchPlayer* Match::PlayerByIndex(PlayerIndex player) const
{
    MatchPlayer* found = teams[0]->PlayerByIndex(player);
    return found ? found : teams[1]->PlayerByIndex(player);
}

MatchPlayerBase* Match::PersonByIndex(PlayerIndex person) const
{
    if (person >= MatchOfficials::kFirstIndex) return &(*officials)[person - MatchOfficials::kFirstIndex];
    return PlayerByIndex(person);
}

PerceptionFrame Match::PerceptionFrameAt(int32_t) const
{
    return {*this, perception[(state.PerceptionCount - 1) % perception.size()], 0};
}

} // namespace drevan
