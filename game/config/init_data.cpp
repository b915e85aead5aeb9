#include "config/init_data.h"
#include <boost/mp11/algorithm.hpp>
#include <fstream>
#include <iterator>
#include "engine/app/app.h"
#include "base/json.h"
#include "base/log.h"
#include "base/register.h"

void InitData::OnEnable() {
    using Sections = boost::describe::describe_members<InitData, boost::describe::mod_public>;
    boost::mp11::mp_for_each<Sections>([&](auto section) {
        std::string path = Concat(App::ContentFolder(), "/data/", section.name, ".json");
        std::ifstream file(path);
        std::string text(std::istreambuf_iterator<char>(file), {}), error;
        if (!FromJson(text, this->*section.pointer, &error)) LogError(path, ": ", error);
    });
}

REGISTER(InitData);
