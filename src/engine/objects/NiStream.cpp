/*
 * Reads and writes model files, with the objects' own Fields serving to collect, save and load.
 * Loading is a state machine kept in Work: Advance runs one Step at a time, to the end in Load or
 * once per Poll, from reading bytes through making and filling objects to the top links. Saving
 * numbers the objects with Collect, then Write puts them out in that order. Refuse throws
 * BadModel, which Advance and Save catch; Finish then drops Work and leaves the message in error.
 */
#include "engine/objects/NiStream_Local.h"

#include "platform/Format.h"
#include "platform/debug/DebugOutput.h"
#include "platform/files/File.h"
#include "platform/files/Path.h"

#include <algorithm>
#include <bit>
#include <cstring>

// The file, little-endian; a text is its length in 4 bytes, then its bytes:
//
//   8 bytes   "HelmsMdl"
//   4         version
//   4         number of classes, then the name of each
//   4         number of objects, then for each
//       4         class, counted from 0
//       4         length of the record
//       ...       the record: the object's own link number (1 for the first one), then what `Fields` names. A link is
//                 the number of an object, 0 for none.
//   4         number of top objects, then the link of each
static_assert(std::endian::native == std::endian::little, "values go to the file as they stand in memory");

constexpr std::string_view MODEL_MAGIC = "HelmsMdl";
constexpr std::uint32_t MODEL_VERSION = 1;
constexpr std::size_t MODEL_POLL_BYTES = 1024;
// Deeper trees than any model has would overflow the stack of a recursive traversal.
constexpr int MAX_MODEL_DEPTH = 1000;

namespace {

struct BadModel {
    std::string what;
};

} // namespace

static std::string modelTexturePath;

// Made on first use and shared by all streams. Saving consults it too, so that no class is written
// that could not be loaded.
static NiLoaders& ModelLoaders()
{
    static NiLoaders loaders = MakeEngineLoaders();
    return loaders;
}

struct NiStream::Work {
    std::string fileName, texturePath;
    std::string bytes;

    // The steps of loading; each repeats until its work is done.
    enum class Step { READ, OPEN, MAKE, FILL, CLOSE };
    // Its pointer is one reference of its own, which ReadTopObjects allows for when it looks for
    // objects that nothing holds.
    struct Record {
        NiPointer<NiObject> object;
        std::size_t start, end;
        int depth = 1; // of the tree below the object
    };
    Step step = Step::READ;
    File source;
    std::size_t sourceLength = 0; // asked for once: that takes the system longer than to read a block
    // FillObject narrows these to one record, so a class that reads too much is stopped at the end
    // of its own bytes.
    std::size_t at = 0, end = 0;  // of the bytes that may be read now
    std::vector<Create> classes;
    std::size_t objectCount = 0;
    std::vector<Record> records;
    // While fields are being read, this is also the index of the current record.
    std::size_t filled = 0;                           // records whose fields have been read
    std::map<std::string, NiPointer<NiImage>> images; // by the names in the file

    // Saving numbers the objects, held ones before their holders. 0 = its fields are being visited.
    std::unordered_map<const NiObject*, std::uint32_t> numbers;
    std::vector<NiObject*> order;
    int depth = 0;
};

NiStream::NiStream() = default;
NiStream::~NiStream() = default;

void NiStream::RegisterLoader(const char* className, Create create) { ModelLoaders()[className] = create; }
void NiStream::SetTexturePath(std::string folders) { modelTexturePath = std::move(folders); }
const std::string& NiStream::GetTexturePath() { return modelTexturePath; }

NiObject* NiStream::GetObjectAt(int index) const
{
    return index >= 0 && index < GetObjectCount() ? topObjects[static_cast<std::size_t>(index)].Get() : nullptr;
}

// -- Loading ----------------------------------------------------------------------------------------------------------

bool NiStream::Load(const std::string& fileName)
{
    if (!StartLoad(fileName))
        return false;
    while (Advance(NO_LIMIT)) {
    }
    return error.empty();
}

// Drops the results of an earlier load and copies the texture path, so that a later SetTexturePath
// does not affect a load under way.
bool NiStream::StartLoad(const std::string& fileName)
{
    topObjects.clear();
    error.clear();
    work = std::make_unique<Work>();
    work->fileName = fileName;
    work->texturePath = modelTexturePath;
    if (work->source.Open(fileName, File::Mode::READ))
        return true;
    Finish(Format("The model file \"%s\" cannot be opened.", fileName.c_str()));
    return false;
}

// Does one step per call: a block of bytes, the class list, one object made or one filled. False
// once the load has ended, well or badly; error tells which.
bool NiStream::Poll() { return work && Advance(MODEL_POLL_BYTES); }

// True while steps remain. The mode is LOAD only during a step, so between polls the stream is
// idle.
bool NiStream::Advance(std::size_t mostBytes)
{
    mode = Mode::LOAD;
    try {
        if (Step(mostBytes)) {
            mode = Mode::IDLE;
            return true;
        }
        Finish({});
    } catch (const BadModel& bad) {
        // A damaged file leaves no top objects behind. The message is built before Finish runs,
        // because it needs the file name that Finish destroys with Work.
        topObjects.clear();
        Finish(Format("The model file \"%s\" is damaged: %s.", work->fileName.c_str(), bad.what.c_str()));
    }
    return false;
}

void NiStream::Finish(std::string sentence)
{
    mode = Mode::IDLE;
    work.reset();
    error = std::move(sentence);
    if (!error.empty())
        DebugOutput(error + "\n");
}

bool NiStream::Step(std::size_t mostBytes)
{
    // A stage that finds nothing left to do only moves on to the next one, which costs a step of
    // its own. CLOSE leaves the switch, and its false ends the load.
    switch (work->step) {
    case Work::Step::READ:
        if (!ReadBlock(mostBytes))
            work->step = Work::Step::OPEN;
        return true;
    case Work::Step::OPEN:
        ReadClasses();
        work->step = Work::Step::MAKE;
        return true;
    case Work::Step::MAKE:
        if (work->records.size() < work->objectCount)
            MakeObject();
        else
            work->step = Work::Step::FILL;
        return true;
    case Work::Step::FILL:
        if (work->filled < work->records.size())
            FillObject();
        else
            work->step = Work::Step::CLOSE;
        return true;
    case Work::Step::CLOSE: break;
    }
    ReadTopObjects();
    return false;
}

// False when the whole file is here. The first block tells whether it is a model file at all.
bool NiStream::ReadBlock(std::size_t mostBytes)
{
    // A file of 3000 bytes polled 1024 at a time comes in blocks of 1024, 1024 and 952; the last
    // one equals the rest, so the result is false. The first block is kept small even without a
    // limit, so a large file of another kind is refused early.
    std::string& bytes = work->bytes;
    const std::size_t before = bytes.size();
    // A negative length becomes 0, and an empty file is always refused below.
    if (!before)
        work->sourceLength = static_cast<std::size_t>(std::max<std::int64_t>(work->source.Length(), 0));
    const std::size_t rest = work->sourceLength - before;
    const std::size_t wanted = std::min(rest, before ? mostBytes : MODEL_POLL_BYTES);
    bytes.resize(before + wanted);
    if (work->source.Read(bytes.data() + before, wanted) != wanted)
        Refuse("it cannot be read to its end");
    if (!before && !bytes.starts_with(MODEL_MAGIC))
        Refuse("it does not begin like one");
    return wanted < rest;
}

void NiStream::ReadClasses()
{
    work->source = {};
    work->at = MODEL_MAGIC.size();
    work->end = work->bytes.size();

    std::uint32_t version = 0;
    Value(version);
    Check(version == MODEL_VERSION, "its version is unknown");
    const NiLoaders& loaders = ModelLoaders();
    // A name takes at least the 4 bytes of its length, so a count the file has no room for is
    // refused before the loop.
    const std::size_t classes = Count(0, 4, NO_LIMIT);
    for (std::size_t i = 0; i < classes; ++i) {
        std::string name;
        Text(name);
        const auto loader = loaders.find(name);
        if (loader == loaders.end())
            Refuse("it holds objects of an unknown class");
        work->classes.push_back(loader->second);
    }
    // The least an object takes is 12 bytes: class, record length and its own number, 4 each.
    work->objectCount = Count(0, 12, NO_LIMIT);
}

// Objects are made before any of their fields are read, so that links can lead anywhere.
void NiStream::MakeObject()
{
    std::uint32_t type = 0, length = 0;
    Values(type, length);
    Check(type < work->classes.size(), "an object has no class");
    // Checked before at moves past the record, so that at never passes end.
    NeedsRoom(length, 1);
    work->records.push_back({work->classes[type](), work->at, work->at + length});
    work->at += length;
}

void NiStream::FillObject()
{
    // When filling starts, this is the position behind the last record, where the top links begin.
    // It is put back after each object so that ReadTopObjects finds it.
    const std::size_t after = work->at;
    const Work::Record& record = work->records[work->filled];
    work->at = record.start;
    work->end = record.end;
    std::uint32_t number = 0;
    Value(number);
    // Record 0 must bear number 1, and so on, since links find their target by position.
    Check(number == work->filled + 1, "an object has a wrong number");
    record.object->Fields(*this);
    Check(work->at == work->end, "an object is longer than its fields");
    work->at = after;
    work->end = work->bytes.size();
    ++work->filled;
}

void NiStream::ReadTopObjects()
{
    Links(topObjects);
    Check(work->at == work->end, "something follows its end");
    // A link of 0 is allowed inside objects but not here. In the loop that follows, a count of 1
    // is the record's own reference, so more than 1 is needed.
    Check(std::find(topObjects.begin(), topObjects.end(), nullptr) == topObjects.end(), "a top object is missing");
    // An object that nothing holds would die now and leave dangling links behind.
    for (const Work::Record& record : work->records)
        Check(record.object->GetRefCount() > 1, "an object belongs to nothing");
}

// -- Saving -----------------------------------------------------------------------------------------------------------

bool NiStream::Save(const std::string& fileName)
{
    // Goes over the objects twice, because a link can only be written once its target has a
    // number. The whole file is built in memory first, so an object that is refused never touches
    // the file on disk.
    work = std::make_unique<Work>();
    work->fileName = fileName;
    try {
        mode = Mode::COLLECT;
        for (const NiPointer<NiObject>& object : topObjects)
            Collect(*object);
        mode = Mode::SAVE;
        Write();
        if (!ReplaceFile(fileName, work->bytes))
            Refuse("the disk refuses it");
        Finish({});
    } catch (const BadModel& bad) {
        Finish(Format("The model file \"%s\" was not written: %s.", fileName.c_str(), bad.what.c_str()));
    }
    return error.empty();
}

// Numbers an object after everything it holds. If A holds B and C, and B holds C, then C gets 1, B
// gets 2 and A gets 3; when A reaches C again, its number is known. Meeting a 0 means the object
// is still being visited further up, so it holds itself by some path.
void NiStream::Collect(NiObject& object)
{
    const auto [entry, isNew] = work->numbers.try_emplace(&object, 0);
    Check(isNew || entry->second, "objects hold each other in a ring");
    if (!isNew)
        return;
    Check(++work->depth <= MAX_MODEL_DEPTH, "its tree is too deep");
    object.Fields(*this);
    --work->depth;
    work->order.push_back(&object);
    // Looked up again, because objects collected below may have made the table rehash, which would
    // invalidate entry.
    work->numbers[&object] = static_cast<std::uint32_t>(work->order.size());
}

void NiStream::Write()
{
    const NiLoaders& loaders = ModelLoaders();
    std::map<std::string_view, std::uint32_t> classes;
    std::vector<std::string> names;
    for (const NiObject* object : work->order) {
        // Classes are numbered in the order in which they first appear, and names keeps that same
        // order for the file.
        const char* name = object->GetRTTI().name;
        if (!loaders.contains(name))
            Refuse(Format("objects of class %s cannot be saved", name));
        if (classes.try_emplace(name, static_cast<std::uint32_t>(names.size())).second)
            names.emplace_back(name);
    }

    work->bytes = MODEL_MAGIC;
    std::uint32_t version = MODEL_VERSION;
    Value(version);
    List(names, [this](std::string& name) { Text(name); });
    Count(work->order.size(), 0, NO_LIMIT);
    for (NiObject* object : work->order) {
        // The length is unknown until the fields are written, so a 0 goes out first and is
        // overwritten afterwards. With start at 100 and the record ending at 140, 40 is stored in
        // bytes 96 to 99.
        std::uint32_t length = 0;
        Values(classes[object->GetRTTI().name], length);
        const std::size_t start = work->bytes.size();
        Value(work->numbers[object]);
        object->Fields(*this);
        length = static_cast<std::uint32_t>(work->bytes.size() - start);
        std::memcpy(work->bytes.data() + start - sizeof length, &length, sizeof length);
    }
    Links(topObjects);
}

// -- Fields -----------------------------------------------------------------------------------------------------------

void NiStream::Refuse(const std::string& what) { throw BadModel{what}; }

// Divides instead of multiplying, so a huge count cannot overflow. With 40 bytes left and a size
// of 12, 3 elements pass and 4 are refused. The size must not be 0.
void NiStream::NeedsRoom(std::size_t count, std::size_t size)
{
    if (count > (work->end - work->at) / size)
        Refuse("it ends too early");
}

// Passes a list's length through the stream and returns the one to use: the given one when saving,
// the stored one when loading. Since leastSize is checked against the bytes left, callers can
// resize to the result without a damaged count claiming vast memory.
std::size_t NiStream::Count(std::size_t count, std::size_t leastSize, std::size_t most)
{
    auto stored = static_cast<std::uint32_t>(count);
    Value(stored);
    Check(stored <= most, "a list is too long");
    if (IsLoading())
        NeedsRoom(stored, leastSize);
    return stored;
}

// Goes through a byte limited to 0 and 1, because other bit patterns are no valid bool.
void NiStream::Value(bool& field)
{
    std::uint8_t byte = field;
    Range(byte, 0, 1);
    field = byte;
}

// Copies plain values to or from the file and does nothing while collecting. The float check
// stands between the two copies, so it sees loaded values after they arrive and saved ones before
// they are written.
void NiStream::Data(void* values, std::size_t count, std::size_t size, bool floats)
{
    if (mode != Mode::SAVE && mode != Mode::LOAD)
        return;
    const std::size_t length = count * size;
    if (IsLoading()) {
        NeedsRoom(count, size);
        // An empty list may pass a null pointer, which memcpy must not get even for no bytes.
        if (length)
            std::memcpy(values, work->bytes.data() + work->at, length);
        work->at += length;
    }
    if (floats) {
        // NaN and infinity are what has all bits of the exponent set.
        constexpr std::uint32_t exponent = 0x7F800000;
        const auto* bytes = static_cast<const std::byte*>(values);
        bool finite = true;
        for (std::size_t i = 0; i < length; i += sizeof exponent) {
            // Copied out rather than read through a cast pointer, which aliasing rules forbid. As
            // examples, 1.0 has the bits 0x3F800000 and passes, while infinity is 0x7F800000 and
            // fails.
            std::uint32_t bits;
            std::memcpy(&bits, bytes + i, sizeof bits);
            finite &= (bits & exponent) != exponent;
        }
        Check(finite, "a number is not finite");
    }
    if (mode == Mode::SAVE)
        work->bytes.append(static_cast<const char*>(values), length);
}

void NiStream::Text(std::string& field)
{
    const std::size_t length = Count(field.size(), 1, NO_LIMIT);
    if (IsLoading())
        field.resize(length);
    Data(field.data(), length, 1, false);
}

// Handles one link; held tells whether the object owns its target or merely points to it.
// Collecting follows held links only, so a target reached by no held link gets no number and is
// saved as 0, like null.
void NiStream::Object(NiObject*& object, const NiRTTI& type, bool held)
{
    if (mode == Mode::COLLECT) {
        if (held && object)
            Collect(*object);
        return;
    }
    std::uint32_t number = 0;
    if (!IsLoading()) {
        if (const auto known = work->numbers.find(object); known != work->numbers.end())
            number = known->second;
        Value(number);
        return;
    }
    Value(number);
    object = nullptr;
    if (!number)
        return;
    // Held targets must already be filled, which matches the order of Collect and rules out rings:
    // object 5 may hold 1 to 4. Other links may lead to any object, since all have been made by
    // now.
    Check(number <= (held ? work->filled : work->records.size()), "a link leads nowhere");
    const Work::Record& target = work->records[number - 1];
    Check(target.object->IsKindOf(type), "a link leads to an object of another kind");
    object = target.object;
    // Top links are read when everything is filled, so there is no current record whose depth
    // could grow.
    if (!held || work->filled == work->records.size())
        return;
    // The target's own depth is final, because it was filled earlier. A leaf has 1, its holder 2,
    // and the holder of that 3.
    int& depth = work->records[work->filled].depth;
    depth = std::max(depth, target.depth + 1);
    Check(depth <= MAX_MODEL_DEPTH, "its tree is too deep");
}

// Only the file name is stored, without its folder, and an empty text stands for no image. Loading
// looks the name up in the texture folders again.
void NiStream::Image(NiPointer<NiImage>& field)
{
    std::string name;
    if (!IsLoading() && field)
        name = FileNameOf(field->GetFileName());
    Text(name);
    if (IsLoading())
        field = name.empty() ? nullptr : FindImage(name);
}

NiPointer<NiImage> NiStream::FindImage(const std::string& name)
{
    Check(IsSinglePathPart(name), "the name of an image is none");
    NiPointer<NiImage>& found = work->images[name];
    if (found)
        return found;

    // Tries one folder. An image already in textureMap under the resolved path is shared;
    // otherwise a new one is created and entered there. The slash is added only where a folder is
    // given without one.
    const auto look = [&](std::string_view folder) {
        const std::string file = std::string(folder) + (folder.empty() || folder.ends_with('/') ? "" : "/") + name;
        const std::string path = ResolvePath(file);
        if (textureMap)
            if (const auto known = textureMap->find(path); known != textureMap->end())
                found = known->second;
        if (!found) {
            found = NiImage::CreateInBackground(file);
            if (found && textureMap)
                (*textureMap)[path] = found;
        }
        return found.Get() != nullptr;
    };
    const std::string_view folders = work->texturePath;
    // Splits the list at semicolons and skips empty parts: "a;;b" tries a, then b. After the last
    // part find returns npos, which min turns into the length, so the loop ends.
    for (std::size_t start = 0; start < folders.size();) {
        const std::size_t end = std::min(folders.find(';', start), folders.size());
        if (end > start && look(folders.substr(start, end - start)))
            return found;
        start = end + 1;
    }
    // The model's own folder comes last. If that fails too, an image that has just the name takes
    // its place, so a missing texture does not stop the load.
    if (!look(FolderOf(work->fileName)))
        found = new NiImage(name);
    return found;
}
