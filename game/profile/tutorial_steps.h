#pragma once
#include <array>
#include "base/describe.h"

// What a new player learns, in order. The numbers are stored with the player: add only at the end.
// clang-format off
#define TUTORIAL_STEPS \
    tutorial_start, opponent_select, match_start, welcome_message, player_bricks_info, \
    opponents_bricks_info, speech_transparent_blocks, hand_over_slider, slider_tap, speech_aim, \
    player_shoot_1, opponent_speech_turn, opponent_shoot_1, player_round_2, player_aim_2, player_shoot_2, \
    opponent_shoot_2, player_round_3, speech_gameend, player_aim_3, player_shoot_3, opponent_turn_3, \
    opponent_shoot_3, player_turn_4, speech_skill_info, player_skill_use, player_aim_4, player_shoot_4, \
    speech_opponent_skill, opponent_skill, opponent_shoot_4, player_turn_5, player_turn_6, player_turn_7, \
    match_summary_ingame, speech_suddendeath, player_turn_8, player_turn_9, player_turn_10, \
    player_turn_11, match_end, win_screen, continue_click, unlock_chest_screen, unlock_chest_click, \
    start_chest_opening_screen, start_chest_opening_click, chest_opening_screen, speech_avatar, \
    inventory_click, inventory_screen, avatar_click, avatar_upgrade_screen, avatar_upgrade_click, \
    main_menu_screen, multiplayer_click, multiplayer_screen, play_click, tutorial_end, MainMenuFTUEStart, \
    MainMenuFTUEAvatar, MainMenuFTUEFreeChest, MainMenuFTUEMutliplayer, MainMenuFTUESingleplayer, \
    MainMenuFTUEBottomBar, MainMenuFTUEEnd
// clang-format on
enum class TutorialStep { TUTORIAL_STEPS };
#define DESCRIBE_STEPS(...) DESCRIBE_LONG_ENUM(TutorialStep, __VA_ARGS__)
DESCRIBE_STEPS(TUTORIAL_STEPS)
#undef DESCRIBE_STEPS
#undef TUTORIAL_STEPS

constexpr int tutorialStepCount = int(TutorialStep::MainMenuFTUEEnd) + 1;

// The steps from which the tutorial can go on after a restart. Only these are written to the backend.
inline constexpr std::array tutorialKeySteps{
    TutorialStep::tutorial_start,       TutorialStep::match_end,
    TutorialStep::continue_click,       TutorialStep::start_chest_opening_click,
    TutorialStep::chest_opening_screen, TutorialStep::avatar_upgrade_click,
    TutorialStep::main_menu_screen,     TutorialStep::tutorial_end,
    TutorialStep::MainMenuFTUEEnd};
