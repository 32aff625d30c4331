/*
 * Converts between one-byte Latin-1 text and the 16-bit characters that a string holds, and edits,
 * searches, compares and streams them. Searching and comparing without regard to case work on
 * lowered copies, so the strings themselves stay as they are. The saved form is the number of
 * characters and then their raw 16-bit values, and loading reads it back in the same order.
 */
#include "framework/texts/RKString.h"

#include "framework/streams/RKFileStream.h"

#include <algorithm>
#include <ostream>

namespace rk_string {

// The step through an unsigned byte keeps the sign out: 0xE9 becomes U+00E9, also where char is
// signed.
static char16_t Widen(char c) { return static_cast<std::uint8_t>(c); }
static char Narrow(char16_t c) { return c < 256 ? static_cast<char>(c) : '\1'; }
static char16_t Lower(char16_t c) { return c >= u'A' && c <= u'Z' ? static_cast<char16_t>(c + 32) : c; }
static char16_t Upper(char16_t c) { return c >= u'a' && c <= u'z' ? static_cast<char16_t>(c - 32) : c; }

} // namespace rk_string

RKString::RKString(std::string_view narrow)
{
    text.resize(narrow.size());
    std::ranges::transform(narrow, text.begin(), rk_string::Widen);
}

void RKString::SetString(const char* narrow) { *this = RKString(std::string_view(narrow ? narrow : "")); }

void RKString::SetStringW(const char16_t* wide)
{
    // The copy is complete before it is assigned, so `wide` may point into this very string.
    if (wide)
        text = std::u16string(wide);
}

std::string RKString::GetCString() const
{
    std::string narrow(text.size(), '\0');
    std::ranges::transform(text, narrow.begin(), rk_string::Narrow);
    return narrow;
}

char16_t RKString::GetCharAt(std::int32_t index) const
{
    return index >= 0 && index < GetLength() ? text[static_cast<std::size_t>(index)] : u'\0';
}

void RKString::Insert(std::int32_t index, const RKString& other)
{
    // A negative index turns into a huge position, so it throws like one beyond the end.
    text.insert(static_cast<std::size_t>(index), other.text);
}

void RKString::InsertChar(std::int32_t index, std::int8_t character)
{
    InsertWChar(index, static_cast<char16_t>(character));
}

void RKString::InsertWChar(std::int32_t index, char16_t character)
{
    text.insert(static_cast<std::size_t>(index), 1, character);
}

void RKString::Erase(std::int32_t index, std::int32_t count)
{
    // Without the lower limit, a count of -1 would turn into a huge number and erase all the rest.
    text.erase(static_cast<std::size_t>(index), static_cast<std::size_t>(std::max(count, 0)));
}

void RKString::ReplacePlaceholder(const RKString& value)
{
    // Each call fills one place, from the left: "%s hits %s" needs two calls. A "%s" inside the
    // first value would be what the second call fills.
    if (const std::size_t place = text.find(u"%s"); place != text.npos)
        text.replace(place, 2, value.text);
}

void RKString::ToLower() { std::ranges::transform(text, text.begin(), rk_string::Lower); }
void RKString::ToUpper() { std::ranges::transform(text, text.begin(), rk_string::Upper); }

std::int32_t RKString::Find(const RKString& other, std::int32_t start, bool caseSensitive) const
{
    // A start equal to the length is valid: an empty text is found there.
    if (start < 0 || start > GetLength())
        return NOT_FOUND;
    if (!caseSensitive) {
        // Lowering keeps the length, so a position in the copy is also one in the original.
        RKString here = *this, wanted = other;
        here.ToLower(), wanted.ToLower();
        return here.Find(wanted, start, true);
    }
    const std::size_t place = text.find(other.text, static_cast<std::size_t>(start));
    return place == text.npos ? NOT_FOUND : static_cast<std::int32_t>(place);
}

std::int32_t RKString::Compare(const RKString& other, bool ignoreCase) const
{
    if (!ignoreCase)
        return text.compare(other.text);
    RKString a = *this, b = other;
    a.ToLower(), b.ToLower();
    return a.text.compare(b.text);
}

bool RKString::SaveToStream(RKFileStream& stream) const
{
    stream.WriteInt(GetLength());
    stream.Write(text.data(), GetLength() * 2);
    return stream.GetError() == 0;
}

bool RKString::LoadFromStream(RKFileStream& stream)
{
    text.resize(static_cast<std::size_t>(stream.ReadCount(sizeof(char16_t))));
    stream.Read(text.data(), GetLength() * 2);
    return stream.GetError() == 0;
}

std::ostream& operator<<(std::ostream& out, const RKString& string) { return out << string.GetCString(); }
