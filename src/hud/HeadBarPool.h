#pragma once

#include "engine/Colour.h"
#include "match/Words.h"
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

/// What can be above a player's head.
enum class HeadBarWidgetKind { None, HeadBar, HeadBarTips, PerfectTips, UISkillText, UITechText, UIMiniText };

/// What a bar shows apart from what it stands for.
enum class HeadBarDisplayMode { None = -1, Self = 0, OnlyTag = 1, OnlyBar = 2, BarAndName = 3, BarAndTag = 4 };

/// Name and stamina of a player.
struct PlayerHeadBarWidget : CanvasPanelBase {
    engine::SceneObject* bars = nullptr;
    stage::Slider *stamina = nullptr, *staminaSlow = nullptr, *coolDown = nullptr, *charge = nullptr;
    stage::Image *fill = nullptr, *skillIcon = nullptr, *tag = nullptr;
    engine::SceneObject* skillPlate = nullptr;
    stage::Widget* namePlate = nullptr;
    std::array<stage::Label*, 2> buffs{}; ///< how many help him, and how many harm him
    std::array<stage::Image*, 4> tags{};  ///< pictures for the tag
    std::array<stage::Image*, 2> fills{}; ///< pictures for the bar, by side: the user's first

    void ApplyDisplayMode(HeadBarDisplayMode mode, const std::string& name) const;
};

/// A number that rises from a player, on one side's part of the widget, or the name of his skill.
struct HeadBarTipWidget : CanvasPanelBase {
    struct Part {
        engine::SceneObject* object = nullptr;
        stage::Label *text = nullptr, *critical = nullptr;
        stage::Animation* animation = nullptr;
    };
    std::array<Part, 2> parts{}; ///< the user's side first
    stage::Image* icon = nullptr;

    void ShowTip(bool isOwn, const std::string& text, FloatingTextStyle style, bool critical) const;
};

/// A text that pops up.
struct TextPopupWidget : CanvasPanelBase {};

/// A number or name above a player, on its way onto the screen or there.
struct FloatingTextRecord {
    FloatingTextStyle kind = FloatingTextStyle::None;
    std::string text{}, icon{};
    int32_t value = 0;
    bool isOwn = false, critical = false; ///< of the user's side
    uint64_t endTime = 0;                 ///< of the match, in ms
    HeadBarWidgetKind widgetKind = HeadBarWidgetKind::None;
    CanvasPanelBase* widget = nullptr;
};

/// The widgets of a match screen that hang above players. They are made before the match begins, and used again.
class HeadBarPool {
public:
    /// What nobody uses lies on that object.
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
