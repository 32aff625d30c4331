#pragma once

#include "engine/objects/NiStream.h"

#include <functional>
#include <map>

using NiLoaders = std::map<std::string, NiStream::Create, std::less<>>; // by class name

// Every engine class that can appear in a model file.
NiLoaders MakeEngineLoaders();
