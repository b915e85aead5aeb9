#pragma once
#include <vector>
#include "backend/backend_client.h"
#include "base/json.h"
#include "base/log.h"
#include "engine/app/prefs.h"

// A list that outlasts the program: in the preferences, for the server and the account that are on just now.
// A damaged one is dropped.
template <class T>
class KeptList {
public:
    explicit constexpr KeptList(const char* name) : _name(name) {}

    std::vector<T> Read() const {
        const std::string text = Prefs::GetString(Key(), "[]");
        std::vector<T> list;
        if (FromJson(text, list)) return list;
        LogError("The kept ", _name, " are damaged: ", text);
        Prefs::Delete(Key());
        return {};
    }
    void Write(const std::vector<T>& list) const {
        if (list.empty())
            Prefs::Delete(Key());
        else
            Prefs::SetString(Key(), ToJson(list));
        Prefs::Save();
    }

private:
    const char* _name;

    std::string Key() const {
        return Concat(_name, "_", BackendClient::ServerKey(), "_", BackendClient::AccountId());
    }
};
