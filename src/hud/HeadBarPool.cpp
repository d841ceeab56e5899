/*
 * Builds the widgets that float above players from prefabs, lends them out and takes them back.
 * The constructor stocks each row of `kTemplates`: Fill creates a prefab, has the row's make
 * function bind its parts, and notes the widget twice, as owner in `widgets` and as a plain
 * pointer in `idle`. Get moves a widget from `idle` to a parent and Release parks it again.
 * ShowText picks the kind for a record, borrows the widget and fills it in, and leaves widget and
 * kind in the record so that ReleaseRecordWidget can return it.
 */
#include "hud/HeadBarPool.h"

#include "engine/Log.h"
#include "hud/Palette.h"
#include "services/LTLocalization.h"
#include "services/Util.h"
#include "stage/Prefab.h"
#include "ui/Layout.h"
#include "ui/ScreenParts.h"

namespace drevan {

using engine::SceneObject;
using stage::Animation;
using stage::Image;
using stage::Label;
using stage::Slider;

namespace {

constexpr engine::Colour kOwnText{248 / 255.0f, 1, 107 / 255.0f}, kOtherText{1, 146 / 255.0f, 121 / 255.0f};

std::unique_ptr<CanvasPanelBase> MakeBar(Layout& parts)
{
    auto bar = std::make_unique<PlayerHeadBarWidget>();
    bar->label = &parts.Get<Label>("Name");
    bar->namePlate = &parts.Get<stage::Widget>("Plate");
    bar->animation = &parts.Get<Animation>();
    bar->bars = &parts.GetObject("SliderGroup");
    bar->stamina = &parts.Get<Slider>("SliderGroup/Slider");
    bar->fill = &parts.Get<Image>("SliderGroup/Slider/fill");
    bar->staminaSlow = &parts.Get<Slider>("SliderGroup/SliderSlow");
    bar->coolDown = &parts.Get<Slider>("ColdDown");
    bar->skillIcon = &parts.Get<Image>("ColdDown/SkillBg/SkillIcon");
    // The plate is the icon's parent, "SkillBg", which itself lies below "ColdDown".
    bar->skillPlate = bar->skillIcon->Object().Parent();
    bar->charge = &parts.Get<Slider>("StorageBar");
    bar->buffs = {&parts.Get<Label>("SliderGroup/BuffGroup/buff/Text"),
                  &parts.Get<Label>("SliderGroup/BuffGroup/debuff/Text")};
    bar->tag = &parts.Get<Image>("Tag");
    bar->tags = parts.GetRow<Image, 4>("TextureRoot/Tag", 1);
    bar->fills = parts.GetRow<Image, 2>("TextureRoot/Bar_", 1);
    // The plate is switched off separately although it lies inside the cooldown object, so
    // activating the cooldown alone does not bring it up.
    for (SceneObject* hidden : {&bar->coolDown->Object(), bar->skillPlate, &bar->charge->Object()})
        hidden->SetActive(false);
    return bar;
}

// Binds part 0 to "Self" and part 1 to "Enemy", the order on which ShowTip relies. The widget's
// own `label` is not bound here, so ShowText has to finish with numbers before it reaches the code
// that uses `label`.
std::unique_ptr<CanvasPanelBase> MakeNumber(Layout& parts)
{
    auto tip = std::make_unique<HeadBarTipWidget>();
    for (size_t i = 0; i < tip->parts.size(); ++i) {
        const std::string name = i == 0 ? "Self" : "Enemy";
        HeadBarTipWidget::Part& part = tip->parts[i];
        part = {&parts.Get<Label>(name).Object(), &parts.Get<Label>(name), &parts.Get<Label>(name + "/crit"),
                &parts.Get<Animation>(name)};
        // Set once per widget, because ShowTip only switches this label on or off.
        part.critical->text = LTLocalization::GetText("Critical");
        part.object->SetActive(false);
    }
    return tip;
}

// Uses the same type as the numbers but binds `icon` and leaves `parts` null. ShowTip must
// therefore not be called on these widgets.
std::unique_ptr<CanvasPanelBase> MakeSkill(Layout& parts)
{
    auto tip = std::make_unique<HeadBarTipWidget>();
    tip->label = &parts.Get<Label>("Name");
    tip->icon = &parts.Get<Image>("Icon");
    tip->animation = &parts.Get<Animation>();
    return tip;
}

std::unique_ptr<CanvasPanelBase> MakePopup(Layout& parts)
{
    auto popup = std::make_unique<TextPopupWidget>();
    popup->label = &parts.Get<Label>("Talent");
    popup->animation = &parts.Get<Animation>();
    return popup;
}

// Binds no animation; ShowText tests the pointer before it plays "in".
std::unique_ptr<CanvasPanelBase> MakeTip(Layout& parts)
{
    auto popup = std::make_unique<TextPopupWidget>();
    popup->label = &parts.Get<Label>("Text");
    return popup;
}

// How to make one kind of widget: `count` is the stock built up front, and `make` binds the parts
// of a freshly created prefab.
struct Template {
    HeadBarWidgetKind kind;
    int count;
    const char* prefab;
    std::unique_ptr<CanvasPanelBase> (*make)(Layout& parts);
};
// Together the rows put 15 + 30 + 3 + 3 + 5 + 15 = 71 widgets in stock. Fill dereferences the row
// it finds without a check, so a kind without a row, such as None, must not be requested.
constexpr Template kTemplates[] = {
    {HeadBarWidgetKind::HeadBar, 15, "HeadBar_New", MakeBar},
    {HeadBarWidgetKind::HeadBarTips, 30, "Effect/FatigueHub", MakeNumber},
    {HeadBarWidgetKind::PerfectTips, 3, "Effect/FatigueHub2", MakeTip},
    {HeadBarWidgetKind::UISkillText, 3, "Effect/UI_SkillText", MakeSkill},
    {HeadBarWidgetKind::UITechText, 5, "Effect/UI_TalentText", MakePopup},
    {HeadBarWidgetKind::UIMiniText, 15, "Effect/UI_TalentText2", MakePopup},
};

// Styles without a case of their own are numbers, so a new style that shows a name needs a case
// here.
HeadBarWidgetKind KindFor(FloatingTextStyle style)
{
    switch (style) {
    case FloatingTextStyle::Perfect: return HeadBarWidgetKind::PerfectTips;
    case FloatingTextStyle::SkillText: return HeadBarWidgetKind::UISkillText;
    case FloatingTextStyle::TechText: return HeadBarWidgetKind::UITechText;
    case FloatingTextStyle::MiniText: return HeadBarWidgetKind::UIMiniText;
    default: return HeadBarWidgetKind::HeadBarTips;
    }
}

} // namespace

void PlayerHeadBarWidget::ApplyDisplayMode(HeadBarDisplayMode mode, const std::string& name) const
{
    using enum HeadBarDisplayMode;
    constexpr float kMargin = 24;
    label->text = mode == Self || mode == BarAndName ? Util::RemoveNumber(name) : "";
    label->colour = mode == Self ? Palette::kSun : Palette::kChalk;
    namePlate->Object().SetActive(mode == Self);
    // Measured after the text is set, so the plate fits the new name: a text 80 wide gives a plate
    // of 104.
    namePlate->size.x = label->TextSize().x + kMargin;
    tag->Object().SetActive(mode == Self || mode == OnlyTag || mode == BarAndTag);
    bars->SetActive(mode == Self || mode == OnlyBar || mode == BarAndName || mode == BarAndTag);
}

void HeadBarTipWidget::ShowTip(bool isOwn, const std::string& text, FloatingTextStyle style, bool critical) const
{
    // The order must follow the values of FloatingTextStyle, starting at 1.
    constexpr const char* kClips[] = {"Self",         "Yellow0",  "YellowStrong0", "Green0",
                                      "GreenStrong0", "Special0", "Damage_Small0", "Purple0"};
    const Part& part = parts[isOwn ? 0 : 1];
    // A reused widget may still show the other side's part from its last use.
    parts[isOwn ? 1 : 0].object->SetActive(false);
    part.object->SetActive(true);
    part.text->text = text;
    part.critical->Object().SetActive(critical);
    if (isOwn) {
        constexpr engine::Colour kYellow{1, 254 / 255.0f, 167 / 255.0f}, kPlain{0, 0, 0, 70 / 255.0f};
        // Set on each own number, so that a reused label does not keep the yellow outline of an
        // earlier one.
        part.text->outlineColour = style == FloatingTextStyle::Yellow ? kYellow : kPlain;
    }
    const auto clip = static_cast<size_t>(style) - 1; // None and unknown styles use the first clip
    // A style with the value 3 plays entry 2, "YellowStrong0". For the value 0 the unsigned
    // subtraction wraps to the largest size_t, which fails the range test and so selects entry 0.
    part.animation->Play(kClips[clip < std::size(kClips) ? clip : 0]);
}

HeadBarPool::HeadBarPool(SceneObject& parking) : parking(parking)
{
    for (const Template& entry : kTemplates)
        Fill(entry.count, entry.kind);
}

void HeadBarPool::Fill(int count, HeadBarWidgetKind kind)
{
    const Template& from = *std::ranges::find(kTemplates, kind, &Template::kind);
    while (--count >= 0) {
        SceneObject& object = stage::AddPrefab(parking, from.prefab);
        object.SetActive(false);
        Layout parts(object);
        // The vector owns the widgets through pointers, so their addresses stay valid in `idle`
        // and with borrowers when it grows.
        auto& widget = *widgets.emplace_back(from.make(parts));
        widget.root = &object;
        idle[kind].push_back(&widget);
    }
}

// Lends out the widget that was released last. Text, colours and pictures are still those of its
// previous use, so the caller has to set whatever it shows.
CanvasPanelBase& HeadBarPool::Get(SceneObject& parent, HeadBarWidgetKind kind)
{
    auto& free = idle[kind];
    // Fill appends to the same vector that `free` refers to, so it holds a widget afterwards. The
    // pool grows by one on such a shortage and does not shrink again.
    if (free.empty()) Fill(1, kind);
    CanvasPanelBase& widget = *free.back();
    free.pop_back();
    widget.root->SetParent(&parent, false);
    widget.root->transform.SetLocalPosition({});
    widget.root->SetActive(true);
    return widget;
}

// Call this once for each Get, with the same kind. A widget released twice would be lent to two
// users at once, and one filed under another kind could break the cast in ShowText.
void HeadBarPool::Release(CanvasPanelBase& widget, HeadBarWidgetKind kind)
{
    widget.root->SetActive(false);
    widget.root->SetParent(&parking, false);
    idle[kind].push_back(&widget);
}

// Overwrites `record.widget`, so a widget that the record still holds must be released first.
void HeadBarPool::ShowText(FloatingTextRecord& record, SceneObject& parent)
{
    record.widgetKind = KindFor(record.kind);
    record.widget = &Get(parent, record.widgetKind);
    if (record.widgetKind == HeadBarWidgetKind::HeadBarTips) {
        // The format writes a minus itself but no plus: 5 becomes "+5", 0 stays "0" and -3 stays
        // "-3".
        const std::string text = fmt::format("{}{}", record.value >= 1 ? "+" : "", record.value);
        // The cast holds because MakeNumber builds all widgets of this kind. The critical mark
        // appears only for values below 1, so a critical +5 goes without it.
        static_cast<HeadBarTipWidget*>(record.widget)
            ->ShowTip(record.isOwn, text, record.kind, record.critical && record.value < 1);
        return;
    }
    stage::Label& label = *record.widget->label;
    label.text = record.text;
    // Praise keeps the colour of its prefab.
    if (record.kind != FloatingTextStyle::Perfect) label.colour = record.isOwn ? kOwnText : kOtherText;
    // Numbers have returned above, so this type can only be the name of a skill here.
    if (auto* skill = dynamic_cast<HeadBarTipWidget*>(record.widget)) {
        constexpr float kGap = 16;
        // Needs the text set above, since its width decides the place: the label is taken as
        // centred, so a text 100 wide puts the icon at x = -50 - 16 = -66.
        engine::Transform& icon = skill->icon->Object().transform;
        // Left of the text, since there may be other texts above it.
        icon.SetLocalPosition({-label.TextSize().x / 2 - kGap, icon.LocalPosition().y, 0});
        ShowSkillIcon(*skill->icon, record.icon);
    }
    if (record.widget->animation) record.widget->animation->Play("in");
}

} // namespace drevan
