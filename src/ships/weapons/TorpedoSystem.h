#pragma once

#include "ships/properties/TorpedoSystemProperty.h"
#include "ships/weapons/WeaponSystem.h"

#include <array>

class TorpedoTube;

// The weapon system of the torpedo tubes, and their magazine: up to four ammo types, of which the tubes hold the
// current one. A type's count includes the torpedoes that are loaded.
//
// A number that is none of the property's ammo types reads as null and changes nothing. On the player's ship
// ET_PLAYER_TORPEDO_COUNT_CHANGED and ET_PLAYER_TORPEDO_TYPE_CHANGED report changes.
class TorpedoSystem : public WeaponSystem {
    RK_CLASS(TorpedoSystem, WeaponSystem, CT_TORPEDO_SYSTEM, Creatable{}, OwnHandlersUnder<PoweredSubsystem>{})

    explicit TorpedoSystem(std::int32_t id = 0) : WeaponSystem(id) {}

    TorpedoSystemProperty* GetProperty() const { return GetPropertyAs<TorpedoSystemProperty>(); }
    void SetProperty(SubsystemProperty* newProperty) override; // Also fills the magazine.

    // -- Ammo types ---------------------------------------------------------------------------------------------------
    std::int32_t GetNumAmmoTypes() const { return ReadProperty(&TorpedoSystemProperty::numAmmoTypes); }
    TorpedoAmmoType* GetAmmoType(std::int32_t type) const;
    TorpedoAmmoType* GetCurrentAmmoType() const { return GetAmmoType(currentType); }
    std::int32_t GetCurrentAmmoTypeNumber() const { return currentType; }
    // Empties all tubes into the magazine and loads them with that type, over time or at once.
    void SetAmmoType(std::int32_t type, bool reloadOverTime = true);

    // -- The magazine -------------------------------------------------------------------------------------------------
    std::int32_t GetNumAvailableTorpsToType(std::int32_t type) const;  // -1 outside 0 to 3.
    std::int32_t LoadAmmoType(std::int32_t type, std::int32_t number); // Returns what was really added or taken.
    void FillAmmoType(std::int32_t type);
    void RemoveAmmoType(std::int32_t type); // Posts no event.
    void IncNumAvailableTorps() { LoadAmmoType(currentType, 1); }
    void DecNumAvailableTorps() { LoadAmmoType(currentType, -1); }

    // -- Tubes --------------------------------------------------------------------------------------------------------
    std::int32_t GetNumReady() const { return numReady; } // In all tubes together.
    void IncNumReady() { ++numReady; }
    void DecNumReady() { numReady = std::max(numReady - 1, 0); }
    bool HasUnloadedTorpedo() const { return GetNumAvailableTorpsToType(currentType) > numReady; }
    bool IsTubeReady(std::int32_t index) const;

    float GetLastFireTime() const { return lastFireTime; } // Of any tube, in seconds of game time.
    void SetLastFireTime(float time) { lastFireTime = time; }
    void SetSkewFire(bool on);
    void SetGroupFireMode(std::int32_t group) override; // Every group but 0 fires skewed.

    std::int32_t WriteNetState(RKFileStream& stream) override;
    std::int32_t ReadNetState(RKFileStream& stream) override;

    void Fields(Record& record) override;

    static ClassHandlers Handlers();

private:
    template <class Visit> void ForEachTube(Visit visit) const;
    std::int32_t& CountOf(std::int32_t type) { return counts[static_cast<std::size_t>(type)]; }
    void PostCountChanged();
    bool DecidesAmmoType() const;
    void TorpedoTypeChangedHandler(RKEvent* event);

    std::array<std::int32_t, TorpedoSystemProperty::MAX_AMMO_TYPES> counts{};
    std::int32_t currentType = 0, numReady = 0;
    float lastFireTime = -1000;
};
