/*
 * Builds one GLSL program per variant by putting generated #define and constant lines before two
 * fixed source texts, then feeds it blocks of vec4 uniforms. The C++ structs are the uniform
 * layout: member offsets become GLSL indexes, so the structs may hold nothing but NiVector4s, in
 * whole numbers. The constructor compiles, links and sets the sampler units once. Use binds the
 * program and sends only those blocks whose bytes differ from the copies kept here, so the
 * uniforms must not be set from elsewhere.
 */
#include "engine/renderer/NiShapeShader.h"

#include "platform/Format.h"

#include <cstddef>
#include <cstring>

constexpr char VERTEX_PROGRAM[] = R"(
in vec3 position;
in vec3 normal;
in vec4 color;
in vec2 maps[4];

out vec4 surface; // emissive colour and alpha
out vec2 at[MAPS];
#ifdef LIT
out vec3 pointPlace, pointNormal, pointColor;
#endif
#ifdef HIGHLIGHTS
uniform vec4 highlights[2 * MOST_LIGHTS];
out vec3 highlight;

vec3 GetHighlight(vec3 ownNormal)
{
    vec3 sum = vec3(0);
    int end = 2 * int(shape[diffuse].w);
    for (int i = 0; i < end; i += 2) {
        float facing = max(dot(highlights[i].xyz, ownNormal), 0.0);
        float square = facing * facing, fourth = square * square, eighth = fourth * fourth;
        sum += min(eighth * eighth * highlights[i].w, 1.0) * highlights[i + 1].rgb;
    }
    return min(sum, 1.0);
}
#endif
invariant gl_Position; // a second pass lies exactly on the first, whichever shader draws it

void main()
{
    vec4 p = vec4(position, 1);
    gl_Position = vec4(dot(shape[clip], p), dot(shape[clip + 1], p), dot(shape[clip + 2], p), dot(shape[clip + 3], p));
    vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1 & 1);
    gl_Position.xy += (corner * 2 - 1) * shape[square].xy;

    // Attributes that the shape lacks may hold anything.
    vec4 ownColor = shape[arrays].x > 0 ? color : vec4(1);
    vec3 ownNormal = shape[arrays].y > 0 ? normal : vec3(0);
    surface = vec4(shape[emissive].rgb + ownColor.rgb * shape[vertexColor].x, mix(shape[emissive].w, ownColor.a, shape[vertexColor].z));
    for (int i = 0; i < MAPS; ++i)
        at[i] = shape[square].z > 0 ? corner : shape[arrays].z > 0 ? maps[i] : vec2(0);
#ifdef LIT
    pointPlace = vec3(dot(shape[place], p), dot(shape[place + 1], p), dot(shape[place + 2], p));
    pointNormal = vec3(dot(shape[place].xyz, ownNormal), dot(shape[place + 1].xyz, ownNormal), dot(shape[place + 2].xyz, ownNormal));
    pointColor = ownColor.rgb;
#endif
#ifdef HIGHLIGHTS
    highlight = GetHighlight(ownNormal) * ownColor.rgb;
#endif
}
)";

// The step of 5 in Light is the number of vectors in NiLightValues. A directional light has w = 0,
// so the point's place drops out and the distance is 1. Light is clamped before it multiplies the
// base map; the dark map multiplies after that, the glow maps add, and highlights come after the
// fog, which therefore does not dim them. 1 / gl_FragCoord.w is the clip w, used as depth: with
// fog.x = 100 and fog.y = 0.01, depth 150 is half in fog.
constexpr char PIXEL_PROGRAM[] = R"(
in vec4 surface;
in vec2 at[MAPS];
#ifdef LIT
in vec3 pointPlace, pointNormal, pointColor;
uniform vec4 lights[5 * MOST_LIGHTS];
#endif
#ifdef HIGHLIGHTS
in vec3 highlight;
uniform sampler2D gloss;
#endif
uniform sampler2D images[MAPS];
out vec4 result;

#ifdef LIT
vec3 Light()
{
    vec3 ambientColor = mix(shape[ambient].rgb, pointColor, shape[vertexColor].y);
    vec3 diffuseColor = mix(shape[diffuse].rgb, pointColor, shape[vertexColor].y);
    vec3 facing = dot(pointNormal, pointNormal) > 0 ? normalize(pointNormal) : vec3(0);
    vec3 sum = ambientColor * shape[ambientLight].rgb;
    int end = 5 * int(shape[ambient].w);
    for (int i = 0; i < end; i += 5) {
        vec3 way = lights[i].xyz - pointPlace * lights[i].w;
        float far = max(length(way), 1e-6);
        way /= far;
        float strength = 1 / max(lights[i + 1].w + lights[i + 2].w * far + lights[i + 4].x * far * far, 1e-6);
        if (lights[i + 3].w >= -1) {
            float inCone = -dot(way, lights[i + 3].xyz);
            strength *= inCone >= lights[i + 3].w ? pow(max(inCone, 1e-6), lights[i + 4].y) : 0.0;
        }
        sum += strength * (ambientColor * lights[i + 1].rgb + diffuseColor * lights[i + 2].rgb * max(dot(facing, way), 0.0));
    }
    return sum;
}
#endif

void main()
{
    vec3 color = surface.rgb;
#ifdef LIT
    color += Light();
#endif
    vec4 image = texture(images[0], at[0]);
    color = clamp(color, 0.0, 1.0) * image.rgb;
#ifdef DARK_MAP
    color *= texture(images[1], at[1]).rgb;
#endif
#ifdef GLOW_MAP
    color += texture(images[2], at[2]).rgb;
#endif
#ifdef GLOW_ALPHA_MAP
    vec4 glowAlpha = texture(images[3], at[3]);
    color += glowAlpha.rgb * glowAlpha.a;
#endif
    float depth = 1 / gl_FragCoord.w;
    float inFog = clamp((depth - shape[fog].x) * shape[fog].y, 0.0, 1.0);
    result.rgb = mix(clamp(color, 0.0, 1.0), shape[fogColor].rgb, inFog);
#ifdef HIGHLIGHTS
    result.rgb += highlight * texture(gloss, at[0]).rgb;
#endif
    result.a = clamp(surface.a, 0.0, 1.0) * mix(1.0, image.a, shape[vertexColor].w);
}
)";

// Gives the uniforms the same names in GLSL as they have here.
static std::string Declarations(const NiShapeShader::Variant& variant)
{
    const NiShapeShader::ExtraMaps extraMaps = variant.extraMaps;
    // GLSL wants the version before anything but comments and white space, so this stays the first
    // piece of the text.
    std::string text = "#version 330 core\n";
    if (variant.isLit)
        text += "#define LIT\n";
    if (variant.hasHighlights)
        text += "#define HIGHLIGHTS\n";
    const bool all = extraMaps == NiShapeShader::ALL_EXTRA_MAPS;
    if (all || extraMaps == NiShapeShader::DARK_ONLY)
        text += "#define DARK_MAP\n";
    if (all)
        text += "#define GLOW_MAP\n";
    if (all || extraMaps == NiShapeShader::GLOW_ALPHA_ONLY)
        text += "#define GLOW_ALPHA_MAP\n";
    // One extra map is enough to declare all of them, because the pixel program reads each map at
    // a fixed index. With none, the arrays shrink to the base map alone.
    text += Format("#define MAPS %d\n#define MOST_LIGHTS %d\n", extraMaps ? static_cast<int>(MAPS) : 1,
                   NiShapeShader::MOST_LIGHTS);
    text += Format("uniform vec4 shape[%zu];\n", sizeof(NiShapeValues) / sizeof(NiVector4));
// Turns a byte offset into an index of shape[]: place follows the four rows of clip, so 64 / 16 =
// 4. A new member of NiShapeValues needs a line here before the GLSL can name it.
#define VALUE(name) text += Format("const int " #name " = %zu;\n", offsetof(NiShapeValues, name) / sizeof(NiVector4))
    VALUE(clip), VALUE(place), VALUE(emissive), VALUE(ambient), VALUE(diffuse), VALUE(vertexColor), VALUE(ambientLight);
    VALUE(fogColor), VALUE(fog), VALUE(square), VALUE(arrays);
#undef VALUE
    return text;
}

// The driver joins the declarations and the program text as if they were one source. False means
// that `error` has been filled with the driver's log, cut to the size of the buffer.
static bool Compile(GLuint program, GLenum stage, const std::string& declarations, const char* text, std::string& error)
{
    const GLuint shader = glCreateShader(stage);
    const char* texts[] = {declarations.c_str(), text};
    glShaderSource(shader, 2, texts, nullptr);
    glCompileShader(shader);
    GLint done = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &done);
    char log[1000] = "";
    if (!done) {
        glGetShaderInfoLog(shader, sizeof log, nullptr, log);
        error = Format("The display driver refuses a program: %s", log);
    }
    // This happens after a failure too, so the shader has no other owner to clean it up: it goes
    // when the program is deleted.
    glAttachShader(program, shader);
    glDeleteShader(shader); // lives on as part of the program
    return done;
}

// A failure returns early and leaves an object that can only be destroyed. The caller learns of it
// through `error` alone, which success does not touch.
NiShapeShader::NiShapeShader(NiGLState& state_, const Variant& variant, std::string& error)
    : state(state_), program(glCreateProgram())
{
    const std::string declarations = Declarations(variant);
    if (!Compile(program, GL_VERTEX_SHADER, declarations, VERTEX_PROGRAM, error) ||
        !Compile(program, GL_FRAGMENT_SHADER, declarations, PIXEL_PROGRAM, error))
        return;
    // Attribute locations take effect at the next link, so they must be bound before it. The array
    // `maps` takes consecutive locations from FIRST_MAP on.
    glBindAttribLocation(program, POSITION, "position");
    glBindAttribLocation(program, NORMAL, "normal");
    glBindAttribLocation(program, COLOR, "color");
    glBindAttribLocation(program, FIRST_MAP, "maps");
    glLinkProgram(program);
    GLint done = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &done);
    if (!done) {
        error = "The display driver cannot link a program.";
        return;
    }
    // A variant without lights or highlights gets -1 for their locations, which glUniform4fv
    // silently ignores.
    shapeLocation = glGetUniformLocation(program, "shape");
    lightsLocation = glGetUniformLocation(program, "lights");
    highlightsLocation = glGetUniformLocation(program, "highlights");
    // glUniform calls act on the current program. Sampler units are part of the program's own
    // state, so setting them once is enough.
    state.UseProgram(program);
    const GLint units[MAPS] = {BASE_MAP, DARK_MAP, GLOW_MAP, GLOW_ALPHA_MAP};
    glUniform1iv(glGetUniformLocation(program, "images"), variant.extraMaps ? MAPS : 1, units);
    glUniform1i(glGetUniformLocation(program, "gloss"), GLOSS_MAP);
}

NiShapeShader::~NiShapeShader()
{
    // OpenGL may give the same name to a later program, so the state has to drop it along with the
    // program.
    state.ForgetProgram(program);
    glDeleteProgram(program);
}

// `uploaded` mirrors what the program holds and must have room for all the values, at most
// MOST_LIGHTS for lights and highlights. Both the mirror and the uniforms of a newly linked
// program start as zeros, so the comparison is right from the first call.
template <class T> void NiShapeShader::Upload(GLint location, std::span<const T> values, T* uploaded)
{
    if (values.empty() || !std::memcmp(uploaded, values.data(), values.size_bytes()))
        return;
    // Entries past the end of a shorter list keep their old values, here and in the program. The
    // GLSL loops do not reach them, provided that the counts in ambient.w and diffuse.w agree with
    // the lists.
    std::memcpy(uploaded, values.data(), values.size_bytes());
    // The count is in vectors, not structs: three lights of five vectors each make 15.
    glUniform4fv(location, static_cast<GLsizei>(values.size_bytes() / sizeof(NiVector4)),
                 reinterpret_cast<const float*>(uploaded));
}

void NiShapeShader::Use(const NiShapeValues& shape_, std::span<const NiLightValues> lights_,
                        std::span<const NiHighlightValues> highlights_)
{
    // Must come first, since the uploads go to whichever program is current.
    state.UseProgram(program);
    Upload(shapeLocation, std::span(&shape_, 1), &shape);
    Upload(lightsLocation, lights_, lights);
    Upload(highlightsLocation, highlights_, highlights);
}
