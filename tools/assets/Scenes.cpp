// Scenes and templates: what is inherited and placed is put in here, so that the game only builds objects.
#include <yaml-cpp/yaml.h>

#include <algorithm>
#include <map>
#include <set>
#include <sstream>

#include "Job.h"
#include "engine/scene/Plan.h"

namespace {

using TemplateFiles = std::map<std::string, fs::path>;  // by name

// Puts one file together with all templates that it names.
class Assembler {
public:
    // Both arguments are kept as references and must outlive the assembler. It makes one plan
    // only, since Scene and Template move plan_ out at the end.
    Assembler(const fs::path& assets, const TemplateFiles& templates) : assets_(assets), templates_(templates) {}

    // The root of a scene is read as the children of a nameless object that is then dropped.
    // Nothing is inherited at that level, so a name with a slash fails. The scene is opened before
    // any template and so has file index 0.
    Plan Scene(const fs::path& file) {
        const Source source = Open(file);
        PlannedObject top;
        AddChildren(top, source.root, source);
        plan_.objects = std::move(top.children);
        return std::move(plan_);
    }

    Plan Template(const std::string& name) {
        plan_.objects.push_back(Make(name));
        return std::move(plan_);
    }

private:
    // Travels along with the nodes, because a node knows its line but not its file.
    struct Source {
        fs::path file;
        uint16_t index;
        YAML::Node root;
    };

    Source Open(const fs::path& file) {
        // Relative and with forward slashes, so that the plan does not depend on where the assets
        // lie or on the platform.
        const std::string name = fs::relative(file, assets_).generic_string();
        const auto known = std::find(plan_.files.begin(), plan_.files.end(), name);
        const uint16_t index = uint16_t(known - plan_.files.begin());
        if (known == plan_.files.end()) plan_.files.push_back(name);
        try {
            return {file, index, YAML::Load(ReadFile(file))};
        } catch (const YAML::Exception& e) {
            // yaml-cpp counts lines from 0. Its what() would name the position a second time, so
            // the bare msg is taken.
            throw SourceError(file, e.mark.line + 1, e.msg);
        }
    }

    [[noreturn]] static void Fail(const Source& source, const YAML::Node& node, const std::string& what) {
        throw SourceError(source.file, node.Mark().line + 1, what);
    }
    static PlanPlace PlaceOf(const Source& source, const YAML::Node& node) {
        return {source.index, uint32_t(node.Mark().line + 1)};
    }

    // Gives a copy, so that one user of a template can change it without touching the next. The
    // name must be in templates_; Apply checks that before it calls.
    PlannedObject Make(const std::string& name) {
        const auto ready = made_.find(name);
        if (ready != made_.end()) return ready->second;
        const Source source = Open(templates_.at(name));
        // open_ is the chain of templates being put together right now, in which Apply looks for
        // circles. A name left in it would make a later, harmless use look like a circle.
        open_.push_back(name);
        PlannedObject object;
        object.name = name;
        object.place = PlaceOf(source, source.root);
        Apply(object, source.root, source);
        open_.pop_back();
        return made_[name] = object;
    }

    // Changes an object as a file says: its kind first, since all else changes that.
    void Apply(PlannedObject& object, const YAML::Node& node, const Source& source) {
        // "crate:" with nothing after it is allowed and leaves the object as it was.
        if (node.IsNull()) return;
        if (!node.IsMap()) Fail(source, node, "an object is written as \"name: {Component: {...}}\"");
        if (const YAML::Node kind = node["is"]) {
            const std::string name = TextOf(kind, source);
            if (!templates_.count(name)) Fail(source, kind, "there is no template \"" + name + '"');
            if (std::find(open_.begin(), open_.end(), name) != open_.end()) {
                // If a is made from b and b from a, assembling a reports "a > b > a".
                std::string circle;
                for (const std::string& step : open_) circle += step + " > ";
                Fail(source, kind, "templates in a circle: " + circle + name);
            }
            const std::string ownName = object.name;
            // This replaces the whole object, children and components too, so whatever was set
            // before is lost and only the name is carried over. The place becomes the line of "is"
            // in the file that uses the template.
            object = Make(name);
            object.name = ownName;
            object.place = PlaceOf(source, kind);
        }
        for (const auto& entry : node) {
            const YAML::Node &key = entry.first, &value = entry.second;
            const std::string name = TextOf(key, source);
            if (name == "is") continue;
            if (name == "at")
                Numbers(object.position, value, source, false);
            else if (name == "scale")
                Numbers(object.scale, value, source, true);
            else if (name == "angle")
                object.angle = Number(value, source);
            else if (name == "active")
                object.active = YesOrNo(value, source);
            else if (name == "layer")
                object.layer = int(Number(value, source));
            else if (name == "tags")
                AddTags(object, value, source);
            else if (name == "children")
                AddChildren(object, value, source);
            else if (!name.empty() && name[0] >= 'A' && name[0] <= 'Z')
                AddComponents(object, name, key, value, source);
            else
                Fail(source, key,
                     "an object has no \"" + name +
                         "\"; it has is, at, angle, scale, active, tags, layer, children and components, which begin "
                         "with a capital");
        }
    }

    // A map is matched with the children that were there before it, a list is not. So {lamp:
    // {...}} changes an inherited lamp, while a list with a lamp puts a second one beside it.
    void AddChildren(PlannedObject& object, const YAML::Node& node, const Source& source) {
        if (node.IsNull()) return;
        // A list gives new objects, also of one name; names change what is inherited.
        if (node.IsSequence()) {
            for (const YAML::Node& item : node)
                for (const auto& entry : item)
                    NewChild(object, TextOf(entry.first, source), entry.first, entry.second, source);
            return;
        }
        if (!node.IsMap()) Fail(source, node, "objects are written as \"name: {...}\"");
        // Counted before the loop, because NewChild makes the list longer: an entry must not be
        // matched with a child that this same map has added.
        const size_t inherited = object.children.size();
        std::set<std::string> seen;
        for (const auto& entry : node) {
            const YAML::Node &key = entry.first, &value = entry.second;
            const std::string name = TextOf(key, source);
            if (!seen.insert(name).second)
                Fail(source, key, "\"" + name + "\" stands here twice; siblings of one name are written as a list");
            // The pointer leads into object.children, where the next push_back may move
            // everything, so it is looked up afresh for each key.
            if (PlannedObject* known = Below(object, name, inherited))
                Apply(*known, value, source);
            else if (name.find('/') != std::string::npos)
                Fail(source, key, "there is no inherited object \"" + name + '"');
            else
                NewChild(object, name, key, value, source);
        }
    }

    void NewChild(PlannedObject& object, const std::string& name, const YAML::Node& key, const YAML::Node& value,
                  const Source& source) {
        PlannedObject child;
        child.name = name;
        // Holds unless the child has an "is", whose line Apply then takes instead.
        child.place = PlaceOf(source, key);
        Apply(child, value, source);
        object.children.push_back(std::move(child));
    }

    // Follows a path like "arm/hand": arm is sought among the first count children, hand among all
    // children of that arm. The first child of a name decides; if the rest of the path is not
    // below it, later siblings of that name are not tried.
    static PlannedObject* Below(PlannedObject& object, const std::string& path, size_t count) {
        const size_t slash = path.find('/');
        for (size_t i = 0; i < std::min(count, object.children.size()); ++i) {
            PlannedObject& child = object.children[i];
            if (child.name != path.substr(0, slash)) continue;
            return slash == std::string::npos ? &child : Below(child, path.substr(slash + 1), SIZE_MAX);
        }
        return nullptr;
    }

    // The first component of this type is changed, or made; a list speaks of several.
    void AddComponents(PlannedObject& object, const std::string& type, const YAML::Node& key, const YAML::Node& node,
                       const Source& source) {
        // A single map counts as a list of one. Item i goes to the i-th component of the type, so
        // a list of two changes one inherited component and adds another.
        const size_t count = node.IsSequence() ? node.size() : 1;
        for (size_t i = 0; i < count; ++i) {
            const YAML::Node fields = node.IsSequence() ? node[i] : node;
            if (!fields.IsNull() && !fields.IsMap()) Fail(source, key, type + " takes its fields as {name: value}");
            PlannedComponent& component = Component(object, type, i);
            component.fields.place = PlaceOf(source, key);
            if (fields.IsNull()) continue;
            // A field is replaced whole, not merged: if size: {w: 2, h: 3} is inherited and size:
            // {w: 4} is written, h is gone.
            for (const PlanValue& field : ValueOf(fields, source).items) {
                auto& items = component.fields.items;
                const auto old =
                    std::find_if(items.begin(), items.end(), [&](const PlanValue& v) { return v.name == field.name; });
                if (old == items.end())
                    items.push_back(field);
                else
                    *old = field;
            }
        }
    }

    // The type is tested first, so index goes down only at components of that type. With index 1
    // the first match lowers it to 0 and the second is returned. The reference holds until another
    // component is added.
    static PlannedComponent& Component(PlannedObject& object, const std::string& type, size_t index) {
        for (PlannedComponent& component : object.components)
            if (component.type == type && index-- == 0) return component;
        object.components.push_back({});
        object.components.back().type = type;
        return object.components.back();
    }

    // Scalars stay text: 5 and "5" give the same value, and no number is read here.
    PlanValue ValueOf(const YAML::Node& node, const Source& source) {
        PlanValue value;
        value.place = PlaceOf(source, node);
        if (node.IsScalar())
            value.text = node.Scalar();
        else if (node.IsSequence()) {
            value.kind = PlanValue::List;
            for (const YAML::Node& item : node) value.items.push_back(ValueOf(item, source));
        } else if (node.IsMap()) {
            value.kind = PlanValue::Record;
            for (const auto& entry : node) {
                const YAML::Node &key = entry.first, &item = entry.second;
                value.items.push_back(ValueOf(item, source));
                value.items.back().name = TextOf(key, source);
                // ValueOf has set the line of the value; the line of the key replaces it, which
                // differs when the value begins further down.
                value.items.back().place = PlaceOf(source, key);
            }
        }
        return value;
    }

    static std::string TextOf(const YAML::Node& node, const Source& source) {
        if (!node.IsScalar()) Fail(source, node, "a name is expected here");
        return node.Scalar();
    }

    static bool YesOrNo(const YAML::Node& node, const Source& source) {
        bool value = false;
        // decode reports failure by its result instead of throwing, and takes yes, no, on and off
        // as well.
        if (!YAML::convert<bool>::decode(node, value)) Fail(source, node, "true or false is expected here");
        return value;
    }

    static float Number(const YAML::Node& node, const Source& source) {
        try {
            return node.as<float>();
        } catch (const YAML::Exception&) {
            Fail(source, node, "a number is expected here");
        }
    }

    // [x, y] leaves the third number as it was, inherited or default. With oneForAll, "scale: 2"
    // means 2, 2, 2, while "at: 2" fails.
    static void Numbers(float (&numbers)[3], const YAML::Node& node, const Source& source, bool oneForAll) {
        if (node.IsScalar() && oneForAll) {
            std::fill(numbers, numbers + 3, Number(node, source));
            return;
        }
        if (!node.IsSequence() || node.size() < 2 || node.size() > 3)
            Fail(source, node, "[x, y] or [x, y, z] is expected here");
        for (size_t i = 0; i < node.size(); ++i) numbers[i] = Number(node[i], source);
    }

    static void AddTags(PlannedObject& object, const YAML::Node& node, const Source& source) {
        const size_t count = node.IsSequence() ? node.size() : 1;
        for (size_t i = 0; i < count; ++i) {
            const std::string tag = TextOf(node.IsSequence() ? node[i] : node, source);
            // Tags can only be added to the inherited ones, not taken away.
            if (std::find(object.tags.begin(), object.tags.end(), tag) == object.tags.end()) object.tags.push_back(tag);
        }
    }

    const fs::path& assets_;
    const TemplateFiles& templates_;
    Plan plan_;
    // Finished templates, so that one used many times in a plan is read and put together once.
    std::map<std::string, PlannedObject> made_;
    std::vector<std::string> open_;
};

// The names after "is:", without reading the YAML: enough to know which files a file depends on.
std::vector<std::string> NamedIn(const std::string& text, const TemplateFiles& templates) {
    std::vector<std::string> names;
    // A hit in a comment or at the end of a longer word, as in "this:", at most adds inputs to a
    // job, and only if a template has the name that follows.
    for (size_t at = text.find("is:"); at != std::string::npos; at = text.find("is:", at + 3)) {
        // For is: "crate" the first quote is skipped and the second ends the name, which gives
        // crate.
        const size_t begin = text.find_first_not_of(" \"'", at + 3);
        if (begin == std::string::npos) break;
        const std::string name = text.substr(begin, text.find_first_of(" \"',}\r\n#", begin) - begin);
        if (templates.count(name)) names.push_back(name);
    }
    return names;
}

// The drawings that a scene shows, a line each, in the order of its objects: they are read before it needs them.
void ListSprites(const PlanValue& value, std::vector<std::string>& sprites) {
    if (value.name == "sprite" && !value.text.empty() && std::ranges::find(sprites, value.text) == sprites.end())
        sprites.push_back(value.text);
    for (const PlanValue& item : value.items) ListSprites(item, sprites);
}
// An object's own components come before its children. Objects that are not active are listed too.
void ListSprites(const std::vector<PlannedObject>& objects, std::vector<std::string>& sprites) {
    for (const PlannedObject& object : objects) {
        for (const PlannedComponent& component : object.components) ListSprites(component.fields, sprites);
        ListSprites(object.children, sprites);
    }
}

std::vector<Job> PlanScenes(const fs::path& assets) {
    // Shared, because the jobs outlive this function and the Assembler inside each only refers to
    // the map.
    auto templates = std::make_shared<TemplateFiles>();
    std::vector<Job> jobs;
    for (const fs::path& file : FilesIn(assets / "templates", ".yaml")) {
        // The stem of the file is the template's name. emplace keeps the earlier file, which the
        // message then shows.
        const auto [first, isNew] = templates->emplace(file.stem().string(), file);
        if (!isNew) throw SourceError(file, 0, "another template has this name: " + first->second.string());
    }
    std::map<std::string, std::vector<std::string>> namedBy;
    // Needs a loop of its own, since NamedIn accepts only names that are already in the map.
    for (const auto& [name, file] : *templates) namedBy[name] = NamedIn(ReadFile(file), *templates);

    // Follows names from template to template: if a scene names lamp, lamp names post and post
    // names wood, all three files become inputs. The set lets each name through once, so a circle
    // ends the search here and is reported only when the job runs.
    const auto add = [&](const fs::path& file, const std::string& kind, std::vector<std::string> uses) {
        std::set<std::string> all;
        while (!uses.empty()) {
            const std::string name = uses.back();
            uses.pop_back();
            if (!all.insert(name).second) continue;
            uses.insert(uses.end(), namedBy[name].begin(), namedBy[name].end());
        }
        Job job;
        job.name = kind + " " + file.stem().string();
        job.recipe = (kind == "scene" ? "plan 2 " : "plan 1 ") + fs::relative(file, assets).generic_string();
        job.inputs = {file};
        // A template begins the search with its own name, but its file is the first input already.
        for (const std::string& name : all)
            if (templates->at(name) != file) job.inputs.push_back(templates->at(name));
        const fs::path output = fs::path(kind + "s") / (file.stem().string() + ".plan");
        // replace_extension changes the path it is called on, hence the copy: scenes/dock.plan
        // stays and scenes/dock.sprites comes beside it.
        const fs::path sprites = fs::path(output).replace_extension(".sprites");
        job.outputs = {output};
        if (kind == "scene") job.outputs.push_back(sprites);
        job.run = [=](const fs::path& content) {
            Assembler assembler(assets, *templates);
            Plan plan = kind == "scene" ? assembler.Scene(file) : assembler.Template(file.stem().string());
            PlanWriter writer;
            writer(plan);
            WriteFile(content / output, writer.bytes);
            if (kind != "scene") return;
            std::vector<std::string> shown;
            ListSprites(plan.objects, shown);
            std::string lines;
            for (const std::string& sprite : shown) lines += sprite + "\n";
            WriteFile(content / sprites, lines);
        };
        jobs.push_back(std::move(job));
    };
    for (const auto& [name, file] : *templates) add(file, "template", {name});
    for (const fs::path& file : FilesIn(assets / "scenes", ".yaml"))
        add(file, "scene", NamedIn(ReadFile(file), *templates));
    return jobs;
}
REGISTER_PLANNER(PlanScenes);

}  // namespace
