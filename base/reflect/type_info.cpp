/*
 * Keeps the registry of described classes and answers questions about their bases, members and
 * methods. Register enters a class into maps by full name, short name, type id and behaviour, and
 * the FindClass functions read these. A ClassType starts with just its own members and methods;
 * the first lookup that needs inherited ones runs Complete, which merges those of the bases,
 * shifted to offsets in the derived object. Bases are looked up that late because registration
 * runs before main, in no dependable order across source files. The maps hold pointers and views
 * into the types, so a registered type must stay alive and keep its name.
 */
#include "base/reflect/type_info.h"
#include <cxxabi.h>
#include <atomic>
#include <cstdlib>
#include <cstring>
#include <map>
#include <mutex>
#include <typeindex>
#include <unordered_map>
#include "base/log.h"
#include "base/ref.h"

namespace {
// Filled before main begins, so each is made at its first use.
std::map<std::string_view, const ClassType*>& ClassesByName() {
    // Never deleted, so the map can still be used while other static objects are being destroyed
    // at exit.
    static auto* classes = new std::map<std::string_view, const ClassType*>;
    return *classes;
}
std::map<std::string_view, const ClassType*>& ClassesByShortName() {
    static auto* classes = new std::map<std::string_view, const ClassType*>;
    return *classes;
}
std::unordered_map<std::type_index, const ClassType*>& ClassesById() {
    static auto* classes = new std::unordered_map<std::type_index, const ClassType*>;
    return *classes;
}
std::unordered_map<const BehaviourClass*, const ClassType*>& ClassesByBehaviour() {
    static auto* classes = new std::unordered_map<const BehaviourClass*, const ClassType*>;
    return *classes;
}

// Null means either that the key is missing or, among the short names, that several classes share
// it.
template <class Map, class Key>
const ClassType* Find(const Map& classes, const Key& key) {
    auto at = classes.find(key);
    return at == classes.end() ? nullptr : at->second;
}
}  // namespace

// "Curve::Key"; what lies in an unnamed namespace is known by its plain name.
std::string reflect::NameOf(const std::type_info& id) {
    // The demangler allocates its result with malloc, so it is freed by hand. It gives null on
    // failure; then the raw name serves, and freeing null does nothing.
    char* readable = abi::__cxa_demangle(id.name(), nullptr, nullptr, nullptr);
    std::string name = readable ? readable : id.name();
    std::free(readable);
    constexpr std::string_view unnamed = "(anonymous namespace)::";
    for (size_t at; (at = name.find(unnamed)) != name.npos;) name.erase(at, unnamed.size());
    return name;
}
const Type* reflect::Finish(Type* type) {
    // The other kinds keep the name they were given. For these two `id` must be set beforehand.
    if (type->kind == Type::Class || type->kind == Type::Enumeration) type->name = NameOf(*type->id);
    return type;
}

namespace {
std::string_view WithoutNamespaces(std::string_view name) {
    size_t colon = name.rfind(':');
    return colon == name.npos ? name : name.substr(colon + 1);
}
}  // namespace

void reflect::Register(const Type& type, const BehaviourClass* behaviour) {
    const auto& described = static_cast<const ClassType&>(type);
    described.behaviour = behaviour;
    // On a clash the first class keeps the full name, while the second can still be found by its
    // id.
    if (!ClassesByName().emplace(type.name, &described).second)
        LogError("There are two classes of the name ", type.name);
    // A class outside any namespace has no separate short name. FindClass tries full names first,
    // so a global "Key" wins over "Curve::Key".
    if (std::string_view shortName = WithoutNamespaces(type.name); shortName != type.name) {
        auto [known, isNew] = ClassesByShortName().emplace(shortName, &described);
        if (!isNew) known->second = nullptr;  // several: only their full names tell them apart
    }
    ClassesById().emplace(*type.id, &described);
    if (behaviour) ClassesByBehaviour().emplace(behaviour, &described);
}

const ClassType* FindClass(std::string_view name) {
    const ClassType* exact = Find(ClassesByName(), name);
    return exact ? exact : Find(ClassesByShortName(), name);
}
const ClassType* FindClass(const std::type_info& id) { return Find(ClassesById(), std::type_index(id)); }
const ClassType* FindClass(const BehaviourClass& behaviour) { return Find(ClassesByBehaviour(), &behaviour); }
const Type* FindType(std::string_view name) { return FindClass(name); }
const Type* TypeOfObject(const Referable& object) { return FindClass(typeid(object)); }
std::string_view NameOf(const Type& type) { return type.name; }
bool DerivesFrom(const Type& type, const Type& base) {
    return &type == &base || (type.kind == Type::Class && static_cast<const ClassType&>(type).Is(base));
}
// Walks the map by name, so the result is sorted by full name. The base itself is left out.
std::vector<const Type*> TypesDerivedFrom(const Type& base) {
    std::vector<const Type*> derived;
    for (auto [name, type] : ClassesByName())
        if (type != &base && type->Is(base)) derived.push_back(type);
    return derived;
}

std::unique_ptr<Referable> type_detail::Create(const Type& type) {
    if (type.kind != Type::Class || !type.create) return nullptr;
    auto toReferable = static_cast<const ClassType&>(type).toReferable;
    // The object is created only if it can be converted, so none is left without an owner.
    return std::unique_ptr<Referable>(toReferable ? toReferable(type.create()) : nullptr);
}

const ClassType* ClassType::Base::Find() const {
    if (type) return static_cast<const ClassType*>(&type());
    const ClassType* found = FindClass(*id);
    if (!found)
        LogError("The class ", reflect::NameOf(*id), " has no REGISTER line, but classes derive from it");
    return found;
}

void ClassType::Complete() const {
    // The server reads records on two threads.
    std::atomic_ref isComplete(_isComplete);
    // Acquire pairs with the store at the end: a thread that sees true also sees the filled
    // vectors, and needs no lock.
    if (isComplete.load(std::memory_order_acquire)) return;
    // Recursive, because completing a base below takes the same lock again on this thread.
    static std::recursive_mutex completing;
    std::lock_guard lock(completing);
    // Another thread may have finished while this one waited; going on would append everything
    // twice.
    if (isComplete) return;
    for (const Base& base : bases) {
        const ClassType* found = base.Find();
        if (!found) continue;
        found->Complete();
        // Methods go before the members of the same base, while _members still counts just what
        // precedes that base. With 3 members there already, a method at place 1 in its base gets
        // place 4.
        for (Method method : found->_methods) {
            method.offset += base.offset;
            method.place += _members.size();
            _methods.push_back(method);
        }
        for (Member member : found->_members) {
            // The base's offsets are already complete, so nested bases add up: a member at 8 in a
            // base that lies at 16 ends up at 24.
            member.offset += base.offset;
            _members.push_back(member);
        }
        // Inserting keeps entries that exist, so an alias of the class itself wins over an
        // inherited one, and an earlier base over a later one.
        _aliases.insert(found->_aliases.begin(), found->_aliases.end());
    }
    for (Method method : ownMethods) {
        method.place += _members.size();
        _methods.push_back(method);
    }
    _members.insert(_members.end(), ownMembers.begin(), ownMembers.end());
    // Must stay last, since it lets other threads read without the lock.
    isComplete = true;
}

const std::vector<Member>& ClassType::Members() const {
    Complete();
    return _members;
}

const std::vector<Method>& ClassType::Methods() const {
    Complete();
    return _methods;
}

std::string_view ClassType::WithoutAlias(std::string_view name) const {
    Complete();
    // Followed for one step: an alias that leads to another alias is not resolved further.
    auto alias = _aliases.find(name);
    return alias == _aliases.end() ? name : alias->second;
}

// The derived class comes last and hides what its bases have.
const Member* ClassType::Find(std::string_view wanted) const {
    // This call also completes the class, so it has to come before _members is read.
    wanted = WithoutAlias(wanted);
    for (size_t i = _members.size(); i-- > 0;)
        if (_members[i].name == wanted) return &_members[i];
    return nullptr;
}

const Method* ClassType::FindMethod(std::string_view wanted) const {
    wanted = WithoutAlias(wanted);
    for (size_t i = _methods.size(); i-- > 0;) {
        const Method& method = _methods[i];
        if (method.name != wanted) continue;
        // "SetScore" with one parameter is passed over if there is a member or method "Score";
        // with two parameters it is an ordinary method. Each recursion drops three letters, so it
        // ends.
        bool isSetter = method.parameters.size() == 1 && wanted.starts_with("Set") &&
                        (Find(wanted.substr(3)) || FindMethod(wanted.substr(3)));
        if (!isSetter) return &method;
    }
    return nullptr;
}

const Method* ClassType::FindSetter(std::string_view wanted) const {
    wanted = WithoutAlias(wanted);
    // Backwards, so that a setter in the derived class hides an inherited one.
    for (size_t i = _methods.size(); i-- > 0;) {
        const Method& method = _methods[i];
        if (method.name.starts_with("Set") && method.name.substr(3) == wanted &&
            method.parameters.size() == 1)
            return &method;
    }
    return nullptr;
}

// Searches the bases depth first and doesn't need the class to be completed. A base that can't be
// found counts as no match.
bool ClassType::Is(const Type& other) const {
    if (this == &other) return true;
    for (const Base& base : bases)
        if (const ClassType* found = base.Find(); found && found->Is(other)) return true;
    return false;
}

int64_t EnumerationType::Read(const void* value) const {
    int64_t number = 0;
    std::memcpy(&number, value, size);  // little-endian; the sign comes back below
    int unused = 64 - 8 * int(size);
    // Shifting up and back spreads the sign bit. One byte 0xFF is read as 255; shifted by 56 both
    // ways it becomes -1, while an unsigned type keeps 255.
    return isSigned ? number << unused >> unused : number;
}

void EnumerationType::Write(void* value, int64_t number) const { std::memcpy(value, &number, size); }

const EnumerationType::Value* EnumerationType::Find(std::string_view wanted) const {
    for (const Value& value : values)
        if (value.name == wanted) return &value;
    return nullptr;
}

const EnumerationType::Value* EnumerationType::Find(int64_t number) const {
    // If several names share a number, the first one listed is found.
    for (const Value& value : values)
        if (value.number == number) return &value;
    return nullptr;
}
