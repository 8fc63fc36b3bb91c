/*
 * Writes batches of commands as compact JSON and reads them back. AppendBatch puts every value
 * into quotes, so what arrives is Text whatever kind was sent, and the Read methods of Command
 * turn it into numbers again. GetDataFromNetwork tries FastReader, which knows only the writer's
 * exact form, and if that gives up hands the whole text to a general JSON parser. Both fill the
 * same batch, so it is emptied between the tries.
 */
#include "battle/net/CommandText.h"

#include <charconv>
#include <cmath>
#include <cstring>
#include <nlohmann/json.hpp>

#include "engine/core/Text.h"

namespace CommandText {
namespace {

// What a JSON text and a message line can hold as it is.
bool IsPlain(std::string_view text) {
    // Space, control characters, DEL and everything outside ASCII count as not plain, as do the
    // two characters that JSON escapes.
    for (const char c : text)
        if (static_cast<unsigned char>(c) <= ' ' || static_cast<unsigned char>(c) >= 0x7f || c == '"' || c == '\\')
            return false;
    return true;
}

void AppendEscaped(std::string& out, std::string_view text) {
    // Bad UTF-8 becomes a replacement character: a name must not be able to stop the stream.
    std::string quoted = nlohmann::json(text).dump(-1, ' ', true, nlohmann::json::error_handler_t::replace);
    // dump puts quotes around the text, and AppendBatch writes its own, so the outer two are cut
    // off.
    for (const char c : std::string_view(quoted).substr(1, quoted.size() - 2)) {
        if (c == ' ')
            out += "\\u0020";
        else
            out += c;
    }
}

// Walks once over the text without building a tree. A false result says only that the expected
// form was not met, and commands read up to there stay in the batch.
class FastReader {
public:
    explicit FastReader(std::string_view text) : at_(text.data()), end_(at_ + text.size()) {}

    // Only the form that AppendBatch writes for plain texts.
    bool Read(PipeCommand& batch) {
        if (!Skip("{\"F\":") || !Number(batch.FrameIndex) || !Skip(",\"C\":[")) return false;
        if (Skip("]}")) return at_ == end_;
        do {
            int id = 0;
            // An id must fit the one byte that CommandList keeps for it.
            if (!Skip("{\"C\":") || !Number(id) || id < 0 || id > 255 || !Skip(",\"P\":[")) return false;
            values_.clear();
            if (!Skip("]}")) {
                do {
                    if (!Text()) return false;
                } while (Skip(','));
                if (!Skip("]}")) return false;
            }
            if (values_.size() > MAX_VALUES) return false;
            batch.CommandListInFrame.Add(static_cast<COMMAND_ID>(id), values_);
        } while (Skip(','));
        return Skip("]}") && at_ == end_;
    }

private:
    // Moves on only when it matches, so after a failed try another can follow from the same place.
    bool Skip(char c) {
        if (at_ == end_ || *at_ != c) return false;
        ++at_;
        return true;
    }
    template <size_t size>
    bool Skip(const char (&expected)[size]) {
        if (size_t(end_ - at_) < size - 1 || std::memcmp(at_, expected, size - 1) != 0) return false;
        at_ += size - 1;
        return true;
    }
    bool Number(int& value) {
        const auto [end, error] = std::from_chars(at_, end_, value);
        at_ = end;
        return error == std::errc();
    }
    bool Text() {
        if (!Skip('"')) return false;
        const char* const start = at_;
        while (at_ != end_ && *at_ != '"') {
            // Escapes and non-ASCII need decoding or checking, which is left to ReadAnyForm.
            if (*at_ == '\\' || static_cast<unsigned char>(*at_) < ' ' || static_cast<unsigned char>(*at_) >= 0x80)
                return false;
            ++at_;
        }
        if (at_ == end_) return false;
        // A view into the input; CommandList::Add copies the characters, so the batch does not
        // depend on the text.
        values_.emplace_back(std::string_view(start, size_t(at_ - start)));
        ++at_;
        return true;
    }

    const char* at_;
    const char* const end_;
    // Shared by all readers of a thread, so its memory is kept from batch to batch; Read clears it
    // before each command.
    static thread_local std::vector<Parameter> values_;
};
thread_local std::vector<Parameter> FastReader::values_;

bool ReadAnyForm(std::string_view text, PipeCommand& batch) {
    // With exceptions off a bad text gives a discarded value, which is no object.
    const nlohmann::json json = nlohmann::json::parse(text, nullptr, false);
    if (!json.is_object()) return false;
    const auto number = [](const nlohmann::json& object, const char* key) -> std::optional<int> {
        const auto found = object.find(key);
        // A missing key counts as 0, which GetDataFromCommandStringData relies on: it gives no
        // frame.
        if (found == object.end()) return 0;
        if (!found->is_number_integer()) return std::nullopt;
        const auto value = found->get<int64_t>();
        // 3000000000 fits 64 bits but not 32, and is refused rather than cut.
        if (value != int32_t(value)) return std::nullopt;
        return int(value);
    };
    const std::optional<int> frame = number(json, "F");
    if (!frame) return false;
    batch.FrameIndex = *frame;
    const auto commands = json.find("C");
    if (commands == json.end()) return true;
    if (!commands->is_array()) return false;
    for (const nlohmann::json& command : *commands) {
        if (!command.is_object()) return false;
        const std::optional<int> id = number(command, "C");
        if (!id || *id < 0 || *id > 255) return false;
        std::vector<Parameter> values;
        if (const auto texts = command.find("P"); texts != command.end()) {
            if (!texts->is_array()) return false;
            for (const nlohmann::json& value : *texts) {
                if (!value.is_string()) return false;
                values.emplace_back(value.get_ref<const std::string&>());
            }
        }
        if (values.size() > MAX_VALUES) return false;
        batch.CommandListInFrame.Add(static_cast<COMMAND_ID>(*id), values);
    }
    return true;
}

}  // namespace

void Append(std::string& text, const Parameter& value) {
    switch (value.kind) {
        case Parameter::Kind::Int: Text::Append(text, value.number); break;
        case Parameter::Kind::Float: Text::Append(text, value.real); break;
        case Parameter::Kind::Bool: text += value.number != 0 ? "True" : "False"; break;
        case Parameter::Kind::Text: text += value.text; break;
    }
}

bool IsEndlessNumber(std::string_view text) {
    float value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // "inf" and "nan" pass; "1.5" is finite, and in "inf1" the end is not reached.
    return error == std::errc() && end == text.data() + text.size() && !std::isfinite(value);
}

void AppendBatch(std::string& text, const PipeCommand& batch) {
    text += "{\"F\":";
    Text::Append(text, batch.FrameIndex);
    text += ",\"C\":[";
    bool isFirstCommand = true;
    for (const Command command : batch.CommandListInFrame) {
        text += isFirstCommand ? "{\"C\":" : ",{\"C\":";
        isFirstCommand = false;
        Text::Append(text, static_cast<int>(command.CommandID));
        text += ",\"P\":[";
        for (size_t i = 0; i < command.Count(); ++i) {
            text += i == 0 ? "\"" : ",\"";
            const Parameter value = command.At(i);
            if (value.kind == Parameter::Kind::Text && !IsPlain(value.text))
                AppendEscaped(text, value.text);
            else
                Append(text, value);
            text += '"';
        }
        text += "]}";
    }
    text += "]}";
}

bool GetDataFromNetwork(std::string_view text, PipeCommand& batch) {
    const auto empty = [&] {
        batch.FrameIndex = 0;
        batch.CommandListInFrame.Clear();
    };
    empty();
    if (text.size() > MAX_BYTES) return false;
    if (FastReader(text).Read(batch)) return true;
    // The failed reader may have added commands before it gave up, say the first of two, and these
    // would otherwise stand twice.
    empty();
    if (ReadAnyForm(text, batch)) return true;
    empty();
    return false;
}

std::optional<CommandList> GetDataFromCommandStringData(std::string_view text) {
    PipeCommand batch;
    // Wrapped as a batch without a frame, so ReadAnyForm does the reading. The size test refuses
    // an empty text and two commands with a comma between them.
    if (!GetDataFromNetwork("{\"C\":[" + std::string(text) + "]}", batch) || batch.CommandListInFrame.Size() != 1)
        return std::nullopt;
    return std::move(batch.CommandListInFrame);
}

std::string Readable(const Command& command) {
    std::string line(NameOf(command.CommandID));
    if (line.empty()) line = "command " + std::to_string(static_cast<int>(command.CommandID));
    for (size_t i = 0; i < command.Count(); ++i) {
        line += ' ';
        Append(line, command.At(i));
    }
    return line;
}

}  // namespace CommandText
