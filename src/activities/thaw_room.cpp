#include "activities/thaw_room.h"

#include <algorithm>
#include <array>
#include <cstdio>

#include "activities/purchase.h"
#include "activities/rewards.h"
#include "common/random.h"
#include "messages/activities.h"
#include "party/items.h"
#include "party/story_points.h"
#include "platform/clock.h"
#include "platform/purse.h"
#include "platform/records.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kTimer = 0, kThawMinutes = 12 * 60, kMinutesPerItem = kThawMinutes / kMaxThawedItems;

/// The number of tickets + 1, or 0 if the player hasn't received the first tickets yet.
constexpr SavedValue kThawTickets = saved::sys_byte(143);

void add_tickets(GameLib& app, int amount) {
    set(app, kThawTickets, 1 + std::min(GetKasokuTicketCount(app) + amount, kMaxItemCount));
}

int elapsed_minutes(const GameLib& app) {
    int remaining = 60 * ueki_time_get(app, kTimer, time_unit::hours) +
                    ueki_time_get(app, kTimer, time_unit::minutes);
    if (ueki_time_get(app, kTimer, time_unit::seconds) > 0) ++remaining;  // round up
    return std::clamp(kThawMinutes - remaining, 0, kThawMinutes);
}

/// Picks a random item. Later chapters unlock rarer items at the end of the list.
int random_thaw_item(const GameLib& app, Seed& seed) {
    constexpr int kInitialItems = 5;
    const auto& items = GDAT::hyoukaisitu_item_tbl;
    const int unlocked_count = std::min(items.size(), kInitialItems + StoryShopRankIdxGet(app));
    int sum = 0;
    for (int i = 0; i < unlocked_count; ++i) sum += items[i].weight;
    int roll = srnd(seed) % sum, index = 0;
    while (roll >= items[index].weight) {
        roll -= items[index].weight;
        ++index;
    }
    return items[index].item;
}

/// Picks the next items. The room has its own random number generator, whose state is stored in the
/// save, so that visits don't affect the random numbers in battles.
void generate_next_items(GameLib& app) {
    constexpr std::array kSeedWords{saved::thaw_random_x, saved::thaw_random_y,
                                    saved::thaw_random_z, saved::thaw_random_w};
    Seed seed{};
    for (std::size_t i = 0; i < kSeedWords.size(); ++i) seed[i] = get(app, kSeedWords[i]);
    if (seed == Seed{}) seed = get_seed(app);  // the first visit
    for (int i = 0; i < saved::thaw_items.count; ++i)
        set(app, saved::thaw_items[i], random_thaw_item(app, seed));
    for (std::size_t i = 0; i < kSeedWords.size(); ++i) set(app, kSeedWords[i], seed[i]);
}

void restart_thawing(GameLib& app) {
    set(app, saved::plant_timer_on[kTimer], 1);
    set(app, saved::plant_growing_minutes[kTimer], kThawMinutes);
    set_ueki_time(app, kTimer);
    generate_next_items(app);
    syuukaku_time_keep(app);
}

}  // namespace

void enter_thaw_room(GameLib& app) {
    if (!get(app, saved::plant_timer_on[kTimer])) return restart_thawing(app);
    syuukaku_time_err_chk(app);
    ueki_time_reset_chk(app);
}

int GetSyuusyuuItemValue(const GameLib& app) { return elapsed_minutes(app) / kMinutesPerItem; }

int GetSyuusyuuryouPercentage(const GameLib& app) {
    return GetSyuusyuuItemValue(app) ? elapsed_minutes(app) * 100 / kThawMinutes : 0;
}

std::string GetNokoriJikan(const GameLib& app) {
    std::array<char, 16> text{};
    std::snprintf(text.data(), text.size(), "%02d:%02d:%02d",
                  ueki_time_get(app, kTimer, time_unit::hours) % 100,
                  ueki_time_get(app, kTimer, time_unit::minutes),
                  ueki_time_get(app, kTimer, time_unit::seconds));
    return text.data();
}

namespace {

/// Returns the items whose ice has melted since the timer was started.
std::vector<ItemCount> thawed_items(const GameLib& app) {
    std::vector<ItemCount> items;
    for (int i = 0; i < GetSyuusyuuItemValue(app); ++i) {
        const int item = get(app, saved::thaw_items[i]);
        const auto existing_entry = std::ranges::find(items, item, &ItemCount::item);
        if (existing_entry == items.end())
            items.push_back({item, 1});
        else
            ++existing_entry->count;
    }
    return items;
}

}  // namespace

int first_item_without_room(const GameLib& app) {
    for (const ItemCount& entry : thawed_items(app))
        if (!has_room_for(app, entry)) return entry.item;
    return -1;
}

std::vector<ItemCount> KaitouStart(GameLib& app) {
    const std::vector<ItemCount> items = thawed_items(app);
    if (items.empty() || first_item_without_room(app) >= 0) return {};
    for (const ItemCount& entry : items) give_reward(app, entry);
    set_obtained_items(app, items);
    restart_thawing(app);
    return items;
}

int GetKasokuTicketCount(const GameLib& app) { return std::max(0, get(app, kThawTickets) - 1); }

bool grant_initial_tickets(GameLib& app) {
    const bool has_received_tickets = get(app, kThawTickets) != 0;
    if (has_received_tickets) return false;
    set(app, kThawTickets, 1 + kInitialTickets);  // the stored number is one higher
    store_system_record(app);
    return true;
}

void add_daily_ticket(GameLib& app) {
    if (get(app, kThawTickets)) add_tickets(app, 1);
}

bool IsAllowedToKasokuTicket(const GameLib& app) {
    return elapsed_minutes(app) + kHoursPerTicket * 60 < kThawMinutes;
}

bool KasokuTicketUse(GameLib& app) {
    if (!GetKasokuTicketCount(app) || !IsAllowedToKasokuTicket(app)) return false;
    Transaction transaction(app);
    add_tickets(app, -1);
    advance_plant_timer(app, kTimer, kHoursPerTicket);
    return transaction.commit();
}

int GetHimituTicketBuyMax(const GameLib& app) {
    return std::min(kakin_dat_get(app) / kTicketPrice, kMaxItemCount - GetKasokuTicketCount(app));
}

bool SetHimituTicket(GameLib& app, int count) {
    if (count < 1 || count > GetHimituTicketBuyMax(app)) return false;
    Transaction transaction(app);
    kakin_dat_add(app, -count * kTicketPrice, kStoreLater);
    add_tickets(app, count);
    return transaction.commit();
}

bool IsHatakeInjusticeLock(const GameLib& app) { return get(app, saved::thaw_locked) != 0; }

namespace {

/// Locks the room, longer for each further violation from the third on. Returns the duration as
/// text.
const char* lock_thaw_room(GameLib& app, int violations) {
    constexpr int kHour = 3600;
    struct Lock {
        int seconds;
        const char* text;
    };
    constexpr Lock kLocks[] = {{kHour / 2, "３０分"}, {kHour, "１時間"}, {3 * kHour, "３時間"}};
    constexpr int kFirstLock = 3;  // the number of violations that leads to the first lock
    const Lock& lock =
        kLocks[std::min<std::ptrdiff_t>(violations - kFirstLock, std::ssize(kLocks) - 1)];
    set(app, saved::thaw_lock_seconds, lock.seconds);
    set(app, saved::thaw_locked, 1);
    app.keepGmeTime = now_get_game_time(app);
    return lock.text;
}

}  // namespace

std::string take_clock_warning(GameLib& app) {
    const int count = get(app, saved::clock_violations);
    if (count == get(app, saved::clock_violations_shown)) return {};
    set(app, saved::clock_violations_shown, count);
    std::string text;
    // The first time that the clock was turned back doesn't count, because the cause may be an
    // empty battery in the computer.
    const int violations = count - 1;
    if (violations == 1) {
        text = message::clock_changed;
    } else if (violations == 2) {
        text = message::clock_changed_again;
    } else if (violations > 2) {
        text = message::thaw_room_locked_for(lock_thaw_room(app, violations));
    }
    store_system_record(app);
    return text;
}

}  // namespace seirinki
