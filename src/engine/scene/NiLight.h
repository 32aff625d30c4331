#pragma once

#include "engine/math/NiColor.h"
#include "engine/objects/NiRevision.h"
#include "engine/scene/NiAVObject.h"

// Base class of lights. A light shines on the nodes that it was given and on their descendants, wherever it is in the
// graph; they pick it up in `UpdateEffects`. Changes to its own fields show at once.
//
// A light adds dimmer * f * (ambient + diffuse * N.L), where f is 1 or the attenuation of its class.
class NiLight : public NiAVObject {
    NI_CLASS(NiLight, NiAVObject)

    ~NiLight() override;

    enum class Kind { AMBIENT, DIRECTIONAL, POINT, SPOT };
    virtual Kind GetKind() const = 0;

    void AttachAffectedNode(NiAVObject* node); // once is enough
    void DetachAffectedNode(NiAVObject* node);
    void DetachAllAffectedNodes();
    const std::vector<NiAVObject*>& GetAffectedNodes() const { return affectedNodes; }

    const NiColor& GetAmbient() const { return ambient; }
    const NiColor& GetDiffuse() const { return diffuse; }
    const NiColor& GetSpecular() const { return specular; } // read by the specular pass only
    float GetDimmer() const { return dimmer; }              // multiplies all colours
    bool IsOn() const { return on; }
    void SetAmbient(const NiColor& color) { ambient = color, revision.Raise(); }
    void SetDiffuse(const NiColor& color) { diffuse = color, revision.Raise(); }
    void SetSpecular(const NiColor& color) { specular = color, revision.Raise(); }
    void SetDimmer(float dimmer_) { dimmer = dimmer_, revision.Raise(); }
    void SetOn(bool on_) { on = on_, revision.Raise(); }

    NiRevision GetRevision() const { return revision; } // counts changes of the fields, not of the transform

    // Directional and spot lights shine this way.
    NiPoint3 GetWorldDirection() const { return GetWorld().rotation.GetCol(0); }

    void Fields(NiStream& stream) override;
    void PostClone(const NiCloneMap& copies) override;

protected:
    void CopyMembers(const NiLight& original, NiCloneMap& copies);

    NiRevision revision;

private:
    friend class NiAVObject;
    friend class NiEffectState;

    NiColor ambient = NiColor::BLACK, diffuse = NiColor::WHITE, specular = NiColor::WHITE;
    float dimmer = 1;
    bool on = true;
    std::vector<NiAVObject*> affectedNodes;
    std::vector<NiEffectState*> states; // where this light is listed
};

// Lights every surface alike with its ambient colour.
class NiAmbientLight : public NiLight {
    NI_CLASS(NiAmbientLight, NiLight)
    Kind GetKind() const override { return Kind::AMBIENT; }
    NiPointer<NiObject> CreateClone(NiCloneMap& copies) const override;
};

// Comes from one direction, equally strong everywhere.
class NiDirectionalLight : public NiLight {
    NI_CLASS(NiDirectionalLight, NiLight)
    Kind GetKind() const override { return Kind::DIRECTIONAL; }
    NiPointer<NiObject> CreateClone(NiCloneMap& copies) const override;
};

// Shines from its position, with attenuation f = 1 / (constant + linear * d + quadratic * d * d) at distance d in world
// units. That may be more than 1.
class NiPointLight : public NiLight {
    NI_CLASS(NiPointLight, NiLight)
    Kind GetKind() const override { return Kind::POINT; }

    float GetConstant() const { return constant; }
    float GetLinear() const { return linear; }
    float GetQuadratic() const { return quadratic; }
    void SetAttenuation(float constant_, float linear_, float quadratic_);

    NiPointer<NiObject> CreateClone(NiCloneMap& copies) const override;
    void Fields(NiStream& stream) override;

protected:
    void CopyMembers(const NiPointLight& original, NiCloneMap& copies);

private:
    float constant = 0, linear = 1, quadratic = 0;
};

// A point light that shines into a cone only: f is multiplied by the cosine to its axis, raised to the exponent.
class NiSpotLight : public NiPointLight {
    NI_CLASS(NiSpotLight, NiPointLight)
    Kind GetKind() const override { return Kind::SPOT; }

    float GetAngle() const { return angle; } // between axis and edge, in radians
    float GetExponent() const { return exponent; }
    void SetAngle(float angle_) { angle = angle_, revision.Raise(); }
    void SetExponent(float exponent_) { exponent = exponent_, revision.Raise(); }

    NiPointer<NiObject> CreateClone(NiCloneMap& copies) const override;
    void Fields(NiStream& stream) override;

protected:
    void CopyMembers(const NiSpotLight& original, NiCloneMap& copies);

private:
    float angle = 0.785398163f, exponent = 1;
};
