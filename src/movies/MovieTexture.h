#pragma once

#include "engine/images/NiImage.h"
#include "platform/video/Movie.h"

class NiRenderer;

// A movie with the texture that holds its current frame.
class MovieTexture {
public:
    // Null when it cannot be played, after one line on stderr.
    static std::unique_ptr<MovieTexture> Open(const char* fileName);

    Movie& GetMovie() { return *movie; }
    void TakeFrame(); // the current one
    // x and y place its upper left corner, in fractions of the screen; below 0 it is centred.
    void Draw(NiRenderer& renderer, float x = -1, float y = -1);

private:
    std::unique_ptr<Movie> movie;
    NiPointer<NiImage> image;
};
