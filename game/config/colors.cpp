/*
 * Turns rarity numbers into colours, and holds the shared reference that ColorsManager sets when
 * it wakes.
 */
#include "config/colors.h"
#include "base/register.h"

Color RarityColors::BallRarityToColor(int rarity) {
    switch (rarity) {
        case 1: return Common;
        case 2: return Rare;
        case 3: return Epic;
        case 4: return Event;
        default: return {1, 1, 1, 1};
    }
}

Ref<ColorsManager> ColorsManager::instance;

REGISTER(ColorsManager);
