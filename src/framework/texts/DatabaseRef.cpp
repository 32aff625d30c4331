/*
 * Keeps one counted reference in the localization manager: Share adds to the new database's count
 * before releasing the old one, while Load keeps the reference that the manager's Load adds.
 */
#include "framework/texts/DatabaseRef.h"

#include "framework/objects/Record.h"
#include "framework/texts/OptionalText.h"

void DatabaseRef::Share(RKLocalizationDatabase* other)
{
    if (other)
        g_kLocalizationManager.RegisterDatabase(other);
    if (database)
        g_kLocalizationManager.Unload(database);
    database = other;
}

RKLocalizationDatabase* DatabaseRef::Load(const char* fileName)
{
    // The old reference must go back first, as the assignment below would lose track of it.
    Share(nullptr);
    database = fileName ? g_kLocalizationManager.Load(fileName) : nullptr;
    return database;
}

void DatabaseRef::Fields(Record& record)
{
    OptionalText fileName = database ? database->GetDatabaseName().c_str() : nullptr;
    record.TextOrNull(fileName);
    if (record.IsLoading())
        g_kLocalizationManager.Unload(Load(fileName.Get())); // the manager's saved count includes this reference
}
