/*
 * Marks one target: four corners frame it while it is on screen, and otherwise an arrow at the
 * edge of the free area points to it. The manager first calls PlaceMark, which projects the
 * target, sets isMarked and leaves the mark's bounds in screenRect. Update then has PlaceDetails
 * complete a marked reticle, and shows or hides the whole. Pieces are moved through Put, PutAt and
 * Show, which act only on a change.
 */
#include "screens/targeting/ReticleWindow.h"

#include "app/campaign/Game.h"
#include "framework/objects/Record.h"
#include "screens/SubtitleWindow.h"
#include "screens/TopWindow.h"
#include "screens/tactical/TacticalControlWindow.h"
#include "screens/targeting/ReticleManagerWindow.h"
#include "script/PyEmbed.h"
#include "ships/ShipClass.h"
#include "ui/RKUIModule.h"
#include "ui/controls/RKIcon.h"
#include "ui/drawing/RKIconManager.h"
#include "world/sets/SetManager.h"

#include <algorithm>

ReticleWindow::ReticleWindow() : RKPane(1, 1)
{
    SetNoFocus();
    SetNotVisible(false);
    SetBatchChildPolys(false);
    for (std::size_t i = 0; i < corners.size(); ++i) {
        corners[i] = new RKIcon(ICON_GROUP, static_cast<std::int32_t>(i));
        corners[i]->SetClamp(IconClamp::S_AND_T);
        AddChild(corners[i], 0, 0, false);
    }
    auto* area = new RKPane(1, 1);
    AddChild(area, 0, 0, false);
    arrow = new RKIcon("TargetArrow", UP_LEFT);
    arrow->SetNotVisible(false);
    area->AddChild(arrow, 0, 0, false);
    // Comes last, since it finds the pane through the arrow's parent.
    SetArrowArea(GetFreeArea());
}

ObjectClass* ReticleWindow::GetTarget() const { return target; }

void ReticleWindow::SetTarget(std::int32_t objectID)
{
    // An unknown ID leaves no target, and the reticle vanishes now instead of at the next update.
    target = GetObjectByID<ObjectClass>(objectID);
    if (!target)
        Show(this, false);
}

void ReticleWindow::SetReticleColor(const NiColorA& color)
{
    for (RKIcon* icon : {corners[0].Get(), corners[1].Get(), corners[2].Get(), corners[3].Get(), arrow.Get()})
        if (icon && icon->GetColor() != color)
            icon->SetColor(&color);
}

ReticleWindow::Arrow ReticleWindow::GetArrow() const
{
    return arrow && arrow->IsVisible()
               ? static_cast<Arrow>(std::clamp<std::int32_t>(arrow->GetIconNum(), 0, DOWN_RIGHT))
               : NO_ARROW;
}

// -- Pieces -----------------------------------------------------------------------------------------------------------

void ReticleWindow::Show(RKUIObject* piece, bool on)
{
    if (piece && piece->IsVisible() != on)
        on ? piece->SetVisible() : piece->SetNotVisible(false);
}

void ReticleWindow::Put(RKUIObject* piece, const RKRect& rect)
{
    if (!piece)
        return;
    // Compared in whole pixels, so a change too small to see does not set new bounds in each
    // frame.
    if (RKUIModule::PixelAlignPoint({rect.width, rect.height}) != NiPoint2{piece->GetWidth(), piece->GetHeight()})
        piece->SetBounds(rect, piece->IsVisible());
    PutAt(piece, rect.GetPosition());
}

void ReticleWindow::PutAt(RKUIObject* piece, NiPoint2 position)
{
    if (piece && RKUIModule::PixelAlignPoint(position) != piece->GetPosition())
        piece->SetPosition(position.x, position.y, piece->IsVisible());
    Show(piece, true);
}

NiPoint2 ReticleWindow::GetPixel() { return {g_kIconManager.ToScreenWidth(1), g_kIconManager.ToScreenHeight(1)}; }

NiPoint2 ReticleWindow::GetCornerSize() const
{
    const RKIcon* corner = corners[UPPER_LEFT];
    return corner ? NiPoint2{corner->GetWidth(), corner->GetHeight()} : NiPoint2::ZERO;
}

void ReticleWindow::RecalcBounds()
{
    for (RKIcon* corner : corners)
        if (corner)
            corner->SizeToArtwork(false);
    if (arrow)
        arrow->SizeToArtwork(false);
}

void ReticleWindow::LayoutChanged()
{
    const ObjectInUse inUse(this);
    Show(this, false); // Its pieces lie between pixels now. The next update gives them new quads.
    RecalcBounds();
    SetArrowArea(GetFreeArea());
}

// -- The free part of the screen --------------------------------------------------------------------------------------

RKRect ReticleWindow::GetFreeArea()
{
    constexpr float usualLeft = 0.25625f, usualBottom = 0.72f;
    if (const TopWindow* top = TopWindow::GetTopWindow(); !top || !top->IsTacticalVisible())
        return {0, 0, 1, 1};
    const float left = PyEmbed_CallFunction<float>("Tactical.Tactical", "GetEmptyAreaLeft").value_or(usualLeft);
    const float bottom = PyEmbed_CallFunction<float>("Tactical.Tactical", "GetEmptyAreaBottom").value_or(usualBottom);
    const SubtitleWindow* subtitles = SubtitleWindow::Find();
    // The area starts at the top of the screen, so its height is its bottom. With the usual values
    // and subtitles from 0.65 down, it is 0.74375 wide and 0.65 high.
    return {left, 0, 1 - left, std::min(bottom, subtitles ? subtitles->GetTopOfLines() : 1)};
}

// Whether a panel covers the corners, or the texts above and below them.
static bool IsBehindPanel(const RKRect& corners)
{
    constexpr float textSpace = 0.05f;
    const RKRect area{corners.left, corners.top - textSpace, corners.width, corners.height + 2 * textSpace};
    const TacticalControlWindow* panels = TacticalControlWindow::GetTacticalControlWindow();
    for (std::int32_t i = 0; panels && i < panels->GetNumChildren(); ++i)
        if (const RKUIObject* panel = panels->GetNthChild(i);
            panel && panel->IsVisible() && panel->GetBounds().DoesIntersect(area))
            return true;
    return false;
}

NiPoint2 ReticleWindow::KeepInFreeArea(const RKRect& piece) const
{
    const RKPane* pane = arrow ? arrow->GetParent() : nullptr;
    if (!pane)
        return piece.GetPosition();
    constexpr RKRect insideFrame{0.05f, 0.06f, 0.9f, 0.88f}; // The view screen's edges lie behind its frame.
    const bool isOnViewScreen = GetManager()->IsViewScreenMode();
    const RKRect& area = isOnViewScreen ? insideFrame : pane->GetBounds();
    // The column of panels has gaps.
    const bool isInGap =
        !isOnViewScreen && screenRect.left + screenRect.width / 2 < area.left && !IsBehindPanel(screenRect);
    // The left and top limits are applied last, so a piece larger than the area sticks out at the
    // right or bottom. In an area from 0.25625 to 1, a piece 0.1 wide at 0.95 moves to 0.9. One at
    // 0.1 moves to 0.25625, or stays if the reticle is in a gap.
    return {std::max(isInGap ? 0 : area.left, std::min(piece.left, area.GetRight() - piece.width)),
            std::max(area.top, std::min(piece.top, area.GetBottom() - piece.height))};
}

void ReticleWindow::SetArrowArea(const RKRect& area)
{
    if (RKPane* pane = arrow ? arrow->GetParent() : nullptr)
        pane->SetBounds(area);
}

// -- Placement --------------------------------------------------------------------------------------------------------

ReticleManagerWindow* ReticleWindow::GetManager() const { return Cast<ReticleManagerWindow>(GetParent()); }

ReticleProjection::Point ReticleWindow::Project(const NiPoint3& point) const
{
    // Needs a manager with a camera. PlaceMark checks both before it gets here.
    const ReticleManagerWindow& manager = *GetManager();
    return manager.GetProjection().Project(*manager.GetCamera(), point);
}

bool ReticleWindow::IsInView(const ObjectClass& object) const
{
    const SetClass* set = object.GetContainingSet();
    return GetManager()->IsViewScreenMode() || (set && set == g_kSetManager.GetRenderedSet());
}

void ReticleWindow::PlaceMark()
{
    const ObjectClass* object = target;
    // The order matters: IsInView and PlaceOverTarget use the manager, and the latter its camera,
    // without a test of their own. Any failure leaves screenRect as it was, so it is current only
    // while isMarked is true.
    isMarked = object && GetManager() && GetManager()->GetCamera() && IsInView(*object) && PlaceOverTarget(*object);
}

void ReticleWindow::Update(float time)
{
    ObjectClass* object = target;
    const bool isShown = isMarked && object;
    if (isShown)
        PlaceDetails(*object, time);
    Show(this, isShown);
}

// On the ship whose subsystem the player aims at, the reticle frames that subsystem.
static NiPoint3 GetFramedPoint(const ObjectClass& object)
{
    const ShipClass* player = Game::GetCurrentPlayer();
    const ShipSubsystem* subsystem = player ? player->GetTargetSubsystem() : nullptr;
    return subsystem && subsystem->GetParentShip() == &object ? subsystem->GetWorldLocation()
                                                              : object.GetWorldLocation();
}

// False when there is nothing to show: the view screen has no arrows.
bool ReticleWindow::PlaceOverTarget(const ObjectClass& object)
{
    const NiPoint3 point = GetFramedPoint(object);
    const ReticleProjection::Point center = Project(point);
    const bool isOnViewScreen = GetManager()->IsViewScreenMode();
    if (isOnViewScreen && !center.isInFront)
        return false;
    if (!isOnViewScreen && !center.IsOnScreen()) {
        PlaceArrow(center.position);
        return true;
    }
    const NiCamera& camera = *GetManager()->GetCamera();
    // The edge point lies one radius up and one to the right as the camera sees it. Screen y runs
    // downward, hence the reversed subtraction. A centre at 0.5, 0.5 and an edge at 0.6, 0.4 give
    // a frame of 0.1 by 0.1, from 0.45 to 0.55. The radius is the whole object's even when a
    // subsystem is framed.
    const NiPoint2 edge = Project(point + (camera.GetWorldUp() + camera.GetWorldRight()) * object.GetRadius()).position;
    PlaceCorners(center.position, {edge.x - center.position.x, center.position.y - edge.y});
    return true;
}

void ReticleWindow::PlaceCorners(NiPoint2 center, NiPoint2 size)
{
    const NiPoint2 corner = GetCornerSize();
    const float greatestWidth = GetManager()->GetProjection().GetFullWidth() / 4;
    // Too wide a frame shrinks in proportion: with a full width of 1, 0.5 by 0.4 becomes 0.25 by
    // 0.2. A narrow one gets a fixed size of four corners by eight, whatever its height was, which
    // keeps the left and right corners apart.
    if (size.x > greatestWidth)
        size = {greatestWidth, size.y * greatestWidth / size.x};
    else if (size.x < 4 * corner.x)
        size = {4 * corner.x, 8 * corner.y};
    // On whole pixels, so that all pieces move in the same frame.
    screenRect = RKUIModule::PixelAlignRect({center.x - size.x / 2, center.y - size.y / 2, size.x, size.y});

    // Icons are placed by their upper left, so the right and bottom ones move in by one corner.
    const float right = screenRect.GetRight() - corner.x, bottom = screenRect.GetBottom() - corner.y;
    Show(arrow, false);
    PutAt(corners[UPPER_LEFT], {screenRect.left, screenRect.top});
    PutAt(corners[UPPER_RIGHT], {right, screenRect.top});
    PutAt(corners[LOWER_LEFT], {screenRect.left, bottom});
    PutAt(corners[LOWER_RIGHT], {right, bottom});
}

// For a point on the edge of an area of this size. The outer quarters of an edge count as its corners.
static ReticleWindow::Arrow ChooseArrow(NiPoint2 point, NiPoint2 size)
{
    using enum ReticleWindow::Arrow;
    // Rows are the top, bottom, left and right edges; columns run rightward or downward along the
    // edge.
    constexpr ReticleWindow::Arrow edges[][3] = {{UP_LEFT, UP, UP_RIGHT},
                                                 {DOWN_LEFT, DOWN, DOWN_RIGHT},
                                                 {UP_LEFT, LEFT, DOWN_LEFT},
                                                 {UP_RIGHT, RIGHT, DOWN_RIGHT}};
    // Top and bottom are tested first, so the four exact corners belong to them. In an area of 1
    // by 1, the point 0.9, 0 is on the top edge at 0.9, which gives UP_RIGHT. Whatever matches no
    // test counts as the right edge.
    const int edge = point.y <= 0 ? 0 : point.y >= size.y ? 1 : point.x <= 0 ? 2 : 3;
    const float along = edge < 2 ? point.x / size.x : point.y / size.y;
    return edges[edge][along < 0.25f ? 0 : along <= 0.75f ? 1 : 2];
}

void ReticleWindow::PlaceArrow(NiPoint2 position)
{
    for (RKIcon* corner : corners)
        Show(corner, false);
    const RKPane* pane = arrow ? arrow->GetParent() : nullptr;
    if (!pane)
        return;
    const RKRect& area = pane->GetBounds();
    // Relative to the pane, and clamped to it. In an area 0.74375 wide and 0.72 high that starts
    // at 0.25625, a target at 1.2, 0.36 gives 0.74375, 0.36, halfway down the right edge: RIGHT.
    NiPoint2 point{std::min(std::max(position.x - area.left, 0.0f), area.width),
                   std::min(std::max(position.y - area.top, 0.0f), area.height)};
    if (const Arrow direction = ChooseArrow(point, {area.width, area.height}); direction != arrow->GetIconNum()) {
        arrow->SetIconNum(direction, false);
        arrow->SizeToArtwork();
    }
    // Done only after the direction is chosen, as ChooseArrow needs the point on the edge itself.
    // The size of a new icon must be set by now.
    point = {std::min(point.x, area.width - arrow->GetWidth()), std::min(point.y, area.height - arrow->GetHeight())};
    PutAt(arrow, point);
    // Back from pane to screen coordinates, which KeepInFreeArea expects in screenRect.
    screenRect = arrow->GetBounds() + area.GetPosition();
}

void ReticleWindow::Fields(Record& record)
{
    RKPane::Fields(record);
    record.Ref(target);
    for (ObjRef<RKIcon>& corner : corners)
        record.Ref(corner);
    float reserved = 0;
    // Two values that hold a place in the record: zeros are written, and what is read is dropped.
    record.Values(reserved, reserved);
    record.Ref(arrow);
}
