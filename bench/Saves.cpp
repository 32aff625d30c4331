#include "bench/WholeProgram.h"

#include "app/VeldanApp.h"
#include "app/VeldanModule.h"
#include "app/campaign/Mission.h"
#include "app/saves/SaveSections.h"
#include "app/saves/SavedGameFile.h"
#include "platform/Format.h"
#include "platform/files/File.h"
#include "script/PyEmbed.h"
#include "world/objects/ObjectClass.h"
#include "world/sets/SetManager.h"

namespace {

constexpr const char* SAVE_FILE = "Saves/speed.sav";

struct TemporarySave {
    ~TemporarySave() { DeleteFile(SAVE_FILE); }
};

Seconds SaveFirstRound(VeldanApp& app)
{
    const TemporarySave save;
    PlayIntoFirstRound(app);
    PyEmbed_RunString("import MissionLib; vars(MissionLib).update(('g_l%d' % i, [i, 'text']) for i in range(3000))");
    return Median([] { return Time([] { return SavedGameFile::Write(SAVE_FILE); }); });
}

// From the request to the end of the first frame, which the software renderer may draw.
Seconds LoadFirstRound(VeldanApp& app)
{
    const TemporarySave save;
    PlayIntoFirstRound(app);
    SavedGameFile::Write(SAVE_FILE);
    return Median([&app] {
        const ObjRef<Mission> old = Mission::GetCurrent();
        g_kVeldanModule.SetLoadFromFileName(SAVE_FILE);
        return Time([&] { return app.RunPass() && !old && Mission::GetCurrent() && g_kSetManager.GetRenderedSet(); });
    });
}

Seconds Load40000Objects(VeldanApp& app)
{
    const TemporarySave save;
    constexpr int count = 40000;
    g_kSetManager.DeleteAllSets();
    auto* const set = new SetClass;
    g_kSetManager.AddSet(set, "Crowd");
    for (int i = 0; i < count; ++i)
        set->AddObjectToSet(new ObjectClass, Format("Object %d", i).c_str());
    app.RunPass();
    SavedGameFile::Write(SAVE_FILE);
    return Median([] {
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
WHOLE_PROGRAM_BENCHMARK(LoadFirstRound, true, benchmark::kMillisecond);
WHOLE_PROGRAM_BENCHMARK(Load40000Objects, false, benchmark::kMillisecond);

} // namespace
