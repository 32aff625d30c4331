#pragma once

#include "engine/objects/NiRTTI.h"
#include "framework/objects/ObjRef.h"
#include "framework/texts/OptionalText.h"
#include "script/ScriptRef.h"

#include <cstddef>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

class PhysicsObjectClass;
class Record;
class ShipClass;

// The numbers are stored in saved games. AIKinds.cpp maps them to classes.
enum class AIType : std::int32_t {
    CONDITIONAL = 1,
    PLAIN = 2,
    PREPROCESSING = 3,
    PRIORITY_LIST = 4,
    RANDOM = 5,
    SEQUENCE = 6,
    AVOID_OBSTACLES = 7,
    FIRE_SCRIPT = 8,
    NETWORK = 9,
    SELECT_TARGET = 10,
    MANAGE_POWER = 11,
    BUILDER = 12,
};

// A node of the behaviour tree that flies a physics object. Scripts assemble the trees and AIScheduler updates them.
//
// A node is "active" from the moment its parent starts it until the parent stops it, and it has the "focus" while it is
// on the path that is being updated. Several children of a priority list can be active, but only one has the focus.
//
// A node has at most one holder, which owns it: its parent (see ChildAI) or, for a root, the scheduler. Giving it to
// another holder takes it from the previous one. Nodes are not RKObjects and have an ID space of their own; refer to a
// node that you do not own by its ID.
//
// Any call that runs a script can rearrange or delete the tree, including the node that made the call. `Destroy`
// therefore unlinks a node at once but frees it only when the outermost AICallScope ends.
class ArtificialIntelligence {
public:
    static constexpr NiRTTI ms_RTTI{"ArtificialIntelligence"};
    virtual const NiRTTI& GetRTTI() const { return ms_RTTI; } // the class that scripts see

    enum UpdateStatus : std::int32_t {
        US_ACTIVE,  // still running
        US_DONE,    // finished
        US_DORMANT, // has nothing to do now, but may have later
        US_INVALID, // cannot run
        US_NUM_STATUSES,
    };

    ArtificialIntelligence(PhysicsObjectClass* owner_, const char* name_);
    ArtificialIntelligence(const ArtificialIntelligence&) = delete;
    ArtificialIntelligence& operator=(const ArtificialIntelligence&) = delete;

    // Deletes the node and its subtree and removes it from its holder.
    void Destroy();
    bool IsDestroyed() const { return isDestroyed; }
    static void DestroyAll();

    // -- Identity -----------------------------------------------------------------------------------------------------
    std::int32_t GetID() const { return id; }
    static ArtificialIntelligence* GetAIByID(std::int32_t id); // null for a destroyed node
    static std::size_t GetNodeCount();

    virtual AIType GetAIType() const = 0;
    bool IsAIType(AIType type) const; // every subclass of PreprocessingAI is also of that type

    const char* GetName() const { return name.Get(); } // may be null
    PhysicsObjectClass* GetObject() const;             // the object that the tree flies; null once it is gone
    ShipClass* GetShip() const;                        // the same, if it is a ship
    void SetObject(PhysicsObjectClass* object);

    ScriptRef CreateScriptObject();

    // -- The tree -----------------------------------------------------------------------------------------------------
    ArtificialIntelligence* GetParent() const { return parent; }
    ArtificialIntelligence& GetRoot();
    bool HasHolder() const { return parent || isScheduled; }
    bool Contains(const ArtificialIntelligence& node) const; // a node contains itself
    void LeaveHolder();                                      // the node is stopped and stays alive

    // Both append the nodes of the subtree in pre-order.
    void GetAllAIsInTree(std::vector<ArtificialIntelligence*>& nodes);
    void GetFocusAIs(std::vector<ArtificialIntelligence*>& nodes);

    // Returns the node that is to run in place of this one. If that is another node, this one has been destroyed.
    virtual ArtificialIntelligence* Optimize() { return this; }

    // -- Running ------------------------------------------------------------------------------------------------------
    bool IsActive() const { return isActive; }
    bool HasFocus() const { return hasFocus; }

    // Holders drive a node through these. Each does nothing if the node is already in the wanted state, and a destroyed
    // node is never started again.
    void Activate();
    void Deactivate();
    void TakeFocus();
    void Stop(); // takes the focus, then deactivates
    // Activates the node, gives it the focus and updates it. Returns US_INVALID if the node is destroyed afterwards.
    UpdateStatus Run(double deadline);

    // One step of the behaviour, to be finished by `deadline` (seconds of real time since the start of the frame).
    virtual UpdateStatus Update(double /*deadline*/) { return US_INVALID; }
    virtual void Reset() {}
    virtual bool IsDormant() const { return false; } // true if an update would be pointless; runs no scripts

    // A running node that is not interruptable keeps control, and so does every node above it.
    bool IsInterruptable() const;
    void SetInterruptable(bool on) { isInterruptable = on; }

    // This flag is for the scripts' own use. It does not stop the node.
    void Pause() { isPaused = true; }
    void Unpause() { isPaused = false; }
    bool IsPaused() const { return isPaused; }

    // -- External functions -------------------------------------------------------------------------------------------
    // A node's script publishes a method under a name such as "SetTarget", so that other scripts can call it without
    // knowing the implementation. `description` is a dictionary whose item "Name" names the method.
    virtual void RegisterExternalFunction(const std::string& function, ScriptRef description);
    void UnregisterExternalFunction(const std::string& function);
    virtual bool CallExternalFunction(const std::string& /*function*/, const ScriptRef& /*argument*/) { return true; }

    // -- Saved games --------------------------------------------------------------------------------------------------
    // Saves, checks or fixes up `node` with its subtree, or loads a new one into it. A failed load leaves it null.
    static void TreeFields(Record& record, ArtificialIntelligence*& node);

protected:
    virtual ~ArtificialIntelligence() = default;

    virtual void Fields(Record& record);

    // Overrides call the base version, which sets the flag.
    virtual void SetActive() { isActive = true; }
    virtual void SetInactive() { isActive = false; }
    virtual void GotFocus() { hasFocus = true; }
    virtual void LostFocus() { hasFocus = false; }

    // Nodes with children override all three.
    virtual ArtificialIntelligence* GetChild(std::int32_t /*index*/) const { return nullptr; } // null if out of range
    virtual ArtificialIntelligence* GetCurrentChild() const { return nullptr; }
    virtual void ReleaseChild(ArtificialIntelligence& /*child*/) {} // gives up ownership, then stops the child

    // Copies what a replacement inherits from the node that it replaces.
    void CopyInterruptable(const ArtificialIntelligence& other) { isInterruptable = other.isInterruptable; }

    // The method that was registered under this name, if any.
    OptionalText FindExternalMethod(const std::string& function) const;
    const char* GetLogName() const { return name ? name->c_str() : "(null)"; }

private:
    friend class AICallScope;
    friend class AIScheduler;
    friend class ChildAI;

    void Retire();
    void MarkDestroyed();
    static void FreeRetired();
    static ArtificialIntelligence* LoadAI(Record& record);
    void ExternalFunctionFields(Record& record);
    void IDFields(Record& record);

    ArtificialIntelligence* parent = nullptr;
    ObjRef<PhysicsObjectClass> owner;
    std::int32_t id;
    bool isActive = false;
    bool hasFocus = false;
    bool isPaused = false;
    bool isInterruptable = true;
    bool isScheduled = false;
    bool isDestroyed = false;
    OptionalText name;
    std::map<std::string, ScriptRef> externalFunctions;
};

// Keeps destroyed nodes in memory. Code that enters a tree from outside and may run scripts there holds one of these,
// so that node pointers on the stack stay valid.
class AICallScope {
public:
    AICallScope() { ++depth; }
    ~AICallScope()
    {
        if (depth == 1 && hasRetiredNodes)
            ArtificialIntelligence::FreeRetired();
        --depth;
    }
    AICallScope(const AICallScope&) = delete;
    AICallScope& operator=(const AICallScope&) = delete;

private:
    friend class ArtificialIntelligence;

    static inline std::int32_t depth = 0;
    static inline bool hasRetiredNodes = false;
};

inline void ArtificialIntelligence::Activate()
{
    if (!isActive && !isDestroyed)
        SetActive();
}

inline void ArtificialIntelligence::Deactivate()
{
    if (isActive)
        SetInactive();
}

inline void ArtificialIntelligence::TakeFocus()
{
    if (hasFocus)
        LostFocus();
}

inline ArtificialIntelligence::UpdateStatus ArtificialIntelligence::Run(double deadline)
{
    Activate();
    if (!hasFocus && !isDestroyed)
        GotFocus();
    const UpdateStatus status = isDestroyed ? US_INVALID : Update(deadline);
    return isDestroyed ? US_INVALID : status;
}
