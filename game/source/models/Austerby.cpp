/*
 * Turns two tables of traits into a head and a body, through calls that pass nothing to each
 * other.
 */
#include "game/source/models/Body.h"
#include "game/source/models/Head.h"

// Pim Austerby, deckhand.
const FigureSource austerby = MakeHead({
    .width = 0.97f,
    .jaw = 0.92f,
    .chin = 0.9f,
    .brow = 0.85f,
    .nose = 0.92f,
    .age = 0.02f,
    .hair = Person::Hair::SHORT,
    .cap = true,
    .skin = {0.62f, 0.43f, 0.31f},
    .hairColor = {0.09f, 0.06f, 0.05f},
    .eyes = {0.24f, 0.17f, 0.10f},
    .capColor = {0.26f, 0.09f, 0.06f},
});
// flesh repeats the head's skin colour, so change the two together.
const FigureSource austerbyBody = MakeBody({
    .cut = Clothes::Cut::JACKET,
    .stout = -0.2f,
    .scarf = {0.44f, 0.40f, 0.34f},
    .cloth = {0.34f, 0.25f, 0.09f},
    .flesh = {0.62f, 0.43f, 0.31f},
    .wear = 0.9f,
});
