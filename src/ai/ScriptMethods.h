#pragma once

#include "ai/AITreeLog.h"
#include "script/PyEmbed.h"

#include <bitset>

class Record;

// The script object behind a leaf, a preprocessor or a condition, together with the optional methods that it has. They
// are looked up once, and a method that fails is reported once and not called again.
class ScriptMethods {
public:
    enum Method {
        ACTIVATE,
        DEACTIVATE,
        GOT_FOCUS,
        LOST_FOCUS,
        RESET,
        GET_NEXT_UPDATE_TIME,
        GET_STATUS_INFO,
        METHOD_COUNT
    };
    static const ScriptName& GetName(Method method);

    void SetInstance(ScriptRef newInstance);
    const ScriptRef& GetInstance() const { return instance; } // may be empty

    bool Has(Method method) const { return present[method]; }
    void Drop(Method method) { present[method] = false; }

    // These run script code, and this object must outlive the call.
    void Call(Method method);
    // Returns the game time at which the script wants its next update, or nothing if `GetNextUpdateTime` fails.
    std::optional<float> AskNextUpdateTime() const;
    // Adds the result of `GetStatusInfo` to the AI tree log, if that is open.
    void LogStatusInfo()
    {
        if (AITreeLog::IsOpen() && Has(GET_STATUS_INFO) && !LogStatusInfo(instance)) [[unlikely]]
            Drop(GET_STATUS_INFO);
    }
    static bool LogStatusInfo(const ScriptRef& object);

    void Fields(Record& record);

private:
    ScriptRef instance;
    std::bitset<METHOD_COUNT> present;
};
