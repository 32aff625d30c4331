#pragma once

#include "engine/math/NiPoint3.h"
#include "engine/renderer/NiGLState.h"

#include <span>
#include <string>

// A vec4 uniform.
struct NiVector4 {
    float x = 0, y = 0, z = 0, w = 0;

    constexpr NiVector4() = default;
    constexpr NiVector4(float x_, float y_, float z_, float w_) : x(x_), y(y_), z(z_), w(w_) {}
    constexpr NiVector4(const NiPoint3& p, float w_) : x(p.x), y(p.y), z(p.z), w(w_) {}
    constexpr NiVector4(const NiColor& c, float w_) : x(c.r), y(c.g), z(c.b), w(w_) {}
};

// The per-shape shader uniforms.
struct NiShapeValues {
    NiVector4 clip[4];      // rows: from the shape's space to the target
    NiVector4 place[3];     // rows: from the shape's space to camera-relative world space
    NiVector4 emissive;     // w: alpha
    NiVector4 ambient;      // w: how many lights there are
    NiVector4 diffuse;      // w: how many of them make highlights
    NiVector4 vertexColor;  // 1 where it is used: x emissive, y ambient and diffuse, z alpha; w: the base map's alpha
    NiVector4 ambientLight; // of all ambient lights together
    NiVector4 fogColor;
    NiVector4 fog;    // x: depth where it begins, y: 1 / depth from there to where it is full, 0 = none
    NiVector4 square; // x, y: half the size of a particle's square at depth 1; z: 1 for particles
    NiVector4 arrays; // 1 for what the shape has of: x colours, y normals, z texture coordinates
};

struct NiLightValues {
    NiVector4 place;   // w = 1: position; w = 0: unit direction toward the light
    NiVector4 ambient; // w: constant attenuation
    NiVector4 diffuse; // w: linear attenuation
    NiVector4 axis;    // of the cone; w: cosine of its half angle, below -1 when there is no cone
    NiVector4 more;    // x: quadratic attenuation, y: exponent of the cone
};

struct NiHighlightValues {
    NiVector4 halfway; // in the shape's space, the unit direction between those to the light and to the viewer; w: gain
    NiVector4 color;
};

// The GLSL shader program that transforms, lights, textures and fogs shapes.
class NiShapeShader {
public:
    static constexpr int MOST_LIGHTS = 16;
    enum Attribute : GLuint { POSITION, NORMAL, COLOR, FIRST_MAP, ATTRIBUTES = FIRST_MAP + MAPS };

    // The maps that a shape has beside the base map.
    enum ExtraMaps { NO_EXTRA_MAPS, DARK_ONLY, GLOW_ALPHA_ONLY, ALL_EXTRA_MAPS, EXTRA_MAP_KINDS };

    // A variant is compiled for each kind of shape, so that none pays for lights and maps that it does not have: in
    // software, reading a black texture costs as much as any other.
    struct Variant {
        bool isLit = false, hasHighlights = false;
        ExtraMaps extraMaps = NO_EXTRA_MAPS;
    };

    // On failure `error` says why.
    NiShapeShader(NiGLState& state, const Variant& variant, std::string& error);
    ~NiShapeShader();
    NiShapeShader(const NiShapeShader&) = delete;
    NiShapeShader& operator=(const NiShapeShader&) = delete;

    // Binds this shader and sets its uniforms.
    void Use(const NiShapeValues& shape, std::span<const NiLightValues> lights,
             std::span<const NiHighlightValues> highlights);

private:
    template <class T> static void Upload(GLint location, std::span<const T> values, T* uploaded);

    NiGLState& state;
    GLuint program = 0;
    GLint shapeLocation = -1, lightsLocation = -1, highlightsLocation = -1;
    NiShapeValues shape; // the uniforms as last uploaded
    NiLightValues lights[MOST_LIGHTS];
    NiHighlightValues highlights[MOST_LIGHTS];
};
