#pragma once

#include "framework/events/RKHandler.h"
#include "framework/events/SweptList.h"
#include "framework/objects/ClassTable.h"

#include <vector>

// Maps event types to chains of handlers. There is one table for each class that has handlers, and one for each object
// that has its own.
//
// The newest handler of an event type runs first and alone. It passes the event on with `CallNextHandler`: to the older
// ones, then to those of the parent table. An object's table has that of its class as parent, a class's table that of
// the class named in its class record.
class RKHandlerTable {
public:
    enum Owner : bool { OBJECT, CLASS };
    RKHandlerTable(Owner owner_, RKHandlerTable* const* parent_) : parent(parent_), owner(owner_) {}

    // False if the name is null or no C++ handler has it. A class table holds a handler once per event type, however
    // often it is added; in an object's table each add needs its remove.
    bool AddHandler(std::int32_t eventType, const char* name);
    bool AddPythonFuncHandler(std::int32_t eventType, const char* name); // "Module.Function"
    bool AddPythonMethodHandler(std::int32_t eventType, const char* name);
    // The newest one of that name.
    bool RemoveHandler(std::int32_t eventType, const char* name);
    void RemoveAllHandlers() { chains.clear(); }
    void RemoveHandlersOfGame();

    // The tables of classes are made at start-up, emptied before a game is loaded, and filled from each class's
    // `Handlers`.
    template <class T> static RKHandlerTable& Of() { return OfClass(T::ms_RTTI); }
    static RKHandlerTable& OfClass(const ClassRecord& type);
    static void CreateClassTables(); // for all classes of the class table, with the names of their handlers
    static void FillClassTables();
    static void EmptyClassTables();

    bool SaveToStream(RKFileStream& stream) const;
    bool LoadFromStream(RKFileStream& stream); // false if a handler is missing; the others are still loaded

private:
    friend class HandlerPosition;
    struct Chain {
        std::int32_t eventType;
        SweptList<RKHandler> handlers;
    };

    using Place = SweptList<RKHandler>::Place;

    bool Add(std::int32_t eventType, const RKHandler& handler);
    Place Find(std::int32_t eventType) const; // the newest handler
    Place Find(std::int32_t eventType, const char* name) const;
    // Its position, or where it would be inserted.
    std::vector<Chain>::const_iterator FindChain(std::int32_t eventType) const;

    std::vector<Chain> chains; // by event type; none is empty
    RKHandlerTable* const* parent;
    Owner owner;
};

// A cursor into an object's chain of handlers, for `CallNextHandler`.
class HandlerPosition {
public:
    // The first handler for the event type, from this table on upwards; the table may be missing.
    HandlerPosition(const RKHandlerTable* table, std::int32_t eventType);
    explicit operator bool() const { return static_cast<bool>(handler); }
    HandlerPosition GetNext(std::int32_t eventType) const;

    void Call(RKEventHandlerObject& receiver, RKEvent& event) const;

private:
    HandlerPosition(SweptList<RKHandler>::Place handler_, RKHandlerTable* const* above_)
        : handler(handler_), above(above_)
    {}

    SweptList<RKHandler>::Place handler;
    RKHandlerTable* const* above = nullptr; // the parent of the table that holds the handler
};
