/*
 * Builds one crew member as two separate constants, a head and a body, that share no data.
 */
#include "game/source/models/Body.h"
#include "game/source/models/Head.h"

// Jory Pellanwise, at the wheel.
const FigureSource pellanwise = MakeHead({
    .width = 1.0f,
    .jaw = 1.04f,
    .nose = 1.08f,
    .age = 0.25f,
    .hair = Person::Hair::SWEPT,
    .beard = Person::Beard::STUBBLE,
    .skin = {0.76f, 0.55f, 0.44f},
    .hairColor = {0.36f, 0.20f, 0.09f},
    .eyes = {0.28f, 0.40f, 0.46f},
});
// The flesh repeats the head's skin, 0.76, 0.55, 0.44; change both or they differ.
const FigureSource pellanwiseBody = MakeBody({
    .cut = Clothes::Cut::JERSEY,
    .stout = 0.1f,
    .scarf = {0.10f, 0.36f, 0.34f},
    .cloth = {0.42f, 0.37f, 0.29f},
    .flesh = {0.76f, 0.55f, 0.44f},
    .trousers = {0.15f, 0.17f, 0.20f},
});
