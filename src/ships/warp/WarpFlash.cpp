/*
 * Shows a short burst of light at a point in a set, as an object with a camera-facing textured
 * quad and a sound. Create takes the place and size from a ship and hands them to
 * CreateWithoutShip, which fills in the times and the width before BuildFlashNode turns them into
 * the animated node. Update then watches the end time. This class saves those three values and not
 * the node, which RefreshNode builds from them again.
 */
#include "ships/warp/WarpFlash.h"

#include "engine/animation/NiFlipController.h"
#include "engine/meshes/NiTriShape.h"
#include "engine/scene/NiBillboardNode.h"
#include "engine/scene/NiProperty.h"
#include "framework/GameClock.h"
#include "framework/objects/Record.h"
#include "ships/ShipClass.h"
#include "ui/drawing/RKIconManager.h"
#include "world/sets/SetClass.h"
#include "world/sets/SetSounds.h"

#include <cmath>
#include <string>

// The images of the icons, forward and then back.
static std::vector<NiPointer<NiImage>> GetFlashFrames(const RKIconGroup* icons)
{
    // Three icons 0, 1, 2 give the six frames 0, 1, 2, 2, 1, 0. Counting stops at the first
    // invalid number, and a null group gives no frames.
    std::vector<NiPointer<NiImage>> frames;
    for (std::int32_t number = 0; icons && icons->IsNumValid(number); ++number)
        frames.emplace_back(icons->GetIcon(number)->texture->GetImage());
    // A copy, because inserting a vector's own elements into itself would read through iterators
    // that the insertion invalidates.
    const auto forward = frames;
    frames.insert(frames.end(), forward.rbegin(), forward.rend());
    return frames;
}

const RKIconGroup* WarpFlash::LoadTextures() { return g_kIconManager.GetIconGroup("WarpFlashTextures"); }

WarpFlash* WarpFlash::Create(const ShipClass& ship, float duration)
{
    return CreateWithoutShip(ship.GetContainingSet(), ship.GetWorldLocation(), ship.GetNode()->GetWorldBound().radius,
                             duration);
}

WarpFlash* WarpFlash::CreateWithoutShip(SetClass* set, const NiPoint3& location, float radius, float duration)
{
    const float spriteWidth = 5 * radius, end = gameClock.gameTime + duration;
    if (!set || !std::isfinite(spriteWidth) || !std::isfinite(end))
        return nullptr;

    const ObjectInUse setInUse(set); // Loading the icons and naming the flash run scripts.
    const ObjRef<WarpFlash> flash = new WarpFlash;
    flash->startTime = gameClock.gameTime;
    flash->endTime = end;
    flash->width = spriteWidth;
    flash->SetTranslate(location);
    flash->BuildFlashNode();
    // A flash that the set refuses is deleted here, which turns the reference null, so there is no
    // sound and the caller gets null.
    if (!set->AddObjectToSet(flash, ("Warp Flash " + std::to_string(counter++)).c_str()))
        delete flash.Get();
    if (flash)
        SetSounds::PlayAtNode(set->GetName(), "Warp Flash", flash->GetNode());
    return flash;
}

void WarpFlash::BuildFlashNode()
{
    std::vector<NiPointer<NiImage>> frames = GetFlashFrames(LoadTextures());
    if (frames.empty())
        return;

    auto* const texture = new NiTextureProperty(frames.front());
    auto* const flip = new NiFlipController;
    // With three icons and the default 1.5 seconds, six frames last 0.25 seconds each, so one run
    // forward and back fills the flash's life.
    const float frameTime = (endTime - startTime) / static_cast<float>(frames.size());
    flip->SetImages(std::move(frames), frameTime);
    flip->SetFlags(NiTimeController::OWN_CLOCK | NiTimeController::CYCLE_LOOP);
    flip->SetTarget(texture);
    flip->Start(startTime);

    // A radius of 2 gives a width of 10, so x is 5 and y is 10: a quad 10 wide and 20 tall.
    const float x = width / 2, y = width;
    auto* const quad = new NiTriShape({.vertices = {{-x, -y, 0}, {x, -y, 0}, {x, y, 0}, {-x, y, 0}},
                                       .colors = std::vector<NiColorA>(4, NiColorA(1, 1, 1, 1)),
                                       .textures = {{0, 1}, {1, 1}, {1, 0}, {0, 0}}},
                                      {NiTriangle{{0, 1, 2}}, NiTriangle{{0, 2, 3}}});
    // The destination factor of one adds the sprite's light to what is behind it.
    quad->AttachProperty(new NiAlphaProperty(NiAlphaProperty::ALPHA_SRCALPHA, NiAlphaProperty::ALPHA_ONE));
    quad->AttachProperty(
        new NiVertexColorProperty(NiVertexColorProperty::SOURCE_EMISSIVE, NiVertexColorProperty::LIGHTING_E));
    quad->AttachProperty(new NiZBufferProperty(true, false));
    quad->AttachProperty(new NiTextureModeProperty(NiTextureModeProperty::CLAMP_S_CLAMP_T));
    quad->AttachProperty(texture);

    auto* const billboard = new NiBillboardNode(NiBillboardNode::RIGID_FACE_CAMERA);
    billboard->AttachChild(quad);
    SetNiObject(billboard);
}

void WarpFlash::Update(float time)
{
    ObjectClass::Update(time);
    if (time > endTime)
        SetDeleteMe(true);
}

// -- Saved games ------------------------------------------------------------------------------------------------------

void WarpFlash::Fields(Record& record)
{
    ObjectClass::Fields(record);
    record.Values(startTime, endTime, width);
}

// A loaded flash starts again from its first frame, and still ends at its old time.
void WarpFlash::RefreshNode()
{
    BuildFlashNode();
    ObjectClass::RefreshNode();
}

// The counter belongs to the class, so it is saved apart from the single flashes.
void WarpFlash::CounterFields(Record& record) { record.Values(counter); }
