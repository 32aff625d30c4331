/*
 * Reads and writes text databases and counts their users. Create returns the registered database
 * of that name, or loads the file and registers it with one reference. Load itself only parses: it
 * hashes the keys and sorts the entries so that Find can use a binary search. The manager owns the
 * databases; RegisterDatabase and Unload merely change counts, and Purge deletes those at zero.
 * SaveToStream and LoadFromStream carry names and counts, not the texts.
 */
#include "framework/texts/RKLocalizationDatabase.h"

#include "engine/objects/LivingAddresses.h"
#include "framework/streams/RKBufferStream.h"
#include "framework/texts/StringHash32.h"
#include "platform/files/File.h"

#include <algorithm>
#include <ranges>

// The file: magic, version, 0, number of texts; for each text where its key, text and sound file begin in the three
// pools; then the pools, each behind its length. All numbers have 32 bits, all texts end with a zero.
namespace localization_file {

constexpr std::int32_t MAGIC = 0x1701, VERSION = 1;

template <class Text> static Text ReadPool(RKFileStream& stream)
{
    constexpr std::int32_t width = sizeof(typename Text::value_type);
    Text pool(static_cast<std::size_t>(stream.ReadCount(width)), 0);
    stream.Read(pool.data(), static_cast<std::int32_t>(pool.size()) * width);
    return pool;
}

template <class Text> static void WritePool(RKFileStream& stream, const Text& pool)
{
    // The length counts characters while Write takes bytes: 8 characters of 16 bits are stored as
    // the number 8 and 16 bytes.
    stream.WriteInt(static_cast<std::int32_t>(pool.size()));
    stream.Write(pool.data(), static_cast<std::int32_t>(pool.size() * sizeof(typename Text::value_type)));
}

// The text that begins there, up to its zero or the end of the pool.
template <class Text> static Text TextAt(const Text& pool, std::uint32_t place)
{
    // A place beyond the pool is moved to its closing zero and gives an empty text.
    return pool.c_str() + std::min<std::size_t>(place, pool.size());
}

} // namespace localization_file

RKLocalizationManager g_kLocalizationManager;

// Scripts hold databases and may do so longer than these live.
RKLocalizationDatabase::RKLocalizationDatabase()
{
    LivingAddresses::Add(this, [](const void*) -> const NiRTTI* { return &ms_RTTI; });
}
RKLocalizationDatabase::~RKLocalizationDatabase() { LivingAddresses::Remove(this); }

RKLocalizationDatabase* RKLocalizationDatabase::Create(std::string_view fileName, bool addReference)
{
    if (RKLocalizationDatabase* known = g_kLocalizationManager.GetIfRegistered(fileName, addReference))
        return known;
    std::unique_ptr<RKLocalizationDatabase> loaded = Load(fileName);
    if (!loaded)
        return nullptr;
    // A new database starts with one reference even when addReference is false. Its address stays
    // the same when registrations move, because only the owning pointer moves.
    return g_kLocalizationManager.registrations.emplace_back(std::move(loaded), 1).database.get();
}

std::unique_ptr<RKLocalizationDatabase> RKLocalizationDatabase::Load(std::string_view fileName)
{
    using namespace localization_file;
    std::optional<std::string> bytes = ReadFile(fileName);
    if (!bytes || bytes->size() > INT32_MAX)
        return nullptr;
    RKBufferStream stream(bytes->data(), static_cast<std::int32_t>(bytes->size()));
    if (stream.ReadInt() != MAGIC || stream.ReadInt() != VERSION || stream.ReadInt() != 0)
        return nullptr;
    struct Places {
        std::uint32_t key, text, soundFile;
    };
    std::vector<Places> places(static_cast<std::size_t>(stream.ReadCount(sizeof(Places))));
    stream.Read(places.data(), static_cast<std::int32_t>(places.size() * sizeof(Places)));
    const auto keys = ReadPool<std::string>(stream);
    const auto texts = ReadPool<std::u16string>(stream);
    const auto soundFiles = ReadPool<std::string>(stream);
    // Checked once after all the reads, before any of it goes into a database. A file without
    // texts is refused too.
    if (places.empty() || stream.GetError() != 0)
        return nullptr;

    auto database = std::make_unique<RKLocalizationDatabase>();
    database->fileName = fileName;
    for (const auto& [key, text, soundFile] : places)
        database->entries.push_back(
            {StringHash32(TextAt(keys, key)), RKString(TextAt(texts, text)), TextAt(soundFiles, soundFile)});
    // Find's binary search needs this order, and it puts equal hashes side by side for the check
    // below.
    std::ranges::sort(database->entries, {}, &Entry::hash);
    // Two keys with one hash, repeated or merely colliding, could not be told apart later, so the
    // whole file is refused.
    const bool ambiguous = std::ranges::adjacent_find(database->entries, {}, &Entry::hash) != database->entries.end();
    return ambiguous ? nullptr : std::move(database);
}

const RKLocalizationDatabase::Entry* RKLocalizationDatabase::Find(std::string_view key) const
{
    const std::uint32_t hash = StringHash32(key);
    const auto at = std::ranges::lower_bound(entries, hash, {}, &Entry::hash);
    // The search gives the first entry not below the hash, which may be a larger one or the end.
    return at != entries.end() && at->hash == hash ? &*at : nullptr;
}

const RKString& RKLocalizationDatabase::GetString(std::string_view key) const
{
    const Entry* entry = Find(key);
    return entry ? entry->text : missing;
}

const char* RKLocalizationDatabase::GetFilename(std::string_view key) const
{
    const Entry* entry = Find(key);
    return entry ? entry->soundFile.c_str() : nullptr;
}

bool RKLocalizationDatabase::Write(std::string_view fileName, std::span<const Source> sources)
{
    using namespace localization_file;
    RKFileStream stream;
    std::string keys, soundFiles;
    std::u16string texts;
    try {
        if (!stream.Open(std::string(fileName).c_str(), "wb"))
            return false;
        for (const std::int32_t number : {MAGIC, VERSION, 0, static_cast<std::int32_t>(sources.size())})
            stream.WriteInt(number);
        for (const Source& source : sources) {
            // The pool sizes before adding are where the new texts begin: after ID1, STRING1 and
            // FILE1 with their zeros, the second entry gets 4, 8 and 6. Text places count
            // characters, as TextAt expects.
            for (const std::size_t place : {keys.size(), texts.size(), soundFiles.size()})
                stream.WriteInt(static_cast<std::int32_t>(place));
            keys += source.key + '\0';
            texts += source.text + u'\0';
            soundFiles += source.soundFile + '\0';
        }
        WritePool(stream, keys);
        WritePool(stream, texts);
        WritePool(stream, soundFiles);
        stream.Close();
        return true;
    } catch (const RKStreamException&) {
        return false;
    }
}

void RKLocalizationDatabase::WriteSample(std::string_view fileName)
{
    static const Source sample[] = {{"ID1", u"STRING1", "FILE1"},
                                    {"ID2", u"STRING2", "FILE2"},
                                    {"ID3", u"STRING3", "FILE3"},
                                    {"ID4", u"STRING4", "FILE4"},
                                    {"ID5", u"STRING5", "FILE5"}};
    Write(fileName, sample);
}

RKLocalizationManager::Registration* RKLocalizationManager::Find(const RKLocalizationDatabase* database)
{
    // Null and databases not registered here are not found, which makes RegisterDatabase and
    // Unload do nothing for them.
    const auto at = std::ranges::find(registrations, database, [](const Registration& r) { return r.database.get(); });
    return at == registrations.end() ? nullptr : &*at;
}

RKLocalizationDatabase* RKLocalizationManager::GetIfRegistered(std::string_view fileName, bool addReference)
{
    for (Registration& registration : registrations)
        if (registration.database->GetDatabaseName() == fileName) {
            registration.count += addReference;
            return registration.database.get();
        }
    return nullptr;
}

void RKLocalizationManager::RegisterDatabase(RKLocalizationDatabase* database)
{
    if (Registration* registration = Find(database))
        ++registration->count;
}

RKString RKLocalizationManager::GetString(std::string_view fileName, std::string_view key)
{
    const RKLocalizationDatabase* database = Load(fileName);
    // Copied before Unload gives back the reference that Load took. The question marks stand for a
    // file that did not load; an unknown key gives the database's own missing text.
    RKString text = database ? database->GetString(key) : "???";
    Unload(database);
    return text;
}

void RKLocalizationManager::Unload(const RKLocalizationDatabase* database)
{
    // The database stays loaded at zero, so it can be taken up again until the next Purge.
    if (Registration* registration = Find(database))
        --registration->count;
}

void RKLocalizationManager::DeleteAll()
{
    for (Registration& registration : registrations)
        registration.count = 0;
}

void RKLocalizationManager::Purge()
{
    // Erasing destroys the database as well, and its destructor takes it out of LivingAddresses.
    std::erase_if(registrations, [](const Registration& registration) { return registration.count == 0; });
}

bool RKLocalizationManager::SaveToStream(RKFileStream& stream) const
{
    stream.WriteLong(static_cast<std::int32_t>(registrations.size()));
    // Databases registered as A, B are saved as B, A; loading reverses the list, which registers
    // them as A, B again.
    for (auto newest = registrations.rbegin(); newest != registrations.rend(); ++newest) {
        stream.WriteSizedString(newest->database->GetDatabaseName().c_str());
        stream.WriteLong(newest->count);
    }
    return stream.GetError() == 0;
}

bool RKLocalizationManager::LoadFromStream(RKFileStream& stream)
{
    std::vector<std::pair<std::string, std::int32_t>> newestFirst;
    for (std::int32_t left = stream.ReadCount(sizeof(std::int32_t)); left > 0 && stream.GetError() == 0; --left)
        if (const std::optional<std::string> fileName = stream.ReadSizedString())
            newestFirst.emplace_back(*fileName, stream.ReadLong());
    // The saved count replaces the one that Load has just raised. A database that no longer loads
    // is skipped.
    for (const auto& [fileName, count] : newestFirst | std::views::reverse)
        if (Registration* registration = Find(Load(fileName)))
            registration->count = count;
    return stream.GetError() == 0;
}
