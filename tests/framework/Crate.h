/*
 * Provides a test object whose Fields method hands a Record plain values, texts, references, an
 * owned object, a list and an optional value. It starts with the fields of its base class, so
 * these come first in the record.
 */
#pragma once

#include "framework/objects/RKAttrObject.h"
#include "framework/objects/Record.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

// As the second base it does not lie at the start of a Crate, so a cast between the two has to
// adjust the pointer. `load` is not among the recorded fields.
struct Payload {
    static constexpr ClassRecord ms_RTTI{{"Payload", nullptr}};
    virtual ~Payload() = default;
    int load = 7;
};

// Stands in for the classes of other subsystems: one of every kind of field.
class Crate : public RKTemplatedAttrObject, public Payload {
    RK_CLASS(Crate, RKTemplatedAttrObject, CT_TORPEDO, Creatable{}, OwnHandlers{}, SecondBase<Payload>{})

    explicit Crate(std::int32_t id = 0) : RKTemplatedAttrObject(id) {}

    void Fields(Record& record) override
    {
        RKTemplatedAttrObject::Fields(record);
        record.Values(whole, narrow, small, on, weight, place);
        record.Text(name);
        record.TextOrNull(remark);
        record.Ref(neighbour);
        record.NeededRef(owner);
        record.Owned(lid);
        record.List(marks, [&](std::int16_t& mark) { record.Values(mark); }, 2);
        // The flag is recorded first and decides whether `seal` follows at all.
        if (record.Flag(hasSeal))
            record.Values(seal);
    }

    std::int32_t whole = 0;
    std::int16_t narrow = 0;
    std::uint8_t small = 0;
    bool on = false, hasSeal = false;
    float weight = 0;
    double seal = 0;
    NiPoint3 place;
    std::string name;
    std::optional<std::string> remark;
    ObjRef<Crate> neighbour;
    ObjRef<RKObject> owner;
    std::unique_ptr<RKAttrObject> lid;
    std::vector<std::int16_t> marks;
};
