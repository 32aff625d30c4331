#pragma once

#include <string>
#include <string_view>
#include <vector>

// Sources are plain text: one entry a line, its fields divided by tabs; "#" at a line's start begins a comment.
using Row = std::vector<std::string>;
std::vector<Row> ReadTable(const std::string& file, std::size_t fields);
// The row whose first field is the name. Both throw std::runtime_error with a sentence about what is missing.
const Row& FindRow(const std::vector<Row>& rows, std::string_view name);
