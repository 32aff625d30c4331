/*
 * Assembles a torpedo from a light, a billboard with glow and core, and a bundle of flares, and
 * gives it a controller that animates them. The constructor does all the building; after that the
 * controller's Update turns the whole node, scales the glow and rewrites the alpha of the flare
 * vertices. The controller holds on to the glow and the flares' data, and relies on four
 * consecutive vertices for each flare. What a part does not set for itself, such as the core's
 * texture, comes from the torpedo node.
 */
#include "effects/weapons/TorpedoGraphic.h"

#include "effects/EffectRandom.h"
#include "effects/Quads.h"
#include "effects/RenderState.h"
#include "effects/passes/GlowPass.h"
#include "engine/animation/NiTimeController.h"
#include "engine/scene/NiBillboardNode.h"
#include "models/ImageManagerClass.h"

#include <algorithm>

namespace {

// Spins its target, pulses the glow and fades the flares in and out.
class TorpedoGlowController : public NiTimeController {
public:
    struct Motion {
        float spinSpeed, pulseSpeed, pulseMinimum, pulseMaximum, flareLife;
    };

    TorpedoGlowController(const Motion& motion_, NiAVObject& glow_, NiTriShapeData& flares_)
        : motion(motion_), glow(&glow_), flares(&flares_), flareStartTimes(flares_.GetVertices().size() / 4)
    {}

    void Update(float time) override
    {
        if (!IsRunning())
            return;
        // The first update only sets the time base, so nothing jumps by the whole game time. The
        // flares get random ages of up to one life, so that they do not flicker in step.
        if (lastUpdateTime < 0) {
            lastUpdateTime = time;
            for (float& start : flareStartTimes)
                start = time - Random::Fraction() * motion.flareLife;
        }
        Spin(time - lastUpdateTime);
        Pulse(time - lastUpdateTime);
        FadeFlares(time);
        lastUpdateTime = time;
    }

private:
    static constexpr float HALF_TURN = std::numbers::pi_v<float>;

    void Spin(float elapsed)
    {
        spinAngle += elapsed * motion.spinSpeed;
        // An angle a little over one turn is wrapped: 7 radians become about 0.72. Beyond two
        // turns, as after a long pause, any angle will do.
        if (spinAngle > 2 * HALF_TURN)
            spinAngle = spinAngle <= 4 * HALF_TURN ? spinAngle - 2 * HALF_TURN : RandomAngle();
        GetTargetObject()->SetRotation(NiMatrix3::YRotation(spinAngle));
    }

    void Pulse(float elapsed)
    {
        pulsePhase += elapsed * motion.pulseSpeed;
        // The phase wraps at half a turn because the sine is not negative up to there. The size
        // thus swings from minimum to maximum and back without dropping below the minimum.
        if (pulsePhase > HALF_TURN)
            pulsePhase = std::fmod(pulsePhase, HALF_TURN);
        glow->SetScale(std::lerp(motion.pulseMinimum, motion.pulseMaximum, std::sin(pulsePhase)));
    }

    // A flare rises for 30 % of its life and falls for the last 30 %. Then it stays dark for one to two lives.
    void FadeFlares(float time)
    {
        const float life = motion.flareLife;
        NiColorA* color = flares->GetColors().data();
        for (float& start : flareStartTimes) {
            if (float overdue = time - start - life; overdue > 0) {
                if (overdue > 3 * life) // after a long pause the flares must not all relight together
                    overdue = Random::Fraction() * 3 * life;
                // Subtracting the overdue time counts the dark spell from the flare's true end,
                // not from this update. With a life of 2, a start at 10, an update at 12.1 and a
                // random fraction of 0.5, the next start is 12.1 + 3 - 0.1 = 15, which is 3 after
                // the end at 12.
                start = time + (1 + Random::Fraction()) * life - overdue;
            }
            // The age is negative while the flare waits in the dark. A life of zero gives age 0,
            // so such flares stay dark.
            const float age = life > 0 ? (time - start) / life : 0;
            // Ages of 0.15 and 0.85 both give 0.5, and anything from 0.3 to 0.7 is fully lit.
            const float alpha = std::clamp(std::min(age, 1 - age) / 0.3f, 0.0f, 1.0f);
            for (int corner = 0; corner < 4; ++corner)
                color++->a = alpha;
        }
        flares->Revise();
    }

    const Motion motion;
    const NiPointer<NiAVObject> glow;
    const NiPointer<NiTriShapeData> flares;
    std::vector<float> flareStartTimes;
    float spinAngle = 0, pulsePhase = 0;
};

} // namespace

static NiPointer<NiTriShape> CreateTorpedoFlares(int count, float halfLength, float width, const NiColorA& color)
{
    NiVertexArrays arrays;
    for (int i = 0; i < count; ++i) {
        const NiMatrix3 aboutZ = NiMatrix3::ZRotation(RandomAngle());
        // The turn about y comes first and leaves the y axis alone, so each flare's length lies in
        // the x-y plane while its flat side faces a random way around that length.
        const NiMatrix3 rotation = aboutZ * NiMatrix3::YRotation(RandomAngle());
        const NiPoint3 along = rotation.GetCol(1) * halfLength, across = rotation.GetCol(2) * width;
        // One long edge runs through the origin, from -along to +along, and the flare reaches out
        // by its width to one side of it.
        arrays.vertices.insert(arrays.vertices.end(), {-along, across - along, across + along, along});
        arrays.textures.insert(arrays.textures.end(), {{0, 0}, {0, 1}, {1, 1}, {1, 0}});
    }
    arrays.colors.resize(arrays.vertices.size(), color);
    std::vector<NiTriangle> triangles = Quads::MakeTriangles(count);
    // Flares do not turn to the camera, so they must be visible from behind too.
    Quads::AddBackFaces(triangles);
    return new NiTriShape(std::move(arrays), std::move(triangles));
}

TorpedoGraphic::TorpedoGraphic(const char* coreTexture, const NiColorA& coreColor, float coreSize, float spinSpeed,
                               const char* glowTexture, const NiColorA& glowColor, float pulseSpeed, float pulseMinimum,
                               float pulseMaximum, const char*, const NiColorA& flareColor, int flareCount,
                               float flareWidth, float flareLife)
{
    RenderState::MakeLuminous(*this, RenderState::Blend::ADDITIVE);
    // The core and the flares set no texture of their own and use this one; the glow sets its own
    // below.
    RenderState::SetTexture(*this, g_kImageManager.GetImage(coreTexture));

    const NiPointer<NiPointLight> light = new NiPointLight;
    light->SetDiffuse(glowColor.Opaque());
    light->SetAttenuation(0, coreSize, 0);
    // The light must be attached first, since GetLight takes the child at index 0.
    AttachChild(light);

    const NiPointer<NiTriShape> glow = Quads::CreateUnitSquare();
    glow->SetScale(pulseMinimum);
    RenderState::SetTexture(*glow, g_kImageManager.GetImage(glowTexture));
    RenderState::SetFlatColor(*glow, glowColor.Opaque(), 0.8f);
    GlowPass::Include(*glow, {RenderState::NewEmissiveMaterial(glowColor.Opaque(), 0.4f)});

    const NiPointer<NiTriShape> core = Quads::CreateUnitSquare();
    core->SetScale(coreSize);
    RenderState::MakeLuminous(*core, RenderState::Blend::TRANSPARENT);
    RenderState::SetFlatColor(*core, coreColor.Opaque(), 1);
    GlowPass::Exclude(*core);

    // The billboard keeps glow and core turned to the camera while the torpedo around them spins.
    const NiPointer<NiBillboardNode> billboard = new NiBillboardNode(NiBillboardNode::RIGID_FACE_CAMERA);
    billboard->AttachChild(glow);
    billboard->AttachChild(core);
    AttachChild(billboard);

    // The half length of 0.4 makes a flare 0.8 times as long as the core's size. A negative count
    // gives no flares.
    const NiPointer<NiTriShape> flares =
        CreateTorpedoFlares(std::clamp(flareCount, 0, Quads::MOST), 0.4f * coreSize, flareWidth, flareColor);
    GlowPass::Include(*flares);
    AttachChild(flares);

    // The braces fill Motion by position, so the order here must match its fields.
    const NiPointer<NiTimeController> controller = new TorpedoGlowController(
        {spinSpeed, pulseSpeed, pulseMinimum, pulseMaximum, flareLife}, *glow, *flares->GetData());
    controller->SetTarget(this);
    controller->Start();
    UpdateProperties();
}
