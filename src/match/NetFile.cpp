/*
 * Receives the messages of the script check and passes each to the step that handles it, on host
 * and client alike. A client's side is guarded by ownCheck, which moves from AHEAD through RUNNING
 * to OVER and never back to AHEAD. The host's side is guarded by the stage of the player's entry
 * in exchanges, so an answer that comes out of turn finds no entry and is ignored. Results leave
 * as queued player events.
 */
#include "match/NetFile.h"

#include "app/campaign/Game.h"
#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "match/GameMessages.h"
#include "network/RKMessage.h"
#include "network/RKNetwork.h"
#include "network/RKPlayerEvent.h"
#include "platform/files/Folder.h"
#include "script/PyEmbed_Import.h"

#include <algorithm>

NetFile::NetFile()
{
    g_kEventManager.AddBroadcastHandler(ET_NETWORK_MESSAGE_EVENT, this, HandlerName<&NetFile::ReceiveMessageHandler>());
    g_kEventManager.AddBroadcastHandler(ET_NETWORK_DELETE_PLAYER, this, HandlerName<&NetFile::DeletePlayerHandler>());
}

// Modules received from a host last no longer than this object.
NetFile::~NetFile() { PyEmbed_DropReceivedModules(); }

ClassHandlers NetFile::Handlers()
{
    return {
        Unbound<&NetFile::ReceiveMessageHandler>("NetFile::ReceiveMessageHandler"),
        Unbound<&NetFile::DeletePlayerHandler>("NetFile::DeletePlayerHandler"),
    };
}

void NetFile::CompileScripts()
{
    PyEmbed_ImportModule("Autoexec");
    for (const std::string folder : {"Scripts/ships/", "Scripts/Systems/", "Scripts/Multiplayer/"})
        for (const std::string& file : ListFilesBelow(folder, "*.py"))
            PyEmbed_ImportModule(ToModuleName(folder + file));
}

// "Scripts/ships/Taper.py" holds ships.Taper.
std::string NetFile::ToModuleName(std::string_view path)
{
    // A path without a slash stays whole, because npos + 1 is 0.
    path.remove_prefix(path.find('/') + 1);
    std::string module(path.substr(0, path.find('.')));
    std::ranges::replace(module, '/', '.');
    return module;
}

NetFile::Exchange* NetFile::FindExchange(std::int32_t netID, Exchange::Stage stage)
{
    const auto found = exchanges.find(netID);
    return found != exchanges.end() && found->second.stage == stage ? &found->second : nullptr;
}

void NetFile::Report(std::int32_t eventType, std::int32_t netID)
{
    g_kEventManager.AddEvent(NewPlayerEvent(eventType, this, netID));
}

void NetFile::ReceiveMessageHandler(RKEvent* event)
{
    const GameMessages::ProcessingScope processing;
    const RKMessage* const message = GameMessages::Accept(event);
    if (!message)
        return;
    // While a game exists no check of this machine can start or go on, whatever the host sends.
    if (Game::GetCurrentGame())
        ownCheck = OwnCheck::OVER;
    switch (message->GetData()[0]) {
    case DO_CHECKSUM_MESSAGE:
        // AHEAD and RUNNING both pass, since the host asks several times in one check.
        if (ownCheck != OwnCheck::OVER)
            ProcessDoChecksumMessage(*message);
        return;
    case FILE_MESSAGE:
        // Files count only after a readable checksum request and before the completed message or
        // BeginMatch.
        if (ownCheck == OwnCheck::RUNNING)
            ProcessFileMessage(*message);
        return;
    case SEND_FILE_COMPLETED_MESSAGE:
        if (ownCheck == OwnCheck::RUNNING)
            ownCheck = OwnCheck::OVER;
        return;
    case CHECKSUM_MESSAGE: return ProcessChecksumMessage(*message);
    case SYSTEM_CHECKSUM_FAILED:
    case VERSION_DIFFERENT: return ProcessChecksumFailedMessage(*message);
    case FILE_RECEIVED_ACK_MESSAGE: return SendNextFile(message->fromID);
    default: return;
    }
}

void NetFile::DeletePlayerHandler(RKEvent* event)
{
    const auto* const departure = Cast<RKPlayerEvent>(event);
    // The entry must go with the player, or a later StartChecksums for the same net ID would be
    // refused.
    if (departure && event->GetDestination() == RKNetwork::GetCurrent())
        exchanges.erase(departure->GetPlayerID());
}
