// The game itself: ./run [--size 1600x900] [--full-screen] [--scene NAME] [--log]
#include <cstdio>
#include <string>

#include "engine/core/Log.h"
#include "engine/platform/App.h"

int main(int argc, char** argv) {
    Vec2 size{1600, 900};
    bool isOffscreen = false;
    double seconds = 0;
    Log::SetEnabled(false);
    for (int i = 1; i < argc; ++i) {
        const std::string option = argv[i];
        const char* value = i + 1 < argc ? argv[i + 1] : "";
        if (option == "--size" && std::sscanf(value, "%fx%f", &size.x, &size.y) == 2) ++i;
        else if (option == "--seconds" && std::sscanf(value, "%lf", &seconds) == 1) ++i;
        else if (option == "--offscreen") isOffscreen = true;
        else if (option == "--log") Log::SetEnabled(true);
        else {
            std::printf("usage: ./run [--size 1600x900] [--log] [--offscreen --seconds N]\n");
            return option == "--help" ? 0 : 2;
        }
    }
    try {
        App app(isOffscreen ? Screen::Offscreen : Screen::Window, size);
        app.Run(seconds);
        World::Clear();
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
