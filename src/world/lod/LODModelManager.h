#pragma once

#include "world/lod/LODModel.h"

#include <map>
#include <string>

class RKFileStream;

// The level-of-detail models by name, and the graphics options that apply to all of them.
//
// A model stays from `Create` until a `Purge` finds it unreferenced, which it is after its last instance has gone. The
// end of a game and every load empty the manager, so scripts ask `Contains` each time they need a model.
class LODModelManager {
public:
    static constexpr NiRTTI ms_RTTI{"LODModelManager"};

    // -- Models -------------------------------------------------------------------------------------------------------
    // A model without levels; null for no name. It replaces one of the same name, which lives on for its instances.
    LODModel* Create(const char* name, const LODModel::Settings& settings = {});
    bool Contains(const char* name) const { return Find(name); }
    LODModel* GetModel(const char* name); // marks it as referenced; null when there is none
    bool PrepareNextLevel();              // of any model; see LODModel
    void Unrefer(const char* name);
    void Purge();     // drops the unreferenced models, then the files that nothing else needs
    void ForgetAll(); // the same for all models

    // -- Graphics options ---------------------------------------------------------------------------------------------
    bool AreGlowMapsEnabled() const { return glowMaps; }
    void SetGlowMapsEnabled(bool on); // also changes the objects that exist
    bool AreSpecularMapsEnabled() const { return NiHighlightProperty::areShown; }
    void SetSpecularMapsEnabled(bool on) { NiHighlightProperty::areShown = on; }
    bool IsMotionBlurEnabled() const { return motionBlur; }
    void SetMotionBlurEnabled(bool on) { motionBlur = on; }
    std::int32_t GetDropLODLevel() const { return dropLODLevel; } // new instances skip so many of the finest levels
    void SetDropLODLevel(std::int32_t level) { dropLODLevel = level; }

    // -- Saved games: the models, not the options ---------------------------------------------------------------------
    bool Save(RKFileStream& stream) const;
    bool Load(RKFileStream& stream);

private:
    LODModel* Find(const char* name) const;

    std::map<std::string, NiPointer<LODModel>, std::less<>> models;
    bool glowMaps = true, motionBlur = true;
    std::int32_t dropLODLevel = 0;
};

extern LODModelManager& g_kLODModelManager;
