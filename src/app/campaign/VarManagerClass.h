#pragma once

#include "framework/events/RKEventHandlerObject.h"

#include <functional>
#include <map>
#include <string>

// Global variables (numbers and strings) by scope and name, through which menus, missions and the program communicate.
// They are not saved and outlive every game. Unset ones read as 0 and null.
//
// The program itself knows two: the number "fLockMouse" of scope "global" and the text "Mission" of scope
// "Multiplayer", the module of the match.
class VarManagerClass : public RKEventHandlerObject {
    RK_CLASS(VarManagerClass, RKEventHandlerObject, CT_VAR_MANAGER, Creatable{}, OwnHandlers{})
    using RKEventHandlerObject::RKEventHandlerObject;

    // Names without a scope, and scopes without a name, hold nothing.
    float GetFloatVariable(const char* scope, const char* name) const;
    void SetFloatVariable(const char* scope, const char* name, float value);
    const char* GetStringVariable(const char* scope, const char* name) const; // good until it is set again
    void SetStringVariable(const char* scope, const char* name, const char* value);
    void DeleteAllVariables() { numbers.clear(); } // the numbers only

    static ClassHandlers Handlers();

private:
    template <class T> using Names = std::map<std::string, T, std::less<>>;

    void SetFloatVarHandler(RKEvent* event);

    Names<Names<float>> numbers; // by scope and name
    Names<Names<std::string>> texts;
};

extern VarManagerClass& g_kVarManager;
