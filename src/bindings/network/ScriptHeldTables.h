#pragma once

#include "network/ScriptHeld.h"
#include "script/binding/ScriptTable.h"

#include <memory>

class RKMessage;

// How scripts and the network share what both can own: see ScriptHeld.
namespace Bindings {

// What a script has made is the script's ...
template <class T> T* Give(std::unique_ptr<T> object)
{
    if (object)
        object->GiveToScript();
    return object.release();
}
// ... what it only sees stays where it is ...
template <class T> T* Show(T* object)
{
    if (object)
        object->ShowToScript();
    return object;
}
// ... and what it hands over has a new owner. Null when it had one before.
template <class T> std::unique_ptr<T> Take(T& object)
{
    if (!object.BelongsToScript())
        return nullptr;
    object.TakeFromScript();
    return std::unique_ptr<T>(&object);
}

// The same for a message; one that has an owner already is copied.
std::unique_ptr<RKMessage> TakeMessage(RKMessage& message);

template <class T> void DestroyHeld(void* object)
{
    if (static_cast<T*>(object)->BelongsToScript())
        delete static_cast<T*>(object);
}
template <class T> constexpr ScriptClass heldClass(std::span<const ScriptFunction> functions)
{
    ScriptClass table = scriptClass<T>(functions);
    table.destroy = &DestroyHeld<T>;
    return table;
}

} // namespace Bindings
