/*
 * Converts a script object to a caption. Objects other than Python strings are tried as an
 * RKString first; the rest must convert to text, or the error already set in Python is thrown
 * onward.
 */
#include <Python.h>

#include "bindings/widgets/WidgetArguments.h"

#include "script/binding/ScriptFunction.h"
#include "script/binding/Shadows.h"

RKString Bindings::ToCaption(_object* text)
{
    if (void* wide = nullptr; !PyUnicode_Check(text) && Shadows::ToPointer(text, &RKString::ms_RTTI, wide))
        return ToCaption(static_cast<const RKString*>(wide));
    // Declared outside the conversion call so that whatever it keeps lasts until the caption is
    // built.
    ScriptConvert::Keeper keeper;
    ScriptValue narrow;
    if (!ScriptConvert::FromScript(text, {ScriptKind::TEXT}, narrow, keeper))
        throw ScriptCodes::ScriptErrorSet();
    return ToCaption(narrow.text);
}
