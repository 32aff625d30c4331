#pragma once

#include "engine/objects/NiRTTI.h"

// Base class of objects that the network owns by the thousand and scripts hold now and then: messages, players, groups.
// Such an object enters the table of live addresses only when a script first sees it.
//
// Until it is handed over it belongs to the script that created it. Code that takes it must check `BelongsToScript`
// first, or it would have two owners.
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
