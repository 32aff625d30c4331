/*
 * Ties the managers to the life of the program: the animation table is set at the start, textures
 * are uploaded during updates, and the caches are emptied at the end.
 */
#include "models/ModelsModule.h"

#include "engine/renderer/NiRenderer.h"
#include "models/ImageManagerClass.h"
#include "models/RKModelManager.h"
#include "models/animation/RKAnimationManagerClass.h"
#include "platform/HeapReserve.h"

ModelsModule& ModelsModule::Get()
{
    static ModelsModule module;
    return module;
}

void ModelsModule::Initialize() { AnimationTable::Set(&g_kAnimationManager); }

void ModelsModule::Update()
{
    // A driver that draws in software takes a texture's memory from the heap.
    if (NiRenderer* const renderer = NiRenderer::GetCurrent(); renderer && HeapReserve::IsReady())
        g_kModelManager.UploadTextures(*renderer);
}

void ModelsModule::Purge() { g_kModelManager.Purge(); }

void ModelsModule::Terminate()
{
    // Withdrawn first, so that nobody finds the table while its animations are being freed.
    AnimationTable::Set(nullptr);
    g_kAnimationManager.ClearAnimations();
    g_kModelManager.FreeAllModels();
    g_kImageManager.FreeAll();
}
