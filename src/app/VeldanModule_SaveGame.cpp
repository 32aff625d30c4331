#include "app/VeldanModule.h"
#include "app/campaign/ScriptObject.h"
#include "app/saves/SavedGameFile.h"
#include "app/settings/InstallPaths.h"
#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "framework/objects/Record.h"
#include "platform/files/Folder.h"
#include "platform/files/Path.h"
#include "screens/TopWindow.h"
#include "screens/dialogs/UITreeDialog.h"
#include "script/PyEmbed.h"
#include "world/WorldScale.h"
#include "world/objects/ObjectClass.h"

#include <cstdio>

// Saving the whole game, and the game module's own sections of the file.

void VeldanModule::SaveToFile(const char* fileName)
{
    if (fileName)
        saveFileName = fileName;
}

static void LeaveOutEventsOfUnsavedObjects()
{
    for (RKEvent* event : RKObject::GetAllObjects<RKEvent>())
        if (const auto* source = Cast<ObjectClass>(event->GetSource()); source && !source->IsSaved())
            event->SetNotSaved(true);
}

// A mission that AI or time slices have just ended is gone after the events of the next frame. Saved before that, the
// game would have neither it nor the one that follows.
bool VeldanModule::MustSaveWait()
{
    const bool isEnding = std::ranges::any_of(RKObject::GetAllObjects<ScriptObject>(), &ScriptObject::IsTerminating);
    hasSaveWaited = isEnding && !hasSaveWaited;
    return hasSaveWaited;
}

void VeldanModule::SaveGame()
{
    if (!saveFileName || MustSaveWait())
        return;
    UITreeDialog::CloseAll();
    if (TopWindow* top = TopWindow::GetTopWindow())
        top->CloseEditor();
    LeaveOutEventsOfUnsavedObjects();
    PyEmbed_CallFunction("MainMenu.mainmenu", "PreSave");
    const std::string fileName = *saveFileName;
    auto outcome = SavedGameFile::Outcome::UNWRITABLE;
    if (IsWritableByScripts(fileName))
        outcome = SavedGameFile::Write(fileName);
    else
        std::fprintf(stderr, "The game cannot be saved: scripts may not write %s.\n", fileName.c_str());
    if (outcome == SavedGameFile::Outcome::SAVED)
        lastGameFileName = fileName.c_str();
    saveError = outcome == SavedGameFile::Outcome::SAVED       ? nullptr
                : outcome == SavedGameFile::Outcome::UNSAVABLE ? "Game Unsavable"
                                                               : "Save Failed";
    saveFileName.reset();

    // The scripts are told after a failure too: they undo what PreSave did.
    g_kEventManager.AddEvent(NewEvent(ET_GAME_SAVED, nullptr, TopWindow::GetTopWindow()));
    PyEmbed_CallFunction("MainMenu.mainmenu", "PostSave");
}

// -- Sections ---------------------------------------------------------------------------------------------------------

void VeldanModule::RuleFields(Record& record)
{
    record.Values(friendlyFire.most, friendlyFire.current, friendlyFire.warning);
    record.Values(friendlyFire.tractorTime, friendlyFire.tractorWarning, friendlyFire.mostTractorTime);
    for (std::int32_t type = 0; type < TORPEDO_TYPES; ++type)
        record.Values(maxTorpedoLoad.count[type], starbaseTorpedoLoad.count[type]);
}

// The file may come from another installation, and from anybody: that one's folder is ignored, as is one that does not
// exist here, and the file never decides where sounds are copied to.
void VeldanModule::PathFields(Record& record)
{
    OptionalText storedGamePath = gamePath, storedDataPath = dataPath;
    for (OptionalText* text : {&gameName, &storedGamePath, &storedDataPath, &episodeSoundName, &episodeSoundExtra})
        record.TextOrNull(*text);
    if (!record.IsLoading() || !record.IsOk())
        return;

    const auto isUsable = [](const OptionalText& folder) {
        return folder && FolderExists(*folder) && !IsOtherInstallation(*folder);
    };
    if (isUsable(storedDataPath))
        dataPath = storedDataPath;
    if (!isUsable(storedGamePath))
        storedGamePath = gamePath;
    if (const OptionalText sounds = episodeSoundName, extra = episodeSoundExtra; sounds) {
        SetGamePath(FindGamePath().c_str());
        LoadEpisodeSounds(sounds.Get(), extra.Get());
    }
    gamePath = storedGamePath;
}

void VeldanModule::PauseFields(Record& record)
{
    constexpr std::int32_t most = 100;

    record.Values(pauses);
    if (pauses < 0 || pauses > most)
        record.Fail();
}

void VeldanModule::CaptainFields(Record& record) { record.WideText(captainName); }

void VeldanModule::CounterFields(Record& record)
{
    std::int32_t storedEventTypes = eventTypes;
    record.Values(storedEventTypes, kilometersPerUnit);
    // Modules that stay loaded keep the event types which this process has given them.
    eventTypes = std::max(eventTypes, storedEventTypes % SCRIPT_EVENT_TYPES);
}
