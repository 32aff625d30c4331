/*
 * Sets up one figure from two calls, one for the head and one for the body.
 */
#include "game/source/models/Body.h"
#include "game/source/models/Head.h"

// Bastian Quorlen, master of the works.
const FigureSource quorlen = MakeHead({
    .width = 1.05f,
    .jaw = 1.1f,
    .chin = 1.15f,
    .brow = 1.2f,
    .nose = 1.15f,
    .cheeks = 1.1f,
    .age = 0.85f,
    .hair = Person::Hair::SHORT,
    .beard = Person::Beard::FULL,
    .cap = true,
    .skin = {0.72f, 0.50f, 0.40f},
    .hairColor = {0.26f, 0.20f, 0.16f},
    .eyes = {0.30f, 0.36f, 0.40f},
});
// Flesh is the head's skin written again, so edit both. Trousers, left out, keep their default.
const FigureSource quorlenBody = MakeBody({
    .cut = Clothes::Cut::WAISTCOAT,
    .stout = 1.0f,
    .scarf = {0.58f, 0.46f, 0.12f},
    .cloth = {0.24f, 0.14f, 0.08f},
    .flesh = {0.72f, 0.50f, 0.40f},
});
