/*
 * Passes a state change on to OpenGL only when it differs from what the members remember. The
 * constructor brings the context to known values; after that the setters compare, record and call,
 * so a member must change together with the context. When an object is deleted, the matching
 * Forget method removes its name from the members.
 */
#include "engine/renderer/NiGLState.h"

#include <algorithm>

std::shared_ptr<NiGLState> NiGLState::Share()
{
    // Weak, so the state is destroyed with its last user, and the next call builds a new one that
    // sets up the context again.
    static std::weak_ptr<NiGLState> shared;
    std::shared_ptr<NiGLState> state = shared.lock();
    if (!state)
        shared = state = std::make_shared<NiGLState>();
    return state;
}

// Needs a current OpenGL context, as does the destructor.
NiGLState::NiGLState()
{
    // An earlier renderer may have left the context in any state. These are the values that the members start with.
    for (const GLenum what : {GL_BLEND, GL_DEPTH_TEST, GL_CULL_FACE})
        glDisable(what);
    glBlendFunc(blendSource, blendDestination);
    glDepthMask(depthWrite);
    glPolygonMode(GL_FRONT_AND_BACK, GL_FILL);
    glActiveTexture(GL_TEXTURE0);

    glFrontFace(GL_CW); // the projection flips y, and the winding with it
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_FALSE);
    // Rows are packed without padding. At the default alignment of 4, an RGB row of 3 pixels would
    // be taken as 12 bytes instead of 9.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);

    static constexpr GLint reduced[FILTERS] = {GL_NEAREST_MIPMAP_NEAREST, GL_LINEAR_MIPMAP_NEAREST,
                                               GL_LINEAR_MIPMAP_LINEAR};
    // One sampler for each pair of clamp and filter. A bound sampler overrides the texture's own
    // parameters, so shapes can share a texture and still wrap or filter it differently.
    glGenSamplers(CLAMPS * FILTERS, &samplers[0][0]);
    for (int clamp = 0; clamp < CLAMPS; ++clamp)
        for (int filter = 0; filter < FILTERS; ++filter) {
            const GLuint sampler = samplers[clamp][filter];
            // Bit 2 repeats along S and bit 1 along T: clamp 2 repeats S and holds T at the edge,
            // 3 repeats both.
            glSamplerParameteri(sampler, GL_TEXTURE_WRAP_S, clamp & 2 ? GL_REPEAT : GL_CLAMP_TO_EDGE);
            glSamplerParameteri(sampler, GL_TEXTURE_WRAP_T, clamp & 1 ? GL_REPEAT : GL_CLAMP_TO_EDGE);
            glSamplerParameteri(sampler, GL_TEXTURE_MAG_FILTER, filter ? GL_LINEAR : GL_NEAREST);
            glSamplerParameteri(sampler, GL_TEXTURE_MIN_FILTER, reduced[filter]);
        }
}

NiGLState::~NiGLState() { glDeleteSamplers(CLAMPS * FILTERS, &samplers[0][0]); }

void NiGLState::Switch(GLenum what, bool& current, bool on)
{
    if (current == on)
        return;
    current = on;
    on ? glEnable(what) : glDisable(what);
}

void NiGLState::SetBlend(bool on, GLenum source, GLenum destination)
{
    Switch(GL_BLEND, blend, on);
    // While blending is off the factors have no effect. They are neither sent nor recorded, so the
    // members still match the context when it is switched on again.
    if (!on || (blendSource == source && blendDestination == destination))
        return;
    blendSource = source, blendDestination = destination;
    glBlendFunc(source, destination);
}

void NiGLState::SetDepth(bool test, bool write)
{
    // Writing without testing is a test that everything passes: OpenGL writes no depth while the test is off.
    Switch(GL_DEPTH_TEST, depth, test || write);
    if (depthWrite != write)
        glDepthMask(depthWrite = write);
    const GLenum function = test ? GL_LEQUAL : GL_ALWAYS;
    // Skipped while the test is off, when the function does not matter; the member keeps the last
    // one sent. For example, (false, true) enables the test with GL_ALWAYS, and (false, false)
    // then only disables it and closes the mask.
    if (depth && depthFunction != function)
        glDepthFunc(depthFunction = function);
}

void NiGLState::SetCulling(bool on) { Switch(GL_CULL_FACE, culling, on); }

void NiGLState::SetWireframe(bool on)
{
    if (wireframe == on)
        return;
    wireframe = on;
    glPolygonMode(GL_FRONT_AND_BACK, on ? GL_LINE : GL_FILL);
}

void NiGLState::UseFrameBuffer(GLuint frameBuffer_)
{
    if (frameBuffer != frameBuffer_)
        glBindFramebuffer(GL_FRAMEBUFFER, frameBuffer = frameBuffer_);
}

void NiGLState::SetViewport(const NiPixelArea& area)
{
    if (viewport == area)
        return;
    viewport = area;
    glViewport(area.left, area.top, area.width, area.height);
}

void NiGLState::Clear(const NiPixelArea& area, const NiColor* color, bool depthToo)
{
    if (color)
        glClearColor(color->r, color->g, color->b, 1);
    // glClear obeys the depth mask, so writing must be on. This goes through the cache, and the
    // next SetDepth starts from the right values.
    if (depthToo)
        SetDepth(false, true);
    // glClear ignores the viewport; only the scissor limits it to the area. The scissor test is
    // not cached, so it is switched off again here, or later draws would be cut to this area.
    glEnable(GL_SCISSOR_TEST);
    glScissor(area.left, area.top, area.width, area.height);
    glClear((color ? GL_COLOR_BUFFER_BIT : 0u) | (depthToo ? GL_DEPTH_BUFFER_BIT : 0u));
    glDisable(GL_SCISSOR_TEST);
}

void NiGLState::ClearWithAlpha()
{
    // The mask normally keeps alpha from being written. It is opened for this clear alone and must
    // be closed again afterwards.
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    glClearColor(0, 0, 0, 1);
    SetDepth(false, true);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_FALSE);
}

void NiGLState::UseProgram(GLuint program_)
{
    if (program != program_)
        glUseProgram(program = program_);
}

void NiGLState::UseVertexArray(GLuint vertexArray_)
{
    if (vertexArray != vertexArray_)
        glBindVertexArray(vertexArray = vertexArray_);
}

// The active unit changes only when a texture has to be bound. After an early return it may still
// be another unit, so callers cannot rely on it.
void NiGLState::UseTexture(int unit, GLuint texture)
{
    if (textures[unit] == texture)
        return;
    textures[unit] = texture;
    if (activeUnit != unit)
        glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(activeUnit = unit));
    glBindTexture(GL_TEXTURE_2D, texture);
}

void NiGLState::UseMap(int map, GLuint texture, int clamp, int filter)
{
    UseTexture(map, texture);
    // Keeps both indices inside the table: clamp 7 becomes 3, filter 5 becomes 2 and filter -1
    // becomes 0.
    const GLuint sampler = samplers[clamp & 3][std::clamp(filter, 0, FILTERS - 1)];
    // Takes the bare unit number, not GL_TEXTURE0 plus it, and does not depend on the active unit.
    if (boundSamplers[map] != sampler)
        glBindSampler(static_cast<GLuint>(map), boundSamplers[map] = sampler);
}

void NiGLState::UseTextureForUpload(GLuint texture)
{
    UseTexture(UPLOAD_UNIT, texture);
    // If the texture was already bound here, UseTexture returned without selecting the unit, and
    // the upload would go to the texture of whichever unit is active.
    if (activeUnit != UPLOAD_UNIT)
        glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(activeUnit = UPLOAD_UNIT));
}

// OpenGL itself unbinds a deleted texture, so 0 is then the true binding. With the old name left
// in, a new texture given that name would seem bound already and never be.
void NiGLState::ForgetTexture(GLuint texture) { std::replace(std::begin(textures), std::end(textures), texture, 0u); }

void NiGLState::ForgetProgram(GLuint program_)
{
    if (program == program_)
        UseProgram(0); // one in use would not be deleted
}

// Only the member changes, since deleting a bound vertex array returns the binding to 0; the same
// holds for frame buffers below.
void NiGLState::ForgetVertexArray(GLuint vertexArray_)
{
    if (vertexArray == vertexArray_)
        vertexArray = 0;
}

void NiGLState::ForgetFrameBuffer(GLuint frameBuffer_)
{
    if (frameBuffer == frameBuffer_)
        frameBuffer = 0;
}
