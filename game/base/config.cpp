/*
 * Holds the one settings object, made with its defaults at the first call and shared by reference
 * with every caller.
 */
#include "game/base/config.h"

Config& config() {
    static Config one;
    return one;
}
