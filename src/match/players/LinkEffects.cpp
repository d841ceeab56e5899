// The links that abilities create between players, and whom they catch.

#include "match/Match.h"
#include "match/skills/SkillUtil.h"
#include "math/FixLiteral.h"

namespace drevan {

namespace {

/// Returns how long a link has to exist before it can catch anybody, in ms.
constexpr uint64_t SettleTime(const LinkRecord& link) { return link.toOpponent ? 1600 : 800; }

} // namespace

void PlayerEffects::AddTeammateLinkEffect(std::string_view effect, int32_t ms, const MatchPlayer* teammate)
{
    AddLink(effect, ms, teammate, false);
}

// During immunity, new links to opponents are refused, while those to teammates still go through.
void PlayerEffects::AddOpponentLinkEffect(std::string_view effect, int32_t ms, const MatchPlayer* opponent)
{
    if (Now() >= state.immuneUntil) AddLink(effect, ms, opponent, true);
}

void PlayerEffects::AddLink(std::string_view effect, int32_t ms, const MatchPlayer* target, bool toOpponent)
{
    // A refused link is neither stored nor shown, so the display stays in step with the list.
    if (effect.empty() || effect == "0" || !target || !target->IsActive() || state.links.IsFull()) return;
    const PlayerIndex linked = target->GetPlayerIndex();
    // An end time of 0 means no time limit, as for any `ms` of 0 or less; 3000 ms at time 5000 end
    // at 8000.
    state.links.push_back({Now(), ms > 0 ? Now() + ms : 0, linked, toOpponent, effect});
    GetMatch().outbox.Send(EffectShown{.name = effect,
                                       .player = owner.GetPlayerIndex(),
                                       .ms = ms,
                                       .owner = owner.TeamIndex(),
                                       .linked = linked,
                                       .fades = false});
}

bool PlayerEffects::IsLinkOver(const LinkRecord& link) const
{
    const MatchPlayer* target = GetMatch().PlayerByIndex(link.target);
    if ((link.endTime != 0 && Now() >= link.endTime) || !target->IsActive()) return true;
    // A link to an opponent lasts while he owns the ball; one to a teammate breaks as soon as the
    // owner's team attacks.
    return link.toOpponent ? GetMatch().BallOwner() != target : owner.GetTeam().IsAttacking();
}

MatchPlayer* PlayerEffects::CaughtBy(const LinkRecord& link) const
{
    constexpr int32_t kReach = 8;
    constexpr SFix kHalfWidth = 0.8_fix * 10000;
    MatchPlayer* target = GetMatch().PlayerByIndex(link.target);
    if (link.toOpponent) return SkillUtil::IsWithinDistance(owner, *target, kReach) ? target : nullptr;
    MatchPlayer* runner = GetMatch().BallOwner();
    // A teammate link catches an opponent who both owns the ball and touched it last, inside the
    // strip between the two linked players.
    const bool runsWithBall = runner && runner == GetMatch().LastToucher() && runner->TeamIndex() != owner.TeamIndex();
    const bool isCaught =
        runsWithBall && SkillUtil::PointInArea(runner->Position(), owner.Position(), target->Position(), kHalfWidth);
    return isCaught ? runner : nullptr;
}

/// Updates the links, the newest first. A link ends once it has caught somebody.
void PlayerEffects::TickLinks()
{
    for (size_t i = state.links.size(); i-- > 0;) {
        // A copy, because the record is erased below but still needed to hide the link.
        const LinkRecord link = state.links[i];
        const bool isOver = IsLinkOver(link);
        // An opponent link made at 5000 can catch from 6601 on, a teammate link from 5801.
        MatchPlayer* caught = !isOver && Now() > link.startTime + SettleTime(link) ? CaughtBy(link) : nullptr;
        if (!isOver && !caught) continue;
        // Erased before OnLineCollision, so that abilities set off there no longer find this link.
        state.links.erase(&state.links[i]);
        // A link that ran out of time needs no message, as its duration was sent at the start.
        if (link.endTime == 0 || Now() < link.endTime) HideLink(link);
        if (caught) owner.OnLineCollision(*caught);
        i = std::min(i, state.links.size()); // the caught player's and the owner's abilities may have changed the list
    }
}

void PlayerEffects::HideLink(const LinkRecord& link)
{
    GetMatch().outbox.Send(EffectShown{
        .op = EffectRecordOp::Delete, .name = link.effect, .player = owner.GetPlayerIndex(), .linked = link.target});
}

void PlayerEffects::ResetSituation()
{
    // Has to come before the clearing, as the messages are built from the records.
    for (const LinkRecord& link : state.links)
        HideLink(link);
    state.links.clear();
}

} // namespace drevan
