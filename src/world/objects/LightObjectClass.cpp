/*
 * Wraps an engine light as a game object: makes the light, chooses what it shines on, and saves
 * it. On entering a set it lights the whole scene and backdrop; AddIlluminatedObject narrows the
 * scene to chosen objects and notes them in illuminatedObjects, from which
 * RestoreIlluminatedObjects can attach them again. Changes to the affected nodes are followed by a
 * light update, through the set where there is one. The dimmer depends on whether glow maps are
 * enabled, so both making and saving a light allow for that.
 */
#include "world/objects/LightObjectClass.h"

#include "framework/math/Turn.h"
#include "framework/objects/Record.h"
#include "world/lod/LODModelManager.h"
#include "world/sets/SetClass.h"

#include <algorithm>

// The engine's lights shine along +x.
static NiMatrix3 RotationForLight(const NiPoint3& direction)
{
    // The first column of the result is the direction itself, which is how the constructor reads
    // it back.
    return Turn::ToMatrix(Turn::Between(NiPoint3::UNIT_X, direction, NiPoint3::UNIT_Y));
}

template <class Light>
static NiPointer<Light> MakeLight(const NiColor& diffuse, const NiColor& ambient, const NiColor& specular,
                                  float intensity, std::string_view name)
{
    const NiPointer<Light> light = new Light;
    light->SetName(name);
    light->SetDiffuse(diffuse);
    light->SetAmbient(ambient);
    light->SetSpecular(specular);
    // Without glow maps the light is doubled, up to full strength: 0.3 becomes 0.6, and 0.8
    // becomes 1.
    light->SetDimmer(g_kLODModelManager.AreGlowMapsEnabled() ? intensity : std::min(intensity * 2, 1.0f));
    return light;
}

// Null for a kind that there is not.
static NiPointer<NiLight> NewLight(NiLight::Kind kind)
{
    switch (kind) {
    case NiLight::Kind::AMBIENT: return NiPointer<NiLight>(new NiAmbientLight);
    case NiLight::Kind::DIRECTIONAL: return NiPointer<NiLight>(new NiDirectionalLight);
    case NiLight::Kind::POINT: return NiPointer<NiLight>(new NiPointLight);
    case NiLight::Kind::SPOT: return NiPointer<NiLight>(new NiSpotLight);
    }
    return nullptr;
}

LightObjectClass::LightObjectClass(NiLight* light) : BaseObjectClass(light)
{
    // The light must not be null, since it is used at once.
    SetName(light->GetName().c_str());
    // What has a direction shines along the object's own forward axis: so it turns with the object, and a load, which
    // knows only the object's rotation, finds it again.
    if (light->GetKind() != NiLight::Kind::DIRECTIONAL && light->GetKind() != NiLight::Kind::SPOT)
        return;
    const NiPoint3 forward = RKPoint3::GetModelForward();
    // The object's turn takes forward to the light's old direction, and the light's new one takes
    // +x to forward, so together they still shine the old way. The old direction must be read
    // before the next statement overwrites it.
    SetMatrixRotation(Turn::ToMatrix(Turn::Between(forward, light->GetRotation().GetCol(0), RKPoint3::GetModelUp())));
    light->SetRotation(RotationForLight(forward));
}

// Null when the object holds no light, as after loading a record without one, so callers test it.
NiLight* LightObjectClass::GetLight() const { return NiDynamicCast<NiLight>(GetNiObject()); }

float LightObjectClass::GetIntensity() const { return GetLight() ? GetLight()->GetDimmer() : 0; }

// Sets the dimmer as given, without the doubling of MakeLight. With glow maps off, a light made
// with 0.3 therefore reads 0.6 from GetIntensity.
void LightObjectClass::SetIntensity(float intensity)
{
    if (GetLight())
        GetLight()->SetDimmer(intensity);
}

// -- Illuminated objects ----------------------------------------------------------------------------------------------

void LightObjectClass::EnterScene(SetClass& set)
{
    BaseObjectClass::EnterScene(set);
    if (!GetLight())
        return;
    GetLight()->AttachAffectedNode(set.GetSceneRoot());
    GetLight()->AttachAffectedNode(set.GetBackdropRoot());
}

void LightObjectClass::MarkLightsChanged(NiAVObject& alone)
{
    // A set takes note of the change for its lights; outside a set the one node is updated at
    // once.
    if (GetContainingSet())
        GetContainingSet()->MarkLightsDirty();
    else
        alone.UpdateEffects();
}

std::int32_t LightObjectClass::AddIlluminatedObject(BaseObjectClass* object)
{
    if (!object || !GetLight())
        return 0;
    // The scene root covers the objects below it, so the choice of single objects would have no
    // effect while it stayed attached.
    if (GetContainingSet())
        GetLight()->DetachAffectedNode(GetContainingSet()->GetSceneRoot());
    GetLight()->AttachAffectedNode(object->GetNode());
    MarkLightsChanged(*object->GetNode());
    illuminatedObjects.emplace_back(object);
    return static_cast<std::int32_t>(illuminatedObjects.size());
}

// Returns how many objects remain noted. Removing the last one does not light the whole set again;
// that takes IlluminateEntireSet.
std::int32_t LightObjectClass::RemoveIlluminatedObject(BaseObjectClass* object)
{
    if (!object || !GetLight())
        return 0;
    GetLight()->DetachAffectedNode(object->GetNode());
    MarkLightsChanged(*object->GetNode());
    const auto noted = std::find_if(illuminatedObjects.begin(), illuminatedObjects.end(),
                                    [object](const auto& ref) { return ref.Get() == object; });
    if (noted != illuminatedObjects.end())
        illuminatedObjects.erase(noted);
    return static_cast<std::int32_t>(illuminatedObjects.size());
}

void LightObjectClass::IlluminateEntireSet()
{
    SetClass* const set = GetContainingSet();
    if (!set || !GetLight())
        return;
    // Single nodes go first, as the scene root covers what stands in the set.
    GetLight()->DetachAllAffectedNodes();
    GetLight()->AttachAffectedNode(set->GetSceneRoot());
    GetLight()->AttachAffectedNode(set->GetBackdropRoot());
    set->MarkLightsDirty();
}

void LightObjectClass::UnilluminateEntireSet()
{
    if (!GetLight())
        return;
    GetLight()->DetachAllAffectedNodes();
    if (GetContainingSet())
        GetContainingSet()->MarkLightsDirty();
}

void LightObjectClass::RestoreIlluminatedObjects()
{
    // An empty list means that no objects were chosen, so the lighting from EnterScene stays.
    if (illuminatedObjects.empty())
        return;
    UnilluminateEntireSet();
    // The list is emptied before the loop because AddIlluminatedObject appends to it again: three
    // entries stay three, and the loop does not walk a list that grows. Null entries drop out.
    for (const auto& object : std::exchange(illuminatedObjects, {}))
        AddIlluminatedObject(object);
}

// -- Making lights ----------------------------------------------------------------------------------------------------

NiPointer<NiLight> LightObjectClass::MakeAmbientLight(const NiColor& color, float intensity, std::string_view name)
{
    // Here the colour goes into the ambient part, where the other kinds put it into the diffuse
    // one.
    return MakeLight<NiAmbientLight>(NiColor::WHITE, color, NiColor::WHITE, intensity, name);
}

NiPointer<NiLight> LightObjectClass::MakeDirectionalLight(const NiColor& color, float intensity,
                                                          const NiPoint3& direction, std::string_view name)
{
    const auto light = MakeLight<NiDirectionalLight>(color, NiColor::BLACK, NiColor::BLACK, intensity, name);
    // The direction sits in the light's own rotation until the constructor moves it to the object.
    light->SetRotation(RotationForLight(direction));
    return light;
}

NiPointer<NiLight> LightObjectClass::MakePointLight(const NiColor& color, float intensity, float range,
                                                    std::string_view name)
{
    const auto light = MakeLight<NiPointLight>(color, color * 0.25f, NiColor::WHITE, intensity, name);
    // Brightness falls with 1 / (linear * distance). A range of 100 gives 0.02, so half the light
    // is left at 100. The lower bound keeps a range of zero from dividing by zero, and a negative
    // range gets a linear factor of 1.
    light->SetAttenuation(0, range >= 0 ? 2 / std::max(range, NiPoint3::MIN_LENGTH) : 1, 0);
    return light;
}

NiPointer<NiLight> LightObjectClass::MakeSpotLight(const NiColor& color, float intensity, const NiPoint3& direction,
                                                   float coneAngle, std::string_view name)
{
    const auto light = MakeLight<NiSpotLight>(color, color * 0.25f, NiColor::WHITE, intensity, name);
    // Callers give the full cone, the light wants the half: 60 becomes 30.
    light->SetAngle(coneAngle * 0.5f);
    light->SetRotation(RotationForLight(direction));
    return light;
}

// -- Saved games ------------------------------------------------------------------------------------------------------

void LightObjectClass::Fields(Record& record)
{
    BaseObjectClass::Fields(record);
    if (!record.Flag(GetLight() != nullptr))
        return;
    // A pass that neither saves nor loads visits the references below and leaves the light's
    // values alone.
    if (record.IsSaving() || record.IsLoading())
        LightFields(record);
    record.List(illuminatedObjects, [&record](auto& object) { record.Ref(object); }, 4);
}

void LightObjectClass::LightFields(Record& record)
{
    using enum NiLight::Kind;
    constexpr NiLight::Kind savedKinds[] = {POINT, SPOT, DIRECTIONAL, AMBIENT}; // in the order of their saved numbers
    // The dimmer stands in the file as it is with glow maps.
    const float doubled = g_kLODModelManager.AreGlowMapsEnabled() ? 1 : 2;

    NiPointer<NiLight> light = GetLight();
    NiColor ambient, diffuse, specular;
    float dimmer = 0;
    std::int8_t kind = 0;
    if (record.IsSaving()) {
        ambient = light->GetAmbient(), diffuse = light->GetDiffuse(), specular = light->GetSpecular();
        // Undoes the doubling: 0.6 without glow maps is stored as 0.3, and loads as 0.3 with them
        // or 0.6 without.
        dimmer = light->GetDimmer() / doubled;
        // The position in the table is the saved number, so DIRECTIONAL is stored as 2.
        kind = static_cast<std::int8_t>(std::find(savedKinds, std::end(savedKinds), light->GetKind()) - savedKinds);
    }
    // Saving and loading run through the same calls, so their order is the layout of the file. The
    // kind comes after the colours, which is why they wait in locals until the light exists.
    for (NiColor* color : {&ambient, &diffuse, &specular})
        record.Values(color->r, color->g, color->b);
    record.Values(dimmer, kind);

    if (record.IsLoading()) {
        // A number outside the table leaves the object without a light, and the parts for point
        // and spot lights are then passed over.
        light = kind >= 0 && kind < 4 ? NewLight(savedKinds[kind]) : nullptr;
        SetNiObject(light);
    }
    if (light && record.IsLoading()) {
        light->SetName(GetName() ? GetName() : "");
        // The same fixed rotation as in the constructor; the real direction lies in the object's
        // rotation.
        light->SetRotation(RotationForLight(RKPoint3::GetModelForward()));
        light->SetAmbient(ambient), light->SetDiffuse(diffuse), light->SetSpecular(specular);
        light->SetDimmer(dimmer * doubled);
    }
    if (auto* point = NiDynamicCast<NiPointLight>(light.Get())) {
        // Read on loading to keep the layout, then dropped.
        NiPoint3 place = point->GetWorld().translation; // the object knows it too
        float constant = point->GetConstant(), linear = point->GetLinear(), quadratic = point->GetQuadratic();
        record.Values(place, constant, linear, quadratic);
        point->SetAttenuation(constant, linear, quadratic);
    }
    if (auto* spot = NiDynamicCast<NiSpotLight>(light.Get())) {
        NiPoint3 direction = spot->GetWorldDirection(); // as well
        float angle = spot->GetAngle(), exponent = spot->GetExponent();
        record.Values(direction, angle, exponent);
        spot->SetAngle(angle), spot->SetExponent(exponent);
    }
}
