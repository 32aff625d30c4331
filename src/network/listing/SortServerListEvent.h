#pragma once

#include "framework/events/RKEvent.h"
#include "framework/texts/OptionalText.h"

// Asks for another order of the list of servers.
class SortServerListEvent : public RKEvent {
    RK_CLASS(SortServerListEvent, RKEvent, CT_SORT_SERVER_LIST_EVENT, Creatable{})
    using RKEvent::RKEvent;

    const char* GetSortBy() const { return sortBy.Get(); } // the name of a server's property, or null
    void SetSortBy(const char* property) { sortBy = property; }
    bool IsStringField() const { return isStringField; } // else it sorts by number
    void SetStringField(bool on) { isStringField = on; }

    void Fields(Record& record) override; // messages carry none of these

private:
    OptionalText sortBy;
    bool isStringField = true;
};
