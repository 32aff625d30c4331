/*
 * Drops the text databases by zeroing their reference counts first, since the manager's Purge
 * erases only unreferenced ones.
 */
#include "framework/texts/LocalizationModule.h"

#include "framework/texts/RKLocalizationDatabase.h"

LocalizationModule& LocalizationModule::Get()
{
    static LocalizationModule module;
    return module;
}

void LocalizationModule::Purge()
{
    g_kLocalizationManager.DeleteAll();
    g_kLocalizationManager.Purge();
}
