/*
 * Gives Python scripts objects that stand for objects and values of the program, and turns what a
 * script passes back into a checked address. An address leaves for a script as a shadow or as a
 * text such as `_1a2b_p_RKObject`, and comes back through ToPointer. Apart from shadows that still
 * hold a live object reference, an address is accepted only if LivingAddresses or the table of
 * lent addresses knows a fitting type there. SetClassOf must have entered a class before a shadow
 * of it can be made. A shadow that owns its object passes it to Destroy when Python frees the
 * shadow.
 */
#include "script/binding/Shadows.h"

#include "engine/objects/FlatTable.h"
#include "engine/objects/LivingAddresses.h"
#include "framework/objects/ObjRef.h"
#include "script/PyEmbed.h"
#include "script/binding/ScriptClasses.h"
#include "script/binding/ScriptIDFamily.h"

#include <algorithm>
#include <charconv>
#include <cstdint>
#include <deque>
#include <utility>

// Everything derived from the address is recomputed here, so `type` must be set first and
// `address` should not be assigned alone. Sentinel addresses are stored but neither cast nor asked
// for an ID. A family's ID is stored negated: family ID 7 gives `id` -7.
void ScriptShadow::PointTo(void* newAddress)
{
    address = newAddress;
    const bool isReal = address && !IsNoObject(address);
    const bool isObject = isReal && type->IsKindOf(RKObject::ms_RTTI);
    object = isObject ? static_cast<RKObject*>(type->CastTo(RKObject::ms_RTTI, address)) : nullptr;
    const ScriptIDFamily* const family = isReal && !isObject ? FindIDFamily(*type) : nullptr;
    familyID = family ? family->getID(address) : 0;
    id = object ? object->GetFirstID() : -familyID;
}

// An address can be reused after its object has died. So the family is looked up by the type
// living there now, and a different ID at the same address counts as a death too.
bool ScriptShadow::HasFamilyMemberDied() const
{
    const NiRTTI* const living = LivingAddresses::Find(address);
    const ScriptIDFamily* const family = living ? FindIDFamily(*living) : nullptr;
    return !family || family->getID(address) != familyID;
}

namespace Shadows {
namespace {

// Describes an address that has no entry of its own in LivingAddresses, such as a value inside an
// object. It is usable only while its owner lives.
struct Lent {
    const NiRTTI* type = nullptr;
    ObjRef<RKObject> owner;
    LivingRef<const void> holder; // an owner that is no RKObject

    bool IsGone() const { return owner.IsGone() || holder.IsGone(); }
};

} // namespace

// Keyed by the address as an integer; key 0 marks an unused entry, which the sweep in Lend skips.
static FlatTable<Lent> lentAddresses;
static FlatTable<PyObject*> classesByType;
static FlatTable<const NiRTTI*> typesByClass;

// The object's own entry goes before a lent one. A lent entry whose owner has gone gives null even
// if Lend has not swept it out yet.
static const NiRTTI* TypeAt(const void* address)
{
    if (const NiRTTI* type = LivingAddresses::Find(address))
        return type;
    const Lent* lent = lentAddresses.Find(reinterpret_cast<std::uintptr_t>(address));
    return lent && !lent->IsGone() ? lent->type : nullptr;
}

static bool Convert(void* address, const NiRTTI& given, const NiRTTI* wanted, void*& pointer)
{
    if (IsNoObject(address)) { // ToPointer decides who gets it
        pointer = address;
        return !wanted || given.IsKindOf(*wanted);
    }
    const NiRTTI* living = TypeAt(address);
    // What lives at the address must be of the given type or derived from it. This refuses an old
    // pointer whose memory now holds something of another class.
    if (!living || !living->IsKindOf(given))
        return false;
    pointer = !wanted || &given == wanted ? address : given.CastTo(*wanted, address);
    // A failed cast leaves null here, which makes the whole conversion fail.
    return pointer;
}

// Reads what PointerText writes. In `_1a2b_p_RKObject` the digits give 0x1a2b and stop at i = 5,
// `_p_` is matched there, and the type name starts at 8.
static bool FromText(std::string_view text, const NiRTTI* wanted, void*& pointer)
{
    if (text == "NULL") {
        pointer = nullptr;
        return true;
    }
    if (text.empty() || text[0] != '_')
        return false;
    std::uintptr_t address = 0;
    std::size_t i = 1;
    // At most 16 digits are read, so a 64-bit address cannot overflow. Only lower case counts, as
    // std::to_chars writes it.
    for (; i < text.size() && i <= 16; ++i) {
        const char c = text[i];
        const int digit = c >= '0' && c <= '9' ? c - '0' : c >= 'a' && c <= 'f' ? c - 'a' + 10 : -1;
        if (digit < 0)
            break;
        address = address * 16 + static_cast<std::uintptr_t>(digit);
    }
    // `_0_p_RKObject` is a valid null pointer, whereas `_p_RKObject` has no digit, leaves i at 1
    // and is refused.
    if (address == 0) {
        pointer = nullptr;
        return i > 1;
    }
    if (text.substr(i, 3) != "_p_")
        return false;
    const NiRTTI* given = ScriptClasses::FindType(text.substr(i + 3));
    return given && Convert(reinterpret_cast<void*>(address), *given, wanted, pointer);
}

// The view borrows the string's buffer, so the string must outlive it. Text with wider characters
// gives an empty view, which FromText refuses.
static std::string_view Latin1(PyObject* text)
{
    return PyUnicode_KIND(text) == PyUnicode_1BYTE_KIND
               ? std::string_view(reinterpret_cast<const char*>(PyUnicode_1BYTE_DATA(text)),
                                  static_cast<std::size_t>(PyUnicode_GET_LENGTH(text)))
               : std::string_view();
}

// -- The shadows' own attributes --------------------------------------------------------------------------------------

// The class of the program that a class of `App`, or one that a script derived from it, stands for.
static const NiRTTI* TypeOfClass(PyTypeObject* scriptClass)
{
    // The nearest registered base wins, so a class that a script derives resolves to the class of
    // `App` it extends.
    for (; scriptClass; scriptClass = scriptClass->tp_base)
        if (const NiRTTI* const* type = typesByClass.Find(reinterpret_cast<std::uintptr_t>(scriptClass)))
            return *type;
    return nullptr;
}

// tp_alloc returns zeroed memory and no C++ constructor runs, so address, IDs and ownership start
// at zero.
static PyObject* AllocateShadow(PyTypeObject* scriptClass, const NiRTTI& type)
{
    PyObject* self = scriptClass->tp_alloc(scriptClass, 0);
    if (self) {
        auto* shadow = reinterpret_cast<ScriptShadow*>(self);
        shadow->type = &type;
        shadow->object = {};
    }
    return self;
}

// Makes only the empty shadow; InitShadow makes the program's object. Unpickling through
// `copyreg.__newobj__` runs this without InitShadow and then restores the state.
static PyObject* MakeShadow(PyTypeObject* scriptClass, PyObject*, PyObject*)
{
    const NiRTTI* type = TypeOfClass(scriptClass);
    if (!type)
        return PyErr_Format(PyExc_TypeError, "%s is no class of the program", scriptClass->tp_name);
    return AllocateShadow(scriptClass, *type);
}

static PyObject* GetShadowState(PyObject* self, PyObject*) { return GetState(self); }
static PyObject* SetShadowState(PyObject* self, PyObject* state)
{
    return SetState(self, state) ? Py_NewRef(Py_None) : nullptr;
}

// Saved as its class and its state.
static PyObject* ReduceShadow(PyObject* self, PyObject*)
{
    static PyObject* const make = PyEmbed_GetModuleAttr("copyreg", "__newobj__").Release();
    // Called by name, so that a script class can override `__getstate__`.
    PyObject* state = PyObject_CallMethod(self, "__getstate__", nullptr);
    // Gives `(__newobj__, (class,), state)`. The `N` hands over the reference to the state, so it
    // needs no release here.
    return state ? Py_BuildValue("O(O)N", make, Py_TYPE(self), state) : nullptr;
}

// App.X(...): makes a new object through the class's constructor line, or by its number.
static int InitShadow(PyObject* self, PyObject* arguments, PyObject*)
{
    auto* shadow = reinterpret_cast<ScriptShadow*>(self);
    static PyObject* const makerName = PyUnicode_InternFromString("__new_object__");
    // Looked up on the class, so derived script classes inherit the maker. None means that scripts
    // cannot make this class.
    PyObject* maker = PyObject_GetAttr(reinterpret_cast<PyObject*>(Py_TYPE(self)), makerName);
    if (!maker || maker == Py_None) {
        Py_XDECREF(maker);
        PyErr_Format(PyExc_TypeError, "scripts cannot make a %s", Py_TYPE(self)->tp_name);
        return -1;
    }
    PyObject* made = PyObject_Call(maker, arguments, nullptr);
    Py_DECREF(maker);
    if (!made)
        return -1;
    if (IsShadow(made)) {
        auto* other = reinterpret_cast<ScriptShadow*>(made);
        // Ownership moves rather than being copied: otherwise releasing `made` below would destroy
        // the new object. The type comes first because PointTo casts by it.
        shadow->type = other->type, shadow->owned = std::exchange(other->owned, false);
        shadow->PointTo(other->address);
    }
    Py_DECREF(made);
    return 0;
}

// A shadow destroys its object only if it owns it and the object has not died already.
static void ShadowDealloc(PyObject* self)
{
    auto* shadow = reinterpret_cast<ScriptShadow*>(self);
    if (shadow->owned && shadow->address && !shadow->HasDied())
        Destroy(shadow->address, *shadow->type);
    // Each instance of a heap type holds a reference to its type. The type is read before the
    // memory is freed and released after it.
    PyTypeObject* type = Py_TYPE(self);
    type->tp_free(self);
    Py_DECREF(type);
}

static PyObject* GetThis(PyObject* self, void*)
{
    const auto* shadow = reinterpret_cast<const ScriptShadow*>(self);
    return shadow->address ? NewPointerText(shadow->address, *shadow->type) : PyUnicode_FromString("NULL");
}

// Deleting `this` clears the address, as does assigning None. The new pointer is cast to the type
// the shadow already has, and `thisown` stays as it was.
static int SetThis(PyObject* self, PyObject* value, void*)
{
    auto* shadow = reinterpret_cast<ScriptShadow*>(self);
    void* pointer = nullptr;
    if (value && !ToPointer(value, shadow->type, pointer)) {
        PyErr_Format(PyExc_TypeError, "Type error. Expected _p_%s", shadow->type->name);
        return -1;
    }
    shadow->PointTo(pointer);
    return 0;
}

static PyObject* GetOwned(PyObject* self, void*)
{
    return PyLong_FromLong(reinterpret_cast<ScriptShadow*>(self)->owned);
}

static int SetOwned(PyObject* self, PyObject* value, void*)
{
    // Deleting the attribute counts as false; a negative result means that the truth test raised
    // an exception.
    const int owned = value ? PyObject_IsTrue(value) : 0;
    if (owned < 0)
        return -1;
    reinterpret_cast<ScriptShadow*>(self)->owned = owned;
    return 0;
}

static PyObject* ShadowRepr(PyObject* self)
{
    const auto* shadow = reinterpret_cast<const ScriptShadow*>(self);
    // The temporary string lives until the end of this statement, so its characters stay valid for
    // the format call.
    return PyUnicode_FromFormat("<%s at %s>", Py_TYPE(self)->tp_name,
                                shadow->address ? PointerText(shadow->address, *shadow->type).c_str() : "NULL");
}

// It has an ID but no address yet.
static bool AwaitsFixup(const ScriptShadow& shadow) { return shadow.id && !shadow.address && !shadow.object.IsGone(); }

// With the same ID, differing addresses are still equal if one side is waiting for its address.
// Shadows with ID 0 compare by address alone.
static bool AreEqual(const ScriptShadow& a, const ScriptShadow& b)
{
    return a.id == b.id && (a.address == b.address || AwaitsFixup(a) || AwaitsFixup(b));
}

// Two shadows of one object are equal, however they were obtained.
static PyObject* ShadowCompare(PyObject* self, PyObject* other, int operation)
{
    // Ordering and foreign operands are left to Python, which may then ask the other operand.
    if ((operation != Py_EQ && operation != Py_NE) || !(IsShadow(other) || other == Py_None))
        Py_RETURN_NOTIMPLEMENTED;
    const auto& shadow = *reinterpret_cast<ScriptShadow*>(self);
    const bool equal = other == Py_None ? !shadow.address : AreEqual(shadow, *reinterpret_cast<ScriptShadow*>(other));
    // For `!=` the right side is false, so unequal shadows give false == false, which is true.
    return PyBool_FromLong(equal == (operation == Py_EQ));
}

// The ID goes first, so that a shadow awaiting its address hashes like the one that has it. With a
// 64-bit hash, neither branch can give -1, which Python reserves for errors: ID -1 becomes
// 4294967295. Giving a shadow another address can change its hash, so do not do that while it is a
// dictionary key.
static Py_hash_t ShadowHash(PyObject* self)
{
    const auto& shadow = *reinterpret_cast<ScriptShadow*>(self);
    const auto address = reinterpret_cast<std::uintptr_t>(shadow.address);
    return static_cast<Py_hash_t>(shadow.id != 0 ? static_cast<std::uint32_t>(shadow.id) : address >> 4);
}

PyTypeObject* ShadowType()
{
    static PyTypeObject* type = nullptr;
    if (type)
        return type;
    // The type keeps pointing to this table and to the methods, so both must be static.
    static PyGetSetDef attributes[] = {
        {"this", GetThis, SetThis, nullptr, nullptr},
        {"thisown", GetOwned, SetOwned, nullptr, nullptr},
        {nullptr, nullptr, nullptr, nullptr, nullptr},
    };
    static PyMethodDef methods[] = {
        {"__getstate__", GetShadowState, METH_NOARGS, nullptr},
        {"__setstate__", SetShadowState, METH_O, nullptr},
        {"__reduce_ex__", ReduceShadow, METH_O, nullptr},
        {nullptr, nullptr, 0, nullptr},
    };
    static PyType_Slot slots[] = {
        {Py_tp_new, reinterpret_cast<void*>(MakeShadow)},
        {Py_tp_methods, methods},
        {Py_tp_init, reinterpret_cast<void*>(InitShadow)},
        {Py_tp_dealloc, reinterpret_cast<void*>(ShadowDealloc)},
        {Py_tp_getset, attributes},
        {Py_tp_repr, reinterpret_cast<void*>(ShadowRepr)},
        {Py_tp_richcompare, reinterpret_cast<void*>(ShadowCompare)},
        {Py_tp_hash, reinterpret_cast<void*>(ShadowHash)},
        {0, nullptr},
    };
    static PyType_Spec spec = {"App.ProgramObject", sizeof(ScriptShadow), 0, Py_TPFLAGS_DEFAULT | Py_TPFLAGS_BASETYPE,
                               slots};
    type = reinterpret_cast<PyTypeObject*>(PyType_FromSpec(&spec));
    return type;
}

// The metaclass of the classes whose instances IsShadow accepts, made as `type("ProgramClass",
// (type,), {"__module__": "App"})` would.
PyTypeObject* ClassOfClasses()
{
    static auto* type = reinterpret_cast<PyTypeObject*>(PyObject_CallFunction(
        reinterpret_cast<PyObject*>(&PyType_Type), "s(O){ss}", "ProgramClass", &PyType_Type, "__module__", "App"));
    return type;
}

// One look instead of one for each base: every call of a script asks this.
bool IsShadow(PyObject* object) { return PyObject_TypeCheck(Py_TYPE(object), ClassOfClasses()); }

// Fills both directions, for making shadows and for TypeOfClass. No reference is taken here, so
// the class must be kept alive elsewhere.
void SetClassOf(const NiRTTI& type, PyObject* scriptClass)
{
    classesByType.Set(reinterpret_cast<std::uintptr_t>(&type), scriptClass);
    typesByClass.Set(reinterpret_cast<std::uintptr_t>(scriptClass), &type);
}

std::string PointerText(const void* address, const NiRTTI& type)
{
    char digits[16];
    const auto end = std::to_chars(digits, digits + sizeof digits, reinterpret_cast<std::uintptr_t>(address), 16).ptr;
    return "_" + std::string(digits, end) + "_p_" + type.name;
}

PyObject* NewPointerText(const void* address, const NiRTTI& type)
{
    if (!address)
        Py_RETURN_NONE;
    return PyUnicode_FromString(PointerText(address, type).c_str());
}

// Null becomes None, not an empty shadow. Pass `owned` only if nothing else will destroy the
// object, since ShadowDealloc then does.
PyObject* NewShadow(void* address, const NiRTTI& type, bool owned)
{
    if (!address)
        Py_RETURN_NONE;
    PyObject* self = NewEmptyShadow(type);
    if (self) {
        auto* shadow = reinterpret_cast<ScriptShadow*>(self);
        shadow->PointTo(address);
        shadow->owned = owned;
    }
    return self;
}

PyObject* NewEmptyShadow(const NiRTTI& type)
{
    // Looks for exactly this type and tries no base, so a type without a class of its own raises
    // SystemError.
    PyObject* const* scriptClass = classesByType.Find(reinterpret_cast<std::uintptr_t>(&type));
    if (!scriptClass) {
        PyErr_Format(PyExc_SystemError, "App has no class %s", type.name);
        return nullptr;
    }
    return AllocateShadow(reinterpret_cast<PyTypeObject*>(*scriptClass), type);
}

static bool FindAddress(PyObject* object, const NiRTTI* wanted, void*& pointer)
{
    if (object == Py_None) {
        pointer = nullptr;
        return true;
    }
    if (IsShadow(object)) {
        const auto* shadow = reinterpret_cast<const ScriptShadow*>(object);
        pointer = nullptr;
        if (!shadow->address)
            return true;
        if (!shadow->object) // a value, or an object that has died
            return !shadow->HasDied() && Convert(shadow->address, *shadow->type, wanted, pointer);
        // The reference shows that the object lives, so a cast is enough and no table is asked.
        pointer = !wanted || shadow->type == wanted ? shadow->address : shadow->type->CastTo(*wanted, shadow->address);
        return pointer;
    }
    if (PyUnicode_Check(object))
        return FromText(Latin1(object), wanted, pointer);

    // An object of the script's own that keeps a pointer text or a shadow.
    static PyObject* const thisName = PyUnicode_InternFromString("this");
    PyObject* inner = PyObject_GetAttr(object, thisName);
    if (!inner) {
        // The missing attribute is no error here; callers raise their own when they get false.
        PyErr_Clear();
        return false;
    }
    const bool found = PyUnicode_Check(inner) && FromText(Latin1(inner), wanted, pointer);
    Py_DECREF(inner);
    return found;
}

// A sentinel passes only if the caller takes it or wants no particular type. `pointer` may have
// been written even when the result is false, so use it only after true.
bool ToPointer(PyObject* object, const NiRTTI* wanted, void*& pointer, bool takesSentinels)
{
    return FindAddress(object, wanted, pointer) && (!IsNoObject(pointer) || takesSentinels || !wanted);
}

void Lend(const void* address, const NiRTTI& type, const void* owner)
{
    // An object with its own entry needs no lender, and TypeAt would prefer that entry anyway.
    if (!address || IsNoObject(address) || LivingAddresses::Find(address))
        return;
    // Those whose owners have died go now and then.
    static std::size_t enough = 1000;
    if (lentAddresses.GetCount() > enough) {
        FlatTable<Lent> kept;
        for (const auto& entry : lentAddresses.GetEntries())
            if (entry.key && !entry.value.IsGone())
                kept.Set(entry.key, entry.value);
        lentAddresses = std::move(kept);
        // The limit grows with what survives, which keeps sweeps rare: if 600 entries remain, the
        // next sweep comes after 2200.
        enough = 1000 + lentAddresses.GetCount() * 2;
    }
    Lent lent;
    if (const NiRTTI* ownerType = owner ? LivingAddresses::Find(owner) : nullptr) {
        if (ownerType->IsKindOf(RKObject::ms_RTTI))
            lent.owner = static_cast<const RKObject*>(owner);
        else
            lent.holder = owner;
    } else if (const Lent* outer = lentAddresses.Find(reinterpret_cast<std::uintptr_t>(owner)); owner && outer) {
        // The inner value takes over the outer one's owner, so both expire together; only the type
        // is replaced below.
        lent = *outer; // a value inside a value
    }
    lent.type = &type;
    lentAddresses.Set(reinterpret_cast<std::uintptr_t>(address), lent);
}

// Copies the text so that the returned pointer stays valid while the owner lives. Without an owner
// the caller's own pointer comes back and lasts only as long as its source.
const char* KeepText(RKObject* owner, std::string_view text)
{
    if (!owner || !text.data())
        return text.data();
    struct Kept {
        ObjRef<RKObject> owner;
        std::string text;
    };
    // A deque, because adding at the back and removing at the front leave the other elements, and
    // so the pointers handed out, in place.
    static std::deque<Kept> keptTexts;
    // Only the front is checked: the text of a dead owner waits until those before it have gone.
    while (!keptTexts.empty() && keptTexts.front().owner.IsGone())
        keptTexts.pop_front();
    return keptTexts.emplace_back(owner, std::string(text)).text.c_str();
}

// Does nothing for an address that has no fitting entry, so a second call after the entry has gone
// is harmless.
void Destroy(void* address, const NiRTTI& type)
{
    const NiRTTI* living = LivingAddresses::Find(address);
    if (!living || !living->IsKindOf(type)) // it has gone, or is a part of something else
        return;
    if (type.IsKindOf(RKObject::ms_RTTI)) {
        static_cast<RKObject*>(address)->RequestDestroy();
        return;
    }
    const ScriptClass* table = nullptr; // that of its own class, not of the base as which the script holds it
    for (; living && !table; living = living->base)
        table = ScriptClasses::FindTable(*living);
    if (!table || !table->destroy)
        return;
    // A null `classOf` marks a class that manages its own entry. Otherwise the entry goes before
    // the object, so that no lookup finds freed memory.
    if (table->classOf)
        LivingAddresses::Remove(address);
    lentAddresses.Remove(reinterpret_cast<std::uintptr_t>(address)); // a value that a load has made was lent first
    table->destroy(address);
}

// Deletes two kinds of things: objects whose class is flagged DIES_WITH_SHADOW, and lent single
// cells. Other pointers, null included, are left alone without an error.
void DeleteBuffer(PyObject* object)
{
    void* address = nullptr;
    if (!ToPointer(object, nullptr, address)) {
        PyErr_SetString(PyExc_TypeError, "Expected a pointer");
        PyEmbed_CheckError();
        return;
    }
    const NiRTTI* living = address ? LivingAddresses::Find(address) : nullptr;
    if (const ScriptClass* table = living ? ScriptClasses::FindTable(*living) : nullptr;
        table && table->classOf && (table->flags & DIES_WITH_SHADOW)) {
        // Ownership is given up first, so that ShadowDealloc does not try to destroy the object
        // again.
        if (IsShadow(object))
            reinterpret_cast<ScriptShadow*>(object)->owned = false;
        Destroy(address, *living);
    } else if (const Lent* lent = lentAddresses.Find(reinterpret_cast<std::uintptr_t>(address));
               lent && std::find(std::begin(cellTypes), std::end(cellTypes), lent->type) != std::end(cellTypes)) {
        lentAddresses.Remove(reinterpret_cast<std::uintptr_t>(address));
        // Requires that each type in `cellTypes` was allocated as one std::int64_t with `new`.
        delete static_cast<std::int64_t*>(address);
    }
}

} // namespace Shadows
