#pragma once

#include "engine/images/NiImage.h"
#include "platform/video/Movie.h"

class NiRenderer;

// A film with the picture that shows its last frame.
class Film {
public:
    // Null when it cannot be played, after one line on stderr.
    static std::unique_ptr<Film> Open(const char* fileName);

    Movie& GetMovie() { return *movie; }
    void TakeFrame(); // the current one
    // Where its upper left corner comes, in parts of the picture; below 0: in the middle.
    void Draw(NiRenderer& renderer, float x = -1, float y = -1);

private:
    std::unique_ptr<Movie> movie;
    NiPointer<NiImage> image;
};
