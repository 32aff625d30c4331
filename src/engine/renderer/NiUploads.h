#pragma once

#include "engine/meshes/NiGeometryData.h"
#include "engine/renderer/NiGLState.h"
#include "engine/renderer/NiRendererData.h"

class NiImage;
class NiRenderTarget;
class NiUploads;

// What a renderer made of an image, a target or geometry data, and which hangs there. When the renderer goes, the
// OpenGL names go too and this stays behind empty; the next renderer that meets it puts its own in its place.
class NiUploaded : public NiRendererData {
public:
    explicit NiUploaded(NiUploads& uploads);
    NiUploaded(const NiUploaded&) = delete;
    NiUploaded& operator=(const NiUploaded&) = delete;

protected:
    void Leave(); // every destructor's first line
    virtual void Delete(NiGLState& state) = 0;

private:
    friend class NiUploads;
    NiUploads* owner; // null when it is gone
    NiUploaded *previous = nullptr, *next = nullptr;
};

struct NiUploadedImage final : NiUploaded {
    using NiUploaded::NiUploaded;
    ~NiUploadedImage() override { Leave(); }
    void Delete(NiGLState& state) override;

    GLuint texture = 0;
    int width = 0, height = 0; // on the card
    int revision = -1;         // of the image; -1 = nothing there yet
    int sizeCap = 0;           // in force at the time
};

struct NiUploadedTarget final : NiUploaded {
    using NiUploaded::NiUploaded;
    ~NiUploadedTarget() override { Leave(); }
    void Delete(NiGLState& state) override;

    GLuint frameBuffer = 0, depth = 0;
};

struct NiUploadedGeometry final : NiUploaded {
    using NiUploaded::NiUploaded;
    ~NiUploadedGeometry() override { Leave(); }
    void Delete(NiGLState& state) override;

    GLuint vertexArray = 0, vertexBuffer = 0, indexBuffer = 0;
    int revision = -1;
    std::size_t firstTextureSet = 0; // where it starts in the vertex buffer, in bytes
    NiGeometryData::Drawing drawing{};
    int textureSets[MAPS] = {-1, -1, -1, -1}; // the texture coordinates that each map reads; -1 = none
};

// Brings images, targets and geometry to the card when they are used, and again only when their revision has changed.
class NiUploads {
public:
    NiUploads(NiGLState& state, int& count); // counts what is uploaded
    ~NiUploads();
    NiUploads(const NiUploads&) = delete;
    NiUploads& operator=(const NiUploads&) = delete;

    // The texture: black for a target that nothing was drawn into, `missing` for an image whose file was not found.
    GLuint Use(NiImage& image, GLuint missing);
    NiUploadedGeometry& Use(const NiGeometryData& data);
    // Has what follows drawn into the target. False when the card has no room for it.
    bool Use(NiRenderTarget& target);
    // Has a map read one of the sets of texture coordinates; one that the data lacks counts as the first. The data is
    // in use.
    void SelectTextureSet(NiUploadedGeometry& uploaded, const NiGeometryData& data, int map, int set);

    int sizeCap = 0; // larger images are halved until they fit; 0 = the card's own limit
    int largestTexture = 0;
    GLuint white = 0, black = 0; // textures of one pixel; black is transparent

private:
    friend class NiUploaded;
    template <class T, class Owner> T& Find(Owner& owner);
    GLuint MakePixel(std::uint8_t value);
    void Upload(NiUploadedGeometry& uploaded, const NiGeometryData& data);

    NiGLState& state;
    int& count;
    NiUploaded* first = nullptr;
};
