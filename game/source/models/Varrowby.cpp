#include "game/source/models/Head.h"

// Ilsabet Varrowby, at the glass.
const FigureSource varrowby = MakeHead({
    .width = 0.94f,
    .jaw = 0.9f,
    .chin = 0.85f,
    .brow = 0.75f,
    .nose = 0.95f,
    .lips = 1.05f,
    .age = 0.15f,
    .soft = 1,
    .hair = Person::Hair::BOB,
    .skin = {0.80f, 0.61f, 0.51f},
    .hairColor = {0.55f, 0.40f, 0.20f},
    .eyes = {0.34f, 0.46f, 0.38f},
});
