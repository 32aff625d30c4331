#pragma once

#include "framework/events/RKEvent.h"
#include "network/listing/ServerRecord.h"

// Names a game that can be joined. The server's record is neither saved nor sent.
class ServerListEvent : public RKEvent {
    RK_CLASS(ServerListEvent, RKEvent, CT_SERVER_LIST_EVENT, Creatable{})
    using RKEvent::RKEvent;

    ServerRecord* GetServer() const { return server; }
    void SetServer(ServerRecord* newServer) { server = newServer; }

    void Fields(Record& record) override;

private:
    NiPointer<ServerRecord> server;
};
