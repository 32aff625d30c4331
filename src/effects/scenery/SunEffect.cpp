/*
 * Builds the scene graph of a sun at unit size: a root scaled to the outer radius holds a turning
 * core node and two additive shells, and a flame emitter works on the core. Create assembles
 * everything in one go and leaves the motion to controllers, which derive each pose from the game
 * time. One noise source is handed from part to part, so the order of the calls decides which
 * rotation and axis each part gets.
 */
#include "effects/scenery/SunEffect.h"

#include "effects/EffectRandom.h"
#include "effects/Quads.h"
#include "effects/RenderState.h"
#include "effects/passes/GlowPass.h"
#include "effects/scenery/FlareController.h"
#include "framework/GameClock.h"
#include "models/ImageManagerClass.h"

namespace {

// Catches up with the game time before it is drawn, because a new set may be shown before its first update.
class SunNode : public NiNode {
public:
    bool PreDisplay(NiCamera&) override
    {
        Update(gameClock.gameTime);
        return true;
    }
};

// Turns its target slowly and evenly, from a random start.
class RandomSpinController : public NiTimeController {
public:
    static void Attach(NiAVObject& target, EffectNoise& noise)
    {
        auto* const controller = new RandomSpinController(noise);
        controller->SetTarget(&target);
        controller->Start();
    }

    void Update(float time) override
    {
        constexpr float speed = 0.015f; // radians a second
        // The angle comes from the absolute time instead of being added up, so a second update at
        // the same time changes nothing. A full turn takes 2 * pi / 0.015, about 419 seconds.
        if (IsRunning())
            GetTargetObject()->SetRotation(start * NiMatrix3::Rotation(time * speed, axis));
    }

private:
    // The members are initialised in the order of their declaration, so the noise yields the start
    // rotation first and the axis second.
    explicit RandomSpinController(EffectNoise& noise) : start(noise.NextRotation()), axis(noise.NextDirection()) {}

    const NiMatrix3 start;
    const NiPoint3 axis;
};

} // namespace

// A sphere that shines with its texture, which repeats eight times around it and four times from pole to pole.
static NiPointer<NiTriShape> CreateSunSphere(int detail, NiImage* texture, float radius)
{
    constexpr float pi = std::numbers::pi_v<float>;

    // Detail 4 gives 32 rows of 64 vertices, 2048 in all; detail 2 gives 16 rows of 32.
    const int rows = 8 * detail, columns = 16 * detail;
    NiVertexArrays arrays;
    std::vector<NiTriangle> triangles;
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column) {
            // Dividing by one less than the count puts the last column exactly on the first. The
            // seam needs both, because the texture coordinate is 0 on one side and 8 on the other.
            const float u = static_cast<float>(column) / static_cast<float>(columns - 1);
            const float v = static_cast<float>(row) / static_cast<float>(rows - 1);
            // Row 0 collapses into the pole at +z and the last row into the one at -z. The azimuth
            // runs from -pi to pi.
            const float polar = v * pi, azimuth = (2 * u - 1) * pi;
            arrays.vertices.emplace_back(std::sin(azimuth) * std::sin(polar), std::cos(azimuth) * std::sin(polar),
                                         std::cos(polar));
            arrays.textures.push_back({8 * u, 4 * v});
            // A quad joins a vertex to its neighbours in the previous row and column, which the
            // first ones lack.
            if (row == 0 || column == 0)
                continue;
            const int here = row * columns + column, above = here - columns;
            triangles.push_back(Quads::Triangle(here, here - 1, above));
            triangles.push_back(Quads::Triangle(above, here - 1, above - 1));
        }
    const NiPointer<NiTriShape> sphere = new NiTriShape(std::move(arrays), std::move(triangles));
    sphere->SetScale(radius);
    RenderState::SetTexture(*sphere, texture, NiTextureModeProperty::WRAP_S_WRAP_T,
                            NiTextureModeProperty::FILTER_TRILERP);
    RenderState::SetFlatColor(*sphere, NiColor::WHITE, 1);
    return sphere;
}

static NiPointer<NiTriShape> CreateSunShell(NiImage* texture, float radius, EffectNoise& noise)
{
    const NiPointer<NiTriShape> shell = CreateSunSphere(2, texture, radius);
    RenderState::MakeLuminous(*shell, RenderState::Blend::ADDITIVE);
    GlowPass::Exclude(*shell);
    RandomSpinController::Attach(*shell, noise);
    return shell;
}

static void AttachSunFlames(NiNode& core, const char* animationName, float coreRadius)
{
    // The flames start a little below the surface of the core, at 95 percent of its radius, so
    // that the opaque sphere hides their roots.
    const NiPointer<FlareController> flames =
        new FlareController({.life = 4, .lifeVariance = 0.5f, .emitPeriod = 0.015f, .startRadius = 0.95f * coreRadius});
    // The first pair settles the element type, which the plain braces after it rely on.
    for (const auto& [time, size] : {std::pair{0.0f, 0.5f}, {0.3f, 1}, {0.8f, 1}, {1, 1.5f}})
        flames->AddSizeKey(time, size);
    // Alpha is 0 at both ends, so a flame neither pops into view nor vanishes at once.
    for (const auto& [time, alpha] : {std::pair{0.0f, 0.0f}, {0.1f, 1}, {0.4f, 1}, {1, 0}})
        flames->AddAlphaKey(time, alpha);
    flames->AddExtentKey(0, 0.02f, 0);
    flames->AddExtentKey(0.3f, 0.08f, 0.08f);
    flames->AddExtentKey(0.5f, 0.08f, 0.1f);
    flames->AddExtentKey(0.8f, 0.08f, 0.16f);
    flames->AddExtentKey(1, 0.1f, 0);
    flames->CreateTarget(animationName);
    flames->AttachEffect(&core);
    flames->Start();
}

// Below the root, lengths are fractions of the outer radius.
NiPointer<NiNode> SunEffect::Create(const char* baseTexture, const char* flareTexture, float outerRadius,
                                    float coreRadius)
{
    // An outer radius of 0 gives a fraction of 0 instead of a division by zero. A core of 100
    // within an outer radius of 150 gives 0.667.
    const float coreFraction = outerRadius != 0 ? std::abs(coreRadius / outerRadius) : 0;
    EffectNoise noise{outerRadius, coreRadius};

    const NiPointer<NiNode> root = new SunNode, core = new NiNode;
    root->SetScale(outerRadius);
    root->SetFixedBound({{}, 1}); // or it would flicker with the flames
    root->AttachChild(core);
    RandomSpinController::Attach(*core, noise);

    // Only a null name selects the default. If the image can't be had, the core sphere and both
    // shells are left out, but the flames are still attached.
    if (NiImage* const texture = g_kImageManager.GetImage(baseTexture ? baseTexture : "data/Textures/SunBase.tga")) {
        core->AttachChild(CreateSunSphere(4, texture, coreFraction));
        // The inner shell lies halfway between the core and the outer shell: a core fraction of
        // 0.667 puts it at 0.833.
        root->AttachChild(CreateSunShell(texture, (1 + coreFraction) / 2, noise));
        root->AttachChild(CreateSunShell(texture, 1, noise));
    }
    AttachSunFlames(*core, flareTexture ? flareTexture : "data/Textures/Effects/SunFlaresOrange.tga", coreFraction);
    // Properties are passed down the tree, so this has to follow the last child.
    root->UpdateProperties();
    return root;
}
