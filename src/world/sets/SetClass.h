#pragma once

#include "engine/math/NiColor.h"
#include "engine/scene/NiNode.h"
#include "engine/scene/NiPick.h"
#include "framework/events/RKEventHandlerObject.h"
#include "framework/texts/OptionalText.h"
#include "framework/texts/RKString.h"
#include "world/objects/BaseObjectClass.h"
#include "world/sets/ClassObjectLists.h"
#include "world/sets/DistanceModifierList.h"

#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>

class Backdrop;
class CameraObjectClass;
struct DepthPass;
struct NiViewport;
class GlowAccumulator;
class LightObjectClass;
class NiCamera;
class NiFogProperty;
class NiRenderer;
class NiWireframeProperty;
class ObjectClass;
class ProximityManager;
class StarSphere;

// A scene with its own objects, cameras, lights and sky: a region of space, the bridge, the warp tunnel.
//
// The set owns its members and finds them by name, by ID and by class; names are unique. Adding takes a member out of
// its old set. Removing hands it back to the caller; deleting sends it ET_DELETE_OBJECT_PUBLIC, so that it dies after
// it has got ET_EXITED_SET.
//
// Objects that are added while the set updates are deferred: they are updated in the same pass, after all others, and
// can be found when it ends.
class SetClass : public RKEventHandlerObject {
    RK_CLASS(SetClass, RKEventHandlerObject, CT_SET, Creatable{}, OwnHandlers{})

    explicit SetClass(std::int32_t id = 0);
    ~SetClass() override;

    // -- Names --------------------------------------------------------------------------------------------------------
    const char* GetName() const { return ownName.Get(); }
    void SetName(const char* newName);
    const RKString& GetDisplayName() const { return displayName; }
    // What the player calls a set of that name. A number at its end need not stand in the texts.
    static RKString MakeDisplayName(const char* setName);
    const char* GetRegionModule() const { return regionModule.Get(); } // the script that built it
    void SetRegionModule(const char* module) { regionModule = module; }
    // Negative: the other name sorts before this one's; positive: behind it.
    virtual int CompareName(const char* other) const;

    // -- Objects ------------------------------------------------------------------------------------------------------
    // False, with nothing changed, for a name that is taken. Without a name the object loses the one it had.
    virtual bool AddObjectToSet(BaseObjectClass* object, const char* objectName);
    BaseObjectClass* RemoveObjectFromSet(const char* objectName); // null when it is not in here
    virtual BaseObjectClass* RemoveObjectByID(std::int32_t id);
    void DeleteObjectFromSet(const char* objectName);
    virtual void DeleteObjectByID(std::int32_t id);

    BaseObjectClass* GetObject(std::string_view objectName) const; // no camera or light
    BaseObjectClass* GetObjectByID(std::int32_t id) const;
    const MemberList& GetObjects() const { return lists[OBJECT]; }
    // Round and round by rising ID; from an object that is not in here to the first, or the last one.
    BaseObjectClass* GetFirstObject() const { return lists[OBJECT].First(); }
    BaseObjectClass* GetNextObject(const BaseObjectClass* object) const;
    BaseObjectClass* GetPreviousObject(const BaseObjectClass* object) const;

    // -- Members by class: objects, cameras and lights ----------------------------------------------------------------
    const ClassObjectLists& GetClassObjectLists() const { return classObjects; }
    template <class T> MembersOf<T> GetClassObjects() const
    {
        return MembersOf<T>(classObjects.FindClassEntry(T::ms_RTTI.type));
    }
    BaseObjectClass* GetClassObjectByID(std::int32_t type, std::int32_t id) const
    {
        return classObjects.FindObject(type, id);
    }
    BaseObjectClass* GetClassObjectByName(std::int32_t type, std::string_view memberName) const;
    template <class T> T* GetClassObjectByID(std::int32_t id) const
    {
        return static_cast<T*>(GetClassObjectByID(T::ms_RTTI.type, id));
    }
    template <class T> T* GetClassObjectByName(std::string_view memberName) const
    {
        return static_cast<T*>(GetClassObjectByName(T::ms_RTTI.type, memberName));
    }

    // -- Cameras ------------------------------------------------------------------------------------------------------
    bool AddCameraToSet(CameraObjectClass* camera, const char* cameraName); // the first one becomes the active one
    bool CreateCamera(float x, float y, float z, float yaw, float upX, float upY, float upZ, const char* cameraName);
    CameraObjectClass* GetCamera(std::string_view cameraName) const;
    CameraObjectClass* RemoveCameraFromSet(const char* cameraName); // the active one hands over to another
    void DeleteCameraFromSet(const char* cameraName);
    bool SetActiveCamera(const char* cameraName); // false only for a name that nobody here has
    CameraObjectClass* GetActiveCamera() const;
    NiCamera* GetActiveNiCamera() const;
    // The camera that this set shows on a view screen; null for none.
    virtual CameraObjectClass* GetShownCamera() const { return nullptr; }

    // -- Lights -------------------------------------------------------------------------------------------------------
    bool AddLightToSet(LightObjectClass* light, const char* lightName);
    bool CreateAmbientLight(float r, float g, float b, float intensity, const char* lightName);
    bool CreateDirectionalLight(float r, float g, float b, float intensity, float x, float y, float z,
                                const char* lightName);
    LightObjectClass* GetLight(std::string_view lightName) const;
    LightObjectClass* GetLightByID(std::int32_t id) const;
    void DeleteLightFromSet(const char* lightName); // at once
    void DeleteLightByID(std::int32_t id);

    // -- The sky ------------------------------------------------------------------------------------------------------
    bool AddBackdropToSet(Backdrop* backdrop, const char* backdropName);
    bool RemoveBackdropFromSet(Backdrop* backdrop);
    static void MoveNodeEarlier(BaseObjectClass& object); // among those that hang beside it: drawn before its neighbour
    static void MoveNodeLater(BaseObjectClass& object);

    // A model around everything, for interiors: one a set. It is an object named "BackgroundModel".
    bool SetBackgroundModel(const char* modelFile, float x = 0, float y = 0, float z = 0);
    bool RemoveBackgroundModel();

    // -- Look ---------------------------------------------------------------------------------------------------------
    void SetWireframe(bool on);
    bool IsWireframe() const;
    void SetSceneFlag(bool fog);
    void SetSceneValues(const NiColor& color);                            // of fog and empty space
    void SetGlowIntensity(float intensity) { glowIntensity = intensity; } // 0: no glow
    // A light of more than a single member has changed: the next draw refreshes those of the whole scene.
    void MarkLightsDirty() { lightsDirty = true; }

    // Glow, for all sets. The renderer and the scripts are asked once.
    static bool CanGlowBeEnabled();
    static void SetGlowEnabled(bool on);
    static bool IsGlowEnabled() { return glowEnabled; }
    static void ResetGlow(NiRenderer* renderer); // when the renderer goes (null) or was recreated

    // -- Update -------------------------------------------------------------------------------------------------------
    virtual void Update(float time); // by the set manager, with the game time in seconds
    void SetUpdateEnabled(bool on) { updateEnabled = on; }
    void SetUpdateTimes(float time);             // spreads what falls due over the next second
    bool IsRendered() const { return rendered; } // shown at the moment, itself or on the view screen
    void CalcIsRendered();

    // -- Queries ------------------------------------------------------------------------------------------------------
    // A pick visits the objects by rising ID; each call returns the next one that the ray hits. Finish it at once,
    // because the next pick replaces it. Coarse picks test bounding spheres.
    void StartPick(float x, float y, bool coarse = true); // fractions of the view, y from the top
    void SetPickRay(const NiPoint3& origin, const NiPoint3& direction, bool coarse);
    BaseObjectClass* GetPickedObject() { return GetNextPickCandidate(nullptr); }
    BaseObjectClass* GetNextPickCandidate(NiPickRecord* record);

    float GetDotProductToObject(const BaseObjectClass* object) const; // 1: straight ahead of the camera, -1: behind it
    float GetDotProductToVector(float x, float y, float z);
    void LookAtObject(const BaseObjectClass* object); // turns the active camera within a second

    bool IsLocationEmpty(const NiPoint3& location, float radius, bool ignoreNebulae = false) const;
    // What this one may aim at, or anybody (null); by rising ID.
    std::vector<ObjectClass*> GetTargetableObjects(const ObjectClass* whose = nullptr, bool liveOnly = true) const;
    float GetModifiedDistance(const NiPoint3& from, const NiPoint3& to) const
    {
        return distanceModifiers.GetModifiedDistance(from, to);
    }
    void AppendNode(std::shared_ptr<const VolumeShape> modifier) { distanceModifiers.AppendNode(std::move(modifier)); }
    void RemoveNode(const VolumeShape* modifier) { distanceModifiers.RemoveNode(modifier); }

    ProximityManager* GetProximityManager() const { return proximityManager.get(); }
    void SetProximityManagerActive(bool on);

    // -- Drawing ------------------------------------------------------------------------------------------------------
    virtual void Render(); // through the active camera
    // `clearColor` clears the camera's viewport. Without it, what was drawn before stays behind the scene.
    virtual void RenderFromCamera(NiCamera* camera, bool clearColor, bool present, bool drawInterface);
    // What is seen from that ship of this set through windows, which are parts of the camera's view: the sky and all
    // other objects, but neither glow nor effects, as this comes on top of the main view.
    void RenderOutside(NiCamera& camera, std::span<const NiViewport> windows, const ObjectClass& ship);
    // Far and near objects may be drawn in separate passes, each with its own depth range.
    static bool GetSplitLargeZRenders() { return splitLargeZRenders; }
    static void SetSplitLargeZRenders(bool on) { splitLargeZRenders = on; }

    // Drawn in this order. Backdrops and foreground stay around the camera wherever it goes.
    NiNode* GetBackdropRoot() const { return roots[BACKDROP]; }
    NiNode* GetSceneRoot() const { return roots[SCENE]; }
    NiNode* GetEffectRoot() const { return roots[EFFECT]; }
    NiNode* GetForegroundRoot() const { return roots[FOREGROUND]; }

    ObjectClass* GetNebula() const; // the last one added; null for none

    MembersOf<CameraObjectClass> GetCameras() const { return MembersOf<CameraObjectClass>(lists[CAMERA]); }
    MembersOf<LightObjectClass> GetLights() const { return MembersOf<LightObjectClass>(lists[LIGHT]); }

    // -- Saved games --------------------------------------------------------------------------------------------------
    void Fields(Record& record) override;
    virtual void PostLoad();    // after the fix-up, when the sounds play again: the members enter the scene
    void DeleteMembersAtOnce(); // without the events that announce it

protected:
    void DisableSplitRenders() { splitEnabled = false; }
    void UpdateSceneIfDirty(); // so that new members are drawn in their places, also in a pause

private:
    friend class BaseObjectClass;
    using Membership = BaseObjectClass::Membership;
    using enum BaseObjectClass::Membership;

    // _Members
    BaseObjectClass* FindMember(std::string_view memberName) const;
    BaseObjectClass* FindMember(std::string_view memberName, Membership in) const;
    static bool IsSavedWithSet(const BaseObjectClass& object);
    static ObjectClass* BuildBackgroundModel(const char* modelFile);
    bool IsNameTaken(const char* memberName) const { return memberName && FindMember(memberName); }
    bool Enter(BaseObjectClass& member, const char* memberName, Membership as);
    void Leave(BaseObjectClass& member);
    void Expel(BaseObjectClass& member);
    void Strike(BaseObjectClass& dying);
    void RenameObject(BaseObjectClass& member, const char* newName);
    void ForgetName(const BaseObjectClass& member);
    void TakeFromScene(NiNode& node);
    void ShowBackdropRoot();

    // _Look
    void MakeActive(CameraObjectClass& camera);
    CameraObjectClass* TakeOut(CameraObjectClass* camera);

    // _Draw
    void PrepareForCamera(NiCamera& camera);
    float HideInFog(const NiCamera& camera, std::uint32_t mark);
    std::span<const DepthPass> PlanPasses(const NiCamera& camera, std::uint32_t mark, float limit);
    void MakeGlowImage(NiCamera& camera, std::span<const DepthPass> passes);
    void DrawPasses(NiCamera& camera, std::span<const DepthPass> passes, bool clearColor);

    // _Saved
    void BackgroundModelFields(Record& record);
    void BackgroundTransformFields(Record& record);
    void ProximityManagerFields(Record& record);
    void ActiveCameraFields(Record& record);
    std::vector<BaseObjectClass*> GetSavedMembers(Membership kind) const;
    bool SaveMembers(RKFileStream& stream) const;
    bool LoadMembers(RKFileStream& stream);
    template <class T> bool LoadCountedMembers(RKFileStream& stream, Membership kind);
    template <class T> bool LoadMember(RKFileStream& stream, Membership kind);
    void Adopt(BaseObjectClass& member, Membership kind);
    void RestoreObject(BaseObjectClass& object);

    // _Update
    void UpdateObjects(float time);
    void UpdateOthers(Membership kind, float time);
    void MergePendingObjects();
    void UpdateEngineSounds();
    void StopEngineSounds();

    enum Root { BACKDROP, SCENE, EFFECT, FOREGROUND, ROOTS };
    NiPointer<NiNode> topRoot;
    NiPointer<NiNode> roots[ROOTS];
    NiPointer<NiWireframeProperty> wireframe;
    NiPointer<NiFogProperty> fog;

    OptionalText ownName, regionModule, backgroundModel;
    RKString displayName;

    struct TextHash {
        using is_transparent = void;
        std::size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
    };
    std::unordered_map<std::string, BaseObjectClass*, TextHash, std::equal_to<>> names;
    ClassObjectLists classObjects;
    MemberList lists[MEMBERSHIPS];
    bool defersAdds = false; // while objects are updated, new ones go into the list of those that wait

    float updateInterval = 0.001f, lastUpdateTime; // seconds
    bool updateEnabled = true, rendered = false;
    bool sceneRootDirty = true, propertiesDirty = true, lightsDirty = true;

    struct EngineSound {
        std::int32_t shipID, handle;
    };
    static constexpr std::size_t MOST_ENGINE_SOUNDS = 4;
    std::vector<EngineSound> engineSounds;

    NiPick pick;
    NiPoint3 pickOrigin, pickDirection;
    int pickIndex = 0;
    bool pickActive = false;

    DistanceModifierList distanceModifiers;
    std::unique_ptr<ProximityManager> proximityManager;
    ObjRef<ObjectClass> nebula;
    ObjRef<StarSphere> starSphere;

    NiColor backgroundColor;
    float glowIntensity = 0.7f;
    float splitDistance = 200;
    bool splitEnabled = true;

    static inline bool splitLargeZRenders = true;
    static inline bool glowEnabled = false;
    static inline std::optional<bool> canGlow; // nothing: not asked yet
    static NiPointer<GlowAccumulator> glowImage;

    static constexpr char BACKGROUND_MODEL[] = "BackgroundModel"; // its object's name
};
