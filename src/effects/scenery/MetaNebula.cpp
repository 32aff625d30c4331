/*
 * Gives a nebula its shape through one shared list of spheres. Build makes the list empty and
 * hands it to the base class and to the shell, so a sphere that AddNebulaSphere adds later reaches
 * the volume, the wisps and the shell alike, and gets a cloud of its own. Membership, line entry
 * and distance are answered from the same list. UpdateForCamera turns the overlap of view and
 * spheres into a density, which tints the set's fog and sets how far it reaches.
 */
#include "effects/scenery/MetaNebula.h"

#include "effects/RenderState.h"
#include "effects/scenery/RKFuzzyClusterGeom.h"
#include "engine/scene/NiCamera.h"
#include "framework/objects/Record.h"
#include "geometry/SphereListShape.h"
#include "models/ImageManagerClass.h"
#include "world/sets/SetClass.h"

#include <algorithm>
#include <limits>

// While the base constructor runs, the virtual Build is still Nebula's, so the sphere list and the
// shell first come into being with this second Configure.
MetaNebula::MetaNebula(std::int32_t id) : Nebula(id) { Configure(GetSettings()); }

MetaNebula::MetaNebula(const Settings& settings_, const char* outerTexture_) : outerTexture(outerTexture_)
{
    Configure(settings_);
}

MetaNebula::~MetaNebula()
{
    // The base destructor cannot reach the override of RemoveFromSetScene any more, so the shell
    // has to leave the sky here.
    if (SetClass* const set = GetContainingSet())
        RemoveShell(*set);
}

// -- Building ---------------------------------------------------------------------------------------------------------

void MetaNebula::Build()
{
    // The list comes first because the wisps and the shell keep a share of it. It starts empty, so
    // configuring again drops earlier spheres.
    spheres = std::make_shared<SphereListShape>(GetSettings().distanceFactor);
    BuildCloud(spheres);
    BuildShell();
    SetCloudProperties();
}

// Like the backdrops before it, the shell is drawn unsorted.
void MetaNebula::BuildShell()
{
    shell = new RKFuzzyClusterInnerGeom(GetSettings().color, spheres);
    // At a visibility of 100 the shell's radius is 80, and a sphere begins to tint it when nearer
    // than twice that, 160, to its centre.
    shell->SetScale(GetFadeDistance());
    shell->GetProperty<NiAlphaProperty>()->SetNoSorting(true);
}

void MetaNebula::SetCloudProperties()
{
    NiAVObject& clouds = *GetNiObject();
    NiImage* const texture = outerTexture ? g_kImageManager.GetImage(outerTexture.Get()) : nullptr;
    // Having no outer texture leaves the clouds visible; only a named one that yields no image
    // hides them.
    clouds.SetHidden(outerTexture && !texture);
    RenderState::SetTexture(clouds, texture);
    RenderState::MakeLuminous(clouds, RenderState::Blend::TRANSPARENT);
    clouds.AttachProperty(new NiVertexColorProperty(NiVertexColorProperty::SOURCE_AMB_DIFF)); // but lit
}

void MetaNebula::AddNebulaSphere(const NiPoint3& center, float radius)
{
    // A radius of -50 counts as 50. The list gets the sphere before the model is checked, so fog
    // and membership hold even where no cloud can be attached.
    const NiBound sphere{center, std::abs(radius)};
    spheres->AddSphere(sphere);
    auto* const clouds = NiDynamicCast<NiNode>(GetNiObject());
    if (!clouds) // a script has replaced the model
        return;
    const NiPointer<NiAVObject> cloud = new RKFuzzyClusterGeom(sphere, GetFadeDistance());
    clouds->AttachChild(cloud);
    cloud->UpdateProperties();
    UpdateNodeOnly();
}

std::span<const NiBound> MetaNebula::GetNebulaSpheres() const { return spheres->GetSpheres(); }

// -- In a set ---------------------------------------------------------------------------------------------------------

// The fog is left to `UpdateForCamera`.
void MetaNebula::AddToSetScene(SetClass& set)
{
    AddVolumeAndWisps(set);
    set.GetBackdropRoot()->AttachChild(shell);
    set.GetBackdropRoot()->SetHidden(false);
    shell->UpdateProperties();
}

void MetaNebula::RemoveFromSetScene(SetClass& set)
{
    RemoveShell(set);
    Nebula::RemoveFromSetScene(set);
}

void MetaNebula::RemoveShell(SetClass& set)
{
    NiNode& sky = *set.GetBackdropRoot();
    sky.DetachChild(shell);
    // Other backdrops may share this root, so it is hidden only when its last child has gone.
    sky.SetHidden(sky.GetChildCount() == 0);
}

void MetaNebula::Update(float time)
{
    GetNode()->SetLocal({}); // or the clouds would part from the spheres
    Nebula::Update(time);
}

// -- Extent -----------------------------------------------------------------------------------------------------------

bool MetaNebula::IsObjectInside(const ObjectClass& member) const { return spheres->Touches(member.GetWorldBound()); }

std::optional<NiPoint3> MetaNebula::FindLineEntry(const NiPoint3& start, const NiPoint3& end) const
{
    return spheres->FindEntry(start, end);
}

float MetaNebula::GetDistanceToSphere(const NiBound& sphere) const { return spheres->GetGap(sphere); }

// -- Fog --------------------------------------------------------------------------------------------------------------

bool MetaNebula::IsWithinVisibility(const NiPoint3& a, const NiPoint3& b) const
{
    // Clear space costs nothing: at a visibility of 100, points 500 apart still see each other if
    // at most 100 of the line runs through spheres.
    return spheres->GetLengthInside(a, b) <= GetVisibility();
}

float MetaNebula::UpdateForCamera(const NiCamera& camera)
{
    const float density = GetFogDensity(camera);
    if (SetClass* const set = GetContainingSet()) {
        set->SetSceneFlag(density > 0);
        set->SetSceneValues(GetSettings().color * density);
    }
    // Thin fog reaches further: at a visibility of 100, a density of 0.25 gives 400 and a density
    // of 1 gives 100. Clear space must not divide by zero.
    return density > 0 ? GetVisibility() / density : std::numeric_limits<float>::max();
}

// From 0 in clear space to 1: about how much of the line of sight, as far as one can see in the fog, lies in a sphere.
float MetaNebula::GetFogDensity(const NiCamera& camera) const
{
    const NiPoint3& eye = camera.GetWorldLocation();
    const NiPoint3 ahead = eye + camera.GetWorldDirection() * GetVisibility();
    float density = 0;
    for (const NiBound& sphere : spheres->GetSpheres()) {
        // How deep the far end of the view lies in the sphere, as a fraction of the visibility.
        // Take a visibility of 100 and a radius of 300: from 350 off the centre, looking at it,
        // the end is 50 deep, which gives 0.5. From 250, looking straight out, it is 50 outside,
        // and 1 - 0.5 gives 0.5 again.
        const float depthAhead = (sphere.radius - (ahead - sphere.center).Length()) / GetVisibility();
        const bool isEyeInside = (eye - sphere.center).Length() < sphere.radius;
        // Each sphere takes its share of what is still clear, so two halves make 0.75, and
        // overlaps cannot exceed 1.
        density = std::lerp(density, 1.0f, std::clamp(isEyeInside ? 1 + depthAhead : depthAhead, 0.0f, 1.0f));
    }
    return density;
}

// -- Saved games ------------------------------------------------------------------------------------------------------

void MetaNebula::Fields(Record& record)
{
    // On loading, this runs Build again and leaves the sphere list empty, so it has to come before
    // the spheres are added.
    Nebula::Fields(record);
    record.TextOrNull(outerTexture);
    std::vector<NiBound> saved(GetNebulaSpheres().begin(), GetNebulaSpheres().end());
    record.List(saved, [&record](NiBound& sphere) { record.Values(sphere.center, sphere.radius); }, 16);
    if (!record.IsLoading() || !record.IsOk())
        return;
    // Build ran before the outer texture was read, so the clouds need their properties set again.
    SetCloudProperties();
    for (const NiBound& sphere : saved)
        AddNebulaSphere(sphere.center, sphere.radius);
}
