/*
 * Gives access to the ammunition slots by index. The other methods go through GetAmmoType, whose
 * null result makes them return 0 or null, or leave the slots alone.
 */
#include "ships/properties/TorpedoSystemProperty.h"

#include <utility>

const TorpedoAmmoType* TorpedoSystemProperty::GetAmmoType(std::int32_t index) const
{
    return index >= 0 && index < MAX_AMMO_TYPES ? &ammoTypes[static_cast<std::size_t>(index)] : nullptr;
}

TorpedoAmmoType* TorpedoSystemProperty::GetAmmoType(std::int32_t index)
{
    // Without as_const this overload would call itself. Casting the const away is allowed because
    // the object is not const here.
    return const_cast<TorpedoAmmoType*>(std::as_const(*this).GetAmmoType(index));
}

std::int32_t TorpedoSystemProperty::GetMaxTorpedoes(std::int32_t index) const
{
    const TorpedoAmmoType* const type = GetAmmoType(index);
    // Index 4 gives 0, just like a slot that holds no torpedoes.
    return type ? type->GetMaxTorpedoes() : 0;
}

void TorpedoSystemProperty::SetMaxTorpedoes(std::int32_t index, std::int32_t count)
{
    if (TorpedoAmmoType* const type = GetAmmoType(index))
        type->SetMaxTorpedoes(count);
}

const char* TorpedoSystemProperty::GetTorpedoScript(std::int32_t index) const
{
    const TorpedoAmmoType* const type = GetAmmoType(index);
    return type ? type->GetTorpedoScript() : nullptr;
}

void TorpedoSystemProperty::SetTorpedoScript(std::int32_t index, const char* module)
{
    if (TorpedoAmmoType* const type = GetAmmoType(index))
        type->SetTorpedoScript(module);
}
