#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;
}

/// Decides which presses of keys and pads count on screens; runtime/ui/pointer.h does that for
/// touches. Players who know their way press keys before a screen takes them: these presses are
/// kept until it does. A second press right after the first was still meant for the previous screen
/// and is ignored.
namespace seirinki::XdGUI {

// Presses that come too early

/// Keeps the keys pressed in this frame until the screen takes keys. To be called in frames in
/// which it doesn't.
void keep_early_keys(GameLib& app);
/// Returns the keys that count in this frame; the ones that were kept come first.
std::int64_t next_keys(GameLib& app);
/// Forgets kept keys when they are too old. To be called once per frame.
void age_early_keys(GameLib& app);

// Presses that come twice

/// Whether a layer's screen has to be read first and has appeared too recently for that.
bool is_unread(GameLib& app, int layer);
/// Whether a press of the confirm key merely repeats one on a higher layer, which a moment ago has
/// led back to this layer.
bool repeats_decision(GameLib& app, int layer);
/// Whether this press of the back key is the second half of a double press, which should lead back
/// only once.
bool repeats_way_back(GameLib& app);

}  // namespace seirinki::XdGUI
