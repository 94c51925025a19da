#include "party/waiting_gear.h"

#include <array>

#include "common/notify.h"
#include "messages/party.h"
#include "party/gear_names.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Weapons and armour that wait for room in the bag (0 = none), and their levels. A new piece has
/// no other data that needs to be saved.
constexpr SavedList waiting_items = saved::list(saved::save_u8(6600), 100);
constexpr SavedList waiting_levels = saved::list(saved::save_u8(6700), 100);

/// Adds a piece that has waited to the bag and tells the player. Returns false if it doesn't fit.
bool add_to_bag(GameLib& app, GearKind gear, int item, int level) {
    if (add_new_gear(app, gear, item, std::array{level}, WhenFull::exceed_limit) < 0) return false;
    notify_req(app, message::piece_has_come, gear_name(item, level, 0, NameMarkup::plain),
               NoticeTime::brief);
    return true;
}

}  // namespace

bool add_waiting_gear(GameLib& app, int item, int level) {
    int next = 0;
    while (next < waiting_items.count && get(app, waiting_items[next])) ++next;
    if (next == waiting_items.count) return false;
    set(app, waiting_items[next], item);
    set(app, waiting_levels[next], level);
    notify_req(app, message::bag_is_full,
               message::comes_when_there_is_room(gear_name(item, level, 0, NameMarkup::plain)),
               NoticeTime::until_touch);
    return true;
}

int first_waiting_item(const GameLib& app) { return get(app, waiting_items[0]); }

void move_waiting_gear_to_bag(GameLib& app, GearKind gear) {
    int remaining = 0;
    for (int i = 0; i < waiting_items.count && get(app, waiting_items[i]); ++i) {
        const int item = get(app, waiting_items[i]), level = get(app, waiting_levels[i]);
        set(app, waiting_items[i], 0);
        if (is_gear_of_kind(gear, item) && add_to_bag(app, gear, item, level)) continue;
        // Close the gap that the moved pieces have left.
        set(app, waiting_items[remaining], item);
        set(app, waiting_levels[remaining], level);
        ++remaining;
    }
}

}  // namespace seirinki
