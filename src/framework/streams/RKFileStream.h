#pragma once

#include "engine/math/NiPoint3.h"
#include "engine/objects/NiRTTI.h"

#include <cstdint>
#include <cstring>
#include <exception>
#include <memory>
#include <optional>
#include <string>

class File;

// Thrown by value when a file breaks: a disk that is full or gone, or a stream used the wrong way round.
class RKStreamException : public std::exception {
public:
    explicit RKStreamException(std::int32_t error_) : error(error_) {}
    std::int32_t GetError() const { return error; }
    const char* what() const noexcept override { return "a stream failed"; }

private:
    std::int32_t error;
};

// The typed stream through which everything is saved and sent, here over a file. RKBufferedFileStream is the same with
// a large buffer, RKBufferStream works on a block of memory; so a record that is written once serves all three.
//
// - Values are little-endian and as wide as their names say; longs, object IDs and saved pointers have 4 bytes.
// - A read past the end gives 0 and sets READ_ERROR; nothing is thrown, and the error stays until `ClearError`. So read
//   on to the end of the record and ask `GetError` once, but never loop over a count that `ReadCount` did not pass.
// - A file that is written takes its name in `Close`, which throws when not everything reached the disk. A stream that
//   is destroyed without it leaves the old file as it was.
class RKFileStream {
public:
    static constexpr NiRTTI ms_RTTI{"RKStream"};

    enum Error : std::int32_t {
        OPEN_FAILED = -1,
        NOT_OPEN = -2,
        ALREADY_OPEN = -3,
        READ_ERROR = -4,
        WRITE_ERROR = -5,
        SEEK_ERROR = -6,
    };
    enum Origin : std::int32_t { FROM_START, FROM_CURRENT, FROM_END };

    RKFileStream() : RKFileStream(4096) {}
    virtual ~RKFileStream();
    RKFileStream(const RKFileStream&) = delete;
    RKFileStream& operator=(const RKFileStream&) = delete;

    // Modes "r", "w" and "a", with "b" for bytes; without it, text is read and its "\r" dropped. A file that does not
    // open gives false and OPEN_FAILED; a stream that is open already throws.
    virtual bool Open(const char* name, const char* mode);
    virtual void Close();

    // Raw bytes. Where fewer are left, those are read.
    virtual void Read(void* to, std::int32_t count);
    virtual void Write(const void* from, std::int32_t count);

    std::int8_t ReadChar() { return ReadValue<std::int8_t>(); }
    std::uint8_t ReadByte() { return ReadValue<std::uint8_t>(); } // the same byte, 0 to 255
    std::int16_t ReadShort() { return ReadValue<std::int16_t>(); }
    char16_t ReadWChar() { return ReadValue<char16_t>(); }
    std::int32_t ReadInt() { return ReadValue<std::int32_t>(); }
    std::int32_t ReadLong() { return ReadValue<std::int32_t>(); }
    std::int32_t ReadID() { return ReadValue<std::int32_t>(); }
    std::int32_t ReadPointer() { return ReadValue<std::int32_t>(); } // a number of LoadPointerMap, never an address
    float ReadFloat() { return ReadValue<float>(); }
    double ReadDouble() { return ReadValue<double>(); }
    virtual bool ReadBool() { return ReadChar() != 0; }

    void WriteChar(std::int8_t value) { WriteValue(value); }
    void WriteByte(std::uint8_t value) { WriteValue(value); }
    void WriteShort(std::int16_t value) { WriteValue(value); }
    void WriteWChar(char16_t value) { WriteValue(value); }
    void WriteInt(std::int32_t value) { WriteValue(value); }
    void WriteLong(std::int32_t value) { WriteValue(value); }
    void WriteID(std::int32_t value) { WriteValue(value); }
    void WritePointer(std::int32_t value) { WriteValue(value); }
    void WriteFloat(float value) { WriteValue(value); }
    void WriteDouble(double value) { WriteValue(value); }
    virtual void WriteBool(bool value) { WriteChar(value); }

    // The number of items that follow, each at least so many bytes long. What cannot be there is refused: 0 and
    // READ_ERROR.
    std::int32_t ReadCount(std::int32_t bytesEach);

    // Texts. The sized form tells no text (null) from an empty one; a text longer than the limit comes as none, and its
    // bytes stay unread. Below 1 there is no limit.
    std::optional<std::string> ReadSizedString(std::int32_t limit = -1);
    void WriteSizedString(const char* text);
    void WriteSizedString(const std::optional<std::string>& text) { WriteSizedString(text ? text->c_str() : nullptr); }

    // For what a long record would repeat thousands of times. A name is written out once, in the sized form, and after
    // that as a number; so the reader must read every name that was written before it.
    std::optional<std::string> ReadName();
    void WriteName(const std::optional<std::string>& name);
    // True for the first call with that ID. Later records may then name the object in place of repeating its own.
    bool IsFirstRecord(std::int32_t id);

    // Texts for buffers of the caller's, at most maximum - 1 characters and a zero. The rest of a longer text is not
    // skipped. Lines keep the character that ends them.
    void ReadCString(char* to, std::int32_t maximum);
    void WriteCString(const char* text);
    void ReadCLine(char* to, std::int32_t maximum, char delimiter = '\n');
    virtual void WriteCLine(const char* text); // adds no line feed to a file, one to memory
    void ReadCWLine(char16_t* to, std::int32_t maximum, char16_t delimiter = u'\n');
    virtual void WriteCWLine(const char16_t* text); // adds no zero to a file, one to memory

    // Quantised vectors; StreamPacking.h gives their precision.
    NiPoint3 ReadUnitVector();                          // 3 bytes
    NiPoint3 ReadVector(bool shortForm);                // 5 or 7 bytes
    NiPoint3 ReadVectorByteLength(float maximumLength); // 4 bytes
    void WriteUnitVector(const NiPoint3& direction);
    void WriteVector(const NiPoint3& vector, bool shortForm);
    void WriteVectorByteLength(const NiPoint3& vector, float maximumLength);

    std::int32_t GetPos() const { return windowStart + position; }
    std::int32_t GetLength(); // -1 and NOT_OPEN without a file or buffer
    std::int32_t BytesLeft() const { return length > GetPos() ? length - GetPos() : 0; }
    bool Eof() const { return GetPos() >= length; }
    // Offsets from the end are added, as fseek does it; memory streams count differently. Throws on failure.
    virtual void Seek(std::int32_t offset, std::int32_t origin);

    std::int32_t GetError() const { return error; } // 0: none
    void ClearError() { error = 0; }
    // For readers that meet a value which cannot be: the same as a read past the end.
    void Refuse() { error = READ_ERROR; }

    // Scripts may still ask; it changes nothing.
    void SetWriteMode(std::int32_t) {}
    std::int32_t GetWriteMode() const { return 0; }

protected:
    explicit RKFileStream(std::int32_t bufferSize_);

    template <class T> T ReadValue()
    {
        T value{};
        if (readEnd - position >= static_cast<std::int32_t>(sizeof value)) [[likely]] {
            std::memcpy(&value, window + position, sizeof value);
            position += static_cast<std::int32_t>(sizeof value);
        } else {
            ReadAtEdge(&value, sizeof value);
        }
        return value;
    }
    template <class T> void WriteValue(T value)
    {
        if (writeEnd - position >= static_cast<std::int32_t>(sizeof value)) [[likely]] {
            std::memcpy(window + position, &value, sizeof value);
            position += static_cast<std::int32_t>(sizeof value);
        } else {
            WriteAtEdge(&value, sizeof value);
        }
    }
    // The slow path, for a value that does not lie wholly in the window. What cannot be read must stay 0.
    virtual void ReadAtEdge(void* value, std::int32_t width);
    virtual void WriteAtEdge(const void* value, std::int32_t width);

    void ForgetRecurring(); // for another file or buffer

    // The part of the file that is in memory; a memory stream has all of it there. Reads are served up to readEnd,
    // writes up to writeEnd; the end that does not apply is 0.
    char* window = nullptr;
    std::int32_t position = 0; // in the window
    std::int32_t readEnd = 0;
    std::int32_t writeEnd = 0;
    std::int32_t windowStart = 0; // in the file
    std::int32_t length = 0;
    std::int32_t error = 0;
    std::int32_t bufferSize; // wanted from the next Open on
    std::unique_ptr<char[]> memory;

private:
    [[noreturn]] void Throw(Error what);
    std::optional<std::string> ReadSizedBytes(std::int32_t size);
    bool Fill();
    void Flush();

    struct Recurring;
    Recurring& GetRecurring();

    std::int32_t capacity = 0; // bytes of the window
    std::unique_ptr<Recurring> recurring;
    std::unique_ptr<File> file;
};
