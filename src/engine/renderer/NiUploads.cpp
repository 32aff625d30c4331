/*
 * Gives images, render targets and geometry their OpenGL objects, kept in each one's rendererData
 * and made or refreshed when Use is called. Every such record is also in a linked list that starts
 * at NiUploads::first, so either side may be destroyed first: a dying owner takes its record out,
 * and a dying NiUploads empties the records that remain. Revision numbers decide whether data is
 * sent again. Images can go up in strips of rows over several calls, while geometry goes up whole.
 */
#include "engine/renderer/NiUploads.h"

#include "engine/images/NiImage.h"
#include "engine/renderer/NiRenderTarget.h"
#include "engine/renderer/NiShapeShader.h"

#include <algorithm>
#include <limits>

// -- Ownership --------------------------------------------------------------------------------------------------------

NiUploaded::NiUploaded(NiUploads& uploads) : owner(&uploads), next(uploads.first)
{
    // New records go to the front, and the links in both directions let any of them leave without
    // a search.
    if (next)
        next->previous = this;
    uploads.first = this;
}

// Deletes the OpenGL objects and unlinks the record. The destructors of the final classes call it
// because Delete is virtual: by the time the base destructor ran, the derived part would be gone.
void NiUploaded::Leave()
{
    if (!owner)
        return;
    Delete(owner->state);
    (previous ? previous->next : owner->first) = next;
    if (next)
        next->previous = previous;
    // Makes a second call, from the destructor, do nothing, and tells Find that the record is
    // spent.
    owner = nullptr;
}

void NiUploadedImage::Delete(NiGLState& state)
{
    // The state forgets the name before it is freed, because OpenGL may hand it out again. A
    // record that was never filled has the name 0, which glDeleteTextures ignores.
    state.ForgetTexture(texture);
    glDeleteTextures(1, &texture);
}

void NiUploadedTarget::Delete(NiGLState& state)
{
    state.ForgetFrameBuffer(frameBuffer);
    glDeleteFramebuffers(1, &frameBuffer);
    glDeleteRenderbuffers(1, &depth);
}

void NiUploadedGeometry::Delete(NiGLState& state)
{
    state.ForgetVertexArray(vertexArray);
    glDeleteVertexArrays(1, &vertexArray);
    glDeleteBuffers(1, &vertexBuffer);
    glDeleteBuffers(1, &indexBuffer);
}

NiUploads::NiUploads(NiGLState& state_, int& count_) : state(state_), count(count_)
{
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &largestTexture);
    white = MakePixel(255);
    black = MakePixel(0);
}

NiUploads::~NiUploads()
{
    // Leave moves `first` on to the next record, which ends the loop. The records themselves stay
    // with their owners.
    while (first)
        first->Leave();
    for (GLuint texture : {white, black}) {
        state.ForgetTexture(texture);
        glDeleteTextures(1, &texture);
    }
}

// The cast relies on each kind of owner holding only one kind of record. A record that has lost
// its NiUploads, or belongs to another one, is replaced by an empty one.
template <class T, class Owner> T& NiUploads::Find(Owner& owner)
{
    auto* uploaded = static_cast<T*>(owner.rendererData.get());
    if (uploaded && uploaded->owner == this)
        return *uploaded;
    owner.rendererData = std::make_unique<T>(*this);
    return static_cast<T&>(*owner.rendererData);
}

// -- Images and targets -----------------------------------------------------------------------------------------------

static GLuint MakeTexture(NiGLState& state)
{
    GLuint texture;
    glGenTextures(1, &texture);
    state.UseTextureForUpload(texture);
    // The default minifying filter wants mipmaps; without this limit a texture with a single level
    // would be incomplete and could not be sampled.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, 0);
    return texture;
}

// For the texture that is selected for uploads. The driver reserves memory for as many levels as it expects by then.
static void SetSize(NiUploadedImage& uploaded, int width, int height, bool mipMaps)
{
    constexpr int MOST_LEVELS = 1000;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, mipMaps ? MOST_LEVELS : 0);
    // Storage of the right size is kept and overwritten row by row.
    if (uploaded.width != width || uploaded.height != height)
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    uploaded.width = width, uploaded.height = height;
}

GLuint NiUploads::MakePixel(std::uint8_t value)
{
    const std::uint8_t pixel[4] = {value, value, value, value};
    const GLuint texture = MakeTexture(state);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixel);
    return texture;
}

GLuint NiUploads::Use(NiImage& image, GLuint missing)
{
    auto& uploaded = Find<NiUploadedImage>(image);
    // Without pixels, a texture that is already there wins, such as the one that a render target
    // has given to its image.
    if (image.GetPixels().empty())
        return uploaded.texture ? uploaded.texture : image.GetFileName().empty() ? black : missing;
    // No limit on pixels means that whatever rows UploadPart has left are sent now.
    if (Upload(uploaded, image, std::numeric_limits<int>::max()))
        ++count;
    return uploaded.texture;
}

int NiUploads::UploadPart(NiImage& image, int mostPixels)
{
    return image.GetPixels().empty() ? 0 : Upload(Find<NiUploadedImage>(image), image, mostPixels);
}

int NiUploads::Upload(NiUploadedImage& uploaded, const NiImage& image, int mostPixels)
{
    // An image that ignores the size cap is still held to what the GPU can take.
    const int cap = sizeCap && !image.IgnoresSizeCap() ? std::min(sizeCap, largestTexture) : largestTexture;
    // A new cap counts as a change even for an image that fits under both, which is then sent
    // again.
    const bool hasChanged = uploaded.revision != image.GetRevision() || uploaded.sizeCap != cap;
    if (!hasChanged && uploaded.rows == uploaded.height)
        return 0;

    int width = image.GetWidth(), height = image.GetHeight();
    const std::uint8_t* pixels = image.GetPixels().data();
    std::unique_ptr<std::uint8_t[]> smaller;
    // Each round reads the previous smaller copy, which is freed only once the new one has been
    // assigned. Under a cap of 1024, 4096 by 1024 takes two rounds and ends as 1024 by 256.
    while (std::max(width, height) > cap) {
        smaller = NiImage::Halve(pixels, width, height);
        pixels = smaller.get();
    }
    if (!uploaded.texture)
        uploaded.texture = MakeTexture(state);
    state.UseTextureForUpload(uploaded.texture);
    // A change in the middle of a partial upload starts again from the top row.
    if (hasChanged) {
        SetSize(uploaded, width, height, image.HasMipMaps());
        uploaded.revision = image.GetRevision();
        uploaded.sizeCap = cap;
        uploaded.rows = 0;
    }
    // A halved image goes up whole, since its copy is lost on return and each strip would have to
    // compute it anew. Otherwise a limit of 10000 pixels at width 256 gives 39 rows. At least one
    // row is sent, so that each call makes progress, even if that exceeds the limit. The upper
    // bound is at least 1 because finished images have returned above.
    const int rows = smaller ? height : std::clamp(mostPixels / width, 1, height - uploaded.rows);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, uploaded.rows, width, rows, GL_RGBA, GL_UNSIGNED_BYTE,
                    pixels + static_cast<std::ptrdiff_t>(uploaded.rows) * width * 4);
    uploaded.rows += rows;
    // Mipmaps are derived from the full-size level, so they wait for its last row.
    if (uploaded.rows == height && image.HasMipMaps())
        glGenerateMipmap(GL_TEXTURE_2D);
    return width * rows;
}

// Makes the frame buffer on first use and only binds it afterwards; the target's size and depth of
// colour are read just that once.
bool NiUploads::Use(NiRenderTarget& target)
{
    auto& uploaded = Find<NiUploadedTarget>(target);
    if (uploaded.frameBuffer) {
        state.UseFrameBuffer(uploaded.frameBuffer);
        return true;
    }
    const int width = target.GetWidth(), height = target.GetHeight();
    if (width < 1 || height < 1 || std::max(width, height) > largestTexture)
        return false;

    // The colour texture is stored as the record of the target's image, which is how Use for that
    // image finds it when a shape is drawn with it.
    auto& image = Find<NiUploadedImage>(*target.GetTexture());
    if (!image.texture)
        image.texture = MakeTexture(state);
    const GLint format = target.GetBitsAChannel() > 8 ? GL_RGBA16 : GL_RGBA8;
    state.UseTextureForUpload(image.texture);
    glTexImage2D(GL_TEXTURE_2D, 0, format, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    glGenRenderbuffers(1, &uploaded.depth);
    glBindRenderbuffer(GL_RENDERBUFFER, uploaded.depth);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT24, width, height);
    glGenFramebuffers(1, &uploaded.frameBuffer);
    state.UseFrameBuffer(uploaded.frameBuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, image.texture, 0);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, uploaded.depth);
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE) {
        // Dropping both records deletes the OpenGL objects, and the next call tries again from
        // nothing. The references `uploaded` and `image` are dead from here on.
        target.rendererData.reset();
        target.GetTexture()->rendererData.reset();
        return false;
    }
    // The new storage has undefined contents until it is cleared.
    state.ClearWithAlpha();
    return true;
}

// -- Geometry ---------------------------------------------------------------------------------------------------------

// Points a vertex attribute at the array that begins at this byte of the vertex buffer; size 0 disables it.
static void ReadArray(int attribute, std::size_t start, std::size_t size, int floats)
{
    const auto location = static_cast<GLuint>(attribute);
    if (!size) {
        glDisableVertexAttribArray(location);
        return;
    }
    glEnableVertexAttribArray(location);
    // The last argument is an offset into the buffer bound to GL_ARRAY_BUFFER, and the setting is
    // stored in the bound vertex array, so both must be bound already. Stride 0 means tightly
    // packed.
    glVertexAttribPointer(location, floats, GL_FLOAT, GL_FALSE, 0, reinterpret_cast<const void*>(start));
}

NiUploadedGeometry& NiUploads::Use(const NiGeometryData& data)
{
    auto& uploaded = Find<NiUploadedGeometry>(data);
    // Either way the vertex array is bound on return, as SelectTextureSet requires.
    if (uploaded.revision != data.GetRevision())
        Upload(uploaded, data);
    else
        state.UseVertexArray(uploaded.vertexArray);
    return uploaded;
}

void NiUploads::Upload(NiUploadedGeometry& uploaded, const NiGeometryData& data)
{
    if (!uploaded.vertexArray) {
        glGenVertexArrays(1, &uploaded.vertexArray);
        glGenBuffers(1, &uploaded.vertexBuffer);
        glGenBuffers(1, &uploaded.indexBuffer);
    }
    // Must be read before the revision is overwritten below; it is negative only for the first
    // upload.
    const GLenum usage = uploaded.revision < 0 ? GL_STATIC_DRAW : GL_STREAM_DRAW; // what changed once will change again
    uploaded.drawing = data.GetDrawing();
    uploaded.revision = data.GetRevision();
    // The texture sets may start elsewhere in the new buffer, so every map has to be pointed at
    // its set again.
    std::fill(std::begin(uploaded.textureSets), std::end(uploaded.textureSets), -1);
    ++count;
    state.UseVertexArray(uploaded.vertexArray);

    // The arrays are not interleaved; each has space for all its vertices, but only the active ones are copied. The
    // buffer is orphaned each time, so that nothing stalls on draws that still read the old one.
    const NiVertexArrays& arrays = data.GetArrays();
    const auto vertices = arrays.vertices.size(), active = static_cast<std::size_t>(data.GetActiveVertexCount());
    const auto size = [](const auto& list) { return list.size() * sizeof list[0]; };
    // Byte offsets, each array starting where the one before ends. With 100 vertices, normals and
    // colours, they are 1200 and 2400, and the texture sets start at 4000. A missing array has
    // size 0 and shifts nothing.
    const std::size_t normals = size(arrays.vertices), colors = normals + size(arrays.normals);
    uploaded.firstTextureSet = colors + size(arrays.colors);
    glBindBuffer(GL_ARRAY_BUFFER, uploaded.vertexBuffer);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(uploaded.firstTextureSet + size(arrays.textures)), nullptr,
                 usage);
    const auto copy = [active](const auto& list, std::size_t start, std::size_t from = 0) {
        if (!list.empty())
            glBufferSubData(GL_ARRAY_BUFFER, static_cast<GLintptr>(start + from * sizeof list[0]),
                            static_cast<GLsizeiptr>(active * sizeof list[0]), &list[from]);
    };
    copy(arrays.vertices, 0), copy(arrays.normals, normals), copy(arrays.colors, colors);
    // The texture sets lie one after another, each as long as the full vertex count, and the
    // active part of each is copied to its own place.
    for (std::size_t from = 0; from < arrays.textures.size(); from += vertices)
        copy(arrays.textures, uploaded.firstTextureSet, from);

    ReadArray(NiShapeShader::POSITION, 0, size(arrays.vertices), 3);
    ReadArray(NiShapeShader::NORMAL, normals, size(arrays.normals), 3);
    ReadArray(NiShapeShader::COLOR, colors, size(arrays.colors), 4);
    // A square has one position and colour for its four corners.
    const bool squares = uploaded.drawing.primitive == NiGeometryData::Primitive::SQUARES;
    // A divisor of 1 advances the attribute once per instance instead of once per vertex. The
    // vertex array remembers it, so it is set back to 0 for other primitives too.
    for (const GLuint attribute : {NiShapeShader::POSITION, NiShapeShader::NORMAL, NiShapeShader::COLOR})
        glVertexAttribDivisor(attribute, squares ? 1 : 0);

    if (!uploaded.drawing.indices)
        return;
    // This binding belongs to the vertex array, which therefore has to be bound first. Indices are
    // two bytes each.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, uploaded.indexBuffer);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(uploaded.drawing.count) * 2, uploaded.drawing.indices,
                 usage);
}

void NiUploads::SelectTextureSet(NiUploadedGeometry& uploaded, const NiGeometryData& data, int map, int set)
{
    const int sets = data.GetTextureSetCount();
    if (set >= sets)
        set = 0;
    if (uploaded.textureSets[map] == set)
        return;
    uploaded.textureSets[map] = set;
    // Sets are spaced by the full vertex count, not the active one: with 100 vertices of 8 bytes,
    // set 2 starts 1600 bytes after the first. Data without sets passes size 0, which disables the
    // attribute.
    const std::size_t size = static_cast<std::size_t>(data.GetVertexCount()) * sizeof(NiPoint2);
    glBindBuffer(GL_ARRAY_BUFFER, uploaded.vertexBuffer);
    ReadArray(NiShapeShader::FIRST_MAP + map, uploaded.firstTextureSet + static_cast<std::size_t>(set) * size,
              sets ? size : 0, 2);
}
