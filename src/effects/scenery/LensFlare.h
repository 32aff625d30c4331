#pragma once

#include "effects/scenery/LensFlareNode.h"
#include "framework/objects/ClassTable.h"

#include <memory>

class Record;

// A row of glowing discs on the line from a bright source through the middle of the view. Scripts create one for a set,
// give it a source and elements, and call `Build`.
//
// All flares belong to one list and live until the mission ends, even in a set that outlives the mission. Those of a
// set that has gone are deleted with the next new one. Scripts cannot delete any.
class LensFlare {
public:
    static constexpr ClassRecord ms_RTTI{{"LensFlare", nullptr}};

    static LensFlare* Create(SetClass* set);
    ~LensFlare();
    LensFlare(const LensFlare&) = delete;
    LensFlare& operator=(const LensFlare&) = delete;
    bool IsOwned() const { return true; }

    void SetSource(const BaseObjectClass* object, FlareSource::Mode mode);
    void AddFlare(FlareElement element) { elements.push_back(std::move(element)); } // shows after the next `Build`
    void Build();                                                                   // nothing without a set

    // -- All flares ---------------------------------------------------------------------------------------------------
    static void DeleteAll() { flares.clear(); }
    static void AllFields(Record& record); // of those that have a set; the fix-up builds them

private:
    explicit LensFlare(SetClass* set_);
    void RemoveNode();
    void Fields(Record& record);

    ObjRef<SetClass> set;
    FlareSource source;
    std::vector<FlareElement> elements;
    NiPointer<LensFlareNode> node;
    float savedVisibility = 0; // of the node, between a load and its fix-up

    static inline std::vector<std::unique_ptr<LensFlare>> flares; // oldest first
};
