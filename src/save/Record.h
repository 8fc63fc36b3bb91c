#pragma once

#include <string>
#include <string_view>

#include <google/protobuf/message.h>

// The bytes of a stored record. Always encode through here: protobuf alone writes a float that holds -0.0, our files don't.
std::string EncodeRecord(const google::protobuf::Message& record);

// Protobuf reads no record that has a text with half a letter in it; both functions put a "?" there instead.

// Reads into a record just made: parsing over one that is in use hands its elements out again under a new meaning.
// False: the bytes are damaged, and the record must not be used.
[[nodiscard]] bool DecodeRecord(std::string_view bytes, google::protobuf::Message& fresh);
