/*
 * Calls operations of components by name. Find has a component describe itself to an
 * OperationFinder, which skips the fields and keeps the operation whose name matches. A Binding
 * looks up its component and operation anew at each call, CallAll runs a list of them, and
 * HasOperation only asks whether there is one.
 */
#include "engine/core/Fields.h"

#include "engine/core/Event.h"
#include "engine/core/World.h"

namespace {
// Looks for one operation in what a component describes, and leaves the fields alone.
class OperationFinder : public Fields {
public:
    explicit OperationFinder(std::string_view wanted) : wanted_(wanted) {}
    std::function<void()> found;

    using Fields::operator();
    // These overrides do nothing, so that a search neither reads nor changes a value of the
    // component.
    void operator()(std::string_view, bool&, FieldNeed) override {}
    void operator()(std::string_view, int&, FieldNeed) override {}
    void operator()(std::string_view, float&, FieldNeed) override {}
    void operator()(std::string_view, std::string&, FieldNeed) override {}
    void operator()(std::string_view, Vec2&, FieldNeed) override {}
    void operator()(std::string_view, Vec3&, FieldNeed) override {}
    void operator()(std::string_view, Color&, FieldNeed) override {}
    void operator()(std::string_view, Rect&, FieldNeed) override {}
    void operator()(std::string_view, Ref<Object>&, FieldNeed) override {}
    void operator()(std::string_view, const Template*&, FieldNeed) override {}
    void operator()(std::string_view, std::vector<Binding>&, FieldNeed) override {}
    void Operation(std::string_view name, std::function<void()> operation) override {
        // If a component describes the same name twice, the later operation wins.
        if (name == wanted_) found = std::move(operation);
    }

protected:
    void ComponentField(std::string_view, Ref<Component>&, bool (*)(Component&), FieldNeed) override {}
    void EnumField(std::string_view, int&, const EnumName*, size_t, FieldNeed) override {}
    // Gives back the present length, so that the search asks for no other.
    size_t BeginList(std::string_view, size_t present, FieldNeed) override { return present; }
    void BeginItem(size_t) override {}
    void EndItem() override {}
    void EndList() override {}
    void BeginRecord(std::string_view, FieldNeed) override {}
    void EndRecord() override {}

private:
    // Only borrowed: the finder must not outlive the text, and it lives no longer than one call of
    // Find.
    std::string_view wanted_;
};

// Returns an empty function when no operation has that name; callers test for it.
std::function<void()> Find(Component& target, std::string_view operation) {
    OperationFinder finder(operation);
    target.Describe(finder);
    return std::move(finder.found);
}
}  // namespace

void Binding::operator()() const {
    // A target that was set and is gone since is not replaced: the search by type is only for a
    // binding that never had one.
    const Ref<Component> component = target.WasSet() ? target : World::FindComponent(type);
    if (!component) return;
    if (const auto action = Find(*component, operation)) action();
}

// Takes the list by value, so an operation may change or destroy the list it came from while the
// loop runs.
void CallAll(std::vector<Binding> bindings) {
    for (const Binding& binding : bindings) {
        try {
            binding();
        } catch (...) {
            // One that throws is logged under its operation's name, and the rest still run.
            LogFailure(binding.operation);
        }
    }
}

bool HasOperation(Component& component, std::string_view operation) {
    // Finds the operation without calling it.
    return bool(Find(component, operation));
}
