#pragma once

#include "engine/images/NiImage.h"
#include "engine/scene/NiCamera.h"
#include "framework/ProgramConstants.h"
#include "ui/controls/RKIconPoly.h"
#include "ui/drawing/RKIconGroup.h"
#include "ui/drawing/RKIconGroupLoader.h"

#include <string>
#include <vector>

// Owns the interface's icon groups and textures, knows the screen size, and draws the interface.
//
// Content registers a loader for each icon group; the group is loaded on first use. Positions and sizes in the
// interface are fractions of the screen, sizes of icons are pixels; the screen size here is the only one that converts
// between them.
class RKIconManager {
public:
    static constexpr NiRTTI ms_RTTI{"RKIconManager", nullptr};

    // -- Groups -------------------------------------------------------------------------------------------------------
    void RegisterIconGroup(const char* name, const char* module, const char* function); // of one name the first counts
    RKIconGroup* CreateIconGroup(const char* name) { return new RKIconGroup(name); }    // listed nowhere yet
    void AddIconGroup(RKIconGroup* group); // when there is one of that name already, nothing happens
    // Null for a name without a loader, whether or not there is such a group.
    RKIconGroup* GetIconGroup(const char* name);
    // Forgets loader and group. Users of the group, such as a paragraph with its font, keep it alive. False if there is
    // none.
    bool DeleteIconGroup(const char* name);
    void Purge();            // drops the groups that nobody uses; they are loaded again when asked for
    void ReloadIconGroups(); // after a change of the screen: takes over its size, loads all groups, lays everything out

    // -- Screen -------------------------------------------------------------------------------------------------------
    // The camera through which the interface is drawn: it covers the camera's viewport. Null changes the scale alone.
    void SetDisplayInfo(NiCamera* camera, float scale = 1);
    NiCamera* GetCamera() const { return camera; }
    void SetCamera(NiCamera* newCamera) { camera = newCamera; } // and nothing else
    float GetScreenWidth() const { return screenWidth; }        // in pixels; 0 until a camera is set
    float GetScreenHeight() const { return screenHeight; }
    float GetScale() const { return scale; } // of all icons and letters
    void SetScreenWidth(float pixels) { screenWidth = pixels; }
    void SetScreenHeight(float pixels) { screenHeight = pixels; }
    void SetScale(float factor) { scale = factor; }

    float ToScreenWidth(float pixels) const { return screenWidth > 0 ? scale * pixels / screenWidth : 0; }
    float ToScreenHeight(float pixels) const { return screenHeight > 0 ? scale * pixels / screenHeight : 0; }

    // By how many pixels quads are moved so that pixels of textures meet pixels of the screen.
    float GetPixelCenterAdj() const { return pixelCenterAdjustment; }
    void SetPixelCenterAdj(float pixels);
    NiPoint2 GetAdjustment() const { return adjustment; } // the same in fractions of the screen

    // -- Quads and drawing --------------------------------------------------------------------------------------------
    // A quad with the icon, at this place on the screen, in a batch of the list. Null when there is no icon, list or
    // screen. `shown` tells how much of the icon fills the quad, across and down: less than 1 cuts it, more repeats its
    // texture.
    std::unique_ptr<RKIconPoly> CreateIconPoly(RKIconBatchList* batches, const RKIconLocation* icon, const RKRect& rect,
                                               const NiColorA& color = NiColorA::WHITE,
                                               IconClamp clamp = IconClamp::NONE, NiPoint2 shown = {1, 1}) const;
    void Draw(); // the whole interface, over what the frame shows already

    // -- For groups ---------------------------------------------------------------------------------------------------
    NiImage* GetTexture(const char* file, bool mipMaps); // each file is read once, or told once to be missing
    void Unlist(const RKIconGroup& group) { std::erase(groups, &group); }

    void Clear();     // at the program's end
    void ForgetAll(); // after a load that failed: the start-up scripts register everything again

private:
    RKIconGroup* FindGroup(std::string_view name) const;
    void SetScreenSize(int width, int height);

    std::vector<RKIconGroupLoader> loaders;
    std::vector<RKIconGroup*> groups; // which hold themselves
    NiTextureMap textures;
    NiPointer<NiCamera> camera;
    float scale = 0, screenWidth = 0, screenHeight = 0;
    float pixelCenterAdjustment = RKIM_DEFAULT_PIXEL_CENTER_ADJUSTMENT;
    NiPoint2 adjustment;
};

extern RKIconManager& g_kIconManager;
