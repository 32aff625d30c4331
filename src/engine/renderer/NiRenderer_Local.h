#pragma once

#include "engine/renderer/NiRenderTarget.h"
#include "engine/renderer/NiRenderer.h"
#include "engine/renderer/NiShapeShader.h"
#include "engine/renderer/NiUploads.h"
#include "engine/scene/NiCamera.h"

class Window;

// What the renderer's own files share: all that touches OpenGL.
struct NiRenderer::Local {
    Local(Window& window, int& uploadCount);
    ~Local();

    bool MakePrograms(std::string& error); // those for shapes without extra maps; the others when they are first used
    std::unique_ptr<NiShapeShader>& GetProgram(const NiShapeShader::Variant& v) // null before `MakeProgram`
    {
        return programs[v.isLit][v.hasHighlights][v.extraMaps];
    }
    NiShapeShader& MakeProgram(const NiShapeShader::Variant& ofVariant, std::string& error);

    NiPixelArea GetArea(const NiViewport& viewport) const; // of the current target

    // -- NiRenderer_Shading.cpp: from a shape and its properties to shader uniforms -----------------------------------

    void SetView(const NiCamera& camera);
    void SetScreenSpace(const NiViewport& viewport);
    void SetPlace(const NiTransform& world);
    void SetMaterial(const NiPropertyState& properties);
    void SetFog(const NiPropertyState& properties);
    void SetLights(const NiPropertyState& properties, const NiEffectState* effects);
    void SetHighlights(const NiPropertyState& properties, const NiEffectState* effects, const NiMatrix3& rotation);
    void SetState(const NiPropertyState& properties);
    void SetMaps(const NiPropertyState& properties, const NiGeometryData& data, NiUploadedGeometry& uploaded);
    void UseProgram();
    // Draws an image over part of the viewport, in normalized device coordinates. A negative half size flips it.
    void DrawQuad(NiImage& image, const NiPoint2& center, const NiPoint2& halfSize,
                  NiTextureModeProperty::Filter filter);

    // The property in force, or the default.
    template <class T> const T& Get(const NiPropertyState& properties) const
    {
        const T* property = properties.Get<T>();
        return property ? *property : *defaults.Get<T>();
    }

    NiPropertyState defaults; // one of each type

    Window& window;
    std::shared_ptr<NiGLState> state;
    NiUploads uploads;
    std::unique_ptr<NiShapeShader> programs[2][2][NiShapeShader::EXTRA_MAP_KINDS];
    GLuint noVertices = 0; // a vertex array without any
    GLsync presented = nullptr;

    NiPointer<NiRenderTarget> frame;  // what `Present` shows
    NiPointer<NiRenderTarget> target; // the current target; whatever starts to draw binds it
    NiViewport viewport;              // of the camera that the frame was begun for
    bool screenSpace = false;

    // The view-projection transform, y downward like the target's rows. Positions are camera-relative: far from the
    // world's origin the difference of two positions is exact, while their transformed values are not.
    struct View {
        NiPoint3 location, direction;
        NiPoint3 x, y, z, depth;                 // the rows of the transform
        float nearest = 0;                       // z at the camera's position
        float squareWidth = 0, squareHeight = 0; // half the side of a particle of radius 1 at depth 1
        float fogEnd = 1;
    } view;

    // Of the shape that is being drawn.
    NiShapeValues shape;
    NiLightValues lights[NiShapeShader::MOST_LIGHTS];
    NiHighlightValues highlights[NiShapeShader::MOST_LIGHTS];
    int lightCount = 0, highlightCount = 0;
    NiShapeShader::Variant variant;
};
