#pragma once

#include <string>
#include <vector>

class RKConfigMapping;

// Start-up options: the player's settings, overridden by the command line.
//
//   ForceWindowed  ForceFullscreen         the second one wins
//   Client IP=address Name=player          joins a game
//   Listener Mission=name                  hosts one and plays
//   Dedicated Mission=name                 only hosts, without a window
//   Password=text                          of the game to join or host
//   SkipChecksum                           does not compare the scripts of host and players
//   TestMode  TestGurus                    opens to testers, and to developers, what players do not see
//   TestMenu                               takes TestMode back
//
// Upper and lower case make no difference in these words.
struct StartOptions {
    enum Kind { TO_MENU, JOIN, HOST, HOST_ONLY };

    bool fullScreen = true;
    int width = 800, height = 600; // of the frame buffer
    int depth = 16;                // bits a pixel
    std::string device;            // "": whatever draws here

    bool hasWindow = true;
    Kind kind = TO_MENU;
    std::string address, playerName; // for JOIN
    std::string mission;             // for the two others; "" if HOST_ONLY lacks it
    std::string password;
    bool skipChecksum = false;
    int testMenuState = 0;

    static StartOptions Read(const RKConfigMapping& settings, const std::vector<std::string>& words);
    // The words for `Read`: those of the file cmdline.txt where there is one, else those given. In the file, quotes
    // keep words with blanks together.
    static std::vector<std::string> FindWords(int count, char** given);
};

// Snaps widths up to 1600 to a resolution that has a layout. A wider one is kept, and one that no display can show
// becomes 800 x 600.
void SnapToLayout(int& width, int& height);
