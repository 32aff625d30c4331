#pragma once

#include "framework/containers/HashMap.h"
#include "framework/objects/ObjRef.h"

#include <cstdint>
#include <memory>

// An object that carries numbers under integer keys, for scripts and code that need a value without a field.
//
// A value is four bytes. The integer and the float functions read and write the same ones and never convert: a value
// set as the integer 1 reads as the smallest float.
class RKAttrObject : public RKObject {
    RK_CLASS(RKAttrObject, RKObject, 3, Creatable{})

    using RKObject::RKObject;

    // The value found, own or inherited; false leaves `value` alone.
    virtual bool LookupAttrValue(std::int32_t key, float& value) const { return LookupLocalAttrValue(key, value); }
    float GetAttrValue(std::int32_t key) const; // 0 when there is none
    bool SetAttrValue(std::int32_t key, float value);
    bool RemoveAttr(std::int32_t key); // false when there was none

    bool LookupAttrInt(std::int32_t key, std::int32_t& value) const;
    std::int32_t GetAttrInt(std::int32_t key) const;
    bool SetAttrInt(std::int32_t key, std::int32_t value);

    bool LookupLocalAttrValue(std::int32_t key, float& value) const; // its own values only

    void Fields(Record& record) override;

private:
    std::unique_ptr<HashMap<std::int32_t, float>> attributes; // none before the first value
};

// The same with a template: a key that the object lacks is looked up there, and in the template's own template.
class RKTemplatedAttrObject : public RKAttrObject {
    RK_CLASS(RKTemplatedAttrObject, RKAttrObject, 4, Creatable{})

    using RKAttrObject::RKAttrObject;

    bool LookupAttrValue(std::int32_t key, float& value) const override;
    void Fields(Record& record) override;

protected:
    ObjRef<RKAttrObject> attrTemplate;
};
