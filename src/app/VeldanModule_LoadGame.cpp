#include "app/VeldanModule.h"
#include "app/campaign/Game.h"
#include "app/saves/GameLoader.h"
#include "framework/EventTypes.h"
#include "framework/LocalMachine.h"
#include "framework/events/TypedEvents.h"
#include "platform/files/Path.h"
#include "screens/OptionTexts.h"
#include "screens/dialogs/ModalDialogWindow.h"
#include "screens/dialogs/PlayerQuestion.h"

#include <algorithm>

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

// Every load passes here. A file that this copy of the game has not written is a stranger's program: nothing of it is
// used before the player has agreed, and then it is what was read before he was asked.
void VeldanModule::LoadGame()
{
    if (!loadFileName || saveFileName || PlayerQuestion::IsOpen()) // a save comes first, and may have to wait
        return;
    const auto loader = std::make_shared<GameLoader>(*loadFileName);
    if (!loader->Open())
        return loadFileName.reset();
    if (loader->IsOwnFile())
        return loader->Run();

    constexpr std::size_t longestName = 40; // or it could push the warning out of view
    std::string name(FileNameOf(*loadFileName).substr(0, longestName));
    std::ranges::replace_if(name, [](char c) { return c >= 0 && c < ' '; }, ' '); // or add lines of its own
    RKString question = GetOptionText("Foreign Save Warning");
    question.ReplacePlaceholder(name);
    PlayerQuestion::Ask(question, "Load Foreign Save", [this, loader](bool isTrusted) {
        if (isTrusted)
            loader->Run();
        loadFileName.reset();
    });
}
