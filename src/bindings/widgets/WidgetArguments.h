#pragma once

#include "framework/texts/RKString.h"
#include "script/binding/ScriptTable.h"

// Captions reach widgets as plain text or as an RKString; None is the empty text.
namespace Bindings {

inline RKString ToCaption(const char* text) { return text; }
inline RKString ToCaption(const RKString* text) { return text ? *text : RKString(); }
RKString ToCaption(_object* text); // either kind; anything else raises a TypeError in the script

// The script function `SetName`, which takes either kind.
template <class Widget> void SetCaption(Widget& widget, _object* text, bool update)
{
    widget.SetName(ToCaption(text), update);
}

} // namespace Bindings
