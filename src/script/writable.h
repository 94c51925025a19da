#pragma once

#include <algorithm>

namespace seirinki {

// The flags and values of a save that scripts may write. `bake` rejects scripts that write others.

struct ElementRange {
    int first, last;
};
inline constexpr ElementRange kWritableFlags[] = {
    {27, 27},      // `saved::warp_to_stored_position`
    {37, 37},      // `saved::vehicle_state`
    {53, 599},     // the state of the map and the story, the events seen, and the quests
    {4292, 4307},  // `saved::arena_wins`
    {6461, 6461},  // `final_count_sound`
    {6599, 6599},  // `lent_companion`
    {6800, 6843},  // `saved::map_entry_kind`
    {6990, 6990},  // `saved::autosave_pending`
    {6992, 6992},  // `saved::message_window_visible`
};
inline constexpr ElementRange kWritableValues[] = {
    {0, 429},      // the progress of the story and the quests, and the state of the map
    {465, 465},    // `saved::is_skipping_text`
    {5820, 5899},  // the party and the positions in a scene, and requests such as notices
    {5996, 5996},  // `saved::undrawn_frames_on_return`
};

constexpr bool scripts_may_write_flag(int flag) {
    return std::ranges::any_of(kWritableFlags,
                               [&](ElementRange r) { return flag >= r.first && flag <= r.last; });
}

constexpr bool scripts_may_write_value(int value) {
    return std::ranges::any_of(kWritableValues,
                               [&](ElementRange r) { return value >= r.first && value <= r.last; });
}

}  // namespace seirinki
