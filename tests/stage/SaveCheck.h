#pragma once

#include "framework/objects/SaveObserver.h"

#include <map>
#include <set>
#include <string>
#include <vector>

// Watches one save, from its construction on, and names what would not come back from the file: a reference to an
// object that no record holds, and a record of a class that a load cannot create. The stage runs it for every save of
// every scenario, so such a mistake shows in the scenario that introduces it and not in a player's load.
class SaveCheck : public SaveObserver {
public:
    SaveCheck() { current = this; }
    ~SaveCheck() override { current = nullptr; }

    std::set<std::string> GetFaults() const; // one sentence for each

    struct Section {
        std::string name;
        std::int32_t start; // bytes from the start of the file
    };
    const std::vector<Section>& GetSections() const { return sections; }

private:
    void BeginSection(const char* name, std::int32_t position) override { sections.push_back({name, position}); }
    void BeginRecord(const RKObject& object) override;
    void EndRecord() override { openRecords.pop_back(); }
    void NoteReference(const RKObject& target) override;

    std::string DescribeWriter() const;

    std::vector<Section> sections;
    std::vector<const RKObject*> openRecords; // the innermost one last
    std::set<std::int32_t> recorded;
    std::multimap<std::int32_t, std::string> references; // the target's ID, and the fault if it is never recorded
    std::set<std::string> faults;
};
