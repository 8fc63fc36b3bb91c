// Where fault reports would be posted to a chat service. The secrets are stored settings; none ships with the game.
#pragma once

#include <string>

#include "engine/core/Settings.h"

struct SlackAPISetting {
    static constexpr const char* Channels = "#bug-reports";
    static std::string AccessToken() { return Settings::Text("Chat.AccessToken"); }
    static std::string WebHookUrl() { return Settings::Text("Chat.WebHookUrl"); }
};

struct PostModeSetting {
    enum class PostModes { Plane = 0, TextFile = 1 };
    static inline PostModes PostMode = PostModes::Plane;
};
