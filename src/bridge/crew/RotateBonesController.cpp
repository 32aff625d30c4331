/*
 * Sways the upper body by giving each listed bone its own BoneStateController and scheduling small
 * random motions on it. SetTarget finds the bones and creates their controllers, Start and Stop
 * pass on to them, and Update gives each bone that is done a new motion after a new pause.
 */
#include "bridge/crew/RotateBonesController.h"

#include "engine/objects/NiCloneMap.h"
#include "framework/GameClock.h"
#include "models/animation/RKAnimNode.h"
#include "platform/Random.h"

#include <numbers>
#include <optional>

namespace rotate_bones {

using State = BoneStates::State;

// Turns pairs of seconds and degrees into rotation keys about one axis. The motions below begin
// and end at 0 degrees, so one can follow another without a jump.
static State Motion(const NiPoint3& axis, std::initializer_list<NiFloatKey> degrees)
{
    State keys;
    for (const auto [time, angle] : degrees)
        keys.push_back({time, NiQuaternion::FromAngleAxis(angle * std::numbers::pi_v<float> / 180, axis)});
    return keys;
}

static State Nod(const NiPoint3& axis) { return Motion(axis, {{0, 0}, {0.5f, 1}, {1, -1}, {1.5f, 0}}); }
static State Lift(const NiPoint3& axis) { return Motion(axis, {{0, 0}, {1, 3}, {3, 0}}); }

// The number of motions matters to Update: a bone with several draws one at random, while bones
// with a single one share their pause. The right side turns about the negated axis, which mirrors
// the left.
static std::vector<std::pair<const char*, std::vector<State>>> ListMotions()
{
    constexpr NiPoint3 x{1, 0, 0}, y{0, 1, 0}, z{0, 0, 1};
    return {
        {"Bip01 Head", {Nod(z), Nod(y), Nod(x)}},
        {"Bip01 Spine1",
         {Motion(z, {{0, 0}, {1.5f, 0.5f}, {3, 0}}), Motion(x, {{0, 0}, {1, 0.5f}, {2, -0.5f}, {3, 0}})}},
        {"Bip01 L Clavicle", {Lift(y)}},
        {"Bip01 R Clavicle", {Lift(-y)}},
        {"Bip01 L UpperArm", {Lift(y)}},
        {"Bip01 R UpperArm", {Lift(-y)}},
    };
}

// From 0 to 2.99, in steps of a hundredth.
static float DrawPause() { return static_cast<float>(Random::Below(300)) / 100; } // seconds

} // namespace rotate_bones

void RotateBonesController::SetTarget(NiAnimatable* model)
{
    // The controllers of the former model let go of their bones before new ones are made.
    for (const auto& bone : std::exchange(bones, {}))
        bone->SetTarget(nullptr);
    if (auto* skeleton = NiDynamicCast<RKAnimNode>(model))
        for (auto& [name, states] : rotate_bones::ListMotions())
            if (NiNode* bone = skeleton->FindNode(name))
                bones.emplace_back(new BoneStateController(BoneStates(std::move(states))))->SetTarget(bone);
    NiTimeController::SetTarget(model); // last, for null may destroy this
}

void RotateBonesController::Start(float time)
{
    NiTimeController::Start(time);
    // The bones start at the present game time, whatever time was passed in.
    for (const auto& bone : bones)
        bone->Start(gameClock.gameTime);
}

void RotateBonesController::StartNow() { Start(gameClock.gameTime); }

void RotateBonesController::Stop()
{
    NiTimeController::Stop();
    for (const auto& bone : bones)
        bone->Stop();
}

void RotateBonesController::Update(float)
{
    if (!IsActive())
        return;
    std::optional<float> sharedPause; // shoulders and arms, which have one motion each, move together
    for (const auto& bone : bones) {
        BoneStates& states = bone->GetStates();
        if (!states.IsDone())
            continue;
        if (const auto count = static_cast<std::uint32_t>(states.GetCount()); count > 1) {
            const float pause = rotate_bones::DrawPause();
            states.Schedule(static_cast<std::size_t>(Random::Below(count)), pause);
            continue;
        }
        // Drawn at most once an update, by the first of these bones that is done. Their lifts all
        // last 3 seconds, so they come to an end together and stay in step.
        if (!sharedPause)
            sharedPause = rotate_bones::DrawPause();
        states.Schedule(0, *sharedPause);
    }
}

NI_CREATE_CLONE(RotateBonesController)
