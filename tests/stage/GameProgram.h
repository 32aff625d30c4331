#pragma once

#include "tests/stage/Stage.h"

#include "app/VeldanApp.h"

// Runs the game for as long as a Part runs. Python stories get it automatically; a C++ Part that needs the game creates
// one first.
class GameProgram {
public:
    explicit GameProgram(const Stage& stage); // throws when it does not start
    ~GameProgram() { app.Terminate(); }
    GameProgram(const GameProgram&) = delete;

private:
    VeldanApp app;
};
