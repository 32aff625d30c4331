#pragma once

#include "app/saves/SaveSections.h"
#include "app/saves/SavedGameFile.h"
#include "framework/texts/OptionalText.h"

#include <string>

// One load of a saved game, from the file to the running game. `Run` has the table of its steps.
// VeldanModule::LoadGame, its only caller, asks the player in between whether he trusts a file from elsewhere.
//
// A file that is damaged, no saved game or of another version is refused before anything is touched. After that the
// running game is gone, and a load that fails deletes what it has read and ends at the main menu.
class GameLoader {
public:
    explicit GameLoader(std::string fileName_) : fileName(std::move(fileName_)) {}

    bool Open(); // reads the whole file. If it cannot be loaded, tells the player why and returns false
    bool IsOwnFile() const { return file.isOwn; }
    void Run();

private:
    bool EndRunningGame();
    bool ResetScripts();
    bool ClearRemains();
    bool ReadSections();
    bool FixUp();
    bool ResumeGame();

    void ReturnToMenu();

    void RestartModules(void (*whileStopped)() = nullptr) const;
    void FinishReading() const;
    void RestoreView() const;

    std::string fileName;
    SavedGameFile::Contents file{SavedGameFile::Status::UNREADABLE};
    SaveSections::View view;
    bool hasVacatedIDs = false;                // every object with one of the file's IDs is then from the file
    OptionalText gameName, gamePath, dataPath; // as they were before the load
    float musicVolume = 1;                     // the same: a setting of the player's
};
