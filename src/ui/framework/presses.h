#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;
}

/// Which presses of keys and pads count on screens; those of fingers are weighed where they arrive
/// (runtime/ui/pointer.h). Who knows the way presses before a screen takes keys: that is kept. And
/// who presses twice, or keeps on pressing, means what was there before.
namespace seirinki::XdGUI {

// Too early

/// In a frame in which the screen takes no keys yet: what goes down counts as soon as it does.
void keep_early_keys(GameLib& app);
/// What counts in this frame: early keys first.
std::int64_t next_keys(GameLib& app);
/// Once a frame: nobody waits for them for ever.
void age_early_keys(GameLib& app);

// Once too often

/// Whether a layer has something to read, and nobody can have read it yet.
bool is_unread(GameLib& app, int layer);
/// Whether somebody has just confirmed on a page above this one, which that has led back to.
bool repeats_decision(GameLib& app, int layer);
/// Whether this press of the back key is the second half of a double one, which leads back once.
bool repeats_way_back(GameLib& app);

}  // namespace seirinki::XdGUI
