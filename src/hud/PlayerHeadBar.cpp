#include "hud/PlayerHeadBar.h"

#include "data/MatchSetting.h"
#include "driver/Launch.h"
#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "hud/TutorialHints.h"
#include "match/Match.h"
#include "presentation/MatchFacts.h"
#include "services/LTLocalization.h"
#include "stage/screen/UiPackages.h"
#include "stage/screen/Widget.h"
#include "ui/ScreenParts.h"

#include <algorithm>
#include <cmath>

namespace drevan {

using engine::SceneObject;

namespace {

constexpr float kWithTag = 72, kWithBar = 44, kWithoutBar = 16; ///< height at which texts begin, in units

SceneObject& AddRoot(SceneObject& parent, const std::string& name)
{
    SceneObject& root = parent.GetScene().Create(name, &parent);
    root.AddComponent<stage::Widget>(engine::Vector2{}).pivot = {0.5f, 0};
    return root;
}

float PercentOf(const MatchPlayer& player) { return SFix::ToFloat(player.StaminaPercent()); }

} // namespace

PlayerHeadBar::PlayerHeadBar(HeadBarPool& pool, SceneObject& parent, const MatchPlayer& player)
    : pool(pool), player(&player), isOwn(player.TeamIndex() == player.GetTeam().GetMatch().UserSide()),
      root(AddRoot(parent, player.GetPlayerData().LastName)), textRoot(AddRoot(root, "TextRoot")),
      area(*root.GetComponent<stage::Widget>()), current(PercentOf(player)), front(current), back(current)
{
    root.SetActive(false); // until it has its place
}

void PlayerHeadBar::ChangeStamina(const StaminaChanged& changed)
{
    pending += SFix::ToFloat(changed.change);
    if (changed.style > FloatingTextStyle::Self) isByAbility = true;
}

void PlayerHeadBar::AddText(const FloatingText& text)
{
    const MatchSetting& setting = MatchSetting::Instance();
    FloatingTextRecord record{.kind = text.style, .icon = std::string(text.icon), .critical = text.critical};
    if (text.text.empty()) {
        record.isOwn = isOwn;
        record.value = static_cast<int32_t>(SFix::ToFloat(text.amount));
        if (setting.DamageNumShowMode && record.value != 0) queuedNumbers.push_back(std::move(record));
        return;
    }
    const bool isTechnique = text.style == FloatingTextStyle::TechText || text.style == FloatingTextStyle::MiniText;
    const bool isAuto = !player->GetTeam().GetMatch().UserTeam().HasUserControl();
    // 1 shows the names of techniques only while the computer plays, 2 never.
    if (isTechnique && (setting.TechUIShowType == 2 || (setting.TechUIShowType == 1 && !isAuto))) return;
    const MatchPlayer* source = player->GetTeam().GetMatch().PlayerByIndex(text.source);
    record.isOwn = source ? source->TeamIndex() == player->GetTeam().GetMatch().UserSide() : isOwn;
    // A text key, except for strategies and tips: they bring the text itself, which is translated like a prefab's.
    const std::string name(text.text);
    record.text = text.ability == SkillKind::TeamStrategy || text.style == FloatingTextStyle::Perfect
                      ? root.GetScene().GetEngine().Get<stage::UiPackages>().Translate(name)
                      : LTLocalization::GetText(name);
    queuedTexts.push_back(std::move(record));
}

// The bar

void PlayerHeadBar::Put2D(const Match& match, bool isCameraStopped, float charge)
{
    player = match.PlayerByIndex(player->GetPlayerIndex());
    now = match.SimTime();
    current = PercentOf(*player);
    if (std::exchange(lastPeriod, match.Period()) != match.Period()) Snap(current);
    ShowTexts();
    const Look look = Decide(match, isCameraStopped);
    if (look.isVisible && player->IsActive())
        ShowBar(match, look, charge);
    else
        ReleaseBar();
    textRoot.transform.SetLocalPosition({0, !widget ? kWithoutBar : look.tag >= 0 ? kWithTag : kWithBar, 0});
}

void PlayerHeadBar::Hide2D()
{
    ReleaseBar();
    pending = 0; // it would be out of date after the next restart
    isByAbility = false;
    for (auto* shown : {&shownNumbers, &shownTexts}) {
        for (FloatingTextRecord& record : *shown)
            pool.ReleaseRecordWidget(record);
        shown->clear();
    }
    queuedNumbers.clear();
    queuedTexts.clear();
}

bool PlayerHeadBar::IsMainPlayer(const Match& match) const
{
    return player == &MainPlayerOf(match.TeamAt(player->TeamIndex()));
}

PlayerHeadBar::Look PlayerHeadBar::Decide(const Match& match, bool isCameraStopped) const
{
    using enum HeadBarDisplayMode;
    enum Tag { Steered, Next, Opponent, Defending };
    const bool hidesName = now <= hidesNameUntil; // a floating number takes its place
    Look look{.mode = isOwn ? hidesName ? BarAndTag : Self : hidesName ? OnlyBar : BarAndName};
    if (!MatchSetting::Instance().IsCursorMode()) return look; // no bars, as at penalties
    const bool isAttack = Launch::Instance()->userInput.Layout().IsAttack();
    if (isCameraStopped) {
        look.isVisible = player == match.BallOwner();
    } else if (IsMainPlayer(match)) {
        look.isVisible = true;
        look.tag = !isOwn ? Opponent : isAttack ? Steered : Defending;
    } else if (player->GetFormationEntry().role == PlayerRole::GK) {
        look.isVisible = true;
        look.mode = hidesName ? OnlyBar : BarAndName;
    } else if (isOwn && !isAttack && match.UserTeam().SwitchCandidate() == player) {
        look = {true, OnlyTag, Next};
    } else if (framesLeft > 0 || (pending != 0 && isByAbility)) {
        look = {true, OnlyBar};
    }
    return look;
}

void PlayerHeadBar::ShowBar(const Match& match, const Look& look, float charge)
{
    if (!widget) {
        widget = static_cast<PlayerHeadBarWidget*>(&pool.Get(root, HeadBarWidgetKind::HeadBar));
        widget->animation->Play("HP_Reset");
        widget->fill->sprite = widget->fills[isOwn ? 0 : 1]->sprite;
        widget->fill->colour = ColourOf(player->GetTeam().GetTeamData());
        front = std::min(front, current - pending); // also shows what was gained while the bar was hidden
    }
    if (std::exchange(shownMode, look.mode) != look.mode)
        widget->ApplyDisplayMode(look.mode, player->GetPlayerData().LastName);
    if (look.tag >= 0) {
        widget->tag->sprite = widget->tags[look.tag]->sprite;
        widget->tag->colour = widget->tags[look.tag]->colour;
    }
    MoveStamina();
    const float most = 100 * SFix::ToFloat(player->MaxStamina());
    widget->stamina->Set(front / most);
    widget->staminaSlow->Set(back / most);
    ShowKick(charge);
    ShowCoolDown(match);
    ShowBuffs();
}

void PlayerHeadBar::ReleaseBar()
{
    if (widget) {
        widget->Reset();
        pool.Release(*std::exchange(widget, nullptr), HeadBarWidgetKind::HeadBar);
        shownMode = HeadBarDisplayMode::None;
        pending = 0;
        isByAbility = false;
    }
    Snap(current);
}

void PlayerHeadBar::Snap(float stamina)
{
    front = back = stamina;
    step = 0;
    anim = StaminaAnim::None;
    framesLeft = 0;
}

/// A gain moves the slow bar at once, and the front one follows; a loss works the other way round. In online matches a
/// loss may be reported late, so the slow bar starts from where it was before the loss.
void PlayerHeadBar::MoveStamina()
{
    constexpr int kFrames = Launch::kFrameRate;
    if (pending != 0) {
        const bool isLoss = pending < 0;
        anim = isLoss ? StaminaAnim::Reduce : StaminaAnim::Add;
        if (isLoss) back = std::max(back, current - pending);
        (isLoss ? front : back) = current;
        step = (current - (isLoss ? back : front)) / kFrames;
        framesLeft = kFrames * 3 / 2;
        pending = 0;
        isByAbility = false;
        return;
    }
    if (anim == StaminaAnim::None) return Snap(current);
    --framesLeft;
    const bool isLoss = anim == StaminaAnim::Reduce;
    float& moving = isLoss ? back : front;
    (isLoss ? front : back) = current;
    moving += step;
    if (isLoss ? moving <= current : moving >= current) Snap(current);
}

void PlayerHeadBar::ShowKick(float charge) const
{
    widget->charge->Object().SetActive(charge > 0 && shownMode != HeadBarDisplayMode::OnlyTag);
    widget->charge->Set(charge);
}

/// Shows the skill's cooldown above the user's player, if the skill suits what the team does now: attack or defend.
void PlayerHeadBar::ShowCoolDown(const Match& match) const
{
    enum { ForAttack = 1, ForDefence = 2 };
    constexpr int32_t kBuiltIn[] = {995, 996}; // the built-in sidestep and power shot
    const auto fits = [&](const PlayerSkill& skill) {
        const bool isAttack = Launch::Instance()->userInput.Layout().IsAttack();
        return skill.HasButton(isAttack) && std::ranges::count(kBuiltIn, skill.Id()) == 0 &&
               skill.Profile().skillType != (isAttack ? ForDefence : ForAttack);
    };
    const bool isShown = isOwn && IsMainPlayer(match) && shownMode != HeadBarDisplayMode::OnlyTag &&
                         !widget->charge->Object().IsActiveSelf() && !player->Skills().empty() &&
                         fits(player->Skills().front());
    widget->coolDown->Object().SetActive(isShown);
    if (!isShown) return;
    const PlayerSkill& skill = player->Skills().front();
    const float ready = 1 - skill.CooldownRemainingRatio();
    widget->coolDown->Set(ready);
    widget->skillPlate->SetActive(ready >= 1);
    if (ready >= 1) ShowSkillIcon(*widget->skillIcon, skill.Profile().icon);
}

void PlayerHeadBar::ShowBuffs() const
{
    constexpr float kWidth = 34;
    float place = 0;
    for (const bool isHarmful : {false, true}) {
        const int32_t count = shownMode == HeadBarDisplayMode::OnlyTag ? 0 : player->Effects().BuffCount(isHarmful);
        stage::Label& label = *widget->buffs[isHarmful];
        SceneObject& buff = *label.Object().Parent();
        buff.SetActive(count > 0);
        if (count == 0) continue;
        label.text = std::to_string(count);
        buff.transform.SetLocalPosition({std::exchange(place, kWidth), 0, 0});
    }
}

// Texts

void PlayerHeadBar::ShowTexts()
{
    Expire(shownNumbers);
    Expire(shownTexts);
    ShowNumber();
    ShowName();
}

void PlayerHeadBar::Expire(std::vector<FloatingTextRecord>& shown)
{
    std::erase_if(shown, [this](FloatingTextRecord& record) {
        if (record.endTime > now) return false;
        pool.ReleaseRecordWidget(record);
        return true;
    });
}

/// Shows one number at a time so that it can be read, the newest first.
void PlayerHeadBar::ShowNumber()
{
    constexpr uint64_t kStays = 1000, kGap = 200;
    if (queuedNumbers.empty() || now < nextNumber) return;
    FloatingTextRecord& record = shownNumbers.emplace_back(std::move(queuedNumbers.back()));
    queuedNumbers.pop_back();
    record.endTime = hidesNameUntil = now + kStays;
    nextNumber = now + kGap;
    pool.ShowText(record, root);
    if (record.value >= 0 || !widget) return;
    widget->animation->Play("HP_Change");
    const MatchPanelView* view = MatchPanelView::Instance();
    const bool isUserPlayer = player->GetTeam().GetMatch().UserTeam().CurrentUserPlayer() == player;
    if (isUserPlayer && view && view->Hints()) view->Hints()->ShowFatiguePage();
}

void PlayerHeadBar::ShowName()
{
    constexpr uint64_t kStays = 1500, kTipStays = 1000, kGap = 150;
    const auto show = [&](FloatingTextRecord record, std::vector<FloatingTextRecord>& shown, uint64_t ms) {
        record.endTime = now + ms;
        pool.ShowText(shown.emplace_back(std::move(record)), textRoot);
    };
    const auto isTip = [](const FloatingTextRecord& record) { return record.kind == FloatingTextStyle::Perfect; };
    for (const FloatingTextRecord& record : queuedTexts)
        if (isTip(record)) show(record, shownNumbers, kTipStays);
    std::erase_if(queuedTexts, isTip);

    if (queuedTexts.empty() || now < nextText) return;
    show(std::move(queuedTexts.back()), shownTexts, kStays);
    queuedTexts.pop_back();
    nextText = now + kGap;
    Stack();
}

/// Stacks up to three texts, with the oldest in front. A fourth isn't shown.
void PlayerHeadBar::Stack()
{
    constexpr struct {
        engine::Vector3 position;
        float alpha;
    } kPlaces[] = {{{0, 0, 0}, 1}, {{10, 18, 0}, 0.7f}, {{-10, 32, 0}, 0.5f}};
    while (shownTexts.size() > std::size(kPlaces)) {
        pool.ReleaseRecordWidget(shownTexts.back());
        shownTexts.pop_back();
    }
    for (size_t i = shownTexts.size(); i-- > 0;) {
        SceneObject& text = *shownTexts[i].widget->root;
        text.SetParent(&root, false);
        text.SetParent(&textRoot, false); // as the last child, which is drawn in front
        text.transform.SetLocalPosition(kPlaces[i].position);
        if (auto* area = text.GetComponent<stage::Widget>()) area->alpha = kPlaces[i].alpha;
    }
}

/// Returns the area of the bar and the texts, relative to the head.
stage::Rect PlayerHeadBar::CoveredArea() const
{
    constexpr float kBar = 72, kText = 160, kTextHeight = 60;
    constexpr stage::Rect kTag{{-12, 46}, {12, 66}};
    if (shownMode == HeadBarDisplayMode::OnlyTag && shownTexts.empty()) return kTag;
    const float name = widget && !widget->label->text.empty() ? widget->namePlate->size.x : 0;
    const float width = std::max({kBar, name, shownTexts.empty() ? 0 : kText});
    const float height = textRoot.transform.LocalPosition().y + (shownTexts.empty() ? 0 : kTextHeight);
    return {{-width / 2, 0}, {width / 2, height}};
}

void PlayerHeadBar::Place(std::optional<engine::Vector2> head, std::vector<stage::Rect>& taken)
{
    constexpr float kFade = 8; // overlap in units at which the bar has faded completely
    root.SetActive(head && (widget || !shownNumbers.empty() || !shownTexts.empty()));
    if (!root.IsActiveSelf()) return;
    root.transform.SetLocalPosition({head->x, head->y, 0});
    const stage::Rect fromHead = CoveredArea(), covered{*head + fromHead.from, *head + fromHead.to};
    area.alpha = 1;
    for (const stage::Rect& other : taken) {
        const engine::Vector2 overlap = Common(covered, other).Size();
        area.alpha = std::min(area.alpha, 1 - std::min(overlap.x, overlap.y) / kFade);
    }
    area.alpha = std::max(area.alpha, 0.0f);
    if (area.alpha > 0) taken.push_back(covered);
}

} // namespace drevan
