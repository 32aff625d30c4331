#pragma once

#include "world/objects/ObjectClass.h"

#include <vector>

class ScriptWriter;

// A sky object behind everything else in a set, such as a distant cloud. It follows the camera's position.
//
// All backdrops of the game, in sets or not, are in one list, which gives their draw order and their order in the
// generated script.
class Backdrop : public ObjectClass {
    RK_CLASS(Backdrop, ObjectClass, CT_BACKDROP, Creatable{}, OwnHandlers{}, ClassFlags{KEPT_IN_CLASS_LISTS})

    explicit Backdrop(std::int32_t id = 0);
    ~Backdrop() override;

    const char* GetModelName() const { return modelName.Get(); }
    void SetModelName(const char* name); // of a model file; one that there is not leaves no model

    // -- The list of all ----------------------------------------------------------------------------------------------
    static const std::vector<Backdrop*>& GetDrawOrderList() { return drawOrder; }
    static Backdrop* FindByName(const char* name); // the first of that name
    // Swaps with its neighbour in the set and in the list; no effect outside a set.
    void MoveEarlierInDrawOrder();
    void MoveLaterInDrawOrder();
    static void MoveAllToSet(SetClass& set);
    static void RemoveAllFromSets(const SetClass* only = nullptr);
    static void DeleteAll(); // when a game ends

    // -- The script that builds them again ----------------------------------------------------------------------------
    // `LoadBackdrops(pSet)` with all backdrops, or those of a set. False when one of them cannot be built again: what
    // stands there so far is then no use.
    static bool WriteBackdropsFile(ScriptWriter& script) { return WriteBackdrops(script, nullptr); }
    static bool WriteBackdropsForSet(const SetClass& set, ScriptWriter& script) { return WriteBackdrops(script, &set); }

    void Fields(Record& record) override;

protected:
    void EnterScene(SetClass& set) override;

    virtual const char* GetScriptLabel() const { return "Backdrop"; }
    virtual bool WriteScriptBody(ScriptWriter& script) const;
    virtual const char* GetScriptEndLabel() const { return "Backdrop"; }

private:
    static bool WriteBackdrops(ScriptWriter& script, const SetClass* set);
    static bool SortByChildSlots();
    void PrepareModel();

    static inline std::vector<Backdrop*> drawOrder;

    OptionalText modelName;
};
