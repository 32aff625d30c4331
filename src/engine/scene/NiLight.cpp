/*
 * Keeps two sets of two-way links in step: lights with the nodes they shine on, and lights with
 * the effect states that list them. The pointers are plain ones, so a light that goes away must
 * first take itself out of the lists on the other side. A clone is linked in two stages:
 * `CopyMembers` attaches it to the original's nodes, then `PostClone` exchanges these for what the
 * clone map gives.
 */
#include "engine/scene/NiLight.h"

#include "engine/objects/NiCloneMap.h"
#include "engine/objects/NiStream.h"

#include <algorithm>

NiLight::~NiLight()
{
    DetachAllAffectedNodes();
    for (NiEffectState* state : states)
        std::erase(state->lights, this);
}

void NiLight::AttachAffectedNode(NiAVObject* node)
{
    if (!node || std::find(affectedNodes.begin(), affectedNodes.end(), node) != affectedNodes.end())
        return;
    affectedNodes.push_back(node);
    node->lights.push_back(this);
}

void NiLight::DetachAffectedNode(NiAVObject* node)
{
    // `std::erase` returns how many entries went, so a node that this light does not shine on is
    // left untouched.
    if (std::erase(affectedNodes, node))
        std::erase(node->lights, this);
}

void NiLight::DetachAllAffectedNodes()
{
    // Calling `DetachAffectedNode` here would erase from the list that the loop walks.
    for (NiAVObject* node : affectedNodes)
        std::erase(node->lights, this);
    affectedNodes.clear();
}

void NiLight::Fields(NiStream& stream)
{
    NiAVObject::Fields(stream); // the affected nodes name their lights
    stream.Values(ambient, diffuse, specular, dimmer, on);
}

void NiLight::CopyMembers(const NiLight& original, NiCloneMap& copies)
{
    NiAVObject::CopyMembers(original, copies);
    ambient = original.ambient, diffuse = original.diffuse, specular = original.specular;
    dimmer = original.dimmer, on = original.on;
    for (NiAVObject* node : original.affectedNodes)
        AttachAffectedNode(node);
}

void NiLight::PostClone(const NiCloneMap& copies)
{
    // A copy, because detaching empties the list and attaching refills it.
    const std::vector<NiAVObject*> nodes = affectedNodes;
    DetachAllAffectedNodes();
    for (NiAVObject* node : nodes)
        AttachAffectedNode(copies.Replace(node));
}

void NiPointLight::SetAttenuation(float constant_, float linear_, float quadratic_)
{
    constant = constant_, linear = linear_, quadratic = quadratic_;
    // Lets whoever compares revisions see that the attenuation has changed.
    revision.Raise();
}

void NiPointLight::Fields(NiStream& stream)
{
    NiLight::Fields(stream);
    stream.Values(constant, linear, quadratic);
}

void NiPointLight::CopyMembers(const NiPointLight& original, NiCloneMap& copies)
{
    NiLight::CopyMembers(original, copies);
    constant = original.constant, linear = original.linear, quadratic = original.quadratic;
}

void NiSpotLight::Fields(NiStream& stream)
{
    NiPointLight::Fields(stream);
    stream.Values(angle, exponent);
}

void NiSpotLight::CopyMembers(const NiSpotLight& original, NiCloneMap& copies)
{
    NiPointLight::CopyMembers(original, copies);
    angle = original.angle, exponent = original.exponent;
}

NI_CREATE_CLONE(NiAmbientLight)
NI_CREATE_CLONE(NiDirectionalLight)
NI_CREATE_CLONE(NiPointLight)
NI_CREATE_CLONE(NiSpotLight)
