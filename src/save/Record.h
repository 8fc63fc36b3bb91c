// Stored records as bytes. Always through here: protobuf alone writes a float that holds -0.0, our files don't; and it
// reads no record that has a text with half a letter in it, where both functions put a "?".
#pragma once

#include <string>
#include <string_view>

#include <google/protobuf/message.h>

std::string EncodeRecord(const google::protobuf::Message& record);

// Reads into a record just made: parsing over one that is in use hands its elements out again under a new meaning.
// False: the bytes are damaged, and the record must not be used.
[[nodiscard]] bool DecodeRecord(std::string_view bytes, google::protobuf::Message& fresh);
