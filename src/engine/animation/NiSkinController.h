#pragma once

#include "engine/animation/NiTimeController.h"
#include "engine/math/NiTransform.h"

#include <vector>

class NiBone;
class NiTriShape;
class NiTriShapeData;

// Bends its target, an NiTriShape, with bones. It needs no time and no start: the vertices are worked out when the
// shape is drawn or picked after one of the bones has moved. They are this skin's own; the shape's data stays as it is,
// for clones share it.
class NiSkinController : public NiTimeController {
    NI_CLASS(NiSkinController, NiTimeController)

    static constexpr std::uint16_t BENDS_NORMALS = 0x10; // flag; without it they stay as they are

    struct Weight {
        std::uint16_t vertex = 0;
        float weight = 0; // what all bones leave of 1 holds the vertex where the shape has it
    };
    struct Influence {
        NiTransform rest; // from the shape's space to the bone's, as both stood when the skin was made
        std::vector<Weight> weights;
    };

    NiSkinController() = default;
    explicit NiSkinController(std::vector<Influence> influences);
    ~NiSkinController() override;

    int GetBoneCount() const { return static_cast<int>(bones.size()); }
    NiBone* GetBone(int index) const { return bones[static_cast<std::size_t>(index)]; }
    // A bone can be replaced by that of another skeleton. Without one (null), or when it is destroyed, its share of the
    // vertices stays as the shape has it.
    void SetBone(int index, NiBone* bone);

    // The target's data with bent vertices; null without a target that has data.
    const NiTriShapeData* GetBentData();
    // Holds the bent vertices wherever the bones stand.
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
    NiPointer<NiTriShapeData> source; // what was bent
    int sourceRevision = -1;
    NiPointer<NiTriShapeData> bent;
};
