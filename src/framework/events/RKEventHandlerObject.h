#pragma once

#include "framework/events/HandlerRegistry.h"
#include "framework/events/RKEvent.h"
#include "framework/objects/RKAttrObject.h"

#include <memory>

class RKHandlerTable;

// An object to which events can be sent. What it does with one is no virtual function but a chain of handlers: those
// that were added to this object, newest first, then those of its class and of the classes above. A handler decides
// whether the next one hears of the event, by `CallNextHandler`.
//
// To delete an object while events are handled, send it ET_DELETE_OBJECT_PUBLIC: all its handlers hear of it, and it
// dies before the queue is empty. A handler of that event that does not pass it on keeps the object alive.
//
// A class lists its handlers in a static function `Handlers`; see ClassHandlers.h.
class RKEventHandlerObject : public RKTemplatedAttrObject {
    RK_CLASS(RKEventHandlerObject, RKTemplatedAttrObject, CT_RKEVENTHANDLEROBJECT, Creatable{}, OwnHandlers{})

    explicit RKEventHandlerObject(std::int32_t id = 0);
    ~RKEventHandlerObject() override;

    // -- Handlers of this object alone. False when there is no such handler; each add needs its remove. ---------------
    bool AddInstanceHandler(std::int32_t eventType, const char* name); // a registered function or method of the program
    bool AddPythonFuncHandlerForInstance(std::int32_t eventType, const char* name); // "Module.Function"
    bool AddPythonMethodHandlerForInstance(std::int32_t eventType, const char* name);
    bool RemoveHandlerForInstance(std::int32_t eventType, const char* name);
    bool RemoveAllInstanceHandlers();

    // Runs the first handler, which may run others. True, also when there is none.
    virtual bool ProcessEvent(RKEvent* event);
    // For handlers: what was here before, or above. False when the handler listens to the event from outside.
    bool CallNextHandler(RKEvent* event);

    void Fields(Record& record) override;

    static ClassHandlers Handlers();

private:
    friend class BroadcastHandlers;

    RKHandlerTable& GetInstanceHandlers();
    void DeleteMeStage1(RKEvent* event);
    void DeleteMeStage2(RKEvent* event);

    std::unique_ptr<RKHandlerTable> instanceHandlers; // none before the first
    bool isInBroadcasts = false; // the event manager may know it as a listener or as somebody listened to
};

// Two pointers that stand for no object: "whoever it is sent to" and "the receiver has died". They are compared, never
// looked at, and scripts know them under these names.
extern RKEventHandlerObject* ANY_TARGET;
extern RKEventHandlerObject* INVALID_DESTINATION;
