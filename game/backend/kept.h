#pragma once
#include "backend/backend_client.h"
#include "base/json.h"
#include "base/log.h"
#include "engine/app/prefs.h"

// A list or a map that outlasts the program: in the preferences, for the server and the account that are on
// just now. It reaches the disk with what else the frame has changed. A damaged one is dropped.
template <class T>
class Kept {
public:
    explicit constexpr Kept(const char* name) : _name(name) {}

    T Read() const {
        T all;
        const std::string text = Prefs::GetString(Key());
        if (text.empty() || FromJson(text, all)) return all;
        LogError("The kept ", _name, " are damaged: ", text);
        Prefs::Delete(Key());
        return {};
    }
    void Write(const T& all) const {
        if (all.empty())
            Prefs::Delete(Key());
        else
            Prefs::SetString(Key(), ToJson(all));
    }

private:
    const char* _name;

    std::string Key() const {
        return Concat(_name, "_", BackendClient::ServerKey(), "_", BackendClient::AccountId());
    }
};
