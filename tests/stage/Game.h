#pragma once

#include "tests/stage/Stage.h"

#include "app/VeldanApp.h"

// The game, running underneath a part from the part's beginning to its end. Stories have it by themselves; a part in C++
// that wants it begins with one.
class Game {
public:
    explicit Game(const Stage& stage); // throws when it does not start
    ~Game() { app.Terminate(); }
    Game(const Game&) = delete;

private:
    VeldanApp app;
};
