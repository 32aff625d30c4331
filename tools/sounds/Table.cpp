/*
 * Splits a text file into rows of one required width, which are then searched from the top by
 * their first field.
 */
#include "Table.h"

#include <fstream>
#include <stdexcept>

std::vector<Row> ReadTable(const std::string& file, std::size_t fields)
{
    std::ifstream in(file);
    if (!in)
        throw std::runtime_error(file + " cannot be read");
    std::vector<Row> rows;
    for (std::string line; std::getline(in, line);) {
        if (line.empty() || line[0] == '#')
            continue;
        // A row starts with one empty field, so two tabs in a row give an empty field between
        // them.
        Row row(1);
        for (const char c : line)
            if (c == '\t')
                row.emplace_back();
            else
                row.back() += c;
        if (row.size() != fields)
            throw std::runtime_error(file + ": a line has " + std::to_string(fields) + " fields, not as in \"" + line +
                                     "\"");
        rows.push_back(std::move(row));
    }
    return rows;
}

// The first of several equal names wins. The reference points into rows, which must outlive it.
const Row& FindRow(const std::vector<Row>& rows, std::string_view name)
{
    for (const Row& row : rows)
        if (row[0] == name)
            return row;
    throw std::runtime_error("no line tells about \"" + std::string(name) + "\"");
}
