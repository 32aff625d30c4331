#pragma once

#include "framework/objects/ClassTable.h"

// Plays films. There are none yet: nothing is shown, and nobody waits.
class RKMovieManager {
public:
    static constexpr ClassRecord ms_RTTI{{"RKMovieManager", nullptr}};

    // One film that its caller drives picture by picture, while a game or mission loads.
    bool LoadForcedMovie(const char* /*fileName*/) { return false; }
    void PlayForcedMovie() {}
    void CloseForcedMovie() {}

    bool IsMovieMode() const { return false; }
};

inline RKMovieManager g_kMovieManager;
