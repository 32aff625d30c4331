#pragma once

#include "engine/objects/NiRTTI.h"
#include "framework/events/ClassHandlers.h"
#include "framework/objects/ClassTypes.h"

#include <cstdint>
#include <span>
#include <string_view>

class RKHandlerTable;
class RKObject;

// Run-time type information of a framework class: name, type number, bases, factory and handler tables.
//
// The first line in a class's body declares the record, which is constant-initialised and so valid before main:
//
//   class Torpedo : public PhysicsObjectClass, public WeaponPayload {
//       RK_CLASS(Torpedo, PhysicsObjectClass, CT_TORPEDO, Creatable{}, OwnHandlers{}, SecondBase<WeaponPayload>{})
//
// The class must also be named in its folder's list (FrameworkClasses.cpp and the like). Type tests, casts, the
// factory, saving, handler chains and the script bindings all read this record.
struct ClassRecord : NiRTTI {
    // Saved games and other players' programs rely on it, so it never changes. A class without a number of its own has
    // its base's and comes back from a save as that.
    std::int32_t type = 0;

    RKObject* (*create)(std::int32_t id) = nullptr; // null: not made by number

    // The class's handler table and its parent table. Both point to slots that the event module fills at start-up; null
    // means no handlers, or the end of the chain.
    RKHandlerTable** handlers = nullptr;
    RKHandlerTable** parentHandlers = nullptr;
    bool ownHandlers = false;                  // false: `handlers` are the base's
    ClassHandlers (*listHandlers)() = nullptr; // what the class's own static `Handlers` returns; see ClassHandlers.h

    const char* scriptName = nullptr; // what scripts see it as, where that is not its own name
    std::uint32_t flags = 0;          // see ClassFlag

    ClassHandlers ListHandlers() const { return listHandlers ? listHandlers() : ClassHandlers(); }
    const char* GetScriptName() const { return scriptName ? scriptName : name; }
};

enum ClassFlag : std::uint32_t {
    KEPT_IN_CLASS_LISTS = 1, // sets keep a list of their members of this class
};

// -- Options of RK_CLASS ----------------------------------------------------------------------------------------------

// Has a factory, for saved games and the network. Needs a constructor that takes only an object ID.
struct Creatable {};
// Has event handlers of its own; those of the nearest base that has some follow.
struct OwnHandlers {};
// The same, but those of the named class follow, or none at all.
template <class Parent> struct OwnHandlersUnder {};
struct OwnHandlersAlone {};
template <class Base> struct SecondBase {};
// The class that scripts see instead.
struct SeenAs {
    const char* name;
};
struct ClassFlags {
    std::uint32_t flags;
};

#define RK_CLASS(Self, Base, Type, ...)                                                                                \
public:                                                                                                                \
    static constexpr ClassRecord ms_RTTI = ClassRecordOf<Self, Base>(#Self, Type __VA_OPT__(, ) __VA_ARGS__);          \
    const ClassRecord& GetClass() const override { return ms_RTTI; }

// For the type argument of a class that has no number of its own.
inline constexpr std::int32_t TYPE_OF_BASE = 0;

// -- All classes ------------------------------------------------------------------------------------------------------

namespace ClassTable {

// Registers the classes of one folder. A duplicate type or name is a programming error: prints one line that names both
// classes and returns false.
bool Add(std::span<const ClassRecord* const> classes);
void Clear();

const ClassRecord* FindByType(std::int32_t type);
const ClassRecord* FindByName(std::string_view name);
std::span<const ClassRecord* const> GetAll(); // in the order in which they were entered

} // namespace ClassTable

// -- How the record is made -------------------------------------------------------------------------------------------

namespace ClassRecordParts {

template <class Self> inline constinit RKHandlerTable* handlerPlace = nullptr;

template <class Self> RKObject* Create(std::int32_t id) { return new Self(id); }
template <class Self, class Base> void* ToSecondBase(void* object)
{
    return static_cast<Base*>(static_cast<Self*>(object));
}

// A class without a `Handlers` of its own inherits its base's, which must not count twice.
template <class Self, class Base> ClassHandlers ListHandlers()
{
    if constexpr (requires { Base::Handlers(); })
        return &Self::Handlers == &Base::Handlers ? ClassHandlers() : Self::Handlers();
    else if constexpr (requires { Self::Handlers(); })
        return Self::Handlers();
    else
        return {};
}

template <class Self> constexpr void Apply(ClassRecord& record, Creatable) { record.create = &Create<Self>; }
template <class Self> constexpr void Apply(ClassRecord& record, OwnHandlers)
{
    record.parentHandlers = record.handlers;
    record.handlers = &handlerPlace<Self>;
    record.ownHandlers = true;
}
template <class Self, class Parent> constexpr void Apply(ClassRecord& record, OwnHandlersUnder<Parent>)
{
    Apply<Self>(record, OwnHandlers{});
    record.parentHandlers = Parent::ms_RTTI.handlers;
}
template <class Self> constexpr void Apply(ClassRecord& record, OwnHandlersAlone)
{
    Apply<Self>(record, OwnHandlers{});
    record.parentHandlers = nullptr;
}
template <class Self, class Base> constexpr void Apply(ClassRecord& record, SecondBase<Base>)
{
    record.secondBase = &Base::ms_RTTI;
    record.toSecondBase = &ToSecondBase<Self, Base>;
}
template <class Self> constexpr void Apply(ClassRecord& record, SeenAs seen) { record.scriptName = seen.name; }
template <class Self> constexpr void Apply(ClassRecord& record, ClassFlags flags) { record.flags |= flags.flags; }

} // namespace ClassRecordParts

template <class Self, class Base, class... Options>
constexpr ClassRecord ClassRecordOf(const char* name, std::int32_t type, Options... options)
{
    const ClassRecord& base = Base::ms_RTTI;
    ClassRecord record{{name, &base}};
    record.type = type == TYPE_OF_BASE ? base.type : type;
    record.handlers = base.handlers;
    record.parentHandlers = base.parentHandlers;
    record.listHandlers = &ClassRecordParts::ListHandlers<Self, Base>;
    (ClassRecordParts::Apply<Self>(record, options), ...);
    return record;
}
