#pragma once

#include "engine/meshes/NiLines.h"
#include "framework/objects/ObjRef.h"

#include <vector>

class ObjectClass;
class SetClass;
class ShipClass;

// The lines on the map that join the plane of the player's ship to the targetable objects above and below its
// orientation figure, each in the object's affiliation colour. They hang in the scene of the player's set.
//
// The lines follow their objects in every frame. Which objects the sensors see is asked only four times a second.
class DropLines {
public:
    DropLines() = default;
    DropLines(const DropLines&) = delete;
    DropLines& operator=(const DropLines&) = delete;
    ~DropLines() { Remove(); }

    void Update(const ShipClass& player); // allocates only when it needs more lines than ever before
    void Remove();
    std::size_t GetCount() const { return count; }

private:
    struct Contact {
        ObjRef<ObjectClass> object;
        const NiColorA* color; // in the palette; null until it has had a line
    };

    void FindContacts(const ShipClass& player);
    void Add(const NiPoint3& foot, const NiPoint3& end, const NiColorA& color);
    void Grow();

    NiPointer<NiLines> lines; // has spare vertices, which are not joined
    std::size_t count = 0;

    std::vector<Contact> contacts;
    ObjRef<SetClass> searchedSet;
    float searchTime = 0; // seconds of game time
};
