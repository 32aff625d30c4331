/*
 * Keeps pointers to the registered class records in a list, in order of entry, and in lookups by
 * type number and by name. Add checks each record against both lookups before it enters it, so
 * that a key leads to one record. The records themselves are not copied and must outlive the
 * tables.
 */
#include "framework/objects/ClassTable.h"

#include "engine/objects/FlatTable.h"

#include <cstdio>
#include <unordered_map>
#include <vector>

namespace ClassTable {
namespace {

struct Tables {
    std::vector<const ClassRecord*> all;
    FlatTable<const ClassRecord*> byType;
    std::unordered_map<std::string_view, const ClassRecord*> byName;
};

} // namespace

static Tables& AllClasses()
{
    static Tables tables;
    return tables;
}

// Whether the record carries the number of its class, not that of a base.
static bool HasOwnType(const ClassRecord& record)
{
    // A class declared with TYPE_OF_BASE carries its base's number. It is entered by name only, or
    // it would clash with its base.
    return record.type && (!record.base || static_cast<const ClassRecord*>(record.base)->type != record.type);
}

bool Add(std::span<const ClassRecord* const> classes)
{
    Tables& tables = AllClasses();
    for (const ClassRecord* record : classes) {
        const ClassRecord* sameType = HasOwnType(*record) ? FindByType(record->type) : nullptr;
        const ClassRecord* sameName = FindByName(record->name);
        // If both clash, the message names the class with the same type number.
        if (const ClassRecord* other = sameType ? sameType : sameName) {
            std::fprintf(stderr, "The classes %s (0x%X) and %s (0x%X) cannot both stand in the class table.\n",
                         other->name, other->type, record->name, record->type);
            // The records entered before the clash stay in the tables.
            return false;
        }
        tables.all.push_back(record);
        tables.byName.emplace(record->name, record);
        if (HasOwnType(*record))
            tables.byType.Set(static_cast<std::uint32_t>(record->type), record);
    }
    return true;
}

void Clear() { AllClasses() = {}; }

const ClassRecord* FindByType(std::int32_t type)
{
    const ClassRecord* const* record = AllClasses().byType.Find(static_cast<std::uint32_t>(type));
    return record ? *record : nullptr;
}

const ClassRecord* FindByName(std::string_view name)
{
    const auto it = AllClasses().byName.find(name);
    return it == AllClasses().byName.end() ? nullptr : it->second;
}

std::span<const ClassRecord* const> GetAll() { return AllClasses().all; }

} // namespace ClassTable
