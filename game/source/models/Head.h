#pragma once

#include "tools/models/FigureSource.h"

// What makes one face differ from another. Sizes are factors, 1 being the common one; a head is 9.6 high.
struct Person {
    float width = 1, jaw = 1, chin = 1, brow = 1, nose = 1, lips = 1, cheeks = 1;
    float age = 0.3f; // 0 young, 1 old
    float soft = 0;   // 1: a slender neck, fine brows, full lips
    enum class Hair { SHORT, SWEPT, CURLS, BUN, BOB, BALD } hair = Hair::SHORT;
    enum class Beard { NONE, STUBBLE, FULL, MOUSTACHE } beard = Beard::NONE;
    bool cap = false;
    NiColor skin{0.74f, 0.52f, 0.41f}, hairColor{0.17f, 0.11f, 0.07f}, eyes{0.30f, 0.38f, 0.36f},
        capColor{0.10f, 0.13f, 0.17f};
};

// What the face does: the lids from 0 open to 1 closed, the mouth from 0 closed to 1 wide open, and round for "oo".
struct Expression {
    float lids = 0, mouth = 0, round = 0;
};

FigureSource MakeHead(const Person& person);
