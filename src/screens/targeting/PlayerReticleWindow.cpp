/*
 * The reticle that follows the player's own target, with a range and speed readout, a marker on
 * the targeted subsystem and a torpedo crosshair. `PlaceMark` looks up the target anew each time,
 * and `PlaceDetails` places the additions. One value steers most of them: the torpedo
 * misalignment, which is empty when the target is out of range or shown by an arrow. It decides
 * the colour, the marker, how far the brackets have closed and whether there is a lock. The lock
 * is kept between frames, since `Blink` and the start of a new lock depend on the earlier state.
 */
#include "screens/targeting/PlayerReticleWindow.h"

#include "app/campaign/Game.h"
#include "framework/math/ToInt.h"
#include "framework/objects/Record.h"
#include "screens/StationTexts.h"
#include "screens/targeting/ReticleManagerWindow.h"
#include "ships/ShipClass.h"
#include "ships/properties/TorpedoAmmoType.h"
#include "ships/weapons/TorpedoSystem.h"
#include "ui/controls/RKIcon.h"
#include "ui/text/RKParagraph.h"
#include "widgets/InterfaceSounds.h"
#include "widgets/WidgetIcons.h"
#include "world/WorldScale.h"
#include "world/cameras/CameraObjectClass.h"
#include "world/sets/SetManager.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <numbers>

constexpr NiColorA CROSSHAIR_GREEN{0, 1, 0.3f, 0.75f};

PlayerReticleWindow::PlayerReticleWindow()
{
    constexpr std::int32_t markerIcon = 4, pointerIcons[] = {5, 7, 6, 8};
    constexpr NiColorA tickColor{1, 1, 1, 0.2f}, markerColor{1, 1, 0, 0.5f};

    crosshair = new RKPane(1, 1);
    // A piece's number is its address later on. The ranges follow each other as brackets, lock
    // bars, lock pointers, ticks and bracket backings, each ending where the next constant begins,
    // so a change to one range has to keep this order.
    for (std::int32_t i = 0; i < CROSSHAIR_CHILDREN; ++i) {
        RKIcon* piece = i < LOCK_POINTERS ? WidgetIcons::Create(WidgetIcons::SOLID, &CROSSHAIR_GREEN)
                        : i < TICKS       ? new RKIcon(ICON_GROUP, pointerIcons[i - LOCK_POINTERS], &CROSSHAIR_GREEN)
                        : i < BRACKET_BACKINGS ? WidgetIcons::Create(WidgetIcons::SOLID, &tickColor)
                                               : WidgetIcons::Create(TEXT_BACKING);
        crosshair->AddChild(piece, 0, 0, false);
    }
    readoutBacking = WidgetIcons::Create(TEXT_BACKING);
    readout = new RKPane(1, 1);
    // The text has to be the first child, because `GetReadoutText` fetches child 0.
    readout->AddChild(new RKParagraph(RKString()), 0, 0, false);
    readout->AddChild(readoutBacking, 0, 0, false);
    readout->AddChild(crosshair, 0, 0, false);
    AddChild(readout, 0, 0, false);
    subsystemMarker = new RKIcon(ICON_GROUP, markerIcon, &markerColor);
    AddChild(subsystemMarker, 0, 0, false);
}

RKParagraph* PlayerReticleWindow::GetReadoutText() const
{
    return readout ? readout->GetOwnChild<RKParagraph>(0) : nullptr;
}

void PlayerReticleWindow::RecalcBounds()
{
    NamedReticleWindow::RecalcBounds();
    if (RKParagraph* text = GetReadoutText())
        text->RecalcBounds(false);
}

// -- Each frame -------------------------------------------------------------------------------------------------------

void PlayerReticleWindow::PlaceMark()
{
    const ShipClass* player = Game::GetCurrentPlayer();
    // Compares first, so that `SetTarget`, which rewrites the name, runs only when the target
    // differs. No player or no target gives the ID 0.
    if (const ObjectClass* object = player ? player->GetTarget() : nullptr; object != GetTarget())
        SetTarget(object ? object->GetObjID() : 0);
    // Goes past `NamedReticleWindow`, whose version would report the box as an area to keep clear.
    ReticleWindow::PlaceMark(); // its own texts may be forced onto it at the edge of the screen
}

bool PlayerReticleWindow::IsInView(const ObjectClass& object) const
{
    if (!GetManager()->IsViewScreenMode())
        return NamedReticleWindow::IsInView(object);
    // In view screen mode an object counts as in view when it shares a set with the camera that
    // the rendered set shows.
    const SetClass* bridge = g_kSetManager.GetRenderedSet();
    const CameraObjectClass* shown = bridge ? bridge->GetShownCamera() : nullptr;
    return shown && shown->GetContainingSet() == object.GetContainingSet();
}

// The angle between the torpedo's lead point and the nearer of bow and stern, in units of 45 degrees. Empty when the
// target is out of torpedo range.
static std::optional<float> GetTorpedoMisalignment(const ShipClass& player, ObjectClass& target)
{
    constexpr float flightTime = 60; // seconds
    const TorpedoSystem* torpedoes = player.GetTorpedoSystem();
    const TorpedoAmmoType* ammo = torpedoes ? torpedoes->GetCurrentAmmoType() : nullptr;
    // Without a launcher or ammunition the speed is 0. No distance is below 0, so the range test
    // below fails and also keeps the later division from dividing by zero.
    const float speed = ammo ? ammo->GetLaunchSpeed() : 0;

    NiPoint3 way = target.GetWorldLocation() - player.GetWorldLocation();
    // The subsystem's position is relative to its ship, so it is turned with the ship before it is
    // added.
    if (const ShipSubsystem* subsystem = player.GetTargetSubsystem())
        way += target.GetNode()->GetWorld().rotation * NiPoint3(subsystem->GetPosition());
    const float distance = way.Length();
    // At a launch speed of 20 the range is 20 * 60 = 1200 units. Written as a negation, the test
    // also rejects a distance that is not a number.
    if (!(distance < speed * flightTime))
        return std::nullopt;
    if (const auto* mover = Cast<PhysicsObjectClass>(&target))
        way += mover->GetVelocity() * (distance / speed);
    // The absolute value makes a target dead astern count like one dead ahead.
    const float cosine = std::abs(player.GetWorldForward().Dot(way.Unitized()));
    // Rounding can lift the cosine just above 1, where `acos` has no result. The scale gives 0.1
    // for 4.5 degrees, 0.5 for 22.5 and 2 for a target straight abeam.
    return std::acos(std::min(cosine, 1.0f)) / (std::numbers::pi_v<float> / 4);
}

void PlayerReticleWindow::PlaceDetails(ObjectClass& object, float time)
{
    constexpr NiColorA inRange{0.86f, 0.37f, 0.28f, 0.75f}, outOfRange{0.75f, 0.75f, 0.75f, 0.75f};
    NamedReticleWindow::PlaceDetails(object, time);
    const ShipClass& player = *Game::GetCurrentPlayer();
    std::optional<float> misalignment;
    // With an arrow the value stays empty, so an off-screen target gets the out-of-range colour
    // and no marker even when torpedoes could reach it.
    if (GetArrow() == NO_ARROW)
        misalignment = GetTorpedoMisalignment(player, object);

    SetReticleColor(misalignment ? inRange : outOfRange);
    PlaceSubsystemMarker(misalignment ? player.GetTargetSubsystem() : nullptr);
    PlaceReadout(player, object);
    if (crosshair) {
        // Goes by the lock that `PlaceCrosshair` left in the frame before, so the first blink of a
        // new lock comes one frame after it.
        Blink(time);
        PlaceCrosshair(misalignment);
    }
}

void PlayerReticleWindow::PlaceSubsystemMarker(const ShipSubsystem* subsystem)
{
    if (!subsystem || !subsystemMarker)
        return Show(subsystemMarker, false);
    // The artwork's size serves as half of the marker's, so the icon is drawn at twice its size,
    // centred on the subsystem.
    const NiPoint2 center = Project(subsystem->GetWorldLocation()).position, half = subsystemMarker->GetArtworkSize();
    Put(subsystemMarker, {center.x - half.x, center.y - half.y, 2 * half.x, 2 * half.y});
}

// -- Range and speed --------------------------------------------------------------------------------------------------

void PlayerReticleWindow::WriteReadout(RKParagraph& text, const Reading& reading)
{
    // The unit texts are fetched for the first reading only, so this test must come before the
    // reading is stored.
    if (!shownReading) {
        rangeUnit = GetStationText("km");
        speedUnit = GetStationText("kph");
    }
    shownReading = reading;
    char digits[32];
    // The range is kept in hundredths of a kilometre: 1234 becomes 12.34.
    std::snprintf(digits, sizeof digits, "%1.2f ", reading.range / 100.0);
    line.SetString(digits);
    line.Append(rangeUnit);
    if (reading.speed) {
        std::snprintf(digits, sizeof digits, " / %d ", *reading.speed);
        number.SetString(digits);
        line.Append(number);
        line.Append(speedUnit);
    }
    text.SetString(line);
}

void PlayerReticleWindow::PlaceReadout(const ShipClass& player, ObjectClass& object)
{
    constexpr float secondsPerHour = 3600, gap = 2; // the latter in pixels
    RKParagraph* text = GetReadoutText();
    if (!text)
        return;
    const float kilometers = kilometersPerUnit;
    float range = (object.GetWorldLocation() - player.GetWorldLocation()).Length();
    // Measured to a planet's surface instead of its centre.
    if (object.IsTypeOf(CT_PLANET))
        range -= object.GetRadius();
    // Rounded to what the text shows, so that readings compare equal until a visible digit
    // changes: 12.338 and 12.341 kilometres both give 1234, and the text is not written again.
    Reading reading{ToInt(std::round(range * kilometers * 100)), std::nullopt};
    // From units per second to kilometres per hour: half a kilometre per second reads 1800.
    // Objects without physics have no speed, and the text ends after the range.
    if (const auto* mover = Cast<PhysicsObjectClass>(&object))
        reading.speed = ToInt(mover->GetVelocity().Length() * kilometers * secondsPerHour);
    if (reading != shownReading)
        WriteReadout(*text, reading);

    const RKRect& rect = GetScreenRect();
    float top = rect.GetBottom() + gap * GetPixel().y;
    if (const Arrow direction = GetArrow(); direction != NO_ARROW) {
        // Beside most arrows the readout of a ship goes below name and bar, with texts 12 pixels
        // high at 12 + 7 = 19 below the arrow's top. For an arrow pointing down the name was
        // already moved up by those 7, so 12 is enough.
        const bool isBelowHullBar = object.IsTypeOf(CT_SHIP) && !PointsDown(direction);
        top = rect.top + text->GetHeight() + (isBelowHullBar ? BAR_SPACE * GetPixel().y : 0);
    }
    const float nameHeight = text->GetHeight() + BAR_SPACE * GetPixel().y; // and the hull bar's
    // Name, bar and readout are fitted as one block, and the upper part's height is added back
    // afterwards. Fitting the readout alone could push it onto the name at an edge of the screen.
    const RKRect both{AlignLabel(text->GetWidth()), top - nameHeight, text->GetWidth(), text->GetHeight() + nameHeight};
    PutAt(text, KeepInFreeArea(both) + NiPoint2{0, nameHeight});
    Put(readoutBacking, text->GetBounds());
    GetManager()->KeepClear(text->GetBounds());
}

// -- The torpedo crosshair --------------------------------------------------------------------------------------------

void PlayerReticleWindow::PlaceCrosshair(std::optional<float> misalignment)
{
    constexpr float lockedBelow = 0.1f, openFrom = 0.5f;
    // Updated before the return for a hidden crosshair, so that a target leaving the screen also
    // loses its lock.
    const bool wasLocked = std::exchange(isLocked, misalignment && *misalignment < lockedBelow);
    Show(crosshair, GetArrow() == NO_ARROW);
    if (!crosshair->IsVisible())
        return;
    PlaceTicks();
    if (misalignment) {
        // Maps the misalignment to the brackets' closure: 0.5 or more gives 0, 0.3 gives 0.5, and
        // 0.1 or less gives 1, so the brackets meet just as the lock begins.
        PlaceBrackets((openFrom - std::clamp(*misalignment, lockedBelow, openFrom)) / (openFrom - lockedBelow));
    } else {
        // Out of range the ticks stay, but the brackets and their backings go.
        HideCrosshairChildren(BRACKETS, LOCK_BARS);
        HideCrosshairChildren(BRACKET_BACKINGS, CROSSHAIR_CHILDREN);
    }
    if (!isLocked)
        return HideCrosshairChildren(LOCK_BARS, TICKS);
    // With the last blink set to 0, the next call of `Blink` finds its interval over as soon as
    // `time` exceeds it. It then turns the lock on and plays the sound without a further wait.
    if (!wasLocked) {
        lastBlinkTime = 0;
        isLockLit = false;
    }
    PlaceLock();
}

void PlayerReticleWindow::HideCrosshairChildren(std::int32_t first, std::int32_t end)
{
    // `end` is excluded, so the start of the next range can be passed as it is.
    for (std::int32_t i = first; i < end; ++i)
        Show(crosshair->GetTrueNthChild(i), false);
}

void PlayerReticleWindow::PlaceTicks()
{
    constexpr std::int32_t ticksPerSide = 7;
    const RKRect& box = GetScreenRect();
    const NiPoint2 corner = GetCornerSize(), size{corner.x / 4, corner.y / 8};
    // Seven ticks divide the side between the corners into eight steps. A box 100 high with
    // corners of 10 has steps of 10 and ticks at 20 to 80 from its top.
    const float step = (box.height - 2 * corner.y) / (ticksPerSide + 1);
    for (std::int32_t i = 0; i < ticksPerSide; ++i) {
        const float top = box.top + corner.y + step * static_cast<float>(i + 1);
        Put(crosshair->GetTrueNthChild(TICKS + i), {box.left, top, size.x, size.y});
        Put(crosshair->GetTrueNthChild(TICKS + ticksPerSide + i), {box.GetRight() - size.x, top, size.x, size.y});
    }
}

// `closure` runs from 0, next to the corners, to 1, where the two brackets of a side meet.
void PlayerReticleWindow::PlaceBrackets(float closure)
{
    const RKRect& box = GetScreenRect();
    const NiPoint2 corner = GetCornerSize(), size = corner * 0.25f;
    // For a box 100 high with corners of 12, a bracket is 3 high. Closure 0 gives an inset of 15,
    // leaving room for a backing next to the corner. Closure 1 gives 48.5, where upper and lower
    // bracket both cover 48.5 to 51.5.
    const float inset = corner.y + size.y + closure * (box.height / 2 - corner.y - 1.5f * size.y);
    for (std::int32_t i = 0; i < LOCK_BARS - BRACKETS; ++i) {
        // Counts left upper, left lower, right upper, right lower. Each bracket owns two backings,
        // one directly above it and one directly below.
        const bool isRight = i / 2, isLower = i % 2;
        const RKRect bracket{isRight ? box.GetRight() - size.x : box.left,
                             isLower ? box.GetBottom() - inset - size.y : box.top + inset, size.x, size.y};
        Put(crosshair->GetTrueNthChild(BRACKETS + i), bracket);
        Put(crosshair->GetTrueNthChild(BRACKET_BACKINGS + 2 * i), bracket - NiPoint2{0, size.y});
        Put(crosshair->GetTrueNthChild(BRACKET_BACKINGS + 2 * i + 1), bracket + NiPoint2{0, size.y});
    }
}

void PlayerReticleWindow::PlaceLock()
{
    const RKRect& box = GetScreenRect();
    const NiPoint2 corner = GetCornerSize();
    // A bar takes the middle third of the space between the corners: 20 of 60 in a box 100 wide
    // with corners of 20.
    const NiPoint2 bar{(box.width - 2 * corner.x) / 3, corner.y / 4}, pointer{0.75f * corner.x, corner.y / 2};
    const float barLeft = box.left + (box.width - bar.x) / 2, middle = box.top + box.height / 2;
    Put(crosshair->GetTrueNthChild(LOCK_BARS), {barLeft, box.top, bar.x, bar.y});
    Put(crosshair->GetTrueNthChild(LOCK_BARS + 1), {barLeft, box.GetBottom() - bar.y, bar.x, bar.y});

    constexpr float overlap = 1.0f / 1200; // of a pointer's two halves
    const float inset = 0.375f * corner.x;
    // The same order of sides as in `pointerIcons`. The upper half ends at the middle and the
    // lower one starts slightly above it, so the halves overlap.
    for (std::int32_t i = 0; i < TICKS - LOCK_POINTERS; ++i) {
        const bool isRight = i / 2, isLower = i % 2;
        Put(crosshair->GetTrueNthChild(LOCK_POINTERS + i),
            {isRight ? box.GetRight() - inset - pointer.x : box.left + inset, middle - (isLower ? overlap : pointer.y),
             pointer.x, pointer.y});
    }
}

void PlayerReticleWindow::Blink(float time)
{
    if (!isLocked || time - lastBlinkTime <= blinkInterval)
        return;
    lastBlinkTime = time;
    isLockLit = !isLockLit;
    // The sound comes only when the lock lights up, thus with every second change.
    if (isLockLit)
        InterfaceSounds::Play("UICrosshair");
    // The unlit state is an alpha of 0. Whether the pieces are shown at all is left to
    // `PlaceCrosshair`.
    NiColorA color = CROSSHAIR_GREEN;
    if (!isLockLit)
        color.a = 0;
    // Bars and pointers are neighbouring ranges, so one loop reaches both.
    for (std::int32_t i = LOCK_BARS; i < TICKS; ++i)
        if (auto* piece = crosshair->GetOwnChild<RKIcon>(i))
            piece->SetColor(&color);
}

void PlayerReticleWindow::Fields(Record& record)
{
    NamedReticleWindow::Fields(record);
    record.Ref(readout);
    record.Ref(subsystemMarker);
    record.Ref(crosshair);
    record.Ref(readoutBacking);
    // The state of the blinking is stored, but not the last reading.
    record.Values(isLocked, lastBlinkTime, blinkInterval, isLockLit);
}
