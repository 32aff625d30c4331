/*
 * Runs the script functions that fill icon groups and remembers which of them failed, so that a
 * broken one is not run again at each request.
 */
#include "ui/drawing/RKIconGroupLoader.h"

#include "platform/Format.h"
#include "platform/debug/DebugOutput.h"
#include "script/PyEmbed.h"
#include "ui/drawing/RKFontGroup.h"

#include <set>

static std::set<std::string> failedIconLoaders;

void RKIconGroupLoader::ForgetFailures() { failedIconLoaders.clear(); }

template <class... Group> void RKIconGroupLoader::Call(Group... group) const
{
    const std::string path = module + "." + function;
    // A function that asks for its own group while running returns here instead of calling itself
    // without end.
    if (!failedIconLoaders.insert(path).second) // it counts as failed while it runs, too
        return;
    if (PyEmbed_CallFunction(module, function, group...))
        failedIconLoaders.erase(path);
    else
        DebugOutput(Format("No icons for %s: %s failed.\n", name.c_str(), path.c_str()));
}

void RKIconGroupLoader::Load() const { Call(); }
void RKIconGroupLoader::Load(RKIconGroup* group) const
{
    if (auto* font = NiDynamicCast<RKFontGroup>(group))
        Call(font); // scripts see what it is declared as
    else
        Call(group);
}
