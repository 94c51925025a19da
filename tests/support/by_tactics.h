#pragma once

#include "battle/auto/auto_battle.h"
#include "battle/flow/battlers.h"

/// Chooses the party's commands by its tactics, for battles without a player.
inline void choose_by_tactics(seirinki::GameLib& app) {
    seirinki::auto_brain_set(app, seirinki::acting_battler(app));
}
