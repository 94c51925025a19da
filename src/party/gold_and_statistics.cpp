/*
 * Maintains saved totals and records: gold, energy elements, play counters, item uses, a timed
 * drop effect and the monster book. Totals are limited before they are stored. `Update_Counter`
 * changes one counter and then recalculates the achievement tiers from the saved values. The drop
 * effect is saved as its starting play time, from which the later checks work out its end.
 */
#include "party/gold_and_statistics.h"

#include <algorithm>
#include <array>
#include <cstdlib>

#include "common/counted_actions.h"
#include "party/equipped_gear.h"
#include "party/roster.h"
#include "platform/clock.h"
#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

// The large limit applies to counters stored as `i32`, the small one to counters of other types
// and to item uses.
constexpr int kMaxLargeCount = 99'999'999, kMaxSmallCount = 9'999;
constexpr int kSecondsPerHour = 3600;

// Links a saved counter to the three goals it is measured against and to the place where the
// reached tier, 1 to 3, is saved.
struct Achievement {
    std::int64_t (*counter)(const GameLib&);
    std::array<int, 3> goals;
    SavedValue tier;
};

constexpr Achievement kAchievements[] = {
    {[](const GameLib& app) { return std::int64_t{get(app, saved::steps_walked)}; },
     {5'000, 25'000, 50'000},
     saved::walking_tier},
    {[](const GameLib& app) { return std::int64_t{get(app, saved::opened_box_count)}; },
     {50, 100, 150},
     saved::boxes_tier},
    {[](const GameLib& app) { return std::int64_t{get(app, saved::best_combo)}; },
     {15, 30, 50},
     saved::combo_tier},
    {[](const GameLib& app) { return get(app, saved::max_damage_dealt); },
     {3'000, 8'000, 20'000},
     saved::damage_tier},
    {[](const GameLib& app) { return std::int64_t{get(app, saved::max_weapon_level)}; },
     {11, 25, 50},
     saved::weapon_tier},
};

// Tells apart the counters that hold a record: `Update_Counter` replaces these only by a higher
// value, while it adds to the others.
bool stores_maximum(SavedValue counter) {
    return counter.index == saved::best_overkill.index || counter.index == saved::best_combo.index;
}

/// Returns the flag that says whether a monster is in the monster book. The book only uses every
/// second bit.
SavedValue monster_book_flag(int monster) { return saved::monsters_met[2 * monster]; }

}  // namespace

void hen_gold_add(GameLib& app, std::int64_t gold) {
    const std::int64_t owned = get(app, saved::gold);
    // Spending can't take more than the party owns: with 300 gold, a change of -500 becomes -300,
    // which leaves 0 gold and adds 300, not 500, to `gold_spent`.
    const std::int64_t change = std::clamp<std::int64_t>(gold, -owned, kMaxGold);
    if (change < 0) {
        const std::int64_t spent = get(app, saved::gold_spent) + std::abs(change);
        set(app, saved::gold_spent, static_cast<int>(std::min<std::int64_t>(spent, kMaxGold)));
    }
    set(app, saved::gold, static_cast<int>(std::min<std::int64_t>(owned + change, kMaxGold)));
}

void add_energy_elements(GameLib& app, int elements) {
    set(app, saved::energy_elements,
        std::clamp(get(app, saved::energy_elements) + elements, 0, kMaxEnergyElements));
}

void Update_Counter(GameLib& app, SavedValue counter, int value) {
    const int max_value = counter.type == SavedValue::Type::i32 ? kMaxLargeCount : kMaxSmallCount;
    const int current = get(app, counter);
    // The sum is formed in 64 bits so that it can't overflow before the limit is applied.
    const std::int64_t next =
        stores_maximum(counter) ? std::max(current, value) : std::int64_t{current} + value;
    set(app, counter, static_cast<int>(std::min<std::int64_t>(next, max_value)));
    // Must come after the new value is stored, because the check reads the counters back from the
    // save.
    trophy_data_chk(app);
}

void trophy_data_chk(GameLib& app) {
    for (const Achievement& achievement : kAchievements) {
        const std::int64_t value = achievement.counter(app);
        // The tier is the number of goals reached: 30,000 steps pass 5,000 and 25,000 but not
        // 50,000, which gives tier 2.
        const auto tier =
            std::ranges::count_if(achievement.goals, [&](int goal) { return value >= goal; });
        // A counter below its first goal leaves the saved tier as it is instead of resetting it to
        // 0.
        if (tier > 0) set(app, achievement.tier, static_cast<int>(tier));
    }
}

void AddItemUseCount(GameLib& app, int item, int times) {
    const SavedValue uses = saved::item_uses[item];
    // Items whose entry has type `none` have no use counter, so their uses are dropped.
    if (uses.type != SavedValue::Type::none)
        set(app, uses, std::min(kMaxSmallCount, get(app, uses) + times));
}

int GetItemUseCount(const GameLib& app, int item) { return get(app, saved::item_uses[item]); }

// Adds one use to what is worn in each equipment slot of each party member. Party places with a
// negative character are skipped.
void BtlSoubiUseCounterAdd(GameLib& app) {
    for (int i = 0; i < saved::party_slots.count; ++i) {
        const int character = GetCharaID(app, i);
        if (character < 0) continue;
        for (int slot = 0; slot < kEquipmentSlots; ++slot)
            AddItemUseCount(app, get(app, GetSoubiIdxHensu(character, slot)), 1);
    }
}

namespace {

/// Returns the play time, in seconds, at which the effect started by `drop_item_use_time_save`
/// ends.
std::int64_t drop_boost_end(const GameLib& app) {
    // A start saved as 2 h 15 min 30 s is 7200 + 900 + 30 = 8130 seconds, so the effect ends at
    // 11730.
    const int start = get(app, saved::drop_boost_hours) * kSecondsPerHour +
                      get(app, saved::drop_boost_minutes) * 60 +
                      get(app, saved::drop_boost_seconds);
    return start + kSecondsPerHour;
}

}  // namespace

// Starting the effect again while it is active overwrites the start, so the hour begins anew and
// the remaining time isn't added.
void drop_item_use_time_save(GameLib& app) {
    const auto seconds = static_cast<int>(now_get_game_time(app) / 1000);
    set(app, saved::drop_boost_hours, seconds / kSecondsPerHour);
    set(app, saved::drop_boost_minutes, seconds / 60 % 60);
    set(app, saved::drop_boost_seconds, seconds % 60);
    set(app, saved::drop_boost_on, 1);
}

bool drop_item_use_time_chk(GameLib& app) {
    return drop_item_use_time_chk(app, now_get_game_time(app) / 1000);
}

// `now` is play time in seconds, the same scale as the saved start. The first check at or after
// the end also clears the saved flag, so calling this can change the save.
bool drop_item_use_time_chk(GameLib& app, std::int64_t now) {
    if (!get(app, saved::drop_boost_on)) return false;
    if (now < drop_boost_end(app)) return true;
    set(app, saved::drop_boost_on, 0);
    return false;
}

// Runs the check first, so an effect that has just run out is switched off and gives 0 rather than
// a negative time.
std::chrono::seconds GetDropTime(GameLib& app, std::int64_t now) {
    const bool is_active = drop_item_use_time_chk(app, now);
    return std::chrono::seconds(is_active ? drop_boost_end(app) - now : 0);
}

void mon_zukan_set(GameLib& app, int monster) {
    // Returning early for a monster already in the book makes `met_monster` count each monster
    // once, not each encounter.
    if (IsEmyZukanTouroku(app, monster)) return;
    set(app, monster_book_flag(monster), 1);
    count_action(app, CountedAction::met_monster);
}

bool IsEmyZukanTouroku(const GameLib& app, int monster) {
    return get(app, monster_book_flag(monster)) != 0;
}

}  // namespace seirinki
