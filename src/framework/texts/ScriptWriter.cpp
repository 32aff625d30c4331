#include "framework/texts/ScriptWriter.h"

#include "platform/Format.h"

std::string ScriptWriter::Quote(const char* text)
{
    if (!text)
        return "None";
    std::string quoted = "\"";
    for (; *text; ++text) {
        const auto byte = static_cast<unsigned char>(*text);
        if (byte == '"' || byte == '\\')
            (quoted += '\\') += *text;
        else if (byte < 32 || byte > 126)
            quoted += Format("\\x%02x", byte);
        else
            quoted += *text;
    }
    return quoted += '"';
}

std::string ScriptWriter::Number(float value)
{
    const std::string number = Format("%f", value);
    return number == "-0.000000" ? number.substr(1) : number;
}
