#pragma once

#include "framework/events/RKEventHandlerObject.h"

class RKNetwork;

// A console chat on its own connection, independent of any match; without an address this machine is its host.
// Messages, joins and leaves appear in the console. The host relays each client's messages to the others.
class ChatObjectClass : public RKEventHandlerObject {
    RK_CLASS(ChatObjectClass, RKEventHandlerObject, CT_CHAT_OBJECT, OwnHandlers{})

    explicit ChatObjectClass(const char* address);
    ~ChatObjectClass() override;

    void Disconnect();
    bool IsChatObjectReady() const;
    void GetLocalIPAddress() const;         // into the console
    bool SendChatMessage(const char* text); // false if it is not connected

    static ClassHandlers Handlers();

private:
    void ReceiveMessageHandler(RKEvent* event);
    void ConnectHandler(RKEvent* event);
    void DisconnectHandler(RKEvent* event);
    void ListenToNetwork(bool on);

    ObjRef<RKNetwork> network;
    bool isWaiting = true; // for the connection
};
