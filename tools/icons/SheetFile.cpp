/*
 * Lays pictures out in rows as they are added, then saves either the painted sheet or a list of
 * their rectangles. Both outputs use the positions fixed on adding, so they agree as long as the
 * same pictures are added in the same order.
 */
#include "tools/icons/SheetFile.h"

#include "platform/Format.h"
#include "platform/files/File.h"

#include <algorithm>
#include <cstring>

void SheetFile::Add(int number, NiPointer<NiRawImageData> picture)
{
    // At width 512, a picture 300 wide moves x from 2 to 304; a second one would end at 606 and so
    // starts a new row.
    if (x + picture->GetWidth() + GAP > width)
        x = GAP, y += rowHeight + GAP, rowHeight = 0;
    icons.push_back({number, x, y, picture});
    x += picture->GetWidth() + GAP;
    rowHeight = std::max(rowHeight, picture->GetHeight());
}

NiPointer<NiRawImageData> SheetFile::Draw() const
{
    const int height = y + rowHeight + GAP;
    const int usedWidth = icons.size() == 1 ? x : width; // a single icon fills its texture, as particles need it
    NiPointer<NiRawImageData> sheet = new NiRawImageData(NiRawImageData::FORMAT_RGBA, usedWidth, height);
    // The fourth byte copied is the literal's closing zero: white, but fully transparent.
    for (int row = 0; row < height; ++row)
        for (int i = 0; i < usedWidth; ++i)
            std::memcpy(sheet->GetRow(row) + i * 4, "\xFF\xFF\xFF", 4);

    // One pixel on each side, so neighbours share the gap of two without overlapping.
    const int more = margin == OWN_EDGE ? GAP / 2 : 0;
    for (const auto& [number, left, top, picture] : icons)
        for (int row = -more; row < picture->GetHeight() + more; ++row)
            for (int i = -more; i < picture->GetWidth() + more; ++i) {
                // Row or column -1 repeats 0, which makes the edge.
                const int fromX = std::clamp(i, 0, picture->GetWidth() - 1);
                const int fromY = std::clamp(row, 0, picture->GetHeight() - 1);
                std::memcpy(sheet->GetRow(top + row) + (left + i) * 4, picture->GetRow(fromY) + fromX * 4, 4);
            }
    return sheet;
}

std::string SheetFile::Describe() const
{
    std::string text = "# Built from game/source: changes here are lost.\n"
                       "# Number, left, top, width, height in pixels.\n"
                       "icons = (\n";
    for (const auto& [number, left, top, picture] : icons)
        text += Format("    (%d, %d, %d, %d, %d),\n", number, left, top, picture->GetWidth(), picture->GetHeight());
    return text + ")\n";
}

bool SheetFile::Save(const std::string& file, const std::string& lines) const
{
    return file.ends_with(".png") ? Draw()->WritePng(file) : ReplaceFile(file, Describe() + lines);
}
