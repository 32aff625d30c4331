/*
 * Finds font groups by name and size, and scales a loaded group where a size has no loader of its
 * own. A request goes from the listed groups to LoadFor, which picks a loader and runs its script;
 * the script hands its group over through AddFontGroup, and it is then looked up in the list.
 * Scripts may register more fonts, which can move the vectors, so pointers to fonts and loaders
 * must not be used after a script call, and loops that load or delete go over a copy.
 */
#include "ui/drawing/RKFontManager.h"

#include "platform/Format.h"
#include "ui/drawing/RKIconManager.h"

#include <algorithm>

std::vector<RKFontManager*> RKFontManager::all;
RKFontManager& g_kFontManager = *new RKFontManager;

std::string RKFontManager::GetGroupName(const char* fontName, float size)
{
    // Two decimals, so 12.5 gives "12.50", and 12.501 would give the same name.
    return (fontName ? fontName : "") + Format("%.2f", static_cast<double>(size));
}

void RKFontManager::RegisterFont(const char* fontName, float size, const char* module, const char* function)
{
    if (!fontName || !module || !function)
        return;
    Font* const known = FindFont(fontName);
    Font& font = known ? *known : fonts.emplace_back(Font{fontName});
    font.loaders.push_back({{fontName, module, function}, size});
    g_kIconManager.RegisterIconGroup(GetGroupName(fontName, size).c_str(), module, function);
    // An empty name stands for no default, so after ForgetAll the next font registered takes the
    // place.
    if (defaultName.empty())
        SetDefaultFont(fontName, size);
}

void RKFontManager::SetDefaultFont(const char* fontName, float size)
{
    defaultName = fontName ? fontName : "";
    defaultSize = size;
}

void RKFontManager::AddFontGroup(RKFontGroup* group)
{
    Font* const font = group ? FindFont(group->GetFontName()) : nullptr;
    if (!font || std::ranges::count(font->groups, group))
        return;
    font->groups.push_back(group);
    // Keep takes one reference at most, so AddIconGroup may call it again for the same group.
    group->Keep();
    g_kIconManager.AddIconGroup(group);
}

void RKFontManager::RemoveGroup(const RKFontGroup* group)
{
    if (Font* font = group ? FindFont(group->GetFontName()) : nullptr)
        std::erase(font->groups, group);
}

void RKFontManager::RemoveFromAll(const RKFontGroup& group)
{
    for (RKFontManager* manager : all)
        manager->RemoveGroup(&group);
}

RKFontManager::Font* RKFontManager::FindFont(const char* fontName)
{
    const auto found = fontName ? std::ranges::find(fonts, fontName, &Font::name) : fonts.end();
    return found == fonts.end() ? nullptr : &*found;
}

RKFontGroup* RKFontManager::FindGroup(const Font& font, float size)
{
    const auto found = std::ranges::find(font.groups, size, &RKFontGroup::GetFontSize);
    return found == font.groups.end() ? nullptr : *found;
}

// That size itself; else one that halves cleanly; else the largest.
const RKFontManager::Loader* RKFontManager::ChooseLoader(const Font& font, float size)
{
    // With loaders for 10, 24 and 36, a request for 12 finds 24; one for 14 finds neither 14 nor
    // 28 and falls through to 36.
    for (const float wanted : {size, 2 * size}) {
        const auto found = std::ranges::find(font.loaders, wanted, &Loader::size);
        if (found != font.loaders.end())
            return &*found;
    }
    const auto largest = std::ranges::max_element(font.loaders, {}, &Loader::size);
    return largest == font.loaders.end() ? nullptr : &*largest;
}

RKFontGroup* RKFontManager::LoadFor(const char* fontName, float size)
{
    const Font* const font = FindFont(fontName);
    const Loader* const chosen = font ? ChooseLoader(*font, size) : nullptr;
    if (!chosen)
        return nullptr;
    if (RKFontGroup* group = FindGroup(*font, chosen->size))
        return group;
    const Loader loader = *chosen; // it may register others
    loader.Load(nullptr);
    const Font* const loaded = FindFont(loader.name.c_str());
    return loaded ? FindGroup(*loaded, loader.size) : nullptr;
}

RKFontGroup* RKFontManager::GetFontGroup(const char* fontName, float size)
{
    const Font* const font = FindFont(fontName);
    if (!font || !(size > 0))
        return nullptr;
    if (RKFontGroup* group = FindGroup(*font, size))
        return group;
    RKFontGroup* const original = LoadFor(fontName, size);
    if (!original || original->GetFontSize() == size)
        return original;
    RKFontGroup* const scaled = CreateFontGroup(fontName, size);
    original->ScaleTo(*scaled);
    // Once listed, the copy is found by the next request for this size without scaling again.
    AddFontGroup(scaled);
    return scaled;
}

void RKFontManager::RefillScaledGroups()
{
    for (const Font& font : std::vector(fonts))
        for (RKFontGroup* group : font.groups) {
            const RKFontGroup* const original = LoadFor(font.name.c_str(), group->GetFontSize());
            // Where the sizes are equal the group is an original, which its own loader fills.
            if (original && original->GetFontSize() != group->GetFontSize())
                original->ScaleTo(*group);
        }
}

void RKFontManager::Purge()
{
    for (const Font& font : std::vector(fonts))
        for (RKFontGroup* group : font.groups)
            if (!group->IsUsed())
                group->Delete();
}

void RKFontManager::ForgetAll()
{
    // The groups go while the fonts are still there, because RemoveGroup finds its list by the
    // font's name.
    for (const Font& font : std::vector(fonts))
        for (RKFontGroup* group : font.groups)
            group->Delete();
    fonts.clear();
    SetDefaultFont(nullptr, 0);
}
