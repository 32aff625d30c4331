#pragma once

#include "tools/models/FigureSource.h"

#include <string>

// Makes a figure's model file: a skeleton whose every bone can be moved by animations, and one skin that follows it.
bool BuildFigure(const FigureSource& source, const std::string& file);
