#pragma once

#include "engine/images/NiRawImageData.h"
#include "engine/objects/NiPointer.h"

#include <string>
#include <vector>

// A picture with many icons in it, and where each of them stands.
class SheetFile {
public:
    // What lies between two icons. Icons that are stretched need more of their own edge there, or they would take on
    // the colour of their neighbours; letters need nothing but white.
    enum Margin { CLEAR_WHITE, OWN_EDGE };
    SheetFile(int width_, Margin margin_) : width(width_), margin(margin_) {}

    void Add(int number, NiPointer<NiRawImageData> picture); // RGBA

    // The picture when the name ends in ".png", else the measures as a Python module: `icons` and the further lines.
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
