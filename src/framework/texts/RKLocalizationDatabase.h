#pragma once

#include "framework/texts/RKString.h"

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class RKFileStream;

// A string table for localisation: texts by key, and for spoken lines also a sound file. `textdb` builds these files
// from game/source/texts.
//
// Databases are shared by file name and stay loaded until the manager purges them. Two spellings of one name are two
// databases.
class RKLocalizationDatabase {
public:
    static constexpr ClassRecord ms_RTTI{{"RKLocalizationDatabase", nullptr}};

    RKLocalizationDatabase();
    ~RKLocalizationDatabase();
    RKLocalizationDatabase(const RKLocalizationDatabase&) = delete;

    // The database of that file, loaded at its first use; null when the file is missing or damaged.
    static RKLocalizationDatabase* Create(std::string_view fileName, bool addReference = true);

    // The text itself, not a copy; "???" for an unknown key, so that a missing text is seen.
    const RKString& GetString(std::string_view key) const;
    bool HasString(std::string_view key) const { return Find(key); }
    // Null for an unknown key, "" for a text without a sound.
    const char* GetFilename(std::string_view key) const;
    const std::string& GetDatabaseName() const { return fileName; }

    struct Source {
        std::string key;
        std::u16string text;
        std::string soundFile;
    };
    // Makes a database file; false when it could not be written, and an old one stays. Keys of equal hash
    // (StringHash32) make it useless: look for them first.
    static bool Write(std::string_view fileName, std::span<const Source> texts);
    static void WriteSample(std::string_view fileName); // five texts to try things out with

private:
    struct Entry {
        std::uint32_t hash; // of the key, which is not kept
        RKString text;
        std::string soundFile;
    };

    static std::unique_ptr<RKLocalizationDatabase> Load(std::string_view fileName);
    const Entry* Find(std::string_view key) const;

    std::string fileName;
    std::vector<Entry> entries; // by rising hash
    RKString missing = "???";
};

// All loaded databases. Each has a reference count, which only matters to `Purge`.
class RKLocalizationManager {
public:
    static constexpr ClassRecord ms_RTTI{{"RKLocalizationManager", nullptr}};

    RKLocalizationDatabase* Load(std::string_view fileName, bool addReference = true)
    {
        return RKLocalizationDatabase::Create(fileName, addReference);
    }
    RKLocalizationDatabase* GetIfRegistered(std::string_view fileName, bool addReference = true);
    // One text, without keeping a reference to its database. "???" when the file or the key is missing.
    RKString GetString(std::string_view fileName, std::string_view key);
    // One reference more for a database that is here already.
    void RegisterDatabase(RKLocalizationDatabase* database);
    void Unload(const RKLocalizationDatabase* database); // may count below 0; only DeleteAll mends that
    void DeleteAll();                                    // sets all counts to 0
    void Purge();                                        // deletes what has count 0

    bool SaveToStream(RKFileStream& stream) const;
    bool LoadFromStream(RKFileStream& stream); // databases whose files are gone are left out

private:
    friend class RKLocalizationDatabase;
    struct Registration {
        std::unique_ptr<RKLocalizationDatabase> database;
        std::int32_t count;
    };
    Registration* Find(const RKLocalizationDatabase* database);

    std::vector<Registration> registrations; // oldest first
};

extern RKLocalizationManager g_kLocalizationManager;
