// The JSON database: a record at "GROUP/key", and who may read and write it.
#pragma once

#include "server/Call.h"

namespace server::database {

constexpr std::string_view LEADERBOARDS = "LEADERBOARDS/", BANS = "BANNED_USER/", TROPHIES = "FORCE_SET_TROPHY/",
                           GIFTS = "GIFT_USER/";

void Write(Store& store, Call& call);
void Read(Store& store, Call& call);
void Find(Store& store, Call& call);

bool IsBanned(Store& store, std::string_view id, int64_t now);
size_t MostBytesAt(std::string_view path);  // that a record there may have
Status MayRead(const Caller& caller, std::string_view path);
void ReadInto(wire::Reply& reply, Store& store, std::string_view path);

// The whole number, or the text, that a JSON object has under this name.
std::optional<int64_t> NumberIn(std::string_view json, const char* name);
std::optional<std::string> TextIn(std::string_view json, const char* name);
// Past all rights. A record of the leaderboard takes its place there.
void Put(Store& store, std::string_view path, std::string_view json);

}  // namespace server::database
