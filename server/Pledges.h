// Who meets somebody is expected to stay with him. He pledges it beforehand: with the good name that he has earned so,
// else with that of his network address, which has few to give. Who has neither meets only his neighbours; when they
// have been left too often, too, only those of them who are like him.
#pragma once

#include "server/Call.h"

namespace server::pledges {

enum class Circle { Everybody, Neighbours, Alike };

Circle Give(Store& store, const Caller& caller, int64_t crowd, int64_t now);  // says whom he may meet
void Return(Store& store, const std::string& device, int64_t now);            // it has met nobody
void Redeem(Store& store, const std::string& device, int64_t now);            // it has stayed

}  // namespace server::pledges
