/*
 * Describes one person as arguments for MakeHead and MakeBody; head fields left out, such as beard
 * and cap, keep Person's defaults.
 */
#include "game/source/models/Body.h"
#include "game/source/models/Head.h"

// Ondra Kessimar, at the guns.
const FigureSource kessimar = MakeHead({
    .width = 0.95f,
    .jaw = 0.9f,
    .chin = 0.92f,
    .brow = 0.8f,
    .nose = 0.95f,
    .lips = 1.25f,
    .cheeks = 1.15f,
    .age = 0.3f,
    .soft = 0.9f,
    .hair = Person::Hair::CURLS,
    .skin = {0.40f, 0.25f, 0.17f},
    .hairColor = {0.05f, 0.04f, 0.035f},
    .eyes = {0.20f, 0.12f, 0.07f},
});
// The flesh repeats the head's skin, so change both together or face and body will differ.
const FigureSource kessimarBody = MakeBody({
    .cut = Clothes::Cut::JACKET,
    .stout = -0.5f,
    .scarf = {0.68f, 0.32f, 0.07f},
    .cloth = {0.14f, 0.19f, 0.16f},
    .flesh = {0.40f, 0.25f, 0.17f},
    .wear = 0.4f,
    .trousers = {0.19f, 0.18f, 0.19f},
});
