#pragma once
#include <stdexcept>
#include "base/json.h"
#include "protocol/functions/account.h"

// One of the server's records in a combined info. Throws when it is missing or of another form.
template <class Record>
Record RecordOf(const CombinedInfo& info, const std::string& key) {
    Record record;
    if (!FromJson(info.ReadOnlyData.at(key), record)) throw std::runtime_error(key + " can't be read");
    return record;
}
