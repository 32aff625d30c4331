/*
 * Turns requests for movement into actions made by scripts and plays them one after another. A
 * request typically gets its action by name, attaches a done code and appends an entry to
 * waitingAnimations. StartNextAnimation moves the front entry to currentAnimation and plays it;
 * the action's done event then reaches AnimationDoneHandler, which drops the entry and applies the
 * code to the state flags. turnTarget and glanceTarget outlive their entries: they record a pose
 * that is still held, and StartAnimation refuses what does not fit it.
 */
#include "bridge/crew/CharacterClass.h"

#include "bridge/crew/CharacterAction.h"
#include "bridge/crew/CharacterSpeakingQueue.h"
#include "framework/EventTypes.h"
#include "framework/actions/RKAnimAction.h"
#include "framework/actions/RKSequence.h"
#include "framework/events/TypedEvents.h"
#include "models/animation/RKAnimationManagerClass.h"
#include "platform/Random.h"
#include "script/PyEmbed.h"

#include <algorithm>

// -- Getting actions from scripts -------------------------------------------------------------------------------------

void CharacterClass::AddAnimation(const char* name, const char* function)
{
    if (name && function)
        animationFunctions.AddMapping(name, function);
}

RKAction* CharacterClass::CallAnimationFunction(std::string_view function)
{
    // Splits at the last dot: "Bridge.Characters.CommonAnimations.SetPosition" calls SetPosition
    // in Bridge.Characters.CommonAnimations with the character as argument. Without a dot, or if
    // the call yields no action, the result is null.
    const std::size_t dot = function.rfind('.');
    if (dot == std::string_view::npos)
        return nullptr;
    const std::string module(function.substr(0, dot)), name(function.substr(dot + 1));
    return PyEmbed_CallFunction<RKAction*>(module, name, this).value_or(nullptr);
}

RKAction* CharacterClass::NewAnimation(const char* name)
{
    const char* function = name ? animationFunctions.GetDest(name) : nullptr;
    return function ? CallAnimationFunction(function) : nullptr;
}

// The animation named after the present location: "Wheel" + "Turn" + "Captain".
RKAction* CharacterClass::NewLocalAnimation(const char* verb, const char* target)
{
    return NewAnimation((location.value_or("") + verb + (target ? target : "")).c_str());
}

RKAction* CharacterClass::NewBreathing()
{
    RKAction* const local = NewLocalAnimation("Breathe");
    return local ? local : NewAnimation("Breathe");
}

// -- Named animations -------------------------------------------------------------------------------------------------

bool CharacterClass::Enqueue(RKAction* action, std::int32_t doneCode, RKEvent* done, CharacterAnimationType type,
                             std::int32_t flags, const char* target)
{
    if (!action)
        return false;
    // Both events are attached before queueing, because SetCurrentAnimation may complete the
    // action at once. The result is true even then: it says that there was an action, not that it
    // will play.
    SetAnimationDoneEvent(action, doneCode);
    action->AddCompletedEvent(done);
    SetCurrentAnimation(action, type, flags, target);
    return true;
}

bool CharacterClass::MoveTo(const char* target, RKEvent* done)
{
    const ObjRef<RKAction> walk = NewLocalAnimation("To", target);
    if (!walk)
        return false;
    // Set here so that an open menu closes at the request, and again through the entry's flags
    // when the walk starts, since the done code of an earlier walk may have cleared it in between.
    SetFlags(CS_UI_DISABLED);
    SetHidden(false);
    return Enqueue(walk, CS_UI_ENABLED, done, CAT_NON_INTERRUPTABLE, CS_UI_DISABLED);
}

bool CharacterClass::GlanceAt(const char* target, RKEvent* done)
{
    const ObjRef<RKAction> glance = NewLocalAnimation("Glance", target);
    if (!glance)
        return false;
    ClearAnimationsOfType(CAT_BREATHE);
    ClearAnimationsOfType(CAT_INTERRUPTABLE);
    // The done code is CS_IDLE, so the end of the motion leaves CS_GLANCING set and the glance is
    // held until EndGlance is called.
    return Enqueue(glance, CS_IDLE, done, CAT_GLANCE, CS_GLANCING, target);
}

// Where a return starts from is known only when it comes up, so an empty sequence waits in its place.
bool CharacterClass::GlanceAway(RKEvent* done)
{
    ClearAnimationsOfType(CAT_BREATHE);
    ClearAnimationsOfType(CAT_INTERRUPTABLE);
    return Enqueue(new RKSequence, CS_CLEAR_GLANCE, done, CAT_GLANCE_BACK);
}

bool CharacterClass::TurnTowards(const char* target, RKEvent* done)
{
    // An active character answers with a glance instead. The caller must not wait for `done` after
    // this false, because it is attached to nothing.
    if (isActive && target && target == std::string_view(CAPTAIN)) {
        GlanceAtCaptain(0);
        return false;
    }
    const ObjRef<RKAction> turn = NewLocalAnimation("Turn", target);
    if (!turn)
        return false;
    ClearExtraAnimations();
    return Enqueue(turn, CS_IDLE, done, CAT_TURN, CS_TURNED, target);
}

bool CharacterClass::TurnBack(RKEvent* done)
{
    ClearExtraAnimations();
    return Enqueue(new RKSequence, CS_CLEAR_TURNED, done, CAT_TURN_BACK);
}

void CharacterClass::GlanceAtCaptain(float delay)
{
    constexpr float holdTime = 0.5f; // seconds
    auto* glance = new RKSequence;
    glance->AppendAction(new CharacterAction(this, AT_GLANCE_AT, CAPTAIN), delay);
    glance->AppendAction(new CharacterAction(this, AT_GLANCE_AWAY, CAPTAIN), holdTime);
    glance->Play();
}

bool CharacterClass::Breathe(RKEvent* done)
{
    return !IsAnimating() && !IsStateSet(CS_TURNED | CS_GLANCING) &&
           Enqueue(NewBreathing(), CS_IDLE, done, CAT_BREATHE);
}

void CharacterClass::ForceBreathe()
{
    RKAction* const breathing = NewBreathing();
    if (!breathing)
        return;
    SetAnimationDoneEvent(breathing, CS_IDLE);
    // Stored as non-interruptable so that whatever is queued later waits for it; a CAT_BREATHE
    // entry would be ended by the next turn or glance. A late done event of the replaced action no
    // longer matches the current entry, so only its code is applied.
    currentAnimation = CharacterAnimation{breathing, CAT_NON_INTERRUPTABLE, CS_IDLE, {}};
    breathing->Play();
}

bool CharacterClass::EnqueueScripted(RKAction* action, std::int32_t mode, RKEvent* done)
{
    if (!action)
        return false;
    action->AddCompletedEvent(done);
    if (mode > 0)
        return Enqueue(action, CS_IDLE, nullptr, CAT_INTERRUPTABLE);
    if (mode == 0)
        return Enqueue(action, CS_UI_ENABLED, nullptr, CAT_NON_INTERRUPTABLE, CS_UI_DISABLED);
    // No done code is attached, so this action does not reach AnimationDoneHandler; the entry goes
    // when DropFinishedAnimation finds its action gone.
    SetCurrentAnimation(action, CAT_NON_INTERRUPTABLE);
    return true;
}

bool CharacterClass::PlayAnimation(const char* name, std::int32_t mode, RKEvent* done)
{
    return EnqueueScripted(NewAnimation(name), mode, done);
}

bool CharacterClass::PlayAnimationFile(const char* file, bool isInterruptable, RKEvent* done)
{
    g_kAnimationManager.LoadAnimation(file, file);
    if (!GetAnimNode() || !g_kAnimationManager.IsLoaded(file))
        return false;
    auto* sequence = new RKSequence;
    sequence->AddAction(new RKAnimAction(GetAnimNode(), file, /*isExclusive=*/true, /*isLooping=*/false));
    return EnqueueScripted(sequence, isInterruptable, done);
}

// -- The queue --------------------------------------------------------------------------------------------------------

void CharacterClass::SetAnimationDoneEvent(RKAction* action, std::int32_t doneCode)
{
    if (action)
        action->AddCompletedEvent(NewEvent<RKIntEvent>(ET_CHARACTER_ANIMATION_DONE, action, this, doneCode));
}

std::int32_t CharacterClass::SetCurrentAnimation(RKAction* action, CharacterAnimationType type, std::int32_t flags,
                                                 const char* target)
{
    // The newer entry meets the playing one, then the waiting ones in order until it is lost.
    // While breathing plays, a turn gives END_OLD: the breathing is completed and the turn
    // appended. A second breath gives DROP_NEW: it is itself completed and 0 is returned.
    CharacterAnimation newer{action, type, flags, target};
    // Ends the older animation if the rules say so, and returns whether the newer one survives.
    const auto meet = [&newer](const CharacterAnimation& older, bool isPlaying) {
        using enum CharacterAnimation::Conflict;
        const auto conflict = older.action ? older.Meet(newer, isPlaying) : WAIT;
        if (conflict == END_OLD || conflict == END_BOTH)
            older.action->Completed();
        return conflict == END_OLD || conflict == WAIT;
    };
    bool survives = !currentAnimation || meet(*currentAnimation, true);
    // Indexed, because Completed may set off code that appends to the queue, which would
    // invalidate iterators.
    for (std::size_t i = 0; survives && i < waitingAnimations.size(); ++i)
        survives = meet(waitingAnimations[i], false);

    if (!survives) {
        if (newer.action)
            newer.action->Completed();
        return 0;
    }
    waitingAnimations.push_back(std::move(newer));
    return static_cast<std::int32_t>(waitingAnimations.size());
}

void CharacterClass::StartNextAnimation()
{
    DropFinishedAnimation();
    if (currentAnimation || waitingAnimations.empty())
        return;
    const CharacterAnimation next = std::move(waitingAnimations.front()); // scripts may change the queue meanwhile
    waitingAnimations.pop_front();
    // Made current before it starts, so that AnimationDoneHandler recognises an action that
    // completes at once.
    currentAnimation = next;

    // Returns run even if their own action is gone, so the body still moves back. Other entries
    // without an action do nothing and are dropped at the next check.
    if (next.type == CAT_TURN_BACK)
        StartReturn(next.action, "Back", turnTarget.Get());
    else if (next.type == CAT_GLANCE_BACK)
        StartReturn(next.action, "GlanceAway", glanceTarget.Get());
    else if (next.action)
        StartAnimation(next);

    if (toolTipOwner == this && IsStateSet(CS_UI_DISABLED))
        PyEmbed_CallFunction("BridgeHandlers", "DropCharacterToolTips");
}

void CharacterClass::StartReturn(RKAction* placeholder, const char* verb, const char* target)
{
    const ObjRef<RKAction> waiting = placeholder;
    RKAction* const motion = target ? NewLocalAnimation(verb, target) : nullptr;
    // The motion goes inside the placeholder, so the placeholder's completed events cover it. At
    // "Wheel", turned towards "Captain", the name is "WheelBackCaptain". Without a target or a
    // mapped function the placeholder is completed at once, which still sends its done code.
    if (auto* sequence = Cast<RKSequence>(waiting.Get()); sequence && motion) {
        sequence->AppendAction(motion);
        sequence->Play();
        return;
    }
    if (motion)
        motion->Play();
    if (waiting)
        waiting->Completed();
}

void CharacterClass::StartAnimation(const CharacterAnimation& animation)
{
    // A held turn blocks everything but non-interruptable animations, even another turn. A held
    // glance also lets a turn through: with a glance at "Captain" held, breathing is refused and a
    // turn starts.
    const bool mayStart =
        animation.type == CAT_NON_INTERRUPTABLE || (!turnTarget && (!glanceTarget || animation.type == CAT_TURN));
    if (!mayStart)
        return animation.action->Completed();

    SetFlags(animation.flags);
    if (animation.type == CAT_TURN)
        turnTarget = animation.target;
    if (animation.type == CAT_GLANCE)
        glanceTarget = animation.target;
    else
        EndGlance();
    if (animation.action)
        animation.action->Play();
}

void CharacterClass::DropFinishedAnimation()
{
    if (currentAnimation && !currentAnimation->action)
        EndCurrentAnimation();
}

void CharacterClass::EndCurrentAnimation()
{
    // There must be a current entry. A return whose action vanished without a done event still
    // clears its pose here.
    if (currentAnimation->type == CAT_GLANCE_BACK)
        EndGlance();
    if (currentAnimation->type == CAT_TURN_BACK)
        EndTurn();
    currentAnimation.reset();
}

void CharacterClass::EndTurn()
{
    turnTarget.reset();
    ClearFlags(CS_TURNED);
}

void CharacterClass::EndGlance()
{
    glanceTarget.reset();
    ClearFlags(CS_GLANCING);
}

void CharacterClass::AnimationDoneHandler(RKEvent* event)
{
    const auto* done = Cast<RKIntEvent>(event);
    if (!done)
        return;
    // A done event from an action other than the current one leaves a running entry alone, though
    // its code is applied below. The entry must go before ApplyDoneCode, which looks at the
    // current flags.
    if (currentAnimation && (!currentAnimation->action || currentAnimation->action == event->GetSource()))
        EndCurrentAnimation();
    const std::int32_t code = done->GetValue();
    ApplyDoneCode(code);
    if (walkingExtra == this)
        walkingExtra = nullptr;
    // Turns, glances and idle animations end with CS_IDLE, so a pose is held and idling keeps its
    // own timer; other codes lead back to breathing.
    if (code != CS_IDLE)
        Breathe();
}

void CharacterClass::ApplyDoneCode(std::int32_t code)
{
    // Codes below 64 set a flag, higher ones act as commands: 1 sets CS_STANDING and 128 clears
    // it. Codes without a case change nothing.
    if (code < CS_MIDDLE)
        return SetFlags(code);
    if (currentAnimation && currentAnimation->flags & code)
        return;
    switch (code) {
    case CS_SEATED: return ClearFlags(CS_STANDING);
    case CS_VISIBLE: return ClearFlags(CS_HIDDEN);
    case CS_CLEAR_GLANCE: return EndGlance();
    case CS_CLEAR_TURNED: return EndTurn();
    case CS_UI_ENABLED: return ClearFlags(CS_UI_DISABLED);
    }
}

bool CharacterClass::IsAnimating()
{
    if (IsGoingToAnimate())
        return true;
    DropFinishedAnimation();
    return currentAnimation.has_value();
}

bool CharacterClass::IsAnimatingInterruptable()
{
    DropFinishedAnimation();
    // Turns and turns back count neither as interruptable nor as fixed: with only a turn queued,
    // both this and IsAnimatingNonInterruptable return false.
    return (!currentAnimation || currentAnimation->IsInterruptable()) &&
           std::ranges::all_of(waitingAnimations, &CharacterAnimation::IsInterruptable);
}

bool CharacterClass::IsAnimatingNonInterruptable()
{
    DropFinishedAnimation();
    const auto isFixed = [](const CharacterAnimation& animation) { return animation.type == CAT_NON_INTERRUPTABLE; };
    return (currentAnimation && isFixed(*currentAnimation)) || std::ranges::any_of(waitingAnimations, isFixed);
}

void CharacterClass::ClearAnimationsOfType(CharacterAnimationType type)
{
    for (std::size_t i = 0; i < waitingAnimations.size(); ++i)
        if (waitingAnimations[i].type == type && waitingAnimations[i].action)
            waitingAnimations[i].action->Skip();
}

void CharacterClass::ClearExtraAnimations()
{
    for (const CharacterAnimationType type : {CAT_BREATHE, CAT_INTERRUPTABLE, CAT_GLANCE, CAT_GLANCE_BACK})
        ClearAnimationsOfType(type);
}

void CharacterClass::ClearAnimations()
{
    // The queue is emptied first, because handlers of the completed actions may queue new entries.
    // The current animation is not touched.
    for (const CharacterAnimation& animation : std::exchange(waitingAnimations, {}))
        if (animation.action)
            animation.action->Completed();
    location.reset();
    turnTarget.reset();
    if (speakingQueue) // a character whose record was damaged has none
        speakingQueue->Clear();
    idleAnimations = {};
    animationFunctions.DeleteMappings();
    positionZooms.clear();
}

// -- Idle animations --------------------------------------------------------------------------------------------------

void CharacterClass::AddRandomAnimation(const char* function, std::int32_t posture, std::int32_t weight,
                                        bool onlyWhenActive)
{
    const bool isOnePosture = posture == SITTING_ONLY || posture == STANDING_ONLY;
    if (function)
        idleAnimations[static_cast<std::size_t>(isOnePosture ? posture : BOTH)].Add(function, weight, onlyWhenActive);
}

void CharacterClass::UpdateIdle(float dt)
{
    // Time counts double for an active character: with a dt of 0.1 the timer loses 0.2, so the
    // half second set below passes in a quarter. While a pose is held the timer stands still.
    if (IsStateSet(CS_TURNED | CS_GLANCING) || (idleTimer -= isActive ? 2 * dt : dt) > 0)
        return;
    idleTimer = 0.5f;
    if (randomAnimationEnabled && !IsReadyToSpeak() && !IsAnimating())
        Enqueue(NewIdleAnimation(), CS_IDLE, nullptr, CAT_BREATHE);
}

RKAction* CharacterClass::NewIdleAnimation()
{
    // About three draws in four use the list for both postures if it has any weight; the others
    // use the list for the present posture. An unsuitable draw is not repeated, so nothing plays
    // until the timer runs out again.
    const bool forAnyPosture = idleAnimations[BOTH].GetTotalWeight() >= 1 && Random::Below(1000) < 750;
    const Posture posture = forAnyPosture ? BOTH : IsStateSet(CS_STANDING) ? STANDING_ONLY : SITTING_ONLY;
    const IdleAnimationList::Entry* drawn = idleAnimations[static_cast<std::size_t>(posture)].Draw();
    if (!drawn || (isActive && !drawn->onlyWhenActive))
        return nullptr;
    const ObjRef<RKAction> gesture = CallAnimationFunction(drawn->function);
    if (!gesture)
        return nullptr;
    RKAction* const breathing = isActive ? nullptr : NewLocalAnimation("Breathe");
    auto* idle = new RKSequence;
    idle->AddAction(gesture);
    idle->AppendAction(breathing);
    return idle;
}
