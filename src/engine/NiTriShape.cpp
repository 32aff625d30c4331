#include "engine/NiTriShape.h"
