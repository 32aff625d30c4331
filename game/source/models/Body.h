#pragma once

#include "tools/models/FigureSource.h"

// What somebody wears below the chin, and the build beneath it. Everybody has a belt, trousers, sea boots and a scarf
// in the colour of the station.
struct Clothes {
    // A long oilcloth coat or a short jacket, both with toggles and turned-up cuffs; or a knitted jersey with its
    // sleeves pushed up, under braces; or a shirt in the same way, under a waistcoat.
    enum class Cut { COAT, JACKET, JERSEY, WAISTCOAT } cut = Cut::COAT;
    float stout = 0; // -1 slender, 1 stout
    NiColor scarf, cloth, flesh;
    float wear = 0.5f; // of oilcloth: 0 new, 1 worn pale all over
    NiColor trousers{0.24f, 0.22f, 0.20f};
};

FigureSource MakeBody(const Clothes& clothes);
