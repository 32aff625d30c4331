#pragma once

// What scripts may ask of models, images and animations.
void AddModelScripts();
