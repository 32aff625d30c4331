#include "framework/texts/OptionalText.h"
#include "script/binding/Bindings.h"

// Scripts keep one of these in a module global and print their debug messages through it. The messages are dropped.
struct CPyDebug {
    static constexpr NiRTTI ms_RTTI{"CPyDebug"};

    explicit CPyDebug(const char* type = nullptr) : debugType(type) {}

    OptionalText debugType;
};

namespace Bindings {

constexpr ScriptFunction debugFunctions[] = {
    create<CPyDebug, const char*>(nullptr),
    method<+[](const CPyDebug&, const char* /*message*/) {}>("Print"),
    saved<+[](const CPyDebug& debug) { return debug.debugType.Get(); }, &ScriptLines::Make<CPyDebug, const char*>>(),
};

void AddDebugBindings() { AddClass(scriptClass<CPyDebug>(debugFunctions, DIES_WITH_SHADOW)); }

} // namespace Bindings
