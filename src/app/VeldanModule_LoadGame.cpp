#include "app/VeldanModule.h"
#include "app/campaign/Game.h"
#include "app/saves/GameLoader.h"
#include "framework/EventTypes.h"
#include "framework/LocalMachine.h"
#include "framework/events/TypedEvents.h"
#include "screens/dialogs/ModalDialogWindow.h"

// Requests to load a saved game. GameLoader carries them out.

// A player who is in a game is asked first. The game's scripts carry out his answer.
void VeldanModule::LoadFromFile(const char* fileName)
{
    const ModalDialogWindow* dialog = ModalDialogWindow::Find();
    Game* game = Game::GetCurrentGame();
    const bool isPlaying = game && (Game::GetCurrentPlayer() || localMachine.IsMultiplayer());
    if (!fileName || !dialog || dialog->IsVisible() || !isPlaying)
        return SetLoadFromFileName(fileName);

    const auto handleOnce = [game](std::int32_t eventType, const char* function) {
        game->RemoveHandlerForInstance(eventType, function); // of an earlier question
        game->AddPythonFuncHandlerForInstance(eventType, function);
    };
    handleOnce(ET_SET_LOAD_FILE, "MissionLib.SetLoadFromFileName");
    handleOnce(ET_CANCEL_LOAD, "MissionLib.CancelLoad");
    ModalDialogWindow::Ask(ModalDialogWindow::GetQuitQuestion(),
                           {"OK", NewEvent<RKStringEvent>(ET_SET_LOAD_FILE, nullptr, game, fileName)},
                           {"Cancel", NewEvent(ET_CANCEL_LOAD, nullptr, game)});
}

void VeldanModule::SetLoadFromFileName(const char* fileName)
{
    if (fileName && *fileName)
        loadFileName = fileName;
    else if (lastGameFileName)
        loadFileName = lastGameFileName;
}

void VeldanModule::LoadGame()
{
    if (!loadFileName || saveFileName) // a save comes first, and may have to wait
        return;
    localMachine.SetLoading(true);
    GameLoader(*loadFileName).Run();
    localMachine.SetLoading(false);
}
