/*
 * Lets scripts build, read, split and inspect network messages, and attach them to events. A
 * message is owned either by the script or by the program: new, copied and parsed ones go out
 * through Give, and code that needs to keep one calls TakeMessage. Plain fields are bound through
 * a pair of templates, and the system messages share one table template cut to length by type.
 * AddMessageBindings registers them all.
 */
#include "bindings/network/ScriptHeldTables.h"
#include "framework/streams/RKBufferStream.h"
#include "network/RKMessageEvent.h"
#include "network/RKPlayerEvent.h"
#include "platform/Clock.h"
#include "script/binding/Bindings.h"

#include <algorithm>

namespace Bindings {

// Gives the caller a message of its own in either case. If the script owns this one, ownership
// moves and no copy is made; if something else does, such as an event that merely showed it, Take
// yields null and a copy is returned instead.
std::unique_ptr<RKMessage> TakeMessage(RKMessage& message)
{
    std::unique_ptr<RKMessage> taken = Take(message);
    // The move is needed because the other branch is a temporary: without it the conditional would
    // try to copy a unique_ptr, which does not compile.
    return taken ? std::move(taken) : message.Copy();
}

template <class Message> static Message* NewMessage() { return Give(std::make_unique<Message>()); }
static RKMessage* CopyMessage(const RKMessage& message) { return Give(message.Copy()); }

// FORM is a template argument so that each message form gets its own plain function to bind. The
// bytes are only viewed, not copied, on the way to the parser.
template <const MessageForm* FORM> static RKMessage* ReadMessage(std::string_view bytes)
{
    return Give(RKMessage::UnSerializeAs(*FORM, {reinterpret_cast<const std::uint8_t*>(bytes.data()), bytes.size()}));
}

static std::int32_t SerializeMessage(const RKMessage& message, std::span<std::uint8_t> to, std::int32_t size)
{
    // Negative sizes are raised to 0 before the cast, as -1 would otherwise turn into a huge
    // size_t. The buffer's length then caps the result, since first() must not go past the end.
    // For a 64-byte buffer, size 100 gives 64 and size -1 gives 0.
    return message.Serialize(to.first(std::min(to.size(), static_cast<std::size_t>(std::max(size, 0)))));
}

static void SetMessageData(RKMessage& message, std::string_view data, std::int32_t size)
{
    // Clamped in the same way: "hello" with size 3 stores "hel", with size 9 all five bytes, and
    // with a negative size none.
    message.SetData(data.data(), std::min(data.size(), static_cast<std::size_t>(std::max(size, 0))));
}

template <auto Field> static auto GetOf(const RKMessage& message) { return message.*Field; }
// Value defaults to the field's own type, so naming the field alone picks out one function whose
// address can be bound, and the script's argument is converted to exactly that type. Nothing else
// is checked or updated on a write.
template <auto Field, class Value = std::decay_t<decltype(std::declval<RKMessage&>().*Field)>>
static void SetOf(RKMessage& message, Value value)
{
    message.*Field = value;
}

// SetData and SetDataNoCopy run the same function, so scripts see no difference between them.
// Merge and OverrideOldPackets always answer false. IncrementNumRetries caps the count at
// INT32_MAX - 1 before adding 1, so it stops at INT32_MAX instead of overflowing.
constexpr ScriptFunction messageFunctions[] = {
    {"RKMESSAGE_SAME_BACKOFF", MessageForm::SAME},
    {"RKMESSAGE_LINEAR_BACKOFF", MessageForm::LINEAR},
    {"RKMESSAGE_DOUBLE_BACKOFF", MessageForm::DOUBLE},
    create<&NewMessage<RKMessage>>(),
    function<&NewMessage<RKMessage>>("Create"),
    method<&CopyMessage>("Copy"),
    method<&SerializeMessage>("Serialize"),
    function<&ReadMessage<&dataMessage>>("UnSerialize"),
    method<&RKMessage::GetBufferSpaceRequired>("GetBufferSpaceRequired"),
    method<+[](const RKMessage&, const RKMessage&) { return false; }>("Merge"),
    method<+[](const RKMessage&) { return false; }>("OverrideOldPackets"),
    method<+[](RKMessage& message, Receiver<std::int32_t> count, std::int32_t largest) {
        // Splitting uses up its input, so it works on a message of its own: the script's, or a
        // copy. Each part is given to the script as it is listed, which is why the list can hold
        // bare pointers.
        std::unique_ptr<RKMessage> whole = TakeMessage(message);
        std::vector<RKMessage*> parts;
        for (auto& part : RKMessage::BreakUp(whole, largest))
            parts.push_back(Give(std::move(part)));
        Give(std::move(whole)); // where it has too many
        count = static_cast<std::int32_t>(parts.size());
        return parts;
    }>("BreakUpMessage"),

    method<&SetMessageData>("SetData"),
    method<&SetMessageData>("SetDataNoCopy"),
    method<+[](RKMessage& message, const RKBufferStream& stream) { message.SetDataFromStream(stream); }>(
        "SetDataFromStream"),
    method<+[](const RKMessage& message, Receiver<std::int32_t> length) -> std::optional<std::string> {
        const std::span<const std::uint8_t> data = message.GetData();
        // Set before the test for empty data, so that the script reads a length of 0 along with
        // the missing text.
        length = static_cast<std::int32_t>(data.size());
        if (data.empty())
            return std::nullopt;
        // The text ends at the first zero byte, or at the end of the data if there is none, while
        // the length counts everything. The bytes 'a', 'b', 0, 'c' give "ab" and length 4.
        return std::string(data.begin(), std::ranges::find(data, 0));
    }>("GetData", nullptr),
    method<+[](const RKMessage& message) { return static_cast<std::int32_t>(message.GetData().size()); }>(
        "GetDataLength"),
    method<+[](const RKMessage& message) { return &message.GetBufferStream(); }>("GetBufferStream"),

    method<&SetOf<&RKMessage::isGuaranteed>>("SetGuaranteed"),
    method<&GetOf<&RKMessage::isGuaranteed>>("IsGuaranteed"),
    method<&SetOf<&RKMessage::isHighPriority>>("SetHighPriority"),
    method<&GetOf<&RKMessage::isHighPriority>>("IsHighPriority"),
    method<&SetOf<&RKMessage::isMultiPart>>("SetMultiPart"),
    method<&GetOf<&RKMessage::isMultiPart>>("IsMultiPart"),
    method<&SetOf<&RKMessage::isAggregate>>("SetAggregate"),
    method<&GetOf<&RKMessage::isAggregate>>("IsAggregate"),
    method<&SetOf<&RKMessage::fromID>>("SetFromID"),
    method<&GetOf<&RKMessage::fromID>>("GetFromID"),
    method<&SetOf<&RKMessage::fromAddress>>("SetFromAddress"),
    method<&GetOf<&RKMessage::fromAddress>>("GetFromAddress"),
    method<&SetOf<&RKMessage::toID>>("SetToID"),
    method<&GetOf<&RKMessage::toID>>("GetToID"),
    method<&SetOf<&RKMessage::sequenceNumber>>("SetSequenceNumber"),
    method<&GetOf<&RKMessage::sequenceNumber>>("GetSequenceNumber"),
    method<&SetOf<&RKMessage::part>>("SetMultiPartSequenceNumber"),
    method<&GetOf<&RKMessage::part>>("GetMultiPartSequenceNumber"),
    method<&SetOf<&RKMessage::parts>>("SetMultiPartCount"),
    method<&GetOf<&RKMessage::parts>>("GetMultiPartCount"),
    method<&SetOf<&RKMessage::backoffType>>("SetBackoffType"),
    method<&GetOf<&RKMessage::backoffType>>("GetBackoffType"),
    method<&SetOf<&RKMessage::firstResendTime>>("SetFirstResendTime"),
    method<&GetOf<&RKMessage::firstResendTime>>("GetFirstResendTime"),
    method<&SetOf<&RKMessage::backoffFactor>>("SetBackoffFactor"),
    method<&GetOf<&RKMessage::backoffFactor>>("GetBackoffFactor"),
    method<&SetOf<&RKMessage::backoffTime>>("SetBackoffTime"),
    method<&GetOf<&RKMessage::backoffTime>>("GetBackoffTime"),
    method<&SetOf<&RKMessage::timeStamp>>("SetTimeStamp"),
    method<&GetOf<&RKMessage::timeStamp>>("GetTimeStamp"),
    method<&SetOf<&RKMessage::firstSendTime>>("SetFirstSendTime"),
    method<&GetOf<&RKMessage::firstSendTime>>("GetFirstSendTime"),
    method<&RKMessage::SetNumRetries>("SetNumRetries"),
    method<&RKMessage::GetNumRetries>("GetNumRetries"),
    method<+[](RKMessage& message) { message.SetNumRetries(std::min(message.GetNumRetries(), INT32_MAX - 1) + 1); }>(
        "IncrementNumRetries"),
    method<+[](const RKMessage& message) { return message.IsReadyToResend(Clock::Seconds()); }>("ReadyToResend"),
};

// -- The network's own ------------------------------------------------------------------------------------------------

template <std::size_t TYPE>
constexpr ScriptFunction systemMessageFunctions[] = {
    create<&NewMessage<SystemMessage<TYPE>>>(),
    method<+[](const SystemMessage<TYPE>& message) { return CopyMessage(message); }>("Copy"),
    method<+[](const SystemMessage<TYPE>& message, std::span<std::uint8_t> to, std::int32_t size) {
        // The lambda requires the exact system message type as receiver, then forwards to the
        // function that all messages share.
        return SerializeMessage(message, to, size);
    }>("Serialize"),
    function<&ReadMessage<&systemMessages[TYPE]>>("UnSerialize"),
    method<+[](const SystemMessage<TYPE>& message) { return message.GetBufferSpaceRequired(); }>(
        "GetBufferSpaceRequired"),
    // Only acknowledgements and boot messages have these.
    method<+[](SystemMessage<TYPE>& message, std::int32_t value) {
        // Both kinds keep their value in the same field. An acknowledgement reduces it to a flag,
        // so 5 is stored as 1; a boot message stores the number unchanged.
        message.reason = TYPE == RKMESSAGE_ACKNOWLEDGE ? value != 0 : value;
    }>(TYPE == RKMESSAGE_ACKNOWLEDGE ? "SetSystemMessage" : "SetBootReason"),
    method<+[](const SystemMessage<TYPE>& message) { return message.reason; }>(
        TYPE == RKMESSAGE_ACKNOWLEDGE ? "IsSystemMessage" : "GetBootReason"),
};

template <std::size_t TYPE> static constexpr ScriptClass systemClass()
{
    constexpr bool hasMore = TYPE == RKMESSAGE_ACKNOWLEDGE || TYPE == RKMESSAGE_BOOT_PLAYER;
    // Relies on the table's order: constructor, Copy, Serialize, UnSerialize and
    // GetBufferSpaceRequired are the five common entries, and the setter and getter for reason
    // come last. An entry meant for every type must go before those two, and both counts must grow
    // with it; placed at the end, it would be cut off.
    return heldClass<SystemMessage<TYPE>>(std::span(systemMessageFunctions<TYPE>).first(hasMore ? 7 : 5));
}

// -- Events -----------------------------------------------------------------------------------------------------------

constexpr ScriptFunction messageEventFunctions[] = {
    create<+[] { return new RKMessageEvent; }>(),
    function<+[] { return new RKMessageEvent; }>("Create"),
    method<+[](RKMessageEvent& event, RKMessage* message) {
        // Passing back the message that the event already holds changes nothing, which spares it
        // from being replaced by a copy of itself. Null clears the event's message, and any other
        // is taken from the script or copied.
        if (!message || message != event.GetMessage())
            event.SetMessage(message ? TakeMessage(*message) : nullptr);
    }>("SetMessage"),
    method<+[](const RKMessageEvent& event) { return Show(event.GetMessage()); }>("GetMessage"),
};

constexpr ScriptFunction playerEventFunctions[] = {
    create<+[] { return new RKPlayerEvent; }>(),
    function<+[] { return new RKPlayerEvent; }>("Create"),
    method<&RKPlayerEvent::SetPlayerID>("SetPlayerID"),
    method<&RKPlayerEvent::GetPlayerID>("GetPlayerID"),
};

void AddMessageBindings()
{
    // Messages are registered as held classes, matching the Take and Give calls above, while the
    // two event classes use the ordinary form and are created with a bare new.
    AddClass(heldClass<RKMessage>(messageFunctions));
    AddClass(systemClass<RKMESSAGE_NAME_CHANGE>());
    AddClass(systemClass<RKMESSAGE_ACKNOWLEDGE>());
    AddClass(systemClass<RKMESSAGE_DONOTHING>());
    AddClass(systemClass<RKMESSAGE_CONNECT>());
    AddClass(systemClass<RKMESSAGE_BOOT_PLAYER>());
    AddClass(systemClass<RKMESSAGE_DISCONNECT>());
    AddClass(scriptClass<RKMessageEvent>(messageEventFunctions));
    AddClass(scriptClass<RKPlayerEvent>(playerEventFunctions));
}

} // namespace Bindings
