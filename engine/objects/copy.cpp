/*
 * Copies an object with its behaviours and children in two passes. CopyPart first builds the whole
 * tree and notes each original with its copy; after that, Relink turns references that still lead
 * to an original towards its copy. What to copy in a behaviour comes from a CopyPlan, made at the
 * first copy of its class and kept. The copy stays asleep until it is complete and attached, and
 * Copy then wakes it.
 */
#include <algorithm>
#include <cstring>
#include <unordered_map>
#include "base/log.h"
#include "base/reflect/type_info.h"
#include "engine/objects/object.h"
#include "engine/objects/world.h"
#include "engine/ui/rect_transform.h"

namespace {
// How to copy the members of one class, worked out once: what can be copied byte by byte goes in few long
// runs, and only members that may hold references to objects are looked at again.
struct CopyPlan {
    struct Run {
        ptrdiff_t offset;
        size_t size;
    };
    std::vector<Run> runs;
    // A member can be in referring and also in runs or assigned: it is copied first, still leading
    // to the original, and relinked afterwards.
    std::vector<Member> assigned, referring;
};

// Classes can contain themselves through lists or maps, so a type met again answers false. That
// loses nothing: its first visit is either still under way or has found nothing, because a true
// ends the whole search.
bool MayRefer(const Type& type, std::vector<const Type*>& seen) {
    if (std::find(seen.begin(), seen.end(), &type) != seen.end()) return false;
    seen.push_back(&type);
    switch (type.kind) {
        // Only objects and behaviours are noted as copied, so a reference to an asset never needs
        // relinking.
        case Type::Reference: return static_cast<const ReferenceType&>(type).target != ReferenceType::ToAsset;
        case Type::List: return MayRefer(static_cast<const ListType&>(type).element(), seen);
        case Type::Map: return MayRefer(static_cast<const MapType&>(type).element(), seen);
        case Type::Optional: return MayRefer(static_cast<const OptionalType&>(type).element(), seen);
        case Type::Class:
            for (const Member& member : static_cast<const ClassType&>(type).Members())
                if (MayRefer(member.type(), seen)) return true;
            return false;
        default: return false;
    }
}

CopyPlan MakePlan(const ClassType& type) {
    CopyPlan plan;
    for (const Member& member : type.Members()) {
        const Type& memberType = member.type();
        std::vector<const Type*> seen;
        if (MayRefer(memberType, seen)) plan.referring.push_back(member);
        // A member that is neither plain nor assignable gets into no copying list: the copy keeps
        // what its constructor gave it.
        if (memberType.isPlain)
            plan.runs.push_back({member.offset, memberType.size});
        else if (memberType.assign)
            plan.assigned.push_back(member);
    }
    // Sorted by offset, neighbours without a gap become one run. Runs of (offset 8, size 4), (12,
    // 4) and (20, 8) end as (8, 8) and (20, 8), since 8 + 8 is 16 and not 20. The result is
    // written over the front of the same list, which is then cut to length.
    std::sort(plan.runs.begin(), plan.runs.end(), [](auto& a, auto& b) { return a.offset < b.offset; });
    size_t last = 0;
    for (size_t i = 1; i < plan.runs.size(); ++i) {
        CopyPlan::Run &before = plan.runs[last], run = plan.runs[i];
        if (before.offset + ptrdiff_t(before.size) == run.offset)
            before.size += run.size;
        else
            plan.runs[++last] = run;
    }
    if (!plan.runs.empty()) plan.runs.resize(last + 1);
    return plan;
}
// The references returned stay valid while the map grows, as an unordered_map doesn't move its
// elements; CopyWork keeps pointers to them. A class without a description gets an empty plan,
// which is kept too, so the warning comes once for each class.
const CopyPlan& PlanOf(const BehaviourClass& behaviourClass, const Behaviour& behaviour) {
    static std::unordered_map<const BehaviourClass*, CopyPlan> plans;
    auto known = plans.find(&behaviourClass);
    if (known != plans.end()) return known->second;
    const ClassType* type = FindClass(behaviourClass);
    if (!type)
        LogWarning("Copies of ", reflect::NameOf(typeid(behaviour)),
                   " start without its members: the class has no REGISTER line");
    return plans.emplace(&behaviourClass, type ? MakePlan(*type) : CopyPlan()).first->second;
}
}  // namespace

// What was copied, so that references inside the copied part can lead into the copy.
struct Object::CopyWork {
    // Ordered by the original alone, so a search needs no copy to compare with.
    struct Pair {
        const Referable* original;
        Referable* copy;
        bool operator<(const Pair& other) const { return original < other.original; }
    };
    struct Referrer {
        const CopyPlan* plan;
        void* behaviour;
    };
    std::vector<Pair> pairs;
    std::vector<Referrer> referrers;

    // Changes references in place, down through lists, maps, optionals and nested classes. It
    // needs pairs to be sorted. A reference to something outside the copied part finds no pair and
    // goes on leading where it did.
    void Relink(const Type& type, void* value) const {
        switch (type.kind) {
            case Type::Reference: {
                const auto& reference = static_cast<const ReferenceType&>(type);
                Pair wanted{reference.get(value), nullptr};
                auto at = std::lower_bound(pairs.begin(), pairs.end(), wanted);
                if (at != pairs.end() && at->original == wanted.original) reference.relink(value, at->copy);
                return;
            }
            case Type::List: {
                const auto& list = static_cast<const ListType&>(type);
                return list.each(value, [&, &element = list.element()](const void* each) {
                    Relink(element, const_cast<void*>(each));
                });
            }
            case Type::Map: {
                const auto& map = static_cast<const MapType&>(type);
                return map.each(value, [&, &element = map.element()](std::string_view, const void* each) {
                    Relink(element, const_cast<void*>(each));
                });
            }
            case Type::Optional: {
                const auto& optional = static_cast<const OptionalType&>(type);
                if (const void* inner = optional.get(value))
                    Relink(optional.element(), const_cast<void*>(inner));
                return;
            }
            case Type::Class:
                for (const Member& member : static_cast<const ClassType&>(type).Members())
                    Relink(member.type(), member.In(value));
                return;
            default: return;
        }
    }
};

// Links the children directly, without World: the finished tree is attached once, by its topmost
// object. The asleep mark isn't copied, and one on the topmost object is enough to keep all below
// it inactive.
Object* Object::CopyPart(CopyWork& work) const {
    auto* copy = new Object;
    copy->name = name;
    copy->tag = tag;
    copy->layer = layer;
    copy->_position = _position;
    copy->_angles = _angles;
    copy->_scale = _scale;
    copy->_activeSelf = _activeSelf;
    work.pairs.push_back({this, copy});
    copy->_behaviours.reserve(_behaviours.size());
    for (Behaviour* behaviour : _behaviours) {
        const CopyPlan& plan = PlanOf(*behaviour->_class, *behaviour);
        Behaviour* twin = copy->Add(*behaviour->_class);
        // The offsets in a plan count from the start of the complete object. The cast to void
        // finds it, even where the Behaviour part of a class with several bases lies elsewhere.
        auto* from = static_cast<const char*>(dynamic_cast<const void*>(behaviour));
        auto* to = static_cast<char*>(dynamic_cast<void*>(twin));
        for (const CopyPlan::Run& run : plan.runs) std::memcpy(to + run.offset, from + run.offset, run.size);
        for (const Member& member : plan.assigned) member.type().assign(member.In(to), member.In(from));
        if (!plan.referring.empty()) work.referrers.push_back({&plan, to});
        work.pairs.push_back({behaviour, twin});
    }
    copy->_children.reserve(_children.size());
    for (const Object* child : _children) {
        Object* twin = child->CopyPart(work);
        twin->_parent = copy;
        copy->_children.push_back(twin);
    }
    return copy;
}

Object* Object::CopyAsleep(Object* parent, Scene* scene) const {
    static CopyWork work;  // keeps its memory; nothing of the game runs before the copy is complete
    work.pairs.clear();
    work.referrers.clear();
    Object* copy = CopyPart(work);
    copy->name += "(Clone)";
    copy->_asleep = true;
    // Relinking has to wait for the whole tree, because a reference may lead to a sibling or child
    // that is copied later than its holder.
    if (!work.referrers.empty()) {
        std::sort(work.pairs.begin(), work.pairs.end());
        for (const CopyWork::Referrer& referrer : work.referrers)
            for (const Member& member : referrer.plan->referring)
                work.Relink(member.type(), member.In(referrer.behaviour));
    }
    // A copy of a live object goes to the scene of its original unless told otherwise. For a
    // template the scene stays null, so that the copy doesn't land among the templates. A parent
    // overrides both.
    if (!scene && _scene != &World::Templates()) scene = _scene;
    World::Attach(copy, parent, parent ? parent->_scene : scene);
    if (copy->_rect) copy->_rect->Reshape();
    return copy;
}

Object* Object::Copy(Object* parent) const {
    Object* copy = CopyAsleep(parent);
    copy->Wake();
    return copy;
}

// The place is set after attaching, since world values are converted through the parent, and
// before Wake, so the hooks already find it.
Object* Object::Copy(Vector3 position, float angle, Object* parent) const {
    Object* copy = CopyAsleep(parent);
    copy->SetPosition(position);
    copy->SetAngle(angle);
    copy->Wake();
    return copy;
}
