/*
 * Makes a figure's head and body in two independent calls; members not named keep their defaults.
 */
#include "game/source/models/Body.h"
#include "game/source/models/Head.h"

// Maren Tolliveck, second aboard the Candlewether.
const FigureSource tolliveck = MakeHead({
    .width = 0.94f,
    .jaw = 0.84f,
    .chin = 0.84f,
    .brow = 0.7f,
    .nose = 0.86f,
    .lips = 1.2f,
    .age = 0.4f,
    .soft = 1,
    .hair = Person::Hair::BUN,
    .skin = {0.68f, 0.46f, 0.35f},
    .hairColor = {0.20f, 0.12f, 0.08f},
    .eyes = {0.36f, 0.27f, 0.16f},
});
// Nothing ties this flesh to the head's skin of 0.68, 0.46, 0.35, so change them together.
const FigureSource tolliveckBody = MakeBody({
    .cut = Clothes::Cut::COAT,
    .stout = -0.7f,
    .scarf = {0.55f, 0.13f, 0.09f},
    .cloth = {0.12f, 0.14f, 0.19f},
    .flesh = {0.68f, 0.46f, 0.35f},
    .wear = 0.15f,
});
