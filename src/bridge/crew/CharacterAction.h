#pragma once

#include "framework/ProgramConstants.h"
#include "framework/actions/RKAction.h"
#include "framework/texts/DatabaseRef.h"
#include "framework/texts/OptionalText.h"

class CharacterClass;

// The types in the order of their numbers, each with its name in debug logs.
// clang-format off
#define CHARACTER_ACTION_TYPES(X) \
    X(AT_SET_LOCATION, "SetLocation") \
    X(AT_SET_LOCATION_NAME, "SetLocationName") \
    X(AT_MOVE, "Move") \
    X(AT_TURN, "Turn") \
    X(AT_TURN_NOW, "") \
    X(AT_TURN_BACK, "TurnBack") \
    X(AT_TURN_BACK_NOW, "TurnBackNow") \
    X(AT_DEFAULT, "Default") \
    X(AT_BREATHE, "Breathe") \
    X(AT_FORCE_BREATHE, "Force Breathe") \
    X(AT_SPEAK_LINE, "SpeakLine") \
    X(AT_SPEAK_LINE_NO_FLAP_LIPS, "SpeakLineNoFlap") \
    X(AT_SAY_LINE, "SayLine") \
    X(AT_SAY_LINE_AFTER_TURN, "SayLineAfterTurn") \
    X(AT_PLAY_ANIMATION, "PlayAnimation") \
    X(AT_PLAY_ANIMATION_FILE, "PlayAnimationFile") \
    X(AT_LOOK_AT_ME, "LookAtMe") \
    X(AT_LOOK_AT_ME_NOW, "LookAtMeNow") \
    X(AT_WATCH_ME, "WatchMe") \
    X(AT_STOP_WATCHING_ME, "StopWatchingMe!") \
    X(AT_MENU_UP, "MenuUp") \
    X(AT_MENU_DOWN, "MenuDown") \
    X(AT_SET_AUDIO_MODE, "SetAudioMode") \
    X(AT_ENABLE_RANDOM_ANIMATIONS, "EnableRandom") \
    X(AT_DISABLE_RANDOM_ANIMATIONS, "DisableRandom") \
    X(AT_GLANCE_AT, "GlanceAt") \
    X(AT_GLANCE_AWAY, "GlanceAway") \
    X(AT_BECOME_ACTIVE, "BecomeActive") \
    X(AT_BECOME_INACTIVE, "BecomeInactive") \
    X(AT_ENABLE_MENU, "EnableMenu") \
    X(AT_DISABLE_MENU, "DisableMenu") \
    X(AT_ENABLE_INITIATIVE, "EnableInitiative") \
    X(AT_DISABLE_INITIATIVE, "DisableInitiative") \
    X(AT_SET_STATUS, "SetStatus")
// clang-format on

enum CharacterActionType : std::int32_t {
#define ACTION_TYPE(name, description) name,
    CHARACTER_ACTION_TYPES(ACTION_TYPE)
#undef ACTION_TYPE
};

// An order to a crew member as a step of a sequence: walk, turn, speak, open the menu.
//
//   scene->AppendAction(new CharacterAction(helm, AT_TURN, "Captain"));
//   scene->AppendAction(new CharacterAction(helm, AT_SPEAK_LINE, "WheelAye"));
//   scene->AppendAction(new CharacterAction(helm, AT_TURN_BACK));
//
// Walks, turns, glances, animations and lines complete when the character has finished; turning back and all other
// orders complete at once. So does an order that cannot be carried out. While the game is paused an action waits.
class CharacterAction : public RKAction {
    RK_CLASS(CharacterAction, RKAction, CT_CHARACTER_ACTION, Creatable{})

    explicit CharacterAction(std::int32_t id = 0) : RKAction(id) {}
    // Without a database it takes the character's. A line can be spoken without a character.
    CharacterAction(CharacterClass* character_, CharacterActionType type_, const char* detail_ = nullptr,
                    const char* secondText_ = nullptr, std::int32_t value_ = 0, RKLocalizationDatabase* texts = nullptr,
                    std::int32_t priority_ = CSP_NORMAL, std::int32_t subPriority_ = 0);

    // The character is looked up when the action plays. Nothing changes unless both names are given.
    void UseNameAndSetInsteadOfObject(const char* objectName, const char* inSet);

    void Play() override;
    void Skip() override; // with its spoken line, which may still be waiting

    CharacterActionType GetActionType() const { return type; }
    const char* GetDetail() const { return detail.Get(); }
    void SetPriority(std::int32_t newPriority) { priority = newPriority; }
    void SetSubPriority(std::int32_t newSubPriority) { subPriority = newSubPriority; }

    static void SetSkipAllLines(bool on) { skipAllLines = on; } // critical ones still reach the mission log

    // Makes "x.LIP" of each marker file "x.lwv" in the folder. "x part2.lwv" continues "x.lwv".
    static void ConvertFolderLWVs(const char* folder);

    void Fields(Record& record) override;

private:
    void FindCharacterByName();
    // Both return true if `done` will be sent later, false if the action is complete.
    bool GiveOrder(CharacterClass& actor, RKEvent* done);
    bool Speak(RKEvent* done);
    void GiveInstantOrder(CharacterClass& actor, const char* what);
    const char* GetDescription() const;

    static inline bool skipAllLines = false;

    ObjRef<CharacterClass> character;
    CharacterActionType type = AT_DEFAULT;
    DatabaseRef database;
    OptionalText detail;                // the location, target, animation or line
    OptionalText secondText;            // whom to turn to for a line; the speaker's name for a line without a character
    std::int32_t value = 0;             // not 0: turn back after the line; the animation cannot be interrupted
    std::int32_t priority = CSP_NORMAL; // of a line; the mode for AT_SET_AUDIO_MODE
    std::int32_t subPriority = 0;
    OptionalText characterName, setName;
    ObjRef<RKAction> spokenLine;
};
