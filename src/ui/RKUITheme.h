#pragma once

#include "engine/NiRTTI.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class Record;
class RKFileStream;

// With which icons windows, buttons and dialogs are framed.
struct RKUITheme {
    static constexpr NiRTTI ms_RTTI{"RKUITheme", nullptr};

    struct Frame {
        Frame() = default;
        Frame(const char* name_, float scale_) : scale(scale_) { SetName(name_); }

        std::optional<std::string> name; // of the icon group
        float scale = 0;                 // of its icons

        const char* GetName() const { return name ? name->c_str() : nullptr; }
        void SetName(const char* text) { name = text ? std::optional<std::string>(text) : std::nullopt; }
    };

    explicit RKUITheme(const char* name_ = nullptr) { SetThemeName(name_); }
    void SetThemeName(const char* text) { name = text ? std::optional<std::string>(text) : std::nullopt; }
    const char* GetThemeName() const { return name ? name->c_str() : nullptr; }

    void Fields(Record& record);

    std::optional<std::string> name;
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
