/*
 * Poses the skeleton in three passes over one list of bones: the channels are read, the hips are
 * lowered, then legs and arms are bent toward their targets. World transforms are worked out anew
 * from that list at each request, so every step sees what the earlier ones wrote. A parent must
 * therefore have its final rotation before a child gets one by SetWorldRotation. Bones that
 * nothing touches stay empty and count as being at rest.
 */
#include "tools/models/Rig.h"

#include "engine/math/NiTransform.h"
#include "game/source/models/Joints.h"
#include "tools/models/FigureSource.h"
#include "tools/models/Shape.h"

namespace rig {

using namespace joints;
using Values = PoseTable::Values;

constexpr float DEGREE = 0.01745329252f;
constexpr float LONGEST_REACH = 0.998f; // of a limb's length: a straight joint would snap

static NiMatrix3 About(const NiPoint3& axis, float degrees)
{
    return NiQuaternion::FromAngleAxis(degrees * DEGREE, axis).ToMatrix();
}

static const BoneSource& Source(int bone) { return skeleton[static_cast<std::size_t>(bone)]; }

// From the parent's joint to the bone's own.
static NiPoint3 RestOffset(int bone)
{
    return Source(bone).parent < 0 ? Source(bone).joint : Source(bone).joint - Source(Source(bone).parent).joint;
}

// A basis with x along the bone, y the part of the hinge square to it, and z square to both. One
// such frame times the transpose of another is the rotation that carries the second onto the
// first.
static NiMatrix3 Frame(const NiPoint3& along, const NiPoint3& hinge)
{
    const NiPoint3 x = along.Unitized(), z = x.Cross(hinge).Unitized();
    return {x, z.Cross(x), z};
}

class Figure {
public:
    explicit Figure(const PoseTable::Pose& pose_) : pose(pose_), bones(skeleton.size())
    {
        for (int bone = 0; bone < std::ssize(bones); ++bone)
            ReadChannels(bone);
        // Both sides must be done before a leg is solved, because sinking the pelvis for one foot
        // moves the other thigh too.
        for (const Side& side : SIDES)
            LowerHipsFor(side);
        for (const Side& side : SIDES) {
            SolveLeg(side);
            SolveArm(side);
        }
    }

    const std::vector<BonePose>& GetBones() const { return bones; }

private:
    struct Side {
        const char *footChannel, *handChannel;
        float outward;       // along x
        int thigh, upperArm; // each followed by the limb's two other bones
    };
    static constexpr Side SIDES[] = {{"foot L", "hand L", -1, L_THIGH, L_UPPER_ARM},
                                     {"foot R", "hand R", 1, R_THIGH, R_UPPER_ARM}};

    BonePose& At(int bone) { return bones[static_cast<std::size_t>(bone)]; }
    const Values* Find(const std::string& channel) const
    {
        const auto found = pose.find(channel);
        return found != pose.end() ? &found->second : nullptr;
    }

    void ReadChannels(int bone)
    {
        // The sizeof counts the terminating zero, so it is 6 and skips the space as well: "Bip01
        // Spine1" becomes "Spine1". The root keeps its whole name.
        const std::string name = Source(bone).name, part = bone == ROOT ? name : name.substr(sizeof "Bip01");
        if (const Values* turn = Find("turn " + part))
            At(bone).rotation =
                NiQuaternion::FromMatrix(About(NiPoint3::UNIT_Z, (*turn)[2]) * About(NiPoint3::UNIT_Y, (*turn)[1]) *
                                         About(NiPoint3::UNIT_X, (*turn)[0]));
        if (const Values* move = Find("move " + part))
            At(bone).translation = RestOffset(bone) + NiPoint3((*move)[0], (*move)[1], (*move)[2]);
    }

    NiTransform GetWorld(int bone)
    {
        const NiTransform local{At(bone).rotation.value_or(NiQuaternion()).ToMatrix(),
                                At(bone).translation.value_or(RestOffset(bone)), 1};
        return bone == ROOT ? local : GetWorld(Source(bone).parent) * local;
    }
    void SetWorldRotation(int bone, const NiMatrix3& rotation)
    {
        // The world rotation is the parent's times the local one, so the parent's inverse, here
        // its transpose, gives the local one back.
        At(bone).rotation = NiQuaternion::FromMatrix(GetWorld(Source(bone).parent).rotation.Transpose() * rotation);
    }

    // Bends the limb that begins with `upper` so that its end reaches the target, with the middle joint toward `pole`.
    // At rest that joint points along `restPole`.
    void Reach(int upper, const NiPoint3& target, const NiPoint3& pole, const NiPoint3& restPole)
    {
        const NiPoint3 start = GetWorld(upper).translation, a = RestOffset(upper + 1), b = RestOffset(upper + 2);
        NiPoint3 way = target - start;
        const float la = a.Length(), lb = b.Length();
        // Unitize leaves the direction in `way` and returns the distance. With two bones of 20
        // that is kept between 0.1 and 39.92; a target farther off is only approached, and the
        // triangle below can always be formed.
        const float far = std::clamp(way.Unitize(), std::abs(la - lb) + 0.1f, (la + lb) * LONGEST_REACH);
        const NiPoint3 hinge = pole.Cross(way).Unitized(), restHinge = restPole.Cross(a + b);
        // The law of cosines gives how far along the way the middle joint lies, and Pythagoras how
        // far beside it. With bones of 20 and a distance of 32 that is 16 along and 12 toward the
        // pole. The max only guards the root against rounding.
        const float along = (far * far + la * la - lb * lb) / (2 * far);
        const NiPoint3 middle = way * along + way.Cross(hinge) * std::sqrt(std::max(la * la - along * along, 0.0f));
        SetWorldRotation(upper, Frame(middle, hinge) * Frame(a, restHinge).Transpose());
        // This has to follow the upper bone, whose new rotation is the parent in SetWorldRotation.
        SetWorldRotation(upper + 1, Frame(way * far - middle, hinge) * Frame(b, restHinge).Transpose());
    }

    // The foot rolls over its ball, or over its heel when the toes are up.
    static NiTransform PlaceAnkle(const Side& side, const Values& foot)
    {
        const auto [forward, up, pitch, right, yaw, unused] = foot;
        // A negative pitch lowers the toes, so the pivot is the ball, 4.5 ahead; otherwise it is
        // the heel, 3 behind. At pitch 0 both give the same ankle, so the change of pivot causes
        // no jump.
        const NiPoint3 pivot{0, pitch < 0 ? 4.5f : -3.0f, 0}, ankle{0, ANKLE.y, ANKLE.z};
        const NiMatrix3 heading = About(NiPoint3::UNIT_Z, yaw), roll = About(NiPoint3::UNIT_X, pitch);
        const NiPoint3 print{side.outward * ANKLE.x + right, forward, up};
        return {heading * roll, print + heading * (pivot + roll * (ankle - pivot)), 1};
    }

    void LowerHipsFor(const Side& side)
    {
        const Values* foot = Find(side.footChannel);
        if (!foot)
            return;
        const NiPoint3 leg = GetWorld(side.thigh).translation - PlaceAnkle(side, *foot).translation;
        const float reach = (RestOffset(side.thigh + 1).Length() + RestOffset(side.thigh + 2).Length()) * LONGEST_REACH;
        // How high the hip may be above the ankle at this horizontal distance. With a reach of 40
        // and 24 sideways that is 32, so a hip at 35 sinks by 3. The second side starts from what
        // the first has left and can only sink further.
        const float highest = std::sqrt(std::max(reach * reach - leg.x * leg.x - leg.y * leg.y, 0.0f));
        At(PELVIS).translation =
            At(PELVIS).translation.value_or(RestOffset(PELVIS)) - NiPoint3(0, 0, std::max(leg.z - highest, 0.0f));
    }

    void SolveLeg(const Side& side)
    {
        const Values* foot = Find(side.footChannel);
        if (!foot)
            return;
        const NiTransform ankle = PlaceAnkle(side, *foot);
        // The knee points halfway between where the foot and the pelvis face.
        const NiPoint3 knee = ankle.rotation * NiPoint3::UNIT_Y + GetWorld(PELVIS).rotation * NiPoint3::UNIT_Y;
        Reach(side.thigh, ankle.translation, knee, NiPoint3::UNIT_Y);
        SetWorldRotation(side.thigh + 2, ankle.rotation);
    }

    void SolveArm(const Side& side)
    {
        const Values* hand = Find(side.handChannel);
        if (!hand)
            return;
        const auto [outward, forward, up, twist, fingerLift, elbowLift] = *hand;
        // Hands are given relative to the root and move with it, unlike the feet, which stay where
        // they are on the ground.
        const NiPoint3 wrist = GetWorld(ROOT).Apply({side.outward * outward, forward, up});
        // The elbow points back, down and a little outward. A lift of 90 makes it 2.35 outward and
        // takes away the downward part.
        const NiPoint3 elbow = NiPoint3(side.outward * (0.35f + elbowLift / 45), -0.7f, -0.6f + elbowLift / 150);
        Reach(side.upperArm, wrist, GetWorld(SPINE1).rotation * elbow, -NiPoint3::UNIT_Y);

        // Forearm and wrist share the twist, or the skin between them would be wrung thin.
        const int forearm = side.upperArm + 1, palm = side.upperArm + 2;
        const NiMatrix3 halfTwist = About(RestOffset(palm).Unitized(), -side.outward * twist / 2);
        // Multiplied on the right, the half twist turns the forearm about its own length, so the
        // wrist stays in place. The palm inherits it and adds the other half: a twist of 90 is 45
        // and 45.
        SetWorldRotation(forearm, GetWorld(forearm).rotation * halfTwist);
        At(palm).rotation = NiQuaternion::FromMatrix(halfTwist * About(NiPoint3::UNIT_Y, -side.outward * fingerLift));
    }

    // Only a reference, so the pose must outlive the figure.
    const PoseTable::Pose& pose;
    std::vector<BonePose> bones;
};

} // namespace rig

std::vector<BonePose> SolvePose(const PoseTable::Pose& pose) { return rig::Figure(pose).GetBones(); }
