#pragma once
#include <string>
#include <string_view>
#include <typeinfo>
#include "base/format.h"
#include "base/log.h"

// Log lines that begin with the class of the object that writes them: "[ArenaSet] no arena 7". Values fill
// the text's places {0}, {1}. The D forms add the last digits of the frame's number: "[ArenaSet_512] ...".
namespace ObjectExtensions {
void WriteTagged(LogLevel level, const std::type_info& type, std::string_view text, bool withFrame);

template <class T, class... Values>
void WriteFilled(LogLevel level, const T& object, bool withFrame, std::string_view text,
                 const Values&... values) {
    if constexpr (sizeof...(Values) == 0)
        WriteTagged(level, typeid(object), text, withFrame);
    else
        WriteTagged(level, typeid(object), Format(text, values...), withFrame);
}

template <class T, class... Values>
void Log(const T& object, std::string_view text, const Values&... values) {
    WriteFilled(LogLevel::Info, object, false, text, values...);
}
template <class T, class... Values>
void LogWarn(const T& object, std::string_view text, const Values&... values) {
    WriteFilled(LogLevel::Warning, object, false, text, values...);
}
template <class T, class... Values>
void LogError(const T& object, std::string_view text, const Values&... values) {
    WriteFilled(LogLevel::Error, object, false, text, values...);
}
template <class T, class... Values>
void DLog(const T& object, std::string_view text, const Values&... values) {
    WriteFilled(LogLevel::Info, object, true, text, values...);
}
template <class T, class... Values>
void DLogWarn(const T& object, std::string_view text, const Values&... values) {
    WriteFilled(LogLevel::Warning, object, true, text, values...);
}
template <class T, class... Values>
void DLogError(const T& object, std::string_view text, const Values&... values) {
    WriteFilled(LogLevel::Error, object, true, text, values...);
}
}  // namespace ObjectExtensions
