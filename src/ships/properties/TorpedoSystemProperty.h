#pragma once

#include "ships/properties/TorpedoAmmoType.h"
#include "ships/properties/WeaponSystemProperty.h"

#include <array>

// Describes the torpedo system and the ammunition that it carries.
class TorpedoSystemProperty : public WeaponSystemProperty {
    RK_CLASS(TorpedoSystemProperty, WeaponSystemProperty, CT_TORPEDO_SYSTEM_PROPERTY, Creatable{})

    explicit TorpedoSystemProperty(std::int32_t id = 0) : WeaponSystemProperty(id) { weaponSystemType = WST_TORPEDO; }

    static constexpr std::int32_t MAX_AMMO_TYPES = 4;

    // An index outside 0 to 3 reads as null or 0 and ignores writes.
    TorpedoAmmoType* GetAmmoType(std::int32_t index);
    const TorpedoAmmoType* GetAmmoType(std::int32_t index) const;
    std::int32_t GetMaxTorpedoes(std::int32_t index) const;
    void SetMaxTorpedoes(std::int32_t index, std::int32_t count);
    const char* GetTorpedoScript(std::int32_t index) const;
    void SetTorpedoScript(std::int32_t index, const char* module);

    std::int32_t numAmmoTypes = 1; // as a script set it: it may exceed MAX_AMMO_TYPES

    using Rows = PropertyRows<PropertyRow<"NumAmmoTypes", &TorpedoSystemProperty::numAmmoTypes>>;

    void Fields(Record& record) override;
    void WriteInit(RKFileStream& stream, const char* variable) override;

private:
    std::array<TorpedoAmmoType, MAX_AMMO_TYPES> ammoTypes;
};
