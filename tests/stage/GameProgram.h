#pragma once

#include "tests/stage/Stage.h"

#include "app/VeldanApp.h"

// The game, running underneath a part from the part's beginning to its end. Stories have it by themselves; a part in
// C++ that wants it begins with one.
class GameProgram {
public:
    explicit GameProgram(const Stage& stage); // throws when it does not start
    ~GameProgram() { app.Terminate(); }
    GameProgram(const GameProgram&) = delete;

private:
    VeldanApp app;
};
