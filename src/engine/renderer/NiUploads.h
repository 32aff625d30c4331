#pragma once

#include "engine/meshes/NiGeometryData.h"
#include "engine/renderer/NiGLState.h"
#include "engine/renderer/NiRendererData.h"

class NiImage;
class NiRenderTarget;
class NiUploads;

// The GPU resource of an image, a render target or geometry data. When the renderer is destroyed, the OpenGL objects go
// too and this stays behind empty; the next renderer replaces it.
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
    int width = 0, height = 0; // as uploaded
    int revision = -1;         // of the image; -1 = nothing there yet
    int sizeCap = 0;           // in force at the time
    int rows = 0;              // that are there, from the top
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

// Uploads textures, render targets and vertex buffers to the GPU on first use, and again only when their revision has
// changed.
class NiUploads {
public:
    NiUploads(NiGLState& state, int& count); // counts what is uploaded
    ~NiUploads();
    NiUploads(const NiUploads&) = delete;
    NiUploads& operator=(const NiUploads&) = delete;

    // The texture: black for a target that nothing was drawn into, `missing` for an image whose file was not found.
    GLuint Use(NiImage& image, GLuint missing);
    // Uploads ahead of the first use, at most about so many pixels. Returns how many there were.
    int UploadPart(NiImage& image, int mostPixels);
    NiUploadedGeometry& Use(const NiGeometryData& data);
    // Binds the target for drawing. False when the GPU is out of memory.
    bool Use(NiRenderTarget& target);
    // Selects the UV set that a map reads; a set that the data lacks counts as the first. The data must be bound.
    void SelectTextureSet(NiUploadedGeometry& uploaded, const NiGeometryData& data, int map, int set);

    int sizeCap = 0; // larger images are halved until they fit; 0 = the GPU's own limit
    int largestTexture = 0;
    GLuint white = 0, black = 0; // textures of one pixel; black is transparent

private:
    friend class NiUploaded;
    template <class T, class Owner> T& Find(Owner& owner);
    GLuint MakePixel(std::uint8_t value);
    int Upload(NiUploadedImage& uploaded, const NiImage& image, int mostPixels);
    void Upload(NiUploadedGeometry& uploaded, const NiGeometryData& data);

    NiGLState& state;
    int& count;
    NiUploaded* first = nullptr;
};
