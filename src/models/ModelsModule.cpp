#include "models/ModelsModule.h"

#include "engine/renderer/NiRenderer.h"
#include "models/ImageManagerClass.h"
#include "models/RKModelManager.h"
#include "models/animation/RKAnimationManagerClass.h"

ModelsModule& ModelsModule::Get()
{
    static ModelsModule module;
    return module;
}

void ModelsModule::Initialize() { AnimationTable::Set(&g_kAnimationManager); }

void ModelsModule::Update()
{
    if (NiRenderer* const renderer = NiRenderer::GetCurrent())
        g_kModelManager.UploadTextures(*renderer);
}

void ModelsModule::Purge() { g_kModelManager.Purge(); }

void ModelsModule::Terminate()
{
    AnimationTable::Set(nullptr);
    g_kAnimationManager.ClearAnimations();
    g_kModelManager.FreeAllModels();
    g_kImageManager.FreeAll();
}
