#pragma once

#include "engine/objects/NiRTTI.h"
#include "framework/texts/OptionalText.h"

#include <cstdint>
#include <memory>
#include <vector>

class Record;
class RKFileStream;

// A theme: the icons with which windows, buttons and dialogs are framed.
struct RKUITheme {
    static constexpr NiRTTI ms_RTTI{"RKUITheme", nullptr};

    struct Frame {
        Frame() = default;
        Frame(const char* name_, float scale_) : scale(scale_) { SetName(name_); }

        OptionalText name; // of the icon group
        float scale = 0;   // of its icons

        const char* GetName() const { return name.Get(); }
        void SetName(const char* text) { name = text; }
    };

    explicit RKUITheme(const char* name_ = nullptr) { SetThemeName(name_); }
    void SetThemeName(const char* text) { name = text; }
    const char* GetThemeName() const { return name.Get(); }

    void Fields(Record& record);

    OptionalText name;
    Frame window, button, dialog;
};

// Keeps copies of the themes that scripts make. Windows and dialogs are made in the current one.
class RKUIThemeManager {
public:
    static constexpr NiRTTI ms_RTTI{"RKUIThemeManager", nullptr};

    void AddTheme(const RKUITheme& theme) { themes.push_back(std::make_unique<RKUITheme>(theme)); }
    RKUITheme* FindTheme(const char* name) const; // of two with one name the older
    bool SetCurrentTheme(const char* name);       // false, and it stays the old one, when there is none of that name
    RKUITheme* GetCurrentTheme() const { return current; }

    bool SaveToStream(RKFileStream& stream);
    bool LoadFromStream(RKFileStream& stream);

private:
    void Fields(Record& record);

    std::vector<std::unique_ptr<RKUITheme>> themes;
    RKUITheme* current = nullptr;
};

extern RKUIThemeManager& g_kUIThemeManager;
