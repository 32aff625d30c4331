#pragma once

#include "engine/objects/NiStream.h"

#include <functional>
#include <map>

using NiLoaders = std::map<std::string, NiStream::Create, std::less<>>; // by class name

// Every class of this room that stands in model files, in one list.
NiLoaders MakeEngineLoaders();
