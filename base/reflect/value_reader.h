#pragma once
#include <boost/json/value.hpp>
#include <string>
#include "base/reflect/type_info.h"

// Reads JSON values into described ones. A value that doesn't fit is reported and left as it was; the rest is
// still read.
class ValueReader {
public:
    virtual ~ValueReader() = default;
    void Read(const boost::json::value& from, const Type& type, void* to);
    void ReadMembers(const boost::json::object& from, const ClassType& type, void* to);

protected:
    virtual void Fail(const std::string& what) = 0;
    virtual void ReadReference(const boost::json::value& from, const ReferenceType& type, void* to) = 0;
    virtual const Member* FindMember(const ClassType& type, std::string_view name) = 0;  // none: skip it
    virtual const Method* FindSetter(const ClassType&, std::string_view) { return nullptr; }

    std::string Place() const;  // "sizeOverLife.keys[2].time"

private:
    struct Step {
        const Step* above;
        std::string_view name;
        size_t index;
    };
    const Step* _at = nullptr;

    void Expect(const char* what, const boost::json::value& found);
    void ReadNumber(const boost::json::value& from, const Type& type, void* to);
    void ReadEnumeration(const boost::json::value& from, const EnumerationType& type, void* to);
    void ReadNamed(const boost::json::value& from, const NamedType& type, void* to);
    void ReadClass(const boost::json::value& from, const ClassType& type, void* to);
    void ReadStep(std::string_view name, size_t index, const boost::json::value& from, const Type& type,
                  void* to);
};

std::string TextOf(const boost::json::value& value);  // without blanks, numbers in our text forms

// The text form of a simple value, as it is written in JSON: also serves look-up by name.
std::string TextOf(const Type& type, const void* value);
// Parses it, never casts: "12.5" is no integer. False, and the value as it was, when the text doesn't fit.
bool ParseText(std::string_view text, const Type& type, void* value);
