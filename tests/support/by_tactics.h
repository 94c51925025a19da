#pragma once

#include "battle/auto/auto_battle.h"
#include "battle/flow/battlers.h"

/// The party's command for battles that nobody watches.
inline void choose_by_tactics(seirinki::GameLib& app) {
    seirinki::auto_brain_set(app, seirinki::acting_battler(app));
}
