#include "game/source/models/Head.h"

// Maren Tolliveck, second aboard the Candlewether.
const FigureSource tolliveck = MakeHead({
    .width = 0.96f,
    .jaw = 0.92f,
    .chin = 0.95f,
    .brow = 0.8f,
    .nose = 0.92f,
    .lips = 1.15f,
    .age = 0.4f,
    .soft = 0.8f,
    .hair = Person::Hair::BUN,
    .skin = {0.68f, 0.46f, 0.35f},
    .hairColor = {0.20f, 0.12f, 0.08f},
    .eyes = {0.36f, 0.27f, 0.16f},
});
