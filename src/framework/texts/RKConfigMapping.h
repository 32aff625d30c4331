#pragma once

#include "framework/containers/HashMap.h"
#include "framework/texts/RKString.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// The player's settings, stored in Options.cfg: numbers and strings by section and key, case-sensitive. Each value has
// the type with which it was set; asking for another type finds nothing.
//
// In the file, `[Section]` stands above its keys, and the character behind a key tells the kind:
//
//   Width|800      integer: digits and "-" only
//   Gamma|1.5      float, with six decimals
//   Name=Maren     text; blanks round it are lost
//   Title-...      16-bit text: two bytes a character, so the line holds zeros
class RKConfigMapping {
public:
    static constexpr ClassRecord ms_RTTI{{"RKConfigMapping", nullptr}};

    // 0 or null when there is no value of that kind. The texts are the mapping's own: setting the value changes them.
    float GetFloatValue(std::string_view section, std::string_view key) const;
    std::int32_t GetIntValue(std::string_view section, std::string_view key) const;
    const char* GetStringValue(std::string_view section, std::string_view key) const;
    const RKString* GetRKStringValue(std::string_view section, std::string_view key) const;
    bool HasValue(std::string_view section, std::string_view key) const; // of any kind

    void SetFloatValue(std::string_view section, std::string_view key, float value);
    void SetIntValue(std::string_view section, std::string_view key, std::int32_t value);
    void SetStringValue(std::string_view section, std::string_view key, std::string_view value);
    void SetRKStringValue(std::string_view section, std::string_view key, const RKString& value);

    // For secrets: what is set under this key, now or later, is never written to a file.
    void KeepInMemory(std::string_view section, std::string_view key);

    // Adds what the file holds to what is there; false when it cannot be read.
    bool LoadConfigFile(std::string_view fileName);
    // The name must end in ".cfg". False when it does not or the file cannot be written; an old file then stays.
    bool SaveConfigFile(std::string_view fileName) const;

private:
    enum class Kind { FLOAT, INTEGER, TEXT, WIDE_TEXT };
    // All kinds side by side: scripts hold the wide text itself, and it must outlive a change of kind.
    struct Value {
        Kind kind = Kind::INTEGER;
        float real = 0;
        std::int32_t integer = 0;
        std::string text;
        RKString wide;
    };
    using Section = HashMap<std::string, Value>;

    const Value* Find(std::string_view section, std::string_view key) const;
    const Value* Find(std::string_view section, std::string_view key, Kind kind) const;
    Value& Make(std::string_view section, std::string_view key, Kind kind);
    void ReadLine(std::string_view section, std::string_view line);
    static std::string MakeLine(std::string_view key, const Value& value);
    bool IsKeptInMemory(std::string_view section, std::string_view key) const;

    HashMap<std::string, Section> sections;
    std::vector<std::pair<std::string, std::string>> keptInMemory; // section and key
};

extern RKConfigMapping g_kConfigMapping;
