#pragma once

#include "framework/events/HandlerRegistry.h"
#include "framework/events/RKEvent.h"
#include "framework/objects/RKAttrObject.h"

#include <memory>

class HandlerPosition;
class RKHandlerTable;

// An object that can receive events. Each event goes down a chain of handlers: those that were added to this object,
// newest first, then those of its class and its base classes. A handler passes the event on by calling
// `CallNextHandler`.
//
// To delete an object safely during event handling, send it ET_DELETE_OBJECT_PUBLIC: all its handlers get that event,
// and it dies before the queue is empty. A handler that does not pass the event on keeps the object alive.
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
    void RemoveHandlersOfGame();                      // when a game ends that this object outlives
    bool HasHandlerFor(std::int32_t eventType) const; // its own, or its class's

    // Runs the first handler, which may run others. True, also when there is none.
    virtual bool ProcessEvent(RKEvent* event);
    // Passes the event to the next handler in the chain. False when called from a broadcast handler.
    bool CallNextHandler(RKEvent* event);

    void Fields(Record& record) override;

    static ClassHandlers Handlers();

private:
    friend class BroadcastHandlers;

    RKHandlerTable& GetInstanceHandlers();
    HandlerPosition GetFirstHandler(std::int32_t eventType) const;
    void DeleteMeStage1(RKEvent* event);
    void DeleteMeStage2(RKEvent* event);

    std::unique_ptr<RKHandlerTable> instanceHandlers; // none before the first
    bool isInBroadcasts = false; // the event manager may know it as a listener or as somebody listened to
};

// Two sentinel pointers: "any destination" and "the destination has died". They are only compared, never dereferenced.
// Scripts know them under these names.
extern RKEventHandlerObject* ANY_TARGET;
extern RKEventHandlerObject* INVALID_DESTINATION;
