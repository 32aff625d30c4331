/*
 * Gives a scene object its extent, lights, picking, random surface points, texture changes, radar
 * colour and saved record. Update keeps the box from before the step, and GetSweptBoundingBox
 * joins it with the present one. Random points are drawn by GetRandomVertex and converted by
 * ToOwnSpace; both cope with a model that has no vertices. On a load, Fields reads the texture
 * pairs and may clone the model, and FixupPtrs then paints the pairs onto it.
 */
#include "world/objects/ObjectClass.h"

#include "engine/meshes/NiGeometry.h"
#include "engine/scene/NiLight.h"
#include "engine/scene/NiPick.h"
#include "engine/scene/NiSwitchNode.h"
#include "framework/EventTypes.h"
#include "framework/LocalMachine.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/TypedEvents.h"
#include "framework/objects/Record.h"
#include "models/ImageManagerClass.h"
#include "models/ModelTree.h"
#include "models/RKModelManager.h"
#include "platform/Random.h"
#include "world/collision/ProximityManager.h"
#include "world/objects/MissingModel.h"
#include "world/objects/ObjectGroup.h"
#include "world/objects/RadarColors.h"
#include "world/placements/PlacementObject.h"
#include "world/sets/CurrentGame.h"
#include "world/sets/SetClass.h"

#include <algorithm>
#include <cmath>
#include <numbers>

ClassHandlers ObjectClass::Handlers()
{
    return {Unbound<&ObjectClass::EnteredSetHandler>("ObjectClass::EnteredSetHandler")};
}

void ObjectClass::EnteredSetHandler(RKEvent* event) { CallNextHandler(event); }

ObjectClass::~ObjectClass()
{
    if (isInProximityManager)
        ProximityManager::Forget(*this);
}

void ObjectClass::Update(float time)
{
    // Taken before the base update, because afterwards the box could already be the new one and
    // the sweep would miss the path.
    lastBox = GetBoundingBox();
    hasLastBox = true;
    BaseObjectClass::Update(time);
}

// -- Extent -----------------------------------------------------------------------------------------------------------

// An object without a model is a point, which nebulae and proximity checks still find where it is.
NiBound ObjectClass::GetWorldBound() const
{
    return GetNiObject() ? GetNiObject()->GetWorldBound() : NiBound{GetWorldLocation(), 0};
}

BoundingBox ObjectClass::GetBoundingBox() const
{
    const NiBound bound = GetWorldBound();
    const NiPoint3 half{bound.radius, bound.radius, bound.radius};
    return {bound.center - half, bound.center + half};
}

BoundingBox ObjectClass::GetSweptBoundingBox() const
{
    BoundingBox box = GetBoundingBox();
    // Before the first Update there is no earlier box and the loop does not run. Later, a box that
    // went from 0..2 to 10..12 along an axis becomes 0..12, so a fast object is also found between
    // its two positions.
    for (int axis = 0; hasLastBox && axis < 3; ++axis) {
        box.minimum[axis] = std::min(box.minimum[axis], lastBox.minimum[axis]);
        box.maximum[axis] = std::max(box.maximum[axis], lastBox.maximum[axis]);
    }
    return box;
}

// -- Lights on this object --------------------------------------------------------------------------------------------

bool ObjectClass::IsLitBy(const NiLight* light) const
{
    const auto& lights = GetNode()->GetLights();
    return std::find(lights.begin(), lights.end(), light) != lights.end();
}

void ObjectClass::AttachLight(NiLight* light)
{
    // A light refused at the limit is not remembered: it has to be attached again once another one
    // has been detached.
    if (!light || GetNode()->GetLights().size() >= maximumNumberOfLights)
        return;
    light->AttachAffectedNode(GetNode());
    GetNode()->UpdateEffects();
}

void ObjectClass::DetachLight(NiLight* light)
{
    if (!IsLitBy(light))
        return;
    light->DetachAffectedNode(GetNode());
    GetNode()->UpdateEffects();
}

// -- Picking ----------------------------------------------------------------------------------------------------------

bool ObjectClass::PickSegment(const NiPoint3& start, const NiPoint3& offset, NiPick& pick)
{
    pick.target = GetNiObject();
    return pick.PickObjects(start, offset);
}

bool ObjectClass::PickRay(const NiPoint3& origin, const NiPoint3& direction, NiPick& pick)
{
    // The direction serves as the offset, so a record's distance counts in lengths of that vector.
    // The qualified call stays with the plain pick even when a derived class overrides
    // PickSegment.
    return ObjectClass::PickSegment(origin, direction, pick);
}

bool ObjectClass::LineCollides(const NiPoint3& start, const NiPoint3& end)
{
    NiPick pick;
    // Without collision trees the pick follows the whole ray; a distance of 1 is the end point.
    return PickSegment(start, end - start, pick) &&
           std::ranges::any_of(pick.GetRecords(), [](const NiPickRecord& hit) { return hit.distance <= 1; });
}

// -- Points on the model ----------------------------------------------------------------------------------------------

// Of a switch only the first child counts: the finest level of a model.
template <class Visit> static bool VisitShapes(const NiAVObject* object, const Visit& visit)
{
    // A visitor that returns true ends the walk, and the true is passed up through the levels;
    // false lets it go on to the next shape.
    if (!object)
        return false;
    // Shapes without data are skipped, so a visitor may use GetData() unchecked.
    if (const auto* shape = NiDynamicCast<NiGeometry>(object))
        return shape->GetData() && visit(*shape);
    const auto& children = object->GetChildren();
    if (NiDynamicCast<NiSwitchNode>(object))
        return !children.empty() && VisitShapes(children.front(), visit);
    return std::any_of(children.begin(), children.end(),
                       [&visit](NiAVObject* child) { return VisitShapes(child, visit); });
}

// Draws over the vertices of all shapes together, not over the shapes, so a detailed part is
// chosen more often. The first walk counts, the second finds the shape that holds the drawn index;
// both must visit the same shapes.
ObjectClass::Vertex ObjectClass::GetRandomVertex() const
{
    constexpr int attempts = 16;

    int count = 0;
    VisitShapes(GetNiObject(), [&count](const NiGeometry& shape) {
        count += shape.GetData()->GetVertexCount();
        return false;
    });
    Vertex vertex;
    if (count == 0)
        return vertex;
    // A broken hull keeps the vertices of the parts that it has lost. Then another vertex is drawn.
    for (int attempt = 0; attempt < attempts; ++attempt) {
        // The index first counts over the whole model. With shapes of 10 and 20 vertices, 14
        // passes the first shape, becomes 4 and stays in the second.
        vertex.index = Random::Below(static_cast<std::uint32_t>(count));
        VisitShapes(GetNiObject(), [&vertex](const NiGeometry& shape) {
            const int here = shape.GetData()->GetVertexCount();
            if (vertex.index >= here) {
                vertex.index -= here;
                return false;
            }
            vertex.shape = &shape;
            return true;
        });
        vertex.shape->CatchUp();
        const NiPoint3& point = vertex.shape->GetData()->GetVertices()[static_cast<std::size_t>(vertex.index)];
        // When all 16 draws land on cut-away places, the last one is returned all the same, so the
        // search ends even for a hull that is mostly gone.
        if (!IsCutAway(vertex.shape->GetWorld().Apply(point)))
            break;
    }
    return vertex;
}

ObjectClass::ModelPoint ObjectClass::ToOwnSpace(const Vertex& vertex) const
{
    ModelPoint result;
    if (!vertex.shape)
        return result;
    const auto index = static_cast<std::size_t>(vertex.index);
    const NiGeometryData& data = *vertex.shape->GetData();
    const NiTransform &shape = vertex.shape->GetWorld(), &own = GetNode()->GetWorld();
    result.point = own.ApplyInverse(shape.Apply(data.GetVertices()[index]));
    // A normal is only rotated, since scaling would change its length. Shapes without normals keep
    // the default (1, 0, 0).
    if (!data.GetNormals().empty())
        result.normal = own.rotation.TransposeTimes(shape.rotation * data.GetNormals()[index]);
    return result;
}

NiNode* ObjectClass::GetRandomPointOnModel()
{
    NiNode* const node = new NiNode;
    // Attached before the search, so that the caller gets a node in the scene even when the model
    // has no vertices.
    GetNode()->AttachChild(node);
    const Vertex vertex = GetRandomVertex();
    if (!vertex.shape)
        return node;
    const ModelPoint place = ToOwnSpace(vertex);
    // Any two directions across the normal will do; the axis farthest from it gives a safe first one.
    const NiPoint3& n = place.normal;
    const float x = std::abs(n.x), y = std::abs(n.y), z = std::abs(n.z);
    // For the normal (1, 0, 0) this picks the y axis; the tangent is then (0, 0, 1) and the third
    // direction (0, -1, 0). An axis parallel to the normal would give a cross product of zero
    // length.
    const NiPoint3 axis = z < std::min(x, y) ? NiPoint3::UNIT_Z : x < y ? NiPoint3::UNIT_X : NiPoint3::UNIT_Y;
    const NiPoint3 tangent = n.Cross(axis).Unitized();
    const float ownScale = GetNode()->GetWorld().scale, scale = vertex.shape->GetWorld().scale;
    // The parent's scale is divided out, so the node ends up with the shape's world scale: 3 under
    // an object scaled by 2 needs a local 1.5. For an object scaled to 0 the division is avoided.
    node->SetLocal({{n, tangent, n.Cross(tangent)}, place.point, ownScale > 0 ? scale / ownScale : 0});
    node->Update(0);
    return node;
}

// -- Textures ---------------------------------------------------------------------------------------------------------

void ObjectClass::ReplaceTexture(const char* newTexture, const char* searchText, bool store)
{
    // A null argument or an image that is not found ends the call before the pair is stored.
    NiImage* const image = newTexture && searchText ? g_kImageManager.GetImage(newTexture) : nullptr;
    if (!image)
        return;
    ReplaceTextureInTree(GetNiObject(), image, searchText);
    if (store)
        replacedTextures.push_back({newTexture, searchText});
}

void ObjectClass::SwapAppearanceWith(ObjectClass& other)
{
    // The pairs have to move with the node that they were painted on; otherwise a later refresh
    // would paint them onto the wrong model.
    SwapNodeWith(other);
    replacedTextures.swap(other.replacedTextures);
}

void ObjectClass::RefreshReplacedTextures()
{
    // Must not store: that would append to the list while this loop runs over it, which can
    // invalidate its iterators, and would double the pairs.
    for (const ReplacedTexture& pair : replacedTextures)
        ReplaceTexture(pair.newTexture.c_str(), pair.searchText.c_str(), false);
}

// -- Talking and scanning ---------------------------------------------------------------------------------------------

void ObjectClass::Announce(std::int32_t eventType, bool on)
{
    if (localMachine.IsLoading())
        return;
    RKEvent* event = NewEvent<RKBoolEvent>(eventType, this, this, on);
    event->SetNotSaved(&GetClass() == &ms_RTTI); // nor is the object
    g_kEventManager.AddEvent(event);
}

void ObjectClass::SetHailable(bool on)
{
    // The event goes out even if the flag already had this value, except during a load.
    hailable = on;
    Announce(ET_HAILABLE_CHANGE, on);
}

void ObjectClass::SetScannable(bool on)
{
    scannable = on;
    Announce(ET_SCANNABLE_CHANGE, on);
}

// -- Position ---------------------------------------------------------------------------------------------------------

void ObjectClass::PlaceObjectByName(const char* placement)
{
    const SetClass* const set = GetContainingSet();
    const PlacementObject* place = set ? PlacementObject::GetObject(set, placement) : nullptr;
    if (!place)
        return;
    SetTranslate(place->GetWorldLocation());
    SetMatrixRotation(place->GetWorldRotation());
}

void ObjectClass::RandomOrientation()
{
    const float angle = static_cast<float>(Random::Draw()) * 2 * std::numbers::pi_v<float> / Random::LARGEST;
    NiPoint3 axis;
    for (int i = 0; i < 3; ++i)
        axis[i] = static_cast<float>(Random::Below(2000) - 1000);
    SetMatrixRotation(NiMatrix3::Rotation(angle, axis.Unitized()) * GetRotation());
}

ObjectClass::RelativePosition ObjectClass::GetRelativePositionInfo(const NiPoint3& point) const
{
    RelativePosition info;
    info.offset = point - GetWorldLocation();
    info.direction = info.offset;
    // Unitize returns the length that the vector had: an offset of (3, 4, 0) gives distance 5 and
    // direction (0.6, 0.8, 0).
    info.distance = info.direction.Unitize();
    // A point at the object's own place has no direction; pi / 2 counts it as neither ahead nor
    // behind.
    info.angle = info.distance > 0 ? info.direction.AngleTo(GetWorldForward()) : std::numbers::pi_v<float> / 2;
    return info;
}

const RKColorA& ObjectClass::GetAffiliationValue() const
{
    // The first group that has the name wins, in the order friendly, enemy, neutral. An object
    // without a name is in none of them and gets the unknown colour.
    const CurrentGame& game = CurrentGame::Get();
    const auto isIn = [this](const ObjectGroup* group) { return group && group->IsNameInGroup(GetName()); };
    return isIn(game.GetFriendlyGroup())  ? g_kRadarFriendlyColor
           : isIn(game.GetEnemyGroup())   ? g_kRadarEnemyColor
           : isIn(game.GetNeutralGroup()) ? g_kRadarNeutralColor
                                          : g_kRadarUnknownColor;
}

// -- Saved games ------------------------------------------------------------------------------------------------------

void ObjectClass::Fields(Record& record)
{
    BaseObjectClass::Fields(record);
    record.Values(collisionFlags, hasLastBox, lastBox.minimum, lastBox.maximum, hailable, scannable);
    // Only fills the list on a load, since the model is cloned after it.
    ReplacedTextureFields(record);
    if (GetObjType() == CT_OBJECT || GetObjType() == CT_PHYSICS_OBJECT) // the other classes set up their own models
        ModelFields(record);
}

// A model that a script has cloned from a file is cloned from it again.
void ObjectClass::ModelFields(Record& record)
{
    const auto* model = NiDynamicCast<RKAnimNode>(GetNiObject());
    // When loading, the argument is false and the answer comes from the record. For a model
    // without a source just the false is stored, and loading stops here too.
    if (!record.Flag(record.IsSaving() && model && model->source))
        return;
    RKAnimNode::Source source = record.IsSaving() ? *model->source : RKAnimNode::Source();
    for (std::string* text : {&source.fileName, &source.rootNodeName, &source.texturePath})
        record.Text(*text);
    if (record.IsLoading() && record.IsOk() &&
        g_kModelManager.LoadModel(source.fileName.c_str(), source.rootNodeName.c_str(), source.texturePath.c_str()))
        SetNiObject(g_kModelManager.CloneModel(source.fileName.c_str()));
    if (record.IsLoading() && record.IsOk() && !GetNiObject())
        ReportMissingModel(*this, source.fileName.c_str());
    // Has to come after the cloning, because on a load the model does not exist before it.
    record.Identifies(GetNiObject()); // animation actions refer to it
}

void ObjectClass::ReplacedTextureFields(Record& record)
{
    record.List(
        replacedTextures,
        [&record](ReplacedTexture& pair) {
            // Both names travel as one text with a null character after each: "a.tga" and "hull"
            // make 5 + 1 + 4 + 1 = 11 characters. On loading, c_str() ends at the first null, and
            // the second name starts at 5 + 1 = 6.
            std::string both = pair.newTexture + '\0' + pair.searchText + '\0';
            record.Text(both);
            if (record.IsLoading()) {
                pair.newTexture = both.c_str();
                pair.searchText = both.size() > pair.newTexture.size() ? both.c_str() + pair.newTexture.size() + 1 : "";
            }
        },
        4);
}

void ObjectClass::FixupPtrs()
{
    BaseObjectClass::FixupPtrs();
    RefreshReplacedTextures();
}
