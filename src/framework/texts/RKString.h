#pragma once

#include "framework/objects/ClassTable.h"

#include <cstdint>
#include <iosfwd>
#include <string>
#include <string_view>

class RKFileStream;

// The framework's wide string: a value type of 16-bit characters. Narrow strings are Latin-1, one byte per character;
// null is the empty string. When narrowing, characters outside Latin-1 become the character 1.
//
// Case-insensitive operations fold only A to Z. Indexes and lengths count characters; inserting or erasing beyond the
// end throws std::out_of_range.
class RKString {
public:
    static constexpr ClassRecord ms_RTTI{{"RKString", nullptr}};
    static constexpr std::int32_t NOT_FOUND = -1;

    RKString() = default;
    RKString(const char* narrow) { SetString(narrow); }
    RKString(std::string_view narrow);
    RKString(const std::string& narrow) : RKString(std::string_view(narrow)) {}
    explicit RKString(std::u16string_view wide) : text(wide) {}

    std::int32_t GetLength() const { return static_cast<std::int32_t>(text.size()); }
    const std::u16string& GetText() const { return text; }
    std::string GetCString() const;
    char16_t GetCharAt(std::int32_t index) const; // 0 behind the end

    void SetString(const char* narrow);
    void SetStringW(const char16_t* wide); // null changes nothing
    void Append(const RKString& other) { text += other.text; }
    void Insert(std::int32_t index, const RKString& other);
    void InsertChar(std::int32_t index, std::int8_t character); // extends the sign: byte 0xE9 becomes U+FFE9
    void InsertWChar(std::int32_t index, char16_t character);
    void Erase(std::int32_t index, std::int32_t count);
    void ReplacePlaceholder(const RKString& value); // the first "%s"; nothing without one
    void ToLower();
    void ToUpper();

    // The first position at or after start, or NOT_FOUND.
    std::int32_t Find(const RKString& other, std::int32_t start = 0, bool caseSensitive = false) const;
    std::int32_t FindC(const char* narrow, std::int32_t start = 0, bool caseSensitive = false) const
    {
        return Find(narrow, start, caseSensitive);
    }
    // Negative, 0 or positive, by character value.
    std::int32_t Compare(const RKString& other, bool ignoreCase = false) const;
    std::int32_t CompareC(const char* narrow, bool ignoreCase = false) const { return Compare(narrow, ignoreCase); }

    bool SaveToStream(RKFileStream& stream) const;
    bool LoadFromStream(RKFileStream& stream);

    friend bool operator==(const RKString&, const RKString&) = default;
    friend RKString operator+(RKString a, const RKString& b)
    {
        a.Append(b);
        return a;
    }
    friend std::ostream& operator<<(std::ostream& out, const RKString& string);

private:
    std::u16string text;
};
