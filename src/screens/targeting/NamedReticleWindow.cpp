/*
 * Adds a label to the basic reticle: the name, a dark backing and a hull bar made of a filled and
 * an empty part. The text and its colour change only when a target is set or an event reports an
 * identification, a new name or a change of group. `PlaceDetails` works out the positions and the
 * bar, and asks the reticle manager for a free height so that labels can make way for each other.
 * Subclasses use `AlignLabel` to line up their own texts with the name.
 */
#include "screens/targeting/NamedReticleWindow.h"

#include "app/campaign/Game.h"
#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/TypedEvents.h"
#include "framework/math/RKColorA.h"
#include "framework/objects/Record.h"
#include "framework/texts/RKLocalizationDatabase.h"
#include "screens/targeting/ReticleManagerWindow.h"
#include "ships/ShipClass.h"
#include "ships/subsystems/HullClass.h"
#include "ships/subsystems/SensorSubsystem.h"
#include "ui/RKUIModule.h"
#include "ui/controls/RKIcon.h"
#include "ui/text/RKParagraph.h"
#include "widgets/WidgetIcons.h"

#include <algorithm>

NamedReticleWindow::NamedReticleWindow()
{
    constexpr NiColorA filled{0, 1, 0, 0.5f}, empty{0.61f, 0, 0, 0.5f};
    label = new RKPane(1, 1);
    AddChild(label, 0, 0, false);
    // The order of these four children must match `LabelChild`, since the name, the bar's parts
    // and the backing are later fetched by number.
    label->AddChild(new RKParagraph(RKString()), 0, 0, false);
    label->AddChild(WidgetIcons::Create(WidgetIcons::SOLID, &filled), 0, 0, false);
    label->AddChild(WidgetIcons::Create(WidgetIcons::SOLID, &empty), 0, 0, false);
    label->AddChild(WidgetIcons::Create(TEXT_BACKING), 0, 0, false);

    using Self = NamedReticleWindow;
    g_kEventManager.AddBroadcastHandler(ET_SENSORS_SHIP_IDENTIFIED, this, HandlerName<&Self::HandleShipIdentified>());
    g_kEventManager.AddBroadcastHandler(ET_OBJECT_GROUP_CHANGED, this, HandlerName<&Self::HandleObjectGroupChanged>());
    g_kEventManager.AddBroadcastHandler(ET_NAME_CHANGE, this, HandlerName<&Self::HandleNameChange>());
}

// Null while there is no label, so callers test the result.
RKParagraph* NamedReticleWindow::GetNameText() const { return label ? label->GetOwnChild<RKParagraph>(NAME) : nullptr; }

void NamedReticleWindow::RecalcBounds()
{
    ReticleWindow::RecalcBounds();
    if (RKParagraph* name = GetNameText())
        name->RecalcBounds(false);
}

// -- The name ---------------------------------------------------------------------------------------------------------

// Nav points are on the chart, and need no sensors.
static bool IsIdentifiedByPlayer(const ObjectClass& object)
{
    const ShipClass* player = Game::GetCurrentPlayer();
    const SensorSubsystem* sensors = player && player != &object ? player->GetSensorSubsystem() : nullptr;
    // With no player, no sensors or the player's own ship as the object, `sensors` is null and the
    // name is shown. Only working through another object's identity needs the sensors' answer.
    return !sensors || object.IsNavPoint() || sensors->IsObjectKnown(&object);
}

void NamedReticleWindow::SetTarget(std::int32_t objectID)
{
    // Must come first, so that `GetTarget` below answers for the new object.
    ReticleWindow::SetTarget(objectID);
    if (const ObjectClass* object = GetTarget())
        ShowName(IsIdentifiedByPlayer(*object));
}

void NamedReticleWindow::ShowName(bool isIdentified)
{
    // The colour is set in both cases, so an unidentified object still shows its affiliation. A
    // call with true needs a target, which the callers have checked.
    UpdateName();
    if (RKParagraph* name = GetNameText())
        name->SetString(isIdentified ? GetTarget()->GetDisplayName()
                                     : g_kLocalizationManager.GetString("data/RKL/Ships.rkl", "Unknown"));
}

void NamedReticleWindow::UpdateName()
{
    if (RKParagraph* name = GetNameText(); name && GetTarget())
        name->SetColor(GetTarget()->GetAffiliationValue());
}

void NamedReticleWindow::HandleShipIdentified(RKEvent* event)
{
    // The target is tested before the comparison; otherwise an empty report would equal a reticle
    // without a target.
    if (const auto* report = Cast<RKObjPtrEvent>(event); report && GetTarget() && report->GetValue() == GetTarget())
        ShowName(true);
}

void NamedReticleWindow::HandleNameChange(RKEvent* event)
{
    // Asks the sensors again, so that renaming an unidentified ship does not give its name away.
    if (const ObjectClass* object = GetTarget(); object && event->GetDestination() == object)
        ShowName(IsIdentifiedByPlayer(*object));
}

// -- Placement --------------------------------------------------------------------------------------------------------

float NamedReticleWindow::AlignLabel(float width) const
{
    const RKRect& rect = GetScreenRect();
    const Arrow direction = GetArrow();
    // Centred on the box: with a left edge at 400 pixels, a box 100 wide and a label 60 wide, the
    // label starts at 420.
    if (direction == NO_ARROW)
        return rect.left + RKUIModule::PixelAlignValue((rect.width - width) / 2);
    const float gap = ARROW_GAP * GetPixel().x;
    // An arrow that points left has its text on the right, any other, also straight up or down, on
    // the left, where the text ends a gap before the arrow.
    return PointsLeft(direction) ? rect.GetRight() + gap : rect.left - width - gap;
}

void NamedReticleWindow::PlaceMark()
{
    ReticleWindow::PlaceMark();
    // The base class has placed the box by now. Only a box with corners is reported as taken; an
    // arrow is not.
    if (IsMarked() && GetArrow() == NO_ARROW)
        GetManager()->KeepClear(GetScreenRect());
}

void NamedReticleWindow::PlaceDetails(ObjectClass& object, float)
{
    constexpr float barWidth = 70, barHeight = 3, barGap = 2; // pixels, on every screen
    RKParagraph* name = GetNameText();
    if (!name)
        return;
    const auto* ship = Cast<ShipClass>(&object);
    const NiPoint2 pixel = GetPixel();
    const Arrow direction = GetArrow();

    // For a ship whose box starts at 100 pixels, with a name 12 high, the name's top is 100 - 12 -
    // 7 = 81. It ends at 93 and the bar fills 95 to 98, two pixels above the box.
    float top = GetScreenRect().top;
    if (direction == NO_ARROW)
        top -= name->GetHeight();
    if (ship && (direction == NO_ARROW || PointsDown(direction)))
        top -= BAR_SPACE * pixel.y;
    const float height = name->GetHeight();
    const float detailsHeight = height + BAR_SPACE * pixel.y; // hull bar and readout
    // The block reserves a second line of the name's height for the readout: with a name 12 pixels
    // high it is 12 + 12 + 7 = 31. A name near an edge thus leaves room for what follows it.
    NiPoint2 position = KeepInFreeArea({AlignLabel(name->GetWidth()), top, name->GetWidth(), height + detailsHeight});
    // Beside an arrow the readout is under the name, otherwise below the reticle's corners.
    const float below = direction == NO_ARROW ? BAR_SPACE * pixel.y : detailsHeight;
    // Only the height on the screen is taken from the manager; the left edge stays.
    position.y = GetManager()->PlaceText({position.x, position.y, name->GetWidth(), height + below});
    PutAt(name, position);
    Put(label->GetTrueNthChild(BACKING), name->GetBounds());

    RKUIObject *filledBar = label->GetTrueNthChild(BAR_FILLED), *emptyBar = label->GetTrueNthChild(BAR_EMPTY);
    if (!ship) {
        Show(filledBar, false);
        Show(emptyBar, false);
        return;
    }
    const HullClass* hull = ship->GetHull();
    // The clamp keeps both parts of the bar from getting a negative width. A ship without a hull
    // shows an empty bar.
    const float condition = hull ? std::clamp(hull->GetConditionPercentage(), 0.0f, 1.0f) : 0;
    RKRect bar{AlignLabel(barWidth * pixel.x), name->GetBottom() + barGap * pixel.y, barWidth * pixel.x,
               barHeight * pixel.y};
    // Under the middle of a longer name: at one end of its dark backing, a full bar would look half empty.
    if (const float beyond = name->GetWidth() - bar.width; beyond > 0)
        bar.left = name->GetLeft() + RKUIModule::PixelAlignValue(beyond / 2);
    // A bar wider than the name can reach beyond the area into which the name was fitted, so it is
    // fitted by itself.
    bar.SetPosition(KeepInFreeArea(bar));
    // The filled part ends on a whole pixel and the empty part takes the rest, so no gap opens
    // between them. At half condition a bar of 70 pixels splits into 35 and 35.
    const float filled = RKUIModule::PixelAlignValue(condition * bar.width);
    Put(filledBar, {bar.left, bar.top, filled, bar.height});
    Put(emptyBar, {bar.left + filled, bar.top, bar.width - filled, bar.height});
}

// -- Handlers and saved games -----------------------------------------------------------------------------------------

void NamedReticleWindow::Fields(Record& record)
{
    ReticleWindow::Fields(record);
    record.Ref(label);
}

ClassHandlers NamedReticleWindow::Handlers()
{
    using Self = NamedReticleWindow;
    // The names under which the constructor registers its broadcast handlers.
    return {
        Unbound<&Self::HandleShipIdentified>("NamedReticleWindow::HandleShipIdentified"),
        Unbound<&Self::HandleObjectGroupChanged>("NamedReticleWindow::HandleObjectGroupChanged"),
        Unbound<&Self::HandleNameChange>("NamedReticleWindow::HandleNameChange"),
    };
}
