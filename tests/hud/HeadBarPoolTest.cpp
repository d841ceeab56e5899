/*
 * Checks what a pool of widgets shows above players' heads and how it reuses them. The fixture
 * builds the pool on a parking object; one test shows records and reads their texts back, the
 * other takes more widgets than the pool begins with and returns them all.
 */
#include "hud/HeadBarPool.h"

#include "hud/ScreenPackages.h"
#include "match/PosedMatch.h"

using namespace drevan;

class HeadBarPoolTest : public PosedMatch {
protected:
    HeadBarPoolTest()
    {
        AddScreenPackages(engine);
        // The optional delays the pool until the screen packages have been added.
        pool.emplace(engine.scene.Create("Parking"));
    }
    /// Shows the record above a player and returns the text on the part for its team, with "!" if that
    /// marks it as critical.
    std::string Show(FloatingTextRecord record)
    {
        // Sets the widget of the record, which the next line needs. The record is a copy, so the
        // caller's stays as it was.
        pool->ShowText(record, engine.scene.Create("Head"));
        const auto& tip = dynamic_cast<HeadBarTipWidget&>(*record.widget);
        const HeadBarTipWidget::Part& part = tip.parts[record.isOwn ? 0 : 1];
        // Exactly one of the two parts may be visible, or the user couldn't tell whose value it
        // is.
        EXPECT_NE(tip.parts[0].object->IsActiveSelf(), tip.parts[1].object->IsActiveSelf());
        const std::string text = part.text->text + (part.critical->Object().IsActiveSelf() ? "!" : "");
        pool->ReleaseRecordWidget(record);
        return text;
    }

    std::optional<HeadBarPool> pool;
};

TEST_F(HeadBarPoolTest, ShowsWhatAPlayerGainsAndLoses)
{
    using enum FloatingTextStyle;
    // A gain gets no mark even if it is critical.
    EXPECT_EQ(Show({.kind = Green, .value = 5, .isOwn = true, .critical = true}), "+5");
    EXPECT_EQ(Show({.kind = Yellow, .value = -12, .isOwn = true, .critical = true}), "-12!");
    EXPECT_EQ(Show({.kind = Yellow, .value = -12, .critical = true}), "-12!");
    EXPECT_EQ(Show({.kind = None, .value = -1}), "-1");
}

TEST_F(HeadBarPoolTest, GrowsWhenAllAreInUse)
{
    engine::SceneObject& head = engine.scene.Create("Head");
    std::vector<CanvasPanelBase*> taken;
    for (int i = 0; i < 16; ++i) // the pool begins with 15
        taken.push_back(&pool->Get(head, HeadBarWidgetKind::HeadBar));
    for (CanvasPanelBase* widget : taken)
        pool->Release(*widget, HeadBarWidgetKind::HeadBar);
    EXPECT_EQ(pool->IdleCount(HeadBarWidgetKind::HeadBar), 16);
    // Released widgets must leave the head, or they would move and vanish with it.
    EXPECT_TRUE(head.Children().empty());

    const auto& bar = dynamic_cast<PlayerHeadBarWidget&>(pool->Get(head, HeadBarWidgetKind::HeadBar));
    bar.ApplyDisplayMode(HeadBarDisplayMode::BarAndName, "Ronny 9 Vale");
    // Just the digit goes, so the spaces on both sides of it remain.
    EXPECT_EQ(bar.label->text, "Ronny  Vale"); // names are shown without digits
    bar.ApplyDisplayMode(HeadBarDisplayMode::OnlyTag, "Ronny");
    EXPECT_EQ(bar.label->text, "");
    EXPECT_TRUE(bar.tag->Object().IsActive());
    EXPECT_FALSE(bar.bars->IsActive());
}
