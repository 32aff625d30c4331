/*
 * Sets the upper limits for the benchmark figures, as one constant table that GetGoals hands out
 * for reading. A row is tied to its benchmark by name alone: "MoveOneStep" is the function
 * registered under that name with the BENCHMARK macro, so a renamed function needs its row renamed
 * too. One benchmark may have several rows, told apart by the counter or by a reference to another
 * benchmark. FrameOf50Ships, for example, has a limit for its time, one for its worst time and one
 * for its draws.
 */
#include "bench/Goals.h"

namespace {

// Limits are stored in seconds, so a time is written as a number times one of these factors: 8 *
// US is 0.000008. Counts and ratios, such as 250 draws or a memory growth of 1.05, take no factor,
// since one would shrink them a thousandfold or more.
constexpr double MS = 1e-3, US = 1e-6, NS = 1e-9;

// The fields go by position: name, limit, counter. A row with two values therefore limits the
// benchmark's time, and a third value makes it a limit for that counter instead. The row with
// timesOf names its fields in order to skip the counter, which stays empty. Its limit of 6 is a
// factor, not seconds: if FrameOf50Ships took 2 ms, FrameOf200Ships might take 12 ms. The
// benchmark it refers to has to run earlier. Frame limits are written 1.0 / 30, about 33 ms,
// because 1 / 30 would be an integer division and give 0.
constexpr Goal GOALS[] = {
    // Platform and application
    {"IdlePass", 8 * US},
    {"SendKey/to_program", 0.3 * US},
    {"SendKey/to_script", 0.8 * US},
    {"AskTimeSinceFrameStart", 30 * NS},
    {"TimeSection/on", 150 * NS},
    {"TimeSection/off", 2 * NS},
    {"WriteScreenshot", 20 * MS},

    // Objects and events
    {"FindObjectByID", 5 * NS},
    {"FollowReference", 3 * NS},
    {"MakeObject", 30 * NS},
    {"SaveObjects", 10 * MS},
    {"LoadObjects", 20 * MS},
    {"SendEvent", 60 * NS},
    {"SendEventToScript", 0.35 * US},
    {"FireTimer", 0.5 * US},
    {"CheckWatchedValue", 2 * NS},

    // Scripts
    {"RunLine/Getter", 60 * NS},
    {"RunLine/ObjectAsResult", 150 * NS},
    {"RunLine/NewValue", 250 * NS},
    {"CallScript", 60 * NS},
    {"BuildApp", 10 * MS},

    // Engine and models
    {"UpdateCullAndQueueMovingNodes", 1 * MS},
    {"DrawFleet", 250, "draws"},
    {"CloneHull", 10 * US},
    {"CopyHull", 0.5 * MS},
    {"LongestStepOfLoadingHull", 0.5 * MS},
    {"BlenderInsideSegment", 0.1 * US},
    {"StartBlend", 10 * US},

    // Sets, motion and cameras
    {"UpdateSetOf1000", 40 * US},
    {"CullAndSplit1000", 20 * US},
    {"AddAndRemoveObject/10", 2 * US},
    {"AddAndRemoveObject/1000", 2 * US},
    {"FindObjectByName", 30 * NS},
    {"MoveOneStep", 80 * NS},
    {"FindPairsAmongThousand", 100 * US},
    {"AddToThousand", 12 * US},
    {"TestTwoHullsWithoutContact", 15 * US},
    {"BuildTree", 25 * MS},
    {"FindNearestHit", 0.3 * US},
    {"CameraFrame/Chase", 0.8 * US},
    {"CameraFrame/Target", 1 * US},
    {"LoadPlacements200", 2 * MS},

    // Hulls
    {"NewShipOfPreparedClass", 0.5 * MS},
    {"VoxelizeCruiser", 300 * MS},
    {"OneMoreHit/Voxels", 0.5 * MS},
    {"OneMoreHit/Mesh", 0.5 * MS},
    {"TestPointInHull/NearSkin", 100 * NS},
    {"TestPointInHull/Elsewhere", 20 * NS},

    // Ships and weapons
    {"StepFifteenSubsystems", 0.1 * US},
    {"OrderATurn", 0.1 * US},
    {"SetUpFortyProperties", 60 * US},
    {"ScanAThousandObjects", 30 * US},
    {"UpdateEightWeaponsWithFourTargets", 0.4 * US},
    {"ListSixVisibleTargets", 0.3 * US},
    {"ChargeShields", 0.1 * US},
    {"BattleArcOfOneBank", 0.25 * US},
    {"BattleBeamAmongAHundredShips", 1.5 * US},
    {"BattleGuidanceOfOneTorpedo", 0.1 * US},
    {"BattleWeaponsOfOneFrame", 0.3 * MS},
    {"CloakFadeFrame", 20 * US},
    {"CloakPrivateCopy", 1.5 * MS},
    {"WarpStretchStep", 20 * US},
    {"WarpTrailsFrame", 10 * US},

    // AI
    {"AITurn/LeafPauses", 0.15 * US},
    {"AITurn/EmptyScript", 0.3 * US},
    {"AITruthTableOfTenConditions", 0.2 * MS},
    {"EscapeCourseAmongTwenty", 4 * US},
    {"TargetChoiceAmongTenOfFifty", 2 * US},
    {"WholeTurnOfAFightingShip", 20 * US},

    // Effects and scenery
    {"EffectsBlurCopy14000Triangles", 150 * US},
    {"EffectsStep500Particles", 10 * US},
    {"EffectsQuadsOf500Particles", 15 * US},
    {"EffectsBeamFittedToCamera", 1 * US},
    {"NebulaDistanceThrough20Spheres", 0.15 * US},
    {"Nebula50ShipsAgainst20Spheres", 2 * US},
    {"NebulaCloudFittedToCamera", 2 * US},
    {"AsteroidField27Cells16Ships", 1.5 * US},
    {"SunFlamesStep", 8 * US},
    {"SunFlamesQuads", 10 * US},

    // Bridge and crew
    {"RewriteLightMap", 60 * US},
    {"ShowFacialImage", 5 * US},
    {"SkinFiveFigures", 0.4 * MS},
    {"UpdateQuietCrewman", 2 * US},

    // Interface
    {"LayOutText", 60 * US},
    {"MeasureText", 30 * US},
    {"MoveText", 6 * US},
    {"AddAndRemoveQuad", 30 * NS},
    {"MoveMouseOverMenu", 2 * US},
    {"PrintLinesInConsole", 20 * MS},
    {"OpenMenuInList", 30 * US},
    {"AddShipToList", 50 * US},
    {"UnchangedGaugeByGetters", 30 * NS},
    {"UnchangedGaugeByScripts", 1 * US},
    {"Radar100Objects", 10 * US},
    {"Reticles20WithLabels", 15 * US},
    {"DropLines100Objects", 2 * US},
    {"AllPanels20ShipsFighting", 0.15 * MS},

    // Sound
    {"PlaySoundByName", 4 * US},
    {"Update32Sounds", 20 * US},
    {"MixOneSecondOf32Sounds", 3 * MS},

    // Network and matches
    {"HostUpdate", 0.2 * MS},
    {"GuaranteedMessage", 1 * US},
    {"CipherDatagram/out:1", 4 * US},
    {"CipherDatagram/out:0", 6 * US},
    {"MatchStateUpdatesOfAFrame", 20 * US},
    {"MatchShipDataChecksum", 5 * US},

    // Saved games
    {"SaveFirstRound", 15 * MS},
    {"Save100Fighters", 30 * MS},
    {"Save100Fighters", 3, "megabytes"},
    {"LoadFirstRound", 1500 * MS},
    {"Load40000Objects", 100 * MS},

    // The whole game
    {"StartToMenu", 1000 * MS},
    {"ChangeDisplayMode", 500 * MS},
    {"NewGameToFirstMission", 500 * MS},
    {"NewGameToFirstPicture", 1500 * MS},
    {"FrameOfCampaign", 1.0 / 30, "worst_time"}, // when the second mission begins, during the warp
    {"FrameOf6Ships", 0.5 * MS},
    {"FrameOf6Ships", 5 * MS, "worst_time"},
    {"FrameOf50Ships", 2 * MS},
    {"FrameOf50Ships", 8 * MS, "worst_time"},
    {"FrameOf50Ships", 400, "draws"},
    {"FrameOf200Ships", 16 * MS, "worst_time"},
    {.benchmark = "FrameOf200Ships", .limit = 6, .timesOf = "FrameOf50Ships"},
    {"DrawnFrameOnBridge", 1.0 / 30}, // in software on 8 cores
    {"DrawnFrameOutside", 1.0 / 30},
    {"FiveCampaigns", 1.05, "memory_growth"},
};

} // namespace

// The table has static storage, so the span stays valid for the whole run and nothing is copied.
// Its length comes from the array itself, so a new row needs no count changed elsewhere.
std::span<const Goal> GetGoals() { return GOALS; }
