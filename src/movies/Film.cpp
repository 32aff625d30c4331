/*
 * Copies frames of a movie into an image that the renderer can draw. Open sizes the image after
 * the movie and takes a first frame, so Draw has a picture at once; later frames show only after
 * another TakeFrame.
 */
#include "movies/Film.h"

#include "engine/images/NiRawImageData.h"
#include "engine/renderer/NiRenderer.h"

#include <algorithm>
#include <cstdio>

std::unique_ptr<Film> Film::Open(const char* fileName)
{
    auto film = std::make_unique<Film>();
    film->movie = Movie::Open(fileName);
    if (!film->movie) {
        std::fprintf(stderr, "The film %s cannot be played.\n", fileName);
        return nullptr;
    }
    film->image =
        NiImage::Create(NiRawImageData(NiRawImageData::FORMAT_RGB, film->movie->GetWidth(), film->movie->GetHeight()));
    film->TakeFrame();
    return film;
}

void Film::TakeFrame()
{
    const std::span<std::uint8_t> pixels = image->GetPixels();
    // The image sets the number of bytes, so the movie's frame must be RGB of the same size.
    std::copy_n(movie->GetPixels(), pixels.size(), pixels.begin());
    image->Changed();
}

void Film::Draw(NiRenderer& renderer, float x, float y)
{
    const auto place = [](float part, int whole, int own) {
        // On a screen 800 wide, 0.25 gives 200; a negative part with an image 320 wide gives (800
        // - 320) / 2 = 240.
        return part >= 0 ? static_cast<int>(part * static_cast<float>(whole)) : (whole - own) / 2;
    };
    renderer.DrawImage(*image, place(x, renderer.GetScreenWidth(), image->GetWidth()),
                       place(y, renderer.GetScreenHeight(), image->GetHeight()));
}
