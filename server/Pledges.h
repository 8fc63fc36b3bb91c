// Who meets somebody is expected to stay with him. He pledges it beforehand: with the good name that he has earned so,
// else with that of his network address, which has few to give. Who has neither meets only his neighbours; when they
// have been left too often, too, only those of them who are like him. Who is left has his pledge back.
#pragma once

#include "server/Call.h"

namespace server::pledges {

enum class Circle { Everybody, Neighbours, Alike };

// `find` says in which room he meets somebody, if in any.
using Find = std::function<std::string(Circle)>;
void Give(Store& store, const Caller& caller, int64_t crowd, int64_t now, const Find& find);
void Return(Store& store, const std::string& device, const std::string& room, int64_t now);
// The two have missed each other by a moment. He has his pledge back, but who makes a habit of it has not.
void Excuse(Store& store, const std::string& device, const std::string& room, int64_t crowd, int64_t now);
// He has stayed with somebody of another address, and each of those praises him once an hour.
void Praise(Store& store, const Caller& caller, const std::string& by, int64_t crowd, int64_t now);

}  // namespace server::pledges
