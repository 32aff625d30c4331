// The transfer of the match's scripts to a joining player. Each file is one message, sent when the last is confirmed.

#include "match/NetFile.h"
#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "match/lobby/MultiplayerWindow.h"
#include "network/PeerMessage.h"
#include "network/RKNetwork.h"
#include "platform/Socket.h"
#include "platform/files/File.h"
#include "platform/files/Path.h"
#include "screens/OptionTexts.h"
#include "screens/dialogs/PlayerQuestion.h"
#include "script/PyEmbed_Import.h"

#include <algorithm>

// The network refuses it, because it has too many fragments, well before it would be cut.
constexpr std::int32_t LARGEST_FILE_MESSAGE = 0x20000;

// The module in a file that a host has named. Empty when it lies elsewhere than the match's scripts do.
static std::string GetMatchModule(std::string_view path)
{
    constexpr std::string_view folder = "Scripts/Multiplayer/", ending = ".pyc";
    if (!SameFileName(path.substr(0, folder.size()), folder) || !path.ends_with(ending))
        return "";
    std::string module = "Multiplayer/" + std::string(path.substr(folder.size()));
    module.resize(module.size() - ending.size());
    const auto isNameOrSlash = [](char c) {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_' || c == '/';
    };
    if (!std::ranges::all_of(module, isNameOrSlash))
        return "";
    std::ranges::replace(module, '/', '.');
    return module;
}

static bool SendScriptFile(std::int32_t netID, const std::string& path)
{
    const std::optional<std::string> contents = ReadFile(path);
    const auto write = [&](RKFileStream& stream) {
        PeerMessage::WriteText(stream, path);
        stream.Write(contents->data(), static_cast<std::int32_t>(contents->size()));
    };
    return contents && PeerMessage::SendTo(netID, PeerMessage::Make<LARGEST_FILE_MESSAGE>(FILE_MESSAGE, write));
}

// Skips the files that cannot be read or sent.
void NetFile::SendNextFile(std::int32_t netID)
{
    Exchange* const exchange = FindExchange(netID, Exchange::SENDING);
    if (!exchange)
        return;
    while (!exchange->files.empty()) {
        const bool isSent = SendScriptFile(netID, exchange->files.front());
        exchange->files.pop_front();
        if (isSent)
            return;
    }
    exchanges.erase(netID);
    PeerMessage::SendTo(netID, PeerMessage::Make(SEND_FILE_COMPLETED_MESSAGE));
    Report(ET_CHECKSUM_COMPLETE, netID);
}

// -- The client -------------------------------------------------------------------------------------------------------

// A file that is refused is confirmed all the same, so that the transfer goes on.
void NetFile::ProcessFileMessage(const RKMessage& message)
{
    constexpr std::size_t mostBytes = 8 << 20;

    PeerMessage::Reader stream(message);
    const std::string path = stream.ReadText(), module = GetMatchModule(path);
    receivedBytes += message.GetData().size();
    if (receivedBytes > mostBytes) {
        RKNetwork::GetCurrent()->Disconnect();
        return;
    }
    if (!module.empty()) {
        received[module] = stream.ReadCharacters(stream.BytesLeft());
        MultiplayerWindow::ShowStatus("Receiving File", path);
    }
    PeerMessage::Send(PeerMessage::Make(FILE_RECEIVED_ACK_MESSAGE));
}

static RKString GetWarning(const std::map<std::string, std::string>& modules, std::uint32_t hostAddress)
{
    constexpr std::size_t longestList = 150; // the host chooses the names, and must not push the warning out of view

    std::string names;
    for (const auto& [module, code] : modules)
        names += (names.empty() ? "" : ", ") + module.substr(module.find('.') + 1);
    if (names.size() > longestList)
        names.replace(longestList, names.npos, "...");
    RKString text = GetOptionText("Receive File Warning");
    text.ReplacePlaceholder(DottedAddress(hostAddress));
    text.ReplacePlaceholder(names);
    return text;
}

void NetFile::BeginMatch(std::function<void()> createGame)
{
    ownCheck = OwnCheck::OVER; // no file is added to those that he accepts
    if (received.empty())
        return createGame();

    const ObjRef<RKNetwork> network = RKNetwork::GetCurrent();
    const auto isDisconnected = [network] { return !network || !network->IsOpen(); };
    const auto answer = [self = ObjRef<NetFile>(this), isDisconnected, createGame](bool isAccepted) {
        if (!self || isDisconnected()) // the lobby says why
            return;
        if (isAccepted) {
            PyEmbed_ReceiveModules(std::exchange(self->received, {}));
            createGame();
        } else if (MultiplayerWindow* const lobby = MultiplayerWindow::Find()) {
            g_kEventManager.DispatchEvent(NewEvent(ET_CANCEL_CONNECT, nullptr, lobby));
        }
    };
    const RKNetPlayer* const host = network->GetPlayerList().GetPlayer(RKNetwork::RKNETWORK_HOST_ID);
    PlayerQuestion::Ask(GetWarning(received, host ? host->GetNetAddress() : 0), "Accept Files", answer, isDisconnected);
}
