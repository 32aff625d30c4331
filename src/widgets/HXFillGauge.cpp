/*
 * Draws a value as two icons, a filled and an empty part, that share the length of the pane.
 * `UpdateAll` walks the list of living gauges, and `UpdateGauge` reads each visible one through
 * its scripts or getters and forms a ratio. If the look differs from the one in `shown`, `Show`
 * sizes, aligns and colours the icons. `LayoutIcons` then places them and, for a tiled gauge, sets
 * their texture coordinates.
 */
#include "widgets/HXFillGauge.h"

#include "framework/objects/Record.h"
#include "ships/subsystems/PowerSubsystem.h"
#include "ui/RKUIModule.h"
#include "ui/controls/RKIcon.h"

#include <cmath>

static std::vector<HXFillGauge*> allGauges; // in creation order

// The icon constructor delegates to this one, so a gauge enters the list once either way. The
// destructor takes it out, so the list keeps no pointer to a deleted gauge.
HXFillGauge::HXFillGauge(std::int32_t id) : RKPane(id) { allGauges.push_back(this); }

HXFillGauge::HXFillGauge(std::int32_t iconNumber, const char* groupName, bool isTiled) : HXFillGauge()
{
    tileTexture = isTiled;
    SetBatchChildPolys(false);
    SetNoFocus();
    // The order matters: the first icon becomes child FILL and the second child EMPTY.
    for (const RKColorA* color : {&fillColor, &emptyColor})
        AddChild(new RKIcon(groupName ? groupName : WidgetIcons::GetGroupName(), iconNumber, color), 0, 0, false);
}

HXFillGauge::~HXFillGauge() { std::erase(allGauges, this); }

void HXFillGauge::SetFillColor(const NiColorA& color)
{
    fillColor = color;
    // Forgetting the last look makes the next update run `Show`, which decides again between this
    // colour and the alternate one.
    shown.reset();
    if (auto* fill = GetOwnChild<RKIcon>(FILL))
        fill->SetColor(&fillColor);
}

void HXFillGauge::SetEmptyColor(const NiColorA& color)
{
    // No reset of `shown` is needed here, since `Show` leaves the colour of the empty icon alone.
    emptyColor = color;
    if (auto* empty = GetOwnChild<RKIcon>(EMPTY))
        empty->SetColor(&emptyColor);
}

void HXFillGauge::SetAlternateColor(const NiColorA& color)
{
    // Only `Show` puts this colour on the icon, and without the reset an unchanged reading would
    // skip it.
    alternateColor = color;
    shown.reset();
}

// -- Reading the value ------------------------------------------------------------------------------------------------

void HXFillGauge::CachedName::Set(OptionalText newText)
{
    text = std::move(newText);
    // Without a text there is no name, which `UpdateGauge` and `ReadScripts` take as "no such
    // function".
    name = text ? std::optional(ScriptName(*text)) : std::nullopt;
}

void HXFillGauge::SetPythonMethods(const char* module, const char* current, const char* maximum, const char* alternate)
{
    scriptModule.Set(module);
    functions.current.Set(current);
    functions.maximum.Set(maximum);
    functions.alternate.Set(alternate);
}

// The module and the function for the current value must both be set, as `UpdateGauge` checks
// before the call.
HXFillGauge::Reading HXFillGauge::ReadScripts()
{
    // The functions may delete the gauge or give it other functions, so nothing of it is used between the calls.
    const ScriptName module = *scriptModule.name;
    const Sources<std::optional<ScriptName>> names{functions.current.name, functions.maximum.name,
                                                   functions.alternate.name};
    const ScriptRef argument = ScriptCalls::ToScript(ScriptCalls::Pack(object.Get()));

    Reading reading;
    // A call that gives no number counts as 0 here and as 1 for the maximum. Only a result of
    // exactly 1 turns on the alternate colour.
    reading.value = PyEmbed_CallFunction<float>(module, *names.current, argument).value_or(0);
    if (names.maximum)
        reading.maximum = PyEmbed_CallFunction<float>(module, *names.maximum, argument).value_or(1);
    if (names.alternate)
        reading.isAlternate = PyEmbed_CallFunction<std::int32_t>(module, *names.alternate, argument) == 1;
    return reading;
}

// Wraps a method in a plain function, so that getters of different classes and result types fit
// into one table. A true result becomes 1, which is what the alternate test compares with.
template <class Class, auto Method> static float CallGetter(RKObject* object, float otherwise)
{
    const Class* subject = Cast<Class>(object);
    return subject ? static_cast<float>((subject->*Method)()) : otherwise;
}

// `otherwise` is the result without a getter, and when the object is not of the getter's class.
static float Read(HXFillGauge::Getter getter, RKObject* object, float otherwise)
{
    // The `Getter` number is the index, so the entries must stand in the order of the enum. The
    // assertion below notices a missing entry, but not two that are swapped.
    static constexpr float (*table[])(RKObject*, float) = {
        [](RKObject*, float value) { return value; },
        CallGetter<ShipSubsystem, &ShipSubsystem::GetCondition>,
        CallGetter<ShipSubsystem, &ShipSubsystem::GetMaxCondition>,
        CallGetter<ShipSubsystem, &ShipSubsystem::GetCombinedConditionPercentage>,
        CallGetter<ShipSubsystem, &ShipSubsystem::GetConditionPercentage>,
        CallGetter<ShipSubsystem, &ShipSubsystem::IsDisabled>,
        CallGetter<PowerSubsystem, &PowerSubsystem::GetMainBatteryPower>,
        CallGetter<PowerSubsystem, &PowerSubsystem::GetMainBatteryLimit>,
        CallGetter<PowerSubsystem, &PowerSubsystem::GetBackupBatteryPower>,
        CallGetter<PowerSubsystem, &PowerSubsystem::GetBackupBatteryLimit>,
        CallGetter<PowerSubsystem, &PowerSubsystem::GetMainConduitCapacity>,
        CallGetter<PowerSubsystem, &PowerSubsystem::GetMaxMainConduitCapacity>,
    };
    static_assert(std::size(table) == HXFillGauge::MAX_MAIN_CONDUIT_CAPACITY + 1);
    return table[getter](object, otherwise);
}

HXFillGauge::Reading HXFillGauge::ReadGetters() const
{
    RKObject* subject = object;
    // Without a getter for the maximum it is 1, so the value is taken as the ratio itself: 0.4
    // fills 40 percent.
    return {Read(getters.current, subject, 0), Read(getters.maximum, subject, 1),
            Read(getters.alternate, subject, 0) == 1};
}

// -- Showing it -------------------------------------------------------------------------------------------------------

void HXFillGauge::UpdateAll()
{
    for (std::size_t i = 0; i < allGauges.size(); ++i) // by index: scripts may create and delete gauges meanwhile
        allGauges[i]->UpdateGauge();
}

void HXFillGauge::UpdateGauge()
{
    // A hidden gauge reads nothing, so its scripts do not run either.
    if (!IsCompletelyVisible())
        return;
    Reading reading;
    if (scriptModule.name && functions.current.name) {
        const ObjRef<HXFillGauge> self = this;
        reading = ReadScripts();
        if (!self)
            return;
    } else {
        reading = ReadGetters();
    }
    // A value of 30 with a maximum of 120 gives 0.25. A maximum of 0 counts as 1, so that 0 of 0
    // gives an empty bar and not NaN.
    const float ratio = reading.value / (reading.maximum == 0 ? 1 : reading.maximum);
    // The size is part of the comparison, so a resized gauge is shown again even when its reading
    // is the same.
    if (const Appearance appearance{ratio, GetWidth(), GetHeight(), direction, reading.isAlternate};
        appearance != shown)
        Show(appearance);
}

void HXFillGauge::Show(const Appearance& appearance)
{
    auto *fill = GetOwnChild<RKIcon>(FILL), *empty = GetOwnChild<RKIcon>(EMPTY);
    if (!fill || !empty)
        return;
    // Stored only when both icons exist. A gauge that lacks one tries again at the next update.
    shown = appearance;
    if (direction == LEFT_TO_RIGHT || direction == RIGHT_TO_LEFT) {
        // At a ratio of 0.25, a gauge 200 wide gets a fill of 50 and an empty part of 150. The
        // second size is taken from the fill's actual width, so the two add up even if the fill
        // was rounded.
        fill->Resize(appearance.ratio * GetWidth(), GetHeight(), false);
        empty->Resize(GetWidth() - fill->GetWidth(), GetHeight(), false);
    } else {
        fill->Resize(GetWidth(), appearance.ratio * GetHeight(), false);
        empty->Resize(GetWidth(), GetHeight() - fill->GetHeight(), false);
    }
    const bool isFromBottom = direction == BOTTOM_TO_TOP || direction == TOP_TO_BOTTOM;
    fill->AlignTo(nullptr, isFromBottom ? ALIGN_BR : direction == RIGHT_TO_LEFT ? ALIGN_UR : ALIGN_UL, ALIGN_UL, false);
    // The empty part goes to the end opposite the fill. In a vertical gauge it is as wide as the
    // pane, so the upper right corner simply means the top.
    empty->AlignTo(nullptr, direction == RIGHT_TO_LEFT ? ALIGN_UL : ALIGN_UR, ALIGN_UL, false);
    fill->SetColor(appearance.isAlternate ? &alternateColor : &fillColor);
    LayoutIcons();
}

// A gauge that is new or resized does not wait for the next frame's update, unless reading it would run scripts.
void HXFillGauge::Layout()
{
    if (getters.current && !functions.current.name)
        UpdateGauge();
    // Needed even after an update, because `UpdateGauge` skips `Show` when the look is unchanged.
    LayoutIcons();
}

// Kept apart from `Layout` so that `Show` can place the icons without starting another update,
// which would lead back to `Show`.
void HXFillGauge::LayoutIcons()
{
    RKPane::Layout();
    if (tileTexture)
        TileTextures();
}

// Sets the texture coordinates of the icon's left and right edges (`axis` x) or top and bottom edges (y).
static void SetTextureRange(RKIcon& icon, float NiPoint2::* axis, std::optional<float> near, float far)
{
    RKIconPoly* quad = icon.GetIconPoly();
    if (!quad)
        return;
    const std::span<NiPoint2, 4> corners = quad->GetTexCoords();
    const bool isAcross = axis == &NiPoint2::x;
    // The corners run from the upper left downwards and around: 0 and 1 are the left edge, 0 and 3
    // the top. Without `near`, that edge keeps its coordinates.
    if (near)
        corners[0].*axis = corners[isAcross ? 1 : 3].*axis = *near;
    corners[2].*axis = corners[isAcross ? 3 : 1].*axis = far;
    quad->Revise();
}

// The empty part shows a whole number of tiles, and the fill shows tiles of the same size.
void HXFillGauge::TileTextures()
{
    auto *fill = GetOwnChild<RKIcon>(FILL), *empty = GetOwnChild<RKIcon>(EMPTY);
    if (!fill || !empty)
        return;
    const bool isAcross = direction == LEFT_TO_RIGHT || direction == RIGHT_TO_LEFT;
    const auto axis = isAcross ? &NiPoint2::x : &NiPoint2::y;
    const float tile = fill->GetArtworkSize().*axis;
    // Written this way to stop at NaN too. The length is a divisor below.
    if (!(tile > 0))
        return;
    const float fillLength = fill->GetDesiredSize().*axis, emptyLength = empty->GetDesiredSize().*axis;
    // With tiles of 10, an empty part of 75 and a fill of 30, the empty part shows 7 tiles and the
    // fill 7 * 30 / 75 = 2.8, before pixel alignment. A tile is then about 10.7 long in both. If
    // the empty part is shorter than one tile, the fill uses the artwork's own size, here 30 / 10
    // = 3.
    const float emptyTiles = std::floor(emptyLength / tile);
    const float fillTiles = RKUIModule::PixelAlignValue(
        emptyTiles > 0 ? emptyTiles * fillLength / emptyLength : fillLength / tile, isAcross);

    if (direction == RIGHT_TO_LEFT) {
        // The ranges end at 0 on the right edge, so whole tiles count from there and the cut one
        // lies at the left end of the fill, next to the empty part.
        SetTextureRange(*empty, axis, -emptyTiles, 0);
        SetTextureRange(*fill, axis, -fillTiles, 0);
    } else if (direction == BOTTOM_TO_TOP) {
        SetTextureRange(*empty, axis, 0, emptyTiles);
        // For 2.8 tiles this runs from -1.8 at the top to 1 at the bottom, so the cut tile is at
        // the top.
        SetTextureRange(*fill, axis, 1 - fillTiles, 1);
    } else if (direction == LEFT_TO_RIGHT || direction == TOP_TO_BOTTOM) {
        SetTextureRange(*empty, axis, std::nullopt, emptyTiles);
        SetTextureRange(*fill, axis, std::nullopt, fillTiles);
    }
}

// -- Saving -----------------------------------------------------------------------------------------------------------

void HXFillGauge::Fields(Record& record)
{
    RKPane::Fields(record);
    record.Ref(object);
    record.Values(fillColor, emptyColor, alternateColor);
    // The flag tells a loading record which kind of source follows. Script names are stored only
    // for a gauge that has no getters.
    if (record.Flag(!getters.current && !getters.maximum && !getters.alternate)) {
        for (CachedName* name : {&scriptModule, &functions.current, &functions.maximum, &functions.alternate}) {
            if (record.Flag(name->text.has_value()))
                record.TextOrNull(name->text);
            // Only the text is stored, so the name for the calls has to be made again.
            if (record.IsLoading())
                name->Set(name->text);
        }
    } else {
        for (Getter* getter : {&getters.current, &getters.maximum, &getters.alternate}) {
            if (record.Flag(*getter != NO_GETTER))
                record.Values(*getter);
            // A number outside the enum would index beyond the table in `Read`, so it is replaced
            // and the record fails.
            if (*getter < NO_GETTER || *getter > MAX_MAIN_CONDUIT_CAPACITY) {
                *getter = NO_GETTER;
                record.Fail();
            }
        }
    }
    record.Values(direction, tileTexture);
}
