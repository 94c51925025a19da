#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;
}

/// Decides which presses of keys and gamepad buttons count on screens. For touch input,
/// runtime/ui/pointer.h does this. Experienced players press keys before a screen takes input, so
/// these presses are stored until it does. A second press right after the first was still meant for
/// the previous screen and is ignored.
namespace seirinki::XdGUI {

// Presses before the screen takes input

/// Stores the keys pressed in this frame until the screen takes input. Call in every frame in which
/// it doesn't.
void buffer_early_keys(GameLib& app);
/// Returns the keys that count in this frame. Stored keys come first. Also updates
/// `is_key_repeating` and `is_building_tab`. Call in every frame in which the screen takes input.
std::int64_t take_next_keys(GameLib& app);
/// Discards the stored keys when they are too old. Call once per frame.
void expire_early_keys(GameLib& app);

// Double presses

/// Whether a layer's screen has to be read first (`needs_reading_time`) and has appeared too
/// recently for that.
bool has_unread_screen(GameLib& app, int layer);
/// Whether a press of the confirm key is an accidental repeat of a press on a higher layer, which
/// has just led back to this layer. If it isn't, stores the press for the next call.
bool reject_double_confirm(GameLib& app, int layer);
/// Whether a press of the back key is the second half of a double press, which should lead back
/// only once. If it isn't, stores the press for the next call.
bool reject_double_back(GameLib& app);

}  // namespace seirinki::XdGUI
