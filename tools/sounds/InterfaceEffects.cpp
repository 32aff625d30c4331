/*
 * Makes the sounds of the interface by layering short knocks, thumps, strikes and slides. Each
 * effect starts with one layer, adds others at their times in seconds and with their levels, and
 * mostly ends by putting the mix into a room. The fixed seeds make a sound come out the same at
 * each run. The table at the end gives the functions the names by which they are asked for.
 */
#include "Effects.h"

// All of them happen at one desk, in a small wooden room.
static Samples AtTheDesk(const Samples& dry) { return InRoom(dry, 0.12, 2500, 0.12); }

static Samples Knock(double pitch, std::uint32_t seed, double softness = 0.0012)
{
    return Strike(Wood(pitch, seed, 0.07), softness);
}

// Wood that slides in its groove.
static Samples Slide(std::uint32_t seed, double seconds, double from, double to)
{
    const Curve level = Swell(0.4 * seconds, seconds, 0.3 * seconds);
    Samples slide;
    Add(slide, 0, Blow(seed, seconds, Glide(from, to, seconds), 0.8, level), 0.5);
    // The patter's pitches are taken from the slide's starting pitch, so wood and breath of air
    // stay in the same range: from 320 they lie between 256 and 416.
    Add(slide, 0, Patter(seed + 1, seconds, Steady(90), {Wood, 0.8 * from, 1.3 * from, 0.015, 0.001}), 0.25);
    return slide;
}

static Samples ButtonClicked()
{
    Samples key = Knock(430, 11);
    Add(key, 0, Thump(170, 95, 0.06), 0.7);
    // The little brass tick comes 32 milliseconds after the knock, as a second, much fainter
    // event.
    Add(key, 0.032, Strike(Brass(1150, 12, 0.05), 0.0006), 0.12);
    return AtTheDesk(key);
}

// A felt hammer on a little gong: many notes at once, none of them alone.
static Samples Beep()
{
    Samples gong = Strike(Brass(410, 21, 0.24), 0.0016);
    Add(gong, 0, Strike(Brass(537, 22, 0.2), 0.0016), 0.8);
    Add(gong, 0, Knock(300, 23), 0.6);
    return AtTheDesk(gong);
}

static Samples MenuOpened()
{
    Samples drawer = Slide(31, 0.16, 320, 620);
    // The drawer hits its stop at 0.13, before the slide of 0.16 seconds has ended, so no gap is
    // heard between the two.
    Add(drawer, 0.13, Knock(360, 33), 1.1);
    Add(drawer, 0.13, Thump(150, 90, 0.07), 0.6);
    return AtTheDesk(drawer);
}

static Samples MenuClosed()
{
    // The reverse of MenuOpened: the pitch falls instead of rising, and the stop is lower and
    // louder.
    Samples drawer = Slide(41, 0.13, 560, 300);
    Add(drawer, 0.1, Knock(270, 43), 1.3);
    Add(drawer, 0.1, Thump(130, 70, 0.09), 0.9);
    return AtTheDesk(drawer);
}

// A wooden cogwheel, twelve teeth a round.
static Samples Scrolling()
{
    // RATE samples are one second, and the twelve teeth are spread over it with slightly uneven
    // gaps.
    Samples wheel(RATE);
    Noise random(51);
    for (int tooth = 0; tooth < 12; ++tooth) {
        const double at = (tooth + 0.08 * random.Next()) / 12 + 0.01;
        // Each tooth has its own seed, 52 to 63, besides its own pitch and level, so that no two
        // knocks are alike.
        Add(wheel, at, Knock(random.Between(480, 620), 52 + static_cast<std::uint32_t>(tooth)), random.Between(0.7, 1));
        Add(wheel, at + 0.012, Strike(Brass(900, 53, 0.02), 0.0008), 0.12);
    }
    // The last tooth starts at about 0.93 and may ring past the end. Cutting back to exactly one
    // second keeps the teeth evenly spaced when the sound is repeated; for the same reason it is
    // returned dry, without a room.
    wheel.resize(RATE);
    return wheel;
}

static Samples NumericBarClick()
{
    Samples notch = Strike(Brass(760, 61, 0.045), 0.0008);
    Add(notch, 0, Knock(600, 62), 0.9);
    return AtTheDesk(notch);
}

static Samples TextEntryClick()
{
    Samples type = Knock(520, 71, 0.002);
    Add(type, 0, Thump(210, 130, 0.035), 0.5);
    Add(type, 0.05, Knock(700, 72, 0.002), 0.25); // the key comes up again
    return AtTheDesk(type);
}

// A knock, a slide and a second knock that falls in the slide's last moments. It uses the seeds
// from seed to seed + 2, since Slide takes two, so callers should leave that much room between
// theirs.
static Samples Shutter(double first, double second, std::uint32_t seed)
{
    Samples shutter = Knock(first, seed);
    Add(shutter, 0.01, Slide(seed + 1, 0.11, first * 1.3, second * 1.3), 0.8);
    Add(shutter, 0.11, Knock(second, seed + 2), 1.1);
    return AtTheDesk(shutter);
}
// The same shutter with its pitches swapped: falling for one direction, rising for the other.
static Samples Minimize() { return Shutter(520, 300, 81); }
static Samples Unminimize() { return Shutter(300, 520, 91); }

// The ring of a spyglass, turned until it catches.
static Samples Crosshair()
{
    Samples ring = Patter(101, 0.14, Steady(70), {Brass, 700, 1000, 0.02, 0.0012});
    Add(ring, 0.13, Strike(Glass(640, 103, 0.09), 0.0009), 0.8);
    Add(ring, 0.13, Knock(470, 104), 0.9);
    return AtTheDesk(ring);
}

// The wheelhouse door and its latch.
static Samples Quit()
{
    Samples door = Slide(111, 0.25, 180, 260);
    // The thump, the wood and the brass all lie on the slide's last 30 milliseconds or after it,
    // so the door is heard to move first and then to shut and latch.
    Add(door, 0.22, Thump(110, 48, 0.28), 1.6);
    Add(door, 0.22, Strike(Wood(150, 112, 0.2), 0.003), 1.4);
    Add(door, 0.34, Strike(Brass(520, 113, 0.11), 0.001), 0.5);
    Add(door, 0.36, Knock(380, 114), 0.6);
    return InRoom(door, 0.35, 1800, 0.2);
}

// A lantern's flap falls shut, and the glass behind it goes dark.
static Samples ViewOff()
{
    Samples lamp = Strike(Iron(420, 121, 0.12), 0.001);
    Add(lamp, 0, Thump(160, 80, 0.08), 0.8);
    Add(lamp, 0.03, Blow(122, 0.35, Glide(900, 180, 0.35), 0.9, Hit(0.01, 0.5)), 0.6);
    Add(lamp, 0.05, Strike(Glass(700, 123, 0.12), 0.001), 0.2);
    return AtTheDesk(lamp);
}

// The ship's bell calls everyone to their places, in double strokes.
static Samples AlertBell()
{
    Samples bell;
    // Two pairs of strokes, each 0.24 seconds apart. The long brass note lasts beyond the next
    // stroke, so the strokes ring into each other, and the repeated seeds keep it one and the same
    // bell.
    for (const double at : {0.0, 0.24, 0.95, 1.19}) {
        Add(bell, at, Strike(Brass(610, 131, 1.5), 0.0009));
        Add(bell, at, Strike(Brass(822, 132, 0.9), 0.0009), 0.6);
        Add(bell, at, Strike(Iron(330, 133, 0.15), 0.0012), 0.5); // the clapper
    }
    return InRoom(bell, 0.5, 2600, 0.2);
}

// MakeEffect compares these names exactly with the file's name without its ending, so even the
// space in "Alert Bell" counts. A name also needs its row in the list of effects.
constexpr Effect INTERFACE_TABLE[] = {
    {"UIButtonClicked", ButtonClicked},
    {"UIBeep", Beep},
    {"UIMenuOpened", MenuOpened},
    {"UIMenuClosed", MenuClosed},
    {"UIScrolling", Scrolling},
    {"UINumericBarClick", NumericBarClick},
    {"UITextEntryClick", TextEntryClick},
    {"UIMinimize", Minimize},
    {"UIUnminimize", Unminimize},
    {"UICrosshair", Crosshair},
    {"UIQuit", Quit},
    {"ViewOff", ViewOff},
    {"Alert Bell", AlertBell},
};

// This is a view of the table and not a copy. A const at namespace scope would stay private to its
// file, but the extern declaration in Effects.h lets the others see it.
const EffectList INTERFACE_EFFECTS = INTERFACE_TABLE;
