/*
 * Turns two sets of named measures and colours into a figure's head and its clothed body.
 */
#include "game/source/models/Body.h"
#include "game/source/models/Head.h"

// Ilsabet Varrowby, at the glass.
const FigureSource varrowby = MakeHead({
    .width = 0.92f,
    .jaw = 0.84f,
    .chin = 0.78f,
    .brow = 0.7f,
    .nose = 0.88f,
    .lips = 1.05f,
    .age = 0.15f,
    .soft = 1,
    .hair = Person::Hair::BOB,
    .skin = {0.80f, 0.61f, 0.51f},
    .hairColor = {0.55f, 0.40f, 0.20f},
    .eyes = {0.34f, 0.46f, 0.38f},
});
// The flesh is a second copy of the skin, 0.80, 0.61, 0.51; a change belongs in both.
const FigureSource varrowbyBody = MakeBody({
    .cut = Clothes::Cut::WAISTCOAT,
    .stout = -0.8f,
    .scarf = {0.30f, 0.44f, 0.64f},
    .cloth = {0.17f, 0.20f, 0.27f},
    .flesh = {0.80f, 0.61f, 0.51f},
    .trousers = {0.20f, 0.19f, 0.20f},
});
