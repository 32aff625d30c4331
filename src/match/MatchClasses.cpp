/*
 * Gives the class table a view of the records of the multiplayer classes; their array is static,
 * so the view outlives the call.
 */
#include "match/MatchClasses.h"

#include "match/MultiplayerGame.h"
#include "match/NetFile.h"
#include "match/lobby/GameSpy.h"
#include "match/lobby/MultiplayerWindow.h"

std::span<const ClassRecord* const> MatchClasses()
{
    // clang-format off
    static constexpr const ClassRecord* classes[] = {
        &MultiplayerGame::ms_RTTI,
        &NetFile::ms_RTTI,
        &GameSpy::ms_RTTI,
        &MultiplayerWindow::ms_RTTI,
    };
    // clang-format on
    return classes;
}
