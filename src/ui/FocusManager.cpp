/*
 * Keeps the tab order as a list of object IDs and moves the focus along it. IDs instead of
 * pointers let objects die without telling this class, but ForgetDead has to run before a method
 * uses the objects behind them.
 */
#include "ui/FocusManager.h"

#include "framework/streams/RKFileStream.h"
#include "ui/RKRootPane.h"

#include <algorithm>

// Never deleted, so no destructor ends it while other static objects are still being destroyed.
FocusManager& g_kFocusManager = *new FocusManager;

static RKUIObject* ObjectOf(std::int32_t id) { return RKObject::GetObjectByID<RKUIObject>(id); }
static bool IsInside(const RKUIObject* object, const RKUIObject* around)
{
    return object == around || object->HasAncestor(around);
}

void FocusManager::ForgetDead()
{
    std::erase_if(order, [](std::int32_t id) { return !ObjectOf(id); });
}

void FocusManager::AddObjectToTabOrder(const RKUIObject* object)
{
    ForgetDead();
    if (object && std::ranges::none_of(order, [object](std::int32_t id) { return IsInside(object, ObjectOf(id)); }))
        order.push_back(object->GetObjID());
}

void FocusManager::RemoveObjectFromTabOrder(const RKUIObject* object)
{
    if (object)
        std::erase(order, object->GetObjID());
}

void FocusManager::RemoveAllObjectsUnder(const RKPane* pane)
{
    ForgetDead();
    // IsInside calls a method of the listed object, so dead entries must be gone by now.
    if (pane)
        std::erase_if(order, [pane](std::int32_t id) { return IsInside(ObjectOf(id), pane); });
}

void FocusManager::Tab()
{
    ForgetDead();
    const RKUIObject* focus = g_kRootWindow.GetTrueFocus();
    const auto hasFocus = [focus](std::int32_t id) { return focus && IsInside(focus, ObjectOf(id)); };
    const auto now = std::ranges::find_if(order, hasFocus);
    const std::size_t count = order.size();
    // Starts after the entry that holds the focus, or at the first when none does. With 3 entries
    // and the focus in the last, first is 3 and the tries are 0, 1, 2.
    const std::size_t first = now == order.end() ? 0 : static_cast<std::size_t>(now - order.begin()) + 1;
    for (std::size_t i = 0; i < count; ++i) {
        ObjRef<RKUIObject> next = ObjectOf(order[(first + i) % count]);
        if (!next->IsCompletelyVisible() || hasFocus(next->GetObjID()))
            continue; // a window around the button that has it would hand it back
        // Works from the object up to the outermost pane, making each one the focus of its parent.
        // Scripts may run on the way; if they destroy the next object, the climb ends.
        while (const ObjRef<RKPane> pane = next ? next->GetParent() : nullptr) {
            pane->SetFocus(next, true);
            next = pane;
        }
        return;
    }
}

bool FocusManager::SaveToStream(RKFileStream& stream) const
{
    stream.WriteInt(static_cast<std::int32_t>(order.size()));
    for (const std::int32_t id : order)
        stream.WriteID(id);
    return !stream.GetError();
}

bool FocusManager::LoadFromStream(RKFileStream& stream)
{
    order.clear();
    // No object is looked up here, so the IDs may be read before their objects exist.
    for (std::int32_t left = stream.ReadCount(4); left > 0; --left)
        order.push_back(stream.ReadID());
    return !stream.GetError();
}
