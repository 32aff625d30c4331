/*
 * Sends typed trace text to a list of outputs set up from a configuration file. ReadConfig clears
 * the old state and feeds the file line by line to ReadLine, which fills the outputs and two sets
 * of type names. Write asks IsTypeShown first and then hands the text to the outputs in their
 * configured order. Each output is a stored function, so Write need not know the kinds.
 */
#include "framework/RKTraceStream.h"

#include "platform/debug/DebugOutput.h"
#include "platform/files/File.h"

#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace trace_stream {

using Output = std::function<void(const char* text)>;
using Types = std::set<std::string, std::less<>>;

static std::vector<Output> outputs;
static Types shown, excluded;

static std::string_view WithoutBlanks(std::string_view text)
{
    // With nothing but blanks both searches fail, and the empty view is returned. For "  a b "
    // they give 2 and 4, so 3 characters remain and the inner blank is kept.
    const std::size_t first = text.find_first_not_of(" \t"), last = text.find_last_not_of(" \t");
    return first == text.npos ? std::string_view() : text.substr(first, last - first + 1);
}

// "Name(inside)": what stands between `open` and `close`.
static std::optional<std::string> Between(std::string_view text, char open, char close)
{
    // If the opening sign is missing, the second search starts at npos and fails too, so one test
    // covers both; npos + 1 would wrap to 0. "LogFile(debug.txt)" gives 7 and 17, hence 9
    // characters between them.
    const std::size_t first = text.find(open), last = text.find(close, first == text.npos ? first : first + 1);
    if (last == text.npos)
        return std::nullopt;
    return std::string(WithoutBlanks(text.substr(first + 1, last - first - 1)));
}

static void AddOutput(std::string_view item)
{
    if (item.starts_with("DebugWindow")) {
        outputs.emplace_back([](const char* text) { DebugOutput(text); });
    } else if (item.starts_with("LogFile")) {
        const auto name = Between(item, '(', ')');
        if (!name)
            return;
        // std::function copies what it holds, so the file is shared. It lives until the last copy
        // of this output is gone.
        const auto log = std::make_shared<File>();
        if (ReplaceFile(*name, ""))
            log->Open(*name, File::Mode::APPEND);
        outputs.emplace_back([log](const char* text) { log->Write(text); });
    } else if (item.starts_with("Console")) {
        outputs.emplace_back([](const char*) {});
    } else if (item.starts_with("PythonFunc")) {
        // The colon closes the module name and opens the function name. If either part is not
        // found, no output is added.
        const auto module = Between(item, '(', ':'), function = Between(item, ':', ')');
        if (!module || !function)
            return;
        outputs.emplace_back([=](const char* text) {
            // Looked up at each write, so the script host may set the hook after the configuration
            // has been read.
            if (RKTraceStream::callScript)
                RKTraceStream::callScript(module->c_str(), function->c_str(), text);
        });
    }
}

static void AddOutputs(std::string_view list)
{
    while (!list.empty()) {
        // Commas inside parentheses split too, so a log file's name cannot contain one. Without a
        // comma the whole rest is the last item.
        const std::size_t comma = list.find(',');
        AddOutput(WithoutBlanks(list.substr(0, comma)));
        list = comma == list.npos ? std::string_view() : list.substr(comma + 1);
    }
}

static void ReadLine(std::string_view line)
{
    line = line.substr(0, line.find('#'));
    // Only the first colon ends the key; later ones stay in the value, as PythonFunc needs. The
    // key must stand at the very start of the line.
    const std::size_t colon = line.find(':');
    if (colon == line.npos)
        return;
    const std::string_view value = WithoutBlanks(line.substr(colon + 1));
    if (line.starts_with("Outputs"))
        AddOutputs(value);
    else if (value.empty())
        return;
    else if (line.starts_with("ShowType"))
        shown.emplace(value);
    else if (line.starts_with("ExcludeType"))
        excluded.emplace(value);
}

} // namespace trace_stream

void RKTraceStream::ReadConfig()
{
    // Without this, a second reading would add to the old outputs and types.
    Close();
    File file("RKTraceStream.cfg", File::Mode::READ);
    std::string line;
    while (file.ReadLine(line))
        trace_stream::ReadLine(line);
}

void RKTraceStream::Close()
{
    trace_stream::outputs.clear();
    trace_stream::shown.clear();
    trace_stream::excluded.clear();
}

bool RKTraceStream::IsTypeShown(const char* type)
{
    using namespace trace_stream;
    // An empty set of shown types lets everything through. A type in both sets is hidden.
    return (shown.empty() || shown.contains(type)) && !excluded.contains(type);
}

void RKTraceStream::Write(const char* type, const char* text)
{
    if (!IsTypeShown(type))
        return;
    // An output must not call ReadConfig or Close, which would clear this vector during the loop.
    for (const trace_stream::Output& output : trace_stream::outputs)
        output(text);
}
