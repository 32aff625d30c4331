#include "game/source/models/Head.h"

// Pim Austerby, deckhand.
const FigureSource austerby = MakeHead({
    .width = 0.97f,
    .jaw = 0.92f,
    .chin = 0.9f,
    .brow = 0.85f,
    .nose = 0.92f,
    .age = 0.02f,
    .hair = Person::Hair::SWEPT,
    .skin = {0.62f, 0.43f, 0.31f},
    .hairColor = {0.09f, 0.06f, 0.05f},
    .eyes = {0.24f, 0.17f, 0.10f},
});
