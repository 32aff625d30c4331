/*
 * Checks searches and comparisons on a tiny card with two nearly equal red pixels, then a round
 * trip through a PNG file.
 */
#include "tests/stage/Picture.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <unistd.h>

namespace {

TEST(Picture, FindsColoursAndDifferences)
{
    Picture card(8, 6, {10, 20, 30});
    card.SetPixel(2, 1, {200, 0, 0});
    card.SetPixel(5, 4, {203, 0, 0});
    // Both 200 and 203 are within the default tolerance of 2 from 201.
    EXPECT_EQ(card.Count({201, 1, 1}), 2);
    EXPECT_EQ(card.Count({200, 0, 0}, 0), 1);
    // The tolerance would admit both pixels, but column 5 is already outside the area.
    EXPECT_EQ(card.Count({200, 0, 0}, 3, {0, 0, 5, 6}), 1);
    EXPECT_EQ(card.Find({201, 1, 1}), (Area{2, 1, 6, 5}));
    EXPECT_EQ(card.Find({0, 255, 0}), (Area{0, 0, 0, 0}));
    EXPECT_THROW(card.GetPixel(8, 0), std::runtime_error);

    Picture other = card;
    EXPECT_EQ(card.CountDifferences(other), 0);
    other.SetPixel(7, 5, {10, 20, 33});
    EXPECT_EQ(card.CountDifferences(other, 2), 1);
    EXPECT_EQ(card.CountDifferences(other, 3), 0);
    EXPECT_EQ(card.ShowDifferences(other).Find({255, 0, 0}), (Area{7, 5, 8, 6}));
    // The cut is one row shorter, so all 8 x 6 pixels count.
    EXPECT_EQ(card.CountDifferences(card.Cut({0, 0, 8, 5})), 48);
    EXPECT_GT(card.CountDifferences(Picture()), 0);
}

TEST(Picture, ComesBackFromItsFile)
{
    // The process id keeps test processes that run at the same time from sharing a file.
    const std::string file = std::filesystem::temp_directory_path() / ("picture" + std::to_string(getpid()) + ".png");
    Picture card(3, 2, {1, 2, 3});
    card.SetPixel(2, 0, {255, 128, 0});
    card.Save(file);
    EXPECT_EQ(card.CountDifferences(Picture::Load(file), 0), 0);
    std::filesystem::remove(file);
    EXPECT_EQ(Picture::Load(file).GetWidth(), 0);
}

} // namespace
