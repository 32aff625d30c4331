/*
 * Pairs an open movie with an image of its size and draws that image on the screen. The image is a
 * copy: it changes when TakeFrame is called, not when the movie moves on by itself.
 */
#include "movies/MovieTexture.h"

#include "engine/images/NiRawImageData.h"
#include "engine/renderer/NiRenderer.h"

#include <algorithm>
#include <cstdio>

std::unique_ptr<MovieTexture> MovieTexture::Open(const char* fileName)
{
    auto texture = std::make_unique<MovieTexture>();
    texture->movie = Movie::Open(fileName);
    if (!texture->movie) {
        std::fprintf(stderr, "The movie %s cannot be played.\n", fileName);
        return nullptr;
    }
    texture->image = NiImage::Create(
        NiRawImageData(NiRawImageData::FORMAT_RGB, texture->movie->GetWidth(), texture->movie->GetHeight()));
    // Fills the image before anyone can draw it.
    texture->TakeFrame();
    return texture;
}

void MovieTexture::TakeFrame()
{
    const std::span<std::uint8_t> pixels = image->GetPixels();
    // Copies as many bytes as the image holds; the movie must supply at least that many.
    std::copy_n(movie->GetPixels(), pixels.size(), pixels.begin());
    image->Changed();
}

void MovieTexture::Draw(NiRenderer& renderer, float x, float y)
{
    const auto place = [](float part, int whole, int own) {
        // For a height of 600, 0.5 puts the upper edge at 300, while -1 centres an image 200 high
        // at (600 - 200) / 2 = 200.
        return part >= 0 ? static_cast<int>(part * static_cast<float>(whole)) : (whole - own) / 2;
    };
    renderer.DrawImage(*image, place(x, renderer.GetScreenWidth(), image->GetWidth()),
                       place(y, renderer.GetScreenHeight(), image->GetHeight()));
}
