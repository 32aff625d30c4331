#pragma once

#include "engine/math/NiColor.h"

#include <epoxy/gl.h>
#include <memory>

// The texture maps of a shape, by texture unit. The gloss map has no texture coordinates of its own.
enum NiMap { BASE_MAP, DARK_MAP, GLOW_MAP, GLOW_ALPHA_MAP, MAPS, GLOSS_MAP = MAPS, TEXTURE_UNITS };

// A rectangle of a render target, in pixels from its top left corner.
struct NiPixelArea {
    int left = 0, top = 0, width = 0, height = 0;

    friend constexpr bool operator==(const NiPixelArea&, const NiPixelArea&) = default;
};

// A cache of the OpenGL state, private to the renderer. Setting what is set already costs one comparison, so callers
// set all they need at each draw. Nothing else may change this state, so all renderers share one instance.
class NiGLState {
public:
    static std::shared_ptr<NiGLState> Share();
    NiGLState();
    ~NiGLState();
    NiGLState(const NiGLState&) = delete;
    NiGLState& operator=(const NiGLState&) = delete;

    void SetBlend(bool on, GLenum source, GLenum destination);
    void SetDepth(bool test, bool write);
    void SetCulling(bool on);
    void SetWireframe(bool on);
    void UseFrameBuffer(GLuint frameBuffer);
    void SetViewport(const NiPixelArea& area);
    void UseProgram(GLuint program);
    void UseVertexArray(GLuint vertexArray);
    // Clamp and filter as in NiTextureModeProperty.
    void UseMap(int map, GLuint texture, int clamp, int filter);
    // Binds a texture for uploading without disturbing the maps.
    void UseTextureForUpload(GLuint texture);

    void Clear(const NiPixelArea& area, const NiColor* color, bool depth); // a null colour stays
    // Clears the whole frame buffer to black, and its alpha to 1. Nothing else writes alpha.
    void ClearWithAlpha();

    // OpenGL may reuse the name of a deleted object.
    void ForgetProgram(GLuint program);
    void ForgetTexture(GLuint texture);
    void ForgetVertexArray(GLuint vertexArray);
    void ForgetFrameBuffer(GLuint frameBuffer);

private:
    static constexpr int UPLOAD_UNIT = TEXTURE_UNITS, UNITS = TEXTURE_UNITS + 1;
    static constexpr int CLAMPS = 4, FILTERS = 3;

    void Switch(GLenum what, bool& current, bool on);
    void UseTexture(int unit, GLuint texture);

    bool blend = false, depth = false, depthWrite = true, culling = false, wireframe = false;
    GLenum blendSource = GL_ONE, blendDestination = GL_ZERO, depthFunction = GL_LESS;
    NiPixelArea viewport;
    GLuint frameBuffer = 0, program = 0, vertexArray = 0;
    int activeUnit = 0;
    GLuint textures[UNITS] = {}, boundSamplers[UNITS] = {};
    GLuint samplers[CLAMPS][FILTERS] = {};
};
