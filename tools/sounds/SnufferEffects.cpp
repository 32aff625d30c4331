/*
 * Builds three effects by layering parts at offsets into one Samples, which goes through InRoom as
 * the last step. The functions are static and leave this place only by their rows in
 * SNUFFER_TABLE, so a new effect needs a row there.
 */
#include "Effects.h"

// A coal spat out of an iron throat.
static Samples Cinder()
{
    Samples bolt = Strike(Iron(170, 301, 0.22), 0.002);
    Add(bolt, 0, Thump(190, 60, 0.22));
    Add(bolt, 0.005, Blow(302, 0.45, Glide(1100, 200, 0.35), 1.1, Hit(0.012, 0.55)), 2.2);
    Add(bolt, 0.03, Patter(303, 0.35, Glide(200, 40, 0.35), {Iron, 500, 900, 0.012, 0.0006}), 0.4);
    // Saturate gets the finished mix, so the level of each layer also changes how the others come
    // out.
    return InRoom(Saturate(bolt, 2), 0.35, 1600, 0.15);
}

// A breath drawn in, a wick pinched out.
static Samples Cloak()
{
    Samples breath;
    Add(breath, 0, Blow(311, 1.1, Glide(380, 1300, 1.0), 0.6, Swell(0.8, 1.1, 0.12)), 0.7);
    Add(breath, 0, Blow(312, 1.1, Glide(160, 420, 1.0), 0.5, Swell(0.9, 1.1, 0.15)), 1.2);
    // The second half starts here: the three layers from 1.05 on belong together and should move
    // together.
    Add(breath, 1.05, Thump(140, 48, 0.4), 0.8);
    Add(breath, 1.05, Strike(Iron(210, 313, 0.3), 0.004), 0.7);
    Add(breath, 1.08, Blow(314, 1.0, Glide(700, 130, 0.8), 0.9, Hit(0.02, 1.1)), 1.1);
    return InRoom(breath, 0.9, 1400, 0.25);
}

// The breath let go, and coals that glow up in it.
static Samples Uncloak()
{
    Samples breath = Blow(321, 1.7, Glide(240, 820, 1.2), 0.9, Swell(0.5, 1.7, 0.9));
    Add(breath, 0, Rumble(322, 1.7, Glide(60, 220, 1.0), Swell(0.6, 1.7, 0.8)), 0.4);
    Add(breath, 0.4, Patter(323, 1.3, Glide(30, 150, 0.9), {Iron, 420, 1100, 0.02, 0.0006}), 0.45);
    Add(breath, 1.0, Strike(Iron(150, 324, 0.5), 0.006), 0.7);
    return InRoom(breath, 0.9, 1500, 0.25);
}

constexpr Effect SNUFFER_TABLE[] = {{"Cinder", Cinder}, {"Cloak", Cloak}, {"Uncloak", Uncloak}};

const EffectList SNUFFER_EFFECTS = SNUFFER_TABLE;
