/*
 * Defines a head and a body as two constants; the head names no beard, so that member keeps its
 * default.
 */
#include "game/source/models/Body.h"
#include "game/source/models/Head.h"

// Adda Thurlwick, harbour master of Helmsreach.
const FigureSource thurlwick = MakeHead({
    .width = 1.0f,
    .jaw = 0.95f,
    .chin = 0.9f,
    .brow = 0.85f,
    .nose = 1.0f,
    .lips = 0.95f,
    .cheeks = 1.1f,
    .age = 0.8f,
    .soft = 0.8f,
    .hair = Person::Hair::BUN,
    .skin = {0.78f, 0.57f, 0.46f},
    .hairColor = {0.58f, 0.56f, 0.54f},
    .eyes = {0.30f, 0.40f, 0.48f},
});
// Flesh must be kept equal to the skin above, 0.78, 0.57, 0.46, by hand.
const FigureSource thurlwickBody = MakeBody({
    .cut = Clothes::Cut::COAT,
    .stout = 0.5f,
    .scarf = {0.78f, 0.74f, 0.62f},
    .cloth = {0.13f, 0.20f, 0.19f},
    .flesh = {0.78f, 0.57f, 0.46f},
    .wear = 0.3f,
});
