#pragma once

#include "tools/models/FigureSource.h"

#include <string>

// Builds a character's model file: a skeleton whose bones can all be animated, and one skinned mesh.
bool BuildFigure(const FigureSource& source, const std::string& file);
