#pragma once

#include "framework/events/RKEventHandlerObject.h"

class RKNetwork;

// A chat on a connection of its own, which has nothing to do with a match: without an address this machine is its host.
// What is said, and who comes and goes, stands in the console. The host passes on what one client says to the others.
class ChatObjectClass : public RKEventHandlerObject {
    RK_CLASS(ChatObjectClass, RKEventHandlerObject, CT_CHAT_OBJECT, OwnHandlers{})

    explicit ChatObjectClass(const char* address);
    ~ChatObjectClass() override;

    void Disconnect();
    bool IsChatObjectReady() const;
    void GetLocalIPAddress() const;         // into the console
    bool SendChatMessage(const char* text); // false when nobody can hear it

    static ClassHandlers Handlers();

private:
    void ReceiveMessageHandler(RKEvent* event);
    void ConnectHandler(RKEvent* event);
    void DisconnectHandler(RKEvent* event);
    void ListenToNetwork(bool on);

    ObjRef<RKNetwork> network;
    bool isWaiting = true; // for the connection
};
