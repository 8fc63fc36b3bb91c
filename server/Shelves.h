// What is only put down and picked up: files, remote settings and analytics events.
// A file's path is a key in the store and never reaches the file system.
#pragma once

#include <map>

#include "server/Call.h"

namespace server::shelves {

constexpr std::string_view REPORTS = "USER_REPORT/", DESIGNS = "DESIGNS/";

void Upload(Store& store, Call& call);
void Download(Store& store, Call& call);

std::map<std::string, std::string> Settings(Store& store);  // those that we ship, and the operator's over them
void FetchSettings(Store& store, Call& call);

void AddEvents(Store& store, Call& call);

}  // namespace server::shelves
