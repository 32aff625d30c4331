#include "tests/stage/Display.h"

#include "platform/Format.h"
#include "platform/files/File.h"

#include <array>
#include <csignal>
#include <endian.h>
#include <fcntl.h>
#include <filesystem>
#include <iterator>
#include <sstream>
#include <stdexcept>
#include <unistd.h>

Display::Display(int width, int height, std::string folder_) : folder(std::move(folder_))
{
    std::filesystem::create_directories(folder);
    // The server finds a free number, and tells it when it can be used.
    int told[2];
    if (pipe2(told, O_CLOEXEC))
        throw std::runtime_error("no pipe for the display's number");
    server = std::make_unique<Process>(
        Process::Command{.words = {"Xvfb", "-displayfd", std::to_string(told[1]), "-screen", "0",
                                   Format("%dx%dx24", width, height), "-nolisten", "tcp", "-noreset", "-fbdir", "."},
                         .folder = folder,
                         .output = folder + "/Xvfb.output",
                         .inherited = told[1]});
    close(told[1]);
    number = ":";
    char digit = 0;
    while (read(told[0], &digit, 1) == 1 && digit != '\n') // the line end comes by itself, perhaps later
        number += digit;
    close(told[0]);
    if (digit != '\n')
        throw std::runtime_error("no display: " + ReadFile(folder + "/Xvfb.output").value_or(""));
}

Display::~Display()
{
    server->Signal(SIGTERM); // it then takes its files in /tmp away
    server->Wait();
}

Process::Environment Display::GetEnvironment() const { return {{"DISPLAY", number}, {"SDL_VIDEODRIVER", "x11"}}; }

std::string Display::Do(const std::string& words) const
{
    int exitCode;
    const std::string said = RunHand(words, exitCode);
    if (exitCode != 0)
        throw std::runtime_error("xdotool " + words + ": " + said);
    return said;
}

std::vector<std::string> Display::FindWindows(const std::string& title) const
{
    int exitCode; // finding none is a failure, too
    std::istringstream numbers(RunHand("search --name " + title, exitCode));
    return std::vector<std::string>(std::istream_iterator<std::string>(numbers), {});
}

std::string Display::RunHand(const std::string& words, int& exitCode) const
{
    const std::string output = folder + "/xdotool.output";
    std::filesystem::remove(output);
    Process hand({.words = {"sh", "-c", "exec xdotool " + words}, .output = output, .environment = GetEnvironment()});
    hand.Wait();
    exitCode = hand.GetExitCode();
    return ReadFile(output).value_or("");
}

// The server keeps the screen in a file: a header of big-endian numbers, a colour table and the rows of blue, green,
// red and a spare byte.
Picture Display::TakePicture() const
{
    enum Field { HEADER_SIZE = 0, WIDTH = 4, HEIGHT = 5, ROW_SIZE = 12, COLORS = 19, FIELDS = 25 };
    constexpr std::size_t COLOR_SIZE = 12;
    std::array<std::uint32_t, FIELDS> header{};
    const std::string file = ReadFile(folder + "/Xvfb_screen0").value_or("");
    if (file.size() < sizeof header)
        throw std::runtime_error("the display shows nothing");
    file.copy(reinterpret_cast<char*>(header.data()), sizeof header);
    for (std::uint32_t& field : header)
        field = be32toh(field);

    Picture picture(static_cast<int>(header[WIDTH]), static_cast<int>(header[HEIGHT]));
    const std::size_t start = header[HEADER_SIZE] + header[COLORS] * COLOR_SIZE;
    for (int y = 0; y < picture.GetHeight(); ++y) {
        const auto* row =
            reinterpret_cast<const std::uint8_t*>(file.data()) + start + static_cast<std::size_t>(y) * header[ROW_SIZE];
        for (int x = 0; x < picture.GetWidth(); ++x, row += 4)
            picture.SetPixel(x, y, {row[2], row[1], row[0]});
    }
    return picture;
}

// While a menu is open in a window, the game does not capture the pointer.
std::string Display::ClickAt(double x, double y)
{
    return Format("mousemove %.0f %.0f mousedown 1 mouseup 1", x * 1024, y * 768);
}
