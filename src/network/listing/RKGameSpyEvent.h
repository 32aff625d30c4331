#pragma once

#include "framework/events/RKEvent.h"
#include "framework/texts/OptionalText.h"
#include "platform/Socket.h"

// A server query has arrived at the game's port. The text is untrusted.
class RKGameSpyEvent : public RKEvent {
    RK_CLASS(RKGameSpyEvent, RKEvent, CT_GAMESPY_EVENT, Creatable{})
    using RKEvent::RKEvent;

    const char* GetQuery() const { return query.Get(); }
    const std::optional<SocketAddress>& GetSender() const { return sender; }
    void SetQuery(const char* text, const SocketAddress& from)
    {
        query = text;
        sender = from;
    }

    void Fields(Record& record) override;

private:
    OptionalText query;
    std::optional<SocketAddress> sender; // goes into no stream
};
