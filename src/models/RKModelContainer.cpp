/*
 * Reads a model file, at once or in steps. The first step opens the stream, later ones poll it,
 * and the last takes the model out and drops the stream; Load repeats the step until then. The
 * model goes under a new RKAnimNode, and a camera stored second in the file is kept beside it.
 */
#include "models/RKModelContainer.h"

#include "framework/RKTraceBlock.h"
#include "models/ImageManagerClass.h"
#include "platform/Format.h"
#include "platform/debug/DebugOutput.h"
#include "platform/files/Path.h"

// The stream captures the texture path when it starts, so other loads can change it meanwhile.
bool RKModelContainer::Start(NiTextureMap& textures)
{
    stream = std::make_unique<NiStream>();
    stream->SetTextureMap(&textures);
    if (!texturePath.empty()) {
        NiStream::SetTexturePath(texturePath);
        return stream->StartLoad(fileName);
    }
    // A model without a path of its own would get the textures of the previous model's path, so its own folder goes
    // first.
    const std::string others = NiStream::GetTexturePath();
    // For "a/b.nif" at high detail this is the folder of "a/High/b.nif", searched before the
    // others.
    NiStream::SetTexturePath(std::string(FolderOf(g_kImageManager.FindDetailPath(fileName))) + ";" + others);
    const bool started = stream->StartLoad(fileName);
    NiStream::SetTexturePath(others);
    return started;
}

void RKModelContainer::Load(NiTextureMap& textures)
{
    while (LoadIncrementalStep(textures)) {
    }
}

bool RKModelContainer::LoadIncrementalStep(NiTextureMap& textures)
{
    // A start that returns false goes straight on to the extraction, so such a file is finished in
    // one step.
    if (!stream ? Start(textures) : stream->Poll())
        return true;
    ExtractModel();
    stream = nullptr;
    return false;
}

void RKModelContainer::ExtractModel()
{
    if (stream->GetObjectCount() > 1)
        const RKTraceBlock trace(RKTraceBlock::MODELS,
                                 "RKModelContainer::ExtractModel() expects only one object, others will be ignored.\n");
    NiPointer<NiAVObject> model = NiDynamicCast<NiAVObject>(stream->GetObjectAt(0));
    if (!model) {
        // Reported only when the stream has no error of its own. The root stays null, which tells
        // the caller that there is no model.
        if (stream->GetError().empty())
            DebugOutput(Format("The model file \"%s\" holds no model.\n", fileName.c_str()));
        return;
    }
    // Drops wrappers with a single child: of A > B > "Scene Root" only the last is kept. Without
    // that name, the descent stops at the first object that has no child or several.
    while (model->GetName() != "Scene Root" && model->GetChildren().size() == 1)
        model = model->GetChildren()[0];

    root = new RKAnimNode;
    root->source = std::make_shared<RKAnimNode::Source>(RKAnimNode::Source{fileName, rootNodeName, texturePath});
    root->AttachChild(model);
    root->StripKeyframeData();
    root->Update(0);
    root->UpdateProperties();
    if (!rootNodeName.empty())
        root->SetRootNode(rootNodeName.c_str());

    camera = NiDynamicCast<NiCamera>(stream->GetObjectAt(1));
    if (!camera)
        return;
    // The camera is kept apart from its parents in the file, so its world placement becomes its
    // own.
    camera->SetTranslation(camera->GetWorldLocation());
    camera->SetRotation({camera->GetWorldDirection(), camera->GetWorldUp(), camera->GetWorldRight()});
}
