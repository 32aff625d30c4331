#pragma once

#include "bridge/crew/CharacterAnimation.h"
#include "bridge/crew/CharacterFace.h"
#include "bridge/crew/IdleAnimationList.h"
#include "framework/ProgramConstants.h"
#include "framework/objects/Ownership.h"
#include "framework/texts/DatabaseRef.h"
#include "framework/texts/RKStringToStringMap.h"
#include "widgets/HXTopLevelMenu.h"
#include "world/objects/ObjectClass.h"

#include <array>
#include <deque>

class CharacterSpeakingQueue;
class RKAnimNode;
class RKPane;
class RKParagraph;
class RKSequence;

// A member of the bridge crew: a skinned body with a separate head, a named location, a menu and a tooltip.
//
// The program decides when a character moves and scripts decide how. An animation is asked for by a name built from the
// location ("WheelTurnCaptain"); the name is mapped to a script function, which returns an action. These actions play
// one at a time through a queue (see CharacterAnimation.h), and spoken lines through another (CharacterSpeakingQueue).
// Whatever either queue drops is completed, so a sequence that waits for it goes on.
//
// Left alone, a character who can be seen blinks and plays idle animations. Missions direct one with CharacterActions.
class CharacterClass : public ObjectClass, public MenuOwner {
    RK_CLASS(CharacterClass, ObjectClass, CT_CHARACTER, Creatable{}, OwnHandlers{}, ClassFlags{KEPT_IN_CLASS_LISTS})

    // From CS_MIDDLE up these are done codes: an animation's done event carries one, and it clears the flag it names.
    enum State : std::int32_t {
        CS_IDLE = 0,
        CS_STANDING = 1,
        CS_GLANCING = 2,
        CS_TURNED = 4,
        CS_UI_DISABLED = 8, // no menu and no tooltip, as while walking
        CS_HIDDEN = 16,     // not stored: hides the model, and CS_VISIBLE shows it
        CS_INITIATIVE = 32,
        CS_MIDDLE = 64,
        CS_SEATED = 128,
        CS_VISIBLE = 256,
        CS_CLEAR_GLANCE = 512,
        CS_CLEAR_TURNED = 1024,
        CS_UI_ENABLED = 2048,
        CS_STOP_INITIATIVE = 4056,
    };
    enum AudioMode : std::int32_t { CAM_MUTE, CAM_EXTREMELY_VOCAL, CAM_VOCAL, CAM_REDUCED };
    enum Gender : std::int32_t { MALE, FEMALE, MAX_GENDERS };
    enum Size : std::int32_t { SMALL, MEDIUM, LARGE, MAX_SIZES };
    enum Posture : std::int32_t { BOTH, SITTING_ONLY, STANDING_ONLY, POSTURES };

    explicit CharacterClass(std::int32_t id); // for loads
    CharacterClass();
    ~CharacterClass() override;

    // Load the body with the root "Bip01" first. If it cannot be read, the character has no model.
    static CharacterClass* Create(const char* bodyFile, const char* headFile);
    static CharacterClass* GetObject(const SetClass* set, const char* name); // in any set for null
    static CharacterClass* GetCharacterFromMenu(const RKObject* menu);       // among those of the set "bridge"

    void Update(float time) override; // nothing moves without a living player's ship

    // -- Identity: stored for scripts ---------------------------------------------------------------------------------
    void SetName(const char* newName) override; // also the character name, if there is none yet
    const char* GetCharacterName() const { return characterName.Get(); } // the key of the speaker's name in subtitles
    void SetCharacterName(const char* text) { characterName = text; }
    const char* GetYesSir() const { return yesSir.Get(); } // the line that acknowledges an order
    void SetYesSir(const char* line) { yesSir = line; }
    std::int32_t GetSize() const { return size; }
    void SetSize(std::int32_t value) { size = value; }
    std::int32_t GetGender() const { return gender; }
    void SetGender(std::int32_t value) { gender = value; }

    // -- State --------------------------------------------------------------------------------------------------------
    bool IsStateSet(std::int32_t mask) const { return state & mask; }
    void SetFlags(std::int32_t mask);
    void ClearFlags(std::int32_t mask);
    void SetStanding(bool on) { on ? SetFlags(CS_STANDING) : ClearFlags(CS_STANDING); }
    void SetInitiative(bool on) { on ? SetFlags(CS_INITIATIVE) : ClearFlags(CS_INITIATIVE); }
    bool IsActive() const { return isActive; } // the player is dealing with this character
    void SetActive(bool on);

    // An extra walks between the locations "L" (off stage) and "G" by itself; only one walks at a time.
    bool IsAnExtra() const { return isExtra; }
    void SetAsExtra(bool on) { isExtra = on; }
    static void SetAllowExtras(bool on) { allowExtras = on; }
    static float GetWalkOnChance() { return walkOnChance; } // in each frame in which a walk is due
    static void SetWalkOnChance(float chance) { walkOnChance = chance; }

    // -- Model (CharacterClass_Model.cpp) -----------------------------------------------------------------------------
    void SetNiObject(NiAVObject* newModel) override;
    // Gives the character its own textures and rebuilds the face. The body's may be null.
    void ReplaceBodyAndHead(const char* bodyTexture, const char* headTexture);
    void MorphBody(float scale, const char* boneName); // null: the head
    float GetHeadHeight() const;                       // in the world; 0 without a head
    RKPoint3 GetWorldLocation() const override;        // of the skeleton's root, which animations move

    // -- Location -----------------------------------------------------------------------------------------------------
    const char* GetLocation() const { return location.Get(); }
    void SetLocationName(const char* name) { location = name; }
    // Ends what the character is doing and has the scripts put it there. False if they refuse; the name stays.
    bool SetLocation(const char* name);
    const char* GetTurnTowardsLocation() const { return turnTarget.Get(); }
    void RefreshNode() override;

    // -- Animations (CharacterClass_Animations.cpp) -------------------------------------------------------------------
    void AddAnimation(const char* name, const char* function); // "module.function"
    void AddRandomAnimation(const char* function, std::int32_t posture, std::int32_t weight, bool onlyWhenActive);
    bool IsRandomAnimationEnabled() const { return randomAnimationEnabled; }
    void SetRandomAnimationEnabled(bool on) { randomAnimationEnabled = on; }
    float GetRandomAnimationChance() const { return randomAnimationChance; } // only stored
    void SetRandomAnimationChance(float chance) { randomAnimationChance = chance; }

    // These return false if there is no such animation. Otherwise `done` is sent when it ends or is dropped.
    bool MoveTo(const char* target, RKEvent* done = nullptr);
    bool GlanceAt(const char* target, RKEvent* done = nullptr);
    bool GlanceAway(RKEvent* done = nullptr);
    bool TurnTowards(const char* target, RKEvent* done = nullptr); // an active character only glances at "Captain"
    bool TurnBack(RKEvent* done = nullptr);
    bool Breathe(RKEvent* done = nullptr); // false while the character does anything else
    // Above 0 the animation can be interrupted. At 0 it cannot, and disables the menu. Below 0 it cannot, and changes
    // no state.
    bool PlayAnimation(const char* name, std::int32_t mode = 0, RKEvent* done = nullptr);
    bool PlayAnimationFile(const char* file, bool isInterruptable, RKEvent* done = nullptr);
    void ForceBreathe(); // takes the place of the current animation, without ending that one

    // Queues an action. `flags` are set when it starts. Returns the length of the queue, or 0 if it was dropped.
    std::int32_t SetCurrentAnimation(RKAction* action, CharacterAnimationType type, std::int32_t flags = 0,
                                     const char* target = nullptr);
    void SetAnimationDoneEvent(RKAction* action, std::int32_t doneCode);

    bool IsAnimating();
    bool IsGoingToAnimate() const { return !waitingAnimations.empty(); }
    bool IsAnimatingInterruptable(); // true when nothing plays, too
    bool IsAnimatingNonInterruptable();

    void ClearAnimationsOfType(CharacterAnimationType type); // skips those that wait
    void ClearExtraAnimations();                             // the same for all that can be interrupted
    void ClearAnimations(); // forgets all that scripts have added, the location, and what waits in both queues

    // -- Speech and face (CharacterClass_Speech.cpp) ------------------------------------------------------------------
    RKLocalizationDatabase* GetDatabase() const { return database.Get(); } // of the character's own lines
    RKLocalizationDatabase* SetDatabase(const char* fileName) { return database.Load(fileName); }
    std::int32_t GetAudioMode() const { return audioMode; }
    void SetAudioMode(std::int32_t mode) { audioMode = mode; }

    // Without a database the line is one of the character's own. False without a line.
    bool SpeakLine(RKLocalizationDatabase* texts, const char* line, std::int32_t priority = CSP_NORMAL,
                   std::int32_t subPriority = 0, RKEvent* done = nullptr);
    bool SayLine(RKLocalizationDatabase* texts, const char* line, const char* turnTo, bool turnBack,
                 std::int32_t priority, std::int32_t subPriority, bool waitForTurn, RKEvent* done);
    void AddSoundToQueue(RKAction* line, std::int32_t priority, std::int32_t subPriority);
    bool IsSpeaking() const;
    bool IsReadyToSpeak() const; // silent, with a line waiting
    static bool IsSomeoneSpeaking();
    float GetLastTalkTime() const; // game time at which the last line started

    static float GetVolumeForLineType(std::int32_t priority);
    static void SetVolumeForLineType(std::int32_t priority, float volume);

    CharacterFace& GetFace() { return face; }
    void Blink();
    float GetBlinkChance() const { return blinkChance; } // any value above 0 lets the character blink
    void SetBlinkChance(float chance) { blinkChance = chance; }
    // How many images "Blink0", "Blink1"... close the eyes. With BLINK_BY_ANIMATION an animation does.
    void SetBlinkStages(std::int32_t count) { blinkStages = count; }
    static constexpr std::int32_t BLINK_BY_ANIMATION = -1;
    void SetBlinkAnimation(const char* file) { blinkAnimation = file; }
    bool UsesAnimatedSpeaking() const { return animatedSpeaking; } // only stored, like the phoneme group
    void SetAnimatedSpeaking(bool on) { animatedSpeaking = on; }
    void UsePhonemeGroup(std::int32_t group) { phonemeGroup = group; }

    // -- Menu and camera (CharacterClass_Menu.cpp) --------------------------------------------------------------------
    HXTopLevelMenu* GetMenu() const override;
    void SetMenu(HXTopLevelMenu* newMenu);
    bool IsMenuEnabled() const { return menuEnabled; }
    void SetMenuEnabled(bool on);
    bool MenuUp();   // turns to the captain and draws the camera; returns whether the menu is up
    bool MenuDown(); // returns whether it is down
    bool IsMenuUp() const;

    // How far the camera zooms in at a location when the menu opens, and the object that it then looks at (null: the
    // head). The first entry for a location stays.
    void AddPositionZoom(const char* where, float zoom, const char* lookAtName);
    float GetPositionZoom(const char* where) const; // -1 if there is none
    const char* GetPositionLookAtName(const char* where) const;
    // The point in the room that the camera looks at where the look-at name is the character's own.
    void SetLookAtAdj(float x, float y, float z) { lookAtPoint = {x, y, z}; }
    void LookAtMe();
    void StartCameraWatch(); // the camera follows the head until it is stopped
    void StopCameraWatch() { isWatched = false; }

    // -- Tooltip (CharacterClass_Status.cpp) --------------------------------------------------------------------------
    // The status box shows one text for each key from 0 to 5. A script makes it when the first text is set.
    RKPane* GetStatusBox() const;
    void SetStatus(const RKString& text, std::int32_t key = 0);
    RKParagraph* GetStatus(std::int32_t key) const;
    void ClearStatus(std::int32_t key);
    void RefreshStatusBox(); // after a change of resolution
    void ToolTip();          // shows the box, with a glance at the captain

    static CharacterClass* GetCurrentToolTipOwner() { return toolTipOwner; }
    static void SetCurrentToolTipOwner(CharacterClass* character) { toolTipOwner = character; }
    static bool AreToolTipsEnabled() { return toolTipsEnabled; }
    static void SetToolTipsEnabled(bool on) { toolTipsEnabled = on; }
    static bool IsCollisionAlertEnabled() { return collisionAlertEnabled; } // only stored
    static void SetCollisionAlertEnabled(bool on) { collisionAlertEnabled = on; }

    void Fields(Record& record) override;
    static ClassHandlers Handlers();

private:
    struct PositionZoom {
        OptionalText location;
        float zoom = 0;
        OptionalText lookAtName;
    };
    static constexpr std::int32_t STATUS_KEYS = 6;
    static constexpr char CAPTAIN[] = "Captain"; // as a target of turns and glances

    void UpdateAppearance(float dt, bool isAnimating);
    bool IsInView() const;
    bool IsFacingCamera() const;
    void UpdateExtra(float dt);

    // _Model
    RKAnimNode* GetModel() const;
    void BuildModel();

    // _Animations
    RKAction* CallAnimationFunction(std::string_view function);
    RKAction* NewAnimation(const char* name);
    RKAction* NewLocalAnimation(const char* verb, const char* target = nullptr);
    RKAction* NewBreathing();
    bool Enqueue(RKAction* action, std::int32_t doneCode, RKEvent* done, CharacterAnimationType type,
                 std::int32_t flags = 0, const char* target = nullptr);
    bool EnqueueScripted(RKAction* action, std::int32_t mode, RKEvent* done);
    void StartNextAnimation();
    void StartReturn(RKAction* placeholder, const char* verb, const char* target);
    void StartAnimation(const CharacterAnimation& animation);
    void DropFinishedAnimation();
    void EndCurrentAnimation();
    void EndTurn();
    void EndGlance();
    void GlanceAtCaptain(float delay);
    void UpdateIdle(float dt);
    RKAction* NewIdleAnimation();
    void ApplyDoneCode(std::int32_t code);
    void AnimationDoneHandler(RKEvent* event);

    // _Menu
    bool CanOpenMenu() const;
    void SendMenuEvent(bool up);
    void MenuEventHandler(RKEvent* event);
    void OpenMenu();
    void CloseMenu();
    void EndMenuTurn();
    void AimCameraForMenu();
    void UpdateCameraWatch(float dt);
    const PositionZoom* FindPositionZoom(const char* where) const;

    // _Status
    void CreateStatusBox();
    void RepositionHandler(RKEvent*) { RefreshStatusBox(); }

    // _Saved
    void AnimationFields(Record& record);
    void StatusFields(Record& record);

    static inline bool allowExtras = true, toolTipsEnabled = true, collisionAlertEnabled = true;
    static inline float walkOnChance = 0.05f;
    static inline std::array<float, 3> lineVolumes{1, 1, 1}; // by priority
    static ObjRef<CharacterClass> toolTipOwner, walkingExtra;

    OptionalText characterName, yesSir;
    std::int32_t size = SMALL, gender = FEMALE;
    std::int32_t state = CS_INITIATIVE;
    bool isActive = false;
    bool isExtra = false;
    float walkTimer = 0; // seconds; an extra may walk once it is above 30

    OptionalText bodyModelFile, headModelFile, headTextureFile;
    NiPointer<NiAVObject> head; // the bone

    OptionalText location, turnTarget, glanceTarget;
    RKStringToStringMap animationFunctions;
    std::optional<CharacterAnimation> currentAnimation;
    std::deque<CharacterAnimation> waitingAnimations;
    std::array<IdleAnimationList, POSTURES> idleAnimations;
    bool randomAnimationEnabled = true;
    float randomAnimationChance = 0;
    float idleTimer = 0; // seconds until an idle animation is picked

    DatabaseRef database;
    std::int32_t audioMode = CAM_VOCAL;
    Owned<CharacterSpeakingQueue> speakingQueue;
    CharacterFace face;
    float blinkChance = 0.1f;
    float blinkTimer = 0; // seconds until the next blink
    std::int32_t blinkStages = BLINK_BY_ANIMATION;
    OptionalText blinkAnimation;
    bool animatedSpeaking = false;
    std::int32_t phonemeGroup = 0;

    ObjRef<HXTopLevelMenu> menu;
    bool menuEnabled = true;
    ObjRef<RKSequence> menuTurn; // to the captain and, a while later, back
    std::vector<PositionZoom> positionZooms;
    NiPoint3 lookAtPoint;
    bool isWatched = false;
    float watchTurnTime = 0.5f; // seconds in which the camera catches up

    ObjRef<RKPane> statusBox; // owned, although it is the bridge window's child once it has been shown
    std::array<ObjRef<RKParagraph>, STATUS_KEYS> statusTexts;
};
