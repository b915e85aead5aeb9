/*
 * Parses an object stream by walking the C++ classes rather than trusting the stream to describe
 * itself. Read checks the header, reads the root in place, then takes the arrays in whatever order
 * they come until none is awaited. Value is overloaded by member type; for an array it only notes
 * the reference, and a stored callback fills the member once the array's record turns up. All
 * overloads consume the same shrinking view, and a misfit throws Unreadable.
 */
#pragma once
#include <cmath>
#include <cstring>
#include <functional>
#include <map>
#include <set>
#include <stdexcept>
#include "base/codec/utf8.h"
#include "pvp/wire/stream_format.h"

namespace ObjectStream {

struct Unreadable : std::runtime_error {
    using runtime_error::runtime_error;
};

// Takes any bytes. It walks the root's class and asks the stream for what must come next, so a stream can
// name no other class, and nest no deeper than the classes do.
class Reader {
public:
    template <Class Root>
    static Root Read(std::string_view bytes) {  // throws Unreadable
        Require(bytes.size() <= largest, "it is too long");
        Reader reader(bytes);
        Require(reader.Skip(Header() + Bytes(Record::Library)), "it has no header");
        // The library's id is entered first, so a stream that gives it the root's id 1 fails when
        // the root asks for the same one.
        reader._library = reader.NewId();
        Require(reader.Skip(Bytes(libraryName)), "it is of another library");

        Root root;
        // From here until the loop ends, the callbacks in _arrays refer to members of root, so
        // root must stay where it is.
        Require(reader.Value(root) == rootId, "its root has another id");
        while (!reader._arrays.empty()) reader.NextArray();
        // Exactly one byte may be left, so trailing data is refused too.
        Require(reader._rest == Bytes(Record::End), "it doesn't end after its last array");
        return root;
    }

private:
    std::string_view _rest;
    int32_t _library = 0;
    std::set<int32_t> _ids;
    std::map<int32_t, std::string_view> _classOfFirst;
    std::map<int32_t, std::function<void(Record)>> _arrays;  // referenced, and not yet read

    explicit Reader(std::string_view bytes) : _rest(bytes) {}

    static void Require(bool holds, const char* otherwise) {
        if (!holds) throw Unreadable(otherwise);
    }

    bool Skip(std::string_view expected) {
        // Nothing is consumed on a mismatch, which lets callers try one form and then another.
        if (!_rest.starts_with(expected)) return false;
        _rest.remove_prefix(expected.size());
        return true;
    }

    std::string_view Take(size_t count) {
        Require(count <= _rest.size(), "it is cut off");
        std::string_view taken = _rest.substr(0, count);
        _rest.remove_prefix(count);
        return taken;
    }

    template <class Number>
    Number Take() {
        Number number;
        // Copied because a number may start at any offset, and a direct read could be misaligned.
        std::memcpy(&number, Take(sizeof number).data(), sizeof number);
        return number;
    }

    int32_t NewId() {
        auto id = Take<int32_t>();
        Require(id > 0 && _ids.insert(id).second, "an id is not positive, or is used twice");
        return id;
    }

    // The head of an object's record. Nothing is taken when it is of another class.
    template <Class T>
    std::optional<int32_t> Begin() {
        std::string_view start = _rest;
        auto record = Take<Record>();
        int32_t id = NewId();
        // The description holds the class name and the members' names and types, so a class with a
        // different layout doesn't match.
        if (record == Record::FirstObject && Skip(Description<T>(_library))) {
            _classOfFirst[id] = className<T>;
            return id;
        }
        if (record == Record::FurtherObject) {
            // A further object carries no description, only the id of an earlier object that had
            // one; that object must be of class T.
            auto first = _classOfFirst.find(Take<int32_t>());
            if (first != _classOfFirst.end() && first->second == className<T>) return id;
        }
        // Both steps are needed before another class is tried: with the id still entered, the
        // second attempt would see it as used twice.
        _ids.erase(id);
        _rest = start;
        return {};
    }

    void Members(Class auto& object) {
        ForEachMember(object, [&](const char*, auto& member) { Value(member); });
    }

    void NextArray() {
        auto record = Take<Record>();
        Require(record != Record::End, "an array is missing");
        // The id was entered at the reference, so NewId isn't called again. Extracting the
        // callback first means a repeated array finds nothing, and the callback stays alive while
        // it adds rows to _arrays.
        auto array = _arrays.extract(Take<int32_t>());
        Require(!array.empty(), "nothing refers to an array");
        array.mapped()(record);
    }

    void Await(auto& items) {
        Require(Take<Record>() == Record::Reference, "an array is missing");
        _arrays[NewId()] = [this, &items](Record record) { Array(items, record); };
    }

    template <class List, class Item = typename List::value_type>
    void Array(List& items, Record record) {
        constexpr const char* misfit = "an array is of another type";
        if constexpr (Primitive<Item>)
            Require(record == Record::PrimitiveArray, misfit);
        else
            Require(record == Record::OtherArray && Skip(ArrayKind<Item>()), misfit);
        auto length = Take<uint32_t>();
        Require(Skip(Primitive<Item> ? Bytes(primitiveCode<Item>) : TypeOf<Item>(_library)), misfit);

        // An item that isn't primitive takes at least a record byte and a 4-byte id. With 100
        // bytes left, at most 20 such items pass, so a false length can't cause a huge resize.
        constexpr size_t smallestItem = Primitive<Item> ? sizeof(Item) : sizeof(Record) + sizeof(int32_t);
        Require(length <= _rest.size() / smallestItem, "an array is longer than the stream");
        items.resize(length);  // once: rows that are still to come are read into their places
        for (Item& item : items) Value(item);
    }

    void Value(Primitive auto& number) { number = Take<std::remove_reference_t<decltype(number)>>(); }
    // Any byte but 0 is true. Copying a byte such as 2 straight into a bool would be undefined
    // behaviour.
    void Value(bool& truth) { truth = Take<uint8_t>() != 0; }

    void Value(float& number) {
        number = Take<float>();
        Require(std::isfinite(number), "a number is not finite");
    }

    void Value(std::string& text) {
        auto record = Take<Record>();
        // No text leaves the member as it was constructed.
        if (record == Record::None) return;
        Require(record == Record::Text, "a text is missing");
        NewId();
        size_t length = 0;
        // Seven bits a byte, lowest first, five bytes at most. 0xAC 0x02 gives 44 + (2 << 7) =
        // 300.
        for (int shift = 0;; shift += 7) {
            Require(shift < 32, "a text's length doesn't end");
            auto byte = Take<uint8_t>();
            length |= size_t(byte & 0x7f) << shift;
            if (byte < 0x80) break;
        }
        text = DecodeUtf8(Take(length));
    }

    template <Class T>
    int32_t Value(T& object) {
        std::optional<int32_t> id = Begin<T>();
        Require(id.has_value(), "an object is of another class");
        Members(object);
        return *id;
    }

    void Value(ArenaObjectModelPtr& model) {
        // A failed Begin gives its bytes back, so the second attempt starts at the same record.
        // Both classes have the same members on the wire; the class name decides which type is
        // made.
        bool isBrick = Begin<BrickObjectModel>().has_value();
        Require(isBrick || Begin<ArenaObjectModel>(), "the board holds an object of another class");
        model = isBrick ? std::make_shared<BrickObjectModel>() : std::make_shared<ArenaObjectModel>();
        Members(*model);
    }

    template <class Item>
    void Value(std::vector<Item>& items) {
        Await(items);
    }
    void Value(ByteArray<std::string> array) {
        // The wrapper is a copy, but its bytes member refers to the real string, so the callback
        // can fill it later.
        if (!Skip(Bytes(Record::None))) Await(array.bytes);
    }
};

}  // namespace ObjectStream
