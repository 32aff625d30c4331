/*
 * Keeps all backdrops in one shared list, `drawOrder`, and uses it to find them, move them between
 * sets, delete them and write the script that rebuilds them. Construction appends to the list and
 * destruction erases from it, so it holds no dead pointers. What is really drawn first depends on
 * the order of the nodes under their parent, so a change of order has to touch both. After a load
 * the list is sorted again from the nodes.
 */
#include "world/scenery/Backdrop.h"

#include "framework/objects/Record.h"
#include "framework/texts/ScriptWriter.h"
#include "models/ModelTree.h"
#include "models/RKModelManager.h"
#include "platform/Format.h"
#include "world/placements/PlacementText.h"
#include "world/sets/SetClass.h"

#include <algorithm>

Backdrop::Backdrop(std::int32_t id) : ObjectClass(id)
{
    SetCollisionFlags(CFB_NO_COLLISIONS);
    BeScenery();
    drawOrder.push_back(this);
}

Backdrop::~Backdrop() { std::erase(drawOrder, this); }

void Backdrop::EnterScene(SetClass& set)
{
    NiNode* const root = set.GetBackdropRoot();
    root->AttachChild(GetNode()); // last, which is its position in the draw order
    root->SetHidden(false);
    root->Update(0);
}

// -- Model ------------------------------------------------------------------------------------------------------------

void Backdrop::SetModelName(const char* name)
{
    modelName = name;
    SetNiObject(g_kModelManager.CloneModel(modelName.Get()));
    // The manager may have no model to give, and then there is nothing to prepare.
    if (GetNiObject())
        PrepareModel();
}

// Drawn unsorted and without depth, so the order of the backdrops decides.
void Backdrop::PrepareModel()
{
    NiAVObject* const model = GetNiObject();
    RemovePropertyFromTree(model, NiProperty::Z_BUFFER);
    model->AttachProperty(new NiAlphaProperty);
    ForEachObject(model, [](NiAVObject& object) {
        if (auto* alpha = object.GetProperty<NiAlphaProperty>())
            alpha->SetNoSorting(true);
    });
    // Attached and removed properties take effect in the scene graph only after this call.
    model->UpdateProperties();
}

// -- The list of all --------------------------------------------------------------------------------------------------

Backdrop* Backdrop::FindByName(const char* name)
{
    // A string view must not be built from null, hence the substitute; the test of `name` in the
    // loop then keeps null from matching. Of several backdrops with one name, the first drawn is
    // found.
    const std::string_view wanted = name ? name : "";
    for (Backdrop* backdrop : drawOrder)
        if (name && backdrop->GetName() && backdrop->GetName() == wanted)
            return backdrop;
    return nullptr;
}

void Backdrop::MoveEarlierInDrawOrder()
{
    // Outside a set the node has no neighbours to change places with.
    if (!GetContainingSet())
        return;
    SetClass::MoveNodeEarlier(*this);
    // Repeats the node's move in the list, where the first entry stays put: moving C in A, B, C
    // gives A, C, B.
    const auto here = std::find(drawOrder.begin(), drawOrder.end(), this);
    if (here != drawOrder.begin())
        std::iter_swap(here, here - 1);
}

void Backdrop::MoveLaterInDrawOrder()
{
    if (!GetContainingSet())
        return;
    SetClass::MoveNodeLater(*this);
    const auto here = std::find(drawOrder.begin(), drawOrder.end(), this);
    // The constructor lists every backdrop, so `here` is never the end and may be advanced by one.
    if (here + 1 != drawOrder.end())
        std::iter_swap(here, here + 1);
}

void Backdrop::MoveAllToSet(SetClass& set)
{
    // Walks a copy, so changes to the list during the moves do not upset the loop. Going in list
    // order keeps the order of drawing, because a backdrop that enters a scene is attached last.
    for (Backdrop* backdrop : std::vector(drawOrder))
        if (backdrop->GetContainingSet() != &set) {
            if (backdrop->GetContainingSet())
                backdrop->GetContainingSet()->RemoveBackdropFromSet(backdrop);
            set.AddBackdropToSet(backdrop, backdrop->GetName());
        }
}

void Backdrop::RemoveAllFromSets(const SetClass* only)
{
    // Without a set in `only`, the backdrops of all sets are removed.
    for (Backdrop* backdrop : std::vector(drawOrder))
        if (SetClass* set = backdrop->GetContainingSet(); set && (!only || set == only))
            set->RemoveBackdropFromSet(backdrop);
}

void Backdrop::DeleteAll()
{
    RemoveAllFromSets();
    // Destroying a backdrop erases it from `drawOrder`, so the loop needs a list of its own. It
    // holds references rather than plain pointers, so one that has died in the meantime reads as
    // null and is skipped.
    for (Backdrop* backdrop : std::vector<ObjRef<Backdrop>>(drawOrder.begin(), drawOrder.end()))
        if (backdrop)
            backdrop->RequestDestroy();
}

// -- The script that builds them again --------------------------------------------------------------------------------

bool Backdrop::WriteBackdrops(ScriptWriter& script, const SetClass* set)
{
    script.Line("import App\n");
    script.Line("def LoadBackdrops(pSet):\n");
    script.Line("\t#Draw order is implicit. First object gets drawn first\n");
    bool isEmpty = true;
    for (const Backdrop* backdrop : drawOrder) {
        // A null set writes every backdrop, including those in no set.
        if (set && backdrop->GetContainingSet() != set)
            continue;
        isEmpty = false;
        const std::string name = ScriptWriter::Quote(backdrop->GetName());
        script.Line(Format("\t# %s %s", backdrop->GetScriptLabel(), name.c_str()));
        script.Line(Format("\tkThis = App.%s_Create()", backdrop->GetClassName()));
        // A failure ends the writing at once and leaves the function half written in the script,
        // so the caller has to heed the result.
        if (!backdrop->WriteScriptBody(script))
            return false;
        script.Line(Format("\tpSet.AddBackdropToSet(kThis,%s)", name.c_str()));
        script.Line("\tkThis.Update(0)");
        script.Line("\tkThis = None");
        script.Line(Format("\t# End %s %s\n", backdrop->GetScriptEndLabel(), name.c_str()));
    }
    // Python rejects a function whose body holds only comments.
    if (isEmpty)
        script.Line("\tpass");
    return true;
}

bool Backdrop::WriteScriptBody(ScriptWriter& script) const
{
    script.Line(Format("\tkThis.SetName(%s)", ScriptWriter::Quote(GetName()).c_str()));
    if (GetModelName())
        script.Line(Format("\tkThis.SetModelName(%s)", ScriptWriter::Quote(GetModelName()).c_str()));
    PlacementText::WriteTransform(script, *this);
    return true;
}

// -- Saved games ------------------------------------------------------------------------------------------------------

void Backdrop::Fields(Record& record)
{
    ObjectClass::Fields(record);
    record.TextOrNull(modelName);
    if (!record.IsLoading())
        return;
    // Only the model's name is saved, so the model is fetched again and prepared as for a new
    // backdrop.
    if (modelName)
        SetModelName(GetModelName());
    // Has to wait until loading is over, when the nodes hang under their parents again. Each
    // loaded backdrop asks for it, but sorting a sorted list changes nothing.
    AddPostLoadFunction(SortByChildSlots);
}

// The backdrops of a set come back in another order than that in which they are drawn.
bool Backdrop::SortByChildSlots()
{
    std::vector<const NiNode*> parents; // in the order of their first backdrops
    const auto placeOf = [&parents](const Backdrop* backdrop) {
        const NiNode* const parent = backdrop->GetNode()->GetParent();
        const auto known = std::find(parents.begin(), parents.end(), parent);
        // Taken before the push_back below, which may invalidate `known`. For a new parent it is
        // already the index that the parent is about to get.
        const auto group = known - parents.begin();
        if (known == parents.end())
            parents.push_back(parent);
        return std::pair(group, parent ? parent->FindSlot(backdrop->GetNode()) : 0);
    };
    // Numbers all parents before the sort, so that the keys do not change between comparisons.
    for (const Backdrop* backdrop : drawOrder)
        placeOf(backdrop);
    // Sorts by parent, then by slot. If A has slot 1 and C slot 0 under one parent and B slot 0
    // under another, then A, B, C with keys (0,1), (1,0), (0,0) becomes C, A, B. Backdrops without
    // a parent share one key and keep their order, as the sort is stable.
    std::stable_sort(drawOrder.begin(), drawOrder.end(),
                     [&placeOf](const Backdrop* a, const Backdrop* b) { return placeOf(a) < placeOf(b); });
    return true;
}
