#pragma once

#include "screens/ShipSubscriptions.h"
#include "widgets/HXCharacterMenu.h"
#include "widgets/HXWarpButton.h"

class SetClass;

// An entry of the helm's course menu: a region, or a star system that holds regions. The first entry that is made is
// the root, "Set Course", and follows the player from set to set.
//
// Entries keep themselves sorted: the one that holds the player, then those that load a mission, then the rest, each
// group by title. Separators stand between the groups. A click on an entry that is not openable sets the course to its
// region and closes the menus. So the first click on another system chooses its own region; only a second one opens it.
class SortedRegionMenu : public HXCharacterMenu, public WarpDestination {
    RK_CLASS(SortedRegionMenu, HXCharacterMenu, CT_SORTED_REGION_MENU, Creatable{})

    explicit SortedRegionMenu(std::int32_t id) : HXCharacterMenu(id) {} // for loads
    SortedRegionMenu(const RKString& title, const char* region, const char* placement);

    // -- Shared by all entries ----------------------------------------------------------------------------------------
    static SortedRegionMenu* GetRoot() { return root; }
    static HXWarpButton* GetWarpButton() { return warpButton; }
    static void SetWarpButton(HXWarpButton* button) { warpButton = button; }
    static void ClearSetCourseMenu(); // deletes all entries below the root
    static void StaticFields(Record& record);

    // -- Where it leads. Null for none; all but the placement are script modules --------------------------------------
    const char* GetRegionName() const { return region.Get(); }
    void SetRegionName(const char* name) { region = name; }
    const char* GetPlacementName() const { return placement.Get(); }
    void SetPlacementName(const char* name) { placement = name; }
    const char* GetEpisodeName() const { return episode.Get(); }
    void SetEpisodeName(const char* name) { ChangeAndSort(episode, name); }
    const char* GetMissionName() const { return mission.Get(); }
    void SetMissionName(const char* name) { ChangeAndSort(mission, name); }
    void SetUseLargeLoadingScreen(bool on) { useLargeLoadingScreen = on; }
    void ClearInfo(); // episode, mission and placement, of all entries below too
    void SetWarpToHere() override;

    // Builds the regions of all entries below anew. Returns the set of the one that has this entry's own region; null
    // if there is none or a script failed.
    SetClass* InitializeAllSets();

    // An entry replaces one of the same title, which is taken out but not deleted.
    void InsertChild(std::int32_t position, RKUIObject* child, float x = 0, float y = 0, bool update = true) override;
    void SendActivationEvent() override;
    void Open(bool update = true) override;
    void ScreenResized() override;
    void Fields(Record& record) override;

    static ClassHandlers Handlers();

private:
    std::vector<ObjRef<SortedRegionMenu>> GetEntries() const;
    bool SortsBefore(const SortedRegionMenu& other) const;
    void ChangeAndSort(OptionalText& field, const char* name);
    void MarkPlayerRegion(std::string_view setName);
    void Refresh();
    void AddSeparator(std::int32_t position);
    void RemoveSeparators();
    void AnnounceCourse();
    void CloseParentMenus();

    void SetPlayerHandler(RKEvent* event);
    void PlayerShipMovedHandler(RKEvent* event);

    static ObjRef<SortedRegionMenu> root;
    static ObjRef<HXWarpButton> warpButton;

    OptionalText region, episode, mission, placement;
    bool useLargeLoadingScreen = false;
    bool holdsPlayer = false;               // its region is the player's, or that of an entry below it is
    std::vector<ObjRef<RKIcon>> separators; // children, and made only while they are shown
    ShipSubscriptions subscriptions{*this}; // the root's
};
