#pragma once

#include "engine/Colour.h"
#include "match/MatchTypes.h"
#include "stage/screen/Image.h"
#include "stage/screen/Slider.h"
#include "stage/screen/Widget.h"
#include "ui/widgets/CanvasPanelBase.h"

#include <array>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace drevan {

/// The kinds of widgets above a player's head: his bar, a floating number (HeadBarTips), praise such as "Great save"
/// (PerfectTips), the name of a skill, and that of a technique in large or small letters.
enum class HeadBarWidgetKind { None, HeadBar, HeadBarTips, PerfectTips, UISkillText, UITechText, UIMiniText };

/// The parts of a player's bar that are shown. The tag is a small sign that marks, for example, the user's player. Self
/// shows everything, with the name on a plate.
enum class HeadBarDisplayMode { None = -1, Self = 0, OnlyTag = 1, OnlyBar = 2, BarAndName = 3, BarAndTag = 4 };

/// The bar above a player, with his name and stamina.
struct PlayerHeadBarWidget : CanvasPanelBase {
    engine::SceneObject* bars = nullptr;
    // Two bars for the stamina, whose difference shows its last change; the skill's cooldown; the power of a kick
    stage::Slider *stamina = nullptr, *staminaSlow = nullptr, *coolDown = nullptr, *charge = nullptr;
    stage::Image *fill = nullptr, *skillIcon = nullptr, *tag = nullptr;
    engine::SceneObject* skillPlate = nullptr;
    stage::Widget* namePlate = nullptr;
    std::array<stage::Label*, 2> buffs{}; ///< numbers of helpful and of harmful effects
    std::array<stage::Image*, 4> tags{};  ///< pictures that `tag` can show
    std::array<stage::Image*, 2> fills{}; ///< pictures for `fill`: the user's team, the opponents

    void ApplyDisplayMode(HeadBarDisplayMode mode, const std::string& name) const;
};

/// A number that floats above a player, with one part for each team, or the name of the skill he uses.
struct HeadBarTipWidget : CanvasPanelBase {
    struct Part {
        engine::SceneObject* object = nullptr;
        stage::Label *text = nullptr, *critical = nullptr;
        stage::Animation* animation = nullptr;
    };
    std::array<Part, 2> parts{}; ///< the user's team first
    stage::Image* icon = nullptr;

    void ShowTip(bool isOwn, const std::string& text, FloatingTextStyle style, bool critical) const;
};

/// Praise, or the name of a technique.
struct TextPopupWidget : CanvasPanelBase {};

/// A number or name that floats above a player or is queued to appear.
struct FloatingTextRecord {
    FloatingTextStyle kind = FloatingTextStyle::None;
    std::string text{}, icon{};
    int32_t value = 0;
    bool isOwn = false, critical = false; ///< `isOwn`: for the user's team
    uint64_t endTime = 0;                 ///< match time in ms when it disappears
    HeadBarWidgetKind widgetKind = HeadBarWidgetKind::None;
    CanvasPanelBase* widget = nullptr;
};

/// The pool of widgets above the players' heads. It is filled before the match begins, and widgets are reused.
class HeadBarPool {
public:
    /// Unused widgets are children of `parking`.
    explicit HeadBarPool(engine::SceneObject& parking);

    CanvasPanelBase& Get(engine::SceneObject& parent, HeadBarWidgetKind kind);
    void Release(CanvasPanelBase& widget, HeadBarWidgetKind kind);

    void ShowText(FloatingTextRecord& record, engine::SceneObject& parent);
    void ReleaseRecordWidget(FloatingTextRecord& record) { Release(*record.widget, record.widgetKind); }

    size_t IdleCount(HeadBarWidgetKind kind) { return idle[kind].size(); }

private:
    void Fill(int count, HeadBarWidgetKind kind);

    engine::SceneObject& parking;
    std::vector<std::unique_ptr<CanvasPanelBase>> widgets;
    std::map<HeadBarWidgetKind, std::vector<CanvasPanelBase*>> idle;
};

} // namespace drevan
