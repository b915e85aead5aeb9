/*
 * Looks the settings asset up on each call; without it, logs an error and hands out one lasting
 * object with default values.
 */
#include "ui/framework/vidaz_settings.h"
#include "base/log.h"
#include "base/register.h"
#include "engine/scenes/resources.h"

VIDazSettings* VIDazSettings::Instance() {
    if (auto* settings = Resources::FindAsset<VIDazSettings>("VIDaz Settings")) return settings;
    LogError("The asset \"VIDaz Settings\" is missing");
    static auto* defaults = new VIDazSettings;
    return defaults;
}

REGISTER(VIDazSettings);
