/*
 * Hands out copies of template objects and keeps the returned ones, switched off, for another use.
 * Take looks for a free instance in the template's Bin before it copies the template, and Return
 * moves an instance below the "Pool" object of its scene and into that bin. Bins and homes hold
 * Refs, so entries whose objects are gone read as null and are swept out at the next look.
 */
#include "engine/motion/pool.h"
#include <unordered_map>
#include "base/register.h"
#include "base/text.h"
#include "engine/motion/tween.h"
#include "engine/scenes/resources.h"
#include "engine/scenes/scene.h"

namespace {
// Marks what the pool gave out.
struct PoolMember : Behaviour {
    Ref<Object> objectTemplate;
    bool returned = false;
    Tween returning;  // a return that was asked for in advance

    BOOST_DESCRIBE_CLASS(PoolMember, (Behaviour), (), (), ())
};

// The returned instances of one template.
struct Bin {
    Ref<Object> objectTemplate;
    std::vector<Ref<PoolMember>> free;
};

Bin& BinOf(Object* objectTemplate) {
    static auto* bins = new std::unordered_map<Object*, Bin>;
    Bin& bin = (*bins)[objectTemplate];
    // The new bin has an empty free list, so instances of the dead template aren't given out for
    // its successor.
    if (!bin.objectTemplate) bin = {objectTemplate, {}};  // new, or an older template had this address
    return bin;
}

Object* HomeIn(Scene* scene) {
    static auto* homes = new std::vector<Ref<Object>>;
    std::erase_if(*homes, [](const Ref<Object>& home) { return !home; });
    for (Object* home : *homes)
        if (home->GetScene() == scene) return home;
    return homes->emplace_back(Object::Create("Pool", nullptr, scene));
}

// None when all of them are gone or still owe a completion: that must not come in the middle of another use.
PoolMember* TakeFree(Bin& bin) {
    std::erase_if(bin.free, [](const Ref<PoolMember>& member) { return !member; });
    // From the back, so that of the instances that can be used the last one returned goes first.
    for (size_t i = bin.free.size(); i-- > 0;) {
        PoolMember* member = bin.free[i];
        if (Tweens::OwesCompletion(member->object)) continue;
        bin.free.erase(bin.free.begin() + long(i));
        return member;
    }
    return nullptr;
}
}  // namespace

Object* Pool::Take(std::string_view kind, Vector3 position, float angle) {
    return Take(Resources::Template(Concat("Pool/", kind)), position, angle);
}

Object* Pool::Take(Object* objectTemplate, Vector3 position, float angle) {
    if (!objectTemplate) return nullptr;
    Object* home = HomeIn(Scenes::Active());
    Object* object;
    if (PoolMember* member = TakeFree(BinOf(objectTemplate))) {
        object = member->object;
        member->returned = false;
        // Tweens left from the earlier use, such as endless ones, would go on moving the object.
        // None of them owes a completion, as TakeFree passed over such instances.
        Tweens::CancelAllBelow(object);
        if (object->Parent() != home) object->SetParent(home);
        object->SetLocalScale(objectTemplate->LocalScale());
        object->SetLocalAngles(objectTemplate->LocalAngles());
        object->SetPosition(position);
        object->SetAngle(angle);
        // Switched on only after it is placed, so that hooks which run now find the new position.
        object->SetActive(true);
    } else {
        object = objectTemplate->Copy(position, angle, home);
        object->Add<PoolMember>()->objectTemplate = objectTemplate;
        object->SetActive(true);
    }
    for (IPooled* part : object->FindAllInChildren<IPooled>(true)) part->OnTaken();
    return object;
}

void Pool::Return(Object* object) {
    if (!object) return;
    auto* member = object->Get<PoolMember>();
    // An instance whose template is gone can't be used again, so it is destroyed too.
    if (!member || !member->objectTemplate) return object->Destroy();
    if (member->returned) return;
    // Set before OnReturned runs, so that a Return from within it ends at the test above.
    member->returned = true;
    // A delayed return that still waits would otherwise strike in the next use. If this call comes
    // from that return, its tween has already ended and the cancel finds nothing.
    member->returning.Cancel();
    for (IPooled* part : object->FindAllInChildren<IPooled>(true)) part->OnReturned();
    object->SetActive(false);
    object->SetParent(HomeIn(object->GetScene()));
    BinOf(member->objectTemplate).free.push_back(member);
}

void Pool::Return(Object* object, float afterSeconds) {
    if (!object) return;
    Tween returning = CallAfter(object, afterSeconds, [object = Ref<Object>(object)] { Return(object); });
    if (auto* member = object->Get<PoolMember>()) member->returning = returning;
}

bool Pool::IsInPool(Object* object) {
    auto* member = object ? object->Get<PoolMember>() : nullptr;
    return member && member->returned;
}

REGISTER(PoolMember);
