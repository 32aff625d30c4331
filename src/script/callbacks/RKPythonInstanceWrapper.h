#pragma once

#include "framework/events/RKEventHandlerObject.h"
#include "script/ScriptRef.h"

// Lets an object of a script's own receive events: they are sent to the wrapper, whose method handlers are methods of
// that object.
//
//   self.wrapper = App.RKPythonInstanceWrapper()
//   self.wrapper.SetPyWrapper(self)
//   self.wrapper.AddPythonMethodHandlerForInstance(ET_TICK, 'Tick')
//
// The script's object owns the wrapper, which only points back: once the object is gone, nothing is called.
//
// A saved game holds the wrapper with its handlers if the script's class says at each save whose it is:
//
//   def __getstate__(self):
//       self.wrapper.pContainingInstance = self
//       return self.__dict__
class RKPythonInstanceWrapper : public RKEventHandlerObject {
    RK_CLASS(RKPythonInstanceWrapper, RKEventHandlerObject, CT_RK_PYTHON_INSTANCE_WRAPPER, Creatable{}, OwnHandlers{})
    using RKEventHandlerObject::RKEventHandlerObject;

    void SetPyWrapper(_object* scriptObject) { instance = WeakScriptRef(scriptObject); }
    _object* GetPythonObject() override; // the script's object; None when it has gone or never was

    // For the class's line in its table.
    static bool SaveBeside(_object* shadow);
    static bool LoadBeside(_object* shadow, _object* state);

private:
    WeakScriptRef instance;
};
