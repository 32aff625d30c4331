#include "world/collision/ProximityManager.h"

std::unique_ptr<ProximityManager> ProximityManager::Create(SetClass&) { return nullptr; }
