#pragma once

#include "framework/RKModule.h"

// The module that starts and stops the embedded Python interpreter.
//
// Scripts are deterministic: string hashing is fixed, the environment is ignored, and the cycle collector runs only
// when the program says so, never in the middle of a fight.
class RKPythonModule : public RKModule {
public:
    static RKPythonModule& Get();

    const char* GetName() const override { return "interpreter"; }
    void Initialize() override;
    void Terminate() override;

    // The collector never looks at them again. For the end of the program's start: most objects exist then, and live
    // until the program ends.
    void SparePresentObjects();
    void CollectYoung(); // at the end of a frame, when it is due
    void CollectAll();   // when a mission ends, before a save
};
