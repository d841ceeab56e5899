// The targets of an ability, which are given by a side, a rule, and the rule's numbers.

#include "match/Match.h"
#include "match/skills/SkillUtil.h"

namespace drevan::SkillUtil {

namespace {

void Add(PlayerList& list, MatchPlayer* player)
{
    if (player && player->IsActive() && !list.IsFull()) list.push_back(player);
}
void Add(PlayerList& list, const PlayerList& players, auto&& fits)
{
    for (MatchPlayer* player : players)
        if (fits(*player)) Add(list, player);
}
void Add(PlayerList& list, const PlayerList& players)
{
    Add(list, players, [](const MatchPlayer&) { return true; });
}

/// Adds the players with the most or the least stamina. In a tie, the first in the list wins.
void AddByStamina(PlayerList& list, PlayerList players, int32_t count, bool freshestFirst)
{
    const auto isBefore = [freshestFirst](const MatchPlayer* a, const MatchPlayer* b) {
        const SFix first = a->Stamina() / a->MaxStamina(), second = b->Stamina() / b->MaxStamina();
        return freshestFirst ? first > second : first < second;
    };
    for (; count > 0 && !players.empty(); --count) {
        MatchPlayer** next = std::min_element(players.begin(), players.end(), isBefore);
        Add(list, *next);
        players.erase(next);
    }
}

/// Returns the player to whom the caster is passing.
MatchPlayer* PassTarget(const MatchPlayer& caster)
{
    MatchPlayer* partner = caster.GetTeam().BallPartner(&caster);
    return partner ? partner : caster.GetMatch().PlayerByIndex(caster.CurrentPlan().command.target.receiver);
}

/// Adds the players of one team whom a rule chooses. Ability files and buffs refer to the rules by number; `p` holds
/// what a rule needs to know, such as a radius in metres, roles or a league.
void AddByRule(PlayerList& list, const MatchPlayer& caster, const MatchTeam& team, int32_t rule, Parameters p)
{
    const Match& match = caster.GetMatch();
    const bool isOwnSide = &team == &caster.GetTeam();
    const IntVector3 place = caster.Position();
    const MatchPlayer* partner = caster.GetTeam().BallPartner(&caster);
    const auto isOther = [&](const MatchPlayer& player) { return &player != &caster; };
    // Players within the given number of metres. 0, or more than any pitch is long, means everybody.
    const auto playersAround = [&](IntVector3 centre) {
        return AiEvaluator::PlayersWithin(team, centre, At(p, 0) < 1000 ? At(p, 0) : 0);
    };
    const auto sharesLaneWith = [](const MatchPlayer& player) {
        return [lane = LaneOf(player)](const MatchPlayer& other) { return LaneOf(other) == lane; };
    };
    switch (rule) {
    case 1:
        if (isOwnSide)
            Add(list, PassTarget(caster));
        else if (match.BallOwner() == &team.ActivePlayer())
            Add(list, match.BallOwner());
        return;
    case 2: return Add(list, playersAround(place));
    case 3: return Add(list, team.CollectActivePlayers());
    case 4:
        for (const int32_t role : p) {
            if (role != 0) Add(list, team.CollectByRole(static_cast<PlayerRole>(role)));
        }
        return;
    case 5: return Add(list, team.CollectByRoleDefine(PlayerRoleDefine::Mid));
    case 6: return Add(list, team.CollectByRoleDefine(PlayerRoleDefine::Back));
    case 7:
        if (partner) Add(list, playersAround(partner->Position()));
        return;
    case 8: return Add(list, team.CollectActivePlayers(), sharesLaneWith(caster));
    case 9: return Add(list, team.Goalkeeper());
    case 10: return Add(list, AiEvaluator::NearestTeammate(team, place, false, &caster));
    case 11:
        if (isOwnSide)
            Add(list, team.CollectActivePlayers(), isOther);
        else
            CollectAreaTargets(caster, list, 3, p);
        return;
    case 12: {
        IntVector3 start, end;
        if (!GetRectPointsByAreaParam(caster, p, start, end)) return;
        const SFix halfWidth = int64_t{At(p, 2)} * 10000 / 200;
        return Add(list, team.CollectActivePlayers(), [&](const MatchPlayer& player) {
            return isOther(player) && PointInArea(player.Position(), start, end, halfWidth);
        });
    }
    case 13:
        if (partner) Add(list, team.CollectActivePlayers(), sharesLaneWith(*partner));
        return;
    case 14: return Add(list, team.LastToucher());
    case 15:
    case 16: return Add(list, team.CollectByLeague(At(p, 0)));
    case 17: return AddByStamina(list, playersAround(place), At(p, 1), At(p, 2) == 1);
    case 18:
        if (!isOwnSide) Add(list, &team.ActivePlayer());
        return;
    default: return;
    }
}

/// Returns the nearest team-mate who is neither the caster, nor a user's player, nor the goalkeeper.
MatchPlayer* NearestHelper(const MatchPlayer& caster, IntVector3 point)
{
    for (MatchPlayer* mate : AiEvaluator::NearestTeamPlayers(caster.GetTeam(), point, 2, true, 0, PlayerRole::GK))
        if (mate != &caster) return mate;
    return nullptr;
}

MatchPlayer* NearestInList(const PlayerList& players, IntVector3 point)
{
    return *std::ranges::min_element(
        players, {}, [point](const MatchPlayer* player) { return (player->Position() - point).SqrLength(); });
}

/// Returns the team-mate who can best cover the team's own goal, if possible on the other side of the ball.
MatchPlayer* NearestCover(const MatchPlayer& caster)
{
    const Match& match = caster.GetMatch();
    PlayerList near = AiEvaluator::PlayersWithin(caster.GetTeam(), caster.Position(), 20);
    erase_if(near, [&](const MatchPlayer* mate) { return mate == &caster || mate->IsGoalkeeper(); });
    if (near.empty()) return NearestHelper(caster, caster.Position());

    const IntVector3 ball = match.BallOwner() ? match.BallOwner()->Position() : match.ball.CurrentPos();
    const int64_t goal = caster.GetTeam().OwnGoalSide();
    PlayerList behindBall, across;
    for (MatchPlayer* mate : near) {
        const IntVector3 place = mate->Position();
        if (place.x * goal <= ball.x * goal) continue;
        behindBall.push_back(mate);
        if ((ball.y - caster.Position().y) * (ball.y - place.y) < 0) across.push_back(mate);
    }
    return NearestInList(!across.empty() ? across : !behindBall.empty() ? behindBall : near, ball);
}

} // namespace

void FindTargets(const MatchPlayer& caster, PlayerList& list, SkillTargetSide side, int32_t rule, Parameters p)
{
    const MatchTeam& team = caster.GetTeam();
    if (side == SkillTargetSide::own) Add(list, caster.GetMatch().PlayerByIndex(caster.GetPlayerIndex()));
    if (side == SkillTargetSide::teamMate) AddByRule(list, caster, team, rule, p);
    if (side == SkillTargetSide::Opponent) AddByRule(list, caster, team.Opponent(), rule, p);
}

void GetEffectedPlayers(const MatchPlayer& caster, PlayerList& list, int32_t buff)
{
    const BuffDefinition* definition = caster.GetMatch().skillConstants.FindBuff(buff);
    if (!definition) return;
    const Config::PlayerBuffDefine& row = *definition->row;
    FindTargets(caster, list, static_cast<SkillTargetSide>(Config::First(row.TargetType)), Config::First(row.TargetVal),
                row.TargetBuffZone);
}

MatchPlayer* FindTeammateByRule(const MatchPlayer& caster, int32_t rule)
{
    if (rule == 2) return NearestCover(caster);
    if (rule != 1) return nullptr;
    // Just goal side of where the opponent with the ball will be.
    const MatchTeam& team = caster.GetTeam();
    const MatchPlayer& chaser = team.Opponent().BallChaser();
    return NearestHelper(caster, chaser.PositionIn(240) + team.OwnGoalVector());
}

int32_t LaneOf(const MatchPlayer& player)
{
    const int64_t edge = GameDefines::pitchHalfHL * 13 / 33, y = player.Position().y;
    return y > edge ? -1 : y < -edge ? 1 : 0;
}

} // namespace drevan::SkillUtil
