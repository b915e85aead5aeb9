/*
 * Turns the JSON of scenes, templates and assets into live objects and fills their members. Each
 * entry function at the end parses one file with an ObjectReader of its own and gives LogPlace
 * that reader's Where(), so messages can name file, object and member. For scenes and templates
 * the order is fixed: AddRoot builds objects and queues a Job per behaviour, ReadAllMembers works
 * the queue off, CheckContent comes last. Templates and assets met on the way go through
 * Resources, which calls back here for those it doesn't know, so readers may nest.
 */
#include "engine/scenes/scene_file.h"
#include <algorithm>
#include <fstream>
#include <sstream>
#include "base/json_text.h"
#include "base/log.h"
#include "base/reflect/value_reader.h"
#include "engine/objects/layers.h"
#include "engine/objects/world.h"
#include "engine/scenes/checked_content.h"
#include "engine/scenes/resources.h"
#include "engine/scenes/scene.h"
#include "engine/ui/rect_transform.h"

namespace json = boost::json;

namespace {
// "scenes/First.json"; false, with the error logged, when it can't be read.
bool ReadContentFile(std::string_view folder, std::string_view path, json::value& content) {
    std::string file = Resources::PathOf(folder, path, ".json");
    if (file.empty()) return false;
    std::ifstream stream(file, std::ios::binary);
    if (!stream) {
        LogError("the file is missing");
        return false;
    }
    std::ostringstream all;
    all << stream.rdbuf();
    std::string text = std::move(all).str();

    json::parse_options options;
    options.allow_comments = options.allow_trailing_commas = true;
    std::string fault;
    content = ParseJson(text, fault, options);
    if (!fault.empty()) LogError(fault);
    return fault.empty();
}

// Tells of a missing thing, unless the search has already told more.
template <class Find>
auto Require(const char* kind, std::string_view path, Find find) {
    // The count tells whether find logged anything: a template read for the first time with broken
    // JSON brings its own error, one without a file brings none, and only then is this one added.
    int errors = ErrorCount();
    auto found = find(path);
    if (!found && errors == ErrorCount()) LogError("there is no ", kind, " ", path);
    return found;
}
Asset* RequireAsset(std::string_view path) {
    // A lambda, since FindAsset also names a function template, and Find can't be deduced from
    // such a set.
    return Require("asset", path, [](std::string_view p) { return Resources::FindAsset(p); });
}
Object* RequireTemplate(std::string_view path) { return Require("template", path, &Resources::Template); }

const ClassType* ClassOf(const Behaviour* behaviour) { return FindClass(typeid(*behaviour)); }

// Builds objects in two passes: first all objects with their behaviours, then the members, since these may
// refer to anything in the file.
class ObjectReader : public ValueReader {
public:
    explicit ObjectReader(std::string file) : _file(std::move(file)) {}

    Object* AddRoot(const json::value& node, Scene* scene) {
        Object* root = Build(node, nullptr, scene, nullptr);
        if (root) _roots.push_back(root);
        return root;
    }

    void ReadAllMembers() {
        for (const Job& job : _jobs) {
            // Where() and FindObject() start from this job. It points into _jobs, so nothing may
            // be queued during this loop.
            _job = &job;
            try {
                ReadMembers(*job.members, *job.type, job.target);
            } catch (const std::exception& error) {
                // A throw costs the rest of this behaviour's members; the other jobs still run.
                LogError(job.type->name, " can't be read: ", error.what());
            }
        }
        _job = nullptr;
    }

    // Once all is in place.
    void CheckContent() {
        for (Object* root : _roots) CheckContent(*root);
    }

    void ReadAsset(const json::object& members, const ClassType& type, void* asset) {
        // With no object in the job, paths to objects find nothing, but "template:" and assets
        // work as usual.
        Job job{nullptr, &type, asset, &members};
        _job = &job;
        ReadMembers(members, type, asset);
        _job = nullptr;
    }

    // "scenes/First.json: Board/Ball: SpriteRenderer.sprite: "
    std::string Where() const {
        std::string where = _file + ": ";
        // While members are read the job says where we are, otherwise the object being built or
        // checked. With Board in _building and Ball unborn, this gives "scenes/First.json:
        // Board/Ball: ".
        const Object* object = _job ? _job->object : _building;
        if (object) where += object->Path();
        if (!_unborn.empty()) where += (object ? "/" : "") + std::string(_unborn);
        if (object || !_unborn.empty()) where += ": ";
        std::string member = Place();
        if (_job && !member.empty()) where += _job->type->name + "." + member + ": ";
        return where;
    }

protected:
    void Fail(const std::string& what) override { LogError(what); }

    const Member* FindMember(const ClassType& type, std::string_view name) override {
        // As written first, then with an underscore: "clicked" reaches _clicked of Button.
        if (const Member* member = type.Find(name)) return member;
        if (const Member* member = type.Find(Concat("_", name))) return member;
        LogError(type.name, " has no member ", name);
        return nullptr;
    }

    void ReadReference(const json::value& from, const ReferenceType& type, void* to) override {
        if (from.is_null()) return void(type.set(to, nullptr));
        if (!from.is_string()) return LogError("must be a path, not ", TextOf(from));
        std::string_view path = from.get_string();
        if (type.target == ReferenceType::ToAsset) {
            Asset* asset = RequireAsset(path);
            if (!asset) return;
            if (!type.set(to, asset))
                LogError("the asset ", path, " is no ", reflect::NameOf(*type.targetId));
            return;
        }
        std::string_view className;
        // Split before the prefix is looked at, so "template:Bricks/Normal#Ball" is the Ball
        // behaviour of that template, and "#Text" leaves an empty path, the object itself.
        if (size_t mark = path.find('#'); mark != path.npos) {
            className = path.substr(mark + 1);
            path = path.substr(0, mark);
        }
        constexpr std::string_view ofTemplates = "template:";
        Object* object = path.starts_with(ofTemplates)
                             ? RequireTemplate(path.substr(ofTemplates.size()))
                             : Require("object", path, [this](std::string_view p) { return FindObject(p); });
        if (!object) return;
        if (type.target == ReferenceType::ToObject) return void(type.set(to, object));
        // The first behaviour that set accepts wins. A class after # must match exactly; a derived
        // class doesn't count.
        for (Behaviour* behaviour : object->Behaviours()) {
            if (!className.empty() && ClassOf(behaviour) != FindClass(className)) continue;
            if (type.set(to, behaviour)) return;
        }
        LogError(object->Path(), " has no ", className.empty() ? reflect::NameOf(*type.targetId) : className);
    }

private:
    // The members of one behaviour or asset still to be read. It owns nothing: the parsed JSON
    // must stay alive and unchanged until the job is done.
    struct Job {
        Object* object;  // none for an asset
        const ClassType* type;
        void* target;
        const json::object* members;
    };
    std::string _file;
    std::vector<Object*> _roots;
    std::vector<Job> _jobs;
    const Job* _job = nullptr;
    const Object* _building = nullptr;
    std::string_view _unborn;  // the name of the object about to be made below it

    // Own behaviours come before the children, so it does no harm that a child leaves _building
    // empty.
    void CheckContent(Object& object) {
        _building = &object;
        for (Behaviour* behaviour : object.Behaviours())
            if (auto* checked = dynamic_cast<ICheckedContent*>(behaviour)) checked->CheckContent();
        for (Object* child : object.Children()) CheckContent(*child);
        _building = nullptr;
    }

    // Paths with a leading slash start at this file's roots, all others at the job's object. None
    // when a step leads above the root.
    Object* FindObject(std::string_view path) const {
        if (path.starts_with('/')) {
            path.remove_prefix(1);
            std::string_view first = path.substr(0, path.find('/'));
            // Roots may share a name, so a root that lacks the rest of the path doesn't end the
            // search. For "/Board/Ball", first is "Board", and substr(6) leaves "Ball".
            for (Object* root : _roots) {
                if (root->name != first) continue;
                if (path.size() == first.size()) return root;
                if (Object* found = root->FindChild(path.substr(first.size() + 1))) return found;
            }
            return nullptr;
        }
        Object* from = _job->object;
        while (from && (path.starts_with("..") || path == "." || path.starts_with("./"))) {
            if (path.starts_with("..")) from = from->Parent();
            // Cuts one step with its slash: "../Other" loses 3 characters and leaves "Other".
            // Without a slash nothing is added to npos, which would wrap to 0 and keep "." in the
            // loop forever; min then cuts the whole rest.
            path.remove_prefix(std::min(path.size(), path.find('/') + size_t(path.find('/') != path.npos)));
        }
        return path.empty() || !from ? from : from->FindChild(path);
    }

    // Reads one node into present, a child that came with a template, or into a new object if
    // there is none. Calls itself by way of ReadEntry for children.
    Object* Build(const json::value& value, Object* parent, Scene* scene, Object* present) {
        const Object* outer = std::exchange(_building, present ? present : parent);
        Object* object = present;
        if (!value.is_object()) {
            LogError("an object must stand in braces, not ", TextOf(value));
        } else {
            const json::object& node = value.get_object();
            if (!object)
                object = Begin(node, parent, scene);
            else if (node.contains("template"))
                LogError("it comes with the template around it, and can't take another one");
            _building = object;
            // Boost.JSON keeps the order of the file, so behaviours are added in it, and an entry
            // sees the effects of those before it.
            for (const auto& [key, entry] : node) ReadEntry(key, entry, *object);
        }
        _building = outer;
        return object;
    }

    // A new object, or a copy of the template that it names.
    Object* Begin(const json::object& node, Object* parent, Scene* scene) {
        Object* object = nullptr;
        const json::value* name = node.if_contains("name");
        if (name && name->is_string()) _unborn = name->get_string();
        if (const json::value* path = node.if_contains("template")) {
            if (!path->is_string()) {
                LogError("template must be a path, not ", TextOf(*path));
            } else if (const Object* original = RequireTemplate(path->get_string())) {
                object = original->CopyAsleep(parent, scene);
                object->name = original->name;
            }
        }
        // Also after a failed template, so the node's other entries and children are still read.
        if (!object) object = Object::CreateAsleep("Object", parent, scene);
        // Left set, it would be added to the object's own path: "Board/Ball/Ball".
        _unborn = {};
        if (parent) object->Wake();  // with its parent
        return object;
    }

    // The value's type is part of the choice: "active": "yes" matches no branch and ends in the
    // error at the bottom.
    void ReadEntry(std::string_view key, const json::value& entry, Object& object) {
        if (key.empty() || (key[0] >= 'A' && key[0] <= 'Z')) return ReadBehaviours(key, entry, object);
        if (key == "template") return;
        if (key == "rect") return ReadRect(entry, object);
        if (key == "children") {
            if (!entry.is_array()) return LogError("children must be a list");
            // A copy made before any entry is read: Build adds children while the loop runs, and
            // these must not be taken for the template's.
            std::vector<Object*> present = object.Children();
            for (const json::value& child : entry.get_array())
                Build(child, &object, nullptr, TakeByName(child, present));
            return;
        }
        if (key == "layer" && entry.is_string()) {
            object.layer = LayerByName(entry.get_string());
        } else if (key == "name" && entry.is_string()) {
            object.name = entry.get_string();
        } else if (key == "tag" && entry.is_string()) {
            object.tag = entry.get_string();
        } else if (key == "active" && entry.is_bool()) {
            object.SetActive(entry.get_bool());
        } else if (key == "at") {
            // Starts from the present value, so "at": [0, -6] leaves z alone.
            object.SetLocalPosition(VectorFrom(key, entry, object.LocalPosition()));
        } else if (key == "angles") {
            object.SetLocalAngles(VectorFrom(key, entry, object.LocalAngles()));
        } else if (key == "angle" && entry.is_number()) {
            object.SetLocalAngle(entry.to_number<float>());
        } else if (key == "scale" && entry.is_number()) {
            float scale = entry.to_number<float>();
            object.SetLocalScale({scale, scale, scale});
        } else if (key == "scale") {
            object.SetLocalScale(VectorFrom(key, entry, object.LocalScale()));
        } else {
            LogError("an object has no entry ", key, " with the value ", TextOf(entry));
        }
    }

    // See scene_file.h for what it may hold. What is left out stays as it was.
    void ReadRect(const json::value& entry, Object& object) {
        if (!entry.is_object()) return LogError("rect must be in braces, not ", TextOf(entry));
        RectTransform& rect = *object.GetOrAdd<RectTransform>();
        const json::object& parts = entry.get_object();
        // The order here doesn't follow the file: anchor first, as a named one sets the pivot too;
        // then pivot, position and size; then stretch, which needs the final pivot and replaces
        // position and size on its axis.
        if (const json::value* anchor = parts.if_contains("anchor")) ReadAnchor(*anchor, rect);
        // Held back until the end, so that {"anchor": "bottom", "stretchX": [0, 0], "size": [0,
        // 220]} can take x from stretchX and y from size.
        Vector2 position = rect.AnchoredPosition(), size = rect.SizeDelta();
        for (const auto& [key, part] : parts) {
            float n[4] = {};
            if (key == "anchor") continue;
            if (key == "pivot" && ReadNumbers(key, part, n, 2)) rect.SetPivot({n[0], n[1]});
            if (key == "at" && ReadNumbers(key, part, n, 2)) position = {n[0], n[1]};
            if (key == "size" && ReadNumbers(key, part, n, 2)) size = {n[0], n[1]};
        }
        // Margins depend on the pivot.
        auto stretch = [&](float Vector2::*axis, float low, float high) {
            Vector2 min = rect.AnchorMin(), max = rect.AnchorMax();
            min.*axis = 0;
            max.*axis = 1;
            rect.SetAnchors(min, max);
            // Size is what the rect has beyond the span of its anchors, here the whole parent.
            // {"stretchX": [20, 0]} with pivot 0.5 gives size -20 and position 20 * 0.5 - 0 = 10:
            // in a parent 100 wide the rect runs from 20 to 100, its middle at 60 instead of 50.
            size.*axis = -low - high;
            position.*axis = low * (1 - rect.Pivot().*axis) - high * rect.Pivot().*axis;
        };
        for (const auto& [key, part] : parts) {
            float n[4] = {};
            if (key == "stretch") {
                if (!ReadNumbers(key, part, n, 4)) continue;
                stretch(&Vector2::x, n[0], n[2]);
                stretch(&Vector2::y, n[1], n[3]);
            } else if (key == "stretchX" || key == "stretchY") {
                if (ReadNumbers(key, part, n, 2))
                    stretch(key == "stretchX" ? &Vector2::x : &Vector2::y, n[0], n[1]);
            } else if (key != "anchor" && key != "pivot" && key != "at" && key != "size") {
                LogError("a rect has no entry ", std::string_view(key));
            }
        }
        rect.SetSizeDelta(size);
        rect.SetAnchoredPosition(position);
    }

    // "topLeft": a point of the parent, and the same one of the rect itself. Numbers are anchors alone.
    static void ReadAnchor(const json::value& anchor, RectTransform& rect) {
        if (anchor.is_array()) {
            float n[4] = {};
            // Two numbers put both anchors on one point, four are the lower left and the upper
            // right one. The pivot stays, unlike with a name.
            bool isPoint = anchor.get_array().size() == 2;
            if (ReadNumbers("anchor", anchor, n, isPoint ? 2 : 4))
                rect.SetAnchors({n[0], n[1]}, isPoint ? Vector2{n[0], n[1]} : Vector2{n[2], n[3]});
            return;
        }
        struct Named {
            std::string_view name;
            Vector2 point;
        };
        static constexpr Named known[] = {
            {"center", {0.5f, 0.5f}}, {"top", {0.5f, 1}},     {"bottom", {0.5f, 0}},
            {"left", {0, 0.5f}},      {"right", {1, 0.5f}},   {"topLeft", {0, 1}},
            {"topRight", {1, 1}},     {"bottomLeft", {0, 0}}, {"bottomRight", {1, 0}}};
        for (const Named& named : known) {
            if (!anchor.is_string() || named.name != std::string_view(anchor.get_string())) continue;
            // "topLeft" puts the pivot at (0, 1) too, so that "at" moves the rect's own upper left
            // corner.
            rect.SetAnchors(named.point, named.point);
            return rect.SetPivot(named.point);
        }
        LogError("anchor must be center, top, topLeft and so on, or 2 or 4 numbers, not ", TextOf(anchor));
    }

    // On false the first numbers may already be written, so check the result before using them.
    // The buffer must hold count numbers.
    static bool ReadNumbers(std::string_view key, const json::value& entry, float* numbers, size_t count) {
        bool fits = entry.is_array() && entry.get_array().size() == count;
        for (size_t i = 0; fits && i < count; ++i) {
            fits = entry.get_array()[i].is_number();
            if (fits) numbers[i] = entry.get_array()[i].to_number<float>();
        }
        if (!fits) LogError(key, " must be a list of ", count, " numbers, not ", TextOf(entry));
        return fits;
    }

    // A template's child that the file changes. Each is changed once: a second entry of the same name means
    // the next such child, or a new one.
    static Object* TakeByName(const json::value& node, std::vector<Object*>& present) {
        const json::value* name = node.is_object() ? node.get_object().if_contains("name") : nullptr;
        if (!name || !name->is_string()) return nullptr;
        // A child that is taken leaves null in present, which later entries skip.
        for (Object*& child : present)
            if (child && child->name == std::string_view(name->get_string()))
                return std::exchange(child, nullptr);
        return nullptr;
    }

    // Parts not given keep those of value: [0, -6] with z at 3 gives (0, -6, 3), and [] changes
    // nothing.
    Vector3 VectorFrom(std::string_view key, const json::value& entry, Vector3 value) {
        float* parts[] = {&value.x, &value.y, &value.z};
        bool fits = entry.is_array() && entry.get_array().size() <= 3;
        for (size_t i = 0; fits && i < entry.get_array().size(); ++i) {
            fits = entry.get_array()[i].is_number();
            if (fits) *parts[i] = entry.get_array()[i].to_number<float>();
        }
        if (!fits) LogError(key, " must be a list of up to three numbers, not ", TextOf(entry));
        return value;
    }

    void ReadBehaviours(std::string_view className, const json::value& entry, Object& object) {
        const ClassType* type = FindClass(className);
        if (!type || !type->behaviour) return LogError("there is no behaviour ", className);
        if (!type->create) return LogError(className, " is only a base of other classes");
        std::vector<Behaviour*> present;  // from the template
        // Collected before any are added: the i-th entry changes the i-th of these, the rest are
        // new. With one AudioSource in the template, "AudioSource": [{...}, {...}] changes it and
        // adds a second.
        for (Behaviour* behaviour : object.Behaviours())
            if (ClassOf(behaviour) == type) present.push_back(behaviour);
        const json::value* values = &entry;
        size_t count = 1;
        if (entry.is_array()) {
            values = entry.get_array().data();
            count = entry.get_array().size();
        }
        for (size_t i = 0; i < count; ++i) {
            if (!values[i].is_object()) {
                LogError(className, " must have its members in braces, not ", TextOf(values[i]));
                continue;
            }
            Behaviour* behaviour = i < present.size() ? present[i] : object.Add(*type->behaviour);
            // The class itself may derive from more than Behaviour: its members count from its own beginning.
            _jobs.push_back({&object, type, dynamic_cast<void*>(behaviour), &values[i].get_object()});
        }
    }
};
}  // namespace

bool ReadSceneFile(std::string_view name, Scene& scene) {
    ObjectReader reader(Concat("scenes/", name, ".json"));
    LogPlace place([&] { return reader.Where(); });
    json::value content;
    if (!ReadContentFile("scenes", name, content)) return false;
    const json::value* objects = content.is_object() ? content.get_object().if_contains("objects") : &content;
    if (!objects || !objects->is_array()) {
        LogError("a scene must be a list of objects");
        return false;
    }
    for (const json::value& node : objects->get_array()) reader.AddRoot(node, &scene);
    // Only now, when all roots are known: a member in the first root may refer to "/Last/Child".
    reader.ReadAllMembers();
    reader.CheckContent();
    return true;
}

Object* ReadTemplateFile(std::string_view path) {
    static std::vector<std::string> reading;  // templates may contain templates, but never themselves
    ObjectReader reader(Concat("templates/", path, ".json"));
    LogPlace place([&] { return reader.Where(); });
    if (std::find(reading.begin(), reading.end(), path) != reading.end()) {
        // When A contains B and B contains A, the third call finds A in reading, before Resources
        // knows it, and logs "A > B > A".
        std::string circle;
        for (const std::string& outer : reading) circle += outer + " > ";
        LogError("the template contains itself: ", circle, path);
        return nullptr;
    }
    json::value content;
    if (!ReadContentFile("templates", path, content)) return nullptr;
    // Stays listed while members are read, so a "template:" reference back to this template counts
    // as a circle, too.
    reading.emplace_back(path);
    Object* object = reader.AddRoot(content, &World::Templates());
    reader.ReadAllMembers();
    reader.CheckContent();
    reading.pop_back();
    return object;
}

void ReadAssetFile(std::string_view path, Asset*& asset) {
    ObjectReader reader(Concat("assets/", path, ".json"));
    LogPlace place([&] { return reader.Where(); });
    json::value content;
    if (!ReadContentFile("assets", path, content)) return;
    if (!content.is_object() || content.get_object().size() != 1 ||
        !content.get_object().begin()->value().is_object())
        return LogError("an asset must be one class with its members: {\"Class\": {...}}");
    const auto& [className, members] = *content.get_object().begin();
    const ClassType* type = FindClass(className);
    if (!type || !type->Is(TypeOf<Asset>()) || !type->create)
        return LogError("there is no asset class ", std::string_view(className));
    // The start of the whole object, which ReadAsset needs; asset may point to a base elsewhere in
    // it.
    void* object = type->create();
    asset = static_cast<Asset*>(type->toReferable(object));
    asset->name = path;
    reader.ReadAsset(members.get_object(), *type, object);
    // Assets in a circle are enabled from the inside out: the inner one's OnEnable runs while the
    // outer one is still being read. After a throw the asset stays available.
    try {
        asset->OnEnable();
    } catch (const std::exception& error) {
        LogError("OnEnable failed: ", error.what());
    }
}
