/*
 * Builds camera-facing additive sprites whose alpha runs through a looping key track. The sprite
 * node, the square beneath it and the alpha controller share one material: the controller writes
 * its alpha, and the node reads it before each draw. A blinking light is such a sprite with four
 * keys.
 */
#include "effects/scene/BlinkingLight.h"

#include "effects/Quads.h"
#include "effects/RenderState.h"
#include "engine/animation/NiFloatController.h"
#include "framework/GameClock.h"
#include "models/ImageManagerClass.h"

namespace {

// Catches up with the game time before it is drawn. Its owner may not have been updated yet, as after a load.
class FadingSpriteNode : public NiBillboardNode {
public:
    explicit FadingSpriteNode(NiMaterialProperty& material_) : NiBillboardNode(RIGID_FACE_CAMERA), material(&material_)
    {}

    bool PreDisplay(NiCamera& camera) override
    {
        Update(gameClock.gameTime);
        // A fully faded sprite is not drawn at all; the test comes after the update, which may
        // just have changed the alpha.
        return material->alpha > 0 && NiBillboardNode::PreDisplay(camera);
    }

private:
    const NiPointer<NiMaterialProperty> material;
};

} // namespace

NiPointer<NiBillboardNode> CreateFadingSprite(const NiPoint3& position, const NiColor& color, float radius,
                                              float frequency, std::vector<NiFloatKey> alphaKeys,
                                              const char* textureName)
{
    const NiPointer<NiTriShape> square = Quads::CreateUnitSquare();
    square->SetTranslation(position);
    square->SetScale(radius);
    RenderState::SetTexture(*square, g_kImageManager.GetImage(textureName));
    RenderState::MakeLuminous(*square, RenderState::Blend::ADDITIVE);
    NiMaterialProperty& material = RenderState::SetFlatColor(*square, color, 1);
    material.diffuse = color;

    const NiPointer<NiFloatData> track = new NiFloatData;
    track->keys = std::move(alphaKeys);
    const NiPointer<NiAlphaController> fader = new NiAlphaController;
    fader->SetData(track);
    fader->SetFrequency(frequency);
    fader->SetTarget(&material);
    fader->Start();

    const NiPointer<NiBillboardNode> sprite = new FadingSpriteNode(material);
    sprite->AttachChild(square);
    sprite->UpdateProperties();
    return sprite;
}

NiPointer<NiBillboardNode> CreateBlinkingLight(const NiPoint3& position, const NiColor& color, float radius,
                                               float period, float duration, const char* textureName)
{
    // With period 2 and duration 1, end is 0.5: the keys lie at 0, 0.05, 0.45 and 0.5, and played
    // at 2 key seconds a second they take 0.25 seconds. A zero period cannot be divided by, so it
    // puts all the keys at 0.
    const float end = period != 0 ? duration / period : 0;
    return CreateFadingSprite(position, color, radius, period, {{0, 0}, {0.1f * end, 1}, {0.9f * end, 1}, {end, 0}},
                              textureName);
}
