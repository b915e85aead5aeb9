/*
 * Defines the sound ids from one list, which makes both the enum and its description, so that
 * names and numbers can't drift apart. The numbers follow from the places in the list: menu_click
 * is 0, menu_tab_slide 1, menu_popup 2. An id put in between would shift all that follow it, and
 * stored numbers would then mean other sounds.
 */
#pragma once
#include "base/describe.h"

// Every sound has a recipe of this name in content/sounds and an entry in the SoundManager template. Scenes
// store the number: add new ones at the end.
// clang-format off
#define SOUND_IDS \
    menu_click, menu_tab_slide, menu_popup, menu_chest_opening, menu_chest_reward, menu_avatar_selected, \
    menu_click_disabled, menu_item_bought, menu_level_select, menu_level_play, menu_reward_claim, \
    menu_music, menu_matchmaking_start, menu_matchmaking_loop, menu_matchmaking_found, gameplay_ball_shoot, \
    gameplay_ball_hit_wall, gameplay_ball_hit_block, gameplay_ball_hit_randomizer, \
    gameplay_ball_hit_shielded_block, gameplay_ball_destroyed, gameplay_block_destroyed, \
    gameplay_blocks_advance, gameplay_shootingblock_shoots, gameplay_shootingblock_hits, \
    gameplay_powerup_plus_collected, gameplay_level_finished, gameplay_level_failed, \
    gameplay_1_star_collected, gameplay_2_star_collected, gameplay_3_star_collected, gameplay_match_won, \
    gameplay_match_lost, gameplay_chat_click, gameplay_skill_quenly, gameplay_skill_wolvane, \
    gameplay_skill_sandrel, gameplay_skill_kovemi, gameplay_skill_harvel, gameplay_skill_ostrevi, \
    gameplay_skill_zorilde, gameplay_powerup_doubleballs, gameplay_powerup_dealdamage, \
    gameplay_powerup_destroyclosestline, gameplay_powerup_createlasers, \
    gameplay_powerup_createdefensebricks, gameplay_powerup_revertmove, gameplay_powerup_skull, \
    menu_chest_hop, gameplay_player_hit, menu_pvpwall_closing, menu_pvpwall_opening, menu_coins, \
    menu_chest_reward_wave, generic_explosion, gameplay_powerup_laser, gameplay_skill_felisko, \
    gameplay_skill_tumbrock, gameplay_skill_grumbolt, gameplay_skill_vindrax, gameplay_skill_dorrigan, \
    gameplay_skill_orvex, gameplay_skill_tivanty
// clang-format on

enum class SoundId { SOUND_IDS };
// A macro's arguments are expanded before they are put in. Through this step DESCRIBE_LONG_ENUM
// gets the ids one by one, not the single word SOUND_IDS.
#define DESCRIBE_SOUND_IDS(...) DESCRIBE_LONG_ENUM(SoundId, __VA_ARGS__)
// Must stand before the list is undefined below.
DESCRIBE_SOUND_IDS(SOUND_IDS)
#undef DESCRIBE_SOUND_IDS
#undef SOUND_IDS
