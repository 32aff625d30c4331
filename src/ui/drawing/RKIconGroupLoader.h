#pragma once

#include <string>

class RKIconGroup;

// A function of a script module that fills a group of icons or a font: `def Load(kGroup = None)`. Without a group it
// makes one and gives it to its manager. A function that failed is not called again before all art is reloaded.
struct RKIconGroupLoader {
    std::string name, module, function;

    void Load() const;
    void Load(RKIconGroup* group) const; // null arrives as None

    static void ForgetFailures();

private:
    template <class... Group> void Call(Group... group) const;
};
