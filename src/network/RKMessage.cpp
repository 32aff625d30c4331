/*
 * Converts messages to and from their wire format, splits large ones into fragments and works out
 * the wait before each resend. The MessageForm of a message decides which header fields exist, and
 * GetHeaderSize, Serialize and UnSerializeAs must agree on them, or lengths no longer match.
 * Payloads are immutable shared buffers seen through a start and a length, so BreakUp makes
 * fragments by moving that window without copying bytes. UnSerialize picks the form by the first
 * byte, and types outside the network's own go to a registered reader.
 */
#include "network/RKMessage.h"

#include "framework/streams/RKBufferStream.h"

#include <algorithm>
#include <cstring>
#include <utility>

namespace message_parts {

// Bits of the word behind the type. What is left below them is the length, header included.
constexpr int GUARANTEED = 0x8000, HIGH_PRIORITY = 0x4000, MULTI_PART = 0x2000;
// Only data messages have the multi-part bit, so their length gets 13 bits, up to 8191; in the
// other forms that bit belongs to the length, which reaches 16383.
static constexpr int LengthBits(const MessageForm& form)
{
    return (form.header == MessageForm::DATA ? MULTI_PART : HIGH_PRIORITY) - 1;
}
constexpr int ACK_MULTI_PART = 1, ACK_SYSTEM = 2;

static RKMessage::Reader readers[256]; // of the game's own types

template <std::size_t TYPE> static std::unique_ptr<RKMessage> Make() { return std::make_unique<SystemMessage<TYPE>>(); }
// Indexed by type, as `systemMessages` is, so both must list the types in the same order.
static constexpr std::unique_ptr<RKMessage> (*makers[])() = {&Make<0>, &Make<1>, &Make<2>,
                                                             &Make<3>, &Make<4>, &Make<5>};

static std::unique_ptr<RKMessage> New(const MessageForm& form)
{
    // Compares addresses, so callers have to pass `dataMessage` or an element of `systemMessages`
    // itself, not a copy.
    return &form == &dataMessage ? std::make_unique<RKMessage>() : makers[form.type]();
}

} // namespace message_parts

RKMessage::RKMessage(const MessageForm& form_)
    : backoffType(form_.backoff), firstResendTime(form_.firstResendTime), backoffFactor(form_.backoffFactor),
      isGuaranteed(form_.isUrgent), isHighPriority(form_.isUrgent), form(form_), type(form_.type)
{
    // A new acknowledgement refers to a system message until `reason` is set to 0.
    reason = form.header == MessageForm::ACK;
}

// -- Data -------------------------------------------------------------------------------------------------------------

void RKMessage::SetData(std::span<const std::uint8_t> bytes)
{
    std::shared_ptr<std::uint8_t[]> copy;
    if (!bytes.empty()) {
        copy = std::make_shared_for_overwrite<std::uint8_t[]>(bytes.size());
        std::copy(bytes.begin(), bytes.end(), copy.get());
    }
    SetDataNoCopy(std::move(copy), bytes.size());
}

void RKMessage::SetDataNoCopy(std::shared_ptr<const std::uint8_t[]> bytes, std::size_t size)
{
    data = std::move(bytes);
    start = 0;
    // Null data forces the length to 0, so an empty message needs no buffer and GetData gives an
    // empty span.
    length = data ? size : 0;
}

void RKMessage::SetDataFromStream(const RKBufferStream& stream)
{
    // A read past the end leaves the position behind the buffer.
    SetData(stream.GetBuffer(), static_cast<std::size_t>(std::clamp(stream.GetPos(), 0, stream.GetBufferSize())));
}

RKBufferStream& RKMessage::GetBufferStream() const
{
    static RKBufferStream stream;
    stream.Close();
    stream.OpenBuffer(static_cast<std::int32_t>(length));
    if (length)
        std::memcpy(stream.GetBuffer(), GetData().data(), length);
    return stream;
}

// -- On the wire ------------------------------------------------------------------------------------------------------

std::int32_t RKMessage::GetHeaderSize() const
{
    switch (form.header) {
    case MessageForm::BARE: return 1;
    case MessageForm::ACK: return isMultiPart ? 5 : 4;
    // Type and flag word take 3 bytes, the sequence number 2. The first fragment adds its index
    // and the count, later ones the index alone: 7 and 6 bytes when guaranteed.
    case MessageForm::DATA: return 3 + (isGuaranteed ? 2 : 0) + (isMultiPart ? part == 0 ? 2 : 1 : 0);
    default: return 3 + (isGuaranteed ? 2 : 0) + (form.header == MessageForm::WITH_REASON);
    }
}

std::int32_t RKMessage::Serialize(std::span<std::uint8_t> to) const
{
    using namespace message_parts;
    const std::int32_t size = GetBufferSpaceRequired();
    // The only bounds check: everything below writes without looking at the end of `to`.
    if (std::cmp_greater(size, to.size()))
        return 0;
    std::uint8_t* at = to.data();
    const auto add = [&](int byte) { *at++ = static_cast<std::uint8_t>(byte); };
    // Low byte first, as `nextWord` in UnSerializeAs expects.
    const auto addWord = [&](int word) { add(word), add(word >> 8); };
    add(type);
    if (form.header == MessageForm::BARE)
        return size;
    if (form.header == MessageForm::ACK) {
        addWord(sequenceNumber);
        add((isMultiPart ? ACK_MULTI_PART : 0) | (reason ? ACK_SYSTEM : 0));
        if (isMultiPart)
            add(part);
        return size;
    }
    const bool isData = form.header == MessageForm::DATA;
    // The length includes the header. An urgent system message with 4 bytes of data has 5 of
    // header, so the word is 0xC009: guaranteed, high priority, length 9.
    addWord((size & LengthBits(form)) | (isGuaranteed ? GUARANTEED : 0) | (isHighPriority ? HIGH_PRIORITY : 0) |
            (isData && isMultiPart ? MULTI_PART : 0));
    if (isGuaranteed)
        addWord(sequenceNumber);
    if (isData && isMultiPart) {
        add(part);
        if (part == 0)
            add(parts);
    }
    if (form.header == MessageForm::WITH_REASON)
        add(reason);
    if (length)
        std::memcpy(at, GetData().data(), length);
    return size;
}

std::unique_ptr<RKMessage> RKMessage::UnSerialize(std::span<const std::uint8_t> bytes)
{
    if (bytes.empty())
        return nullptr;
    if (bytes[0] < std::size(systemMessages))
        return UnSerializeAs(systemMessages[bytes[0]], bytes);
    if (bytes[0] == RKMESSAGE_STANDARD)
        return UnSerializeAs(dataMessage, bytes);
    const Reader reader = message_parts::readers[bytes[0]];
    std::unique_ptr<RKMessage> message = reader ? reader(bytes) : nullptr;
    // A registered reader's result is checked as well: a message that claims more bytes than came
    // is dropped.
    return message && std::cmp_less_equal(message->GetBufferSpaceRequired(), bytes.size()) ? std::move(message)
                                                                                           : nullptr;
}

std::unique_ptr<RKMessage> RKMessage::UnSerializeAs(const MessageForm& form, std::span<const std::uint8_t> bytes)
{
    using namespace message_parts;
    // Bytes behind the end count as 0: the length, which is checked below, tells that they were missing.
    std::size_t at = 1;
    const auto next = [&] { return at < bytes.size() ? bytes[at++] : (++at, 0); };
    const auto nextWord = [&] {
        // A statement of its own, because the operands of | have no fixed order and the low byte
        // must be read first.
        const int low = next();
        return low | next() << 8;
    };

    std::unique_ptr<RKMessage> message = New(form);
    std::size_t end = 0;
    if (form.header == MessageForm::ACK) {
        message->sequenceNumber = static_cast<std::uint16_t>(nextWord());
        const int flags = next();
        message->isMultiPart = flags & ACK_MULTI_PART;
        message->reason = (flags & ACK_SYSTEM) != 0;
        if (message->isMultiPart)
            message->part = static_cast<std::uint8_t>(next());
        end = at;
    } else if (form.header == MessageForm::BARE) {
        end = at;
    } else {
        const bool isData = form.header == MessageForm::DATA;
        const int word = nextWord();
        end = static_cast<std::size_t>(word & LengthBits(form));
        message->isGuaranteed = word & GUARANTEED;
        message->isHighPriority = word & HIGH_PRIORITY;
        // In other forms this bit is part of the length and must not be taken for a flag.
        message->isMultiPart = isData && word & MULTI_PART;
        if (message->isGuaranteed)
            message->sequenceNumber = static_cast<std::uint16_t>(nextWord());
        if (message->isMultiPart) {
            message->part = static_cast<std::uint8_t>(next());
            if (message->part == 0)
                message->parts = static_cast<std::uint8_t>(next());
        }
        if (form.header == MessageForm::WITH_REASON)
            message->reason = static_cast<std::int8_t>(next());
    }
    // A length shorter than the header would make the subtraction below wrap around: a guaranteed
    // system message claiming 4 bytes has already used 5. Bytes behind `end` are no error, as
    // another message may follow.
    if (end < at || end > bytes.size())
        return nullptr;
    message->SetData(bytes.subspan(at, end - at));
    return message;
}

void RKMessage::RegisterType(std::uint8_t type, Reader reader)
{
    if (type >= std::size(systemMessages) && type != RKMESSAGE_STANDARD)
        message_parts::readers[type] = reader;
}

std::vector<std::unique_ptr<RKMessage>> RKMessage::BreakUp(std::unique_ptr<RKMessage>& message, std::int32_t largest)
{
    constexpr std::int32_t HEADER = 6; // of a guaranteed part; the first has one byte more
    std::vector<std::unique_ptr<RKMessage>> broken;
    // At 7 bytes or less the first fragment would have no room for data, so the message is
    // returned whole, even if it is too large.
    if (message->GetBufferSpaceRequired() <= largest || message->form.header != MessageForm::DATA ||
        largest <= HEADER + 1) {
        broken.push_back(std::move(message));
        return broken;
    }
    const std::size_t size = message->length, most = static_cast<std::size_t>(largest - HEADER);
    // Rounded up. With 1000 bytes of data and `largest` 400, `most` is 394 and (1001 + 393) / 394
    // gives 3 fragments.
    const std::size_t count = (size + 1 + most - 1) / most; // as if the first one's byte were data
    // The count has to fit into one byte. Nothing has been changed yet, so the caller still has
    // its message intact.
    if (count > 255)
        return broken;
    message->isGuaranteed = message->isMultiPart = true;
    message->parts = static_cast<std::uint8_t>(count);
    broken.resize(count);
    // Backwards, because fragment 0 is the message itself: moving it first would leave nothing to
    // copy, and its window must stay whole until the copies are made.
    for (std::size_t i = count; i-- > 0;) {
        broken[i] = i ? message->Copy() : std::move(message);
        // The first fragment holds one byte less, so later ones start one earlier: in the example
        // at 0, 393 and 787, with 393, 394 and 213 bytes.
        const std::size_t from = i ? i * most - 1 : 0;
        broken[i]->part = static_cast<std::uint8_t>(i);
        broken[i]->start += from;
        broken[i]->length = std::min(size - from, i ? most : most - 1);
    }
    return broken;
}

// -- Resend timing and back-off ---------------------------------------------------------------------------------------

void RKMessage::SetNumRetries(std::int32_t count)
{
    // Only a count of 0 matters to the wait; otherwise it grows from its last value, so this must
    // be called once per resend, not with a number that skips ahead.
    constexpr float LONGEST = 5; // seconds; a wait that grew by steps begins anew behind it
    retries = count;
    if (count == 0) {
        backoffTime = firstResendTime;
    } else if (backoffType == MessageForm::SAME) {
        // The wait stays at its first value, unless that was 0: an acknowledgement goes out at
        // once, then every 0.6666 seconds.
        if (backoffTime == 0)
            backoffTime = backoffFactor;
    } else if (backoffType == MessageForm::LINEAR) {
        // With the default values the waits are 1, 2, 3, 4, 5 and then 1 again.
        backoffTime += backoffFactor;
        if (backoffTime > LONGEST)
            backoffTime = backoffFactor;
    } else {
        // Only the part above the first wait doubles. With both values at 1 the waits are 1, 2, 3,
        // 5, 9, without an upper limit.
        const float grown = backoffTime - firstResendTime;
        backoffTime = firstResendTime + (grown == 0 ? backoffFactor : 2 * grown);
    }
}
