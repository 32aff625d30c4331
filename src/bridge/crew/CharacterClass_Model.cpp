/*
 * Builds a character's visible model from a body and a separate head. BuildModel copies the body,
 * merges the head's bones and skinned shapes into its skeleton, adds shading and a light rig, and
 * passes the result to SetNiObject, which looks up the head bone again. The other methods change
 * or read the finished model. Without a model, head height and world location are zero.
 */
#include "bridge/crew/CharacterClass.h"

#include "bridge/crew/RotateBonesController.h"
#include "engine/animation/NiSkinController.h"
#include "engine/objects/NiStream.h"
#include "engine/scene/NiBone.h"
#include "engine/scene/NiLight.h"
#include "models/ModelTree.h"
#include "models/RKModelManager.h"

namespace character_model {

constexpr char HEAD_BONE[] = "Bip01 Head", HEAD_TEXTURE[] = "head.tga";

// -- Putting a head on a body -----------------------------------------------------------------------------------------

// Moves a node of the head under the body's node that is named like its parent.
static void Transplant(RKAnimNode& body, NiAVObject& node)
{
    // A node whose parent has no namesake in the body stays where it is.
    if (NiNode* parent = node.GetParent() ? body.FindNode(node.GetParent()->GetName().c_str()) : nullptr)
        parent->AttachChild(&node);
}

// Gives the parent of the first bone met in the tree, which is where the skeleton hangs and where
// a skinned shape can be placed beside it.
static NiNode* FindSkeletonParent(RKAnimNode& body)
{
    NiNode* parent = nullptr;
    ForEachObject(&body, [&parent](NiAVObject& part) {
        if (!parent && NiDynamicCast<NiBone>(&part))
            parent = part.GetParent();
    });
    return parent;
}

// Binds a skinned shape of the head to the body's bones.
static void MergeSkin(RKAnimNode& body, NiAVObject& shape, NiSkinController& skin)
{
    // Where the body has a bone of the same name, the skin is bound to that one, so the head
    // follows the body's animation. A bone the body lacks is moved over instead and the skin keeps
    // its binding to it.
    for (int i = 0; i < skin.GetBoneCount(); ++i) {
        NiBone* const bone = skin.GetBone(i);
        if (auto* own = bone ? NiDynamicCast<NiBone>(body.GetObjectByName(bone->GetName())) : nullptr)
            skin.SetBone(i, own);
        else if (bone)
            Transplant(body, *bone);
    }
    const auto* texture = shape.GetProperty<NiTextureProperty>();
    if (NiImage* image = texture ? texture->GetImage() : nullptr;
        image && image->GetFileName().find(HEAD_TEXTURE) != std::string::npos)
        ReplaceTextureInTree(&body, image, HEAD_TEXTURE);
    if (NiNode* parent = FindSkeletonParent(body))
        parent->AttachChild(&shape);
}

static void MergeHead(RKAnimNode& body, NiAVObject& head)
{
    std::vector<NiPointer<NiAVObject>> parts; // listed first, for they leave the tree
    ForEachObject(&head, [&parts](NiAVObject& part) { parts.emplace_back(&part); });
    // Skinned parts are merged whole. Of the rest, only animated nodes whose names the body lacks
    // are moved, so no bone appears twice; other parts stay behind with the head model.
    for (const NiPointer<NiAVObject>& part : parts) {
        if (auto* skin = part->FindController<NiSkinController>())
            MergeSkin(body, *part, *skin);
        else if (part->FindController<NiKeyframeController>() && NiDynamicCast<NiNode>(part.Get()) &&
                 !body.FindNode(part->GetName().c_str()))
            Transplant(body, *part);
    }
}

// -- Shading ----------------------------------------------------------------------------------------------------------

static void SetRenderProperties(RKAnimNode& body)
{
    auto* material = new NiMaterialProperty;
    material->ambient = material->diffuse = material->specular = NiColor::WHITE;
    body.AttachProperty(material);
    body.AttachProperty(new NiVertexColorProperty);
    body.AttachProperty(new NiTextureModeProperty);
    auto* specular = new NiSpecularProperty;
    // The property is attached in order to switch highlights off for the whole body.
    specular->SetSpecular(false);
    body.AttachProperty(specular);
    ForEachObject(&body, [](NiAVObject& part) {
        if (auto* skin = part.FindController<NiSkinController>())
            skin->SetFlags(skin->GetFlags() | NiSkinController::BENDS_NORMALS);
    });
}

// Each character carries a light rig of its own, which moves and turns with the skeleton's root.
static void AttachLightRig(RKAnimNode& body)
{
    constexpr char file[] = "data/Models/Characters/character_lighting.NIF";
    NiNode* const root = body.GetRootNode();
    NiStream stream;
    if (!root || !stream.Load(file))
        return;
    // World transforms are only current after an update, and the next step reads the root's.
    body.Update(0);
    auto* rig = new NiNode;
    // The inverse cancels the root's present transform, so the rig starts at the world origin
    // without rotation and the lights keep the places given in their file. From then on they
    // follow the root.
    rig->SetLocal(root->GetWorld().Inverse());
    root->AttachChild(rig);
    for (int i = 0; i < stream.GetObjectCount(); ++i)
        rig->AttachChild(NiDynamicCast<NiAVObject>(stream.GetObjectAt(i)));
    ForEachObject(rig, [&body](NiAVObject& part) {
        // A light acts on the nodes attached to it, so this rig lights its own body and not the
        // neighbours.
        if (auto* light = NiDynamicCast<NiLight>(&part))
            light->AttachAffectedNode(&body);
    });
}

} // namespace character_model

RKAnimNode* CharacterClass::GetModel() const { return NiDynamicCast<RKAnimNode>(GetNiObject()); }

void CharacterClass::BuildModel()
{
    using namespace character_model;
    // Without a body the method ends here and the present model stays. A missing head is
    // tolerated, and the body is used as it is.
    const NiPointer<RKAnimNode> body = g_kModelManager.CopyModel(bodyModelFile.Get());
    if (!body)
        return;
    if (const NiPointer<RKAnimNode> headModel = g_kModelManager.CloneModel(headModelFile.Get()))
        MergeHead(*body, *headModel);

    const NiPointer<RotateBonesController> fidgeting = new RotateBonesController;
    fidgeting->SetTarget(body);
    fidgeting->StartNow();
    SetRenderProperties(*body);
    AttachLightRig(*body);
    // This comes last because SetNiObject searches for the head bone, which may have arrived with
    // the head model.
    SetNiObject(body);
}

void CharacterClass::SetNiObject(NiAVObject* newModel)
{
    ObjectClass::SetNiObject(newModel);
    // The head is remembered here for the camera code and GetHeadHeight, so a model must be
    // changed through this method or the pointer goes stale.
    head = newModel ? newModel->GetObjectByName(character_model::HEAD_BONE) : nullptr;
}

void CharacterClass::ReplaceBodyAndHead(const char* bodyTexture, const char* headTexture)
{
    ReplaceTexture(bodyTexture, "body.tga");
    headTextureFile = headTexture;
    // Build starts the face afresh, so images and expressions added earlier are gone and have to
    // be added again.
    face.Build(GetAnimNode(), headTextureFile.Get());
}

void CharacterClass::MorphBody(float scale, const char* boneName)
{
    RKAnimNode* const model = GetModel();
    // No bone name means the head.
    if (NiNode* bone = model ? model->FindNode(boneName ? boneName : character_model::HEAD_BONE) : nullptr)
        bone->SetScale(scale);
}

float CharacterClass::GetHeadHeight() const { return head ? head->GetWorld().translation.z : 0; }

RKPoint3 CharacterClass::GetWorldLocation() const
{
    RKAnimNode* const model = GetModel();
    const NiNode* root = model ? model->GetRootNode() : nullptr;
    return root ? root->GetWorld().translation : NiPoint3();
}
