#pragma once

#include "framework/objects/RKObject.h"
#include "framework/texts/RKString.h"

class NiNode;

// One thing that a model carries: its hull, an engine, a weapon, a lamp. Hardpoint scripts make properties, register
// them as templates and put them into a model's set; a ship then builds its subsystems from the set.
//
// Properties are reference counted. The creator has the first reference and passes it to the manager by registering the
// property. References of sets are counted separately, so scripts cannot release them: a deleted property leaves the
// manager at once and lives until the last set releases it.
//
// A class joins with `Creatable` (else it has no copies, and does not come back from a save), its `Fields` and
// `WriteInit`.
class RKModelProperty : public RKObject {
    RK_CLASS(RKModelProperty, RKObject, 1537, Creatable{})

    explicit RKModelProperty(std::int32_t id = 0) : RKObject(id) {}

    template <class T = RKModelProperty> static T* Create(const char* name)
    {
        T* const property = new T(0);
        property->AssignName(name);
        return property;
    }

    RKString GetName() const { return name; }
    void SetName(const char* narrow) { AssignName(narrow); }
    void SetNameW(const RKString& wide) { AssignName(wide); }
    void AssignName(const RKString& name_) { name = name_; }

    std::int32_t GetRefCount() const { return refCount; }
    void IncRefCount() { ++refCount; }
    void DecRefCount(); // the last one deletes the property
    void Destroy() override;

    // For HeldProperty. Holds are not saved: each holder takes its own again when it is loaded.
    void Hold() { ++refCount, ++holds; }
    void LetGo();

    // A new property of the same class, with one reference; null for a class that cannot be made by its number.
    RKModelProperty* Duplicate() const;
    bool CopyFrom(const RKModelProperty& other); // the fields that both have

    // As a piece of a hardpoint script: the line that makes the property, then those that set it.
    void WriteScript(RKFileStream& stream);
    virtual void WriteInit(RKFileStream& /*stream*/, const char* /*variable*/) {} // the base's lines first
    virtual bool Edit(RKObject* /*editor*/) { return false; }
    // Shows or hides a marker under the node that carries the model.
    virtual void ShowOnModel(bool /*show*/, NiNode* /*host*/, NiNode* /*parent*/) {}

    void Fields(Record& record) override;

private:
    std::int32_t refCount = 1; // including the holds
    std::int32_t holds = 0;
    RKString name = "Uninitialized";
};
