#include "world/objects/DamageableObject.h"

#include "framework/objects/Record.h"
#include "geometry/ClosedHull.h"
#include "geometry/MergeModelShapes.h"
#include "models/RKModelManager.h"

void DamageableObject::Update(float time)
{
    contacts.swap(responded);
    responded.clear();
    PhysicsObjectClass::Update(time);
}

namespace {

// The trees hang on the shared model, so this is done once for each file.
void PrepareHull(RKAnimNode& model)
{
    constexpr int leafSize = 8;

    if (OBBModel::HasOBBTrees(&model))
        return;
    const NiPointer<NiAVObject> first = model.GetChildAt(0);
    const NiPointer<NiNode> merged = first ? MergeModelShapes(*first) : nullptr;
    if (merged && merged->GetChildCount() > 0) { // else it has no textures, and stays as it is
        model.DetachChild(first);
        model.AttachChild(merged, true);
    }
    model.Update(0);
    const NiPointer<OBBModel> trees = new OBBModel(&model, leafSize);
}

} // namespace

void DamageableObject::SetupModel(const char* modelFile)
{
    modelName = modelFile;
    RKAnimNode* const shared = modelName ? g_kModelManager.GetModel(modelName->c_str()) : nullptr;
    if (!shared)
        return;
    PrepareHull(*shared);
    const NiPointer<RKAnimNode> model = g_kModelManager.CloneModel(modelName->c_str());
    SetNiObject(model);
    model->Update(0);
    obbModel = new OBBModel(model, 0);
    hull = std::make_unique<ClosedHull>(*obbModel);
}

bool DamageableObject::PickSegment(const NiPoint3& start, const NiPoint3& offset, NiPick& pick)
{
    return obbModel ? obbModel->PickSegment(start, offset, pick) : PhysicsObjectClass::PickSegment(start, offset, pick);
}

bool DamageableObject::PickRay(const NiPoint3& origin, const NiPoint3& direction, NiPick& pick)
{
    return obbModel ? obbModel->PickRay(origin, direction, pick) : PhysicsObjectClass::PickRay(origin, direction, pick);
}

void DamageableObject::Fields(Record& record)
{
    const auto idList = [&record](std::vector<std::int32_t>& ids) {
        record.List(ids, [&record](std::int32_t& id) { record.Values(id); }, 4);
    };
    PhysicsObjectClass::Fields(record);
    record.TextOrNull(modelName);
    idList(responded);
    idList(exclusions);
    record.Values(collisionsOn, collisionTreeDepth);
    if (record.IsLoading())
        SetupModel(GetModelName());
}
