/*
 * Stores values under integer keys in a map that is created with the first value. GetAttrValue and
 * the integer readers go through the virtual LookupAttrValue, so a templated object can fall back
 * on its template, while setting and removing touch the object's own map only. Fields writes a
 * count and then pairs of key and value, and loads them in the same order.
 */
#include "framework/objects/RKAttrObject.h"

#include "framework/objects/Record.h"

#include <bit>

bool RKAttrObject::LookupLocalAttrValue(std::int32_t key, float& value) const
{
    const float* found = attributes ? attributes->Find(key) : nullptr;
    if (found)
        value = *found;
    return found;
}

float RKAttrObject::GetAttrValue(std::int32_t key) const
{
    float value = 0;
    LookupAttrValue(key, value);
    return value;
}

bool RKAttrObject::SetAttrValue(std::int32_t key, float value)
{
    if (!attributes)
        attributes = std::make_unique<HashMap<std::int32_t, float>>();
    (*attributes)[key] = value;
    return true;
}

bool RKAttrObject::RemoveAttr(std::int32_t key) { return attributes && attributes->Remove(key); }

bool RKAttrObject::LookupAttrInt(std::int32_t key, std::int32_t& value) const
{
    float bits;
    if (!LookupAttrValue(key, bits))
        return false;
    // Copies the bits without converting: a value set as the float 1.0 reads as the integer
    // 1065353216.
    value = std::bit_cast<std::int32_t>(bits);
    return true;
}

std::int32_t RKAttrObject::GetAttrInt(std::int32_t key) const { return std::bit_cast<std::int32_t>(GetAttrValue(key)); }
bool RKAttrObject::SetAttrInt(std::int32_t key, std::int32_t value)
{
    return SetAttrValue(key, std::bit_cast<float>(value));
}

void RKAttrObject::Fields(Record& record)
{
    RKObject::Fields(record);
    if (record.IsSaving()) {
        RKFileStream& stream = record.GetStream();
        // An object without a map still writes a count, 0, because loading always reads one.
        stream.WriteInt(attributes ? static_cast<std::int32_t>(attributes->GetCount()) : 0);
        if (!attributes)
            return;
        for (const auto& [key, value] : *attributes) {
            stream.WriteInt(key);
            stream.WriteFloat(value);
        }
    } else if (record.IsLoading()) {
        RKFileStream& stream = record.GetStream();
        // Without this, keys that the save lacks would survive the load.
        attributes.reset();
        for (std::int32_t left = stream.ReadCount(8); left > 0; --left) {
            // Read in a statement of its own, because the order in which arguments are evaluated
            // is not fixed.
            const std::int32_t key = stream.ReadInt();
            SetAttrValue(key, stream.ReadFloat());
        }
    }
}

bool RKTemplatedAttrObject::LookupAttrValue(std::int32_t key, float& value) const
{
    if (LookupLocalAttrValue(key, value))
        return true;
    // Reads as null when no template is set or it has died; then only the object's own values
    // count.
    const RKAttrObject* from = attrTemplate;
    return from && from->LookupAttrValue(key, value);
}

void RKTemplatedAttrObject::Fields(Record& record)
{
    RKAttrObject::Fields(record);
    record.NeededRef(attrTemplate);
}
