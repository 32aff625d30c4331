/*
 * Measures saving and loading in the running game, with a first round in progress, a hundred
 * fighters or 40,000 plain objects. Each benchmark prepares its scene untimed and then takes the
 * median over repeated saves or loads of one file. The timed function reports whether its work
 * succeeded, and a scene that could not be set up yields no time at all. The file is deleted
 * however the benchmark ends.
 */
#include "bench/WholeProgram.h"

#include "app/VeldanApp.h"
#include "app/VeldanModule.h"
#include "app/campaign/Mission.h"
#include "app/saves/SaveSections.h"
#include "app/saves/SavedGameFile.h"
#include "platform/Format.h"
#include "platform/files/File.h"
#include "script/PyEmbed.h"
#include "ships/ShipClass.h"
#include "ships/weapons/Torpedo.h"
#include "world/objects/ObjectClass.h"
#include "world/sets/SetManager.h"

namespace {

constexpr const char* SAVE_FILE = "Saves/speed.sav";

// Made at the start of each benchmark, so the file also goes when the function returns early.
struct TemporarySave {
    ~TemporarySave() { DeleteFile(SAVE_FILE); }
};

// Until the first shot is in flight.
bool PlayIntoFight(VeldanApp& app)
{
    PlayIntoFirstRound(app);
    PyEmbed_CallFunction("Lamplight.Episode1.Mission1.Mission1", "Raid", "Oatsheaf");
    // The wait ends after sixty seconds if no torpedo appears, or at once if the app's pass
    // returns false.
    const double deadline = Clock::Seconds() + 60;
    while (RKObject::GetAllObjects<Torpedo>().empty())
        if (!app.RunPass() || Clock::Seconds() > deadline)
            return false;
    return true;
}

Seconds TimeOfSaving()
{
    return Median([] { return Time([] { return SavedGameFile::Write(SAVE_FILE) == SavedGameFile::Outcome::SAVED; }); });
}

// With the bridge, the panels and a fight.
Seconds SaveFirstRound(VeldanApp& app)
{
    const TemporarySave save;
    if (!PlayIntoFight(app))
        return std::nullopt;
    // Gives the script module 3,000 more variables, g_l0 to g_l2999, each a list of a number and a
    // text.
    PyEmbed_RunString("import MissionLib; vars(MissionLib).update(('g_l%d' % i, [i, 'text']) for i in range(3000))");
    return TimeOfSaving();
}

Seconds Save100Fighters(VeldanApp& app)
{
    const TemporarySave save;
    PlayIntoFirstRound(app);
    // The fighters form a grid of ten by ten, 20 apart: number 57 stands at x = 440 and y = 100.
    PyEmbed_RunString(R"(
import App, MissionLib
from AI import Fighter
for i in range(100):
    place = (300.0 + 20 * (i % 10), 20.0 * (i // 10), 500.0)
    ship = MissionLib.PlaceShip(App.Game_GetCurrentPlayer().GetContainingSet(), 'Snuffer', 'Raider %d' % i, place)
    ship.SetAI(Fighter.CreateAI(ship, MissionLib.AddNames(App.ObjectGroup(), 'Oatsheaf', 'Candlewether')))
)");
    for (int pass = 0; pass < 200; ++pass) // every tree has had a turn
        app.RunPass();
    const Seconds seconds = TimeOfSaving();
    const auto hasAI = [](const ShipClass* ship) { return ship->GetAI() != nullptr; };
    // Other ships may have an AI too, so this asks for at least 100. With fewer, the save was
    // smaller than intended and its time is withheld.
    const bool areAllThere = std::ranges::count_if(RKObject::GetAllObjects<ShipClass>(), hasAI) >= 100;
    ReportCounter("megabytes", static_cast<double>(ReadFile(SAVE_FILE).value_or("").size()) / 1e6);
    return areAllThere ? seconds : std::nullopt;
}

// From the request to the end of the first frame, which the software renderer may draw.
Seconds LoadFirstRound(VeldanApp& app)
{
    const TemporarySave save;
    PlayIntoFirstRound(app);
    SavedGameFile::Write(SAVE_FILE);
    return Median([&app] {
        // This reference must be null after the pass: it shows that the old mission is gone and
        // that the current one comes from the file.
        const ObjRef<Mission> old = Mission::GetCurrent();
        g_kVeldanModule.SetLoadFromFileName(SAVE_FILE);
        return Time([&] { return app.RunPass() && !old && Mission::GetCurrent() && g_kSetManager.GetRenderedSet(); });
    });
}

Seconds Load40000Objects(VeldanApp& app)
{
    const TemporarySave save;
    constexpr int count = 40000;
    // Without the other sets, the crowd dominates the file.
    g_kSetManager.DeleteAllSets();
    auto* const set = new SetClass;
    g_kSetManager.AddSet(set, "Crowd");
    for (int i = 0; i < count; ++i)
        set->AddObjectToSet(new ObjectClass, Format("Object %d", i).c_str());
    app.RunPass();
    SavedGameFile::Write(SAVE_FILE);
    return Median([] {
        // Clearing is not timed. Each sample then reads, loads and fixes up in this order, and a
        // failed step ends it before the set is looked up.
        SaveSections::Clear();
        return Time([] {
            const SavedGameFile::Contents file = SavedGameFile::Read(SAVE_FILE);
            if (!file.sections || !SaveSections::Load(*file.sections) || !SaveSections::FixUp())
                return false;
            g_kSetManager.PostLoad();
            return g_kSetManager.GetSet("Crowd")->GetObjects().GetCount() == count;
        });
    });
}

WHOLE_PROGRAM_BENCHMARK(SaveFirstRound, false, benchmark::kMillisecond);
WHOLE_PROGRAM_BENCHMARK(Save100Fighters, false, benchmark::kMillisecond);
WHOLE_PROGRAM_BENCHMARK(LoadFirstRound, true, benchmark::kMillisecond);
WHOLE_PROGRAM_BENCHMARK(Load40000Objects, false, benchmark::kMillisecond);

} // namespace
