/*
 * Takes numbers from the script modules of the current graphics mode; Get keeps its number until
 * the generation changes, and without a mode returns the last one.
 */
#include "widgets/LayoutConstant.h"

#include "app/settings/GraphicsModeInfo.h"
#include "script/PyEmbed.h"

#include <cstdio>

float LayoutConstant::Get()
{
    const GraphicsModeInfo* mode = GraphicsModeInfo::GetCurrentMode();
    if (readIn == generation || !mode)
        return value;
    const char* from = module == LAYOUT ? mode->GetVexilString() : mode->GetVexilModule();
    if (const std::optional<float> read = PyEmbed_GetModuleValue<float>(from, name)) {
        value = *read;
        readIn = generation;
    } else if (missingIn != from) {
        // Reported once while the module stays the same. readIn is left alone, so the next Get
        // tries again.
        std::fprintf(stderr, "The layout module %s has no number %s.\n", from, name);
        missingIn = from;
    }
    return value;
}

float LayoutConstant::ReadOnce(const std::string& constant)
{
    const GraphicsModeInfo* mode = GraphicsModeInfo::GetCurrentMode();
    return mode ? PyEmbed_GetModuleValue<float>(mode->GetVexilString(), constant).value_or(0) : 0;
}
