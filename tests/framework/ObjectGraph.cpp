// Objects that refer to each other, written by one process and read by the next.
//
//   object-graph save FILE     makes them, prints a line for each and saves them; exit code 1 when that fails
//   object-graph load FILE     prints the same from the file, among 500 strangers that have some of their IDs
//   object-graph cut FILE      reads the file cut off at 200 places: each must be refused and leave nothing behind

#include "tests/engine/Allocations.h"
#include "tests/framework/Crate.h"

#include "framework/FrameworkClasses.h"
#include "framework/streams/RKBufferedFileStream.h"
#include "platform/files/File.h"

#include <cstdio>
#include <string_view>

constexpr std::int32_t COUNT = 10000, FIRST_ID = 1000;
constexpr std::int32_t OWN = 1, INHERITED = 2;

// An attribute object whose template the test may set.
class Heir : public RKTemplatedAttrObject {
    RK_CLASS(Heir, RKTemplatedAttrObject, CT_SHIP, Creatable{})
    using RKTemplatedAttrObject::RKTemplatedAttrObject;
    void SetTemplate(const RKAttrObject* from) { attrTemplate = from; }
    std::int32_t GetTemplateID() const { return attrTemplate.GetID(); }
};

using Objects = std::vector<std::unique_ptr<RKObject>>;

// Each takes what it lacks from the one that stands behind it in the file.
static Objects MakeGraph()
{
    Objects graph;
    for (std::int32_t i = 0; i < COUNT; ++i) {
        auto heir = std::make_unique<Heir>(FIRST_ID + i);
        heir->SetAttrInt(OWN, i * 7);
        if (i % 3 == 2)
            heir->SetAttrValue(INHERITED, static_cast<float>(i) / 4);
        graph.push_back(std::move(heir));
    }
    for (std::size_t i = 0; i + 1 < graph.size(); ++i)
        static_cast<Heir&>(*graph[i]).SetTemplate(static_cast<Heir*>(graph[i + 1].get()));

    auto crate = std::make_unique<Crate>(FIRST_ID + COUNT);
    crate->whole = -70000, crate->narrow = -2, crate->small = 200, crate->on = true, crate->weight = 1.5f;
    crate->place = {1, 2, 3}, crate->name = "Oats", crate->remark = "", crate->hasSeal = true, crate->seal = 0.1;
    crate->neighbour = crate.get(), crate->owner = graph[COUNT / 2].get(), crate->marks = {1, -1, 300};
    crate->lid = std::make_unique<RKAttrObject>(FIRST_ID + COUNT + 1);
    crate->lid->SetAttrValue(OWN, 9);
    graph.push_back(std::move(crate));
    return graph;
}

static void Print(const Objects& graph)
{
    for (const auto& object : graph)
        if (const Heir* heir = Cast<Heir>(object.get()))
            std::printf("%d: %d %g, after %d\n", heir->GetObjID(), heir->GetAttrInt(OWN), heir->GetAttrValue(INHERITED),
                        heir->GetTemplateID());
        else if (const Crate* c = Cast<Crate>(object.get()))
            std::printf("%d: %d %d %d %d %g (%g %g %g) %s '%s' %g, by %d, of %d, %zu marks to %d, under %g\n",
                        c->GetObjID(), c->whole, c->narrow, c->small, c->on, c->weight, c->place.x, c->place.y,
                        c->place.z, c->name.c_str(), c->remark ? c->remark->c_str() : "none", c->seal,
                        c->neighbour.GetID(), c->owner.GetID(), c->marks.size(), c->marks.back(),
                        c->lid->GetAttrValue(OWN));
}

static int Save(const char* name)
{
    const Objects graph = MakeGraph();
    try {
        RKBufferedFileStream stream;
        stream.Open(name, "wb");
        stream.WriteInt(static_cast<std::int32_t>(graph.size()));
        for (const auto& object : graph)
            object->Serialize(stream);
        stream.Close();
    } catch (const RKStreamException&) {
        return 1;
    }
    Print(graph);
    return 0;
}

// What was read before the file broke off, the error, and whether the references could be mended.
static bool Read(const char* name, Objects& graph, std::int32_t& error)
{
    RKBufferedFileStream stream(4096);
    stream.Open(name, "rb");
    for (std::int32_t left = stream.ReadCount(8); left > 0; --left) {
        RKObject* object = RKObject::LoadObject(stream);
        if (!object)
            break;
        graph.emplace_back(object);
    }
    error = stream.GetError();
    return !error && RKObject::FixupAll();
}

static int Load(const char* name)
{
    std::vector<std::unique_ptr<RKAttrObject>> strangers;
    std::vector<ObjRef<RKAttrObject>> references;
    for (std::int32_t i = 0; i < 500; ++i) {
        strangers.push_back(std::make_unique<RKAttrObject>(FIRST_ID + i * 20));
        references.emplace_back(strangers.back().get());
    }
    Objects graph;
    std::int32_t error = 0;
    if (!Read(name, graph, error))
        return 1;
    Print(graph);
    for (std::size_t i = 0; i < strangers.size(); ++i)
        if (references[i] != strangers[i].get() ||
            RKObject::GetObjectByID(strangers[i]->GetObjID()) != strangers[i].get())
            return std::puts("a stranger was lost"), 1;
    return 0;
}

static int Cut(const char* name)
{
    MakeGraph(); // the tables of all objects have grown by now
    const std::string whole = ReadFile(name).value_or("");
    const std::string part = std::string(name) + ".part";
    for (std::size_t i = 0; i < 200; ++i) {
        const std::size_t length = whole.size() * i / 200;
        ReplaceFile(part, std::string_view(whole).substr(0, length));
        const std::size_t before = RKObject::GetObjectCount();
        const Allocations allocations;
        Objects graph;
        std::int32_t error = 0;
        const bool loaded = Read(part.c_str(), graph, error);
        graph.clear();
        RKObject::DropPendingFixups();
        if (loaded || error != RKFileStream::READ_ERROR || RKObject::GetObjectCount() != before ||
            allocations.Largest() > whole.size())
            return std::printf("cut after %zu bytes: loaded %d, error %d, %zu objects left, a block of %zu bytes\n",
                               length, loaded, error, RKObject::GetObjectCount() - before, allocations.Largest()),
                   1;
    }
    return 0;
}

int main(int count, char** words)
{
    static constexpr const ClassRecord* classes[] = {&Heir::ms_RTTI, &Crate::ms_RTTI};
    if (count != 3 || !ClassTable::Add(FrameworkClasses()) || !ClassTable::Add(classes))
        return 2;
    const std::string_view task = words[1];
    return task == "save" ? Save(words[2]) : task == "load" ? Load(words[2]) : Cut(words[2]);
}
