#pragma once

#include <string>
#include <string_view>

// Generates Python source: key maps, hardpoints, placements, skies. The result is plain ASCII and stays valid whatever
// a user has typed, as long as every such text goes through `Quote` or `Variable`:
//
//   script.Line(Format("\tkThis.SetName(%s)", ScriptWriter::Quote(name).c_str()));
class ScriptWriter {
public:
    // A literal in double quotes, which is also safe inside a comment. Null becomes None.
    static std::string Quote(std::string_view text);
    static std::string Quote(const char* text) { return text ? Quote(std::string_view(text)) : "None"; }
    // An identifier: blanks are dropped, and other characters that cannot stand in one become "_".
    static std::string Variable(std::string_view name);
    static std::string Number(float value); // six decimals, and no "-0.000000"

    void Line(std::string_view line = {}) { (text += line) += '\n'; }
    const std::string& GetText() const { return text; }

private:
    std::string text;
};
