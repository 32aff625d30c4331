#pragma once

#include "engine/objects/NiRTTI.h"

#include <cstdint>
#include <vector>

class RKFileStream;
class RKPane;
class RKUIObject;

// The tab order. It stores IDs, and drops those of dead objects as it meets them.
class FocusManager {
public:
    static constexpr NiRTTI ms_RTTI{"FocusManager", nullptr};

    void AddObjectToTabOrder(const RKUIObject* object); // at the end, unless it or something around it is there already
    void RemoveObjectFromTabOrder(const RKUIObject* object);
    void RemoveAllObjects() { order.clear(); }
    void RemoveAllObjectsUnder(const RKPane* pane); // and itself
    void Tab();                                     // to the next one that can be seen

    bool SaveToStream(RKFileStream& stream) const;
    bool LoadFromStream(RKFileStream& stream);

private:
    void ForgetDead();

    std::vector<std::int32_t> order;
};

extern FocusManager& g_kFocusManager;
