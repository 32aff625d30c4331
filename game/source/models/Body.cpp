/*
 * Builds a clothed body from a Clothes record. Each part is a distance function; Shape() joins
 * them, and PartAt() numbers the nearest one. Skin() and Hold() branch on that number, the first
 * to colour a point and the second to weigh how strongly a bone moves it. Trunk, Width and Depth
 * give the outline that the belt, the scarf's ends and the painting also measure against, so a
 * change there reaches all of them. MakeBody() hands the methods out as closures.
 */
#include "game/source/models/Body.h"

#include "game/source/models/Joints.h"
#include "tools/models/Brush.h"

// A Trimmer below the chin. The arms hang a little away from the body.
namespace body_source {

using namespace shape;
using namespace joints;

// The trunk from hem to neck: half width and half depth at some heights.
struct Pattern {
    // Height at which the upper garment ends; Top() fills from here up to 61.
    float hem;
    // Pairs of height and half extent, in rising height. They start below the hem and end at 61,
    // so Top() has values over its whole length.
    NiPoint2 width[8], depth[8];
};
constexpr Pattern COAT_PATTERN{
    13,
    {{12, 10.8f}, {22, 9.7f}, {34, 8.5f}, {41.5f, 7.2f}, {50, 7.3f}, {55.5f, 7.8f}, {58.6f, 4.7f}, {61, 3.3f}},
    {{12, 8.4f}, {22, 7.3f}, {34, 6.2f}, {41.5f, 5.0f}, {50, 5.9f}, {55.5f, 5.2f}, {59, 4.1f}, {61, 3.4f}}};
constexpr Pattern JACKET_PATTERN{
    31.5f,
    {{30, 8.9f}, {34, 8.6f}, {38, 7.8f}, {41.5f, 7.2f}, {50, 7.3f}, {55.5f, 7.8f}, {58.6f, 4.7f}, {61, 3.3f}},
    {{30, 6.6f}, {34, 6.3f}, {38, 5.7f}, {41.5f, 5.0f}, {50, 5.9f}, {55.5f, 5.2f}, {59, 4.1f}, {61, 3.4f}}};
// These go well below the hem of 40.5 because Legs() also uses the trunk, from 38.4 up, for the
// waist of the trousers.
constexpr Pattern SHIRT_PATTERN{
    40.5f,
    {{30, 7.9f}, {37, 7.4f}, {41.5f, 6.7f}, {45, 7.0f}, {50, 7.3f}, {55.5f, 7.7f}, {58.6f, 4.7f}, {61, 3.3f}},
    {{30, 5.0f}, {37, 5.2f}, {41.5f, 4.8f}, {45, 5.2f}, {50, 5.7f}, {55.5f, 5.0f}, {59, 4.1f}, {61, 3.4f}}};

constexpr NiColor HIDE{0.26f, 0.15f, 0.085f}, HORN{0.60f, 0.47f, 0.30f}, LINING{0.34f, 0.27f, 0.18f},
    LINEN{0.52f, 0.46f, 0.36f};

// The numbers are the places in PartAt()'s list. Skin() and Hold() rely on them, so a new part
// must go into the same place here and there.
enum Part { TOP, COLLAR, SCARF, BELT, TOGGLES, HANDS, LEGS, BOOTS };

static float Round(const NiPoint3& p, float width, float depth) // about the distance to an upright oval
{
    // k is 1 on the oval, and dividing by the steepness turns it into a length. With both halves 2
    // and a point 3 out, k is 1.5 and steep 0.75, so the result is 1.5 * 0.5 / 0.75 = 1. On the
    // axis steep is 0, and the smaller half stands in.
    const float k = Length(p.x / width, p.y / depth);
    const float steep = Length(p.x / (width * width), p.y / (depth * depth));
    return steep > 1e-5f ? k * (k - 1) / steep : -std::min(width, depth);
}

class Body {
public:
    explicit Body(const Clothes& clothes) : wears(clothes) {}

    float Shape(const NiPoint3& p) const
    {
        return Union(Union(Top(p), Collar(p), Scarf(p), Belt(p)), Toggles(p), Hands(p), Legs(p), Boots(p));
    }
    int PartAt(const NiPoint3& p) const
    {
        return Nearest({Top(p), Collar(p), Scarf(p), Belt(p), Toggles(p), Hands(p), Legs(p), Boots(p)});
    }
    Paint Skin(const Surface& s) const;
    float Hold(int part, const NiPoint3& p, int bone) const;

private:
    // Relies on COAT and JACKET standing first in Cut.
    bool HasCoat() const { return wears.cut <= Clothes::Cut::JACKET; }
    const Pattern& GetPattern() const
    {
        return wears.cut == Clothes::Cut::COAT ? COAT_PATTERN : HasCoat() ? JACKET_PATTERN : SHIRT_PATTERN;
    }
    // A stout body is wider from the chest down, a slender one narrower at the waist.
    float Girth(float z) const { return wears.stout * Step(57, 47, z) * (wears.stout > 0 ? 1 : Step(38, 43, z)); }
    // With stout at -0.2 the half width at height 45 shrinks by 0.18 and the half depth by 0.26.
    // With stout at 1 they grow by 0.9 and 1.3 from height 47 down.
    float Width(float z) const { return Profile(z, GetPattern().width) + 0.9f * Girth(z); }
    float Depth(float z) const { return Profile(z, GetPattern().depth) + 1.3f * Girth(z); }
    // How far a stout one stands out in front besides.
    float Belly(float z) const { return 0.7f * std::max(wears.stout, 0.0f) * Step(56, 46, z); }

    float Trunk(const NiPoint3& p) const
    {
        float fold = 0;
        if (wears.cut == Clothes::Cut::COAT) { // the skirt falls in folds
            // The angle is 0 in front and jumps at the back. The factors 7 and 12 are whole
            // numbers, so the folds meet there without a step.
            const float a = std::atan2(p.x, p.y);
            fold = Step(40, 14, p.z) * (0.45f * std::sin(a * 7 + 0.6f) + 0.25f * std::sin(a * 12 + 2));
        }
        // The oval moves forward by the belly as it grows. At stout 1 the front comes out by 1.3 +
        // 0.7 = 2.0 low down, the back by only 0.6.
        return Round({p.x, p.y - 0.3f - Belly(p.z), p.z}, Width(p.z), Depth(p.z)) - fold;
    }
    float Sleeve(const NiPoint3& q, float toWrist) const
    {
        const float tighter = HasCoat() ? 0 : 0.3f;
        // Creases gather at the height of 47: full within 2 of it, gone at 7.
        const float crease = 0.18f * std::sin((q.z + q.x * 0.5f) * 2.1f) * Step(7, 2, std::abs(q.z - 47));
        const float sleeve = SmoothUnion(Limb(q, SHOULDER, ELBOW, 3.0f - tighter, 2.6f - tighter),
                                         Limb(q, ELBOW, WRIST, 2.55f - tighter, 2.35f - tighter), 0.8f);
        // Ends the sleeve a little beyond its cuff: 0.5 before the wrist with a coat or jacket,
        // 4.7 before it with sleeves pushed up.
        return std::max(sleeve - crease, toWrist + GetCuff() - 1.9f);
    }
    float GetCuff() const { return HasCoat() ? 2.4f : 6.6f; } // from its middle to the wrist
    // A waistcoat is cut out for the arms, and open over the chest.
    float Waistcoat(const NiPoint3& p) const
    {
        // Half width left between the armholes: 5.3 above height 52, widening to 13.3 below 47.
        const float arms = std::abs(p.x) - 5.3f - 8 * Step(52, 47, p.z);
        // The opening starts at height 48 and is 2.94 to each side at 55. Behind, the -9 keeps
        // this term from deciding anything.
        const float neck = p.y > 0 ? (p.z - 48) * 0.42f - std::abs(p.x) : -9.0f;
        return std::max({arms, neck, 42.8f - p.z, p.z - 58});
    }

    float Top(const NiPoint3& p) const
    {
        const NiPoint3 q = MirrorX(p);
        const float body = Trunk(p), hem = GetPattern().hem;
        float d = Extrude(body * 0.9f, p.z - (61 + hem) / 2, (61 - hem) / 2);
        if (wears.cut == Clothes::Cut::COAT) {
            // Takes out all that lies deeper than 1.1 under the surface up to height 30, which
            // leaves a skirt of that thickness. Skin() finds the lining by the same height.
            d = SmoothCut(d, Extrude((body + 1.1f) * 0.9f, p.z - 14, 16), 0.6f); // hollow below
            // Open in front, for walking.
            d = Cut(d, std::max({std::abs(p.x - 0.4f) - 0.5f - 0.05f * (30 - p.z), p.z - 30, -p.y}));
        }
        const NiPoint3 along = (WRIST - ELBOW).Unitized();
        // Measured along the forearm: 0 at the wrist and negative towards the elbow.
        const float toWrist = (q - WRIST).Dot(along);
        // Free below the armpit, or a raised arm drags the side along.
        d = SmoothUnion(d, Sleeve(q, toWrist), 0.2f + 2 * Step(50, 55, p.z));
        // turned-up cuffs
        const NiPoint3 off = q - WRIST - along * toWrist;
        const float wide = HasCoat() ? 2.65f : 2.35f;
        // The absolute value makes a ring with a wall of 0.76 instead of a solid disc, so the arm
        // can pass through.
        d = Union(d, Extrude(std::abs(off.Length() - wide) - 0.38f, toWrist + GetCuff(), HasCoat() ? 1.7f : 1.0f));
        if (wears.cut == Clothes::Cut::WAISTCOAT)
            return Union(d, std::max((body - 0.4f) * 0.9f, Waistcoat(p)));
        if (!HasCoat())
            return d;
        // the right front lies over the left, with a seam's height
        const float flap = std::max({std::abs(p.x + 1.4f) - 3.4f, std::abs(p.z - 44) - 13.5f, -p.y, hem + 0.4f - p.z});
        return Union(d, std::max((body - 0.32f) * 0.9f, flap));
    }

    float Collar(const NiPoint3& p) const
    {
        // Far away from everything, so that neither Union nor Nearest picks a collar that is not
        // worn.
        if (!HasCoat())
            return 1e3f;
        const float up = p.z - 58.7f; // low enough for the scarf to show from behind, and wide enough to hold it
        const float r = Round({p.x, p.y + 0.1f, 0}, 5.5f + 0.32f * up, 5.3f + 0.32f * up);
        float d = Extrude(std::abs(r) - 0.42f, up, 1.8f) * 0.9f;
        return Cut(d, std::max(std::abs(p.x) - 0.9f - 0.55f * (p.z - 56.5f), 2 - p.y)); // open in front
    }
    float Scarf(const NiPoint3& p) const
    {
        const float twist = 0.2f * std::sin(std::atan2(p.x, p.y) * 9 + p.z * 2);
        const NiPoint3 a{p.x, p.y - 0.1f, p.z - 59.7f - 0.06f * p.y}, b{p.x, p.y - 0.1f, p.z - 61.1f};
        float d = SmoothUnion(RingZ(a, 3.1f, 1.15f), RingZ(b, 2.9f, 1.1f), 0.5f) - twist;
        // knot and the two ends
        d = SmoothUnion(d, Ellipsoid({p.x - 0.8f, p.y - 4.8f, p.z - 58.8f}, {1.6f, 1.2f, 1.5f}), 0.6f);
        // Hangs from height 59 down to low. For 48.5 the box has its middle at 53.75 and a half
        // height of 5.25.
        const auto end = [&](float x, float low) {
            const float y = std::min(5.7f + 0.10f * std::max(0.0f, 56 - p.z), 6.5f) +
                            std::max(1.3f * Girth(p.z), 0.0f) + Belly(p.z); // a stout chest carries them further out
            return Box({p.x - x - 0.05f * (59 - p.z), p.y - y, p.z - (59 + low) * 0.5f},
                       {1.45f, 0.42f, (59 - low) * 0.5f}, 0.35f);
        };
        return Union(d, end(0.9f, 48.5f), end(-0.9f, 51.5f)) * 0.9f;
    }
    float Belt(const NiPoint3& p) const
    {
        // The band fills the space from the trunk's surface to 0.9 outside it, between heights
        // 40.15 and 42.65. That covers a shirt's hem at 40.5.
        float d = Extrude(std::abs(Trunk(p) - 0.45f) - 0.45f, p.z - 41.4f, 1.25f) * 0.9f;
        // The trunk's front lies at its depth plus 0.3 and the belly, so the buckle's middle is
        // 0.8 outside it. With its half depth of 0.5 it stands 0.4 proud of the belt.
        const float front = Depth(41.4f) + 1.1f + 0.7f * std::max(wears.stout, 0.0f), side = Width(41.4f);
        d = Union(d, Box({p.x + 1.2f, p.y - front, p.z - 41.4f}, {1.6f, 0.5f, 1.6f}, 0.3f));   // buckle
        return Union(d, Box({p.x - side, p.y - 2.6f, p.z - 38.4f}, {1.5f, 2.2f, 2.4f}, 0.8f)); // pouch
    }
    float Toggles(const NiPoint3& p) const
    {
        float d = 1e3f;
        if (HasCoat())
            for (const float z : {51.0f, 47.0f, 37.5f, 33.5f}) {
                const float y = Depth(z) + 0.75f;
                d = Union(d, Limb(p, {-3.1f, y - 0.35f, z}, {-0.7f, y, z}, 0.42f));
            }
        return d;
    }

    float Hands(const NiPoint3& p) const
    {
        const NiPoint3 q = MirrorX(p);
        // x' across the knuckles (forward), y' out of the palm's back, z' along the fingers, from the wrist
        const NiPoint3 along = (WRIST - ELBOW).Unitized() * 0.75f + NiPoint3(0.05f, 0.12f, -0.5f),
                       way = along.Unitized();
        // Crossing twice with way leaves the part of the vector at right angles to it, with the
        // sign turned, hence the -1. The three axes are then square to each other and of length 1,
        // so distances in h are true ones.
        const NiPoint3 back = NiPoint3(1, -0.25f, 0.3f).Cross(way).Cross(way).Unitized() * -1.0f,
                       wide = way.Cross(back);
        const NiPoint3 o = q - WRIST;
        const NiPoint3 h{o.Dot(wide), o.Dot(back), o.Dot(way)};
        float d = Limb(h, {0, 0, -2}, {0, 0, 0.8f}, 1.25f, 1.15f);
        d = SmoothUnion(d, Box({h.x, h.y, h.z - 2.6f}, {1.65f, 0.62f, 1.7f}, 0.55f), 0.9f);
        constexpr float length[] = {2.5f, 2.9f, 2.7f, 2.1f};
        for (int i = 0; i < 4; ++i) {
            // Four fingers side by side, from -1.25 to 1.24. Their tips lie at y = -1.05, on the
            // palm's side, which curls them. A wide blend below would web them together.
            const float x = -1.25f + 0.83f * static_cast<float>(i);
            const NiPoint3 knuckle{x, 0.1f, 4.1f}, middle{x * 1.04f, -0.25f, 4.1f + length[i] * 0.55f},
                tip{x * 1.02f, -1.05f, 4.1f + length[i]};
            d = SmoothUnion(d, Union(Limb(h, knuckle, middle, 0.46f, 0.43f), Limb(h, middle, tip, 0.43f, 0.37f)),
                            0.22f);
        }
        d = SmoothUnion(d, Limb(h, {-1.2f, -0.3f, 1.5f}, {-2.3f, -0.9f, 3.4f}, 0.62f, 0.5f), 0.5f);
        d = SmoothUnion(d, Limb(h, {-2.3f, -0.9f, 3.4f}, {-2.2f, -1.4f, 4.8f}, 0.48f, 0.4f), 0.2f);
        // Pushed-up sleeves leave the forearm bare, so it belongs to the hand and gets the flesh
        // colour. It is measured in q, as the joints are, not in the hand's own axes.
        return HasCoat() ? d : SmoothUnion(d, Limb(q, ELBOW, WRIST, 2.0f, 1.3f), 0.6f);
    }
    float Legs(const NiPoint3& p) const
    {
        const NiPoint3 q = MirrorX(p);
        float d = Limb(q, HIP, KNEE, 4.0f, 2.9f);
        d = SmoothUnion(d, Limb(q, KNEE, ANKLE + NiPoint3(0, 0, 6), 2.85f, 2.5f), 0.8f) -
            0.12f * std::sin(q.z * 1.9f) * Step(6, 1, std::abs(q.z - 20));
        if (HasCoat())
            return std::max(d, p.z - 35); // the rest would show through
        d = SmoothUnion(d, Ellipsoid(q - NiPoint3(2.7f, 0.1f, 35.5f), {4.7f, 4.9f, 5}), 2);
        // The waist of the trousers, from 38.4 to 41.2, reaches up behind the belt and closes the
        // gap below a short top.
        return SmoothUnion(d, Extrude(Trunk(p) * 0.9f, p.z - 39.8f, 1.4f), 3);
    }
    static float Boots(const NiPoint3& p)
    {
        const NiPoint3 q = MirrorX(p);
        // The foot's middle line moves outward by 0.06 for each unit forward, so the toes point
        // slightly apart.
        const NiPoint3 f{q.x - 5.1f - 0.06f * q.y, q.y - 1.6f, q.z};
        float d = Extrude(Length(q.x - 4.85f, q.y + 0.6f) - 2.75f - 0.05f * (q.z - 6), q.z - 8.6f, 5.0f) * 0.95f;
        d = Union(d, Extrude(Length(q.x - 4.85f, q.y + 0.6f) - 3.3f, q.z - 13, 0.7f)); // turned-down top
        const float instep =
            Ellipsoid({f.x, f.y + 0.4f, f.z - 1.4f}, {2.45f, 5.9f, 3.2f + 0.18f * std::clamp(-f.y, -4.0f, 4.0f)});
        d = SmoothUnion(d, std::max(instep, 0.6f - f.z), 1.2f);
        const float sole = RoundBox2(f.x, f.y + 0.3f, 2.5f - 0.06f * std::abs(f.y), 6.1f, 2.2f);
        // The sole is 1.1 high, and behind y = -2.8 the heel raises that to 1.6.
        d = Union(d, Extrude(sole, f.z - 0.55f, 0.55f), Extrude(std::max(sole, f.y + 2.8f), f.z - 0.8f, 0.8f));
        // Cuts everything off at the floor, z = 0, so the boots stand flat.
        return std::max(d, -p.z);
    }

    // A copy, so the closures from MakeBody() do not depend on the caller's record.
    const Clothes wears;
};

Paint Body::Skin(const Surface& s) const
{
    const NiPoint3& p = s.place;
    // wear also shifts the noise, 0.9 by 36 units, so people with different wear get different
    // stains.
    const NiPoint3 ownPattern{40 * wears.wear, 0, 0};
    const float shade = 0.45f + 0.55f * s.open, cloud = brush::Clouds(p * 0.35f + ownPattern, 3),
                fine = brush::Noise(p * 4.5f);
    const auto cloth = [&](const NiColor& c, float weave, float gloss) {
        return Paint{c * (shade * (0.82f + 0.36f * cloud + weave * (fine - 0.5f))), 0, gloss};
    };
    switch (s.part) {
    case TOP: {
        if (wears.cut == Clothes::Cut::WAISTCOAT) {
            // Shirt shows beside the waistcoat's outline and on the arms, which lie far outside
            // the trunk. The limits are looser than the 0 and 0.4 in Top(), so the waistcoat's own
            // edge keeps its colour.
            if (Waistcoat(p) > 0.1f || Trunk(p) > 0.9f)
                return cloth(LINEN, 0.15f, 0);
            // One button in the middle of every 2.6 of height: 45.5 leaves 1.3 after the division,
            // so the distance is 0 there. Adding 9 behind puts the line out of reach, here and in
            // the seams below.
            const float button = Length(p.x, std::fmod(p.z, 2.6f) - 1.3f) + (p.y > 0 ? 0.0f : 9.0f);
            Paint paint = cloth(wears.cloth, 0.12f, 0.3f);
            paint.colour = brush::Mix(paint.colour, wears.cloth * 1.7f, s.edge * 0.5f);
            paint.colour =
                paint.colour * (1 - 0.4f * brush::Line(std::abs(p.x - 0.9f) + (p.y > 0 ? 0.0f : 9.0f), 0.1f, s.texel));
            paint.colour = brush::Mix(paint.colour, HORN, brush::Line(button, 0.38f, s.texel));
            return paint;
        }
        if (wears.cut == Clothes::Cut::JERSEY) { // knitted in ribs, and the braces over it
            // In front the braces run straight at 3.4 from the middle. Behind they meet at the
            // middle at height 43 and are 3.4 out again at 56.
            const float across = p.y > 0 ? std::abs(p.x) - 3.4f : std::abs(p.x) - 3.4f * Step(43, 56, p.z);
            if (std::abs(across) < 0.62f && p.z < 60 && std::abs(p.x) < 6)
                return cloth(HIDE * 1.2f, 0.1f, 0.3f);
            const bool sleeve = std::abs(p.x) > 7 || Trunk(p) > 0.6f;
            const float rib = sleeve || p.z > 50 ? std::sin(p.z * 4.2f) : std::sin(p.x * 6.5f);
            return cloth(wears.cloth * (0.94f + 0.10f * rib), 0.25f, 0);
        }
        const NiPoint3 q = MirrorX(p);
        const NiPoint3 along = (WRIST - ELBOW).Unitized();
        const float toWrist = (q - WRIST).Dot(along), off = (q - WRIST - along * toWrist).Length();
        // The cuff shows its lining. Its ring starts 2.27 from the arm's axis and 4.1 before the
        // wrist, just within these limits.
        if (q.x > 11 && toWrist > -4.2f && off > 2.2f)
            return cloth(LINING, 0.12f, 0.1f);
        // The inner wall of the hollow skirt lies at -1.1 and the outer at 0, so -0.6 tells the
        // inside from the outside.
        if (p.z < 30 && Trunk(p) < -0.6f)
            return cloth(LINING * 0.7f, 0.1f, 0);
        Paint paint = cloth(wears.cloth, 0.05f, 0.55f);
        // worn pale on the edges and seams, wet below
        paint.colour = brush::Mix(
            paint.colour, wears.cloth * 2.1f,
            std::min(1.0f, s.edge * 0.7f + Step(0.7f - 0.25f * wears.wear, 0.8f, cloud) * 0.6f * wears.wear));
        // Follows the flap in Top() 0.2 inside its side edges, 3.2 against 3.4, so move both
        // together.
        const float seam =
            std::min(std::abs(std::abs(p.x + 1.4f) - 3.2f) + (std::abs(p.z - 44) > 13 || p.y < 0 ? 9.0f : 0.0f),
                     std::abs(p.z - 53.2f) + (p.y > 0 ? 9.0f : 0.0f));
        paint.colour = paint.colour * (1 - 0.35f * brush::Line(seam, 0.1f, s.texel));
        return paint;
    }
    case COLLAR: return cloth(wears.cloth * 1.35f, 0.06f, 0.4f);
    case SCARF: { // knitted in ribs
        // Below 59 the ends hang and the ribs run down them; above, they go round the neck. The
        // whole number 34 lets them close at the back.
        const float rib = std::sin(p.z < 59 ? p.x * 9 : std::atan2(p.x, p.y) * 34 + p.z * 3);
        return cloth(wears.scarf * (0.86f + 0.16f * rib), 0.3f, 0);
    }
    case BELT:
        return p.y > 4.5f && std::abs(p.x + 1.2f) < 1.7f ? Paint{NiColor{0.70f, 0.52f, 0.25f} * shade, 0, 0.9f}
                                                         : cloth(HIDE, 0.12f, 0.5f);
    case TOGGLES: return {HORN * (shade * (0.8f + 0.4f * fine)), 0, 0.6f};
    case HANDS:
        return {brush::Mix(wears.flesh, wears.flesh * NiColor{0.89f, 0.72f, 0.74f}, s.edge * 0.35f + 0.25f * cloud) *
                    (0.4f + 0.6f * s.open),
                0, 0.25f};
    case LEGS: return cloth(wears.trousers, 0.25f, 0);
    // Boots: a dark sole, a pale turned-down top, which begins at 12.3, and the leather between.
    default: return cloth(p.z < 1.2f ? HIDE * 0.35f : p.z > 12.2f ? HIDE * 1.25f : HIDE * 0.62f, 0.12f, 0.5f);
    }
}

// Gives relative weights, not shares that add up to 1; 0 means that the bone has no hold on the
// point.
float Body::Hold(int part, const NiPoint3& p, int bone) const
{
    if (bone == ROOT || bone == HEAD || bone == JAW)
        return 0;
    // Needs the bones of each arm numbered in one run, and all leg bones after both arms. Left is
    // negative x.
    const bool left = bone >= L_CLAVICLE && bone <= L_HAND, right = bone >= R_CLAVICLE && bone <= R_HAND;
    if ((left && p.x > -0.5f) || (right && p.x < 0.5f))
        return 0;
    const bool leg = bone >= L_THIGH;
    if (part == LEGS || part == BOOTS) {
        // At height 41 each of these spine bones weighs 60 and the pelvis 60.7 against a thigh's
        // 1, so a lifted leg hardly moves the edge.
        if (bone == SPINE || bone == SPINE1)
            return 60 * Step(38, 41, p.z); // their upper edge stays in the belt
        return bone == PELVIS ? 0.7f + 60 * Step(36, 41, p.z) : leg && (bone < R_THIGH) == (p.x < 0) ? 1.0f : 0.0f;
    }
    if (part == HANDS)
        return bone == L_HAND || bone == R_HAND ? 1.0f : bone == L_FOREARM || bone == R_FOREARM ? 0.4f : 0.0f;
    if (part == BELT && (left || right))
        return 0; // the pouch would pass for a sleeve; all else moves with the coat, or cracks would open between them
    const float sideways = std::abs(p.x) - Width(std::clamp(p.z, 12.0f, 61.0f));
    // Above 53 everything counts as sleeve, so the arm bones share the shoulders with the trunk.
    const bool sleeve = p.z > 34 && (sideways > 0.6f || p.z > 53);
    if (leg) { // the skirt swings with the thighs, less in the middle
        if (p.z > 38 || sleeve || (bone != L_THIGH && bone != R_THIGH))
            return 0;
        // At x = 0 both thighs weigh 0.55 below height 26; from 3.5 outwards the nearer one has
        // the full 1.1 and the other nothing.
        return Step(-3.5f, 3.5f, bone == L_THIGH ? -p.x : p.x) * Step(38, 26, p.z) * 1.1f;
    }
    if (left || right)
        return sleeve || bone == L_CLAVICLE || bone == R_CLAVICLE ? 1.0f : 0.0f;
    // Trunk bones let go of the arms only beyond 1.5, while arm bones take hold from 0.6. Between
    // the two both pull, which softens the armpit.
    return sideways > 1.5f && p.z < 56 ? 0.0f : 1.0f;
}

} // namespace body_source

FigureSource MakeBody(const Clothes& clothes)
{
    const body_source::Body body(clothes);
    return {
        .skin = {.bounds = {{-22, -10, -1}, {22, 11, 66}},
                 .cell = 0.3f,
                 .shade = 4,
                 .shape = [body](const NiPoint3& p) { return body.Shape(p); },
                 .part = [body](const NiPoint3& p) { return body.PartAt(p); },
                 .paint = nullptr,
                 .levels = {{7000, 1024}}},
        .paints = {{"body.tga", [body](const Surface& s) { return body.Skin(s); }}},
        .hold = [body](int part, const NiPoint3& p, int bone) { return body.Hold(part, p, bone); },
    };
}
