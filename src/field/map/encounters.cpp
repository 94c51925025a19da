#include "field/map/encounters.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "common/random.h"
#include "data/tables/battle_cast.h"
#include "data/tables/encounters.h"
#include "data/texts/quests.h"
#include "field/actors/autosave.h"
#include "field/actors/collisions.h"
#include "field/actors/current_ride.h"
#include "field/actors/shoes.h"
#include "field/actors/tap_walk.h"
#include "menu/walk_mode.h"
#include "party/formations.h"
#include "party/gold_and_statistics.h"
#include "platform/sound.h"
#include "script/transitions.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kSeaArea = 51;
/// Subtracted from `encounter_countdown` and `encounter_period` at each step.
constexpr int kCountdownStep = 8;
constexpr int kEncounterSound = 33;

bool at_sea(const GameLib& app) { return on_world_map(app) && in_ship(app); }

int level_rate(const GameLib& app) { return GDAT::slv_late[get(app, saved::difficulty)]; }
int recommended_level(const GameLib& app, int area) {
    return GDAT::map_monster_lv_tbl[area] * level_rate(app) / 100;
}

int party_level(const GameLib& app) {
    int sum = 0, members = 0;
    for (int i = 0; i < saved::line_up.count; ++i) {
        const int character = get(app, saved::line_up[i]);
        if (character < 0) continue;
        sum += get(app, saved::level_index[character]) + 1;
        ++members;
    }
    return members ? sum / members : 0;
}

/// Returns the distance between two battles, in percent of the value in the tables: 100, or up to
/// 200 if the party is above the recommended level of the area.
int encounter_distance_percent(const GameLib& app) {
    constexpr int kDefaultPercent = 100, kMaxLevels = 5;  // from this many levels on: 200 %
    const int area = battle_encounter_area(app);
    if (area < 0 || area >= GDAT::map_monster_lv_tbl.size()) return kDefaultPercent;
    const int levels = party_level(app) - EmyAreaLvGet(app, area);
    return kDefaultPercent * (kMaxLevels + std::clamp(levels, 0, kMaxLevels)) / kMaxLevels;
}

/// Returns the limit of the random part of the distance between two battles, in cells. The random
/// part is always smaller.
int max_extra_cells(const GameLib& app) {
    if (at_sea(app)) return 21;
    return on_world_map(app) ? 15 : 19;
}

/// Values of `option_encounter_rate` and `lure_encounter_rate`.
enum RateSetting : int { kRateOff, kRateHalf, kRateNormal, kRateDouble, kRateTriple };

/// How fast the encounter countdown runs. It depends on the options, the lure setting, and the
/// party's equipment.
struct EncounterRate {
    int step = kCountdownStep;
    bool is_halved = false;  ///< every other encounter is dropped
    bool is_off = false;
};

EncounterRate encounter_rate(const GameLib& app, int area) {
    constexpr int kWholeFormation = -1;
    EncounterRate rate;
    const int option = get(app, saved::option_encounter_rate);
    rate.is_halved = option == kRateHalf || IsKyozetuShoesHalfOn(app);
    if (!rate.is_halved && option == kRateDouble) rate.step *= 2;
    if (JinkeiKoukaChk(app, kWholeFormation, Formation::no_encounters)) rate.step /= 2;

    const int statue = magic_statue_of(area);
    if (statue == -1) return rate;
    const int setting = get(app, saved::lure_encounter_rate[statue]);
    rate.is_off = setting == kRateOff;
    if (setting == kRateHalf) rate.is_halved = true;
    if (setting == kRateDouble) rate.step *= 2;
    if (setting == kRateTriple) rate.step *= 3;
    return rate;
}

bool are_encounters_off(GameLib& app, const EncounterRate& rate) {
    return get(app, saved::encounters_off) || rate.is_off || IsKyozetuShoesOn(app) ||
           app.scr_msg_wait != 0 || app.chr_mov_flg || !app.map_emy_flg || in_airship(app) ||
           is_scene_unsaved(app);
}

/// How far the party has moved since the last frame: one step per frame when walking, more only if
/// the party was moved to another place.
struct WalkedDistance {
    int steps;
    bool diagonal;
};
WalkedDistance walked_distance(const GameLib& app) {
    const int dx = std::abs(app.gchr_x[app.plyIdx] - app.ply_old_x);
    const int dy = std::abs(app.gchr_y[app.plyIdx] - app.ply_old_y);
    // The party walks by less than a unit per frame, so that each frame counts as a single step.
    constexpr double kPixelsPerUnit = 31.6;
    const double pixels = std::hypot(std::max(dx, 1), std::max(dy, 1));
    const int length = static_cast<int>(std::lround(pixels / kPixelsPerUnit));
    const int step = std::max(1, kCellSize / std::max(1, app.sys->cel_move_cnt));
    return {std::max(1, (length + step - 1) / step), dx != 0 && dy != 0};
}

/// Makes the next encounter due at once if the party wears shoes that attract enemies. When the
/// player taps where to walk, this works only every second time, so that the party can reach its
/// destination.
void attract_enemies(GameLib& app) {
    if (!IsYobiyoseShoesOn(app)) return;
    if (app.ippoEncWait >= 1) {
        --app.ippoEncWait;
        return;
    }
    for (const SavedValue& countdown :
         {saved::encounter_grace_steps, saved::encounter_countdown, saved::encounter_period})
        set(app, countdown, 0);
    if (taps_find_routes(app)) app.ippoEncWait = 1;
}

/// Whether the party still has steps without encounters. It gets a few of them if a save is loaded
/// shortly before an encounter (see `continue_visit`). Uses up one, or two for a diagonal step.
bool use_grace_step(GameLib& app, bool diagonal) {
    const int grace = get(app, saved::encounter_grace_steps);
    if (grace <= 0) return false;
    set(app, saved::encounter_grace_steps, std::max(0, grace - (diagonal ? 2 : 1)));
    return true;
}

struct CountdownResult {
    bool is_encounter_due = false;
    int steps = 0;  ///< how many steps were counted
};

/// Advances the encounter countdown by `steps` steps, each of which subtracts `decrement`. If the
/// countdown ends, starts a new one and doesn't count the remaining steps.
CountdownResult advance_countdown(GameLib& app, int decrement, int steps) {
    constexpr int kEncounterOver = -1;
    CountdownResult result;
    while (result.steps < steps) {
        ++result.steps;
        const int left = get(app, saved::encounter_countdown);
        if (left == 0) {
            result.is_encounter_due = true;
            set(app, saved::encounter_countdown, kEncounterOver);
        } else if (left > 0) {
            set(app, saved::encounter_countdown, std::max(0, left - decrement));
        }
        add(app, saved::encounter_period, -decrement);
        if (get(app, saved::encounter_period) > 0) continue;
        encounter_init(app);
        break;
    }
    return result;
}

/// Picks the enemy group that attacks. Returns -1 if a repellent or the halved encounter rate
/// prevents the battle.
int choose_enemies(GameLib& app, bool is_halved) {
    const int group = GetMapMonsterGroup(app, battle_encounter_area(app));
    const bool is_repelled =
        get(app, saved::repel_steps) != 0 && !monster_lv_chk(app, current_encounter_area(app));
    bool is_dropped = false;
    if (is_halved) {  // drop every other encounter
        is_dropped = get(app, saved::next_encounter_happens) == 0;
        set(app, saved::next_encounter_happens, is_dropped);
    }
    return is_repelled || is_dropped ? -1 : group;
}

void begin_battle(GameLib& app) {
    constexpr int kSwirl = 22, kFrames = 24;
    efe_set(app, kSwirl, kFrames);
    app.encounter_transition_mode = 1;
    snd_req_sub(app, kEncounterSound, kChannelEffect);
    ply_next_pos_init(app);
}

struct WalkResult {
    bool has_started_battle = false;
    int steps = 1;  ///< to subtract from items with a limited duration
};

/// Counts the party's steps in this frame, and starts a battle if one is due.
WalkResult start_due_battle(GameLib& app) {
    const int area = current_encounter_area(app);
    const EncounterRate rate = encounter_rate(app, area);
    if (are_encounters_off(app, rate)) return {};

    const int x = app.gchr_x[app.plyIdx], y = app.gchr_y[app.plyIdx];
    const bool is_on_event = gctrl_chr_idx_search_sub(app, app.plyIdx, x, y) >= 0;
    if (is_on_event) return {};

    const WalkedDistance walked = walked_distance(app);
    if (area < 0 && !at_sea(app)) {
        constexpr int kMaxOutsideSteps = 16;
        const int outside_steps = get(app, saved::steps_outside_areas);
        if (outside_steps < kMaxOutsideSteps)
            set(app, saved::steps_outside_areas, outside_steps + walked.steps);
        return {.steps = walked.steps};
    }
    set(app, saved::steps_outside_areas, 0);
    attract_enemies(app);
    if (use_grace_step(app, walked.diagonal)) return {};

    const CountdownResult countdown = advance_countdown(app, rate.step, walked.steps);
    if (!countdown.is_encounter_due) return {.steps = countdown.steps};
    const int enemies = choose_enemies(app, rate.is_halved);
    set(app, saved::monster_group, enemies);
    if (enemies < 0) return {.steps = countdown.steps};
    begin_battle(app);
    return {.has_started_battle = true, .steps = countdown.steps};
}

/// Counts the steps of the party for the statistics. Called once per frame of a walk.
void HosuuCountAdd(GameLib& app) {
    const Ride ride = current_ride(app);
    const int frames_per_step = ride == Ride::ship || ride == Ride::airship ? 1 : 10;
    add(app, saved::frames_since_counted_step, 1);
    if (get(app, saved::frames_since_counted_step) < frames_per_step) return;
    Update_Counter(app, saved::steps_walked, 1);
    set(app, saved::frames_since_counted_step, 0);
}

/// Subtracts `steps` from the remaining steps of an item's effect. An item that has run out stays
/// in `expired_effect` until the player has been told. Until then, no other item can run out.
void reduce_item_steps(GameLib& app, SavedValue remaining, int item, int steps) {
    const int before = get(app, remaining);
    const bool expires = steps >= before;
    if (before <= 0 || (expires && app.sys->expired_effect.item != -1)) return;
    set(app, remaining, std::max(0, before - steps));
    if (expires) app.sys->expired_effect = {item, remaining, before};
}

void shorten_item_effects(GameLib& app, int steps) {
    constexpr int kPassageSight = 999, kRepellent = 37, kTreasureSight = 39;
    const int remaining_steps = get(app, saved::repel_steps);
    if (remaining_steps > 0 && steps >= remaining_steps) encounter_init(app);
    reduce_item_steps(app, saved::repel_steps, kRepellent, steps);
    reduce_item_steps(app, saved::passage_steps, kPassageSight, steps);
    reduce_item_steps(app, saved::treasure_sight_steps, kTreasureSight, steps);
}

/// Returns how many chests, rocks or lumps of ore (depending on `table`) are on the battlefield, or
/// -1 if there is no encounter area. The table has two cells for each area: the highest number, and
/// the kind of these objects, which is stored in `kind`.
int battlefield_object_count(GameLib& app, const List<int>& table, std::int8_t& kind,
                             ObjectCount count) {
    const int area = battle_encounter_area(app);
    if (area < 0) return -1;
    kind = static_cast<std::int8_t>(table[2 * area + 1]);
    int objects = table[2 * area];
    constexpr int kStopChance = 75;  ///< chance in percent that no further object is removed
    if (count == ObjectCount::maximum) return objects;
    while (objects > 0 && srnd(app) % 100 >= kStopChance) --objects;
    return objects;
}

}  // namespace

EncounterAreaId monster_group_get(const GameLib& app, int x, int y) {
    if (x < 0 || y < 0 || x >= app.map_emy_data_x_ed || y >= app.map_emy_data_y_ed) return -1;
    return app.map_emy_data[x][y];
}

EncounterAreaId current_encounter_area(const GameLib& app) {
    return monster_group_get(app, app.gchr_x[app.plyIdx] / kCellSize,
                             app.gchr_y[app.plyIdx] / kCellSize);
}

EncounterAreaId battle_encounter_area(const GameLib& app) {
    return at_sea(app) ? EncounterAreaId{kSeaArea} : current_encounter_area(app);
}

EncounterAreaId statue_encounter_area(const GameLib& app) {
    if (const EncounterAreaId here = current_encounter_area(app); here >= 0) return here;
    int first = -1;
    for (int x = 0; x < app.map_emy_data_x_ed; ++x) {
        for (int y = 0; y < app.map_emy_data_y_ed; ++y) {
            const int area = monster_group_get(app, x, y);
            if (area >= 0 && (first < 0 || area < first)) first = area;
        }
    }
    return first;
}

int magic_statue_of(EncounterAreaId area) { return area < 0 ? -1 : GDAT::mayose_table[area][0]; }

EnemyGroupId GetMapMonsterGroup(GameLib& app, EncounterAreaId area) {
    if (area < 0) return -1;
    const List<int> groups = GDAT::map_monster_group_tbl[area];
    return groups.size() ? groups[srnd(app) % groups.size()] : -1;
}

int EmyAreaLvGet(const GameLib& app, EncounterAreaId area) {
    for (const QuestEncounters& quest : QDAT::sub_quest_encount_up) {
        constexpr int kInProgress = 1, kAboveAnyParty = 999;
        const bool is_in_progress = get(app, saved::save_byte(quest.state)) == kInProgress;
        if (quest.area == area && is_in_progress) return kAboveAnyParty;
    }
    return recommended_level(app, area);
}

bool monster_lv_chk(const GameLib& app, EncounterAreaId area) {
    if (at_sea(app)) area = kSeaArea;
    if (area < 0 || area >= GDAT::map_monster_lv_tbl.size()) return true;
    return party_level(app) < recommended_level(app, area);
}

void encounter_init(GameLib& app) {
    app.encounter_init_flg = 0;
    const EncounterSteps row = at_sea(app)
                                   ? GDAT::sea_encount_hosuu_tbl[0]
                                   : GDAT::encount_hosuu_tbl[std::max(0, get(app, saved::map))];
    const int percent = encounter_distance_percent(app);
    const auto scaled = [&](int cells) { return cells * percent / 100; };
    // First choose the longest distance to the next encounter, and then the distance itself.
    const int min_cells = scaled(row.lower);
    const int max_cells = std::max(1, scaled(row.upper) + srnd(app) % scaled(max_extra_cells(app)));
    const int cells = min_cells + srnd(app) % std::max(1, max_cells - min_cells);
    const int unit = app.sys->cel_move_cnt * kCountdownStep;
    set(app, saved::encounter_period, max_cells * unit);
    set(app, saved::encounter_countdown, cells * unit);
    set(app, saved::encounter_grace_steps, 0);
}

void encounter_chk(GameLib& app) {
    if (get(app, saved::event_kind) != 0) return;
    const WalkResult walk = start_due_battle(app);
    if (app.scr_msg_wait != 0 || app.chr_mov_flg) return;
    HosuuCountAdd(app);
    if (!walk.has_started_battle) shorten_item_effects(app, walk.steps);
}

int haichi_kibako_idx(GameLib& app, ObjectCount count) {
    return battlefield_object_count(app, GDAT::takara_set_tbl, app.emy_takara_num, count);
}
int haichi_iwa_idx(GameLib& app, ObjectCount count) {
    return battlefield_object_count(app, GDAT::takara_set_tbl, app.emy_iwa_num, count);
}
int haichi_metal_idx(GameLib& app, ObjectCount count) {
    return battlefield_object_count(app, GDAT::metal_set_tbl, app.emy_metal_num, count);
}

}  // namespace seirinki
