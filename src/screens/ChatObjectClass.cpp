/*
 * Runs a text chat over a network object of its own. The constructor subscribes to that object's
 * events and connects; from then on the handlers create the local player, print and relay
 * messages, and let go of the network when the connection ends. After that `network` is null, so
 * the public methods check it first. The network object is deleted through an event, not directly.
 */
#include "screens/ChatObjectClass.h"

#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "network/RKMessageEvent.h"
#include "network/RKWinsockNetwork.h"
#include "screens/ConsoleWindow.h"
#include "screens/TopWindow.h"
#include "ui/text/RKConsole.h"

#include <algorithm>

namespace chat {

// Without a top window or a console the line is dropped silently.
static void Print(const RKString& line)
{
    const TopWindow* top = TopWindow::GetTopWindow();
    const auto* window = Cast<ConsoleWindow>(top ? top->FindMainWindow(MWT_CONSOLE) : nullptr);
    if (RKConsole* console = window ? window->GetConsole() : nullptr)
        console->AddConsoleString(line);
}

static std::unique_ptr<RKMessage> NewLine(const std::string& text)
{
    auto message = std::make_unique<RKMessage>();
    // The closing zero is sent along, so "hi" takes 3 bytes. ReceiveMessageHandler looks for it to
    // find the end of the text.
    message->SetData(text.c_str(), text.size() + 1);
    return message;
}

static void DeleteLater(RKNetwork& network)
{
    RKEvent* const end = NewEvent(ET_DELETE_OBJECT_PUBLIC, nullptr, &network);
    end->SetNotSaved(true);
    g_kEventManager.AddEvent(end);
}

} // namespace chat

ChatObjectClass::ChatObjectClass(const char* address)
{
    network = new RKWinsockNetwork;
    // Subscribing comes before connecting, so that an event raised during Connect is not missed.
    ListenToNetwork(true);
    network->Connect(address);
}

ChatObjectClass::~ChatObjectClass()
{
    if (!network)
        return;
    // Once unsubscribed, DisconnectHandler cannot run for the Disconnect below. It would act on an
    // object that is being destroyed and request the deletion a second time.
    ListenToNetwork(false);
    network->Disconnect();
    chat::Print("Network connection closed.");
    chat::DeleteLater(*network);
}

void ChatObjectClass::ListenToNetwork(bool on)
{
    // Adding and removing use the same table, so the type, name and network given for removal
    // match those that were registered.
    const std::pair<std::int32_t, const char*> handlers[] = {
        {ET_NETWORK_MESSAGE_EVENT, HandlerName<&ChatObjectClass::ReceiveMessageHandler>()},
        {ET_NETWORK_CONNECT_EVENT, HandlerName<&ChatObjectClass::ConnectHandler>()},
        {ET_NETWORK_DISCONNECT_EVENT, HandlerName<&ChatObjectClass::DisconnectHandler>()},
    };
    for (const auto& [type, name] : handlers)
        if (on)
            g_kEventManager.AddBroadcastHandler(type, this, name, RKHandler::PROGRAM, network);
        else
            g_kEventManager.RemoveBroadcastHandler(type, this, name, network);
}

void ChatObjectClass::Disconnect()
{
    if (network)
        network->Disconnect();
}

bool ChatObjectClass::IsChatObjectReady() const
{
    return network && network->GetConnectStatus() == RKNETWORK_CONNECTED;
}

void ChatObjectClass::GetLocalIPAddress() const
{
    if (network)
        chat::Print(network->GetLocalIPAddress().value_or(""));
}

bool ChatObjectClass::SendChatMessage(const char* text)
{
    return IsChatObjectReady() && text &&
           network->SendRKMessage(RKNetwork::RKNETWORK_NULL_ID, chat::NewLine(text)) == RKNETWORK_OKAY;
}

// -- Network events ---------------------------------------------------------------------------------------------------

ClassHandlers ChatObjectClass::Handlers()
{
    return {
        Unbound<&ChatObjectClass::ReceiveMessageHandler>("ChatObjectClass :: ReceiveMessageHandler"),
        Unbound<&ChatObjectClass::ConnectHandler>("ChatObjectClass :: ConnectHandler"),
        Unbound<&ChatObjectClass::DisconnectHandler>("ChatObjectClass :: DisconnectHandler"),
    };
}

void ChatObjectClass::ReceiveMessageHandler(RKEvent* event)
{
    const auto* arrived = Cast<RKMessageEvent>(event);
    const RKMessage* message =
        arrived && event->IsFor(network, 0) && IsChatObjectReady() ? arrived->GetMessage() : nullptr;
    if (!message || message->GetType() != RKMESSAGE_STANDARD)
        return;
    const std::span<const std::uint8_t> data = message->GetData();
    // The text ends at the first zero, or at the end of the data if there is none, so an
    // unterminated message is not read beyond its bytes.
    const std::string text(data.begin(), std::ranges::find(data, 0));
    const RKNetPlayer* sender = network->GetPlayerList().GetPlayer(message->fromID);
    const std::string line = (sender ? sender->GetName().GetCString() : "Unknown") + ": " + text;
    chat::Print(line);
    // Clients stop here. The host goes on, but not with messages that it sent itself.
    if (!network->IsHost() || message->fromID == network->GetLocalID())
        return;
    for (const RKNetPlayer* player : network->GetPlayerList().GetPlayerList()) {
        const std::int32_t netID = player->GetNetID();
        // The sender is left out, as it knows its own text. The others get the finished line with
        // the sender's name in it.
        if (netID > RKNetwork::RKNETWORK_HOST_ID && netID != message->fromID && !player->isDisconnected)
            network->SendRKMessage(netID, chat::NewLine(line));
    }
}

void ChatObjectClass::ConnectHandler(RKEvent* event)
{
    // `isWaiting` lets the local player be created just once per connection, even if the event
    // comes again.
    if (!isWaiting || !event->IsFor(network, 0))
        return;
    network->CreateLocalPlayer(network->IsHost() ? "host" : "client");
    isWaiting = false;
    chat::Print("Network connection completed.");
}

void ChatObjectClass::DisconnectHandler(RKEvent* event)
{
    if (!event->IsFor(network, 0))
        return;
    isWaiting = true;
    chat::Print("Network connection closed.");
    // The deletion needs the object, so the pointer is cleared afterwards. With `network` null the
    // destructor neither disconnects nor asks for the deletion again.
    chat::DeleteLater(*network);
    network = nullptr;
}
