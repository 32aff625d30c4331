/*
 * Exposes strings, localization databases, configuration values and string maps to scripts.
 * Strings are saved by content, as raw UTF-16 bytes, whereas a database is saved by name only and
 * looked up again in the localization manager. Two extra functions do the same for scripts that
 * pickle a database by themselves, working directly on Python objects. AddTextBindings registers
 * everything and links the two global managers read-only.
 */
#include "script/binding/Shadows.h"

#include "framework/texts/RKConfigMapping.h"
#include "framework/texts/RKLocalizationDatabase.h"
#include "framework/texts/RKStringToStringMap.h"
#include "script/binding/Bindings.h"

#include <cstring>

namespace Bindings {

// Building a string_view from a null pointer is undefined behavior, so null is turned into an
// empty text first.
static std::string_view OrEmpty(const char* text) { return text ? text : ""; }

// Its characters, two bytes each.
static std::string ToBytes(const RKString& text)
{
    // The explicit size matters: UTF-16 text is full of zero bytes, and a plain C string would end
    // at the first. Three characters give 6 bytes, in the machine's own byte order and without a
    // terminator.
    return {reinterpret_cast<const char*>(text.GetText().data()), text.GetText().size() * sizeof(char16_t)};
}

// Inverse of ToBytes. The string is allocated with new, so the caller takes ownership.
static RKString* FromBytes(std::string_view bytes)
{
    // The division rounds down: 7 bytes make 3 characters and the odd byte is dropped.
    std::u16string text(bytes.size() / sizeof(char16_t), u'\0');
    // Copied, not cast, because the bytes need not be aligned for char16_t. The size comes from
    // the target, so the copy fits it exactly.
    std::memcpy(text.data(), bytes.data(), text.size() * sizeof(char16_t));
    return new RKString(text);
}

// Append leaves both operands alone and returns a new string. The functions given to saved must
// stay exact inverses, or saved strings come back changed.
constexpr ScriptFunction stringFunctions[] = {
    create<RKString, const char*>(""),
    method<&RKString::GetLength>("GetLength"),
    method<&RKString::GetCString>("GetCString"),
    method<&RKString::SetString>("SetString"),
    method<&RKString::FindC>("FindC", 0, false),
    method<&RKString::Find>("Find", 0, false),
    method<&RKString::CompareC>("CompareC", false),
    method<&RKString::Compare>("Compare", false),
    method<+[](const RKString& first, const RKString& second) { return first + second; }>("Append"),
    saved<&ToBytes, &FromBytes>(),
};

// -- The player's texts -----------------------------------------------------------------------------------------------

static RKLocalizationDatabase* FindRegistered(std::string_view name)
{
    // Gives null if there is no such database, which callers have to check. It passes false as the
    // second argument, where the script's own GetIfRegistered defaults to true.
    return g_kLocalizationManager.GetIfRegistered(name, false);
}

// Saving keeps just the database's name, none of its texts. Restoring therefore depends on a
// database of that name being registered by then, and changes that scripts made to its strings are
// not part of the saved data.
constexpr ScriptFunction localizationDatabaseFunctions[] = {
    function<&RKLocalizationDatabase::Create>("Create", true),
    // The database's own string, not a copy: what a script changes in it stays changed.
    method<+[](RKLocalizationDatabase& texts, std::string_view key) -> RKString& {
        return const_cast<RKString&>(texts.GetString(key));
    }>("GetString"),
    method<&RKLocalizationDatabase::HasString>("HasString"),
    method<&RKLocalizationDatabase::GetFilename>("GetFilename"),
    function<+[](WritePath name) { RKLocalizationDatabase::WriteSample(name.name); }>("WriteSample"),
    saved<&RKLocalizationDatabase::GetDatabaseName, &FindRegistered>(),
};

constexpr ScriptFunction localizationManagerFunctions[] = {
    method<&RKLocalizationManager::Load>("Load", true),
    method<&RKLocalizationManager::GetIfRegistered>("GetIfRegistered", true),
    method<&RKLocalizationManager::Unload>("Unload"),
    method<&RKLocalizationManager::RegisterDatabase>("RegisterDatabase"),
    method<&RKLocalizationManager::DeleteAll>("DeleteAll"),
    method<&RKLocalizationManager::Purge>("Purge"),
};

// For scripts that pickle a database by themselves: the name of its file, which goes into the first place of a list,
// stands for it. Both return whether they could do so.
static bool SerializeDatabase(PyObject* shadow, PyObject* place)
{
    void* database = nullptr;
    // The order counts: PyList_GET_SIZE does not check its argument, so PyList_Check must come
    // first. Any failure returns before the list is changed.
    if (!Shadows::ToPointer(shadow, &RKLocalizationDatabase::ms_RTTI, database) || !database || !PyList_Check(place) ||
        PyList_GET_SIZE(place) == 0)
        return false;
    // The cast from void* is valid only because ToPointer was asked for this very type.
    const std::string& name = static_cast<const RKLocalizationDatabase*>(database)->GetDatabaseName();
    // PyList_SetItem takes over the reference to the new text, so it must not be released here.
    // The size check above guarantees that place 0 exists.
    PyList_SetItem(place, 0, ScriptCodes::NewText(name));
    return true;
}

static bool UnserializeDatabase(PyObject* shadow, std::string_view name)
{
    RKLocalizationDatabase* const database = FindRegistered(name);
    // Both conditions are tested before anything is written, so a failed call leaves the script's
    // object unchanged.
    if (!database || !Shadows::IsShadow(shadow))
        return false;
    // The ScriptRef owns the new text and releases it on return; setting the attribute gives the
    // object a reference of its own.
    const ScriptRef text = ScriptRef::Take(Shadows::NewPointerText(database, RKLocalizationDatabase::ms_RTTI));
    // PyObject_SetAttrString returns 0 on success and -1 with a Python exception set on failure.
    const bool isSet = PyObject_SetAttrString(shadow, "this", text.Get()) == 0;
    // The failure is reported through the result. An exception left pending beside a normal return
    // value would surface later, at an unrelated place.
    PyErr_Clear(); // it was another object's
    return isSet;
}

// These are free functions, not members of a class, so AddTextBindings registers them with
// AddFunctions.
constexpr ScriptFunction databaseFunctions[] = {
    function<&SerializeDatabase>("RKLocDBWrapperSerialize"),
    function<&UnserializeDatabase>("RKLocDBWrapperUnserialize"),
};

// -- Settings ---------------------------------------------------------------------------------------------------------

constexpr ScriptFunction configMappingFunctions[] = {
    method<&RKConfigMapping::GetFloatValue>("GetFloatValue"),
    method<&RKConfigMapping::GetIntValue>("GetIntValue"),
    method<&RKConfigMapping::GetStringValue>("GetStringValue"),
    method<&RKConfigMapping::GetRKStringValue>("GetRKStringValue"),
    method<&RKConfigMapping::HasValue>("HasValue"),
    method<&RKConfigMapping::SetFloatValue>("SetFloatValue"),
    method<&RKConfigMapping::SetIntValue>("SetIntValue"),
    method<+[](RKConfigMapping& mapping, std::string_view section, std::string_view key, const char* value) {
        // A script may pass None as the value; the key is then set to an empty text.
        mapping.SetStringValue(section, key, OrEmpty(value));
    }>("SetStringValue"),
    method<&RKConfigMapping::SetRKStringValue>("SetRKStringValue"),
    method<+[](RKConfigMapping& mapping, WritePath name) { return mapping.LoadConfigFile(name.name); }>(
        "LoadConfigFile"),
    method<+[](const RKConfigMapping& mapping, WritePath name) { return mapping.SaveConfigFile(name.name); }>(
        "SaveConfigFile"),
};

constexpr ScriptFunction stringMapFunctions[] = {
    create<RKStringToStringMap>(),
    method<+[](RKStringToStringMap& map, const char* source, const char* destination) {
        // A mapping needs both texts, so a call that lacks either is ignored without an error.
        // GetDest likewise answers a null source with null.
        if (source && destination)
            map.AddMapping(source, destination);
    }>("AddMapping"),
    method<+[](const RKStringToStringMap& map, const char* source) { return source ? map.GetDest(source) : nullptr; }>(
        "GetDest"),
    method<&RKStringToStringMap::DeleteMappings>("DeleteMappings"),
};

void AddTextBindings()
{
    // Maps and strings can be created by scripts and carry DIES_WITH_SHADOW; the databases and
    // managers are registered as SINGLETON.
    AddClass(scriptClass<RKStringToStringMap>(stringMapFunctions, DIES_WITH_SHADOW));
    AddClass(scriptClass<RKString>(stringFunctions, DIES_WITH_SHADOW));
    AddClass(scriptClass<RKLocalizationDatabase>(localizationDatabaseFunctions, SINGLETON));
    AddClass(scriptClass<RKLocalizationManager>(localizationManagerFunctions, SINGLETON));
    AddFunctions(databaseFunctions);
    AddClass(scriptClass<RKConfigMapping>(configMappingFunctions, SINGLETON));
    AddLinkedGlobals({
        linkedReadOnly(g_kConfigMapping, "g_kConfigMapping"),
        linkedReadOnly(g_kLocalizationManager, "g_kLocalizationManager"),
    });
}

} // namespace Bindings
