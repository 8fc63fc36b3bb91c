#include "save/Record.h"

#include <memory>
#include <vector>

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

namespace {

void ClearNegativeZeros(Message& record) {
    const google::protobuf::Reflection& fields = *record.GetReflection();
    std::vector<const FieldDescriptor*> present;
    fields.ListFields(record, &present);
    for (const FieldDescriptor* field : present) {
        if (field->cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE) {
            if (!field->is_repeated()) {
                ClearNegativeZeros(*fields.MutableMessage(&record, field));
            } else {
                for (int i = 0; i < fields.FieldSize(record, field); ++i)
                    ClearNegativeZeros(*fields.MutableRepeatedMessage(&record, field, i));
            }
        } else if (field->cpp_type() == FieldDescriptor::CPPTYPE_FLOAT && !field->is_repeated()) {
            if (fields.GetFloat(record, field) == 0) fields.ClearField(&record, field);
        }
    }
}

}  // namespace

std::string EncodeRecord(const Message& record) {
    const std::unique_ptr<Message> copy(record.New());
    copy->CopyFrom(record);
    ClearNegativeZeros(*copy);
    return copy->SerializeAsString();
}

bool DecodeRecord(std::string_view bytes, Message& fresh) {
    return fresh.ParseFromArray(bytes.data(), static_cast<int>(bytes.size()));
}
