#include "hud/PlayerCard.h"

#include "hud/Palette.h"
#include "match/Match.h"
#include "services/LTLocalization.h"
#include "stage/screen/Pages.h"
#include "ui/ScreenParts.h"

#include <algorithm>
#include <utility>

namespace drevan {

PlayerCard::PlayerCard(MatchPanelView& view) : MatchRegion(view, MatchRoot::Play, "ui://Match/PlayerCard")
{
    view.FadeOverPlay(card);
    Watch();
}

void PlayerCard::OnMatch(Match&) { shownPlayer = kNobody; }

void PlayerCard::OnHandOver(Match& match)
{
    constexpr float kWidth = 128, kMin = 8;
    const MatchPlayer* player = match.UserTeam().CurrentUserPlayer();
    card.Object().SetActive(player && !view.isChatOpen);
    if (!player) return;
    if (std::exchange(shownPlayer, player->GetPlayerIndex()) != player->GetPlayerIndex()) ShowPlayer(*player);
    stamina.size.x = std::max(kMin, kWidth * SFix::ToFloat(player->Stamina() / player->MaxStamina()));
    const bool isSkillActive = !player->Skills().empty() && player->Skills().front().IsActiveTimeRunning();
    skillIcon.colour = skillName.colour = isSkillActive ? Palette::kSun : Palette::kChalk;
}

void PlayerCard::ShowPlayer(const MatchPlayer& player)
{
    const PlayerData& data = player.GetPlayerData();
    ShowPortrait(GetObject("Player/head"), data);
    Get<stage::Label>("Player/Name").text = data.LastName;
    Get<stage::Label>("Player/Number").text = data.Number;
    Get<stage::Label>("Player/Role").text = data.CurroleName;
    GetPages("Player/Strength", "Quality").Select(data.CardBG);
    Get<stage::Label>("Player/Strength/title").text = std::to_string(data.BaseStat);
    const bool hasSkill = data.SkillID != 0 && player.Skills().front().Id() != 0; // the tables may lack the skill
    skill.SetActive(hasSkill);
    card.size.y = usualHeight - (hasSkill ? 0 : skill.GetComponent<stage::Widget>()->size.y);
    if (hasSkill) {
        ShowSkillIcon(skillIcon, player.Skills().front().Profile().icon);
        skillName.text = LTLocalization::GetText(player.Skills().front().DisplayName());
    }
    Get<stage::Animation>("Player").Play("Refresh");
}

} // namespace drevan
