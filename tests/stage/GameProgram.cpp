/*
 * Starts the game inside a part's process, with the options from the working folder's
 * `Options.cfg`.
 */
#include "tests/stage/GameProgram.h"

#include "tests/stage/StageBindings.h"

#include "framework/texts/RKConfigMapping.h"

#include <stdexcept>

static StartOptions ReadStartOptions(bool hasWindow)
{
    g_kConfigMapping.LoadConfigFile("Options.cfg");
    StartOptions options = StartOptions::Read(g_kConfigMapping, StartOptions::FindWords(0, nullptr));
    // The stage can take the window away, but cannot force one on options that have none.
    options.hasWindow = options.hasWindow && hasWindow;
    return options;
}

GameProgram::GameProgram(const Stage& stage) : app(ReadStartOptions(stage.HasWindow()))
{
    AddStageBindings();
    if (!app.Initialize())
        throw std::runtime_error("the program does not start");
}
