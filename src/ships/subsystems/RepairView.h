#pragma once

class RepairSubsystem;

// What shows the repair list of the player's ship. The repair pane implements this and sets itself here for as long as
// it lives. It is never told about another ship's.
class RepairView {
public:
    virtual ~RepairView() = default;

    virtual void Clear() = 0;
    virtual void Show(RepairSubsystem& system) = 0; // The player has a new ship.
    virtual void Refresh() = 0;                     // The list, its order or what is destroyed may have changed.

    static RepairView* Get() { return current; } // Null when there is none.
    static void Set(RepairView* view) { current = view; }

private:
    static inline RepairView* current = nullptr;
};
