/*
 * Gives scripts control of bridge characters, of the queued actions that drive them and of the
 * phonemes used for their faces. Three constant tables hold the script names: entries made with
 * method act on an object, entries made with function need none, and plain name and value pairs
 * become constants. Small adapters fix a state flag, reach through to a character's face, or build
 * an action from a script's arguments. AddCharacterBindings registers the three tables, each with
 * its own flags.
 */
#include "bindings/world/ClassLookups.h"
#include "bridge/crew/CharacterAction.h"
#include "bridge/crew/CharacterClass.h"
#include "script/binding/Bindings.h"
#include "ui/text/RKParagraph.h"
#include "widgets/HXTopLevelMenu.h"

namespace Bindings {

using Character = CharacterClass;

// Turns the general flag test into a question without arguments, one function for each flag, so
// that it can sit in the table. IsTurned, for example, runs HasState<CS_TURNED> and gives the same
// answer as IsStateSet called with CS_TURNED. It keeps no state of its own, so both forms always
// agree.
template <std::int32_t FLAG> static bool HasState(const Character& character) { return character.IsStateSet(FLAG); }

// Create accepts a third number and drops it; its default of 0 lets scripts pass two or three
// arguments with the same result. Other values after a name also stand for the last parameters:
// SetWalkOnChance without an argument uses 0.05, and PlayAnimation without its last two uses 0 and
// null. The CS_, CAT_ and CAM_ constants follow the C++ enums, but the CPT_ and EST_ numbers are
// written out here. The EST_ values run from 0 to 42 without a gap, so inserting one in the middle
// would shift the meaning of those after it.
constexpr ScriptFunction characterFunctions[] = {
    function<+[](const char* body, const char* head, std::int32_t) { return Character::Create(body, head); }>("Create",
                                                                                                              0),
    function<+[]() -> Character* { return nullptr; }>("CreateNull"),
    CLASS_LOOKUPS(Character),
    function<&Character::GetCharacterFromMenu>("GetCharacterFromMenu"),
    method<&Character::SetName>("SetName"),
    method<&Character::SetCharacterName>("SetCharacterName"),
    method<&Character::GetCharacterName>("GetCharacterName"),
    method<&Character::SetYesSir>("SetYesSir"),
    method<&Character::GetYesSir>("GetYesSir"),
    method<&Character::SetSize>("SetSize"),
    method<&Character::GetSize>("GetSize"),
    method<&Character::SetGender>("SetGender"),
    method<&Character::GetGender>("GetGender"),

    method<&Character::IsStateSet>("IsStateSet"),
    method<&HasState<Character::CS_STANDING>>("IsStanding"),
    method<&HasState<Character::CS_TURNED>>("IsTurned"),
    method<&HasState<Character::CS_UI_DISABLED>>("IsUIDisabled"),
    method<&HasState<Character::CS_GLANCING>>("IsGlancing"),
    method<&HasState<Character::CS_INITIATIVE>>("IsInitiativeOn"),
    method<&Character::SetFlags>("SetFlags"),
    method<&Character::ClearFlags>("ClearFlags"),
    method<&Character::SetStanding>("SetStanding"),
    method<&Character::SetInitiative>("SetInitiative"),
    method<&Character::SetActive>("SetActive"),
    method<&Character::IsActive>("IsActive"),
    method<&Character::SetAsExtra>("SetAsExtra", true),
    method<&Character::IsAnExtra>("IsAnExtra"),
    function<&Character::SetAllowExtras>("SetAllowExtras", true),
    function<&Character::SetWalkOnChance>("SetWalkOnChance", 0.05),
    function<&Character::GetWalkOnChance>("GetWalkOnChance"),

    method<&Character::ReplaceBodyAndHead>("ReplaceBodyAndHead"),
    method<&Character::MorphBody>("MorphBody", nullptr),
    method<&Character::GetHeadHeight>("GetHeadHeight"),
    method<&Character::SetLocation>("SetLocation"),
    method<&Character::SetLocationName>("SetLocationName"),
    method<&Character::GetLocation>("GetLocation"),
    method<&Character::GetTurnTowardsLocation>("GetTurnTowardsLocation"),

    method<&Character::AddAnimation>("AddAnimation"),
    method<&Character::AddRandomAnimation>("AddRandomAnimation", 0, 1, false),
    method<&Character::SetRandomAnimationEnabled>("SetRandomAnimationEnabled"),
    method<&Character::IsRandomAnimationEnabled>("IsRandomAnimationEnabled"),
    method<&Character::SetRandomAnimationChance>("SetRandomAnimationChance"),
    method<&Character::GetRandomAnimationChance>("GetRandomAnimationChance"),
    method<&Character::MoveTo>("MoveTo", nullptr),
    method<&Character::GlanceAt>("GlanceAt", nullptr),
    method<&Character::GlanceAway>("GlanceAway", nullptr),
    method<&Character::TurnTowards>("TurnTowards", nullptr),
    method<&Character::TurnBack>("TurnBack", nullptr),
    method<&Character::Breathe>("Breathe", nullptr),
    method<&Character::PlayAnimation>("PlayAnimation", 0, nullptr),
    method<&Character::PlayAnimationFile>("PlayAnimationFile", false, nullptr),
    method<&Character::SetCurrentAnimation>("SetCurrentAnimation", 0, nullptr),
    method<&Character::SetAnimationDoneEvent>("SetAnimationDoneEvent", 0),
    method<&Character::IsAnimating>("IsAnimating"),
    method<&Character::IsGoingToAnimate>("IsGoingToAnimate"),
    method<&Character::IsAnimatingInterruptable>("IsAnimatingInterruptable"),
    method<&Character::IsAnimatingNonInterruptable>("IsAnimatingNonInterruptable"),
    method<&Character::ClearAnimationsOfType>("ClearAnimationsOfType"),
    method<&Character::ClearExtraAnimations>("ClearExtraAnimations"),
    method<&Character::ClearAnimations>("ClearAnimations"),

    method<&Character::SetDatabase>("SetDatabase"),
    method<&Character::GetDatabase>("GetDatabase"),
    method<&Character::SetAudioMode>("SetAudioMode"),
    method<&Character::GetAudioMode>("GetAudioMode"),
    method<&Character::SpeakLine>("SpeakLine", CSP_NORMAL, 0, nullptr),
    method<&Character::SayLine>("SayLine", nullptr, false, CSP_NORMAL, 0, false, nullptr),
    method<&Character::AddSoundToQueue>("AddSoundToQueue", CSP_NORMAL, 0),
    method<&Character::IsSpeaking>("IsSpeaking"),
    method<&Character::IsReadyToSpeak>("IsReadyToSpeak"),
    method<&Character::GetLastTalkTime>("GetLastTalkTime"),
    function<&Character::IsSomeoneSpeaking>("IsSomeoneSpeaking"),
    function<&Character::SetVolumeForLineType>("SetVolumeForLineType", 1.0),
    function<&Character::GetVolumeForLineType>("GetVolumeForLineType"),

    method<+[](Character& character, const char* name, const char* file) { character.GetFace().AddImage(name, file); }>(
        "AddFacialImage"),
    method<+[](Character& character, const RKPhoneme& expression, std::int32_t code, std::int32_t group) {
        // The face does the work, and its result goes back to the script. With code and group left
        // out both are 0, so AddPhoneme(expression) means AddExpression(expression, 0, 0). The
        // expression comes in by reference, which means a script cannot pass null for it the way
        // it can for a pointer parameter.
        return character.GetFace().AddExpression(expression, code, group);
    }>("AddPhoneme", 0, 0),
    function<+[](bool on) { RKPhonemeGenerator::showDebugging = on; }>("ShowPhonemeDebugging"),
    method<&Character::UsePhonemeGroup>("UsePhonemeGroup"),
    method<&Character::SetAnimatedSpeaking>("SetAnimatedSpeaking"),
    method<&Character::UsesAnimatedSpeaking>("UsesAnimatedSpeaking"),
    method<&Character::Blink>("Blink"),
    method<&Character::SetBlinkChance>("SetBlinkChance"),
    method<&Character::GetBlinkChance>("GetBlinkChance"),
    method<&Character::SetBlinkStages>("SetBlinkStages"),
    method<&Character::SetBlinkAnimation>("SetBlinkAnimation"),

    method<&Character::SetMenu>("SetMenu"),
    method<&Character::GetMenu>("GetMenu"),
    method<&Character::SetMenuEnabled>("SetMenuEnabled"),
    method<&Character::IsMenuEnabled>("IsMenuEnabled"),
    method<&Character::MenuUp>("MenuUp"),
    method<&Character::MenuDown>("MenuDown"),
    method<&Character::IsMenuUp>("IsMenuUp"),
    method<&Character::AddPositionZoom>("AddPositionZoom", nullptr),
    method<&Character::GetPositionZoom>("GetPositionZoom"),
    method<&Character::GetPositionLookAtName>("GetPositionLookAtName"),
    method<&Character::SetLookAtAdj>("SetLookAtAdj"),
    method<&Character::LookAtMe>("LookAtMe"),

    method<&Character::SetStatus>("SetStatus", 0),
    method<&Character::GetStatus>("GetStatus", 0),
    method<&Character::ClearStatus>("ClearStatus", 0),
    method<&Character::GetStatusBox>("GetStatusBox"),
    method<&Character::ToolTip>("ToolTip"),
    function<&Character::SetCurrentToolTipOwner>("SetCurrentToolTipOwner"),
    function<&Character::GetCurrentToolTipOwner>("GetCurrentToolTipOwner"),
    function<&Character::SetToolTipsEnabled>("SetToolTipsEnabled"),
    function<&Character::AreToolTipsEnabled>("AreToolTipsEnabled"),
    function<&Character::SetCollisionAlertEnabled>("SetCollisionAlertEnabled"),
    function<&Character::IsCollisionAlertEnabled>("IsCollisionAlertEnabled"),

    {"CS_IDLE", Character::CS_IDLE},
    {"CS_STANDING", Character::CS_STANDING},
    {"CS_GLANCING", Character::CS_GLANCING},
    {"CS_TURNED", Character::CS_TURNED},
    {"CS_UI_DISABLED", Character::CS_UI_DISABLED},
    {"CS_HIDDEN", Character::CS_HIDDEN},
    {"CS_INITIATIVE", Character::CS_INITIATIVE},
    {"CS_MIDDLE", Character::CS_MIDDLE},
    {"CS_SEATED", Character::CS_SEATED},
    {"CS_VISIBLE", Character::CS_VISIBLE},
    {"CS_CLEAR_GLANCE", Character::CS_CLEAR_GLANCE},
    {"CS_CLEAR_TURNED", Character::CS_CLEAR_TURNED},
    {"CS_UI_ENABLED", Character::CS_UI_ENABLED},
    {"CS_STOP_INITIATIVE", Character::CS_STOP_INITIATIVE},
    {"CAT_BREATHE", CAT_BREATHE},
    {"CAT_INTERRUPTABLE", CAT_INTERRUPTABLE},
    {"CAT_NON_INTERRUPTABLE", CAT_NON_INTERRUPTABLE},
    {"CAT_TURN", CAT_TURN},
    {"CAT_TURN_BACK", CAT_TURN_BACK},
    {"CAT_GLANCE", CAT_GLANCE},
    {"CAT_GLANCE_BACK", CAT_GLANCE_BACK},
    {"CAM_MUTE", Character::CAM_MUTE},
    {"CAM_EXTREMELY_VOCAL", Character::CAM_EXTREMELY_VOCAL},
    {"CAM_VOCAL", Character::CAM_VOCAL},
    {"CAM_REDUCED", Character::CAM_REDUCED},
    {"MALE", Character::MALE},
    {"FEMALE", Character::FEMALE},
    {"MAX_GENDERS", Character::MAX_GENDERS},
    {"SMALL", Character::SMALL},
    {"MEDIUM", Character::MEDIUM},
    {"LARGE", Character::LARGE},
    {"MAX_SIZES", Character::MAX_SIZES},
    {"BOTH", Character::BOTH},
    {"SITTING_ONLY", Character::SITTING_ONLY},
    {"STANDING_ONLY", Character::STANDING_ONLY},

    // Phoneme types and station tasks, which only scripts use.
    {"CPT_DEFAULT", -1},
    {"CPT_BLINK", 0},
    {"CPT_SPEAK", 1},
    {"CPT_EYEBROW", 2},
    {"EST_ALERT_GREEN", 0},
    {"EST_ALERT_YELLOW", 1},
    {"EST_ALERT_RED", 2},
    {"EST_REPORT_OVERVIEW", 3},
    {"EST_REPORT_ENGINES", 4},
    {"EST_REPORT_WEAPONS", 5},
    {"EST_REPORT_SHIELDS", 6},
    {"EST_REPORT_REPAIR", 7},
    {"EST_REPORT_SENSORS", 8},
    {"EST_REPORT_DESTINATION", 9},
    {"EST_REPORT_SPEED", 10},
    {"EST_REPORT_ETA", 11},
    {"EST_SHIP_STATUS", 12},
    {"EST_TARGET_STATUS", 13},
    {"EST_TRANSFER_POWER_WEAPONS", 14},
    {"EST_TRANSFER_POWER_SHIELDS_FORE", 15},
    {"EST_TRANSFER_POWER_SHIELDS_AFT", 16},
    {"EST_TRANSFER_POWER_SHIELDS_PORT", 17},
    {"EST_TRANSFER_POWER_SHIELDS_STARBOARD", 18},
    {"EST_TRANSFER_POWER_SHIELDS_DORSAL", 19},
    {"EST_TRANSFER_POWER_SHIELDS_VENTRAL", 20},
    {"EST_TRANSFER_POWER_SENSORS", 21},
    {"EST_TRANSFER_POWER_ENGINES", 22},
    {"EST_REPAIR_PHASERS", 23},
    {"EST_REPAIR_TORPEDO_TUBES", 24},
    {"EST_REPAIR_SENSORS", 25},
    {"EST_REPAIR_IMPULSE_ENGINES", 26},
    {"EST_REPAIR_WARP_ENGINES", 27},
    {"EST_REPAIR_TRACTOR_BEAM", 28},
    {"EST_REPAIR_ENGINEERING", 29},
    {"EST_SET_COURSE_TO_MISSION_AREA", 30},
    {"EST_SET_COURSE_TO_PLANET", 31},
    {"EST_SET_COURSE_INTERCEPT", 32},
    {"EST_SET_COURSE_FOLLOW", 33},
    {"EST_SCAN_OBJECT", 34},
    {"EST_SCAN_AREA", 35},
    {"EST_ATTACK_BEAM_WEAPON", 36},
    {"EST_ATTACK_WARHEAD", 37},
    {"EST_ATTACK_IMPULSE_ENGINES", 38},
    {"EST_ATTACK_WARP_ENGINES", 39},
    {"EST_ATTACK_SENSORS", 40},
    {"EST_ATTACK_ENGINEERING", 41},
    {"EST_ATTACK_TRACTOR_BEAM", 42},
};

// A constructor has no address to put in a table, so this function stands in for it. The order of
// its parameters is the order of the script's arguments. The Create entry has defaults for the
// last six, so a script must give the character and the type; with just those two, both texts and
// the database are null, value and subPriority are 0, and priority is CSP_NORMAL.
static CharacterAction* NewCharacterAction(Character* character, CharacterActionType type, const char* detail,
                                           const char* secondText, std::int32_t value, RKLocalizationDatabase* texts,
                                           std::int32_t priority, std::int32_t subPriority)
{
    // The pointer goes straight to the caller and no copy of it is kept here, so this function
    // plays no part in ending the action's life.
    return new CharacterAction(character, type, detail, secondText, value, texts, priority, subPriority);
}

// Builds an action for a character that is given by name and set instead of by pointer. It takes
// the two strings where NewCharacterAction takes the character, and the parameters from type
// onward are the same, which is why both entries can share one list of six defaults.
static CharacterAction* NewCharacterActionByName(const char* name, const char* set, CharacterActionType type,
                                                 const char* detail, const char* secondText, std::int32_t value,
                                                 RKLocalizationDatabase* texts, std::int32_t priority,
                                                 std::int32_t subPriority)
{
    // Null is passed on purpose, as there is no character pointer to give; the name and set take
    // its place in the next step.
    auto* action = new CharacterAction(nullptr, type, detail, secondText, value, texts, priority, subPriority);
    // This has to happen before the action is returned, or the script would receive one with
    // neither a character nor a name. Scripts can also call this method themselves, so an action
    // made with Create can be switched over to a name later.
    action->UseNameAndSetInsteadOfObject(name, set);
    return action;
}

// The action type constants come from the CHARACTER_ACTION_TYPES list: ACTION_CONSTANT turns an
// item called N into the pair "N" and N and drops its description. A type added to that list
// therefore reaches scripts without an edit here. The macro is undefined right after use so that
// it can't affect later code. SetSkipAllLines and ConvertFolderLWVs are function entries and so
// need no action object.
constexpr ScriptFunction characterActionFunctions[] = {
    function<&NewCharacterAction>("Create", nullptr, nullptr, 0, nullptr, CSP_NORMAL, 0),
    function<&NewCharacterActionByName>("CreateByName", nullptr, nullptr, 0, nullptr, CSP_NORMAL, 0),
    method<&CharacterAction::UseNameAndSetInsteadOfObject>("UseNameAndSetInsteadOfObject"),
    method<&CharacterAction::Play>("Play"),
    method<&CharacterAction::Completed>("Completed"),
    method<&CharacterAction::GetActionType>("GetActionType"),
    method<&CharacterAction::GetDetail>("GetDetail"),
    method<&CharacterAction::SetPriority>("SetPriority"),
    method<&CharacterAction::SetSubPriority>("SetSubPriority"),
    function<&CharacterAction::SetSkipAllLines>("SetSkipAllLines"),
    function<+[](WritePath folder) { CharacterAction::ConvertFolderLWVs(folder); }>("ConvertFolderLWVs"),
#define ACTION_CONSTANT(name, description) {#name, name},
    CHARACTER_ACTION_TYPES(ACTION_CONSTANT)
#undef ACTION_CONSTANT
};

// Phonemes use create<> where the other two tables name a creating function, so there is no
// adapter to keep in step with the constructor. AddPart can be called without its last two
// arguments, which are then 0.0 and -1.0.
constexpr ScriptFunction phonemeFunctions[] = {
    create<RKPhoneme>(),
    method<&RKPhoneme::AddPart>("AddPart", 0.0, -1.0),
};

// The tables are constants at namespace scope and live as long as the program, so the script layer
// may go on referring to them after this returns. A new table has no effect until it is added
// here.
void AddCharacterBindings()
{
    AddClass(scriptClass<Character>(characterFunctions, NOT_MADE_BY_ID));
    AddClass(scriptClass<CharacterAction>(characterActionFunctions));
    // Of the three classes just this one gets DIES_WITH_SHADOW. Phonemes are made by the script
    // through create<> and passed to AddPhoneme by reference, so their lifetime is handled apart
    // from that of characters and actions.
    AddClass(scriptClass<RKPhoneme>(phonemeFunctions, DIES_WITH_SHADOW));
}

} // namespace Bindings
