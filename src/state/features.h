#pragma once

// An event can request a feature, such as a shop or a battle. The event continues when the feature
// has finished.

/// Values of `saved::feature_request_state`.
namespace seirinki::feature_state {
enum : int { none = 0, finished = 1, requested = 2, running = 3 };
}

/// Values of `saved::requested_feature`.
namespace seirinki::feature {

enum : int {
    battle = 0,
    shop = 1,
    losable_battle = 2,  ///< after a defeat, the story continues
    talk = 4,            ///< ends at once, like numbers that aren't listed here
    arena = 5,
    retry_battle = 7,  ///< starts the last battle again
    member_choice = 8,
    review = 9,
    premium_draw = 10,
    lure = 11,
    full_lure = 12,  ///< like `lure`, and unlocks all encounter rates
    world_map = 13,
    thaw_room = 14,
    final_battle = 18,
    other_battle = 19,
};

constexpr bool is_battle(int kind) {
    return kind == battle || kind == losable_battle || kind == final_battle || kind == other_battle;
}

}  // namespace seirinki::feature
