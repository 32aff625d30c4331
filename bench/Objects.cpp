/*
 * Measures the object system with crowds large enough to show how lookups scale: finding by
 * address or by ID, following references, making objects, and saving and loading a whole game's
 * worth. Smaller benchmarks pack vectors and look up texts. The save and load pair share one chain
 * of linked objects and one temporary file, which each removes when it is done. Lookups stride
 * through their collections instead of walking them in order, so neighbouring entries are not
 * asked for in turn.
 */
#include "engine/objects/LivingAddresses.h"
#include "engine/objects/NiExtraData.h"

#include "framework/objects/Record.h"
#include "framework/streams/RKBufferStream.h"
#include "framework/streams/RKBufferedFileStream.h"
#include "framework/streams/StreamPacking.h"
#include "framework/texts/RKLocalizationDatabase.h"
#include "platform/Format.h"

#include "bench/Require.h"

#include <filesystem>
#include <memory>
#include <vector>

namespace {

// What each script call pays to know that the object it names still lives, among 10,000 others.
void FindLivingObject(benchmark::State& state)
{
    std::vector<NiPointer<NiObject>> objects;
    for (int i = 0; i < 10000; ++i)
        objects.push_back(new NiExtraData);
    std::size_t next = 0;
    for (auto _ : state) {
        // The stride shares no factor with 10,000, so each object is visited once before any comes
        // again: 0, 7919, 5838 and so on.
        next = (next + 7919) % objects.size();
        Require(state, LivingAddresses::Find(objects[next].Get()), "not found");
    }
}
BENCHMARK(FindLivingObject);

// Framework objects among 20,000 others.
std::vector<std::unique_ptr<RKObject>> MakeCrowd()
{
    std::vector<std::unique_ptr<RKObject>> crowd;
    for (int i = 0; i < 20000; ++i)
        crowd.push_back(std::make_unique<RKObject>());
    return crowd;
}

void FindObjectByID(benchmark::State& state)
{
    const auto crowd = MakeCrowd();
    std::size_t next = 0;
    for (auto _ : state) {
        next = (next + 7919) % crowd.size();
        // This counts on consecutive IDs: the crowd is made in one go, so the first ID plus an
        // index is the ID of the object at that index.
        Require(state, RKObject::GetObjectByID(crowd[0]->GetObjID() + static_cast<std::int32_t>(next)), "not found");
    }
}
BENCHMARK(FindObjectByID);

// What a reference costs that is read anew each time, and the question what it refers to.
void FollowReference(benchmark::State& state)
{
    const auto crowd = MakeCrowd();
    std::vector<ObjRef<RKObject>> references;
    // The references lie 300 objects apart, and the last is to number 18,900 of the 20,000.
    for (int i = 0; i < 64; ++i)
        references.emplace_back(crowd[static_cast<std::size_t>(i) * 300].get());
    std::size_t next = 0;
    for (auto _ : state) {
        const RKObject* object = references[++next % references.size()];
        Require(state, object && object->IsTypeOf(RKObject::ms_RTTI.type), "not found");
    }
}
BENCHMARK(FollowReference);

void MakeObject(benchmark::State& state)
{
    const auto crowd = MakeCrowd();
    for (auto _ : state)
        delete new RKObject;
    // IDs rise with each object made. After n iterations the temporary object here is number n + 1
    // after the crowd, so its ID exceeds the crowd's last by more than n.
    Require(state, RKObject().GetObjID() > crowd.back()->GetObjID() + state.iterations(), "no objects were made");
}
BENCHMARK(MakeObject);

// A whole game: 40,000 objects of 14 values.
class Ledger : public RKObject {
    RK_CLASS(Ledger, RKObject, 0x7FFF0001, Creatable{})
    using RKObject::RKObject;
    // The base class's fields come first, then six pairs of a whole and a real number, then two
    // references, which makes the 14 values.
    void Fields(Record& record) override
    {
        RKObject::Fields(record);
        for (int i = 0; i < 6; ++i)
            record.Values(wholes[i], reals[i]);
        record.Ref(next);
        record.NeededRef(last);
    }
    std::int32_t wholes[6] = {};
    float reals[6] = {};
    ObjRef<Ledger> next, last;
};
using Ledgers = std::vector<std::unique_ptr<Ledger>>;

// Links the ledgers both ways: next leads to the following one and last to the one before. The
// first has no last and the final one no next.
Ledgers MakeLedgers()
{
    Ledgers ledgers(40000);
    for (auto& ledger : ledgers)
        ledger = std::make_unique<Ledger>();
    for (std::size_t i = 1; i < ledgers.size(); ++i)
        ledgers[i - 1]->next = ledgers[i].get(), ledgers[i]->last = ledgers[i - 1].get();
    return ledgers;
}

// Writes the ledgers one after another without a count, so a reader must know how many to expect.
// The stream is closed before the name is returned, because the callers then measure or read the
// file. Removing it is their task.
std::string Save(const Ledgers& ledgers)
{
    const std::string name = std::filesystem::temp_directory_path() / "ledgers.bin";
    RKBufferedFileStream stream;
    stream.Open(name.c_str(), "wb");
    for (const auto& ledger : ledgers)
        ledger->Serialize(stream);
    stream.Close();
    return name;
}

void SaveObjects(benchmark::State& state)
{
    const Ledgers ledgers = MakeLedgers();
    std::string name;
    for (auto _ : state)
        name = Save(ledgers);
    // The values alone take 40,000 * 14 * 4 = 2,240,000 bytes.
    Require(state, std::filesystem::file_size(name) > ledgers.size() * 14 * 4, "the file is too short");
    std::filesystem::remove(name);
}
BENCHMARK(SaveObjects)->Unit(benchmark::kMillisecond);

void LoadObjects(benchmark::State& state)
{
    static constexpr const ClassRecord* classes[] = {&Ledger::ms_RTTI};
    // The library may call this function several times to find an iteration count, but the class
    // is to be added only once.
    if (!ClassTable::FindByType(Ledger::ms_RTTI.type))
        ClassTable::Add(classes);
    Ledgers ledgers = MakeLedgers();
    const std::string name = Save(ledgers);
    for (auto _ : state) {
        state.PauseTiming();
        // The old ledgers are destroyed while the timer is paused. Otherwise the resets in the
        // loading loop would destroy them at the cost of the figure.
        for (auto& ledger : ledgers)
            ledger.reset();
        state.ResumeTiming();
        RKBufferedFileStream stream;
        stream.Open(name.c_str(), "rb");
        for (auto& ledger : ledgers)
            ledger.reset(RKObject::LoadObject<Ledger>(stream));
        // A ledger's next comes later in the file than the ledger itself, so references can be
        // resolved only when all are loaded. This step is part of the time.
        Require(state, RKObject::FixupAll() && ledgers[0] && ledgers[0]->next, "references are missing");
    }
    std::filesystem::remove(name);
}
BENCHMARK(LoadObjects)->Unit(benchmark::kMillisecond);

// The direction and speed of a ship's state message, there and back.
void PackVectors(benchmark::State& state)
{
    char buffer[16];
    RKBufferStream stream(buffer, sizeof buffer);
    float x = 1;
    for (auto _ : state) {
        stream.Seek(0, RKFileStream::FROM_START);
        stream.WriteVector({x, 20, 300}, true);
        stream.Seek(0, RKFileStream::FROM_START);
        // The x that was read is written in the next round, so each round depends on the one
        // before.
        x = stream.ReadVector(true).x;
    }
    Require(state, stream.GetError() == 0 && std::isfinite(x), "the vector does not come back");
}
BENCHMARK(PackVectors);

void FindText(benchmark::State& state)
{
    const std::string name = std::filesystem::temp_directory_path() / "texts.rkl";
    std::vector<RKLocalizationDatabase::Source> texts;
    for (int i = 0; i < 1000; ++i)
        texts.push_back({Format("key %d", i), u"text", ""});
    RKLocalizationDatabase::Write(name, texts);
    const RKLocalizationDatabase* database = RKLocalizationDatabase::Create(name);
    std::size_t next = 0;
    for (auto _ : state) {
        // The stride shares no factor with 1,000, so all keys have their turn.
        next = (next + 389) % texts.size();
        Require(state, database->GetString(texts[next].key).GetLength() == 4, "not found");
    }
    std::filesystem::remove(name);
}
BENCHMARK(FindText);

} // namespace
