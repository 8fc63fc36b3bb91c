/*
 * Turns protobuf messages into bytes and back, and mends their texts on both ways. Encoding tidies
 * a copy of the message through reflection and then serializes it. Decoding has no message to mend
 * yet, as the parser would refuse the bad text, so it walks the encoded bytes and mends them in
 * place before parsing. Both walks descend into nested messages.
 */
#include "save/Record.h"

#include <memory>
#include <vector>

#include <google/protobuf/io/coded_stream.h>

#include "engine/core/Text.h"

using google::protobuf::Descriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::Message;
using google::protobuf::Reflection;

namespace {

// Declared early because Tidy and TidyMessages call each other.
void Tidy(Message& record);

void TidyText(Message& record, const Reflection& fields, const FieldDescriptor* field) {
    std::string text;
    if (!field->is_repeated()) {
        text = fields.GetString(record, field);
        if (Text::MakeValid(text)) fields.SetString(&record, field, text);
        return;
    }
    for (int i = 0; i < fields.FieldSize(record, field); ++i) {
        text = fields.GetRepeatedString(record, field, i);
        if (Text::MakeValid(text)) fields.SetRepeatedString(&record, field, i, text);
    }
}

void TidyMessages(Message& record, const Reflection& fields, const FieldDescriptor* field) {
    // MutableMessage would create an absent message, but Tidy passes only fields that ListFields
    // found present.
    if (!field->is_repeated()) return Tidy(*fields.MutableMessage(&record, field));
    for (int i = 0; i < fields.FieldSize(record, field); ++i) Tidy(*fields.MutableRepeatedMessage(&record, field, i));
}

// Takes out the floats that hold -0.0 and the halves of letters.
void Tidy(Message& record) {
    const Reflection& fields = *record.GetReflection();
    std::vector<const FieldDescriptor*> present;
    // The list is complete before the loop starts, so clearing a field below does not disturb the
    // walk.
    fields.ListFields(record, &present);
    for (const FieldDescriptor* field : present) {
        if (field->cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE) TidyMessages(record, fields, field);
        if (field->cpp_type() == FieldDescriptor::CPPTYPE_STRING) TidyText(record, fields, field);
        // -0.0 compares equal to 0, so this finds it. Repeated floats are left alone, since
        // ClearField would empty the whole list.
        if (field->cpp_type() == FieldDescriptor::CPPTYPE_FLOAT && !field->is_repeated() &&
            fields.GetFloat(record, field) == 0)
            fields.ClearField(&record, field);
    }
}

// In the encoded bytes, where each text keeps its length.
void MakeTextsValid(std::span<char> bytes, const Descriptor& type) {
    // The lower three bits of a tag are the wire type and the rest is the field number: tag 18 is
    // field 2 with a length. Types not listed here, such as groups, leave isSound false and end
    // the walk.
    enum WireType { NUMBER, EIGHT_BYTES, WITH_LENGTH, FOUR_BYTES = 5 };
    google::protobuf::io::CodedInputStream in(reinterpret_cast<const uint8_t*>(bytes.data()),
                                              static_cast<int>(bytes.size()));
    // ReadTag gives 0 at the end of the bytes and also for an unreadable tag.
    while (const uint32_t tag = in.ReadTag()) {
        uint64_t number = 0;
        uint32_t length = 0;
        bool isSound = false;
        switch (tag % 8) {
            case NUMBER: isSound = in.ReadVarint64(&number); break;
            case EIGHT_BYTES: isSound = in.Skip(8); break;
            case FOUR_BYTES: isSound = in.Skip(4); break;
            case WITH_LENGTH: {
                if (!in.ReadVarint32(&length)) return;
                const size_t start = static_cast<size_t>(in.CurrentPosition());
                // Compared with what remains, so that no sum can overflow: with 10 bytes and start
                // 4, a length of 7 exceeds the remaining 6.
                if (length > bytes.size() - start) return;
                const FieldDescriptor* const field = type.FindFieldByNumber(static_cast<int>(tag / 8));
                const std::span<char> content = bytes.subspan(start, length);
                // The span fixes the size, so mending cannot move the bytes behind it or make the
                // stored lengths wrong.
                if (field != nullptr && field->type() == FieldDescriptor::TYPE_STRING) Text::MakeValid(content);
                if (field != nullptr && field->type() == FieldDescriptor::TYPE_MESSAGE)
                    MakeTextsValid(content, *field->message_type());
                isSound = in.Skip(static_cast<int>(length));
            }
        }
        // The rest stays as it is, and the parser in DecodeRecord judges it.
        if (!isSound) return;
    }
}

}  // namespace

std::string EncodeRecord(const Message& record) {
    // The caller's record is const and stays untouched; New makes an empty message of the same
    // concrete type.
    const std::unique_ptr<Message> copy(record.New());
    copy->CopyFrom(record);
    Tidy(*copy);
    return copy->SerializeAsString();
}

bool DecodeRecord(std::string_view bytes, Message& fresh) {
    std::string valid(bytes);
    MakeTextsValid(valid, *fresh.GetDescriptor());
    return fresh.ParseFromString(valid);
}
