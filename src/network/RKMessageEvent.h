#pragma once

#include "framework/events/RKEvent.h"
#include "network/RKMessage.h"

// Brings a message that came over the network, and owns it. Who needs it longer than his handler runs copies it.
class RKMessageEvent : public RKEvent {
    RK_CLASS(RKMessageEvent, RKEvent, CT_MESSAGE_EVENT, Creatable{})
    using RKEvent::RKEvent;

    RKMessage* GetMessage() const { return carried.message.get(); } // null for none
    void SetMessage(std::unique_ptr<RKMessage> message) { carried.message = std::move(message); }

    void Fields(Record& record) override;

private:
    struct Carried {
        Carried() = default;
        Carried& operator=(const Carried& other)
        {
            message = other.message ? other.message->Copy() : nullptr;
            return *this;
        }
        std::unique_ptr<RKMessage> message;
    };
    Carried carried;
};
