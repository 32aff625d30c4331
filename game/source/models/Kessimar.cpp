#include "game/source/models/Head.h"

// Ondra Kessimar, at the guns.
const FigureSource kessimar = MakeHead({
    .width = 0.98f,
    .jaw = 1.0f,
    .chin = 1.05f,
    .brow = 0.9f,
    .nose = 1.05f,
    .lips = 1.2f,
    .cheeks = 1.15f,
    .age = 0.3f,
    .hair = Person::Hair::SHORT,
    .skin = {0.40f, 0.25f, 0.17f},
    .hairColor = {0.05f, 0.04f, 0.035f},
    .eyes = {0.20f, 0.12f, 0.07f},
});
