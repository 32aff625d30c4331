#pragma once

#include "framework/texts/OptionalText.h"
#include "widgets/HXButton.h"

#include <array>

class ObjectClass;
class RKAction;
class RKSequence;
class ShipClass;
class WarpSequence;

// An entry of the course menu, as the warp button knows it.
class WarpDestination {
public:
    virtual void SetWarpToHere() = 0; // gives the button this entry's region, mission and so on

protected:
    ~WarpDestination() = default;
};

// The helm's button that starts a warp. A press builds a WarpSequence to the destination, adds the actions that load a
// mission or an episode and those that scripts have queued, and hands it to an AI, which turns the ship and plays it.
//
// The button is enabled while it has a course menu and a destination other than the ship's location. A press during a
// warp does nothing. If the player takes the helm back before the warp begins, the sequence waits for the next press.
class HXWarpButton : public HXButton {
    RK_CLASS(HXWarpButton, HXButton, CT_HX_WARP_BUTTON, Creatable{}, OwnHandlers{})

    enum ActionList : std::size_t { BEFORE, BEFORE_DURING, DURING, AFTER_DURING, AFTER, ACTION_LISTS };

    explicit HXWarpButton(std::int32_t id) : HXButton(id) {} // for loads
    explicit HXWarpButton(const RKString& name);
    ~HXWarpButton() override { ClearBDASequences(); }

    // -- Where to. All texts may be null ------------------------------------------------------------------------------
    // The destination is a region's script module. An episode takes precedence over a mission. `entryID` names the
    // WarpDestination that each press consults again.
    void SetDestination(const char* region, const char* missionName = nullptr, const char* placementName = nullptr,
                        const char* episodeName = nullptr, std::int32_t entryID = 0);
    const char* GetDestination() const { return destination.Get(); }
    std::int32_t GetDestinationButtonID() const { return destinationEntry.GetID(); }
    void SetPlacementName(const char* name) { placement = name; }
    void SetLocation(const char* setName) { location = setName; }
    void HandleShipMoved(const char* setName); // a ship that a script has put at the destination has arrived too
    void SetCourseMenu(RKObject* menu) { courseMenu = menu; }
    void SetShip(ObjectClass* object); // whose set counts as the location after a warp; null for the player's

    // -- How ----------------------------------------------------------------------------------------------------------
    float GetWarpTime() const { return warpTime; } // seconds in the warp set
    void SetWarpTime(float seconds) { warpTime = seconds; }
    void SetUseLargeLoadingScreen(bool on) { useLargeLoadingScreen = on; } // for the next warp only
    // For the next warp. The action starts so many seconds after its list does.
    void AddAction(ActionList list, RKAction* action, float delay = 0);
    void ClearBDASequences(); // deletes the queued actions

    void Fields(Record& record) override;

    static ClassHandlers Handlers();

private:
    bool IsWarping() const;
    bool IsAtLocation(const char* region) const;
    void ForgetDestination();
    void BuildSets() const;
    void PrepareSequence(ShipClass& player);
    void AddLoadActions();
    void HandOverActions();

    void HandleWarpEvent(RKEvent* event);
    void ExitedWarpHandler(RKEvent* event);

    OptionalText mission, episode, location, destination, placement;
    bool useLargeLoadingScreen = false;
    ObjRef<RKObject> destinationEntry, courseMenu;
    ObjRef<WarpSequence> sequence; // of the last press, until it ends
    ObjRef<ObjectClass> ship;
    float warpTime = 4;
    std::array<ObjRef<RKSequence>, ACTION_LISTS> actionLists;
};
