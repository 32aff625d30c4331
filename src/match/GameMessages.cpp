/*
 * Decides which network messages this machine takes, and from whom. A table sorted by opcode holds
 * a rule for each known message. Accepting one means unwrapping it from its event, finding the
 * rule by its first byte and checking the sender against the rule, which differs between host and
 * client. The rest checks the names of mission and region modules, and marks the time in which
 * packets are processed.
 */
#include "match/GameMessages.h"

#include "framework/EventTypes.h"
#include "framework/LocalMachine.h"
#include "match/MultiplayerGame.h"
#include "network/RKMessageEvent.h"
#include "network/RKNetwork.h"

#include <algorithm>

namespace GameMessages {

using enum Rule::Sender;

// The host takes such a message too, but only under its own ID.
constexpr Rule FromHost(std::uint8_t opcode, std::int32_t eventType = Rule::ANY_TYPE)
{
    return {opcode, ITSELF, true, false, eventType};
}
// Only clients take it; the host refuses it even from itself.
static constexpr Rule ToJoiningPlayer(std::uint8_t opcode) { return {opcode, NOBODY, true}; }
// Clients refuse it, even when the host sends it.
constexpr Rule ToHost(std::uint8_t opcode, Rule::Sender from, std::int32_t eventType = Rule::ANY_TYPE)
{
    return {opcode, from, false, false, eventType};
}
// The host takes it from players that have passed the check, but not from itself.
static constexpr Rule BothWays(std::uint8_t opcode) { return {opcode, PLAYER, true}; }
constexpr Rule Relayed(std::uint8_t opcode, std::int32_t eventType = Rule::ANY_TYPE)
{
    return {opcode, PLAYER, true, true, eventType};
}
static constexpr Rule Order(std::uint8_t opcode, std::int32_t receivedAs)
{
    return {opcode, PLAYER, true, true, receivedAs, true};
}
// The rule is passed by value, so a limit can be put around the result of any helper above.
static constexpr Rule Limited(Rule rule, double perSecond, double most)
{
    rule.limit = RateLimit(perSecond, most);
    return rule;
}

constexpr Rule RULES[] = {
    FromHost(GAME_INITIALIZE_MESSAGE),
    FromHost(GAME_INITIALIZE_DONE_MESSAGE),
    Limited(BothWays(CREATE_OBJECT_MESSAGE), 0.5, 8),
    Limited(BothWays(CREATE_PLAYER_OBJECT_MESSAGE), 0.5, 4),
    Limited(FromHost(HOST_EVENT_MESSAGE, Rule::ANY_SCRIPT_TYPE), 20, 100),
    Order(START_FIRING_MESSAGE, ET_START_FIRING),
    Order(STOP_FIRING_MESSAGE, ET_STOP_FIRING),
    Order(STOP_FIRING_AT_TARGET_MESSAGE, ET_STOP_FIRING_AT_TARGET),
    Order(SUBSYSTEM_STATE_CHANGED_MESSAGE, ET_SUBSYSTEM_STATE_CHANGED),
    Order(ADD_TO_REPAIR_LIST_MESSAGE, ET_ADD_TO_REPAIR_LIST),
    Limited(Relayed(CLIENT_EVENT_MESSAGE, Rule::ANY_SCRIPT_TYPE), 20, 100),
    ToHost(CHANGED_TARGET_MESSAGE, PLAYER, ET_TARGET_WAS_CHANGED),
    Limited(Order(START_CLOAKING_MESSAGE, ET_START_CLOAKING), 0.5, 4),
    Limited(Order(STOP_CLOAKING_MESSAGE, ET_STOP_CLOAKING), 0.5, 4),
    Limited(Order(START_WARP_MESSAGE, ET_START_WARP), 0.5, 4),
    Relayed(REPAIR_LIST_PRIORITY_MESSAGE, ET_REPAIR_INCREASE_PRIORITY),
    Relayed(SET_PHASER_LEVEL_MESSAGE, ET_SET_PHASER_LEVEL),
    ToHost(SELF_DESTRUCT_REQUEST_MESSAGE, PLAYER),
    FromHost(DELETE_OBJECT_FROM_GAME_MESSAGE),
    Limited(BothWays(CLIENT_COLLISION_MESSAGE), 2, 8),
    FromHost(COLLISION_ENABLED_MESSAGE),
    FromHost(NEW_PLAYER_IN_GAME_MESSAGE),
    FromHost(DELETE_PLAYER_FROM_GAME_MESSAGE),
    Relayed(CREATE_TORP_MESSAGE),
    Relayed(CREATE_PULSE_MESSAGE),
    Order(TORPEDO_TYPE_CHANGED_MESSAGE, ET_NET_TORPEDO_TYPE_CHANGED),
    BothWays(SHIP_UPDATE_MESSAGE),
    FromHost(VERIFY_ENTER_SET_MESSAGE),
    ToHost(SEND_OBJECT_MESSAGE, PLAYER),
    FromHost(VERIFY_EXITED_WARP_MESSAGE),
    ToJoiningPlayer(DO_CHECKSUM_MESSAGE),
    ToHost(CHECKSUM_MESSAGE, JOINING_PLAYER),
    ToJoiningPlayer(SYSTEM_CHECKSUM_FAILED),
    ToJoiningPlayer(VERSION_DIFFERENT),
    ToJoiningPlayer(FILE_MESSAGE),
    ToHost(FILE_RECEIVED_ACK_MESSAGE, JOINING_PLAYER),
    ToJoiningPlayer(SEND_FILE_COMPLETED_MESSAGE),
    FromHost(DAMAGE_VOLUME_MESSAGE),
    ToHost(CLIENT_READY_MESSAGE, PLAYER),
};

// The lookup is a binary search, which would miss rows that are out of order. A new row must go
// where its opcode belongs.
static_assert(std::ranges::is_sorted(RULES, {}, &Rule::opcode));

static bool MaySend(const Rule& rule, std::int32_t senderID, const RKNetwork& network)
{
    const bool isFromHost = senderID == network.GetHostID();
    // A client listens to nobody but the host, whatever the rule says about players.
    if (!network.IsHost())
        return isFromHost && rule.clientTakes;
    if (isFromHost)
        return rule.hostTakesFrom == ITSELF;
    const MultiplayerGame* const game = MultiplayerGame::GetCurrent();
    // A joining player cannot have passed the check yet, so that rule asks for nothing more. The
    // other one needs a current game that confirms the sender.
    return rule.hostTakesFrom == JOINING_PLAYER ||
           (rule.hostTakesFrom == PLAYER && game && game->HasPassedCheck(senderID));
}

// The package must end in a dot. Below "Systems.", the name "Systems.Alpha.Alpha1" leaves
// "Alpha1.Alpha1", which is split at its first dot into two valid parts. "Systems.Alpha" leaves no
// dot and fails, and a third part fails because its dot is no identifier character.
static bool IsTwoIdentifiersBelow(std::string_view package, std::string_view module)
{
    const auto isIdentifier = [](std::string_view part) {
        return !part.empty() && std::ranges::all_of(part, [](char c) {
            return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_';
        });
    };
    if (!module.starts_with(package))
        return false;
    module.remove_prefix(package.size());
    const std::size_t dot = module.find('.');
    return dot != module.npos && isIdentifier(module.substr(0, dot)) && isIdentifier(module.substr(dot + 1));
}

const Rule* FindRule(std::uint8_t opcode)
{
    // The search gives the first row that is not below the opcode. That may be a higher opcode or
    // the end of the table, so both are ruled out.
    const Rule* const found = std::ranges::lower_bound(RULES, opcode, {}, &Rule::opcode);
    return found != std::end(RULES) && found->opcode == opcode ? found : nullptr;
}

// Taken from the table, so that a new rule for joining players is included by itself.
std::vector<std::uint8_t> GetOpcodesOfJoiningPlayers()
{
    std::vector<std::uint8_t> opcodes;
    for (const Rule& rule : RULES)
        if (rule.hostTakesFrom == JOINING_PLAYER)
            opcodes.push_back(rule.opcode);
    return opcodes;
}

const RKMessage* Accept(RKEvent* event)
{
    const RKNetwork* const network = RKNetwork::GetCurrent();
    const auto* const delivery = Cast<RKMessageEvent>(event);
    const RKMessage* const message = delivery ? delivery->GetMessage() : nullptr;
    // The event is used only after the message is known to exist, which proves that the event does
    // too. Empty data is refused here because the opcode is read from byte 0 next.
    if (!network || !message || event->GetDestination() != network || message->GetType() != RKMESSAGE_STANDARD ||
        message->GetData().empty())
        return nullptr;
    const Rule* const rule = FindRule(message->GetData()[0]);
    return rule && MaySend(*rule, message->fromID, *network) ? message : nullptr;
}

bool IsMissionName(std::string_view module) { return IsTwoIdentifiersBelow("Multiplayer.Episode.", module); }
bool IsRegionName(std::string_view module)
{
    // "Systems.Alpha.Alpha1" is a region, but "Systems.Alpha.Alpha1_S" is not.
    return IsTwoIdentifiersBelow("Systems.", module) && !module.ends_with("_S");
}

// The earlier state is kept and put back at the end, so an inner scope does not end the processing
// of an outer one.
ProcessingScope::ProcessingScope() : wasProcessing(localMachine.IsProcessingPackets())
{
    localMachine.SetProcessingPackets(true);
}

ProcessingScope::~ProcessingScope() { localMachine.SetProcessingPackets(wasProcessing); }

} // namespace GameMessages
