#pragma once
#include <array>
#include <bit>
#include <cstring>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include "base/ref.h"
#include "base/reflect/type_info.h"

namespace value_detail {
template <class T>
constexpr bool isShared = false;
template <class T>
constexpr bool isShared<std::shared_ptr<T>> = true;
template <class T>
constexpr bool isOptional = false;
template <class T>
constexpr bool isOptional<std::optional<T>> = true;
}  // namespace value_detail

// Thrown by asking a value for a type that it isn't of.
struct WrongType : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// A value of any described type, or none. Members read and set by name travel as this.
// - Small plain values (numbers, flags, enumerations, colours, sprites) lie in it; texts, lists and
//   records are copied once and then shared by all copies of it.
// - Whatever a Ref can point to travels as a reference, and reads as none when the target is gone.
//   Handed over as a shared pointer it stays alive as long as the value.
class Value {
public:
    Value() = default;
    Value(std::nullptr_t) {}
    Value(const char* text) : Value(std::string(text)) {}
    Value(std::string_view text) : Value(std::string(text)) {}
    template <class T>
    requires(!std::is_pointer_v<T> && !std::is_array_v<T>) Value(const T& value);
    template <class T>
    Value(T* target) : _target(ReferableOf(target)) {}
    template <class T>
    Value(const T* named);  // something that scenes name, such as a sprite
    template <class T>
    Value(const Ref<T>& target) : Value(target.Get()) {}
    template <class T>
    Value(const std::shared_ptr<T>& target);
    template <class T>
    Value(const std::optional<T>& value) : Value(value ? Value(*value) : Value()) {}

    Value(const Type& type, const void* value);  // a copy, or a reference when it is one

    bool IsNone() const { return !_type && !_target; }
    template <class T>
    bool Is() const;
    // Ask for a Class* (or an interface) to get what is referred to. None gives no target, or the zero value.
    template <class T>
    T As() const;

    // Puts it into a variable of this type. None gives the zero value.
    void Write(const Type& type, void* variable) const;
    // As another type, by way of the text form, which is parsed and never cast. What can't be had from a text
    // becomes none.
    Value ConvertTo(const Type& type) const;
    template <class T>
    T ConvertTo() const {
        return ConvertTo(TypeOf<T>()).template As<T>();
    }

    std::string ToText() const;
    const Type* GetType() const;  // for a reference the class of its target, if that is registered
    const void* Data() const;     // the value itself, or the whole object referred to
    Referable* Target() const { return _target; }
    // References are equal when they lead to the same thing, records when one is a copy of the other.
    bool operator==(const Value& other) const;

private:
    const Type* _type = nullptr;  // none for references
    alignas(8) char _plain[16] = {};
    std::shared_ptr<const void> _shared;
    Ref<Referable> _target;

    template <class T>
    static constexpr bool isPlain = std::is_trivially_copyable_v<T> && sizeof(T) <= sizeof _plain &&
                                    alignof(T) <= 8;
    template <class T>
    static constexpr bool isReference =
        std::is_pointer_v<T> && (!std::is_const_v<std::remove_pointer_t<T>> ||
                                 std::is_base_of_v<Referable, std::remove_cv_t<std::remove_pointer_t<T>>>);
    template <class T>
    static Referable* ReferableOf(T* target) {
        if constexpr (std::is_base_of_v<Referable, T>)
            return target;
        else
            return dynamic_cast<Referable*>(target);
    }
    [[noreturn]] void ThrowWrongType(const std::type_info& wanted) const;
};

template <class T>
requires(!std::is_pointer_v<T> && !std::is_array_v<T>) Value::Value(const T& value) {
    if constexpr (std::is_base_of_v<Referable, T>) {
        _target = const_cast<T*>(&value);
    } else {
        _type = &TypeOf<T>();
        if constexpr (isPlain<T>)
            std::memcpy(_plain, &value, sizeof value);
        else
            _shared = std::make_shared<const T>(value);
    }
}

template <class T>
Value::Value(const T* named) {
    if constexpr (std::is_base_of_v<Referable, T>) {
        _target = const_cast<T*>(named);
    } else if (named) {
        _type = &TypeOf<const T*>();
        std::memcpy(_plain, &named, sizeof named);
    }
}

template <class T>
Value::Value(const std::shared_ptr<T>& target) : _shared(target) {
    if (!target) return;
    if constexpr (std::is_base_of_v<Referable, T>)
        _target = target.get();
    else
        _type = &TypeOf<T>();
}

template <class T>
bool Value::Is() const {
    if constexpr (isReference<T>)
        return dynamic_cast<T>(_target.Get());
    else
        return _type == &TypeOf<T>();
}

template <class T>
T Value::As() const {
    if constexpr (std::is_same_v<T, Value>) {
        return *this;
    } else if constexpr (value_detail::isOptional<T>) {
        return IsNone() ? T() : T(As<typename T::value_type>());
    } else if constexpr (value_detail::isShared<T>) {
        using Target = typename T::element_type;
        if (IsNone()) return nullptr;
        if constexpr (std::is_polymorphic_v<Target>) {
            return T(_shared, As<Target*>());
        } else {
            if (!Is<Target>()) ThrowWrongType(typeid(Target));
            return std::static_pointer_cast<Target>(std::const_pointer_cast<void>(_shared));
        }
    } else if constexpr (isReference<T>) {
        if (IsNone()) return nullptr;
        if (T target = dynamic_cast<T>(_target.Get())) return target;
        ThrowWrongType(typeid(std::remove_pointer_t<T>));
    } else {
        if (IsNone()) {
            if constexpr (isPlain<T>)
                return std::bit_cast<T>(std::array<char, sizeof(T)>{});  // a colour starts as white otherwise
            else
                return T{};
        }
        if (!Is<T>()) ThrowWrongType(typeid(T));
        return *static_cast<const T*>(Data());
    }
}

// So that members and parameters can be of this type and take any value.
template <std::same_as<Value> V>  // anything would convert to a Value
std::string ToText(const V& value) {
    return value.ToText();
}
inline bool FromText(std::string_view text, Value& value) {
    value = text;
    return true;
}

#include "base/reflect/describe_type.h"  // IWYU pragma: export; needs Value itself
