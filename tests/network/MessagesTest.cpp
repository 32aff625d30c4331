/*
 * Pins down how messages look as bytes and how they are resent, split and encrypted. One table
 * pairs expected bytes with functions that build the message; one test takes each row through
 * writing, reading and copying, another cuts the same bytes short at every length. Bytes are
 * compared as hex text, which keeps the table readable and failures easy to compare.
 */
#include "framework/texts/RKString.h"
#include "network/RKEncrypt.h"
#include "network/RKMessage.h"
#include "platform/Format.h"

#include <gtest/gtest.h>

#include <functional>
#include <string>

namespace {

std::string Hex(std::span<const std::uint8_t> bytes)
{
    std::string text;
    for (const std::uint8_t byte : bytes)
        text += Format(text.empty() ? "%02x" : " %02x", byte);
    return text;
}

// The buffer has exactly the size the message asks for, so a wrong GetBufferSpaceRequired shows up
// here, in every test that uses this.
std::vector<std::uint8_t> ToBytes(const RKMessage& message)
{
    std::vector<std::uint8_t> bytes(static_cast<std::size_t>(message.GetBufferSpaceRequired()));
    EXPECT_EQ(message.Serialize(bytes), message.GetBufferSpaceRequired());
    return bytes;
}

struct WireForm {
    const char* bytes;
    std::function<std::unique_ptr<RKMessage>()> make;
};

// The data is the first dataSize letters of the literal, so dataSize must not go past its end. The
// change runs last and can therefore override anything set before it.
template <class Message = RKMessage>
std::unique_ptr<RKMessage> Make(std::size_t dataSize, const std::function<void(RKMessage&)>& change = {})
{
    auto message = std::make_unique<Message>();
    message->SetData("ABCDEFGHIJ", dataSize);
    message->sequenceNumber = 0x0102;
    if (change)
        change(*message);
    return message;
}

// Type 0x32 is followed by the total length and a flag byte: 80 is guaranteed, 40 high priority,
// 20 multi-part. Then come the sequence number, low byte first, if guaranteed, and the part number
// if multi-part. Only part 0 also carries the count of parts: 32 11 a0 02 01 00 03 is a header of
// 7 bytes, and with 10 of data makes 0x11 = 17. Acknowledgements (type 01) and the do-nothing
// message (02) have no length byte.
const WireForm wireForms[] = {
    {"32 03 00", [] { return Make(0); }},
    {"32 05 80 02 01", [] { return Make(0, [](RKMessage& m) { m.isGuaranteed = true; }); }},
    {"32 07 40 41 42 43 44", [] { return Make(4, [](RKMessage& m) { m.isHighPriority = true; }); }},
    {"32 11 a0 02 01 00 03 41 42 43 44 45 46 47 48 49 4a",
     [] { return Make(10, [](RKMessage& m) { m.isGuaranteed = m.isMultiPart = true, m.parts = 3; }); }},
    {"32 07 a0 02 01 02 41",
     [] { return Make(1, [](RKMessage& m) { m.isGuaranteed = m.isMultiPart = true, m.part = 2; }); }},
    {"01 02 01 02", [] { return Make<RKAckMessage>(0); }},
    {"01 02 01 01 07",
     [] { return Make<RKAckMessage>(0, [](RKMessage& m) { m.isMultiPart = true, m.part = 7, m.reason = 0; }); }},
    {"02", [] { return Make<RKDoNothingMessage>(0); }},
    {"00 0e c0 00 00 05 04 03 02 01 50 00 00 00", [] { return NewNameChange(5, 0x01020304, "P"); }},
    {"03 11 c0 00 00 04 03 02 01 0d 0c 0b 0a 78 00 00 00",
     [] { return NewConnectRequest(0x01020304, 0x0A0B0C0D, "x"); }},
    {"03 06 c0 00 00 09", [] { return NewConnectReply(9); }},
    {"04 07 c0 00 00 02 ff", [] { return NewBoot(-1, 2); }},
    {"04 06 c0 02 01 00", [] { return Make<RKBootPlayerMessage>(0); }},
    {"05 0a c0 00 00 03 04 03 02 01", [] { return NewDisconnect(3, 0x01020304); }},
};

TEST(Messages, HaveTheirFormOnTheWire)
{
    for (const WireForm& form : wireForms) {
        const std::unique_ptr<RKMessage> message = form.make();
        const std::vector<std::uint8_t> bytes = ToBytes(*message);
        EXPECT_EQ(Hex(bytes), form.bytes);
        const std::unique_ptr<RKMessage> back = RKMessage::UnSerialize(bytes);
        ASSERT_TRUE(back) << form.bytes;
        // Writing the message a second time shows that reading lost no field.
        EXPECT_EQ(Hex(ToBytes(*back)), form.bytes);
        EXPECT_EQ(&back->GetRTTI(), &message->GetRTTI());
        EXPECT_EQ(&message->Copy()->GetRTTI(), &message->GetRTTI());

        // With one byte too few, Serialize must return 0 and write nothing; the 0xEE filling would
        // reveal a partial write.
        std::vector<std::uint8_t> small(bytes.size() - 1, 0xEE);
        EXPECT_EQ(message->Serialize(small), 0);
        EXPECT_EQ(Hex(small), Hex(std::vector<std::uint8_t>(small.size(), 0xEE)));
    }
}

TEST(Messages, AreRefusedWhenCutOff)
{
    for (const WireForm& form : wireForms) {
        const std::vector<std::uint8_t> bytes = ToBytes(*form.make());
        for (std::size_t size = 0; size < bytes.size(); ++size) {
            const std::vector<std::uint8_t> cut(
                bytes.begin(), bytes.begin() + static_cast<std::ptrdiff_t>(size)); // on its own, for the sanitizers
            EXPECT_FALSE(RKMessage::UnSerialize(cut)) << form.bytes << ", " << size << " bytes of it";
        }
    }
    // The first length, 2, is shorter than the 3-byte header; the second, 4, leaves no room for
    // the sequence number that flag 0x80 calls for. The last two would be valid empty messages but
    // for their type byte.
    for (const std::vector<std::uint8_t>& bad :
         {std::vector<std::uint8_t>{50, 2, 0, 0}, {50, 4, 0x80, 0, 0}, {51, 3, 0}, {255, 3, 0}})
        EXPECT_FALSE(RKMessage::UnSerialize(bad)) << Hex(bad);
}

// Those of the network cannot be split, so what players type into them is cut.
TEST(Messages, FitWhateverSomebodyIsCalled)
{
    const RKString endless(std::string(1000, 'x'));
    SystemContent content;
    for (const auto& [message, length] : {std::pair(NewNameChange(2, 0, endless), LONGEST_NAME),
                                          std::pair(NewConnectRequest(0, 1, endless), LONGEST_PASSWORD)}) {
        EXPECT_LE(message->GetBufferSpaceRequired(), 412);
        EXPECT_TRUE(ReadContent(*message, content));
        EXPECT_EQ(content.text.size(), length);
    }
}

TEST(Messages, ResendsBackOff)
{
    // LINEAR grows by the factor and starts over after the fifth wait. DOUBLE adds the factor
    // times 1, 2, 4, 8 and so on to the first wait: 1 + 8 = 9, then 1 + 16 = 17. SAME uses the
    // factor only when the first wait is 0. All values are exact as floats, so they can be
    // compared with ==.
    const struct {
        std::int32_t type;
        float first, factor;
        std::vector<float> waits; // before the first resend and those that follow
    } cases[] = {
        {MessageForm::SAME, 0, 0.5f, {0, 0.5f, 0.5f, 0.5f}},
        {MessageForm::SAME, 2, 0.5f, {2, 2, 2}},
        {MessageForm::LINEAR, 1, 1, {1, 2, 3, 4, 5, 1, 2}},
        {MessageForm::DOUBLE, 1, 1, {1, 2, 3, 5, 9, 17}},
    };
    for (const auto& test : cases) {
        RKMessage message;
        message.backoffType = test.type;
        message.firstResendTime = test.first;
        message.backoffFactor = test.factor;
        std::vector<float> waits;
        for (std::size_t i = 0; i < test.waits.size(); ++i) {
            message.SetNumRetries(static_cast<std::int32_t>(i));
            waits.push_back(message.backoffTime);
        }
        EXPECT_EQ(waits, test.waits);
    }
}

TEST(Messages, BreakIntoFragmentsThatFit)
{
    // A plain header takes 3 bytes, so 409 of data still fit into 412. Once split, the first part
    // has a header of 7 and the others of 6, leaving 405 and 406. With 255 parts that makes 405 +
    // 254 * 406 = 103529 bytes, so 103530 is the first size refused.
    const struct {
        std::size_t size;
        std::vector<std::size_t> parts; // the bytes in each; none: refused
    } cases[] = {{407, {407}},      {409, {409}},         {410, {405, 5}},
                 {811, {405, 406}}, {812, {405, 406, 1}}, {1000, {405, 406, 189}},
                 {103530, {}}};
    for (const auto& test : cases) {
        const std::string data(test.size, 'x');
        auto message = std::make_unique<RKMessage>();
        message->SetData(data.data(), data.size());
        std::vector<std::size_t> sizes;
        for (const auto& part : RKMessage::BreakUp(message, 412)) {
            EXPECT_LE(part->GetBufferSpaceRequired(), 412);
            sizes.push_back(part->GetData().size());
        }
        EXPECT_EQ(sizes, test.parts) << test.size;
        // BreakUp takes the message from the caller when it succeeds and leaves it in place when
        // it refuses.
        EXPECT_EQ(message != nullptr, test.parts.empty());
    }
}

TEST(Cipher, MatchesKnownCiphertexts)
{
    const struct {
        std::vector<std::uint8_t> plain;
        const char* bytes;
    } cases[] = {
        {{}, ""},
        {{1, 2}, "f7 2f"},
        {{0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15}, "f6 81 17 25 1c 86 71 08 39 66 6c 4c 1c 12 a0 97"},
    };
    // The same object encrypts every row, so nothing may carry over from one call to the next. The
    // fixed bytes catch a change made to both directions alike, which a round trip alone would
    // miss.
    const RKEncrypt encryptor("PemvKorax!");
    for (const auto& test : cases) {
        std::vector<std::uint8_t> bytes = test.plain;
        encryptor.Encrypt(bytes);
        EXPECT_EQ(Hex(bytes), test.bytes);
        encryptor.Decrypt(bytes);
        EXPECT_EQ(bytes, test.plain);
    }
}

} // namespace
