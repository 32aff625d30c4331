#pragma once

#include "engine/objects/NiRTTI.h"

// What the network owns by the thousand and scripts hold now and then: messages, players, groups. It enters the table
// of living addresses when a script first sees it, not before.
//
// Until it is handed over it belongs to the script that made it. Whatever takes it asks `BelongsToScript` first, or it
// would have two owners.
class ScriptHeld {
public:
    ScriptHeld() = default;
    ScriptHeld(const ScriptHeld&) {} // a copy is nobody's yet
    ScriptHeld& operator=(const ScriptHeld&) { return *this; }
    virtual ~ScriptHeld();
    virtual const NiRTTI& GetRTTI() const = 0;

    bool BelongsToScript() const { return belongsToScript; }
    void ShowToScript();
    void GiveToScript()
    {
        ShowToScript();
        belongsToScript = true;
    }
    void TakeFromScript() { belongsToScript = false; }

private:
    bool isSeen = false, belongsToScript = false;
};
