/*
 * Tests the sizes that widgets work out for themselves: rows with end caps, lists, gauges and
 * tiled icons. Sizes are fractions of a screen of 1024 x 768, so most checks convert them to
 * pixels, where rounding shows. The gauge and the icon also need an entry in the art, which their
 * tests define first as 64 x 64 pixels.
 */
#include "tests/ships/TestShips.h"
#include "tests/ui/ArtProgram.h"

#include "widgets/EndCapRow.h"
#include "widgets/HXFillGauge.h"
#include "widgets/HXSubPane.h"
#include "widgets/HXTiledIcon.h"

#include <cmath>

using Widgets = ArtProgram;

static long ToPixelsAcross(float fraction) { return std::lround(fraction * 1024); }

TEST_F(Widgets, RowPiecesMeetAndFillTheWidthExactly)
{
    const EndCapRow::Artwork artwork{{17 / 1024.0f, 23 / 768.0f}, {6 / 1024.0f, 23 / 768.0f}};
    for (const float height : {0.0299f, 0.05f, 0.0f})
        for (const float width : {0.2f, 0.3337f}) {
            const EndCapRow row = EndCapRow::WithWidth(artwork, width, height);
            EXPECT_EQ(ToPixelsAcross(row.GetWidth()), ToPixelsAcross(width));
            // Compared exactly, since the smallest difference would be a gap or an overlap between
            // the pieces.
            EXPECT_EQ(row.body.GetRight(), row.rightCap.left);
            // At a height of 0.05, or 38.4 pixels, the cap of 17 x 23 becomes 28.4 pixels wide.
            // The tolerance leaves room for whole pixels.
            EXPECT_NEAR(row.leftCap.width * 1024, 17 * height * 768 / 23, 0.7) << "the cap keeps its proportions";
        }
    EXPECT_EQ(EndCapRow::WithWidth({}, 0.2f, 0.03f).leftCap.width, 0) << "without artwork";
}

// 0.003 is 2.3 pixels here. Summing that, and stacking by 2, would misplace the end of a long list.
TEST_F(Widgets, AListIsAsTallAsItsVisibleItems)
{
    auto* list = new HXSubPane(0.003f, false);
    g_kRootWindow.AddChild(list);
    for (int i = 0; i < 40; ++i)
        list->AddChild(new RKPane(0.1f, 0.03f));
    EXPECT_NEAR(list->GetHeight(), list->GetLastChild()->GetBottom(), 1e-5);

    list->GetNthChild(1)->SetNotVisible();
    delete list->GetFirstChild(); // without telling the list
    // Of 40 items one is hidden and one deleted. Each takes 23 pixels and a gap of 2, and no gap
    // follows the last: 38 * 25 - 2 = 948.
    EXPECT_NEAR(list->GetHeight() * 768, 38 * 25 - 2, 0.01);
}

TEST_F(Widgets, GaugesFollowTheirSubsystem)
{
    art->SetIconLocation(1, 0, 0, 0, 64, 64);
    auto ship = TestShips::Make();
    auto* gauge = new HXFillGauge(1, "Art");
    gauge->Resize(0.25f, 0.02f);
    gauge->SetObject(ship->GetHull());
    gauge->SetAlternateColor({1, 0, 0, 1});
    g_kRootWindow.AddChild(gauge);
    const auto* fill = gauge->GetOwnChild<RKIcon>(0);
    // Updates the gauges before measuring, as the fill doesn't follow its subsystem until then.
    // The gauge is 256 pixels wide, so 0.75 fills 192 and a quarter 64.
    const auto filled = [&] { return HXFillGauge::UpdateAll(), ToPixelsAcross(fill->GetWidth()); };

    gauge->SetGetters(HXFillGauge::CONDITION, HXFillGauge::MAX_CONDITION, HXFillGauge::IS_DISABLED);
    ship->GetHull()->SetConditionPercentage(0.75f);
    EXPECT_EQ(filled(), 192);
    EXPECT_EQ(fill->GetColor(), NiColorA::WHITE);

    gauge->SetGetters(HXFillGauge::MAIN_BATTERY_POWER, HXFillGauge::MAIN_BATTERY_LIMIT);
    EXPECT_EQ(filled(), 0) << "a hull has no battery";
    gauge->SetObject(ship->GetPowerSubsystem());
    ship->GetPowerSubsystem()->SetMainBatteryPower(ship->GetPowerSubsystem()->GetMainBatteryLimit() / 4);
    EXPECT_EQ(filled(), 64);
    // The subsystem dies with its ship, and the gauge has to show empty instead of reading it.
    ship.reset();
    EXPECT_EQ(filled(), 0);
}

TEST_F(Widgets, TiledIconsRepeatByCountOrBySize)
{
    art->SetIconLocation(1, 0, 0, 0, 64, 64);
    auto* icon = new HXTiledIcon("Art", 1);
    icon->Resize(160 / 1024.0f, 128 / 768.0f);
    icon->SetTileNum(HXTiledIcon::DIRECTION_X, 3);
    // This count has no effect because tiling is switched on for X alone, so Y keeps a single
    // repeat.
    icon->SetTileNum(HXTiledIcon::DIRECTION_Y, 4);
    icon->SetTiling(HXTiledIcon::DIRECTION_X, true);
    g_kRootWindow.AddChild(icon);
    const auto repeats = [icon] {
        icon->Layout();
        const NiPoint2 span = icon->GetIconPoly()->GetTexCoords()[2] - icon->GetIconPoly()->GetTexCoords()[0];
        return NiPoint2{std::abs(span.x), std::abs(span.y)};
    };
    EXPECT_EQ(repeats(), (NiPoint2{3, 1}));
    // Now the size decides and not the count: 160 pixels hold 2.5 tiles of 64.
    icon->SetTileSize(HXTiledIcon::DIRECTION_X, true);
    EXPECT_EQ(repeats(), (NiPoint2{2.5f, 1}));
}
