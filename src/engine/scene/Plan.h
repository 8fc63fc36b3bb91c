// What the asset compiler makes of a scene or template file, with everything inherited and placed already in it, and
// what the game builds objects from. Files and lines are kept for messages.
#pragma once

#include <cstdint>
#include <cstring>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

struct PlanPlace {
    uint16_t file = 0;
    uint32_t line = 0;
};

struct PlanValue {
    enum Kind : uint8_t { Text, List, Record };
    Kind kind = Text;
    PlanPlace place;
    std::string name;  // in a record
    std::string text;
    std::vector<PlanValue> items;
};

struct PlannedComponent {
    std::string type;
    // A record from the start, so that a component without fields still has a valid, empty one.
    PlanValue fields{PlanValue::Record, {}, {}, {}, {}};
};

struct PlannedObject {
    std::string name;
    PlanPlace place;
    // A byte that is copied raw; Build takes anything but 0 as active.
    uint8_t active = 1;
    int32_t layer = 0;
    float position[3] = {0, 0, 0}, scale[3] = {1, 1, 1}, angle = 0;
    std::vector<std::string> tags;
    std::vector<PlannedComponent> components;
    std::vector<PlannedObject> children;
};

struct Plan {
    std::vector<std::string> files;
    std::vector<PlannedObject> objects;
};

// One list of members for writing and reading.
template <class Stream>
void Pass(Stream& s, PlanPlace& v) {
    // The order here is the file's layout. Members go one by one, so this takes 6 bytes and no
    // padding gets in. The bytes carry no names or version: after a change of order or type, plans
    // must be compiled again.
    s(v.file, v.line);
}
template <class Stream>
void Pass(Stream& s, PlanValue& v) {
    // All members are passed whatever the kind, so neither side has to branch; an unused text or
    // list costs the 4 bytes of its size.
    s(v.kind, v.place, v.name, v.text, v.items);
}
template <class Stream>
void Pass(Stream& s, PlannedComponent& v) {
    s(v.type, v.fields);
}
template <class Stream>
void Pass(Stream& s, PlannedObject& v) {
    s(v.name, v.place, v.active, v.layer, v.position, v.scale, v.angle, v.tags, v.components, v.children);
}
template <class Stream>
void Pass(Stream& s, Plan& v) {
    s(v.files, v.objects);
}

// Numbers, enums and arrays are written as they lie in memory, in the machine's own byte order.
// Texts and lists have a 32-bit count in front: "ab" becomes 6 bytes.
class PlanWriter {
public:
    std::string bytes;

    // Takes references that are not const because the reader shares the same Pass functions;
    // writing changes nothing. The fold keeps the members in order from left to right.
    template <class... Members>
    void operator()(Members&... members) {
        (One(members), ...);
    }

private:
    template <class T>
    void One(T& value) {
        if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T> || std::is_array_v<T>)
            bytes.append(reinterpret_cast<const char*>(&value), sizeof value);
        else
            Pass(*this, value);
    }
    void One(std::string& text) {
        Size(text.size());
        bytes += text;
    }
    template <class T>
    void One(std::vector<T>& list) {
        Size(list.size());
        for (T& item : list) One(item);
    }
    void Size(size_t size) {
        // Counts must fit into 32 bits. The local variable is there because One needs something to
        // refer to.
        uint32_t number = uint32_t(size);
        One(number);
    }
};

// The mirror of PlanWriter. It only views the bytes, which must outlive it, but what it fills in
// are copies.
class PlanBytes {
public:
    explicit PlanBytes(std::string_view bytes) : rest_(bytes) {}

    template <class... Members>
    void operator()(Members&... members) {
        (One(members), ...);
    }

private:
    template <class T>
    void One(T& value) {
        // Copied rather than cast, since a number may lie at any address in the bytes.
        if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T> || std::is_array_v<T>)
            std::memcpy(&value, Take(sizeof value).data(), sizeof value);
        else
            Pass(*this, value);
    }
    void One(std::string& text) { text = Take(Size()); }
    template <class T>
    void One(std::vector<T>& list) {
        list.resize(Size());
        for (T& item : list) One(item);
    }
    uint32_t Size() {
        uint32_t size = 0;
        One(size);
        // Each item takes at least one byte, so a count above what is left must be wrong. With 40
        // bytes left, a count of 1000000 throws here, before resize would ask for the memory.
        if (size > rest_.size()) throw std::runtime_error("the file is cut short");
        return size;
    }
    std::string_view Take(size_t size) {
        // Taking exactly what is left is allowed and leaves an empty rest.
        if (size > rest_.size()) throw std::runtime_error("the file is cut short");
        const std::string_view taken = rest_.substr(0, size);
        rest_.remove_prefix(size);
        return taken;
    }
    std::string_view rest_;
};
