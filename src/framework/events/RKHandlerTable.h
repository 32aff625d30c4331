#pragma once

#include "framework/events/RKHandler.h"
#include "framework/events/SweptList.h"
#include "framework/objects/ClassTable.h"

#include <vector>

// Which handlers hear which events: one table for each class that has handlers, and one for each object that was given
// some of its own.
//
// The newest handler of an event type runs first and alone. It passes the event on with `CallNextHandler`: to the older
// ones, then to those of the parent table. An object's table has that of its class as parent, a class's table that of
// the class named in its class record.
class RKHandlerTable {
public:
    enum Owner : bool { OBJECT, CLASS };
    RKHandlerTable(Owner owner_, RKHandlerTable* const* parent_) : parent(parent_), owner(owner_) {}

    // False when there is no name, or the program has no handler of that name. In the table of a class the same handler
    // stands once for an event type, however often it is added; in that of an object each add needs its remove.
    bool AddHandler(std::int32_t eventType, const char* name);
    bool AddPythonFuncHandler(std::int32_t eventType, const char* name); // "Module.Function"
    bool AddPythonMethodHandler(std::int32_t eventType, const char* name);
    // The newest one of that name.
    bool RemoveHandler(std::int32_t eventType, const char* name);
    void RemoveAllHandlers() { chains.clear(); }

    // The tables of classes are made at start-up, emptied before a game is loaded, and filled from each class's
    // `Handlers`.
    template <class T> static RKHandlerTable& Of() { return OfClass(T::ms_RTTI); }
    static RKHandlerTable& OfClass(const ClassRecord& type);
    static void CreateClassTables(); // for all classes of the class table, with the names of their handlers
    static void FillClassTables();
    static void EmptyClassTables();

    bool SaveToStream(RKFileStream& stream) const;
    bool LoadFromStream(RKFileStream& stream); // false when a handler is missing; the others stand all the same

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
    std::vector<Chain>::const_iterator FindChain(std::int32_t eventType) const; // where it stands or would stand

    std::vector<Chain> chains; // by event type; none is empty
    RKHandlerTable* const* parent;
    Owner owner;
};

// How far an event has come on its way through an object's handlers.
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
    RKHandlerTable* const* above = nullptr; // the parent of the table in which it stands
};
