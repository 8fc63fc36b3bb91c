// The text forms of commands and batches: what travels between the peers and stands in recorded battles. One
// writer and one reader, whatever the machine's language.
#pragma once

#include <string>
#include <string_view>

#include "battle/net/Command.h"

namespace CommandText {

// Of one line or batch, and of one command; far beyond all that a battle needs.
constexpr size_t MAX_BYTES = 1 << 23, MAX_VALUES = 4096;

void Append(std::string& text, const Parameter& value);
bool IsEndlessNumber(std::string_view text);  // infinity, or not a number

// {"F":1234,"C":[{"C":11,"P":["12","True"]}]}: never holds a blank, and is always valid UTF-8.
void AppendBatch(std::string& text, const PipeCommand& batch);
// Also reads any other form of the same JSON. False: not such a text; the batch is then empty.
bool GetDataFromNetwork(std::string_view text, PipeCommand& batch);

// One command by itself, {"C":11,"P":["12","True"]}, as the only one of its list.
std::optional<CommandList> GetDataFromCommandStringData(std::string_view text);

// For people: "CLIENT_SET_SOLDIER_FIND_STATE 1 2 0".
std::string Readable(const Command& command);

}  // namespace CommandText
