#pragma once

#include "framework/events/RKEventHandlerObject.h"
#include "script/ScriptRef.h"

#include <string>
#include <vector>

class ObjectClass;
class SetClass;

// A group of object names: a side, or the targets of an order. The objects need not exist yet; those that do are the
// active ones. Names are case-sensitive.
class ObjectGroup : public RKEventHandlerObject {
    RK_CLASS(ObjectGroup, RKEventHandlerObject, CT_OBJECT_GROUP, Creatable{}, OwnHandlers{})

    explicit ObjectGroup(std::int32_t id); // for loads: the handlers come back with the event manager
    ObjectGroup();
    ~ObjectGroup() override { ++revision; }

    // Changes whenever any group is destroyed or has its names changed. For code that keeps what it has looked up.
    static std::uint32_t GetRevision() { return revision; }

    // What the group tells its own handlers, by ET_OBJECT_GROUP_... events. Nothing at first.
    enum EventFlags : std::uint8_t { GROUP_CHANGED = 1, ENTERED_SET = 2, EXITED_SET = 4, DESTROYED = 8 };
    void SetEventFlag(std::uint8_t flags);
    void ClearEventFlag(std::uint8_t flags);
    bool IsEventFlagSet(std::uint8_t flags) const { return eventFlags & flags; }

    void AddName(const char* name);
    virtual bool RemoveName(const char* name); // false when it was not in here
    virtual bool RemoveAllNames();
    bool IsNameInGroup(const char* name) const;
    const std::vector<std::string>& GetNames() const { return names; } // oldest first

    std::int32_t GetNumActiveObjects() const;
    std::vector<ObjectClass*> GetActiveObjects() const; // also those that are in no set at the moment
    std::vector<ObjectClass*> GetActiveObjectsInSet(const SetClass* set) const;
    void CollectActiveObjectsInSet(const SetClass* set, std::vector<ObjectClass*>& found) const; // replaces `found`

    // The same one each time, so that what scripts set on it stays, also in saved games. For a group that has an owner.
    ScriptRef GetKeptScriptObject();

    // The group that a script module keeps under this name; null when there is none.
    static ObjectGroup* FromModule(const char* module, const char* attribute);

    void Fields(Record& record) override;

    static ClassHandlers Handlers();

private:
    void AddActiveObject(ObjectClass* object);
    void RemoveActiveObject(const ObjectClass* object, bool keepOrder = false); // else the last one fills the gap
    void NotifyChanged();
    void Tell(EventFlags flag, std::int32_t eventType, ObjectClass* object);

    void EnteredSet(RKEvent* event);
    void ExitedSet(RKEvent* event);
    void ObjectDestroyed(RKEvent* event);
    void ObjectDeleted(RKEvent* event);

    static inline std::uint32_t revision = 0;

    std::vector<std::string> names;
    std::vector<ObjRef<ObjectClass>> activeObjects;
    std::int32_t lastChangedFrame = -1;
    std::uint8_t eventFlags = 0;
    ScriptRef scriptObject; // empty until it is asked for
};

// A group that keeps a script value with each name.
class ObjectGroupWithInfo : public ObjectGroup {
    RK_CLASS(ObjectGroupWithInfo, ObjectGroup, CT_OBJECT_GROUP_WITH_INFO, Creatable{}, OwnHandlers{})

    using ObjectGroup::ObjectGroup;
    ObjectGroupWithInfo() = default;

    void SetInfoForName(const char* name, ScriptRef info); // nothing for a name that is not in the group
    ScriptRef GetInfo(const char* name) const;             // empty when the name has none

    bool RemoveName(const char* name) override;
    bool RemoveAllNames() override;
    void Fields(Record& record) override;

private:
    HashMap<std::string, ScriptRef> infos;
};
