#pragma once

#include <string>
#include <string_view>

// Python that the program writes: key maps, placements, skies. It is plain ASCII and valid whatever a person has typed,
// as long as every text of his goes through `Quote`:
//
//   script.Line(Format("\tkThis.SetName(%s)", ScriptWriter::Quote(name).c_str()));
class ScriptWriter {
public:
    // As a literal in double quotes, also good inside a comment. Null, as None.
    static std::string Quote(const char* text);
    static std::string Number(float value); // six decimals, and no "-0.000000"

    void Line(std::string_view line = {}) { (text += line) += '\n'; }
    const std::string& GetText() const { return text; }

private:
    std::string text;
};
