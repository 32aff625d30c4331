/*
 * Finds themes by name, and saves or loads the list with the choice of the current one. Both
 * directions run through the same `Fields`, so the order of its calls is the order of the stored
 * data.
 */
#include "ui/RKUITheme.h"

#include "framework/objects/Record.h"

#include <algorithm>

RKUIThemeManager& g_kUIThemeManager = *new RKUIThemeManager;

void RKUITheme::Fields(Record& record)
{
    record.TextOrNull(name);
    for (Frame* frame : {&window, &button, &dialog}) {
        record.Values(frame->scale);
        record.TextOrNull(frame->name);
    }
}

RKUITheme* RKUIThemeManager::FindTheme(const char* name) const
{
    // A null name finds nothing, not even a theme without a name.
    const auto found = std::ranges::find_if(themes, [name](const auto& theme) { return name && theme->name == name; });
    return found == themes.end() ? nullptr : found->get();
}

bool RKUIThemeManager::SetCurrentTheme(const char* name)
{
    RKUITheme* theme = FindTheme(name);
    if (theme)
        current = theme;
    return theme;
}

// Themes are known by their number in the list, from 1.
void RKUIThemeManager::Fields(Record& record)
{
    const auto number = std::ranges::find(themes, current, &std::unique_ptr<RKUITheme>::get) - themes.begin() + 1;
    auto key = current ? static_cast<std::int32_t>(number) : 0;
    record.Values(key);
    record.List(themes, [&record](std::unique_ptr<RKUITheme>& theme) {
        if (!theme)
            theme = std::make_unique<RKUITheme>();
        theme->Fields(record);
    });
    // Resolved after the list, since on loading the themes exist only then. Key 2 gives index 1;
    // key 0, for no current theme, wraps to the largest size and so gives null.
    const auto index = static_cast<std::size_t>(key) - 1;
    current = index < themes.size() ? themes[index].get() : nullptr;
}

bool RKUIThemeManager::SaveToStream(RKFileStream& stream)
{
    Record record(stream, Record::Task::SAVE);
    Fields(record);
    return record.IsOk();
}

bool RKUIThemeManager::LoadFromStream(RKFileStream& stream)
{
    Record record(stream, Record::Task::LOAD);
    Fields(record);
    return record.IsOk();
}
