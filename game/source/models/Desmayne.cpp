/*
 * Fills in proportions and colours for one head and one coated body, leaving all modelling to
 * MakeHead and MakeBody.
 */
#include "game/source/models/Body.h"
#include "game/source/models/Head.h"

// Corl Desmayne, who leads the Snuffers.
const FigureSource desmayne = MakeHead({
    .width = 0.96f,
    .jaw = 1.12f,
    .chin = 1.15f,
    .brow = 1.25f,
    .nose = 1.12f,
    .lips = 0.8f,
    .cheeks = 0.82f,
    .age = 0.6f,
    .hair = Person::Hair::SWEPT,
    .beard = Person::Beard::STUBBLE,
    .skin = {0.66f, 0.56f, 0.52f},
    .hairColor = {0.06f, 0.06f, 0.07f},
    .eyes = {0.52f, 0.54f, 0.52f},
});
// The flesh repeats the head's skin, 0.66, 0.56, 0.52; change both together or the two differ.
const FigureSource desmayneBody = MakeBody({
    .cut = Clothes::Cut::COAT,
    .stout = -0.3f,
    .scarf = {0.20f, 0.19f, 0.19f},
    .cloth = {0.06f, 0.05f, 0.06f},
    .flesh = {0.66f, 0.56f, 0.52f},
    .wear = 0.8f,
});
