// The comparison of a joining player's compiled scripts with the host's.

#include "match/NetFile.h"
#include "app/VeldanApp.h"
#include "framework/EventTypes.h"
#include "framework/ProgramConstants.h"
#include "framework/RKDirectoryNode.h"
#include "framework/texts/StringHash32.h"
#include "match/FolderDigest.h"
#include "match/lobby/MultiplayerWindow.h"
#include "network/PeerMessage.h"
#include "network/RKNetwork.h"
#include "platform/files/Folder.h"
#include "platform/files/Path.h"

namespace {

struct ChecksumRequest {
    std::uint8_t index;
    std::string_view folder, pattern;
    bool recurse;
};

} // namespace

// The system folders come first and are asked for in this order; the multiplayer folder must stay
// last, because MULTIPLAYER_REQUEST is taken from the array's size. An exchange stores the
// position in this table, while the wire carries the index field: the last entry has position 4
// but index 0xFF. Index 0 has a second meaning, as it makes the client compile its scripts and add
// its version hash.
constexpr ChecksumRequest CHECKSUM_REQUESTS[] = {
    {0, "scripts/", "App.pyc", false},
    {1, "scripts/", "Autoexec.pyc", false},
    {2, "scripts/ships", "*.pyc", true},
    {3, "scripts/mainmenu", "*.pyc", false},
    {0xFF, "Scripts/Multiplayer", "*.pyc", true},
};
constexpr std::size_t MULTIPLAYER_REQUEST = std::size(CHECKSUM_REQUESTS) - 1;

static void SendChecksumRequest(std::int32_t netID, const ChecksumRequest& request)
{
    // ProcessDoChecksumMessage reads these fields in the same order.
    PeerMessage::SendTo(netID, PeerMessage::Make(DO_CHECKSUM_MESSAGE, [&](RKFileStream& stream) {
                            stream.WriteByte(request.index);
                            PeerMessage::WriteText(stream, request.folder);
                            PeerMessage::WriteText(stream, request.pattern);
                            stream.WriteBool(request.recurse);
                        }));
}

// Nothing for a missing folder. A host learns nothing about files outside the script folder.
static std::optional<FolderDigest> ScanFolder(const ChecksumRequest& request)
{
    // Both sides scan through this function, and on a client the folder is the one that the host
    // has named. "scripts/ships" gives the top folder "scripts", and a name without a slash is
    // compared whole.
    const std::string_view top = request.folder.substr(0, request.folder.find('/'));
    if (!IsInsideGameFolder(request.folder) || !SameFileName(top, "Scripts") || !FolderExists(request.folder))
        return std::nullopt;
    RKDirectoryNode tree;
    tree.ReadFolder(request.folder, request.pattern, request.recurse);
    return FolderDigest::Of(tree);
}

static std::int32_t GetVersionHash() { return static_cast<std::int32_t>(StringHash32(GAME_VERSION)); }

// -- The host ---------------------------------------------------------------------------------------------------------

bool NetFile::StartChecksums(std::int32_t netID)
{
    // An entry that already exists is left as it is, so a check under way is not started over.
    if (!exchanges.try_emplace(netID).second)
        return false;
    SendChecksumRequest(netID, CHECKSUM_REQUESTS[0]);
    return true;
}

bool NetFile::RequestMultiplayerChecksum(std::int32_t netID)
{
    // The entry is then replaced, which puts the stage back to ASKING with the multiplayer request
    // open. Without that, ProcessChecksumMessage would ignore the answer.
    Exchange* const exchange = FindExchange(netID, Exchange::SYSTEM_PASSED);
    if (!exchange)
        return false;
    *exchange = {.request = MULTIPLAYER_REQUEST};
    SendChecksumRequest(netID, CHECKSUM_REQUESTS[MULTIPLAYER_REQUEST]);
    return true;
}

void NetFile::ProcessChecksumMessage(const RKMessage& message)
{
    const std::int32_t netID = message.fromID;
    PeerMessage::Reader stream(message);
    Exchange* const exchange = FindExchange(netID, Exchange::ASKING);
    // Only the answer to the open request counts. A late or repeated one carries another index, or
    // finds the exchange in another stage.
    if (!exchange || stream.Eof() || stream.ReadByte() != CHECKSUM_REQUESTS[exchange->request].index)
        return;
    const ChecksumRequest& request = CHECKSUM_REQUESTS[exchange->request];
    // The version hash is in the stream for index 0 only. The test of the index comes first so
    // that no integer is taken from the other answers, whose next field is the folder's hash.
    if (request.index == 0 && stream.ReadInt() != GetVersionHash())
        return SendChecksumFailure(netID, VERSION_DIFFERENT, GAME_VERSION);

    FolderDigest theirs{static_cast<std::uint32_t>(stream.ReadInt())};
    theirs.Read(stream);
    const std::optional<FolderDigest> ours = ScanFolder(request);
    // A player without the folder sends a hash that does not match, which ends up here as false,
    // as does an answer that breaks off.
    const bool hasFolder = ours && !stream.GetError() && theirs.nameHash == ours->nameHash;
    const bool isSystemFolder = exchange->request != MULTIPLAYER_REQUEST;
    // A folder that the host itself lacks fails any request. One that only the player lacks is
    // fatal for a system folder, but below Scripts/Multiplayer it is compared as empty, so that
    // its files are sent to him.
    if (!ours || (isSystemFolder && !hasFolder))
        return SendChecksumFailure(netID, SYSTEM_CHECKSUM_FAILED, NormalPath(request.folder));

    std::vector<std::string> paths;
    // When the check is skipped, paths stays empty: system folders pass and no files are sent.
    if (const VeldanApp* const app = VeldanApp::GetApp(); !app || !app->IsChecksumSkipped())
        ours->FindDifferences(hasFolder ? theirs : FolderDigest(), !isSystemFolder, paths);
    if (!isSystemFolder) {
        *exchange = {.stage = Exchange::SENDING, .files = {paths.begin(), paths.end()}};
        // This is right for an empty list too, as SendNextFile then reports completion at once. It
        // may erase the entry, so exchange must not be used after it.
        SendNextFile(netID);
    } else if (!paths.empty()) {
        // Only the first difference is named to the player.
        SendChecksumFailure(netID, SYSTEM_CHECKSUM_FAILED, paths.front());
    } else if (++exchange->request < MULTIPLAYER_REQUEST) {
        SendChecksumRequest(netID, CHECKSUM_REQUESTS[exchange->request]);
    } else {
        // After the answer for position 3 the request has risen to 4, which is
        // MULTIPLAYER_REQUEST. The exchange now rests until RequestMultiplayerChecksum is called.
        exchange->stage = Exchange::SYSTEM_PASSED;
        Report(ET_SYSTEM_CHECKSUM_COMPLETE, netID);
    }
}

void NetFile::SendChecksumFailure(std::int32_t netID, std::uint8_t opcode, std::string_view text)
{
    // The entry goes first, so text must not point into it. From here on further answers from this
    // player find no exchange.
    exchanges.erase(netID);
    Report(ET_SYSTEM_CHECKSUM_FAILED, netID);
    PeerMessage::SendTo(
        netID, PeerMessage::Make(opcode, [text](RKFileStream& stream) { PeerMessage::WriteText(stream, text); }));
}

// -- The client -------------------------------------------------------------------------------------------------------

void NetFile::ProcessDoChecksumMessage(const RKMessage& message)
{
    constexpr std::int32_t largestAnswer = 0x20000;
    constexpr int mostRequests = 20; // to read so many files takes time; an honest host sends a few

    // Counted before the request is read, so unreadable ones count as well. The 21st ends the
    // connection.
    if (++requests > mostRequests) {
        RKNetwork::GetCurrent()->Disconnect();
        return;
    }
    PeerMessage::Reader request(message);
    const std::uint8_t index = request.ReadByte();
    const std::string folder = request.ReadText(), pattern = request.ReadText();
    const bool recurse = request.ReadBool();
    if (request.GetError())
        return;
    // From here on ReceiveMessageHandler lets files through.
    ownCheck = OwnCheck::RUNNING;
    // The host asks for index 0 first, so the compiled files are up to date before the first scan.
    if (index == 0)
        CompileScripts();

    const std::optional<FolderDigest> digest = ScanFolder({index, folder, pattern, recurse});
    // The order must match what ProcessChecksumMessage reads: index, version hash for index 0
    // only, hash of the folder's name, then the tree.
    PeerMessage::Send(PeerMessage::Make<largestAnswer>(CHECKSUM_MESSAGE, [&](RKFileStream& stream) {
        stream.WriteByte(index);
        if (index == 0)
            stream.WriteInt(GetVersionHash());
        // Without the folder: a name that cannot match, and no tree.
        stream.WriteInt(static_cast<std::int32_t>(digest ? digest->nameHash : StringHash32(folder) + 1));
        if (digest)
            digest->Write(stream);
    }));
    if (digest)
        MultiplayerWindow::ShowStatus("Server Found");
}

void NetFile::ProcessChecksumFailedMessage(const RKMessage& message)
{
    PeerMessage::Reader stream(message);
    const std::string text = stream.ReadText();
    if (stream.GetError())
        return;
    // The text is the host's version in the one case and the differing path or folder in the
    // other.
    MultiplayerWindow::ShowStatus(message.GetData()[0] == VERSION_DIFFERENT ? "VersionDifferent" : "SystemChecksumFail",
                                  text);
    RKNetwork& network = *RKNetwork::GetCurrent();
    // The reason has to be in place before the connection is closed.
    network.SetBootReason(CHECK_FAILED);
    network.Disconnect();
}
