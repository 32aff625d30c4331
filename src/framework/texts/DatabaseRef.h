#pragma once

#include "engine/objects/LivingAddresses.h"
#include "framework/texts/RKLocalizationDatabase.h"

class Record;

// Holds one of the localization manager's references to a database, and is saved as the database's file name.
class DatabaseRef {
public:
    DatabaseRef() = default;
    DatabaseRef(const DatabaseRef&) = delete;
    DatabaseRef& operator=(const DatabaseRef&) = delete;
    ~DatabaseRef() { Share(nullptr); }

    RKLocalizationDatabase* Get() const { return database; }
    void Share(RKLocalizationDatabase* other);          // null: none
    RKLocalizationDatabase* Load(const char* fileName); // none if it cannot be read

    void Fields(Record& record);

private:
    LivingRef<RKLocalizationDatabase> database;
};
