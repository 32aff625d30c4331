/*
 * Covers the text classes and what is built on them: searching and converting strings, settings
 * files, text databases, name hashes, the string map and the handler registry. Much of it is about
 * input that is cut short or contrived, where a loader has to refuse or to keep one value from
 * turning into another. Settings and maps are written, loaded into a second object and compared
 * there. The databases live in a global manager, which their fixture empties after each test.
 */
#include "framework/events/HandlerRegistry.h"
#include "framework/streams/RKBufferStream.h"
#include "framework/texts/RKConfigMapping.h"
#include "framework/texts/RKLocalizationDatabase.h"
#include "framework/texts/RKStringToStringMap.h"
#include "framework/texts/StringHash32.h"
#include "platform/Format.h"
#include "platform/files/File.h"
#include "tests/platform/TestFolder.h"

#include <gtest/gtest.h>

namespace {

using namespace std::string_literals;

TEST(Texts, FindAndCompareFoldLatinLettersOnly)
{
    // An empty text is found at any start up to the length, so 3 works in "abc" and 4 does not. A
    // negative start finds nothing. C9 and E9 are one letter in two cases in Latin-1, but only A
    // to Z are folded.
    struct {
        const char *text, *wanted;
        int start;
        bool caseSensitive;
        int found;
    } const finds[] = {
        {"HelLo", "lo", 0, false, 3},   {"HelLo", "lo", 0, true, -1}, {"aXbxb", "xb", 2, false, 3},
        {"abc", "", 3, true, 3},        {"abc", "", 4, true, -1},     {"abc", "a", -1, true, -1},
        {"\xC9", "\xE9", 0, false, -1},
    };
    for (const auto& c : finds) {
        EXPECT_EQ(RKString(c.text).Find(c.wanted, c.start, c.caseSensitive), c.found) << c.text << ' ' << c.wanted;
        EXPECT_EQ(RKString(c.text).FindC(c.wanted, c.start, c.caseSensitive), c.found) << c.text << ' ' << c.wanted;
    }
    // Two rows fix details. "a" sorts before E9, so characters compare as unsigned. "Z" sorts
    // after "_" when case is ignored, so folding goes to small letters: 7A is above 5F, whereas a
    // capital Z, 5A, would be below it.
    struct {
        const char *a, *b;
        bool ignoreCase;
        int order;
    } const orders[] = {
        {"abc", "ABC", true, 0}, {"abc", "ABC", false, 1}, {"a", "\xE9", false, -1},
        {"ab", "abc", true, -1}, {"Z", "_", true, 1},
    };
    for (const auto& c : orders) {
        const int order = RKString(c.a).Compare(c.b, c.ignoreCase);
        // Only the sign of the result is promised, so it is reduced to -1, 0 or 1.
        EXPECT_EQ((order > 0) - (order < 0), c.order) << c.a << ' ' << c.b;
    }
}

TEST(Texts, ConvertBetweenNarrowAndWide)
{
    RKString text("\xE9\x41");
    EXPECT_EQ(text.GetText(), u"\u00E9A");
    // A signed char is widened with its sign: E9 is -23 and becomes FFE9. The constructor above
    // maps the same byte to 00E9. FFE9 has no narrow form, and GetCString gives the character 1
    // for it.
    text.InsertChar(1, static_cast<std::int8_t>(0xE9));
    EXPECT_EQ(text.GetText(), u"\u00E9\uFFE9A");
    EXPECT_EQ(text.GetCString(), "\xE9\1A");
    // A count beyond the end is cut to what is there. A start beyond the length, as in the Erase
    // further down, throws.
    text.Erase(1, 100);
    EXPECT_EQ(text.GetLength(), 1);
    // Reading at the length itself gives the closing zero.
    EXPECT_EQ(text.GetCharAt(1), 0);
    EXPECT_THROW(text.Erase(2, 1), std::out_of_range);
    EXPECT_EQ(RKString(static_cast<const char*>(nullptr)).GetCString(), "");
}

// -- Settings -------------------------------------------------------------------------------------------------------

std::string Describe(const RKConfigMapping& settings, std::string_view key)
{
    // A getter returns null or 0 for a value of another kind, so the kinds are tried in turn.
    // HasValue comes after the two texts, as only then is it open whether a 0 means "none".
    if (const char* text = settings.GetStringValue("S", key))
        return "text "s + text;
    if (const RKString* wide = settings.GetRKStringValue("S", key))
        return "wide " + wide->GetCString();
    if (!settings.HasValue("S", key))
        return "none";
    const float real = settings.GetFloatValue("S", key);
    // A float of 0 would be shown as "int 0", so the tests use other floats.
    return real != 0 ? Format("float %g", real) : Format("int %d", settings.GetIntValue("S", key));
}

TEST(Settings, EachKindOfLineIsParsed)
{
    const TestFolder folder;
    struct {
        // A std::string, since some rows contain zero bytes, which would end a plain C string.
        std::string line;
        // The first separator decides the kind: | for a number, = for a text, - for wide
        // characters of two bytes. In "Name=abc-def|3" the later ones are part of the value.
        // Integers out of range stop at the limits of 32 bits, and a number that cannot be read as
        // one, like 1e3, is kept as text. Blanks are cut from a text's value but belong to the
        // key.
        const char *key, *value;
    } const cases[] = {
        {"Width|800", "Width", "int 800"},
        {"Width|-8", "Width", "int -8"},
        {"Width|12-3", "Width", "int 12"},
        {"Width|", "Width", "int 0"},
        {"Width|99999999999", "Width", "int 2147483647"},
        {"Width|-99999999999", "Width", "int -2147483648"},
        {"Gamma| 1.5 ", "Gamma", "float 1.5"},
        {"Scale|1e3", "Scale", "text 1e3"},
        {"Name=abc-def|3", "Name", "text abc-def|3"},
        {"  Key = value  ", "  Key ", "text value"},
        {"Name=" + std::string(300, 'x') + "\r", "Name", nullptr},
        {"Name-a\0=\0|\0\n\0 \0"s, "Name", "wide a=|\n "},
        {"Name-\0\0"s, "Name", "wide "},
        {"Name", "Name", "none"},
        {"[Other\nName=1", "Name", "none"},
        {"[Other]\nName=1", "Name", "none"},
    };
    for (const auto& c : cases) {
        // Each line stands between two sections. The line before any section must be ignored, and
        // finding "Name" in T shows that parsing recovered after the line under test.
        ASSERT_TRUE(ReplaceFile("Options.cfg", "Name=before any section\n\n[S] rest\n" + c.line + "\n[T]\nName=2"));
        RKConfigMapping settings;
        ASSERT_TRUE(settings.LoadConfigFile("Options.cfg"));
        // A null value stands for the text of 300 characters, which is too long to write out in
        // the table.
        EXPECT_EQ(Describe(settings, c.key), c.value ? c.value : "text " + std::string(300, 'x')) << c.line;
        EXPECT_STREQ(settings.GetStringValue("T", "Name"), "2") << c.line;
    }
}

TEST(Settings, ComeBackFromTheFileButForSecrets)
{
    const TestFolder folder;
    RKConfigMapping settings;
    settings.KeepInMemory("S", "Password");
    settings.SetStringValue("S", "Password", "lantern");
    settings.SetFloatValue("S", "Gamma", 1.25f);
    settings.SetIntValue("S", "Width", -1);
    // A line break inside a text is saved as a blank. Otherwise "[lines]" would begin a section of
    // its own when loaded.
    settings.SetStringValue("S", "Name", "two\n[lines]");
    settings.SetRKStringValue("S", "Title", "a=b|\n\xE9");
    // Callers may hold this pointer: it must survive a hundred new settings and a new value for
    // the same key.
    const RKString* title = settings.GetRKStringValue("S", "Title");
    for (int i = 0; i < 100; ++i)
        settings.SetRKStringValue("S", Format("Title %d", i), "");
    settings.SetRKStringValue("S", "Title", "a=b|-\n\xE9");
    EXPECT_EQ(settings.GetRKStringValue("S", "Title"), title);

    // Only the ending ".cfg" in small letters is accepted for saving.
    EXPECT_FALSE(settings.SaveConfigFile("Options.txt"));
    EXPECT_FALSE(settings.SaveConfigFile("Options.CFG"));
    ASSERT_TRUE(settings.SaveConfigFile("Options.cfg"));
    // The password is missing from the file but stays readable in memory.
    EXPECT_EQ(ReadFile("Options.cfg")->find("lantern"), std::string::npos);
    EXPECT_STREQ(settings.GetStringValue("S", "Password"), "lantern");

    RKConfigMapping loaded;
    ASSERT_TRUE(loaded.LoadConfigFile("Options.cfg"));
    for (const char* key : {"Gamma", "Width", "Title", "Title 99"})
        EXPECT_EQ(Describe(loaded, key), Describe(settings, key));
    EXPECT_STREQ(loaded.GetStringValue("S", "Name"), "two [lines]");
    // Asking for a float as an integer gives 0, not a rounded value.
    EXPECT_EQ(loaded.GetIntValue("S", "Gamma"), 0);
    // A file that cannot be loaded leaves the earlier settings in place.
    EXPECT_FALSE(loaded.LoadConfigFile("none.cfg"));
    EXPECT_TRUE(loaded.HasValue("S", "Gamma"));
}

TEST(Settings, NoNameMakesAnotherLine)
{
    const TestFolder folder;
    RKConfigMapping settings, loaded;
    settings.SetIntValue("S", "Width", 800);
    // Each name contains something that has a meaning in the file: a separator, a line break, a
    // bracket or a zero byte. Written as it is, it could load as the setting "Address" or open
    // another section.
    for (const std::string& name : {"Address=evil"s, "Address|evil"s, "x\nAddress=evil"s, "[T]"s, "\0Address=evil"s}) {
        settings.SetIntValue("S", name, 1);
        settings.SetStringValue("S]\n[T", name, "evil");
        settings.SetRKStringValue("S", "-" + name, RKString(u"\u4141\u410A\u6441\u7264\u7365\u3D73\u7665"));
    }
    ASSERT_TRUE(settings.SaveConfigFile("Options.cfg") && loaded.LoadConfigFile("Options.cfg"));
    EXPECT_EQ(Describe(loaded, "Width"), "int 800");
    for (const char* section : {"S", "T"})
        EXPECT_FALSE(loaded.HasValue(section, "Address"));
}

// -- Text databases -------------------------------------------------------------------------------------------------

class TextDatabases : public testing::Test {
protected:
    // The manager is global and would carry databases into the next test.
    void TearDown() override { Purge(); }
    static void Purge()
    {
        g_kLocalizationManager.DeleteAll();
        g_kLocalizationManager.Purge();
    }
    const TestFolder folder;
};

TEST_F(TextDatabases, AreWholeOrNotLoaded)
{
    RKLocalizationDatabase::WriteSample("sample.rkl");
    const std::string bytes = *ReadFile("sample.rkl");
    // A header of 16 bytes and five entries of 12, then three blocks, each after its 4-byte
    // length. The keys take 5 * 4 bytes, the wide texts 5 * 8 * 2 and the file names 5 * 6, all
    // with their zeros. That makes 218.
    EXPECT_EQ(bytes.size(), 16u + 5 * 12 + 4 + 20 + 4 + 80 + 4 + 30);
    const RKLocalizationDatabase* sample = RKLocalizationDatabase::Create("sample.rkl");
    ASSERT_TRUE(sample);
    EXPECT_EQ(sample->GetString("ID3").GetCString(), "STRING3");
    EXPECT_STREQ(sample->GetFilename("ID3"), "FILE3");
    // An unknown key gives a visible placeholder as text, but null as file name.
    EXPECT_EQ(sample->GetString("ID6").GetCString(), "???");
    EXPECT_EQ(sample->GetFilename("ID6"), nullptr);

    // Tries every shorter length from 0 on, so the cut falls once at each place in the header, the
    // entries and the blocks.
    for (std::size_t length = 0; length < bytes.size(); ++length) {
        ASSERT_TRUE(ReplaceFile("cut.rkl", bytes.substr(0, length)));
        EXPECT_FALSE(RKLocalizationDatabase::Create("cut.rkl")) << length;
    }
    for (const std::size_t place : {0, 4, 8, 12, 15, 76, 79}) { // magic, version, 0, count, length of the keys
        std::string changed = bytes;
        // Flips a single bit. The places 76 and 79 are the first and last byte of the key block's
        // length, as 16 + 5 * 12 is 76.
        changed[place] = static_cast<char>(changed[place] ^ 0x40);
        ASSERT_TRUE(ReplaceFile("changed.rkl", changed));
        EXPECT_FALSE(RKLocalizationDatabase::Create("changed.rkl")) << place;
    }
    // These two keys have the same hash. Writing them works, but loading refuses the file, because
    // a lookup by hash could not tell them apart.
    const RKLocalizationDatabase::Source sameHash[] = {{"Gov", u"", ""}, {"Docherty", u"", ""}};
    ASSERT_TRUE(RKLocalizationDatabase::Write("same.rkl", sameHash));
    EXPECT_FALSE(RKLocalizationDatabase::Create("same.rkl"));
}

TEST_F(TextDatabases, StayUntilTheyArePurgedWithCountZero)
{
    RKLocalizationDatabase::WriteSample("sample.rkl");
    RKLocalizationManager& manager = g_kLocalizationManager;
    RKLocalizationDatabase* database = manager.Load("sample.rkl", false);
    // Both loads give the same database and both count, so it takes two calls of Unload before
    // Purge removes it. GetIfRegistered with false adds nothing to the count.
    EXPECT_EQ(manager.Load("sample.rkl"), database);
    // The manager tells names apart by case.
    EXPECT_NE(manager.Load("Sample.rkl"), database);
    manager.Unload(database);
    manager.Purge();
    ASSERT_EQ(manager.GetIfRegistered("sample.rkl", false), database);

    RKBufferStream stream;
    stream.OpenBuffer(100);
    EXPECT_TRUE(manager.SaveToStream(stream));
    manager.Unload(database);
    manager.Purge();
    EXPECT_FALSE(manager.GetIfRegistered("sample.rkl"));
    stream.Seek(0, RKFileStream::FROM_START);
    // The stream brings back the database with one use. It therefore outlasts the next Purge and
    // goes after a single Unload.
    EXPECT_TRUE(manager.LoadFromStream(stream));
    manager.Purge();
    database = manager.GetIfRegistered("sample.rkl", false);
    ASSERT_TRUE(database);
    manager.Unload(database);
    manager.Purge();
    EXPECT_FALSE(manager.GetIfRegistered("sample.rkl"));
}

// -- Names ----------------------------------------------------------------------------------------------------------

TEST(Names, HashesKeepTheirValues)
{
    // Hashes are used as stored numbers, so a change in the function would make existing data
    // unreadable.
    EXPECT_EQ(StringHash32(""), 0u);
    EXPECT_EQ(StringHash32("abc"), 0x4D5ED6C6u);
    EXPECT_EQ(StringHash32("Gov"), StringHash32("Docherty"));
}

TEST(Names, StringMapFindsEachSourceAlsoAfterASave)
{
    RKStringToStringMap map;
    EXPECT_EQ(map.GetDest("a"), nullptr);
    // The sources are out of order on purpose and include the empty text, a capital beside its
    // small letter and a byte above 7F, where signed and unsigned order differ.
    for (const char* source : {"b", "a", "c", "B", "", "\xE9"})
        map.AddMapping(source, ("to "s + source).c_str());
    RKBufferStream stream;
    stream.OpenBuffer(200);
    EXPECT_TRUE(map.SaveToStream(stream));
    const std::int32_t size = stream.GetPos();

    RKStringToStringMap loaded;
    RKBufferStream whole(stream.GetBuffer(), size);
    EXPECT_TRUE(loaded.LoadFromStream(whole));
    for (const char* source : {"b", "a", "c", "B", "", "\xE9"})
        EXPECT_STREQ(loaded.GetDest(source), ("to "s + source).c_str());
    EXPECT_EQ(loaded.GetDest("d"), nullptr);

    // Each shorter copy has to fail. It must also leave the map empty, without mappings from the
    // successful load before.
    for (std::int32_t length = 0; length < size; ++length) {
        RKBufferStream cut(stream.GetBuffer(), length);
        EXPECT_FALSE(loaded.LoadFromStream(cut)) << length;
        EXPECT_EQ(loaded.GetDest("a"), nullptr) << length;
    }
    stream.GetBuffer()[size - 1] = 1; // a text that begins outside
    RKBufferStream damaged(stream.GetBuffer(), size);
    EXPECT_FALSE(loaded.LoadFromStream(damaged));
}

struct Lamp : RKObject {
    RK_CLASS(Lamp, RKObject, TYPE_OF_BASE)
    void Light(RKEvent*) { ++lit; }
    int lit = 0;
};
int calls = 0;
// Adds 1 for a Lamp and 100 for null, so the total tells how often each of the two happened.
void CountCall(Lamp* lamp, RKEvent*) { calls += lamp ? 1 : 100; }

TEST(Names, HandlersAreCalledForTheirOwnClassOnly)
{
    HandlerRegistry registry;
    EXPECT_TRUE(registry.Register<&Lamp::Light>("Lamp::Light"));
    // A name that is taken is refused, even for another function. One function may have several
    // names.
    EXPECT_FALSE(registry.Register<&CountCall>("Lamp::Light"));
    EXPECT_TRUE(registry.Register<&CountCall>("CountCall"));
    EXPECT_TRUE(registry.Register<&CountCall>("Another name"));

    Lamp lamp;
    RKObject other;
    const HandlerRegistry::Entry* light = registry.Find("Lamp::Light");
    ASSERT_TRUE(light && light == registry.Find(static_cast<std::int32_t>(StringHash32("Lamp::Light"))));
    light->function(&lamp, nullptr);
    // A method of Lamp is not run for an object of another class, nor for null, so "lit" stays at
    // 1.
    light->function(&other, nullptr);
    light->function(nullptr, nullptr);
    EXPECT_EQ(lamp.lit, 1);
    const HandlerRegistry::Entry* count = registry.Find("Another name");
    count->function(&lamp, nullptr);
    // A free function is called even for the wrong class, but gets null in place of the object: 1
    // + 100 makes 101.
    count->function(&other, nullptr);
    EXPECT_EQ(calls, 101);
    // Searching by function gives the name that was registered first.
    EXPECT_EQ(registry.Find(count->function)->name, "CountCall");
    registry.Clear();
    EXPECT_FALSE(registry.Find("CountCall"));
}

} // namespace
