#pragma once

#include <string>
#include <string_view>

// Pieces of the Python that the program writes: plain ASCII, and valid whatever a person typed.
namespace ScriptText {

std::string Quoted(std::string_view text); // a literal in double quotes
// The name without its blanks; what cannot stand in the name of a variable becomes "_".
std::string Variable(std::string_view name);

} // namespace ScriptText
