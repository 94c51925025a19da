/*
 * Keeps the player's gold, elements, counters, achievements, drop boost and monster book within
 * the saved data. Changes are limited to a fixed range before they are stored, and sums that could
 * outgrow an `int` are formed in 64 bits. `Update_Counter` refreshes the achievements itself; code
 * that changes one of their values by another way has to call `trophy_data_chk`. The drop boost is
 * stored as its starting time, from which its end is worked out whenever it is needed.
 */
#include "party/counters.h"

#include <algorithm>
#include <array>

#include "common/deeds.h"
#include "party/roster.h"
#include "party/worn.h"
#include "platform/clock.h"
#include "state/game_lib.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kMostCounted = 99'999'999, kMostUses = 9'999;
constexpr int kHour = 3600;

struct Achievement {
    // The lambdas below have to return exactly `std::int64_t` to convert to this type, hence their
    // casts.
    std::int64_t (*counter)(const GameLib&);
    std::array<int, 3> goals;
    Place tier;
};

constexpr Achievement kAchievements[] = {
    {[](const GameLib& app) { return std::int64_t{get(app, place::steps_walked)}; },
     {5'000, 25'000, 50'000},
     place::walking_tier},
    {[](const GameLib& app) { return std::int64_t{get(app, place::boxes_opened)}; },
     {50, 100, 150},
     place::boxes_tier},
    {[](const GameLib& app) { return std::int64_t{get(app, place::best_combo)}; },
     {15, 30, 50},
     place::combo_tier},
    {[](const GameLib& app) { return get(app, place::most_damage_dealt); },
     {3'000, 8'000, 20'000},
     place::damage_tier},
    {[](const GameLib& app) { return std::int64_t{get(app, place::weapon_record)}; },
     {11, 25, 50},
     place::weapon_tier},
};

// Compares only the position in the save, which is enough to tell counters apart.
bool is_record(Place counter) {
    return counter.at == place::best_overkill.at || counter.at == place::best_combo.at;
}

/// Returns the flag that says whether a monster is in the monster book. The book only uses every
/// second bit.
Place page_of(int monster) { return place::monsters_met[2 * monster]; }

}  // namespace

void hen_gold_add(GameLib& app, std::int64_t gold) {
    const std::int64_t held = get(app, place::gold);
    // Limits a payment to what is there: with 300 held, -500 becomes -300, and only 300 is added
    // to the gold spent.
    gold = std::clamp<std::int64_t>(gold, -held, kMostGold);
    if (gold < 0) {
        // `gold` is negative here, so subtracting it raises the total.
        const std::int64_t spent = get(app, place::gold_spent) - gold;
        set(app, place::gold_spent, static_cast<int>(std::min<std::int64_t>(spent, kMostGold)));
    }
    set(app, place::gold, static_cast<int>(std::min<std::int64_t>(held + gold, kMostGold)));
}

void add_elements(GameLib& app, int elements) {
    set(app, place::guild_points,
        std::clamp(get(app, place::guild_points) + elements, 0, kMostElements));
}

void Update_Counter(GameLib& app, Place counter, int data) {
    // The limit follows the width of the saved field: 32-bit counters stop at 99,999,999, narrower
    // ones at 9,999.
    const int most = counter.form == Place::Form::i32 ? kMostCounted : kMostUses;
    const int held = get(app, counter);
    // With 30 held and 25 passed in, a record stays at 30 while a counter rises to 55.
    const std::int64_t next = is_record(counter) ? std::max(held, data) : std::int64_t{held} + data;
    set(app, counter, static_cast<int>(std::min<std::int64_t>(next, most)));
    trophy_data_chk(app);
}

// A tier is the number of goals reached: 25,000 steps meet two of the three walking goals and give
// tier 2. Tier 0 isn't written, so a value below the first goal leaves the saved tier alone.
void trophy_data_chk(GameLib& app) {
    for (const Achievement& achievement : kAchievements) {
        const std::int64_t value = achievement.counter(app);
        const auto tier =
            std::ranges::count_if(achievement.goals, [&](int goal) { return value >= goal; });
        if (tier > 0) set(app, achievement.tier, static_cast<int>(tier));
    }
}

void AddItemUseCount(GameLib& app, int item, int times) {
    // Items without a counter have a place of form `none` and are skipped.
    const Place uses = place::item_uses[item];
    if (uses.form != Place::Form::none) set(app, uses, std::min(kMostUses, get(app, uses) + times));
}

int GetItemUseCount(const GameLib& app, int item) { return get(app, place::item_uses[item]); }

void BtlSoubiUseCounterAdd(GameLib& app) {
    for (int i = 0; i < place::party_slots.count; ++i) {
        const int character = GetCharaID(app, i);
        // A negative id marks a party slot without a character.
        if (character < 0) continue;
        for (int slot = 0; slot < kWearSlots; ++slot)
            AddItemUseCount(app, get(app, GetSoubiIdxHensu(character, slot)), 1);
    }
}

namespace {

// Returns the play time in seconds at which the hour is over. A start at 2:30:15 is second 9,015,
// so the end is second 12,615.
std::int64_t end_of_drop_boost(const GameLib& app) {
    return (get(app, place::drop_boost_hours) + 1) * kHour +
           get(app, place::drop_boost_minutes) * 60 + get(app, place::drop_boost_seconds);
}

}  // namespace

void drop_item_use_time_save(GameLib& app) {
    // Converts milliseconds to seconds: 7,384 seconds are stored as 2 hours, 3 minutes and 4
    // seconds. Using another item overwrites the start, so the hour begins anew instead of getting
    // longer.
    const auto seconds = static_cast<int>(now_get_game_time(app) / 1000);
    set(app, place::drop_boost_hours, seconds / kHour);
    set(app, place::drop_boost_minutes, seconds / 60 % 60);
    set(app, place::drop_boost_seconds, seconds % 60);
    set(app, place::drop_boost_on, 1);
}

bool drop_item_use_time_chk(GameLib& app) {
    return drop_item_use_time_chk(app, now_get_game_time(app) / 1000);
}

// Also switches the boost off in the save once its time is over, which is why `app` isn't const.
// The final second itself no longer counts.
bool drop_item_use_time_chk(GameLib& app, std::int64_t now) {
    if (!get(app, place::drop_boost_on)) return false;
    if (now < end_of_drop_boost(app)) return true;
    set(app, place::drop_boost_on, 0);
    return false;
}

std::chrono::seconds GetDropTime(GameLib& app, std::int64_t now) {
    // The check comes first because the stored start also remains after the boost has ended. While
    // it runs, the difference is above 0.
    const bool runs = drop_item_use_time_chk(app, now);
    return std::chrono::seconds(runs ? end_of_drop_boost(app) - now : 0);
}

void mon_zukan_set(GameLib& app, int monster) {
    // Returning early keeps the deed from being reported more than once for the same monster.
    if (IsEmyZukanTouroku(app, monster)) return;
    set(app, page_of(monster), 1);
    did(app, Deed::met_monster);
}

bool IsEmyZukanTouroku(const GameLib& app, int monster) { return get(app, page_of(monster)) != 0; }

}  // namespace seirinki
