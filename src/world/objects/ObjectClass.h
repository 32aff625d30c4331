#pragma once

#include "world/objects/BaseObjectClass.h"

#include <string>
#include <vector>

class LightObjectClass;
class NiGeometry;
class NiLight;
class NiPick;
struct RKColorA;
class SceneFog;

struct BoundingBox { // along the world's axes
    NiPoint3 minimum, maximum;
};

// An object with a model: everything that can be seen, picked, lit, scanned, hailed or targeted.
//
// Lower layers learn what they need about derived classes through the virtual functions below, whose defaults suit a
// plain object.
class ObjectClass : public BaseObjectClass {
    RK_CLASS(ObjectClass, BaseObjectClass, CT_OBJECT, Creatable{}, OwnHandlers{}, ClassFlags{KEPT_IN_CLASS_LISTS})

    // Two objects are tested against each other when one collides with a group of which the other is a member.
    enum CollisionFlags : std::uint8_t {
        CFB_NO_COLLISIONS = 0,
        CFB_IN_PROXIMITY_MANAGER = 1,
        CFB_MEMBER_GROUP_1 = 2,
        CFB_COLLIDES_WITH_GROUP_1 = 4,
        CFB_MEMBER_GROUP_2 = 8,
        CFB_COLLIDES_WITH_GROUP_2 = 16,
        CFB_MEMBER_GROUP_3 = 32,
        CFB_COLLIDES_WITH_GROUP_3 = 64,
        CFB_MEMBER_MASK = 42,
        CFB_COLLISION_MASK = 84,
        CFB_DEFAULTS = 127,
    };

    explicit ObjectClass(std::int32_t id = 0) : BaseObjectClass(id) {}
    explicit ObjectClass(NiAVObject* model) : BaseObjectClass(model) {}
    ~ObjectClass() override;

    void Update(float time) override;

    // -- Queries ------------------------------------------------------------------------------------------------------
    virtual bool IsTargetable() const { return false; }
    virtual bool CanTargetObject(const ObjectClass* /*other*/) const { return false; }
    virtual bool IsDeadOrDying() const { return false; }
    virtual bool IsPlayerShip() const { return false; }
    virtual bool IsWarping() const { return false; }
    virtual bool IsObjectKnown(const ObjectClass& /*other*/) const { return true; } // identified by its sensors
    virtual bool IsNavPoint() const { return false; }
    virtual bool IsSaved() const { return true; } // with its set
    virtual float GetAtmosphereRadius() const { return 0; }
    virtual const char* GetEngineSound() const { return nullptr; } // heard near the camera while the object lives
    virtual SceneFog* GetSceneFog() { return nullptr; } // an object that fills its set with fog returns itself
    // Asked of nebulae. A line segment that starts inside one enters it at its start.
    virtual bool IsObjectInNebula(const ObjectClass* /*other*/) const { return false; }
    virtual std::optional<NiPoint3> FindLineEntry(const NiPoint3& /*start*/, const NiPoint3& /*end*/) const
    {
        return {};
    }
    // What a nebula or planet does to a ship within it. The ship asks when it receives ET_ENVIRONMENT_DAMAGE.
    struct EnvironmentDamage {
        float shieldRate = 0, hullRate = 0; // Points a second, from each facing and from the hull.
        float intensity = 0;                // Of the glow in an atmosphere, 0 to 1.
        NiPoint3 direction;                 // In which the atmosphere pushes, in world space.
    };
    virtual EnvironmentDamage GetEnvironmentDamage(const ObjectClass& /*ship*/) const { return {}; }
    // Called on all ships once per update of their set, after all objects, with the time step in seconds.
    virtual void UpdateBeams(float /*dt*/) {}

    // -- Collisions ---------------------------------------------------------------------------------------------------
    std::uint8_t GetCollisionFlags() const { return collisionFlags; }
    void SetCollisionFlags(std::uint8_t flags) { collisionFlags = flags; }
    // Called on projectiles in each update in which their box overlaps the other's.
    virtual void DetectCollision(ObjectClass& /*other*/) {}

    // -- Extent -------------------------------------------------------------------------------------------------------
    virtual NiBound GetWorldBound() const; // of the model, as of the last update
    float GetRadius() const { return GetWorldBound().radius; }
    virtual BoundingBox GetBoundingBox() const; // around the world bound
    BoundingBox GetSweptBoundingBox() const;    // and around where the object was before its last update

    // -- Lights on this object ----------------------------------------------------------------------------------------
    // The limit per node; further lights are silently ignored.
    static std::uint32_t GetMaximumNumberOfLights() { return maximumNumberOfLights; }
    static void SetMaximumNumberOfLights(std::uint32_t number) { maximumNumberOfLights = number; }
    virtual void AttachLight(NiLight* light);
    virtual void DetachLight(NiLight* light);
    bool IsLitBy(const NiLight* light) const;

    // -- Picking ------------------------------------------------------------------------------------------------------
    // A record's distance is a fraction of the vector, so less than 1 means within the segment.
    virtual bool PickSegment(const NiPoint3& start, const NiPoint3& offset, NiPick& pick);
    virtual bool PickRay(const NiPoint3& origin, const NiPoint3& direction, NiPick& pick);
    bool LineCollides(const NiPoint3& start, const NiPoint3& end);

    // -- Points on the model ------------------------------------------------------------------------------------------
    // Whether damage has removed the model at that point in world space.
    virtual bool IsCutAway(const NiPoint3& /*place*/) const { return false; }
    struct ModelPoint { // in this object's own space; its origin when there is no model
        RKPoint3 point, normal{1, 0, 0};
    };
    ModelPoint GetLocalRandomPointAndNormalOnModel() const { return ToOwnSpace(GetRandomVertex()); }
    // A new node there that moves with the object, its x axis along the normal: effects shoot that way.
    NiNode* GetRandomPointOnModel();

    // -- Textures -----------------------------------------------------------------------------------------------------
    // Replaces every texture whose file name contains the search text. Stored pairs come back after a load and whenever
    // the model is changed.
    void ReplaceTexture(const char* newTexture, const char* searchText, bool store = true);
    void RefreshReplacedTextures();
    void ReplacedTextureFields(Record& record); // a part of the record; sets save it alone for their background model

    // -- Talking and scanning -----------------------------------------------------------------------------------------
    virtual bool IsHailable() const { return hailable; }
    virtual bool IsScannable() const { return scannable; }
    void SetHailable(bool on); // changes are announced by events
    void SetScannable(bool on);

    // -- Position -----------------------------------------------------------------------------------------------------
    void PlaceObjectByName(const char* placement); // of the same set; nothing when there is none
    void AlignToObject(const BaseObjectClass& other) { AlignToVectors(other.GetWorldForward(), other.GetWorldUp()); }
    void RandomOrientation();
    struct RelativePosition {
        RKPoint3 offset, direction; // from this object to the point; the latter of length 1, or zero
        float distance, angle;      // between the direction and where this object looks, 0 to pi
    };
    RelativePosition GetRelativePositionInfo(const NiPoint3& point) const;

    // The colour in which radar and reticle show the side that the object's name is on.
    const RKColorA& GetAffiliationValue() const;

    virtual void RefreshNode() { UpdateNodeOnly(); } // after a load
    void Fields(Record& record) override;
    void FixupPtrs() override;

    static ClassHandlers Handlers();

protected:
    // For constructors: not hailable or scannable from the start, so no events are sent.
    void BeScenery() { hailable = scannable = false; }
    void SwapAppearanceWith(ObjectClass& other); // scene node, model and replaced textures

private:
    friend class ProximityManager;

    struct Vertex {
        const NiGeometry* shape = nullptr;
        int index = 0;
    };
    Vertex GetRandomVertex() const; // without a shape when the model has no vertices
    ModelPoint ToOwnSpace(const Vertex& vertex) const;
    void Announce(std::int32_t eventType, bool on);
    void EnteredSetHandler(RKEvent* event);
    void ModelFields(Record& record);

    static inline std::uint32_t maximumNumberOfLights = 8;

    struct ReplacedTexture {
        std::string newTexture, searchText;
    };

    std::uint8_t collisionFlags = CFB_DEFAULTS;
    bool hailable = true, scannable = true;
    bool isInProximityManager = false; // or was
    bool hasLastBox = false;
    BoundingBox lastBox;
    std::vector<ReplacedTexture> replacedTextures;
};
