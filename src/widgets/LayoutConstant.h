#pragma once

#include <cstdint>
#include <string>

// A layout constant that depends on the resolution. It is read from the script modules for the current width:
// `VEXIL_1024`, or `Icons.VEXIL_1024` beside the icons.
//
//   static LayoutConstant arrowOffset("HXMENU_ARROW_OFFSET_X", LayoutConstant::WITH_ICONS);
//   ... arrowOffset.Get() ...
class LayoutConstant {
public:
    enum Module { LAYOUT, WITH_ICONS };
    explicit constexpr LayoutConstant(const char* name_, Module module_ = LAYOUT) : name(name_), module(module_) {}

    // Read once, then again after each `Refresh`. What cannot be read is reported once for each module and keeps its
    // value; at first that is the largest number there is.
    float Get();
    // For a constant of the layout module that is needed only while a widget is built. A missing one is 0, in silence.
    static float ReadOnce(const std::string& constant);
    static void Refresh() { ++generation; } // after a change of resolution

private:
    static inline std::int32_t generation = 0;

    const char* name;
    Module module;
    float value = 3.4028235e38f;
    std::int32_t readIn = -1;        // generation
    const char* missingIn = nullptr; // module
};
