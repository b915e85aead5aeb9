#pragma once
#include "protocol/config/campaign.h"
#include "pve/mission_books.h"
#include "ui/framework/ui_popup.h"

struct LevelData;

// Offers a mission. The opener sets PVEData::SelectedLevel. The lives of the answer are booked before either
// callback runs.
struct UIStartMissionPopupDM : UIPopupDM {
    std::function<void(const cloud::StartPVEGame::Response&)> OnSuccessGameEnter;
    std::function<void(const MissionBooks::StartAnswer&)> OnFailedGameEnter;
    std::string FilePath;  // the level's id
    int LevelId = 0;       // its number
    LevelDifficutly Difficulty = LevelDifficutly::Easy;

    BOOST_DESCRIBE_CLASS(UIStartMissionPopupDM, (UIPopupDM), (), (), ())
};
