#include "platform/files/Settings.h"

#include "platform/Utf8.h"
#include "platform/files/File.h"
#include "platform/files/IniFile.h"

namespace settings_file {

constexpr const char* SECTION = "Settings";

} // namespace settings_file

std::optional<std::string> GetSetting(std::string_view name)
{
    const auto text = ReadTextFile(SETTINGS_FILE);
    auto value = GetIniValue(text.value_or(""), settings_file::SECTION, name);
    // Editors write UTF-8. What does not fit into Latin-1 cannot be a path or address of ours.
    return value ? FromUtf8(*value) : value;
}

bool SetSetting(std::string_view name, std::string_view value)
{
    auto text = ReadTextFile(SETTINGS_FILE);
    if (!text && FileExists(SETTINGS_FILE))
        return false;
    if (!text)
        text = "";
    return SetIniValue(*text, settings_file::SECTION, name, ToUtf8(value)) && ReplaceFile(SETTINGS_FILE, *text);
}
