/*
 * Turns texts and numbers into tokens of Python source, which callers put together into lines. The
 * functions here keep no state; only `Line` adds to the script.
 */
#include "framework/texts/ScriptWriter.h"

#include "platform/Format.h"

std::string ScriptWriter::Quote(std::string_view text)
{
    std::string quoted = "\"";
    for (const char c : text) {
        const auto byte = static_cast<unsigned char>(c);
        // A line feed becomes \x0A, so the literal cannot end its line, nor a comment around it.
        if (byte == '"' || byte == '\\')
            (quoted += '\\') += c;
        else if (byte < 32 || byte > 126)
            quoted += Format("\\x%02X", byte);
        else
            quoted += c;
    }
    return quoted += '"';
}

std::string ScriptWriter::Number(float value)
{
    const std::string number = Format("%f", value);
    // Small negative values such as -0.0000001 round to this text; only then is the sign cut off.
    return number == "-0.000000" ? number.substr(1) : number;
}

std::string ScriptWriter::Variable(std::string_view name)
{
    std::string variable;
    for (const char c : name) {
        const bool digit = c >= '0' && c <= '9';
        if (c == ' ')
            continue;
        if (digit && variable.empty())
            variable = "_";
        variable += digit || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') ? c : '_';
    }
    // Python's keywords, and the module that generated scripts call.
    constexpr std::string_view RESERVED =
        " App False None True __debug__ and as assert async await break class continue "
        "def del elif else except finally for from global if import in is lambda "
        "nonlocal not or pass raise return try while with yield ";
    // The blanks on both sides make it match whole words: "or" is found, "o" is not.
    const bool isReserved = RESERVED.find(' ' + variable + ' ') != std::string_view::npos;
    // "class" becomes "class_", and an empty name "_".
    return variable.empty() || isReserved ? variable + '_' : variable;
}
