/*
 * Runs a twelve-hour timer that thaws up to six items, and the tickets that shorten it. Progress
 * isn't stored: `minutes_gone` derives it from the time left on the timer, and the item count, the
 * percentage and the rule for tickets follow from that. `begin` sets the timer and draws all six
 * items in advance; `KaitouStart` hands over the thawed ones and calls `begin` again. Spending and
 * buying tickets both go through a `Purchase`, whose `keep` gives the result.
 */
#include "features/thaw_room.h"

#include <algorithm>
#include <array>
#include <cstdio>

#include "common/random.h"
#include "features/purchase.h"
#include "features/rewards.h"
#include "party/items.h"
#include "party/story.h"
#include "platform/clock.h"
#include "platform/purse.h"
#include "platform/records.h"
#include "say/pastimes.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kTimer = 0, kHalfDay = 12 * 60, kMinutesForOne = kHalfDay / kMostThawed;

/// The number of tickets + 1, or 0 if the player hasn't received the first tickets yet.
constexpr Place kThawTickets = place::sys_byte(143);

// A negative amount takes tickets away. Three tickets are stored as 4, and none left as 1, which
// stays distinct from 0.
void add_tickets(GameLib& app, int amount) {
    set(app, kThawTickets, 1 + std::min(GetKasokuTicketCount(app) + amount, kMostOfAnItem));
}

int minutes_gone(const GameLib& app) {
    // A started minute counts as left, so nothing thaws early: with 10:00:30 left, 119 minutes
    // have gone and no item is ready; at 10:00:00 it is 120 and the first one is.
    const int left = 60 * ueki_time_get(app, kTimer, 0) + ueki_time_get(app, kTimer, 1) +
                     (ueki_time_get(app, kTimer, 2) > 0);
    return std::clamp(kHalfDay - left, 0, kHalfDay);
}

/// Picks a random item. Later chapters unlock rarer items at the end of the list.
int draw_thing(GameLib& app) {
    constexpr int kAtFirst = 5;
    const auto& things = GDAT::hyoukaisitu_item_tbl;
    const int open = std::min(things.size(), kAtFirst + StoryShopRankIdxGet(app));
    int sum = 0;
    for (int i = 0; i < open; ++i) sum += things[i].weight;
    // With weights 5, 3 and 2, a draw of 6 passes the first item, leaves 1 and picks the second.
    // The draw is below the sum, so the loop ends within the unlocked items.
    int drawn = srnd(app) % sum, thing = 0;
    while (drawn >= things[thing].weight) drawn -= things[thing++].weight;
    return things[thing].item;
}

/// Picks the next items. The room has its own random number generator, whose state is stored in the
/// save, so that visits don't affect the random numbers in battles.
void draw_next(GameLib& app) {
    constexpr std::array kWords{place::thaw_random_x, place::thaw_random_y, place::thaw_random_z,
                                place::thaw_random_w};
    const Seed others = get_seed(app);
    Seed own{};
    for (std::size_t i = 0; i < kWords.size(); ++i) own[i] = get(app, kWords[i]);
    // Until the room has a stored state of its own, it draws from the game's current one.
    if (own != Seed{}) set_seed(app, Stream::game, own);
    for (int i = 0; i < place::thaw_items.count; ++i)
        set(app, place::thaw_items[i], draw_thing(app));
    // The advanced state must be read before the game's own is put back, or the next round would
    // repeat these draws.
    own = get_seed(app);
    for (std::size_t i = 0; i < kWords.size(); ++i) set(app, kWords[i], own[i]);
    set_seed(app, Stream::game, others);
}

// Starts a new round. The six stored items are overwritten, so thawed ones must be handed over
// first.
void begin(GameLib& app) {
    set(app, place::plant_timer_on[kTimer], 1);
    set(app, place::plant_growing_minutes[kTimer], kHalfDay);
    set_ueki_time(app, kTimer);
    draw_next(app);
    syuukaku_time_keep(app);
}

}  // namespace

void enter_thaw_room(GameLib& app) {
    if (!get(app, place::plant_timer_on[kTimer])) return begin(app);
    syuukaku_time_err_chk(app);
    ueki_time_reset_chk(app);
}

int GetSyuusyuuItemValue(const GameLib& app) { return minutes_gone(app) / kMinutesForOne; }

int GetSyuusyuuryouPercentage(const GameLib& app) {
    // After 250 minutes two items are ready and this gives 34; it jumps from 0 to 16 at 120
    // minutes.
    return GetSyuusyuuItemValue(app) ? minutes_gone(app) * 100 / kHalfDay : 0;
}

std::string GetNokoriJikan(const GameLib& app) {
    std::array<char, 16> text{};
    std::snprintf(text.data(), text.size(), "%02d:%02d:%02d", ueki_time_get(app, kTimer, 0) % 100,
                  ueki_time_get(app, kTimer, 1), ueki_time_get(app, kTimer, 2));
    return text.data();
}

namespace {

// Equal items are merged, so that the check for room sees the whole amount: A, B, A becomes two of
// A and one of B.
std::vector<ItemCount> thawed(const GameLib& app) {
    std::vector<ItemCount> things;
    for (int i = 0; i < GetSyuusyuuItemValue(app); ++i) {
        const int item = get(app, place::thaw_items[i]);
        const auto same = std::ranges::find(things, item, &ItemCount::item);
        same == things.end() ? things.push_back({item, 1}) : void(++same->count);
    }
    return things;
}

}  // namespace

int thawed_without_room(const GameLib& app) {
    for (const ItemCount& thing : thawed(app))
        if (!has_room(app, thing)) return thing.item;
    return -1;
}

std::vector<ItemCount> KaitouStart(GameLib& app) {
    const std::vector<ItemCount> things = thawed(app);
    // Room for everything is checked before the first item is given, so the party never gets only
    // a part.
    if (things.empty() || thawed_without_room(app) >= 0) return {};
    for (const ItemCount& thing : things) give(app, thing);
    list_obtained(app, things);
    // Draws new items into the save; `things` still holds the ones just given.
    begin(app);
    return things;
}

int GetKasokuTicketCount(const GameLib& app) { return std::max(0, get(app, kThawTickets) - 1); }

bool take_first_tickets(GameLib& app) {
    // Spending the last ticket leaves 1 here, so the first tickets can't be given twice.
    if (get(app, kThawTickets)) return false;
    set(app, kThawTickets, 1 + kFirstTickets);
    store_system_record(app);
    return true;
}

void add_ticket_of_day(GameLib& app) {
    if (get(app, kThawTickets)) add_tickets(app, 1);
}

bool IsAllowedToKasokuTicket(const GameLib& app) {
    // Five hours are 300 minutes, so a ticket works up to minute 419. At 420 exactly five hours
    // are left and it is refused.
    return minutes_gone(app) + kTicketHours * 60 < kHalfDay;
}

bool KasokuTicketUse(GameLib& app) {
    if (!GetKasokuTicketCount(app) || !IsAllowedToKasokuTicket(app)) return false;
    // Opened before the ticket is taken and the timer moved, so that `keep` covers both changes.
    Purchase use(app);
    add_tickets(app, -1);
    hasten_ueki(app, kTimer, kTicketHours);
    return use.keep();
}

int GetHimituTicketBuyMax(const GameLib& app) {
    // With 1000 star stones and no limit on space, this is 5. At the most tickets one can hold it
    // is 0, and `SetHimituTicket` then refuses any count.
    return std::min(kakin_dat_get(app) / kTicketPrice, kMostOfAnItem - GetKasokuTicketCount(app));
}

bool SetHimituTicket(GameLib& app, int count) {
    if (count < 1 || count > GetHimituTicketBuyMax(app)) return false;
    Purchase purchase(app);
    kakin_dat_add(app, -count * kTicketPrice, false);
    add_tickets(app, count);
    return purchase.keep();
}

bool IsHatakeInjusticeLock(const GameLib& app) { return get(app, place::thaw_locked) != 0; }

std::string take_clock_warning(GameLib& app) {
    const int count = get(app, place::clock_violations);
    // Several violations since the last call bring one warning, chosen by the newest count.
    if (count == get(app, place::clock_violations_shown)) return {};
    set(app, place::clock_violations_shown, count);
    std::string text;
    // The first time that the clock was turned back doesn't count, because the cause may be an
    // empty battery in the computer.
    const int suspicions = count - 1;
    // A count of 2 or 3 only warns; 4 locks the room for half an hour, 5 for one hour, and 6 or
    // more for three. A count of 1 gives no text but is still noted as shown.
    if (suspicions == 1) {
        text = say::clock_changed;
    } else if (suspicions == 2) {
        text = say::clock_changed_again;
    } else if (suspicions > 2) {
        constexpr int kHour = 3600;
        struct Lock {
            int seconds;
            const char* text;
        };
        const Lock lock = suspicions == 3   ? Lock{kHour / 2, "３０分"}
                          : suspicions == 4 ? Lock{kHour, "１時間"}
                                            : Lock{3 * kHour, "３時間"};
        set(app, place::thaw_lock_seconds, lock.seconds);
        set(app, place::thaw_locked, 1);
        app.keepGmeTime = now_get_game_time(app);
        text = say::thaw_room_locked_for(lock.text);
    }
    store_system_record(app);
    return text;
}

}  // namespace seirinki
