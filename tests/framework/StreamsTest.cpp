/*
 * Pins down the byte layout that the streams write and how they behave at their limits. Most tests
 * are tables: each row holds a small function that acts on a fresh stream in memory, and the loop
 * below it compares bytes, position and error code. The file tests work in a TestFolder and write,
 * close and reopen, since a stream is opened for one direction at a time. In these tests a failure
 * in memory shows in GetError alone, while a file stream throws for failed writes, seeks and
 * second opens.
 */
#include "framework/streams/RKBufferStream.h"
#include "framework/streams/RKBufferedFileStream.h"
#include "framework/streams/StreamPacking.h"
#include "framework/texts/RKString.h"
#include "platform/Format.h"
#include "platform/files/File.h"
#include "tests/platform/FullDisk.h"
#include "tests/platform/TestFolder.h"

#include <gtest/gtest.h>

namespace {

// Shows what has been written so far: bytes up to the position, not the whole buffer. The cast
// keeps a negative char at two digits, as it would otherwise widen to FFFFFFFE.
std::string Hex(const RKBufferStream& stream)
{
    std::string text;
    for (std::int32_t i = 0; i < stream.GetPos(); ++i)
        text += Format(i ? " %02X" : "%02X", static_cast<std::uint8_t>(stream.GetBuffer()[i]));
    return text;
}

// What stored files and other players' programs rely on.
TEST(Streams, EachTypeHasItsByteLayout)
{
    // Each row starts on an empty stream, because names and truth values depend on what was
    // written before them.
    struct {
        const char* bytes;
        void (*write)(RKFileStream&);
    } const cases[] = {
        {"FE FF FF FF 2C 01 E9 00",
         [](RKFileStream& s) {
             // The lowest byte comes first: 300 is 0x012C and gives 2C 01.
             s.WriteLong(-2);
             s.WriteShort(300);
             s.WriteWChar(u'é');
         }},
        {"00 00 80 3F 00 00 00 00 00 00 F0 BF",
         [](RKFileStream& s) {
             s.WriteFloat(1);
             s.WriteDouble(-1);
         }},
        // truth values: five to a byte, which stays where the first one stood
        {"B6 21",
         [](RKFileStream& s) {
             // The upper three bits count the values and the lower five hold them, the first in
             // the lowest bit. B6 is 101 10110: five values, read from the right as false, true,
             // true, false, true. The sixth opens a new byte, 21, which is 001 00001.
             for (bool b : {false, true, true, false, true, true})
                 s.WriteBool(b);
         }},
        {"43 07 00 00 00",
         [](RKFileStream& s) {
             // The second truth value goes back into the byte before the integer: 43 is 010 00011,
             // two values, both true. A reader must therefore ask for values in the order in which
             // they were written.
             s.WriteBool(true);
             s.WriteInt(7);
             s.WriteBool(true);
         }},
        {"00 00 00 00 01 00 00 00 00",
         [](RKFileStream& s) {
             // The stored length counts the closing zero, so null (length 0) and the empty text
             // (length 1) stay distinct.
             s.WriteSizedString(nullptr);
             s.WriteSizedString("");
         }},
        {"03 00 00 00 61 62 00", [](RKFileStream& s) { s.WriteSizedString("ab"); }},
        {"02 00 00 00 61 00 FF FF FF FF", [](RKFileStream& s) { s.WriteName("a"), s.WriteName("a"); }},
        {"02 00 00 00 61 62", [](RKFileStream& s) { s.WriteCString("ab"); }},
        {"61 62 0A", [](RKFileStream& s) { s.WriteCLine("ab"); }},
        {"61 00 62 00 00 00", [](RKFileStream& s) { s.WriteCWLine(u"ab"); }},
        {"02 00 00 00 68 00 E9 00", [](RKFileStream& s) { RKString("h\xE9").SaveToStream(s); }},
        {"7F 00 C1", [](RKFileStream& s) { s.WriteUnitVector({1, 0, -0.5f}); }},
        {"4C 00 65 00 00 A0 40", [](RKFileStream& s) { s.WriteVector({3, 0, 4}, false); }},
        {"4C 00 65 1B 47", [](RKFileStream& s) { s.WriteVector({3, 0, 4}, true); }},
        {"00 7F 00 FF", [](RKFileStream& s) { s.WriteVectorByteLength({0, 10, 0}, 5); }},
        {"00 7F 00 00", [](RKFileStream& s) { s.WriteVectorByteLength({0, 10, 0}, 0); }},
        {"00 00 00 00 00 00 00", [](RKFileStream& s) { s.WriteVector({9e-7f, 0, 0}, false); }},
    };
    for (const auto& c : cases) {
        RKBufferStream stream;
        // The longest row needs 12 bytes, so none of them meets the end of the buffer.
        stream.OpenBuffer(20);
        c.write(stream);
        EXPECT_EQ(Hex(stream), c.bytes);
        EXPECT_EQ(stream.GetError(), 0) << c.bytes;
    }
}

// Bit 15 is the sign, so 1 and -1 differ only there: 3FFE and BFFE. Magnitudes from 10000 up share
// the top code, and NaN becomes 0. Packing 1 gives 3FFE although 4000 unpacks to exactly 1, so a
// value may come back slightly changed.
TEST(Streams, PackedFloatsKeepTheirCodesAndPrecision)
{
    struct {
        float value;
        int code;
    } const cases[] = {
        {0, 0x0000},    {0.0005f, 0x07FF}, {1, 0x3FFE},      {-1, 0xBFFE}, {2, 0x41C6},
        {9999, 0x7FFE}, {10000, 0x7FFF},   {-1e30f, 0xFFFF}, {NAN, 0},
    };
    for (const auto& c : cases)
        EXPECT_EQ(PackShortFloat(c.value), c.code) << c.value;
    EXPECT_EQ(UnpackShortFloat(0x4000), 1);
    EXPECT_EQ(UnpackShortFloat(0x7FFF), 10000.001f);
    EXPECT_NEAR(UnpackShortFloat(0x07FF), 0.00049988, 1e-8);
    // Negative zero equals zero in a comparison, so only the sign bit can tell that it was kept.
    EXPECT_TRUE(std::signbit(UnpackShortFloat(0x8000)));
}

TEST(Streams, MemoryEndsWhereItEnds)
{
    using Stream = RKBufferStream;
    struct {
        const char* name;
        int start;
        void (*act)(Stream&);
        // What must hold after the act. A write that does not fit leaves the position at the end,
        // 6. An integer read at 4 still moves on by its four bytes to 8, while a single byte read
        // at the end does not move.
        int position, error;
    } const cases[] = {
        {"no room for an integer", 4, [](Stream& s) { s.WriteInt(1); }, 6, Stream::WRITE_ERROR},
        {"no room for a byte", 6, [](Stream& s) { s.WriteChar(1); }, 6, Stream::WRITE_ERROR},
        {"no room for a line and its end", 1, [](Stream& s) { s.WriteCLine("12345"); }, 6, Stream::WRITE_ERROR},
        {"some of the bytes", 4, [](Stream& s) { s.Write("123", 3); }, 6, Stream::WRITE_ERROR},
        {"half an integer", 4, [](Stream& s) { EXPECT_EQ(s.ReadInt(), 0); }, 8, Stream::READ_ERROR},
        {"no byte", 6, [](Stream& s) { EXPECT_EQ(s.ReadChar(), 0); }, 6, Stream::READ_ERROR},
        {"no truth value", 6, [](Stream& s) { EXPECT_FALSE(s.ReadBool()); }, 6, Stream::READ_ERROR},
        {"back from the end", 0, [](Stream& s) { s.Seek(2, Stream::FROM_END); }, 4, 0},
        {"to the end", 5, [](Stream& s) { s.Seek(1, Stream::FROM_CURRENT); }, 6, 0},
        {"the end from the start", 5, [](Stream& s) { s.Seek(6, Stream::FROM_START); }, 5, Stream::SEEK_ERROR},
        {"before the start", 5, [](Stream& s) { s.Seek(6, Stream::FROM_END); }, 0, Stream::SEEK_ERROR},
        {"a second buffer", 5, [](Stream& s) { s.OpenBuffer(9); }, 5, Stream::ALREADY_OPEN},
        {"a count that cannot be", 0, [](Stream& s) { EXPECT_EQ(s.ReadCount(1), 0); }, 4, Stream::READ_ERROR},
        {"a text that cannot be", 0, [](Stream& s) { EXPECT_FALSE(s.ReadSizedString()); }, 4, Stream::READ_ERROR},
    };
    for (const auto& c : cases) {
        // Read as a count, the first four bytes say 3, but only two bytes follow. This is why the
        // last two rows fail with the position at 4.
        char bytes[] = "\3\0\0\0ab"; // 6 bytes and a zero
        RKBufferStream stream(bytes, 6);
        // Counted from the current position, since a seek from the start to 6 is itself an error,
        // as one of the rows shows.
        stream.Seek(c.start, RKFileStream::FROM_CURRENT);
        c.act(stream);
        EXPECT_EQ(stream.GetPos(), c.position) << c.name;
        EXPECT_EQ(stream.GetError(), c.error) << c.name;
    }
}

TEST(Streams, NamesReferOnlyToEarlierOnes)
{
    // A new name is stored with its length, a repeated one as a negative number. Here -1 refers to
    // the one name read so far. The repeat adds no name of its own, so -2 refers to nothing and
    // the read fails.
    char bytes[] = "\2\0\0\0a\0\xFF\xFF\xFF\xFF\xFE\xFF\xFF\xFF";
    RKBufferStream stream(bytes, sizeof bytes - 1);
    EXPECT_EQ(stream.ReadName(), "a");
    EXPECT_EQ(stream.ReadName(), "a");
    EXPECT_EQ(stream.GetError(), 0);
    EXPECT_EQ(stream.ReadName(), std::nullopt);
    EXPECT_EQ(stream.GetError(), RKFileStream::READ_ERROR);
}

TEST(Streams, StringsAreCutToTheCallersBuffer)
{
    // A text with the length 10, then a loose line. A buffer of n bytes receives at most n - 1
    // characters and a zero.
    char bytes[] = "\x0A\0\0\0abcdefghij|x\n";
    RKBufferStream stream(bytes, sizeof bytes - 1);
    char text[8];
    stream.ReadCString(text, 4);
    EXPECT_STREQ(text, "abc");
    // Reading goes on at "d": the cut text took only three characters from the stream, and the
    // rest was not skipped.
    stream.ReadCLine(text, 5, '|');
    EXPECT_STREQ(text, "defg");
    stream.ReadCLine(text, sizeof text, '|');
    EXPECT_STREQ(text, "hij|");
    stream.ReadCLine(text, sizeof text);
    EXPECT_STREQ(text, "x\n");
    // At the end of the data a line is empty, and that is no error.
    stream.ReadCLine(text, sizeof text);
    EXPECT_STREQ(text, "");
    EXPECT_EQ(stream.GetError(), 0);
}

TEST(Streams, FilesGiveBackWhatWasWritten)
{
    const TestFolder folder;
    const std::string text(50, 'x');
    // A buffer of 16 bytes is smaller than one text, so that text has to pass through it in
    // pieces.
    for (const std::int32_t bufferSize : {16, 100, RKBufferedFileStream::SAVED_GAME_BUFFER}) {
        RKBufferedFileStream out(bufferSize);
        ASSERT_TRUE(out.Open("a.bin", "wb"));
        for (std::int32_t i = 0; i < 30; ++i) {
            out.WriteInt(i);
            out.WriteBool(i % 3 == 0);
            out.WriteDouble(i / 3.0);
            if (i % 10 == 0)
                out.WriteSizedString(text.c_str());
        }
        const std::int32_t size = out.GetPos();
        // The first round writes 4 bytes of integer, 1 of truth values and 8 of double, which puts
        // the length of the text at 13.
        out.Seek(13, RKFileStream::FROM_START); // over the first text's length
        out.WriteInt(4);
        out.Seek(0, RKFileStream::FROM_END);
        out.WriteByte(200);
        out.Close();

        RKBufferedFileStream in(bufferSize);
        // The file is found although its name differs in case.
        ASSERT_TRUE(in.Open("A.BIN", "rb"));
        // Writing at 13 replaced bytes inside the file, so only the byte 200 made it longer.
        EXPECT_EQ(in.GetLength(), size + 1);
        in.Seek(13, RKFileStream::FROM_START);
        EXPECT_EQ(in.ReadSizedString(), "xxxx");
        // The text had 51 bytes with its zero. The changed length let 4 of them be read, and 47
        // more lead to the second round.
        in.Seek(47, RKFileStream::FROM_CURRENT);
        for (std::int32_t i = 1; i < 30; ++i) {
            EXPECT_EQ(in.ReadInt(), i);
            EXPECT_EQ(in.ReadBool(), i % 3 == 0);
            EXPECT_EQ(in.ReadDouble(), i / 3.0);
            if (i % 10 == 0) {
                EXPECT_EQ(in.ReadSizedString(), text);
            }
        }
        EXPECT_EQ(in.BytesLeft(), 1);
        EXPECT_EQ(in.ReadByte(), 200);
        EXPECT_TRUE(in.Eof());
        EXPECT_EQ(in.GetError(), 0);
        EXPECT_EQ(in.ReadInt(), 0);
        EXPECT_EQ(in.GetError(), RKFileStream::READ_ERROR);
        in.Seek(0, RKFileStream::FROM_START);
        EXPECT_EQ(in.ReadInt(), 0);
    }
    for (const char* line : {"one\n", "two\n"}) {
        RKFileStream list;
        ASSERT_TRUE(list.Open("list.txt", "at"));
        list.WriteCLine(line);
        // When appending, the position counts from the start of the file, including what was there
        // before: 4, then 8.
        EXPECT_EQ(list.GetPos(), *line == 'o' ? 4 : 8);
        list.Close();
    }
    EXPECT_EQ(ReadFile("list.txt"), "one\ntwo\n");
}

TEST(Streams, FilesTellWhatWentWrong)
{
    const TestFolder folder;
    RKFileStream stream;
    EXPECT_FALSE(stream.Open("none", "rb"));
    EXPECT_EQ(stream.GetError(), RKFileStream::OPEN_FAILED);
    // Opening a missing file only returns false, but writing to a stream that is not open throws.
    EXPECT_THROW(stream.WriteInt(1), RKStreamException);

    ASSERT_TRUE(ReplaceFile("save", "old\r\n"));
    ASSERT_TRUE(stream.Open("save", "r"));
    EXPECT_EQ(stream.GetLength(), 4); // text has no "\r"
    EXPECT_THROW(stream.Open("save", "r"), RKStreamException);
    EXPECT_EQ(stream.GetError(), RKFileStream::ALREADY_OPEN);
    EXPECT_THROW(stream.WriteInt(1), RKStreamException);
    EXPECT_THROW(stream.Seek(5, RKFileStream::FROM_START), RKStreamException);
    stream.Close();

    // A disk too small is noticed at the latest when the file is closed. The old file stays.
    for (const std::int32_t size : {101, 100000}) {
        // The sizes are one byte over the limit and far over it. The small one may wait in a
        // buffer until Close, so the whole block is expected to throw, not one particular call.
        const FullDisk full(100);
        EXPECT_THROW(
            {
                RKFileStream save;
                ASSERT_TRUE(save.Open("save", "wb"));
                save.Write(std::string(static_cast<std::size_t>(size), 'x').data(), size);
                save.Close();
            },
            RKStreamException);
    }
    EXPECT_EQ(ReadFile("save"), "old\r\n");
}

} // namespace
