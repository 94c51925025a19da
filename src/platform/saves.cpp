#include "platform/saves.h"

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <memory>
#include <string>
#include <vector>

#include "common/notify.h"
#include "common/party_names.h"
#include "platform/adverts.h"
#include "platform/clock.h"
#include "platform/records.h"
#include "runtime/log.h"
#include "say/system.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {

void copy_to_memory(GameLib& app) {
    app.mem_hensu = app.scr_hensu;
    app.mem_flg = app.scr_flg;
}

namespace {

constexpr std::size_t kFlags = std::tuple_size_v<decltype(SavedGame::scr_flg)>;
constexpr std::size_t kNumbers = std::tuple_size_v<decltype(SavedGame::scr_hensu)>;
constexpr std::size_t kSlotBytes = kFlags + 2 * kNumbers;

/// The time at which the game began, in seconds since 1970, lowest byte first. It is 0 in games
/// that were started with an older version.
constexpr PlaceList kBeginning = place::list(place::save_u8(6521), 4);

int record_of(int slot) { return slot + record::first_slot; }

std::vector<std::int8_t> pack(const SavedGame& game) {
    std::vector<std::int8_t> bytes(game.scr_flg.begin(), game.scr_flg.end());
    bytes.reserve(kSlotBytes);
    for (const int number : game.scr_hensu) {
        bytes.push_back(static_cast<std::int8_t>(number));
        bytes.push_back(static_cast<std::int8_t>(number >> 8));
    }
    return bytes;
}

void unpack(const std::vector<std::int8_t>& bytes, SavedGame& game) {
    std::copy_n(bytes.begin(), kFlags, game.scr_flg.begin());
    auto byte = bytes.begin() + kFlags;
    for (auto& number : game.scr_hensu) {
        number = static_cast<std::int16_t>((byte[0] & 0xFF) | byte[1] * 256);
        byte += 2;
    }
}

/// Whether all health values are possible. No character ever gets near the limit.
bool has_possible_health(const SavedGame& game) {
    constexpr int kImpossible = 10'000'000;
    for (const PlaceList& part :
         {place::hp, place::base_max_hp, place::bonus_max_hp, place::gear_max_hp}) {
        for (int who = 0; who < part.count; ++who) {
            if (std::abs(std::int64_t{get(game, part[who])}) > kImpossible) return false;
        }
    }
    return true;
}

/// Whether the content of a save is plausible. Every save contains the play time twice, and its
/// line-up has at least two different entries.
bool makes_sense(const SavedGame& game) {
    const std::int64_t seconds = get(game, place::play_time_ms) / 1000;
    if (seconds < 0 || get(game, place::play_hours) != seconds / 3600 ||
        get(game, place::play_seconds) != seconds % 3600)
        return false;
    constexpr int kMostCharacters = 8;
    bool differs = false;
    for (int i = 0; i < place::line_up.count; ++i) {
        const int who = get(game, place::line_up[i]);
        if (who < -1 || who >= kMostCharacters) return false;
        differs = differs || who != get(game, place::line_up[0]);
    }
    return differs && has_possible_health(game);
}

void take_steps(GameLib& app, const std::vector<GameEvents::SlotStep>& steps, int slot) {
    for (const auto step : steps) step(app, slot);
}

void store_play_time(GameLib& app, std::int64_t play_time) {
    set(app, place::play_time_ms, play_time);
    set(app, place::play_hours, static_cast<int>(play_time / 3'600'000));
    set(app, place::play_seconds, static_cast<int>(play_time / 1000 % 3600));
}

void store_player_place(GameLib& app) {
    const auto player = app.plyIdx;
    set(app, place::player_x, app.gchr_x[player]);
    set(app, place::player_y, app.gchr_y[player]);
    set(app, place::player_start_facing, app.gchr_muki[player]);
}

/// The thaw room (features/thaw_room.h) closes for some play time when the player has turned back
/// the clock. Counts down the seconds until it opens again.
void count_thaw_lock_down(GameLib& app) {
    if (!get(app, place::thaw_locked)) return;
    const std::int64_t now = now_get_game_time(app), played = now - app.keepGmeTime;
    if (played < 0) app.keepGmeTime = now;  // another game has started
    // Once the play time has reached its limit, open the room, or it would stay closed permanently.
    const bool stands_still = now >= kLongestPlay;
    if (played < 1000 && !stands_still) return;
    const std::int64_t left = stands_still ? 0 : get(app, place::thaw_lock_seconds) - played / 1000;
    set(app, place::thaw_lock_seconds, static_cast<int>(std::max<std::int64_t>(0, left)));
    if (left <= 0) set(app, place::thaw_locked, 0);
    app.keepGmeTime = now;
}

void note_automatic_save(GameLib& app) {
    count_thaw_lock_down(app);
    set(app, place::auto_save_made, 1);
}

/// Copies values that the engine keeps elsewhere into the data that is saved.
void bring_up_to_date(GameLib& app, std::int64_t play_time, int slot) {
    app.startGameTime = currentTimeMillis(app);
    store_play_time(app, play_time);
    if (app.yuka_dam_ptn != -1) {
        set(app, place::hurt_tile, app.yuka_dam_ptn);
        set(app, place::hurt_tile_x, app.yuka_dam_posx);
        set(app, place::hurt_tile_y, app.yuka_dam_posy);
    }
    take_steps(app, app.sys->before_save, slot);
    if (slot == kAutoSlot && !app.clr_save_flg) store_player_place(app);
    copy_to_memory(app);
}

/// Prepares the engine to enter the map of the save that was just loaded.
void enter_loaded_map(GameLib& app, int slot) {
    app.fldNum = app.plaNum = -1;
    app.continue_flg = 1;
    app.worpFlg = 0;  // left over if the previous game used an entrance
    app.gamPha = kPhaseMapChange;
    app.mini_map_pos = static_cast<decltype(app.mini_map_pos)>(255);
    app.mini_map_wait = 0;
    app.sftKeyChg = 0;
    app.title_jump = 0;
    app.image_ptn[1] = static_cast<std::int16_t>(kFirstMemberPicture + get(app, place::leader));
    app.suspendTime = 0;
    app.map_name_idx = app.map_name_idx2 = -1;
    app.startGameTime = currentTimeMillis(app);
    app.map_name_pha = 0;
    app.map_name_cancel = 0;
    app.battle_flg = false;
    app.keep_data_chk_start = 1;
    app.bk_layer_zoom = 0;
    app.game_load_flg = 1;
    app.keepGmeTime = now_get_game_time(app);
    story_notify_init(app);  // discards notifications that belong to the previous game

    set(app, place::option_difficulty, get(app, place::difficulty));
    if (slot == kAutoSlot) return;
    set(app, place::last_slot, slot);
    store_system_record(app);
    if (app.bk_gamPha == kPhaseBattle) app.bk_gamPha = kPhaseLoadShown;
}

/// Updates the loaded data with the values that all slots share, and resets values that only apply
/// until a save is loaded.
void refresh_loaded_areas(GameLib& app) {
    if (get(app, place::option_accept_daily)) {
        for (int i = 0; i < place::daily_quest_accepted.count; ++i)
            set(app, place::daily_quest_accepted[i], 1);
    }
    set(app, place::until_load, 0);
    set(app, place::shop_request, 0);
    set(app, place::review_opened, get(app, place::review_done) != 0);
    if (get(app, place::encounter_shoes) == 255) set(app, place::encounter_shoes, 0);
    ueki_time_reset_chk(app);  // the clock may have been ahead when the plants were sown
}

class SlotEntries {
  public:
    SlotEntries(const SavedGame& game, std::array<std::int16_t, 136>& entries)
        : game_(game), entries_(entries) {}

    void put(int entry, int value) { entries_[entry] = static_cast<std::int16_t>(value); }
    void put(int entry, Place from) { put(entry, get(game_, from)); }
    void put_wide(int entry, int high_entry, int value) {
        put(entry, value);
        put(high_entry, value >> 16);
    }

    void put_time() {
        const int seconds = get(game_, place::play_seconds);
        put(slot_entry::hours, place::play_hours);
        put(slot_entry::minutes_seconds, seconds % 60 + 256 * (seconds / 60));
    }

    void put_member(int i) {
        using namespace slot_entry;
        put(line_up + i, place::line_up[i]);
        const int who = get(game_, place::party_slots[i]);
        put(character + i, who);
        if (who < 0) return;
        put(level + i, place::level_index[who]);
        put_wide(hp + i, hp_high + i, get(game_, place::hp[who]));
        put(ep + i, place::ep[who]);
        put_wide(max_hp + i, max_hp_high + i,
                 get(game_, place::base_max_hp[who]) + get(game_, place::bonus_max_hp[who]) +
                     get(game_, place::gear_max_hp[who]));
        put(max_ep + i, get(game_, place::base_max_ep[who]) + get(game_, place::bonus_max_ep[who]) +
                            get(game_, place::gear_max_ep[who]));
        put(companion + i, place::companion_value[who - 1]);
        put(break_gauge + i, place::break_gauge[who]);
        put(summary + i, place::unused_summary_value[who]);
    }

    void put_game() {
        using namespace slot_entry;
        put(state, 1 + 2 * (get(game_, place::clear_count) % 4));
        put(map_name, static_cast<std::int8_t>(get(game_, place::place_name)));
        put(floor, static_cast<std::int8_t>(get(game_, place::floor)));
        put(quest, place::current_quest);
        put(slot_entry::guide_step, place::guide_step);
        constexpr int kBehindStory = 68;
        put(after_story, place::quest_states[kBehindStory]);
        put(damaged, 0);
        put(difficulty, place::difficulty);
        put_time();
        put_wide(gold, gold + 1, get(game_, place::gold));
        put_wide(guild_points, guild_points + 1, get(game_, place::guild_points));
        for (int i = 0; i < 6; ++i) put_member(i);
    }

    void put_nothing(SlotState why) {
        using namespace slot_entry;
        put(state, 0);
        put(map_name, 44);
        put(damaged, why == SlotState::damaged ? 1 : why == SlotState::unreadable ? 2 : 0);
        put(difficulty, 1);
        put(floor, 0);
    }

  private:
    const SavedGame& game_;
    std::array<std::int16_t, 136>& entries_;
};

}  // namespace

SlotState read_slot(const GameLib& app, int slot, SavedGame& game, Copy copy) {
    const StoredRecord stored = read_record(app, record_of(slot), copy);
    if (stored.state == RecordState::absent) return SlotState::empty;
    if (stored.state == RecordState::unreadable) return SlotState::unreadable;
    const std::size_t bytes = stored.data.size();
    const bool newer = stored.sealed && bytes > kSlotBytes;  // newer versions may store more
    if (stored.state != RecordState::readable || (bytes != kSlotBytes && !newer))
        return SlotState::damaged;

    const auto read = std::make_unique<SavedGame>();
    unpack(stored.data, *read);
    if (!makes_sense(*read)) return SlotState::damaged;
    game = *read;
    return SlotState::saved;
}

bool only_previous_whole(const GameLib& app, int slot) {
    const auto game = std::make_unique<SavedGame>();
    return read_slot(app, slot, *game) == SlotState::damaged &&
           read_slot(app, slot, *game, Copy::previous) == SlotState::saved;
}

void note_beginning(GameLib& app) {
    const std::int64_t seconds = app.sys->device_time / 1000;
    for (int i = 0; i < kBeginning.count; ++i)
        set(app, kBeginning[i], static_cast<int>(seconds >> 8 * i & 0xFF));
}

int game_save(GameLib& app, std::int64_t play_time, int slot) {
    bring_up_to_date(app, play_time, slot);
    const int written = setRecord(app, record_of(slot), pack(app));
    if (slot != kAutoSlot) {
        set(app, place::last_slot, slot);
        store_system_record(app);
        data_idx_save_short(app, record::premium, app.kakin_hensu);
    } else if (written > 0) {
        note_automatic_save(app);
        store_system_record(app);
    }
    return written;
}

void save_on_the_way(GameLib& app) {
    bring_up_to_date(app, now_get_game_time(app), kAutoSlot);
    note_automatic_save(app);
    store_meanwhile(app, {{record::auto_save, pack(app)},
                          {record::system, {app.sys_save.begin(), app.sys_save.end()}}});
}

void watch_automatic_save(GameLib& app) {
    constexpr std::int64_t kTellAgain = 60'000;
    const std::optional<bool> stored = stored_meanwhile(app);
    if (!stored || played_elsewhere(app)) return;
    std::int64_t& told = app.sys->auto_save_failure_told;
    if (*stored) {
        told = -1;
    } else if (told < 0 || app.sys->running_time - told >= kTellAgain) {
        told = app.sys->running_time;
        notify_req(app, say::automatic_save_failed, say::look_at_save_folder, true);
    }
}

bool automatic_save_holds(const GameLib& app) {
    return app.sys->auto_save_failure_told < 0 && quick_save_chk(app);
}

namespace {

/// Whether a manual save is almost identical to the automatic save. After a manual save, the game
/// is saved automatically a few steps later. The play time alone isn't enough to compare, because
/// another game can have the same by chance.
bool is_nearly(const SavedGame& kept, const SavedGame& automatic) {
    constexpr std::int64_t kNothingLost = 60'000;
    constexpr int kFewSteps = 10;
    const auto since = [&](auto place) { return get(automatic, place) - get(kept, place); };
    for (int i = 0; i < kBeginning.count; ++i)
        if (since(kBeginning[i]) != 0) return false;
    const std::int64_t passed = since(place::play_time_ms);
    if (passed < 0 || passed >= kNothingLost) return false;
    // Once the play time has reached its maximum, only the party's actions show whether the game
    // has continued.
    return get(automatic, place::play_time_ms) < kLongestPlay ||
           (since(place::steps_walked) <= kFewSteps && since(place::enemies_defeated) == 0 &&
            since(place::gold) == 0);
}

}  // namespace

bool only_saved_by_itself(const GameLib& app) {
    const auto automatic = std::make_unique<SavedGame>(), kept = std::make_unique<SavedGame>();
    const SlotState last = read_slot(app, kAutoSlot, *automatic);
    if (last == SlotState::unreadable) return true;  // its disk may soon be available again
    if (last != SlotState::saved &&
        read_slot(app, kAutoSlot, *automatic, Copy::previous) != SlotState::saved)
        return false;
    for (int slot = 0; slot < kSlots; ++slot)
        if (read_slot(app, slot, *kept) == SlotState::saved && is_nearly(*kept, *automatic))
            return false;
    return true;
}

bool was_ever_saved(const GameLib& app) { return get(app, place::play_time_ms) > 0; }

bool anything_saved(const GameLib& app) {
    bool any = quick_save_chk(app);
    for (int slot = 0; slot < kSlots; ++slot)
        any = any || read_record(app, record_of(slot)).state != RecordState::absent;
    return any;
}

void leave_event(GameLib& app) {
    for (const Place of_event : {place::event_request, place::event_kind, place::event_running,
                                 place::feature_state, place::feature_kind}) {
        set(app, of_event, 0);
    }
}

bool requestSaveKakinShop(GameLib& app, int slot) {
    bring_up_to_date(app, now_get_game_time(app), kAutoSlot);
    const auto now = std::make_unique<SavedGame>(app);
    leave_event(app);
    const std::vector<std::int8_t> bytes = pack(app);
    static_cast<SavedGame&>(app) = *now;
    set(app, place::auto_save_made, 1);
    std::vector<NewRecord> records{{record::auto_save, bytes},
                                   {record::system, {app.sys_save.begin(), app.sys_save.end()}},
                                   {record::premium, bytes_of(app.kakin_hensu)}};
    if (slot >= 0 && slot < kSlots) records.push_back({record_of(slot), bytes});
    return store_together(app, records);
}

bool save_by_hand(GameLib& app, int slot) {
    const std::int64_t play_time = now_get_game_time(app);
    const bool stored = game_save(app, play_time, slot) > 0;
    if (stored) RequestShowGameAds(app, TypeGameAds::Save);
    game_save(app, play_time, kAutoSlot);
    save_item_make(app);
    return stored;
}

SlotState game_load(GameLib& app, int slot, Copy copy) {
    const SlotState state = read_slot(app, slot, app, copy);
    if (state != SlotState::saved) {
        rt::log("the save in slot " + std::to_string(slot) + " can't be loaded");
        return state;
    }
    app.game_load_tap = true;
    refresh_loaded_areas(app);
    enter_loaded_map(app, slot);
    app.sys->m_IsEnableScriptSkip = app.sys->m_IsEnableAutoEveFadeOutStart = false;
    app.sys->m_MapInEveTyp = EMapInEveTyp::Null;
    app.sys->game_q_save_flg = 1;
    take_steps(app, app.sys->after_load, slot);
    copy_to_memory(app);
    return state;
}

std::string_view message_of(SlotState state) {
    switch (state) {
        case SlotState::empty:
            return say::no_data;
        case SlotState::damaged:
            return say::data_is_damaged;
        case SlotState::unreadable:
            return say::data_is_locked;
        case SlotState::saved:
            break;
    }
    return "";
}

bool quick_save_chk(const GameLib& app) {
    return read_record(app, record::auto_save).state != RecordState::absent;
}

void save_item_make(GameLib& app) {
    const auto game = std::make_unique<SavedGame>();
    for (int i = 0; i < kSlots; ++i) {
        app.menu_one_page_data[i] = "データ．  " + std::to_string(i + 1);
        SlotEntries entries(*game, app.sav_tmp_dat[i]);
        const SlotState state = read_slot(app, i, *game);
        if (state == SlotState::saved) {
            entries.put_game();
            app.sav_tmp_dat_name[i] = names_in(*game);
        } else {
            entries.put_nothing(state);
        }
    }
}

}  // namespace seirinki
