/*
 * Owns the flares of a mission and turns each one's settings into a node in the foreground of its
 * set. The settings outlive the node, so Build can replace it at any time, and a saved game stores
 * the settings and the visibility instead of the node.
 */
#include "effects/scenery/LensFlare.h"

#include "engine/objects/LivingAddresses.h"
#include "framework/objects/Record.h"
#include "world/sets/SetClass.h"

LensFlare* LensFlare::Create(SetClass* set)
{
    std::erase_if(flares, [](const auto& flare) { return flare->set.IsGone(); });
    return flares.emplace_back(new LensFlare(set)).get();
}

LensFlare::LensFlare(SetClass* set_) : set(set_)
{
    LivingAddresses::Add(this, [](const void*) -> const NiRTTI* { return &ms_RTTI; });
}

LensFlare::~LensFlare()
{
    RemoveNode();
    LivingAddresses::Remove(this);
}

void LensFlare::SetSource(const BaseObjectClass* object, FlareSource::Mode mode)
{
    source = {object, mode};
    // A node that is already built takes the new source at once, without another Build.
    if (node)
        node->SetSource(source);
}

void LensFlare::Build()
{
    RemoveNode();
    if (!set)
        return;
    node = new LensFlareNode(*set, source, elements);
    set->GetForegroundRoot()->AttachChild(node);
    node->UpdateProperties();
}

void LensFlare::RemoveNode()
{
    // The scene holds the node too, so letting go of the pointer alone would leave it on view.
    if (node && node->GetParent())
        node->GetParent()->DetachChild(node);
    node = nullptr;
}

// -- Saved games ------------------------------------------------------------------------------------------------------

void LensFlare::AllFields(Record& record)
{
    std::vector<LensFlare*> saved;
    for (const auto& flare : flares)
        if (flare->set || flare->set.IsStored())
            saved.push_back(flare.get());
    const auto flareFields = [&record](LensFlare*& flare) {
        // The set is not known yet; Fields reads it next.
        if (record.IsLoading())
            flare = Create(nullptr);
        flare->Fields(record);
    };
    record.List(saved, flareFields, 16);
}

void LensFlare::Fields(Record& record)
{
    record.Ref(set);
    record.Ref(source.object);
    record.Values(source.mode);
    const auto elementFields = [&record](FlareElement& element) {
        record.Values(element.position, element.size, element.segments);
        record.TextOrNull(element.texture);
        record.Values(element.wobbleSpeed, element.wobbleAmplitude);
    };
    record.List(elements, elementFields, 24);
    if (record.IsSaving())
        savedVisibility = node ? node->GetVisibility() : 0;
    record.Values(savedVisibility);
    // The node needs the set itself, so it is built only in the fix-up.
    if (!record.IsFixingUp())
        return;
    Build();
    if (node)
        node->SetVisibility(savedVisibility);
}
