/*
 * Turns free text into Python source, character by character, as an escaped literal or as an
 * identifier.
 */
#include "framework/texts/ScriptText.h"

#include "platform/Format.h"

std::string ScriptText::Quoted(std::string_view text)
{
    std::string quoted = "\"";
    // The escape needs the unsigned byte: a negative char would print as eight hexadecimal digits
    // instead of two.
    for (const char c : text)
        if (c == '"' || c == '\\')
            quoted += {'\\', c};
        else if (c >= ' ' && c <= '~')
            quoted += c;
        else
            quoted += Format("\\x%02X", static_cast<unsigned>(static_cast<unsigned char>(c)));
    return quoted + '"';
}

std::string ScriptText::Variable(std::string_view name)
{
    std::string variable;
    for (const char c : name) {
        const bool digit = c >= '0' && c <= '9';
        if (c == ' ')
            continue;
        // An identifier cannot begin with a digit: "3 Ships" becomes "_3Ships".
        if (digit && variable.empty())
            variable = "_";
        variable += digit || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') ? c : '_';
    }
    return variable.empty() ? "_" : variable;
}
