/*
 * Draws a line from each nearby contact to the plane that passes through the player's ship at
 * right angles to its up direction. Update drives it all: it searches for contacts now and then,
 * but computes the lines anew on each call. They share one geometry object, in which only the
 * first 2 * count vertices are in use.
 */
#include "screens/map/DropLines.h"

#include "engine/scene/NiProperty.h"
#include "framework/GameClock.h"
#include "framework/math/RKColorA.h"
#include "screens/map/OrientationFigure.h"
#include "ships/ShipClass.h"
#include "world/placements/PlacementMarker.h"
#include "world/sets/SetClass.h"

#include <algorithm>
#include <cmath>

void DropLines::Update(const ShipClass& player)
{
    constexpr float searchInterval = 0.25f; // seconds
    const SetClass* set = player.GetContainingSet();
    if (!set)
        return Remove();
    // The absolute difference also starts a search when the clock has been set back.
    if (set != searchedSet || std::abs(gameClock.gameTime - searchTime) >= searchInterval)
        FindContacts(player);

    count = 0;
    const NiPoint3 center = player.GetWorldLocation(), up = player.GetWorldUp();
    for (Contact& contact : contacts) {
        const ObjectClass* object = contact.object;
        // The list can be up to a search interval old, so a contact may be gone or in another set
        // by now.
        if (!object || object->GetContainingSet() != set)
            continue;
        const NiPoint3 location = object->GetWorldLocation();
        // Takes away the height above the plane: with the centre at the origin and up at (0, 0,
        // 1), a contact at (3, 4, 5) has its foot at (3, 4, 0). The range test uses the foot's
        // distance, here 5, so height does not count.
        const NiPoint3 foot = location - up * (location - center).Dot(up), offset = foot - center;
        if (offset.Dot(offset) > OrientationFigure::RADIUS * OrientationFigure::RADIUS)
            continue;
        if (!contact.color)
            contact.color = &object->GetAffiliationValue();
        Add(foot, location, *contact.color);
    }
    if (!lines)
        return;

    NiLinesData& data = *lines->GetData();
    std::ranges::fill(data.GetVertices().subspan(2 * count), center); // so that they do not stretch the bound
    // Clears what longer lists left behind, so that spare vertices draw no line.
    std::ranges::fill(data.GetJoined().subspan(2 * count), std::uint8_t{0});
    data.MarkChanged();
    lines->SetHidden(count == 0);
    // After a change of set the lines still hang under the former root and have to move.
    if (lines->GetParent() != set->GetSceneRoot()) {
        set->GetSceneRoot()->AttachChild(lines, true);
        lines->UpdateProperties();
    }
    lines->Update(0);
}

void DropLines::FindContacts(const ShipClass& player)
{
    searchedSet = player.GetContainingSet();
    searchTime = gameClock.gameTime;
    contacts.clear();
    for (const ObjectClass* object : searchedSet->GetClassObjects<ObjectClass>())
        if (player.CanTargetObject(object))
            contacts.push_back({object, nullptr});
}

void DropLines::Add(const NiPoint3& foot, const NiPoint3& end, const NiColorA& color)
{
    // Line n uses vertices 2n and 2n + 1, and only the first is marked as joined to its successor,
    // which keeps neighbouring lines apart. Lines beyond the vertex limit are dropped.
    const std::size_t first = 2 * count;
    if (first + 2 > NiGeometryData::MOST_VERTICES)
        return;
    if (!lines || first == lines->GetData()->GetVertices().size())
        Grow();
    NiLinesData& data = *lines->GetData();
    data.GetVertices()[first] = foot;
    data.GetVertices()[first + 1] = end;
    data.GetColors()[first] = data.GetColors()[first + 1] = color;
    data.GetJoined()[first] = 1;
    ++count;
}

void DropLines::Grow()
{
    if (!lines) {
        lines = new NiLines(new NiLinesData);
        lines->AttachProperty(new NiZBufferProperty(true, true));
        PlacementMarker::MakeUnlit(*lines);
    }
    // Starts with room for 16 lines and doubles when full: at a count of 16 the size goes from 32
    // to 64. The old contents are kept, since Add calls this halfway through an update.
    const std::size_t size = std::clamp<std::size_t>(4 * count, 32, NiGeometryData::MOST_VERTICES - 1);
    NiVertexArrays arrays = lines->GetData()->GetArrays();
    arrays.vertices.resize(size);
    arrays.colors.resize(size);
    arrays.textures.resize(size);
    std::vector<std::uint8_t> joined(size);
    std::ranges::copy(lines->GetData()->GetJoined(), joined.begin());
    lines->SetData(new NiLinesData(std::move(arrays), std::move(joined)));
}

void DropLines::Remove()
{
    if (NiNode* parent = lines ? lines->GetParent() : nullptr)
        parent->DetachChild(lines);
    lines = nullptr;
    count = 0;
    // Makes the next Update in a set search at once.
    searchedSet = nullptr;
}
