#pragma once

#include "engine/images/NiRawImageData.h"
#include "engine/objects/NiPointer.h"

#include <string>
#include <vector>

// A sprite sheet: an image with many icons, and the rectangle of each.
class SheetFile {
public:
    // What fills the gap between icons. Stretched icons need their own edge repeated there, or filtering would bleed
    // their neighbours in; letters only need white.
    enum Margin { CLEAR_WHITE, OWN_EDGE };
    SheetFile(int width_, Margin margin_) : width(width_), margin(margin_) {}

    void Add(int number, NiPointer<NiRawImageData> picture); // RGBA

    // Saves the image if the name ends in ".png", else the rectangles as a Python module: `icons` and the further
    // lines.
    bool Save(const std::string& file, const std::string& lines = "") const;

private:
    struct Icon {
        int number, left, top;
        NiPointer<NiRawImageData> picture;
    };
    static constexpr int GAP = 2; // pixels between icons, and round the sheet

    NiPointer<NiRawImageData> Draw() const;
    std::string Describe() const;

    int width;
    Margin margin;
    std::vector<Icon> icons; // in rows
    int x = GAP, y = GAP, rowHeight = 0;
};
