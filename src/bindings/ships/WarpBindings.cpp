/*
 * Makes the warp engine, the warp sequence, the warp set and the warp flash usable from scripts. A
 * constexpr table for each class pairs script names with member functions, static functions or
 * constants, and AddWarpBindings passes the tables on to AddClass. Most calls go straight to the
 * engine class. Small adapters stand in where the script's view differs from the C++ one: one
 * wraps a piece of a sequence, another accepts a rotation and drops it.
 */
#include "bindings/ships/SubsystemBindings.h"
#include "bindings/world/ClassLookups.h"
#include "script/PyEmbed.h"
#include "ships/ShipClass.h"
#include "ships/properties/WarpEngineProperty.h"
#include "ships/subsystems/WarpEngineSubsystem.h"
#include "ships/warp/WarpFlash.h"
#include "ships/warp/WarpSequence.h"
#include "ships/warp/WarpSet.h"
#include "world/placements/PlacementObject.h"

namespace Bindings {

// The effect time and the warp speed are registered with function and not method, so a script
// calls them without an engine instance. They are settings of the class, not of one ship's engine.
constexpr ScriptFunction warpEngineFunctions[] = {
    createSubsystem<WarpEngineSubsystem>,
    method<&WarpEngineSubsystem::GetProperty>("GetProperty"),
    method<&WarpEngineSubsystem::TransitionToState>("TransitionToState"),
    method<&WarpEngineSubsystem::GetWarpState>("GetWarpState"),
    method<&WarpEngineSubsystem::SetWarpState>("SetWarpState"),
    method<&WarpEngineSubsystem::Warp>("Warp"),
    method<&WarpEngineSubsystem::GetWarpSequence>("GetWarpSequence"),
    method<&WarpEngineSubsystem::GetPlacement>("GetPlacement"),
    method<&WarpEngineSubsystem::SetPlacement>("SetPlacement"),
    method<&WarpEngineSubsystem::SetExitPoint>("SetExitPoint"),
    method<&WarpEngineSubsystem::GetWarpExitLocation>("GetWarpExitLocation"),
    method<&WarpEngineSubsystem::GetWarpExitRotation>("GetWarpExitRotation"),
    function<&WarpEngineSubsystem::GetWarpEffectTime>("GetWarpEffectTime"),
    function<&WarpEngineSubsystem::SetWarpEffectTime>("SetWarpEffectTime"),
    function<&WarpEngineSubsystem::GetWarpSpeed>("GetWarpSpeed"),
    function<&WarpEngineSubsystem::SetWarpSpeed>("SetWarpSpeed"),
    {"WES_NOT_WARPING", WarpEngineSubsystem::WES_NOT_WARPING},
    {"WES_WARP_INITIATED", WarpEngineSubsystem::WES_WARP_INITIATED},
    {"WES_WARP_BEGINNING", WarpEngineSubsystem::WES_WARP_BEGINNING},
    {"WES_WARP_ENDING", WarpEngineSubsystem::WES_WARP_ENDING},
    {"WES_WARPING", WarpEngineSubsystem::WES_WARPING},
    {"WES_DEWARP_INITIATED", WarpEngineSubsystem::WES_DEWARP_INITIATED},
    {"WES_DEWARP_BEGINNING", WarpEngineSubsystem::WES_DEWARP_BEGINNING},
    {"WES_DEWARP_ENDING", WarpEngineSubsystem::WES_DEWARP_ENDING},
};

// As an instance of its own class, so that scripts can use the four lists as sequences.
static ScriptRef GetWarpPiece(const WarpSequence& sequence, std::int32_t index)
{
    // This is null when the sequence has nothing at that index, so it has to be tested before it
    // is packed.
    RKAction* const piece = sequence.GetWarpSequencePiece(index);
    // Pack is reached only with a real action. Otherwise the caller gets an empty ScriptRef in
    // place of a wrapper around null.
    return piece ? ScriptCalls::ToScript(ScriptCalls::Pack(piece)) : ScriptRef();
}

// The constructor entry and "Create" lead to the same factory, and both fill in nullptr when the
// last argument is left out. GetWarpSequencePiece is bound to the adapter above instead of the
// member function, which would hand out the bare action pointer.
constexpr ScriptFunction warpSequenceFunctions[] = {
    create<&WarpSequence::Create>(nullptr),
    function<&WarpSequence::Create>("Create", nullptr),
    method<&WarpSequence::AddActionBeforeWarp>("AddActionBeforeWarp", 0.0f),
    method<&WarpSequence::AddActionDuringWarp>("AddActionDuringWarp", 0.0f),
    method<&WarpSequence::AddActionPostDuringWarp>("AddActionPostDuringWarp", 0.0f),
    method<&WarpSequence::AddActionAfterWarp>("AddActionAfterWarp", 0.0f),
    method<&GetWarpPiece>("GetWarpSequencePiece"),
    method<&WarpSequence::GetShip>("GetShip"),
    method<&WarpSequence::GetOrigin>("GetOrigin"),
    method<&WarpSequence::GetDestination>("GetDestination"),
    method<&WarpSequence::GetDestinationSet>("GetDestinationSet"),
    method<&WarpSequence::GetPlacementName>("GetPlacementName"),
    method<&WarpSequence::SetPlacement>("SetPlacement"),
    method<&WarpSequence::GetExitPoint>("GetExitPoint"),
    method<&WarpSequence::SetExitPoint>("SetExitPoint"),
    method<&WarpSequence::GetTimeToWarp>("GetTimeToWarp"),
    method<&WarpSequence::GetDestinationEpisode>("GetDestinationEpisode"),
    method<&WarpSequence::GetDestinationMission>("GetDestinationMission"),
    method<&WarpSequence::SetEventDestination>("SetEventDestination"),
    function<&WarpSequence::GetWarpSet>("GetWarpSet"),
    {"PRE_WARP_SEQUENCE", WarpSequence::PRE_WARP_SEQUENCE},
    {"DURING_WARP_SEQUENCE", WarpSequence::DURING_WARP_SEQUENCE},
    {"POST_DURING_WARP_SEQUENCE", WarpSequence::POST_DURING_WARP_SEQUENCE},
    {"POST_WARP_SEQUENCE", WarpSequence::POST_WARP_SEQUENCE},
    {"WARP_BEGIN_ACTION", WarpSequence::WARP_BEGIN_ACTION},
    {"WARP_END_ACTION", WarpSequence::WARP_END_ACTION},
    {"DEWARP_BEGIN_ACTION", WarpSequence::DEWARP_BEGIN_ACTION},
    {"DEWARP_END_ACTION", WarpSequence::DEWARP_END_ACTION},
    {"WARP_ENTER_ACTION", WarpSequence::WARP_ENTER_ACTION},
    {"DEWARP_FINISH_ACTION", WarpSequence::DEWARP_FINISH_ACTION},
    {"MOVE_ACTION_1", WarpSequence::MOVE_ACTION_1},
    {"MOVE_ACTION_2", WarpSequence::MOVE_ACTION_2},
};

// WarpSet::Create has a default argument, which a function pointer cannot carry. The constructor
// entry therefore repeats the default as 0, while "Create" goes through a lambda that takes
// nothing and lets C++ supply it. If the C++ default changes, the 0 here does not follow.
constexpr ScriptFunction warpSetFunctions[] = {
    create<&WarpSet::Create>(0),
    function<+[] { return WarpSet::Create(); }>("Create"),
    method<&WarpSet::SetNumTrails>("SetNumTrails", false),
    method<&WarpSet::GetNumTrails>("GetNumTrails"),
    method<&WarpSet::SetForceUpdate>("SetForceUpdate"),
};

// The rotation has no effect, since the sprite faces the camera.
static WarpFlash* NewFlashWithoutShip(SetClass* set, const NiPoint3& location, const NiMatrix3& /*rotation*/,
                                      float size, float duration)
{
    // Scripts still pass the rotation in third place. A call with set, location, rotation and size
    // 2.0 arrives here as set, location and 2.0, with DEFAULT_DURATION filled in by the table.
    return WarpFlash::CreateWithoutShip(set, location, size, duration);
}

// There is no constructor entry, so a script makes a flash by one of the two named factories.
constexpr ScriptFunction warpFlashFunctions[] = {
    function<&WarpFlash::Create>("Create", WarpFlash::DEFAULT_DURATION),
    function<&NewFlashWithoutShip>("CreateWithoutShip", WarpFlash::DEFAULT_DURATION),
    CLASS_LOOKUPS(WarpFlash),
};

// The tables are constexpr at namespace scope and last as long as the program, so a class
// description may go on pointing into them after this returns.
void AddWarpBindings()
{
    AddClass(scriptClass<WarpEngineSubsystem>(warpEngineFunctions));
    AddClass(scriptClass<WarpSequence>(warpSequenceFunctions, NOT_MADE_BY_ID));
    AddClass(scriptClass<WarpSet>(warpSetFunctions, NOT_MADE_BY_ID));
    AddClass(scriptClass<WarpFlash>(warpFlashFunctions, NOT_MADE_BY_ID));
}

} // namespace Bindings
