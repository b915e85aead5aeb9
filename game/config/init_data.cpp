/*
 * Reads the configuration from JSON, one section at a time. Each public member of Sections is a
 * section, and its name serves both as the key and as the name of its file, so renaming a member
 * means renaming the file. OnEnable loads the files that come with the game and then checks the
 * whole; ReadSection can replace a single section later.
 */
#include "config/init_data.h"
#include <boost/json/serialize.hpp>
#include <boost/json/value.hpp>
#include <boost/mp11/algorithm.hpp>
#include <fstream>
#include <iterator>
#include "base/json.h"
#include "base/log.h"
#include "base/register.h"
#include "config/web_addresses.h"
#include "engine/app/app.h"
#include "protocol/config/match_fault.h"

namespace {
using Members = boost::describe::describe_members<Sections, boost::describe::mod_public>;

std::vector<SkillDataPVE> SkillsOfKind(std::vector<SkillDataPVE> skills, bool isBooster) {
    std::erase_if(skills, [&](const SkillDataPVE& skill) { return skill.IsBooster != isBooster; });
    return skills;
}
}  // namespace

void InitData::OnEnable() {
    // A section that fails is logged and the others are still read. A file that can't be opened is
    // handed on as an empty text.
    boost::mp11::mp_for_each<Members>([&](auto section) {
        std::string path = Concat(App::ContentFolder(), "/data/", section.name, ".json");
        std::ifstream file(path);
        std::string text(std::istreambuf_iterator<char>(file), {}), error;
        if (!ReadSection(section.name, text, error)) LogError(path, ": ", error);
    });
    // Checks the sections together, so it has to wait until all are read. A fault is only logged;
    // what was read stays in place.
    if (auto [section, fault] = MatchFault(*this); !fault.empty()) LogError(section, ".json: ", fault);
}

bool InitData::ReadSection(std::string_view key, std::string_view text, std::string& error) {
    if (key == "Promotions") return ReadPromotions(text, error);
    // Stays true for an unknown key, so the caller sees success and no error text.
    bool isRead = true;
    boost::mp11::mp_for_each<Members>([&](auto section) {
        // This leaves only the step for one member; the loop still visits the rest.
        if (key != section.name) return;
        // Parsed into a new value first, so that a failure leaves the old section whole and a
        // success keeps nothing of it. The member access yields a reference type, which has to be
        // stripped to declare a value.
        std::remove_reference_t<decltype(this->*section.pointer)> fresh;
        isRead = FromJson(text, fresh, &error);
        if (isRead) this->*section.pointer = std::move(fresh);
    });
    return isRead;
}

// A broken entry ends the list, but those before it count.
bool InitData::ReadPromotions(std::string_view text, std::string& error) {
    std::vector<boost::json::value> entries;
    if (!FromJson(text, entries, &error)) return false;
    // Cleared only after the text as a whole was parsed, so malformed JSON leaves the old list. If
    // the second of three entries is broken, the list ends up with the first alone and the result
    // is false.
    Promotions.clear();
    for (const boost::json::value& entry : entries) {
        // A null entry is skipped and doesn't end the list.
        if (entry.is_null()) continue;
        PromotionRecord promotion;
        // The entry is turned back into text because FromJson is given text here.
        if (!FromJson(boost::json::serialize(entry), promotion, &error)) return false;
        Promotions.push_back(std::move(promotion));
    }
    return true;
}

std::string InitData::StoreURL() {
    const WebAddresses& addresses = WebAddresses::Get();
    return addresses.store.empty() ? ""
                                   : addresses.store + "/store/apps/details?id=" + addresses.applicationId;
}

std::vector<SkillDataPVE> InitData::Boosters() const { return SkillsOfKind(SkillsPVE.SkillsPVE, true); }
std::vector<SkillDataPVE> InitData::Powerups() const { return SkillsOfKind(SkillsPVE.SkillsPVE, false); }

const Lootbox* InitData::GetLootbox(std::string_view id, int tier) const {
    for (const Lootbox& lootbox : Lootboxes.Lootboxes)
        if (lootbox.Id == id && lootbox.Tier == tier) return &lootbox;
    return nullptr;
}

const PVEChest* InitData::GetPVEChestRewardByID(std::string_view chestID) const {
    for (const PVEChest& chest : PvEChestRewards.PvEChestRewards)
        if (chest.ChestId == chestID) return &chest;
    return nullptr;
}

REGISTER(InitData);
