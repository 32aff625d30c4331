#pragma once

#include "framework/events/RKEvent.h"
#include "network/RKMessage.h"

// Delivers a received message, and owns it. A handler that needs the message later must copy it.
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
