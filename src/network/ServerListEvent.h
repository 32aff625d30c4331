#pragma once

#include "framework/events/RKEvent.h"

class GServer;

// Tells of a game that can be joined. The server's record belongs to the list of servers; it is neither saved nor sent.
class ServerListEvent : public RKEvent {
    RK_CLASS(ServerListEvent, RKEvent, CT_SERVER_LIST_EVENT, Creatable{})
    using RKEvent::RKEvent;

    GServer* GetServer() const { return server; }
    void SetServer(GServer* newServer) { server = newServer; }

    void Fields(Record& record) override;

private:
    GServer* server = nullptr;
};
