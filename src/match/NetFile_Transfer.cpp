// The transfer of the match's scripts to a joining player. Each file is one message, sent when the last is confirmed.

#include "match/NetFile.h"
#include "framework/EventTypes.h"
#include "match/lobby/MultiplayerWindow.h"
#include "network/PeerMessage.h"
#include "network/RKMessageEvent.h"
#include "platform/files/File.h"
#include "platform/files/Folder.h"
#include "platform/files/Path.h"
#include "screens/dialogs/ModalDialogWindow.h"
#include "script/PyEmbed_Import.h"

namespace {

// The network refuses it, because it has too many fragments, well before it would be cut.
constexpr std::int32_t LARGEST_FILE_MESSAGE = 0x20000;

bool IsMatchScript(std::string_view path)
{
    constexpr std::string_view folder = "Scripts/Multiplayer/";
    return IsInsideGameFolder(path) && SameFileName(path.substr(0, folder.size()), folder) && path.ends_with(".pyc");
}

// Marks it as unchecked, so that the importer prefers it to the player's own source. See script/ScriptImporter.py.
bool StoreCompiledScript(const std::string& path, std::string contents)
{
    constexpr std::size_t flagsOffset = 4;
    constexpr std::string_view unchecked("\1\0\0\0", 4);

    if (contents.size() >= flagsOffset + unchecked.size())
        contents.replace(flagsOffset, unchecked.size(), unchecked);
    return CreateFolders(FolderOf(path)) &&
           (ReplaceFile(path, contents) || (SetFileReadOnly(path, false) && ReplaceFile(path, contents)));
}

bool SendScriptFile(std::int32_t netID, const std::string& path)
{
    const std::optional<std::string> contents = ReadFile(path);
    const auto write = [&](RKFileStream& stream) {
        PeerMessage::WriteText(stream, path);
        stream.Write(contents->data(), static_cast<std::int32_t>(contents->size()));
    };
    return contents && PeerMessage::SendTo(netID, PeerMessage::Make<LARGEST_FILE_MESSAGE>(FILE_MESSAGE, write));
}

} // namespace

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

void NetFile::AskForConsent(const RKMessage& firstFile)
{
    MultiplayerWindow* const lobby = MultiplayerWindow::Find();
    if (!lobby || consentEvent)
        return;
    auto* const consent = NewEvent<RKMessageEvent>(ET_NETWORK_MESSAGE_EVENT, nullptr, this);
    consent->SetMessage(firstFile.Copy());
    consentEvent = consent;
    ModalDialogWindow::Ask("Receive File Warning", {"OK", consent},
                           {"Cancel", NewEvent(ET_CANCEL_CONNECT, nullptr, lobby)});
}

// A file that is refused or cannot be written is confirmed all the same, so that the transfer goes on.
void NetFile::ProcessFileMessage(const RKMessage& message)
{
    PeerMessage::Reader stream(message);
    const std::string path = stream.ReadText();
    const bool isStored = IsMatchScript(path) && StoreCompiledScript(path, stream.ReadCharacters(stream.BytesLeft()));
    PeerMessage::Send(PeerMessage::Make(FILE_RECEIVED_ACK_MESSAGE));
    if (!isStored)
        return;
    MultiplayerWindow::ShowStatus("Receiving File", path);
    PyEmbed_ForgetFolders();
    PyEmbed_ReloadModule(ToModuleName(NormalPath(path)));
}
