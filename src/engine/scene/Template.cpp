/*
 * Makes objects from template files and from living objects. FindIfAny reads each template once
 * and keeps it, and the first Instantiate builds its plan. The second copies in two steps:
 * CopyTree creates all objects and components and notes which stands for which, then a Copier
 * carries the described fields over and turns references within the tree towards the copies. Both
 * place the result in the world last.
 */
#include "engine/scene/Template.h"

#include <map>
#include <memory>
#include <unordered_map>
#include <variant>

#include "engine/core/Log.h"
#include "engine/core/WorldState.h"
#include "engine/scene/Build.h"

const Template* Template::FindIfAny(std::string_view name) {
    static std::map<std::string, std::unique_ptr<Template>, std::less<>> known;
    // Only the part after the last slash counts: "ui/Button" loses 3 characters. Without a slash,
    // npos + 1 wraps to 0 and nothing is removed.
    name.remove_prefix(std::min(name.size(), name.rfind('/') + 1));
    if (const auto found = known.find(name); found != known.end()) return found->second.get();
    // The entry is made before the file is read and stays null on failure, so an unknown name is
    // not looked for on disk again.
    std::unique_ptr<Template>& kind = known[std::string(name)];
    if (std::optional<Plan> plan = LoadPlan("templates/" + std::string(name) + ".plan");
        plan && plan->objects.size() == 1) {
        kind = std::make_unique<Template>();
        kind->name_ = name;
        kind->plan_ = std::move(*plan);
    }
    return kind.get();
}

const Template* Template::Find(std::string_view name) {
    const Template* kind = FindIfAny(name);
    if (kind == nullptr) Log::Once(LogLevel::Warning, "there is no template \"" + std::string(name) + '"');
    return kind;
}

static Object* ParentOf(const Ref<Object>& parent) {
    // No parent at all is fine and gives a topmost object; one that has been destroyed is an
    // error.
    if (parent.IsGone()) throw EmptyRef("the parent of a new object is gone");
    return parent.get();
}

Ref<Object> Instantiate(const Template* kind, Ref<Object> parent) {
    if (kind == nullptr) return nullptr;
    Object* above = ParentOf(parent);
    const std::vector<Object*> tops = Build(kind->GetPlan(), Roots::Unlisted);
    // A Ref taken before Place notices if the object is destroyed in there.
    const Ref<Object> made = tops[0];
    State().Place(tops, above);
    return made;
}

// ---- copies of living objects

namespace {
using Value = std::variant<bool, int, float, std::string, Vec2, Vec3, Color, Rect, Ref<Object>, const Template*,
                           std::vector<Binding>, Ref<Component>, size_t>;

// The parts of the original, each with its counterpart.
struct Twins {
    // Objects and components share this map, keyed by the address of the original.
    std::unordered_map<const Referable*, Referable*> of;

    template <class T>
    void Turn(Ref<T>& ref) const {
        // A target outside the copied tree has no entry, so the copy refers to the same one as the
        // original. An object's twin is an object and a component's twin a component, which the
        // cast relies on.
        if (const auto found = of.find(ref.get()); found != of.end()) ref = static_cast<T*>(found->second);
    }
};

// Notes what a component describes, or gives it to the copy in the same order.
class Copier : public Fields {
public:
    // Keeps a reference, so the twins must outlive the copier.
    explicit Copier(const Twins& twins) : twins_(twins) {}

    // Describe runs twice, first on the original to note its values, then on the copy to write
    // them. They are matched by position alone, so both runs must ask in the same order.
    void Copy(Component& from, Component& to) {
        values_.clear();
        next_ = 0;
        writes_ = false;
        from.Describe(*this);
        writes_ = true;
        to.Describe(*this);
    }

    using Fields::operator();
    void operator()(std::string_view, bool& value, FieldNeed) override { One(value); }
    void operator()(std::string_view, int& value, FieldNeed) override { One(value); }
    void operator()(std::string_view, float& value, FieldNeed) override { One(value); }
    void operator()(std::string_view, std::string& value, FieldNeed) override { One(value); }
    void operator()(std::string_view, Vec2& value, FieldNeed) override { One(value); }
    void operator()(std::string_view, Vec3& value, FieldNeed) override { One(value); }
    void operator()(std::string_view, Color& value, FieldNeed) override { One(value); }
    void operator()(std::string_view, Rect& value, FieldNeed) override { One(value); }
    void operator()(std::string_view, const Template*& value, FieldNeed) override { One(value); }
    void operator()(std::string_view, Ref<Object>& value, FieldNeed) override {
        One(value);
        // Not while noting, as value is then the original's own field.
        if (writes_) twins_.Turn(value);
    }
    void operator()(std::string_view, std::vector<Binding>& value, FieldNeed) override {
        One(value);
        if (writes_)
            for (Binding& binding : value) twins_.Turn(binding.target);
    }
    void Operation(std::string_view, std::function<void()>) override {}

protected:
    void ComponentField(std::string_view, Ref<Component>& value, bool (*)(Component&), FieldNeed) override {
        One(value);
        if (writes_) twins_.Turn(value);
    }
    void EnumField(std::string_view, int& value, const EnumName*, size_t, FieldNeed) override { One(value); }
    size_t BeginList(std::string_view, size_t present, FieldNeed) override {
        // The length is noted like a value. With 3 items in the original and none in the copy, the
        // second run returns 3.
        One(present);
        return present;
    }
    void BeginItem(size_t) override {}
    void EndItem() override {}
    void EndList() override {}
    void BeginRecord(std::string_view, FieldNeed) override {}
    void EndRecord() override {}

private:
    template <class T>
    void One(T& value) {
        if (!writes_)
            values_.emplace_back(value);
        else if (next_ < values_.size())
            if (const T* noted = std::get_if<T>(&values_[next_++])) value = *noted;
    }
    const Twins& twins_;
    std::vector<Value> values_;
    size_t next_ = 0;
    bool writes_ = false;
};

struct Pair {
    Component *from, *to;
};

// Fields are not copied yet: a component may refer to a part further down the tree, whose twin
// does not exist until the whole tree is done.
Object& CopyTree(Object& from, Object* parent, Twins& twins, std::vector<Pair>& pairs) {
    Object& to = WorldState::NewObject(from.Name(), parent, from.IsActiveSelf());
    to.SetLayer(from.Layer());
    for (const std::string& tag : from.Tags()) to.AddTag(tag);
    to.transform.SetLocalPosition(from.transform.LocalPosition());
    to.transform.SetLocalAngle(from.transform.LocalAngle());
    to.transform.SetLocalScale(from.transform.LocalScale());
    twins.of[&from] = &to;
    for (const auto& component : from.Components()) {
        std::unique_ptr<Component> fresh = MakeComponent(TypeName(*component));
        // The rest of the object is still copied. References to this component find no twin and
        // keep pointing at the original's.
        if (fresh == nullptr) {
            Log::Once(LogLevel::Error,
                      from.Name() + ": " + TypeName(*component) + " is not registered and was not copied");
            continue;
        }
        pairs.push_back({component.get(), &WorldState::NewPart(to, std::move(fresh))});
        twins.of[component.get()] = pairs.back().to;
    }
    for (Object* child : from.Children()) CopyTree(*child, &to, twins, pairs);
    return to;
}
}  // namespace

Ref<Object> Instantiate(Ref<Object> original, Ref<Object> parent) {
    Object* above = ParentOf(parent);
    Twins twins;
    std::vector<Pair> pairs;
    // Made without a parent; Place attaches it at the end.
    Object& top = CopyTree(*original, nullptr, twins, pairs);
    Copier copier(twins);
    for (const auto& [from, to] : pairs) {
        const WorldState::SetUp scope(to->object());
        const bool enabled = from->IsEnabled();
        WorldState::Call(*to, "Describe", [&, from = from](Component& c) { copier.Copy(*from, c); });
        to->SetEnabled(enabled);
    }
    Object* const tops[] = {&top};
    const Ref<Object> made = &top;
    // Placed only after the fields are filled, so hooks that run here see the finished copy.
    State().Place(tops, above);
    return made;
}
