/*
 * Follows the way from a place in a texture to quads on the screen. An icon's place gives its
 * corners, turned and mirrored; RKIcon cuts them to what its parent shows, NineSlice lays nine
 * icons round an area, and batches hold the vertices of quads side by side. Expected values are
 * worked out for a screen of 1024 x 768 and a texture of 64 x 64 pixels.
 */
#include "tests/ui/ArtProgram.h"

#include "ui/controls/RKFrame.h"
#include "ui/controls/RKIcon.h"
#include "ui/drawing/NineSlice.h"

#include <algorithm>

using Art = ArtProgram;

// Whole hundredths as text are easy to compare: {0.25, 0.5} gives "25 50".
static std::string Rounded(std::initializer_list<float> numbers)
{
    std::string text;
    for (const float number : numbers)
        text += (text.empty() ? "" : " ") + std::to_string(std::lround(number * 100));
    return text;
}

TEST_F(Art, IconsAreTurnedThenMirrored)
{
    // In hundredths of the texture: u and v of the upper left corner, then of the lower right one.
    const struct {
        RKIconGroup::Rotation rotation;
        RKIconGroup::Mirror mirror;
        const char* corners;
        float width;
    } cases[] = {
        {RKIconGroup::ROTATE_0, RKIconGroup::MIRROR_NONE, "0 0 25 50", 16},
        {RKIconGroup::ROTATE_90, RKIconGroup::MIRROR_NONE, "0 50 25 0", 32},
        {RKIconGroup::ROTATE_180, RKIconGroup::MIRROR_NONE, "25 50 0 0", 16},
        {RKIconGroup::ROTATE_270, RKIconGroup::MIRROR_NONE, "25 0 0 50", 32},
        {RKIconGroup::ROTATE_0, RKIconGroup::MIRROR_HORIZONTAL, "25 0 0 50", 16},
        {RKIconGroup::ROTATE_0, RKIconGroup::MIRROR_VERTICAL, "0 50 25 0", 16},
        {RKIconGroup::ROTATE_90, RKIconGroup::MIRROR_HORIZONTAL, "0 0 25 50", 32},
    };
    for (const auto& [rotation, mirror, corners, width] : cases) {
        // An icon of 16 x 32 pixels ends at 16 / 64 = 25 and 32 / 64 = 50 hundredths. Each round
        // writes over icon 1, and a quarter turn swaps its sides, so it is then 32 wide.
        art->SetIconLocation(1, 0, 0, 0, 16, 32, rotation, mirror);
        const RKIconLocation& icon = *art->GetIcon(1);
        const NiPoint2 upperLeft = icon.corners[0], lowerRight = icon.corners[2];
        EXPECT_EQ(Rounded({upperLeft.x, upperLeft.y, lowerRight.x, lowerRight.y}), corners) << rotation << mirror;
        EXPECT_EQ(icon.width, width);
    }
    // The last case was a quarter turn, so icon 1 is still 32 wide. Icon 2 has no place yet and
    // counts as 0.
    EXPECT_EQ(art->GetIconScreenWidth(1), 32 / 1024.0f);
    EXPECT_EQ(art->GetIconScreenWidth(2), 0);
    // One texture was loaded, so only index 0 exists; a place in another one leaves the number
    // invalid.
    for (const std::int32_t texture : {-1, 1, 1000})
        art->SetIconLocation(2, texture, 0, 0, 8, 8);
    EXPECT_FALSE(art->IsNumValid(2));
}

TEST_F(Art, IconsShowWhatIsInView)
{
    art->SetIconLocation(1, 0, 0, 0, 64, 64);
    auto* pane = new RKPane(0.5f, 0.5f);
    g_kRootWindow.AddChild(pane, 0.25f, 0.25f);
    auto* icon = new RKIcon("Art", 1);
    // Half of the 64 pixels lie left of the pane, so 32 remain, beginning at the pane's own edge
    // at 0.25.
    pane->AddChild(icon, -32 / 1024.0f, 0);
    EXPECT_TRUE(icon->IsNoFocus());
    ASSERT_TRUE(icon->GetIconPoly());
    const RKRect shown = icon->GetIconPoly()->GetRect();
    // Rounded multiplies by 100, so the sizes are divided first and come out as plain pixels.
    EXPECT_EQ(Rounded({shown.left, shown.top, shown.width * 1024 / 100, shown.height * 768 / 100}), "25 25 32 64");
    EXPECT_EQ(icon->GetIconPoly()->GetTexCoords()[0].x, 0.5f); // cut, not squeezed
    // The pane is only 0.5 wide: at 0.6 nothing of the icon is in view, and it has no quad until
    // it comes back.
    icon->SetPosition(0.6f, 0);
    EXPECT_FALSE(icon->GetIconPoly());
    icon->SetPosition(0.1f, 0);
    EXPECT_TRUE(icon->GetIconPoly());
}

// Frames in an area of 128 x 128 pixels. Corners are 16 wide and high, edges and centre 32.
TEST_F(Art, FramesFillTheirArea)
{
    for (std::int32_t k = 0; k < 9; ++k) {
        // Pieces 0, 2, 6 and 8 are the corners and 4 is the centre. The second set, from 10 on,
        // has edges and a centre as large as the texture.
        const bool isCorner = k % 2 == 0 && k != 4;
        art->SetIconLocation(k, 0, 0, 0, isCorner ? 16 : 32, isCorner ? 16 : 32);
        art->SetIconLocation(10 + k, 0, 0, 0, isCorner ? 16 : 64, isCorner ? 16 : 64);
    }
    RKPane area(128 / 1024.0f, 128 / 768.0f);
    g_kRootWindow.AddChild(&area);
    const struct {
        const char *group, *what;
        std::int32_t first, fit;
        float scale;
        std::size_t quads;
        const char* lastU; // of the fifth quad, the upper edge or its first tile: its right end, in hundredths
        float inner;       // left edge of what is inside, in pixels
    } cases[] = {
        {"Art", "stretched", 0, NineSlice::STRETCH_TO_FIT, 1, 9, "50", 16},
        {"Art", "wrapped, the icon fills half its texture", 0, NineSlice::WRAP_TEXTURES_TO_FIT, 1, 9, "175", 16},
        {"Art", "wrapped, the icon fills its texture", 10, NineSlice::WRAP_TEXTURES_TO_FIT, 1, 9, "150", 16},
        {"Art", "three tiles a side, nine inside", 0, NineSlice::TILE_POLYS_TO_FIT, 1, 4 + 4 * 3 + 9, "50", 16},
        {"Art", "tiles cut at the end", 10, NineSlice::TILE_POLYS_TO_FIT, 1, 4 + 4 * 2 + 4, "100", 16},
        {"Art", "tiles without a size", 0, NineSlice::TILE_POLYS_TO_FIT, 0, 0, "", 0},
        {"Art", "no such way", 0, 3, 1, 0, "", 0},
        {"Art", "no such icons", 100, NineSlice::TILE_POLYS_TO_FIT, 1, 0, "", 0},
        {nullptr, "no name", 0, NineSlice::STRETCH_TO_FIT, 1, 0, "", 0},
    };
    // Between the corners 96 of the 128 pixels are left. Pieces of 32 fit three times, which gives
    // 4 corners, 4 * 3 edge tiles and 9 inside. Pieces of 64 need two, the second one cut, so 4 *
    // 2 and 4. Wrapping the whole texture along 96 pixels ends at u = 96 / 64 = 1.5.
    for (const auto& [group, what, first, fit, scale, quads, lastU, inner] : cases) {
        NineSlice frame;
        frame.groupName = group;
        frame.firstIcon = first, frame.fit = fit, frame.scale = scale;
        frame.Layout(area);
        EXPECT_EQ(frame.quads.GetCount(), quads) << what;
        // The corners come first, so quad 4 belongs to an edge and exists only if edges were made.
        const bool hasEdges = frame.quads.GetCount() > 4;
        EXPECT_EQ(hasEdges ? Rounded({frame.quads[4]->GetTexCoords()[3].x}) : "", lastU) << what;
        EXPECT_FLOAT_EQ(frame.inner.left * 1024, inner) << what;
        // Without quads there is no border either, and the full 128 pixels are left inside.
        EXPECT_FLOAT_EQ(frame.inner.width * 1024, 128 - 2 * inner) << what;
    }
    // The pane lives on the stack, so it has to leave the root before it ends.
    g_kRootWindow.RemoveChild(&area);

    RKFrame frame(nullptr, 0, {0, 0, 0.5f, 0.5f});
    EXPECT_EQ(frame.GetNiColor(), NiColorA::WHITE); // or it would stay invisible when it gets its name
}

TEST_F(Art, BatchesKeepTheirQuadsTogether)
{
    art->SetIconLocation(1, 0, 0, 0, 64, 64);
    RKIconBatchList batches;
    std::vector<std::unique_ptr<RKIconPoly>> quads;
    // One more than a batch holds. Each quad has its index as x, so it can be recognised after its
    // vertices have moved.
    for (std::size_t i = 0; i <= RKIconBatch::MOST_QUADS; ++i)
        quads.push_back(g_kIconManager.CreateIconPoly(&batches, art->GetIcon(1), {static_cast<float>(i), 0, 1, 1}));
    EXPECT_EQ(batches.GetCount(), 2u); // the first one is full
    const NiColorA red(1, 0, 0, 1);
    std::ranges::fill(quads[RKIconBatch::MOST_QUADS - 1]->GetColors(), red);
    quads[5].reset();
    // A new quad takes the free space, but goes behind all others: overlapping ones keep their order.
    quads[5] = g_kIconManager.CreateIconPoly(&batches, art->GetIcon(1), {5, 0, 1, 1});
    // A quad has 4 vertices. With the old quad 5 gone, 6 closes up to 4, and the new one stands
    // behind the last of its batch. Vertices move in this way, so pointers from GetPositions()
    // must be fetched again after such a change.
    EXPECT_EQ(quads[6]->GetPositions().data(), quads[4]->GetPositions().data() + 4);
    EXPECT_EQ(quads[5]->GetPositions().data(), quads[RKIconBatch::MOST_QUADS - 1]->GetPositions().data() + 4);
    for (const std::size_t i : {std::size_t{4}, std::size_t{6}, RKIconBatch::MOST_QUADS - 1, RKIconBatch::MOST_QUADS})
        EXPECT_NEAR(quads[i]->GetPositions()[0].x, static_cast<float>(i), 0.01f) << i;
    EXPECT_EQ(quads[RKIconBatch::MOST_QUADS - 1]->GetColors()[3], red);
    batches.Clear();
    quads[7]->Offset(1, 1); // an owner may outlive the list
}

TEST_F(Art, ScaledTilesLeaveNoGaps)
{
    // At half scale a piece is 3.5 pixels wide, where rounding could open gaps. The area is about
    // 614 pixels wide, so quads 4 to 149 all lie along its upper edge, behind the four corners.
    for (std::int32_t piece = 0; piece < 9; ++piece)
        art->SetIconLocation(piece, 0, 0, 0, 7, 7);
    auto* area = new RKPane(0.6f, 0.02f);
    g_kRootWindow.AddChild(area, 0.1234f, 0.1f);
    NineSlice frame;
    frame.groupName = "Art";
    frame.fit = NineSlice::TILE_POLYS_TO_FIT, frame.scale = 0.5f;
    frame.Layout(*area);
    for (std::size_t i = 5; i < 150; ++i) // along the upper edge
        EXPECT_NEAR(frame.quads[i]->GetRect().left, frame.quads[i - 1]->GetRect().GetRight(), 1e-5) << i;
}
