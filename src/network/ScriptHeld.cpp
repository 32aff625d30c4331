/*
 * Enters an object into the table of live addresses at most once, and removes it when it dies.
 */
#include "network/ScriptHeld.h"

#include "engine/objects/LivingAddresses.h"

ScriptHeld::~ScriptHeld()
{
    if (isSeen)
        LivingAddresses::Remove(this);
}

void ScriptHeld::ShowToScript()
{
    if (isSeen)
        return;
    isSeen = true;
    LivingAddresses::Add(this, [](const void* address) { return &static_cast<const ScriptHeld*>(address)->GetRTTI(); });
}
