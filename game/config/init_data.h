#pragma once
#include "core/events/init_event.h"
#include "engine/scenes/asset.h"
#include "protocol/config/sections.h"

// The game's configuration.
class InitData : public Asset, public Sections {
public:
    InitEvent<InitData*> onInitialized;

    static std::string StoreURL();  // the game's page in the store; empty when the build has none

    std::vector<SkillDataPVE> Boosters() const;
    std::vector<SkillDataPVE> Powerups() const;
    // The first that fits, or none. They hold until the section is read anew.
    const Lootbox* GetLootbox(std::string_view id, int tier) const;

    // Replaces a section as a whole. One that can't be read stays as it was, but for the promotions; an
    // unknown key is passed over.
    bool ReadSection(std::string_view key, std::string_view text, std::string& error);
    void OnEnable() override;  // reads the sections that came with the game, content/data
    // Spare from here on: no caller in the game yet.
    const PVEChest* GetPVEChestRewardByID(std::string_view chestID) const;

private:
    bool ReadPromotions(std::string_view text, std::string& error);

    BOOST_DESCRIBE_CLASS(InitData, (Asset), (), (), ())
};
