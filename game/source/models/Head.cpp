/*
 * Turns a Person's proportions into a head: a distance field for the shape, seven paintings of the
 * same surface, and bone weights for neck, jaw and skull. Head measures the parts, and its PartAt
 * index tells FacePaint whether a point is skin, eye, hair or cap. Expressions change no geometry;
 * an open mouth or a lowered lid exists only in paint. Most of the work is done relative to CHIN
 * and folded onto one side, so one cheek, eye or ear serves for two.
 */
#include "game/source/models/Head.h"

#include "game/source/models/Joints.h"
#include "tools/models/Brush.h"

// Places are given from the chin's foot, in the middle of the head: x to the person's right, y forward, z up. The eyes
// stand at half the head's height, the nose ends a third and the mouth a fifth of it above the chin.
namespace head_source {

using namespace shape;

constexpr NiPoint3 CHIN{0, 0.3f, 62.4f};
// The skull's crown is at 6.0 + 3.62 = 9.62 above the chin, so 4.80 puts the eyes at half of it.
// Shape and paint share these values, which keeps iris, lashes and lips on the forms below them.
constexpr float EYE_X = 1.27f, EYE_Y = 2.02f, EYE_Z = 4.80f, EYE_RADIUS = 0.78f, MOUTH = 2.13f;

// In the order of the list in PartAt. MakeHead also counts on FACE and EYES coming first, as it
// tests for a part up to EYES.
enum Part { FACE, EYES, HAIR, CAP };

// Keeps its own copy of the Person, so a copied Head can be stored in a lambda and used after its
// maker has returned.
class Head {
public:
    explicit Head(const Person& person) : who(person) {}

    float Shape(const NiPoint3& place) const
    {
        // Face and eyes take the folded point. Hair and cap get the unfolded one, since a slanting
        // fringe, locks and ribs differ from left to right.
        const NiPoint3 p = MirrorX(place - CHIN);
        // The last term cuts the neck off flat 3.2 below the chin, at 59.2, just inside the lower
        // bound of 58.6 in MakeHead.
        return std::max(Union(Face(p), Eye(p), Hair(place - CHIN), Cap(place - CHIN)) * 0.92f, -3.2f - p.z);
    }
    int PartAt(const NiPoint3& place) const
    {
        const NiPoint3 p = MirrorX(place - CHIN);
        // Leaves out Shape's scale and neck cut: one factor common to all parts can't change which
        // is nearest.
        return Nearest({Face(p), Eye(p), Hair(place - CHIN), Cap(place - CHIN)});
    }

private:
    // Face, Hair and Cap all start from this skull, so hair and cap keep their thickness over it
    // when the width changes.
    float Cranium(const NiPoint3& p) const
    {
        return Ellipsoid({p.x, p.y + 0.55f, p.z - 6.0f}, {3.05f * who.width, 3.85f, 3.62f});
    }

    // Built from the large to the small, with the blend narrowing from above 1 for skull and jaw
    // to 0.16 at the lids. The order matters: a cut takes away only what was there before it.
    float Face(const NiPoint3& p) const
    {
        const float w = who.width;
        float d = Cranium(p);
        // the face below it, the jaw from ear to chin
        d = SmoothUnion(d, Ellipsoid({p.x, p.y - 0.75f, p.z - 3.6f}, {2.45f * w, 2.55f, 3.1f}), 1.2f);
        const NiPoint3 corner{2.02f * w * who.jaw, -0.35f, 2.45f}, chin{0.62f * who.chin, 2.30f, 0.74f};
        d = SmoothUnion(d, Limb(p, corner, chin, 0.72f, 0.66f), 1.3f);
        d = SmoothUnion(d, Ellipsoid({p.x, p.y - 2.45f, p.z - 0.82f}, {0.92f * who.chin, 0.62f, 0.62f}), 0.9f);
        d = SmoothUnion(
            d, Limb(p, {0, -1.0f, 2.5f}, {0, -1.3f, -3.5f}, (2.05f - 0.25f * who.soft) * w, 2.25f - 0.35f * who.soft),
            1.1f);
        // forehead, brows and cheekbones round the sockets
        d = SmoothUnion(d, Limb(p, {0.55f, 2.86f, 5.72f}, {2.05f * w, 2.15f, 5.66f}, 0.34f * who.brow, 0.30f), 0.8f);
        d = SmoothUnion(d, Ellipsoid({p.x - 1.80f * w, p.y - 1.62f, p.z - 3.75f}, {0.95f, 0.72f, 0.62f * who.cheeks}),
                        1.3f);
        // The sockets are sunk after brows and cheekbones are in place and before the lids are
        // added; done later, this would carve the lids away.
        d = SmoothCut(d, Ellipsoid({p.x - EYE_X, p.y - 3.35f, p.z - EYE_Z}, {0.98f, 0.80f, 0.58f}), 0.8f);
        // nose: bridge, tip, wings
        d = SmoothUnion(
            d, Limb(p, {0, 2.78f, 5.15f}, {0, 3.78f * (0.7f + 0.3f * who.nose), 3.68f}, 0.35f, 0.42f * who.nose),
            0.55f);
        d = SmoothUnion(
            d, Ellipsoid({p.x, p.y - 3.72f * (0.7f + 0.3f * who.nose), p.z - 3.48f}, {0.50f * who.nose, 0.50f, 0.40f}),
            0.3f);
        d = SmoothUnion(d, Ellipsoid({p.x - 0.48f * who.nose, p.y - 3.14f, p.z - 3.36f}, {0.34f, 0.50f, 0.31f}), 0.4f);
        // the mouth stands out a little; with two lips
        d = SmoothUnion(d, Ellipsoid({p.x, p.y - 2.05f, p.z - 2.05f}, {1.45f, 1.08f, 1.05f}), 0.9f);
        // Fullness scales the lip in the middle only; toward the corner both lips thin to a fixed
        // radius.
        d = SmoothUnion(d, Limb(p, {0, 3.02f, MOUTH + 0.20f}, {0.95f, 2.62f, MOUTH + 0.03f}, 0.21f * who.lips, 0.08f),
                        0.28f);
        d = SmoothUnion(d, Limb(p, {0, 2.96f, MOUTH - 0.28f}, {0.80f, 2.62f, MOUTH - 0.12f}, 0.25f * who.lips, 0.10f),
                        0.28f);
        // lids: a shell round the eyeball with its opening
        const NiPoint3 e{p.x - EYE_X, p.y - EYE_Y, p.z - EYE_Z};
        // Below 0 inside the eye's opening, which is 0.66 to each side, 0.27 up and 0.21 down.
        // There the maximum on the next line opens the shell, and the eyeball 0.13 beneath shows
        // through.
        const float almond = Length(e.x / 0.66f, (e.z + 0.02f) / (e.z > 0 ? 0.27f : 0.21f)) - 1;
        d = SmoothUnion(d, std::max(Sphere(e, EYE_RADIUS + 0.13f), -almond * 0.22f), 0.16f);
        // ear
        const NiPoint3 ear{p.x - 2.98f * w, p.y + 0.55f + 0.16f * (p.z - 4.2f), p.z - 4.15f};
        d = SmoothUnion(d, Ellipsoid({ear.x - 0.22f * ear.y * -0.6f, ear.y, ear.z}, {0.34f, 0.78f, 1.08f}), 0.25f);
        return SmoothCut(d, Ellipsoid({ear.x - 0.42f, ear.y - 0.12f, ear.z - 0.08f}, {0.26f, 0.42f, 0.66f}), 0.2f);
    }
    // A whole ball even when the lids are closed, for closing them is left to FacePaint.
    float Eye(const NiPoint3& p) const { return Sphere({p.x - EYE_X, p.y - EYE_Y, p.z - EYE_Z}, EYE_RADIUS); }

    // Hair lies on the skull in locks, down to its line on brow, temples and neck.
    float Hair(const NiPoint3& q) const
    {
        // A distance this large never wins against the face, so a bald head yields no hair in
        // Shape or PartAt.
        if (who.hair == Person::Hair::BALD)
            return 1e3f;
        const NiPoint3 p = MirrorX(q);
        const bool bob = who.hair == Person::Hair::BOB;
        const float sideways = std::atan2(q.x, q.z - 4),
                    lock = 0.10f * std::sin(sideways * 13 + p.y * 1.2f) + 0.05f * std::sin(sideways * 29 + p.y * 2.5f);
        const float thick = who.hair == Person::Hair::SHORT ? 0.30f : who.hair == Person::Hair::SWEPT ? 0.42f : 0.34f;
        // Curls replace this value altogether, with a thicker layer and bumps on all three axes in
        // place of locks.
        float d = Cranium(p) - thick - lock;
        if (who.hair == Person::Hair::CURLS)
            d = Cranium(p) - 0.85f - 0.16f * std::sin(q.x * 4.3f) * std::sin(q.y * 4.3f) * std::sin(q.z * 4.3f);
        // where it ends: how far forward it reaches from the ears over the temples to the brow, and behind the ears
        // down the neck
        const float reach = 0.50f + 1.0f * Step(4.0f, 5.4f, p.z) + 1.85f * Step(5.9f, 7.7f, p.z);
        float front = (p.y - reach) * 0.85f;
        // The minimum adds a region where hair may grow: above 6.45 for a bob, above a line
        // sloping across the brow for a bun. At x 2 that line is at 7.8, at -2 at 6.0.
        if (bob) // a fringe, straight or swept to one side
            front = std::min(front, 6.45f - p.z);
        else if (who.hair == Person::Hair::BUN)
            front = std::min(front, 6.9f + 0.45f * q.x - p.z);
        // Hair stops at 4.0 over the ears but goes down to 2.9 behind them.
        const float low = (p.y > -0.9f ? 4.0f : 2.9f) - p.z;
        d = SmoothCut(d, -std::max(front, low), 0.35f);
        // Joined after the cut above, which would otherwise shear the curtain off at the ears.
        if (bob) { // falls over the ears to the chin, and turns in there
            const float turned = 0.35f * Step(2.2f, 0.6f, p.z);
            const float curtain =
                Ellipsoid({p.x, p.y + 0.9f, p.z - 4.3f}, {(3.80f - turned) * who.width, 3.75f - turned, 4.75f}) -
                0.05f * std::sin(std::atan2(p.x, p.y + 0.9f) * 17);
            // The front edge is at 0.35 near the chin and at 1.23 by height 5.5.
            const float edge = 0.35f + 0.22f * std::max(p.z - 1.5f, 0.0f); // its front leans back toward the chin
            d = SmoothUnion(d, std::max({curtain, (p.y - edge) * 0.9f, 0.75f - p.z}), 0.5f);
        }
        if (who.hair == Person::Hair::BUN)
            d = SmoothUnion(d, Sphere({p.x, p.y + 5.1f, p.z - 5.9f}, 1.65f) - lock * 0.8f, 0.5f);
        if (who.hair == Person::Hair::SWEPT)
            d = SmoothUnion(d, Ellipsoid({p.x, p.y - 1.4f, p.z - 9.0f}, {2.1f, 1.3f, 0.72f}) - lock, 0.8f);
        return d;
    }
    // A knitted cap with a turned-up rim.
    float Cap(const NiPoint3& q) const
    {
        if (!who.cap)
            return 1e3f;
        // Tilts the cap, its rim rising 0.22 for each unit forward.
        const NiPoint3 p{q.x, q.y, q.z - 0.22f * q.y};
        // 44 is a whole number, so the ribs meet where atan2 jumps at the back. FacePaint repeats
        // this formula to shade the same ribs; change both together.
        const float skull = Cranium(q), rib = 0.06f * std::sin(std::atan2(q.x, q.y + 0.5f) * 44);
        float d = std::max(skull - 0.55f - rib, 7.0f - p.z);
        // The rim is a thicker band, 0.88 against 0.55, from 6.58 to 7.82 in the tilted height.
        return Union(d, std::max(skull - 0.88f - rib, std::abs(p.z - 7.2f) - 0.62f));
    }

    const Person who;
    friend class FacePaint;
};

// A callable painter for one expression. It holds copies of all it needs, so each entry in
// MakeHead's list stands alone.
class FacePaint {
public:
    FacePaint(const Head& head_, const Expression& expression) : head(head_), who(head_.who), face(expression) {}

    Paint operator()(const Surface& s) const
    {
        const NiPoint3 q = s.place - CHIN, p = MirrorX(q);
        switch (s.part) {
        // An eyeball point under the lid is painted as skin. From 0.98 on the whole ball is, so a
        // shut eye leaves no sliver below the lid's edge.
        case EYES: return face.lids < 0.98f && !LidCovers(p) ? Eyeball(s, q) : SkinAt(s, q);
        case HAIR: return HairAt(s, who.hairColor);
        case CAP: {
            const float rib = std::sin(std::atan2(q.x, q.y + 0.5f) * 44);
            return {who.capColor *
                        ((0.85f + 0.25f * rib + 0.2f * (brush::Noise(s.place * 6) - 0.5f)) * (0.45f + 0.55f * s.open)),
                    0, 0};
        }
        default: return SkinAt(s, q);
        }
    }

private:
    // The edge starts at 5.10, above the opening, and sinks with lids: 0.7 brings it to 4.80 +
    // 0.30 - 0.385 = 4.715, a little below the eye's middle.
    bool LidCovers(const NiPoint3& p) const { return p.z > EYE_Z + 0.30f - 0.55f * face.lids; }

    // Serves the beard too, which SkinAt mixes in with this colour. Heights here are those of the
    // model, not counted from CHIN.
    Paint HairAt(const Surface& s, const NiColor& colour) const
    {
        const NiPoint3& p = s.place;
        // locks run back over the skull, and down where it hangs
        const float hangs = who.hair == Person::Hair::BOB ? Step(70.5f, 67.5f, p.z) : 0;
        const float combed = brush::Noise({std::atan2(p.x, p.z - 66) * 26, p.y * 0.7f, 1}),
                    hanging = brush::Noise({std::atan2(p.x, p.y + 0.6f) * 26, p.z * 0.5f, 1});
        const float strand = combed + (hanging - combed) * hangs, tone = 0.55f + 0.75f * strand;
        const NiColor grey =
            brush::Mix(colour, {0.55f, 0.54f, 0.52f}, Step(0.45f, 1, who.age) * (0.4f + 0.6f * strand));
        return {grey * (tone * (0.4f + 0.6f * s.open)), 0, 0.35f};
    }

    Paint Eyeball(const Surface& s, const NiPoint3& q) const
    {
        // The absolute value mirrors the eye, so the iris and its glint sit alike on both sides.
        const NiPoint3 e{std::abs(q.x) - EYE_X, q.y - EYE_Y, q.z - EYE_Z};
        const float r = Length(e.x + 0.02f, e.z - 0.02f);
        // Layers go from the bottom up: white, iris, dark rim, pupil, glint. Each covers part of
        // the one before, so the order must stay.
        NiColor c = brush::Mix({0.80f, 0.76f, 0.71f}, {0.72f, 0.48f, 0.42f}, Step(0.45f, 0.75f, std::abs(e.x)));
        const float iris = brush::Line(r, 0.345f, s.texel), pupil = brush::Line(r, 0.15f, s.texel);
        c = brush::Mix(c, who.eyes * (0.55f + 1.2f * r), iris);
        c = brush::Mix(c, who.eyes * 0.25f, iris * brush::Line(r - 0.33f, 0.04f, s.texel));
        c = brush::Mix(c, {0.02f, 0.02f, 0.02f}, pupil);
        c = brush::Mix(c, {1, 1, 1}, brush::Line(Length(e.x + 0.1f, e.z - 0.12f), 0.055f, s.texel) * 0.9f);
        return {c * (0.55f + 0.45f * Step(0.36f, 0.1f, e.z)), 0, 0.9f}; // shaded by the upper lid
    }

    // Lays one tint over another, so later steps cover earlier ones. Marks are placed mostly by x
    // and z alone; the tests on p.y keep them on the front of the head, as they would otherwise
    // print through onto the nape.
    Paint SkinAt(const Surface& s, const NiPoint3& q) const
    {
        const NiPoint3 p = MirrorX(q);
        const float age = who.age, spots = brush::Clouds(s.place * 1.1f, 3), pores = brush::Noise(s.place * 9);
        NiColor c = who.skin * (0.90f + 0.16f * spots + 0.05f * pores);
        // blood shows on cheeks, nose, ears and round the eyes
        const auto near = [&](float x, float y, float z, float reach) {
            // Falls from 1 at the given point to 0.37 at reach.
            return std::exp(-(p - NiPoint3(x, y, z)).SqrLength() / (reach * reach));
        };
        const float red = 0.8f * near(1.8f, 2.4f, 3.5f, 1.1f) + 0.8f * near(0, 3.7f, 3.5f, 0.65f) +
                          0.3f * near(3.1f, -0.6f, 4.2f, 0.9f) + 0.3f * near(0, 3, 0.9f, 0.8f);
        c = brush::Mix(c, {who.skin.r * 0.98f, who.skin.g * 0.70f, who.skin.b * 0.64f}, Clamp01(red) * 0.62f);
        c = brush::Mix(c, {who.skin.r * 0.72f, who.skin.g * 0.62f, who.skin.b * 0.62f},
                       near(EYE_X, 3.1f, EYE_Z - 0.55f, 0.6f) * (0.25f + 0.4f * age));
        // lips
        const float bow = 0.10f * std::cos(p.x * 5),
                    upper = Length(p.x / 1.08f, (p.z - MOUTH) / (p.z > MOUTH ? 0.36f + bow : 0.50f)) - 1;
        const float lips = Step(0.12f, -0.12f, upper) * (p.y > 2);
        c = brush::Mix(c, {who.skin.r * 0.80f, who.skin.g * 0.52f, who.skin.b * 0.50f},
                       lips * std::clamp((who.lips - 0.55f) * 0.6f + 0.12f * who.soft, 0.15f, 0.7f));
        // The line between the lips bends up toward the corners, by 0.07 at x 1.
        c = c * (1 - 0.62f * brush::Line(p.z - MOUTH + 0.03f - 0.07f * p.x * p.x, 0.035f, s.texel) *
                         Step(1.15f, 0.95f, p.x) * (p.y > 2));
        // nostrils, and the furrow below the nose
        c = c * (1 - 0.75f * Step(1.3f, 0.7f, Length((p.x - 0.30f) / 0.17f, (p.z - 3.10f) / 0.10f)) * (p.y > 2.8f));
        c = c * (1 - 0.10f * Step(0.16f, 0.05f, p.x) * Step(0.3f, 0.1f, std::abs(p.z - 2.78f)) * (p.y > 2.8f));
        // brows, lashes, creases
        const float arch = 5.72f + 0.20f * std::sin((p.x - 0.4f) * 1.5f) + 0.06f * (who.brow - 1),
                    brow = std::abs(p.z - arch) - (0.17f - 0.07f * who.soft) * (1.25f - 0.35f * p.x);
        const float hairs = brush::Noise({p.x * 12 + p.z * 5, p.z * 3, 3});
        c = brush::Mix(c, who.hairColor * 0.8f,
                       Step(0.06f, -0.08f, brow) * Step(0.42f, 0.62f, p.x) * Step(2.35f, 2.0f, p.x) *
                           (0.45f + 0.5f * hairs) * (p.y > 1.2f));
        // The lash line follows the painted lid from 5.07 when open to 4.59 when shut. Its curve
        // turns over on the way: the factor 1 - 1.3 * lids drops from 1 to -0.3, so an open lid
        // arches and a shut one sags.
        const float lidZ = EYE_Z + 0.27f - 0.48f * face.lids, x = p.x - EYE_X;
        const float lash = std::abs(p.z - lidZ + 0.42f * x * x * (1 - 1.3f * face.lids)) - 0.02f;
        c = brush::Mix(c, {0.07f, 0.045f, 0.035f},
                       brush::Line(lash, 0.045f, s.texel) * Step(0.74f, 0.58f, std::abs(x)) * (p.y > 2) * 0.85f);
        // Repeats every 0.62 of height and is faded in and out between 6.1 and 7.9, which keeps it
        // on the forehead.
        const float furrow = brush::Line(std::fmod(q.z + 0.05f * std::sin(q.x * 2), 0.62f) - 0.3f, 0.03f, s.texel) *
                             Step(6.1f, 6.5f, q.z) * Step(7.9f, 7.3f, q.z);
        c = c * (1 - 0.22f * age * furrow);
        // lines from nose to mouth, deeper with age
        const float fold = Limb({p.x, 0, p.z}, {0.95f, 0, 3.2f}, {1.5f, 0, 1.95f}, 0);
        c = c * (1 - (0.10f + 0.22f * age) * Step(0.22f, 0, fold) * (p.y > 1.5f));
        // beard
        const float cheekLine = 3.0f - 0.35f * std::abs(p.x - 1.6f) + (p.x > 2 ? (p.x - 2) * 1.6f : 0);
        // Starts as a full beard with the lips left free; the styles below clear it, swap it for
        // the moustache or, for stubble, only weaken it.
        float beard = Step(cheekLine + 0.15f, cheekLine - 0.25f, p.z + 0.25f * (pores - 0.5f)) * (p.y > -1.3f) *
                      Step(-0.9f, 0.2f, p.z + 0.4f) * (1 - lips);
        const float moustache =
            Step(0.34f, 0.22f, std::abs(p.z - 2.72f + 0.16f * p.x)) * Step(1.5f, 1.2f, p.x) * (p.y > 2.2f);
        if (who.beard == Person::Beard::NONE)
            beard = 0;
        if (who.beard == Person::Beard::MOUSTACHE)
            beard = moustache;
        const float strength =
            who.beard == Person::Beard::STUBBLE ? 0.28f : 0.62f + 0.3f * brush::Noise({p.x * 14, p.y * 14, p.z * 4});
        c = brush::Mix(c, HairAt(s, who.hairColor).colour, beard * strength);
        // the open mouth, drawn into the face
        if (face.mouth > 0 && p.y > 2) {
            // A round mouth is half as wide. With mouth 1 the height is 0.52 and the centre lies
            // 0.22 under the lip line, so the hole opens mostly downward, as a dropping jaw would.
            // Painted after the beard so that hair doesn't cover it.
            const float width = 0.72f * (1 - 0.5f * face.round), height = 0.10f + 0.42f * face.mouth;
            const float hole = Length(p.x / width, (p.z - MOUTH + 0.42f * height) / height) - 1;
            const bool teeth = p.z > MOUTH - 0.06f && face.round < 0.5f;
            c = brush::Mix(c, teeth ? NiColor{0.66f, 0.60f, 0.52f} : NiColor{0.13f, 0.035f, 0.03f},
                           Step(0.1f, -0.1f, hole));
        }
        return {c * (0.35f + 0.65f * s.open), 0, 0.30f - 0.2f * beard};
    }

    const Head head;
    const Person who;
    const Expression face;
};

static float Hold(int, const NiPoint3& p, int bone)
{
    // The neck's share grows from 62.6 down to 60.2; the test on y keeps the front of the chin out
    // of it.
    const float neck = Step(62.6f, 60.2f, p.z) * (p.y < 2.6f);
    if (bone == joints::NECK)
        return neck * 40;
    // The jaw takes the chin along, less toward the lips and the ears.
    const NiPoint3 q = p - CHIN;
    // Nothing above 2.03 or behind -0.5, full below 1.33 and in front of 1.2, so the skin
    // stretches gradually instead of tearing at the lips.
    const float jaw = Step(MOUTH - 0.1f, MOUTH - 0.8f, q.z) * Step(-0.5f, 1.2f, q.y) * (1 - neck);
    // The skull takes what the jaw leaves: together they make 1 - neck.
    return bone == joints::JAW ? jaw * 0.9f : bone == joints::HEAD ? 1 - neck - jaw * 0.9f : 0;
}

} // namespace head_source

// The skin's own paint is null because the paintings come from the list of paints, one for each
// expression. An empty Expression gives the resting face.
FigureSource MakeHead(const Person& person)
{
    using namespace head_source;
    const Head head(person);
    return {
        .skin = {.bounds = {{-4.6f, -7.3f, 58.6f}, {4.6f, 5.2f, 73.4f}},
                 .cell = 0.125f,
                 .shade = 1.6f,
                 .shape = [head](const NiPoint3& p) { return head.Shape(p); },
                 .part = [head](const NiPoint3& p) { return head.PartAt(p); },
                 .paint = nullptr,
                 .levels = {{4500, 256}}},
        .paints = {{"head.tga", FacePaint(head, {})},
                   {"speak_a.tga", FacePaint(head, {.mouth = 1})},
                   {"speak_e.tga", FacePaint(head, {.mouth = 0.45f})},
                   {"speak_u.tga", FacePaint(head, {.mouth = 0.5f, .round = 1})},
                   {"blink0.tga", FacePaint(head, {.lids = 0.35f})},
                   {"blink1.tga", FacePaint(head, {.lids = 0.7f})},
                   {"blink2.tga", FacePaint(head, {.lids = 1})}},
        .hold = Hold,
        .face = {[head](const NiPoint3& p) {
                     // Picks the front of the face, y above 1.2 and z from 62.3 to 70.4, without
                     // hair or cap. The cheap tests come first, so PartAt runs only for points
                     // that pass them.
                     return p.y > CHIN.y + 0.9f && p.z > CHIN.z - 0.1f && p.z < CHIN.z + 8 && head.PartAt(p) <= EYES;
                 },
                 3.9f},
    };
}
