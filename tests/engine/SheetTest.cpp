#include "engine/images/NiRawImageData.h"
#include "platform/Window.h"
#include "tests/engine/SheetExamples.h"
#include "tests/stage/Picture.h"

#include <gtest/gtest.h>

// A sheet of small pictures, each of which shows a rule of drawing. They were looked at one by one and are kept in
// Sheet.png: what is drawn must look like that, whatever the size of the frame around it.
namespace {

constexpr int CELL = SheetCell::SIZE, COLUMNS = SheetCell::COLUMNS;

Picture DrawSheet(std::vector<SheetCell>& cells, int width, int height)
{
    const NiPointer<NiRenderer> renderer = NiRenderer::Create(false, width, height);
    if (!renderer)
        return {};
    renderer->SetBackgroundColor({0.1f, 0.1f, 0.15f});
    for (std::size_t i = 0; i < cells.size(); ++i) {
        cells[i].SetPlace(*renderer, static_cast<int>(i));
        GetSheetExamples()[i].draw(cells[i]);
        cells[i].camera->SetRenderer(nullptr), cells[i].renderer = nullptr;
    }
    renderer->Present();
    return Picture(*renderer->TakePicture())
        .Cut({0, 0, COLUMNS * CELL, static_cast<int>(cells.size()) / COLUMNS * CELL});
}

TEST(Sheet, MatchesTheReferenceImage)
{
    // Other display drivers may round colours and edges otherwise.
    constexpr int rounding = 6, mostPixels = 20;
    std::string error;
    const std::unique_ptr<Window> window = Window::Open("sheet", 640, 480, false, error);
    ASSERT_TRUE(window) << error;
    std::vector<SheetCell> cells(GetSheetExamples().size());
    for (std::size_t i = 0; i < cells.size(); ++i)
        GetSheetExamples()[i].build(cells[i]);

    const Picture kept = Picture::Load(KEPT_SHEET);
    // The second time everything comes back by itself, in a renderer of another size.
    for (const auto& [width, height] : {std::pair(640, 480), std::pair(1024, 768)}) {
        const Picture sheet = DrawSheet(cells, width, height);
        ASSERT_GT(sheet.GetWidth(), 0) << NiRenderer::GetLastError();
        EXPECT_EQ(sheet.GetArea(), kept.GetArea());
        for (int i = 0; kept.GetArea() == sheet.GetArea() && i < static_cast<int>(cells.size()); ++i) {
            const int column = i % COLUMNS, row = i / COLUMNS;
            const Area area{column * CELL, row * CELL, (column + 1) * CELL, (row + 1) * CELL};
            EXPECT_LE(sheet.Cut(area).CountDifferences(kept.Cut(area), rounding), mostPixels)
                << "row " << row + 1 << ", picture " << column + 1 << ", in a frame of " << width << " x " << height
                << ": " << GetSheetExamples()[static_cast<std::size_t>(i)].shows;
        }
        if (HasFailure()) {
            sheet.Save("Sheet.png");
            FAIL() << "What was drawn is in Sheet.png, in this test's working folder.";
        }
    }
}

} // namespace
