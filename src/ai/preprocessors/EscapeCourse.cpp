#include "ai/preprocessors/EscapeCourse.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <vector>

constexpr float LOOK_AHEAD_STEP = 0.5f; // seconds
constexpr int LOOK_AHEAD_STEPS = 20;
constexpr float LOOK_AHEAD_TIME = LOOK_AHEAD_STEP * LOOK_AHEAD_STEPS;
constexpr float MIN_SEARCH_RADIUS = 225;

static NiPoint3 GetTravel(const NiPoint3& velocity, const NiPoint3& acceleration, float time)
{
    return velocity * time + acceleration * (time * time * 0.5f);
}

static float ComputeClearance(const EscapeCourse::Body& ship)
{
    constexpr float restingSpeed = 0.1f, cruisingSpeed = 2;
    const float share =
        std::clamp((ship.velocity.Length() - restingSpeed) / (cruisingSpeed - restingSpeed), 0.0f, 1.0f);
    return ship.radius * std::lerp(2.5f, 4.0f, share);
}

// Large bodies such as stations and planets get a wider berth.
static float GetGrownRadius(float radius) { return radius > 25 ? std::min(1.25f * radius, radius + 125) : radius; }

// Whether a point that moves from `start` by `step` crosses the surface of a sphere around the origin.
static bool SweptContact(const NiPoint3& start, const NiPoint3& step, float radius)
{
    const float a = step.SqrLength(), halfB = step.Dot(start), c = start.SqrLength() - radius * radius;
    const float discriminant = halfB * halfB - a * c;
    if (!(a > 0) || discriminant < 0)
        return false;
    const float root = std::sqrt(discriminant);
    const float time = (-halfB - root >= 0 ? -halfB - root : -halfB + root) / a;
    return time >= 0 && time < 1;
}

namespace {

// An obstacle as the ship sees it.
struct Threat {
    NiPoint3 direction;
    float coneLimit; // cosine of the half angle under which the obstacle, grown by the ship's radius, appears
    float urgency;   // falls with the distance
    bool isMoving;
    NiPoint3 heading;     // unit velocity
    NiPoint3 side;        // the unit direction from the ship to the obstacle's path, at right angles to it
    NiPoint3 passingSide; // where to pass it. A ship that dodges too finds the opposite one. Zero if they meet head-on.

    Threat(const EscapeCourse::Body& ship, const EscapeCourse::Body& obstacle)
        : direction(obstacle.position - ship.position), heading(obstacle.velocity)
    {
        const float distance = direction.Unitize(), reach = ship.radius + obstacle.radius;
        coneLimit = distance > reach ? std::sqrt(distance * distance - reach * reach) / distance : 0;
        urgency = distance > 0 ? 50 / distance : 0;
        isMoving = heading.Unitize() > 0.0625f;
        side = AcrossPath(direction);
        passingSide = direction.Cross(ship.velocity + obstacle.velocity).Unitized();
    }

    NiPoint3 AcrossPath(const NiPoint3& vector) const { return (vector - heading * heading.Dot(vector)).Unitized(); }
    bool Blocks(const NiPoint3& course) const { return course.Dot(direction) >= coneLimit; }

    float GetPenalty(const NiPoint3& course, const NiPoint3& forward) const
    {
        if (Blocks(course))
            return 3.25f * urgency;
        float penalty = -0.25f * forward.Dot(course);
        if (isMoving) {
            const float towardPath = AcrossPath(course).Dot(side);
            penalty += 2 * std::abs(heading.Dot(course)) - 1;
            penalty += towardPath >= 0 ? 2 * towardPath - 1 : -1 - towardPath;
            penalty -= 0.2f * passingSide.Dot(course);
        } else {
            penalty += 2 * (course.Dot(direction) + 1) / (coneLimit + 1) - 1;
        }
        return penalty * urgency;
    }
};

} // namespace

// Toward the faces, edges and corners of a cube.
static const std::array<NiPoint3, 26> compassDirections = [] {
    std::array<NiPoint3, 26> directions;
    auto next = directions.begin();
    for (const float x : {-1.0f, 0.0f, 1.0f})
        for (const float y : {-1.0f, 0.0f, 1.0f})
            for (const float z : {-1.0f, 0.0f, 1.0f})
                if (x != 0 || y != 0 || z != 0)
                    *next++ = NiPoint3(x, y, z).Unitized();
    return directions;
}();

EscapeCourse::EscapeCourse(const Body& ship_, const NiPoint3& forward_)
    : ship(ship_), forward(forward_), clearance(ComputeClearance(ship_))
{}

NiPoint3 EscapeCourse::GetSearchCenter() const
{
    return ship.position + GetTravel(ship.velocity, ship.acceleration, LOOK_AHEAD_TIME);
}

float EscapeCourse::GetSearchRadius() const
{
    return std::max(clearance + (GetSearchCenter() - ship.position).Length(), MIN_SEARCH_RADIUS);
}

// Works in the ship's frame of reference. Turning does not move a center, so the spins do not matter.
bool EscapeCourse::IsObstacle(const Body& other) const
{
    const NiPoint3 offset = other.position - ship.position;
    const float distance = offset.Length(), reach = GetGrownRadius(other.radius) + clearance;
    if (distance < reach)
        return true;

    const NiPoint3 velocity = other.velocity - ship.velocity, acceleration = other.acceleration - ship.acceleration;
    const float longestTravel = (velocity.Length() + acceleration.Length() * LOOK_AHEAD_TIME / 2) * LOOK_AHEAD_TIME;
    if (distance - longestTravel > reach)
        return false;

    NiPoint3 start = offset;
    for (int step = 1; step <= LOOK_AHEAD_STEPS; ++step) {
        const NiPoint3 end = offset + GetTravel(velocity, acceleration, static_cast<float>(step) * LOOK_AHEAD_STEP);
        if (SweptContact(start, end - start, reach))
            return true;
        start = end;
    }
    return false;
}

EscapeCourse::Orders EscapeCourse::ComputeAvoidance(std::span<const Body> obstacles, const NiPoint3& previous) const
{
    static std::vector<Threat> threats; // keeps its memory between calls
    threats.clear();
    for (const Body& obstacle : obstacles)
        if (const Threat threat(ship, obstacle); threat.urgency > 0)
            threats.push_back(threat);

    const bool isBlocked = std::ranges::any_of(threats, [&](const Threat& threat) { return threat.Blocks(forward); });
    Orders orders{forward, isBlocked ? 0.0f : 1.0f};
    float leastPenalty = std::numeric_limits<float>::max();
    const auto consider = [&](const NiPoint3& course, float bonus = 0) {
        float penalty = 0;
        for (const Threat& threat : threats)
            penalty += threat.GetPenalty(course, forward) - bonus * threat.urgency;
        if (penalty < leastPenalty) {
            leastPenalty = penalty;
            orders.direction = course;
        }
    };
    constexpr float loyalty = 0.5f;
    if (previous != NiPoint3())
        consider(previous, loyalty);
    for (const Threat& threat : threats)
        consider(-threat.direction);
    for (const NiPoint3& direction : compassDirections)
        consider(direction);
    return orders;
}
