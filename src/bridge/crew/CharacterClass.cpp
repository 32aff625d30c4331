/*
 * Keeps a bridge character's state flags, location and per-frame life. Update lets the speaking
 * queue and then the animation queue advance; what follows depends on whether an animation is
 * playing or waiting by then: blinking and idling for a character who is not hidden, a walk on or
 * off stage for an extra. SetLocation goes round the animation queue: it empties it and plays the
 * script's placing action directly. Disabling the UI through the flags also closes an open menu.
 */
#include "bridge/crew/CharacterClass.h"

#include "bridge/crew/CharacterSpeakingQueue.h"
#include "framework/EventTypes.h"
#include "framework/actions/RKActionManager.h"
#include "models/RKModelManager.h"
#include "models/animation/RKAnimNode.h"
#include "platform/Format.h"
#include "platform/Random.h"
#include "screens/TopWindow.h"
#include "script/PyEmbed.h"
#include "world/cameras/CameraObjectClass.h"
#include "world/sets/CurrentGame.h"
#include "world/sets/SetManager.h"

#include <algorithm>

ObjRef<CharacterClass> CharacterClass::toolTipOwner, CharacterClass::walkingExtra;

ClassHandlers CharacterClass::Handlers()
{
    return {
        On<&CharacterClass::AnimationDoneHandler>(ET_CHARACTER_ANIMATION_DONE, "CharacterClass::AnimationDoneHandler"),
        On<&CharacterClass::MenuEventHandler>(ET_CHARACTER_MENU, "CharacterClass::MenuEventHandler"),
        Unbound<&CharacterClass::RepositionHandler>("CharacterClass::RepositionHandler"),
    };
}

CharacterClass::CharacterClass(std::int32_t id) : ObjectClass(id) {}

CharacterClass::CharacterClass()
    : walkTimer(static_cast<float>(-Random::Below(30))), speakingQueue(new CharacterSpeakingQueue(this))
{}

// Actions on the character are ended first, then what waits in both queues, and only after that
// are the models released, under the file names stored by Create.
CharacterClass::~CharacterClass()
{
    if (currentAnimation && currentAnimation->action)
        currentAnimation->action->Skip();
    face.SkipActions();
    if (GetAnimNode())
        g_kRKActionManager.SkipActionsTargeting(GetAnimNode());
    ClearAnimations();
    g_kModelManager.Unrefer(headModelFile.Get());
    g_kModelManager.Unrefer(bodyModelFile.Get());
    if (statusBox)
        statusBox->RequestDestroy();
}

CharacterClass* CharacterClass::Create(const char* bodyFile, const char* headFile)
{
    auto* character = new CharacterClass;
    character->bodyModelFile = bodyFile;
    character->headModelFile = headFile;
    character->BuildModel();
    return character;
}

CharacterClass* CharacterClass::GetObject(const SetClass* set, const char* name)
{
    if (!name)
        return nullptr;
    return set ? set->GetClassObjectByName<CharacterClass>(name) : g_kSetManager.FindObject<CharacterClass>(name);
}

void CharacterClass::SetName(const char* newName)
{
    if (!characterName)
        characterName = newName;
    ObjectClass::SetName(newName);
}

// -- State ------------------------------------------------------------------------------------------------------------

void CharacterClass::SetFlags(std::int32_t mask)
{
    if (mask == CS_IDLE)
        return;
    // Hiding is recognised only as a mask of its own; combined with other bits it would merely be
    // stored in state.
    if (mask == CS_HIDDEN || mask == CS_VISIBLE)
        SetHidden(mask == CS_HIDDEN);
    else
        state |= mask;
    if (IsStateSet(CS_UI_DISABLED) && IsMenuUp())
        MenuDown();
}

void CharacterClass::ClearFlags(std::int32_t mask)
{
    if (mask == CS_HIDDEN || mask == CS_VISIBLE)
        SetHidden(mask == CS_VISIBLE);
    else
        state &= ~mask;
}

void CharacterClass::SetActive(bool on)
{
    isActive = on;
    if (!on)
        ClearExtraAnimations();
}

// -- Location ---------------------------------------------------------------------------------------------------------

bool CharacterClass::SetLocation(const char* name)
{
    const ObjectInUse inUse(this);
    location = name;
    // The name is stored before the script is called, so the script can read the new location.
    // Nothing has been ended yet if it refuses.
    const ObjRef<RKAction> placing = CallAnimationFunction("Bridge.Characters.CommonAnimations.SetPosition");
    if (!placing)
        return false;

    // Both are emptied before anything is skipped, because a done event leads to
    // AnimationDoneHandler, which may end the current entry and queue breathing. A
    // non-interruptable current animation is left alone.
    std::deque<CharacterAnimation> ended = std::exchange(waitingAnimations, {});
    if (currentAnimation && currentAnimation->type != CAT_NON_INTERRUPTABLE)
        ended.push_back(*std::exchange(currentAnimation, {}));
    for (const CharacterAnimation& animation : ended)
        if (animation.action)
            animation.action->Skip();

    if (RKAnimNode* model = GetModel()) {
        model->Stop();
        model->SetTranslation({});
    }
    SetTranslate({});
    UpdateNodeOnly();
    // A turn left set from the old place would make StartAnimation refuse idle animations and new
    // turns.
    EndTurn();
    EndGlance();
    if (placing)
        placing->Play();
    UpdateNodeOnly();
    return true;
}

// A pose is not saved, so after a load everybody is put at his location again.
void CharacterClass::RefreshNode()
{
    const ObjectInUse inUse(this);
    UpdateNodeOnly();
    // A copy, because SetLocation assigns to the very member that the pointer would come from.
    const std::string where = location.value_or("");
    SetLocation(where.c_str());
    DebugLog(Format("Reseting position for %s to \"%s\"\n", characterName.value_or("").c_str(), where.c_str()));
    if (statusBox)
        statusBox->SetNotVisible();
}

// -- Each frame -------------------------------------------------------------------------------------------------------

void CharacterClass::Update(float time)
{
    const ObjectClass* player = CurrentGame::Get().GetPlayer();
    if (!player || player->IsDeadOrDying())
        return;
    constexpr float shortestStep = 0.001f; // seconds
    // At least 0.001 s passes per call, also when there was no earlier update. Times 5.0 and then
    // 5.02 give 0.02; the same time twice gives 0.001.
    const float dt = GetLastUpdateTime() < 0 ? shortestStep : std::max(time - GetLastUpdateTime(), shortestStep);

    const ObjectInUse inUse(this);
    speakingQueue->Update();
    StartNextAnimation();
    const bool isAnimating = IsAnimating();
    if (!IsHidden())
        UpdateAppearance(dt, isAnimating);
    if (isExtra && allowExtras && !isAnimating)
        UpdateExtra(dt);
    ObjectClass::Update(time);
}

// Blinks and idle animations are spent only on a character whom the player can see.
void CharacterClass::UpdateAppearance(float dt, bool isAnimating)
{
    if (isWatched)
        UpdateCameraWatch(dt);
    if (const TopWindow* top = TopWindow::GetTopWindow(); toolTipOwner == this && top && top->IsBridgeVisible())
        PyEmbed_CallFunction("BridgeHandlers", Format("%sUpdateToolTip", GetName() ? GetName() : ""), this);

    const bool isInView = IsInView(), isFaceSeen = isInView && IsFacingCamera();
    face.SetSeen(isFaceSeen || IsSpeaking());
    if (isFaceSeen && (blinkTimer -= dt) <= 0)
        Blink();
    if ((isInView || isActive) && !isAnimating)
        UpdateIdle(dt);
}

bool CharacterClass::IsInView() const
{
    constexpr float viewCone = 0.35f; // cosine
    const SetClass* set = GetContainingSet();
    return set && set->IsRendered() && set->GetDotProductToObject(this) > viewCone;
}

// For a character in view.
bool CharacterClass::IsFacingCamera() const
{
    if (!head)
        return true;
    const NiTransform& world = head->GetWorld();
    const NiPoint3 eye = GetContainingSet()->GetActiveCamera()->GetWorldLocation();
    // Negative when the head's Y axis points back at the eye: with the eye at the origin, the head
    // at (0, 10, 0) and the axis (0, -1, 0), the product is -10.
    return (world.translation - eye).Dot(world.rotation * NiPoint3::UNIT_Y) <= 0;
}

void CharacterClass::UpdateExtra(float dt)
{
    constexpr float walkAfter = 30; // seconds
    // The chance is drawn only when a walk is due and no other extra walks. At the default of 0.05
    // the values 0.01 to 0.04 pass and 0.05 does not.
    if (!(walkTimer > walkAfter) || walkingExtra ||
        !(static_cast<float>(Random::Below(100) + 1) / 100 < walkOnChance)) {
        walkTimer += dt;
        return;
    }
    const bool isComing = IsHidden();
    if (!MoveTo(isComing ? "G" : "L"))
        return;
    walkingExtra = this;
    // A negative start lengthens the wait beyond the 30 seconds, by up to a minute after coming on
    // and half a minute after leaving. Time counts only while nothing is animating.
    walkTimer = static_cast<float>(-Random::Below(isComing ? 60 : 30));
}
