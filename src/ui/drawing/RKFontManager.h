#pragma once

#include "ui/drawing/RKFontGroup.h"
#include "ui/drawing/RKIconGroupLoader.h"

#include <string>
#include <vector>

// Knows the fonts by name and size. Content registers a loader for each size that was drawn; any other size is a scaled
// copy of one of these.
class RKFontManager {
public:
    static constexpr NiRTTI ms_RTTI{"RKFontManager", nullptr};

    RKFontManager() { all.push_back(this); } // the game has one; scripts may make others
    ~RKFontManager() { std::erase(all, this); }

    // The first font registered becomes the default.
    void RegisterFont(const char* fontName, float size, const char* module, const char* function);
    // For loaders: a new group is listed nowhere until it is added, here and with the icon manager.
    RKFontGroup* CreateFontGroup(const char* fontName, float size) { return new RKFontGroup(fontName, size); }
    void AddFontGroup(RKFontGroup* group);
    void RemoveGroup(const RKFontGroup* group); // takes it off the list; it stays alive
    static void RemoveFromAll(const RKFontGroup& group);

    // Null for an unknown font, and when its loader failed.
    RKFontGroup* GetFontGroup(const char* fontName, float size);
    RKFontGroup* GetDefaultFont() { return GetFontGroup(defaultName.c_str(), defaultSize); }
    void SetDefaultFont(const char* fontName, float size); // null: none

    void Purge();              // drops sizes in which nothing is written
    void RefillScaledGroups(); // after their originals were reloaded
    void ForgetAll();          // after a load that failed: the start-up scripts register the fonts again

    // By which the icon manager knows a font's size: "Serif12.50".
    static std::string GetGroupName(const char* fontName, float size);

private:
    struct Loader : RKIconGroupLoader {
        float size;
    };
    struct Font {
        std::string name;
        std::vector<Loader> loaders{};
        std::vector<RKFontGroup*> groups{}; // which hold themselves
    };

    Font* FindFont(const char* fontName);
    static RKFontGroup* FindGroup(const Font& font, float size);
    static const Loader* ChooseLoader(const Font& font, float size);
    RKFontGroup* LoadFor(const char* fontName, float size); // from which that size can be made

    static std::vector<RKFontManager*> all;

    std::vector<Font> fonts;
    std::string defaultName;
    float defaultSize = 0;
};

extern RKFontManager& g_kFontManager;
