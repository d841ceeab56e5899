#include "hud/PlayerCard.h"

#include "match/Match.h"

#include <algorithm>

namespace drevan {

void PlayerCard::OnHandOver(Match& match)
{
    const MatchPlayer* player = match.UserTeam().CurrentUserPlayer();
    card.SetActive(player && !view.isChatOpen);
    if (!player) return;
    constexpr float kWidth = 112, kLeast = 8;
    number.text = player->GetPlayerData().Number;
    name.text = player->GetPlayerData().LastName;
    skill.SetActive(!player->Skills().empty() && player->Skills().front().IsActiveTimeRunning());
    stamina.size.x = std::max(kLeast, kWidth * SFix::ToFloat(player->Stamina()));
}

} // namespace drevan
