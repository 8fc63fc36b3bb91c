/*
 * Sets the fields of a component from the values parsed out of a plan. Fill opens a scope on the
 * component's record and calls its Describe, which asks for field after field by name; each
 * overload fetches the value with Take, converts it and writes it. Lists and records nest through
 * the stack scopes_: each Begin call pushes one entry and its End call pops it, so the two must
 * stay paired. Leave reports the names in a record that nobody asked for. Names of objects and
 * operations are looked up in the living tree, so the objects they name must be built before Fill
 * runs.
 */
#include "engine/scene/PlanReader.h"

#include "engine/core/Content.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/core/World.h"
#include "engine/core/WorldState.h"
#include "engine/draw/Atlas.h"
#include "engine/scene/Template.h"

namespace {
// Follows "name/name" below an object; the first name may stand at any depth.
Object* Below(const Object& scope, std::string_view path) {
    // Without a slash this is npos, and substr then takes the whole path as the first name.
    const size_t slash = path.find('/');
    const std::string_view first = path.substr(0, slash);
    for (Object* child : scope.Children()) {
        if (child->Name() != first) continue;
        if (slash == std::string_view::npos) return child;
        // A child of the right name without the rest below it does not end the search, since a
        // sibling of the same name may have it.
        if (Object* found = child->Find(path.substr(slash + 1)).get()) return found;
    }
    // Direct children come first, so a near match beats a deeper one. Further down it goes branch
    // by branch, not level by level.
    for (const Object* child : scope.Children())
        if (Object* found = Below(*child, path)) return found;
    return nullptr;
}

bool HasSkeleton(const std::string& name) {
    return std::filesystem::exists(Content::Folder() / "art" / name / "skeleton");
}

// Below the object, then below its parent, and so on; last the roots themselves.
Object* Outwards(Object& from, std::string_view path) {
    // Ends up as the topmost ancestor. Below looks only beneath its scope and never at the scope's
    // own name, so that one is compared after the loop.
    Object* top = &from;
    for (Object* scope = &from; scope != nullptr; scope = scope->Parent().get()) {
        if (Object* found = Below(*scope, path)) return found;
        top = scope;
    }
    const size_t slash = path.find('/');
    // Here the path has to start at the root itself: "Castle/Gate" needs a root called Castle from
    // which Find reaches Gate, while "Castle" alone gives the root.
    const auto matches = [&](Object& root) -> Object* {
        if (root.Name() != path.substr(0, slash)) return nullptr;
        return slash == std::string_view::npos ? &root : root.Find(path.substr(slash + 1)).get();
    };
    if (Object* found = matches(*top)) return found;
    // The newest first: a scene that lies on top of another finds its own objects.
    const std::vector<Object*>& roots = World::Roots();
    // The index is compared before it is lowered, so the body sees size - 1 down to 0 and the
    // unsigned count ends the loop there.
    for (size_t i = roots.size(); i-- > 0;) {
        if (Object* found = matches(*roots[i])) return found;
        if (Object* found = Below(*roots[i], path)) return found;
    }
    return nullptr;
}
}  // namespace

void PlanReader::Complain(PlanPlace place, const std::string& what) const {
    // A place whose file number lies outside the plan's list is reported under "scene" instead of
    // being read out of bounds.
    const std::string file = place.file < plan_.files.size() ? plan_.files[place.file] : "scene";
    Log::Once(LogLevel::Error, file + ":" + std::to_string(place.line) + ": " + what);
}

void PlanReader::Fill(Component& component, const PlanValue& fields) {
    // Set before Describe runs, because messages take the type name from it and lookups of objects
    // start at its object.
    component_ = &component;
    Enter(&fields);
    component.Describe(*this);
    Leave();
}

void PlanReader::Leave() {
    // A copy, since pop_back destroys the entry that back refers to.
    const Scope scope = scopes_.back();
    scopes_.pop_back();
    if (scope.value == nullptr || scope.isList || scope.value->kind != PlanValue::Record) return;
    // Bit i stands for item i. With the fields a, b and c, of which only a and c were asked for,
    // asked is 5; shifted by 1 its lowest bit is 0, so b is reported.
    for (size_t i = 0; i < std::min<size_t>(scope.value->items.size(), 64); ++i)
        if (!(scope.asked >> i & 1))
            Complain(scope.value->items[i].place,
                     TypeName(*component_) + " has no field \"" + scope.value->items[i].name + '"');
}

const PlanValue* PlanReader::Take(std::string_view name, FieldNeed need) {
    Scope& scope = scopes_.back();
    // The file leaves out the whole record or list. Needed fields inside it are not reported one
    // by one; whoever opened the scope has already complained if it was needed.
    if (scope.value == nullptr) return nullptr;
    if (name.empty()) return scope.value;  // an item of a list
    // The first item of that name wins. A second one with the same name never gets its bit, so
    // Leave reports it.
    if (scope.value->kind == PlanValue::Record)
        for (size_t i = 0; i < scope.value->items.size(); ++i)
            if (scope.value->items[i].name == name) {
                scope.asked |= uint64_t(1) << i;
                return &scope.value->items[i];
            }
    // Also reached when the scope holds a text or a list where a record was due.
    if (need == Needed) Complain(scope.value->place, TypeName(*component_) + " needs \"" + std::string(name) + '"');
    return nullptr;
}

static std::string Quoted(const PlanValue& value) {
    return value.kind == PlanValue::Text   ? '"' + value.text + '"'
           : value.kind == PlanValue::List ? "a list"
                                           : "a record";
}

// A text that cannot be read is reported and the field keeps the value it had; the whole number
// below does the same.
void PlanReader::operator()(std::string_view name, bool& value, FieldNeed need) {
    const PlanValue* given = Take(name, need);
    if (given == nullptr) return;
    if (const auto read = Text::ToBool(given->text))
        value = *read;
    else
        Complain(given->place, Quoted(*given) + " is neither true nor false");
}

void PlanReader::operator()(std::string_view name, int& value, FieldNeed need) {
    const PlanValue* given = Take(name, need);
    if (given == nullptr) return;
    if (const auto read = Text::ToInt(given->text))
        value = *read;
    else
        Complain(given->place, Quoted(*given) + " is not a whole number");
}

void PlanReader::operator()(std::string_view name, float& value, FieldNeed need) {
    const PlanValue* given = Take(name, need);
    size_t count = 0;
    // A list with a single number passes as well. The count is needed only because Numbers fills
    // it in.
    if (given != nullptr) Numbers(*given, &value, 1, 1, count);
}

void PlanReader::operator()(std::string_view name, std::string& value, FieldNeed need) {
    const PlanValue* given = Take(name, need);
    if (given == nullptr) return;
    if (given->kind != PlanValue::Text) return Complain(given->place, "a text is expected here, not " + Quoted(*given));
    value = given->text;
    // The name of the field decides on the check. The text is stored by now, so an unknown drawing
    // or skeleton is reported but stays in the field.
    if ((name.ends_with("sprite") || name.ends_with("Sprite")) && !value.empty() && !HasSprite(value))
        Complain(given->place, "there is no drawing called " + value);
    if (name == "skeleton" && !value.empty() && !HasSkeleton(value))
        Complain(given->place, "there is no skeleton called " + value);
}

// Accepts from least to most numbers, or a single one, which the caller may spread over all parts.
// For least 2 and most 3, counts of 1, 2 and 3 pass, 0 and 4 do not. The array must have room for
// most numbers.
bool PlanReader::Numbers(const PlanValue& value, float* numbers, size_t least, size_t most, size_t& count) const {
    const PlanValue* items = value.kind == PlanValue::List ? value.items.data() : &value;
    count = value.kind == PlanValue::List ? value.items.size() : 1;
    // Four is the largest most that a caller passes; the count is held against most before
    // anything is written here.
    float read[4];
    if (value.kind == PlanValue::Record || count > most || (count < least && count != 1)) {
        Complain(value.place,
                 "expected " + (most == 1 ? "a number" : std::to_string(most) + " numbers") + ", not " + Quoted(value));
        return false;
    }
    for (size_t i = 0; i < count; ++i) {
        const auto number = Text::ToFloat(items[i].text);
        if (!number) {
            Complain(items[i].place, Quoted(items[i]) + " is not a number");
            return false;
        }
        read[i] = *number;
    }
    // Copied only once all of them are read, so a bad item leaves the array alone. Entries past
    // count keep what the caller put there, which the third part of a Vec3 and the fourth of a
    // Color rely on.
    std::copy(read, read + count, numbers);
    return true;
}

void PlanReader::operator()(std::string_view name, Vec2& value, FieldNeed need) {
    const PlanValue* given = Take(name, need);
    float numbers[2];
    size_t count = 0;
    // A lone 2 becomes {2, 2}, while [2, 3] becomes {2, 3}.
    if (given != nullptr && Numbers(*given, numbers, 2, 2, count)) value = {numbers[0], numbers[count == 1 ? 0 : 1]};
}

void PlanReader::operator()(std::string_view name, Vec3& value, FieldNeed need) {
    const PlanValue* given = Take(name, need);
    // The present z is put in first: [4, 5] changes x and y and keeps z.
    float numbers[3] = {0, 0, value.z};
    size_t count = 0;
    if (given == nullptr || !Numbers(*given, numbers, 2, 3, count)) return;
    value = count == 1 ? Vec3(numbers[0], numbers[0], numbers[0]) : Vec3(numbers[0], numbers[1], numbers[2]);
}

void PlanReader::operator()(std::string_view name, Color& value, FieldNeed need) {
    const PlanValue* given = Take(name, need);
    if (given == nullptr) return;
    if (given->kind == PlanValue::Text) {
        if (const auto read = Text::ToColor(given->text))
            value = *read;
        else
            Complain(given->place, Quoted(*given) + " is no colour like \"#FFCC00\"");
        return;
    }
    // With three numbers the fourth stays 1.
    float numbers[4] = {0, 0, 0, 1};
    size_t count = 0;
    if (Numbers(*given, numbers, 3, 4, count)) value = {numbers[0], numbers[1], numbers[2], numbers[3]};
}

void PlanReader::operator()(std::string_view name, Rect& value, FieldNeed need) {
    const PlanValue* given = Take(name, need);
    float numbers[4];
    size_t count = 0;
    if (given == nullptr || !Numbers(*given, numbers, 4, 4, count)) return;
    // Numbers lets a single value through even when four are wanted, so the count is looked at
    // again.
    if (count == 4)
        value = {numbers[0], numbers[1], numbers[2], numbers[3]};
    else
        Complain(given->place, "a box takes [x, y, width, height]");
}

Object* PlanReader::Named(const PlanValue& value) const {
    Object& own = component_->object();
    if (value.kind != PlanValue::Text) {
        Complain(value.place, "the name of an object is expected here, not " + Quoted(value));
        return nullptr;
    }
    // "." is the component's own object and ".." its parent. On a topmost object ".." yields null
    // and is reported like an unknown name.
    Object* found = value.text == "." ? &own : value.text == ".." ? own.Parent().get() : Outwards(own, value.text);
    if (found == nullptr) Complain(value.place, "there is no object \"" + value.text + '"');
    return found;
}

void PlanReader::operator()(std::string_view name, Ref<Object>& value, FieldNeed need) {
    // An unknown name sets the reference to none, unlike in ComponentField, where the field then
    // keeps its value.
    if (const PlanValue* given = Take(name, need)) value = Named(*given);
}

// The plan names an object, not a component. The first component on it that fits accepts is taken,
// so with two of a kind the order of Components decides.
void PlanReader::ComponentField(std::string_view name, Ref<Component>& value, bool (*fits)(Component&),
                                FieldNeed need) {
    const PlanValue* given = Take(name, need);
    if (given == nullptr) return;
    const Object* object = Named(*given);
    if (object == nullptr) return;
    for (const auto& component : object->Components())
        if (fits(*component)) {
            value = component.get();
            return;
        }
    Complain(given->place,
             '"' + given->text + "\" has no component of the kind that \"" + std::string(name) + "\" takes");
}

void PlanReader::operator()(std::string_view name, const Template*& value, FieldNeed need) {
    const PlanValue* given = Take(name, need);
    if (given == nullptr) return;
    // FindIfAny stays silent about an unknown name, so the message below, with file and line, is
    // the one that appears. The field is null then.
    value = Template::FindIfAny(given->text);
    if (value == nullptr) Complain(given->place, "there is no template " + Quoted(*given));
}

void PlanReader::operator()(std::string_view name, std::vector<Binding>& value, FieldNeed need) {
    const PlanValue* given = Take(name, need);
    if (given == nullptr) return;
    // What the file gives replaces the present bindings. An entry that cannot be bound is left out
    // and the others are kept.
    value.clear();
    const PlanValue* items = given->kind == PlanValue::List ? given->items.data() : given;
    const size_t count = given->kind == PlanValue::List ? given->items.size() : 1;
    for (size_t i = 0; i < count; ++i)
        if (Binding binding; Bind(items[i], binding)) value.push_back(std::move(binding));
}

// "Path/To/Object/Component.Operation"; without a path the nearest such component: on this object, on those above,
// below the topmost, and at last wherever there is one when it is called.
bool PlanReader::Bind(const PlanValue& value, Binding& binding) const {
    const std::string_view text = value.text;
    // For "Castle/CastleView.Repair" the dot is at 17 and the slash at 6, so the type is the 10
    // letters from 7 and the path is "Castle". Searching back from the last dot ignores slashes
    // after it.
    const size_t dot = text.rfind('.'), slash = text.rfind('/', dot);
    if (value.kind != PlanValue::Text || dot == std::string_view::npos || dot == 0) {
        Complain(value.place, Quoted(value) + " is no operation like \"Castle/CastleView.Repair\"");
        return false;
    }
    const size_t typeBegin = slash == std::string_view::npos ? 0 : slash + 1;
    binding.type = text.substr(typeBegin, dot - typeBegin);
    binding.operation = text.substr(dot + 1);

    Component* target = nullptr;
    // Made only to ask whether the type knows the operation; it is gone when this returns.
    std::unique_ptr<Component> sample;
    if (slash != std::string_view::npos) {
        // With a path there is no falling back: an object that is not found, or that lacks the
        // component, ends in the complaint below.
        if (const Object* object = Outwards(component_->object(), text.substr(0, slash)))
            target = FindOfType(*object, binding.type);
    } else {
        Object* top = &component_->object();
        for (Object* above = top; above != nullptr && target == nullptr; above = above->Parent().get()) {
            target = FindOfType(*above, binding.type);
            // If nothing turns up on the way, this is left at the topmost object, where the search
            // downwards begins.
            top = above;
        }
        if (target == nullptr) target = FindOfTypeBelow(*top, binding.type);
        if (target == nullptr) sample = MakeComponent(binding.type);
    }
    if (target == nullptr && sample == nullptr) {
        Complain(value.place, "nothing is found for \"" + value.text + '"');
        return false;
    }
    if (!HasOperation(target ? *target : *sample, binding.operation)) {
        Complain(value.place, binding.type + " has no operation \"" + binding.operation + '"');
        return false;
    }
    // Null when only the sample was there. The type and operation names in the binding then remain
    // for the search at the time of the call.
    binding.target = target;
    return true;
}

void PlanReader::EnumField(std::string_view name, int& value, const EnumName* names, size_t count, FieldNeed need) {
    const PlanValue* given = Take(name, need);
    if (given == nullptr) return;
    std::string known;
    for (size_t i = 0; i < count; ++i) {
        if (names[i].name == given->text) {
            value = names[i].value;
            return;
        }
        // Collects the names that did not match; when none did, the message lists the complete
        // choice.
        known += (i ? ", " : "") + std::string(names[i].name);
    }
    Complain(given->place, Quoted(*given) + " is none of " + known);
}

size_t PlanReader::BeginList(std::string_view name, size_t present, FieldNeed need) {
    const PlanValue* given = Take(name, need);
    // Entered even when nothing is given, because EndList pops a scope in either case.
    Enter(given, true);
    // The items already there are still gone through, but Take finds no value in their scopes, so
    // they stay as they are.
    if (given == nullptr) return present;
    return given->kind == PlanValue::List ? given->items.size() : 1;  // one item needs no brackets
}

void PlanReader::BeginItem(size_t index) {
    const PlanValue* list = scopes_.back().value;
    // A value without brackets is its own item. An item is entered without the list mark, so Leave
    // checks the names in it if it is a record.
    Enter(list == nullptr || list->kind != PlanValue::List ? list : &list->items[index]);
}
