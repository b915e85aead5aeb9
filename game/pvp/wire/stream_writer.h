/*
 * Writes a root object as a stream that Reader accepts. Objects and texts go out in place, while
 * an array leaves only a reference and joins a queue that is emptied after the root. The queue
 * holds references into the root, which must stay unchanged until Write returns.
 */
#pragma once
#include <deque>
#include <functional>
#include <map>
#include "pvp/wire/stream_format.h"

namespace ObjectStream {

class Writer {
public:
    template <Class Root>
    static std::string Write(const Root& root) {
        Writer writer;
        writer._bytes = Header() + Bytes(Record::Library, library, libraryName);
        writer.Object(root, rootId);
        // The front callback may append further arrays while it runs. A deque keeps its elements
        // in place when it grows at the end, so the callback stays valid; it is popped only
        // afterwards.
        for (; !writer._arrays.empty(); writer._arrays.pop_front()) writer._arrays.front()();
        return writer._bytes + Bytes(Record::End);
    }

private:
    static constexpr int32_t library = 2;

    std::string _bytes;
    // The root has 1 and the library 2, so the first id handed out is 3.
    int32_t _lastId = library;
    std::map<std::string_view, int32_t> _firstOfClass;
    std::deque<std::function<void()>> _arrays;  // referenced, and not yet written

    template <Class T>
    void Object(const T& object, int32_t id) {
        // emplace keeps an existing entry. If bricks 5 and 6 are the first two, 5 carries the
        // description and 6 only names 5.
        auto [first, isFirst] = _firstOfClass.emplace(className<T>, id);
        _bytes += isFirst ? Bytes(Record::FirstObject, id) + Description<T>(library)
                          : Bytes(Record::FurtherObject, id, first->second);
        ForEachMember(object, [&](const char*, const auto& member) { Value(member); });
    }

    void Refer(const auto& items) {
        // The id is fixed now and kept for the later record. In a PlayerPropsContainer the texture
        // takes 3 and the props 4, though array 3 follows the whole root.
        int32_t id = ++_lastId;
        _bytes += Bytes(Record::Reference, id);
        _arrays.push_back([this, &items, id] { Array(items, id); });
    }

    template <class List, class Item = typename List::value_type>
    void Array(const List& items, int32_t id) {
        auto length = int32_t(items.size());
        if constexpr (Primitive<Item>)
            _bytes += Bytes(Record::PrimitiveArray, id, length, primitiveCode<Item>);
        else
            _bytes +=
                Bytes(Record::OtherArray, id) + ArrayKind<Item>() + Bytes(length) + TypeOf<Item>(library);
        for (const Item& item : items) Value(item);
    }

    void Value(Primitive auto number) { _bytes += Bytes(number); }
    void Value(const std::string& text) { _bytes += Bytes(Record::Text, ++_lastId, text); }
    void Value(const Class auto& object) { Object(object, ++_lastId); }

    void Value(const ArenaObjectModelPtr& model) {
        // The pointer's static type is the base class, so without this test a brick would be
        // written under the base's name.
        if (auto* brick = dynamic_cast<const BrickObjectModel*>(model.get())) return Value(*brick);
        if (model) return Value(*model);
        _bytes += Bytes(Record::None);
    }

    template <class Item>
    void Value(const std::vector<Item>& items) {
        Refer(items);
    }
    // An empty string still gets a reference and an array of length 0.
    void Value(ByteArray<const std::string> array) { Refer(array.bytes); }
};

}  // namespace ObjectStream
