#pragma once

#include "engine/animation/NiTimeController.h"
#include "engine/math/NiTransform.h"

#include <vector>

class NiBone;
class NiTriShape;
class NiTriShapeData;

// Skinning on the CPU: deforms its target, an NiTriShape, with bones. It needs no time and no start: the vertices are
// recomputed when the shape is drawn or picked after a bone has moved. The skinned vertices belong to this controller;
// the shape's data stays unchanged, because clones share it.
class NiSkinController : public NiTimeController {
    NI_CLASS(NiSkinController, NiTimeController)

    static constexpr std::uint16_t BENDS_NORMALS = 0x10; // flag; without it they stay as they are

    struct Weight {
        std::uint16_t vertex = 0;
        float weight = 0; // weight that the bones leave over keeps the vertex in the bind pose
    };
    struct Influence {
        NiTransform rest; // bind pose: from the shape's space to the bone's
        std::vector<Weight> weights;
    };

    NiSkinController() = default;
    explicit NiSkinController(std::vector<Influence> influences);
    ~NiSkinController() override;

    int GetBoneCount() const { return static_cast<int>(bones.size()); }
    NiBone* GetBone(int index) const { return bones[static_cast<std::size_t>(index)]; }
    // A bone can be replaced by one of another skeleton. If it is null or gets destroyed, its share of each vertex
    // stays in the bind pose.
    void SetBone(int index, NiBone* bone);

    // The target's data with skinned vertices; null without a target that has data.
    const NiTriShapeData* GetBentData();
    // Encloses the skinned vertices in any pose.
    NiBound ComputeWorldBound() const;

    void Update(float) override {}

    NiPointer<NiObject> CreateClone(NiCloneMap& copies) const override;
    void PostClone(const NiCloneMap& copies) override;
    void Fields(NiStream& stream) override;

protected:
    bool AcceptsTarget(const NiAnimatable& candidate) const override;
    void CopyMembers(const NiSkinController& original, NiCloneMap& copies);

private:
    friend class NiBone;

    NiTriShapeData* GetTargetData() const;
    void OnBoneMoved();
    void Forget(NiBone& bone);
    void Bend(const NiTriShapeData& data);

    std::vector<Influence> influences;
    std::vector<NiBone*> bones; // one for each influence

    bool mustBend = true;
    std::uint32_t shapeRevision = 0;  // of the shape's world transform
    NiPointer<NiTriShapeData> source; // the data that was skinned
    int sourceRevision = -1;
    NiPointer<NiTriShapeData> bent;
};
