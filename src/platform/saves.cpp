#include "platform/saves.h"

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <memory>
#include <string>
#include <vector>

#include "common/notify.h"
#include "common/party_names.h"
#include "data/tables/difficulty.h"
#include "messages/system.h"
#include "platform/adverts.h"
#include "platform/clock.h"
#include "platform/records.h"
#include "runtime/log.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {

void remember_last_saved_game(GameLib& app) {
    app.mem_hensu = app.scr_hensu;
    app.mem_flg = app.scr_flg;
}

namespace {

constexpr std::size_t kFlagCount = std::tuple_size_v<decltype(SavedGame::scr_flg)>;
constexpr std::size_t kNumberCount = std::tuple_size_v<decltype(SavedGame::scr_hensu)>;
constexpr std::size_t kSlotBytes = kFlagCount + 2 * kNumberCount;

/// The time at which the game began, in seconds since 1970, lowest byte first. It is 0 in games
/// that were started with an older version.
constexpr SavedList kGameStartTime = saved::list(saved::save_u8(6521), 4);

int slot_record(int slot) { return slot + record::first_slot; }

std::vector<std::int8_t> pack_game(const SavedGame& game) {
    std::vector<std::int8_t> bytes(game.scr_flg.begin(), game.scr_flg.end());
    bytes.reserve(kSlotBytes);
    for (const int number : game.scr_hensu) {
        bytes.push_back(static_cast<std::int8_t>(number));
        bytes.push_back(static_cast<std::int8_t>(number >> 8));
    }
    return bytes;
}

void unpack_game(const std::vector<std::int8_t>& bytes, SavedGame& game) {
    std::copy_n(bytes.begin(), kFlagCount, game.scr_flg.begin());
    auto byte = bytes.begin() + kFlagCount;
    for (auto& number : game.scr_hensu) {
        number = static_cast<std::int16_t>((byte[0] & 0xFF) | byte[1] * 256);
        byte += 2;
    }
}

/// Whether all health values are possible. No character ever gets near the limit.
bool has_plausible_hp(const SavedGame& game) {
    constexpr int kMaxPlausibleHp = 10'000'000;
    for (const SavedList& hp_values :
         {saved::hp, saved::base_max_hp, saved::bonus_max_hp, saved::gear_max_hp}) {
        for (int character = 0; character < hp_values.count; ++character) {
            if (std::abs(std::int64_t{get(game, hp_values[character])}) > kMaxPlausibleHp)
                return false;
        }
    }
    return true;
}

/// Whether the content of a save is plausible. Every save contains the play time twice, and its
/// line-up has at least two different entries.
bool is_plausible(const SavedGame& game) {
    const std::int64_t seconds = get(game, saved::play_time_ms) / 1000;
    if (seconds < 0 || get(game, saved::play_hours) != seconds / 3600 ||
        get(game, saved::play_seconds) != seconds % 3600)
        return false;
    constexpr int kSavedCharacters = 8;
    bool has_difference = false;
    for (int i = 0; i < saved::line_up.count; ++i) {
        const int character = get(game, saved::line_up[i]);
        if (character < -1 || character >= kSavedCharacters) return false;
        has_difference = has_difference || character != get(game, saved::line_up[0]);
    }
    return has_difference && has_plausible_hp(game);
}

void run_callbacks(GameLib& app, const std::vector<GameEvents::SlotCallback>& callbacks, int slot) {
    for (const auto callback : callbacks) callback(app, slot);
}

/// Stores the play time, which is given in milliseconds, and the same time as hours and seconds.
void store_play_time(GameLib& app, std::int64_t play_time) {
    const std::int64_t seconds = play_time / 1000;
    set(app, saved::play_time_ms, play_time);
    set(app, saved::play_hours, static_cast<int>(seconds / 3600));
    set(app, saved::play_seconds, static_cast<int>(seconds % 3600));
}

void store_player_position(GameLib& app) {
    const auto player = app.plyIdx;
    set(app, saved::player_x, app.gchr_x[player]);
    set(app, saved::player_y, app.gchr_y[player]);
    set(app, saved::player_start_facing, app.gchr_muki[player]);
}

/// The thaw room (activities/thaw_room.h) closes for some play time when the player has turned back
/// the clock. Counts down the seconds until it opens again.
void update_thaw_lock(GameLib& app) {
    if (!get(app, saved::thaw_locked)) return;
    const std::int64_t now = now_get_game_time(app), elapsed_ms = now - app.keepGmeTime;
    if (elapsed_ms < 0) app.keepGmeTime = now;  // another game has started
    // Once the play time has reached its limit, open the room, or it would stay closed permanently.
    const bool is_time_at_limit = now >= kMaxPlayTimeMs;
    if (elapsed_ms < 1000 && !is_time_at_limit) return;
    const std::int64_t remaining =
        is_time_at_limit ? 0 : get(app, saved::thaw_lock_seconds) - elapsed_ms / 1000;
    set(app, saved::thaw_lock_seconds, static_cast<int>(std::max<std::int64_t>(0, remaining)));
    if (remaining <= 0) set(app, saved::thaw_locked, 0);
    app.keepGmeTime = now;
}

void mark_autosave_made(GameLib& app) {
    update_thaw_lock(app);
    set(app, saved::auto_save_exists, 1);
}

/// Copies values that the engine keeps elsewhere into the data that is saved.
void update_saved_values(GameLib& app, std::int64_t play_time, int slot) {
    app.startGameTime = currentTimeMillis(app);  // play time is counted from the stored value on
    store_play_time(app, play_time);
    const bool is_on_damage_tile = app.yuka_dam_ptn != -1;
    if (is_on_damage_tile) {
        set(app, saved::damage_tile, app.yuka_dam_ptn);
        set(app, saved::damage_tile_x, app.yuka_dam_posx);
        set(app, saved::damage_tile_y, app.yuka_dam_posy);
    }
    run_callbacks(app, app.sys->before_save, slot);
    // After the ending, `clear_save_make` has already set the position for the rest of the game.
    const bool is_after_ending = app.clr_save_flg != 0;
    if (slot == kAutoSlot && !is_after_ending) store_player_position(app);
    remember_last_saved_game(app);
}

/// Prepares the engine to enter the map of the save that was just loaded.
void enter_loaded_map(GameLib& app) {
    app.fldNum = app.plaNum = -1;
    app.continue_flg = 1;
    app.worpFlg = 0;  // left over if the previous game used an entrance
    app.gamPha = kPhaseMapChange;
    app.mini_map_pos = 255;
    app.mini_map_wait = 0;
    app.sftKeyChg = 0;
    app.title_jump = 0;
    app.image_ptn[1] = static_cast<std::int16_t>(kFirstMemberImage + get(app, saved::leader));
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

    set(app, saved::option_difficulty, get(app, saved::difficulty));
}

void store_last_slot(GameLib& app, int slot) {
    set(app, saved::last_slot, slot);
    store_system_record(app);
}

/// Updates the loaded data with the values that all slots share, and resets values that only apply
/// until a save is loaded.
void refresh_loaded_values(GameLib& app) {
    if (get(app, saved::option_accept_daily)) {
        for (int i = 0; i < saved::daily_quest_accepted.count; ++i)
            set(app, saved::daily_quest_accepted[i], 1);
    }
    set(app, saved::temporary_script_value, 0);
    set(app, saved::shop_request, 0);
    set(app, saved::review_opened, get(app, saved::review_done) != 0);
    constexpr int kLuringShoes = 255;
    if (get(app, saved::encounter_shoes) == kLuringShoes) set(app, saved::encounter_shoes, 0);
    ueki_time_reset_chk(app);  // the clock may have been ahead when the plants were sown
}

/// Returns the value for `slot_entry::load_error`.
int load_error_code(SlotState state) {
    if (state == SlotState::damaged) return 1;
    return state == SlotState::unreadable ? 2 : 0;
}

class SlotEntries {
  public:
    SlotEntries(const SavedGame& game, std::array<std::int16_t, 136>& entries)
        : game_(game), entries_(entries) {}

    void put(int entry, int value) { entries_[entry] = static_cast<std::int16_t>(value); }
    void put(int entry, SavedValue from) { put(entry, get(game_, from)); }
    void put_32_bit(int entry, int high_entry, int value) {
        put(entry, value);
        put(high_entry, value >> 16);
    }

    void put_time() {
        const int seconds = get(game_, saved::play_seconds);
        put(slot_entry::hours, saved::play_hours);
        // The low byte contains the seconds, the high byte the minutes.
        put(slot_entry::minutes_seconds, seconds % 60 + 256 * (seconds / 60));
    }

    void put_member(int i) {
        using namespace slot_entry;
        put(line_up + i, saved::line_up[i]);
        const int member = get(game_, saved::party_slots[i]);
        put(character + i, member);
        if (member < 0) return;
        put(level + i, saved::level_index[member]);
        put_32_bit(hp + i, hp_high + i, get(game_, saved::hp[member]));
        put(ep + i, saved::ep[member]);
        put_32_bit(max_hp + i, max_hp_high + i,
                   get(game_, saved::base_max_hp[member]) +
                       get(game_, saved::bonus_max_hp[member]) +
                       get(game_, saved::gear_max_hp[member]));
        put(max_ep + i, get(game_, saved::base_max_ep[member]) +
                            get(game_, saved::bonus_max_ep[member]) +
                            get(game_, saved::gear_max_ep[member]));
        put(companion_trust + i, saved::companion_trust[member - 1]);  // 0 for the hero
        put(break_gauge + i, saved::break_gauge[member]);
        put(summary + i, saved::unused_summary_value[member]);
    }

    void put_game() {
        using namespace slot_entry;
        constexpr int kIsUsed = 1;
        const int clear_count = get(game_, saved::clear_count) % 4;
        put(state, kIsUsed | clear_count << 1);  // `state` has bits for both values
        put(map_name, static_cast<std::int8_t>(get(game_, saved::location)));
        put(floor, static_cast<std::int8_t>(get(game_, saved::floor)));
        put(quest, saved::save_list_quest);
        put(slot_entry::guide_step, saved::guide_step);
        constexpr int kQuestAfterStory = 68;
        put(after_story, saved::quest_states[kQuestAfterStory]);
        put(load_error, 0);
        put(difficulty, saved::difficulty);
        put_time();
        put_32_bit(gold, gold + 1, get(game_, saved::gold));
        put_32_bit(energy_elements, energy_elements + 1, get(game_, saved::energy_elements));
        for (int i = 0; i < 6; ++i) put_member(i);
    }

    void put_empty_slot(SlotState slot_state) {
        using namespace slot_entry;
        constexpr int kNoPlace = 44;
        put(state, 0);
        put(map_name, kNoPlace);
        put(load_error, load_error_code(slot_state));
        put(difficulty, kNormal);
        put(floor, 0);
    }

  private:
    const SavedGame& game_;
    std::array<std::int16_t, 136>& entries_;
};

}  // namespace

SlotState read_slot(const GameLib& app, int slot, SavedGame& game, RecordCopy copy) {
    const StoredRecord stored = read_record(app, slot_record(slot), copy);
    if (stored.state == RecordState::absent) return SlotState::empty;
    if (stored.state == RecordState::unreadable) return SlotState::unreadable;
    const std::size_t bytes = stored.data.size();
    // Newer versions may store more.
    const bool is_newer = stored.is_intact() && bytes > kSlotBytes;
    if (stored.state == RecordState::damaged || (bytes != kSlotBytes && !is_newer))
        return SlotState::damaged;

    const auto read = std::make_unique<SavedGame>();
    unpack_game(stored.data, *read);
    if (!is_plausible(*read)) return SlotState::damaged;
    game = *read;
    return SlotState::saved;
}

bool is_only_backup_intact(const GameLib& app, int slot) {
    const auto game = std::make_unique<SavedGame>();
    return read_slot(app, slot, *game) == SlotState::damaged &&
           read_slot(app, slot, *game, RecordCopy::previous) == SlotState::saved;
}

void store_game_start_time(GameLib& app) {
    const std::int64_t seconds = app.sys->device_time / 1000;
    for (int i = 0; i < kGameStartTime.count; ++i)
        set(app, kGameStartTime[i], static_cast<int>(seconds >> 8 * i & 0xFF));
}

int game_save(GameLib& app, std::int64_t play_time, int slot) {
    update_saved_values(app, play_time, slot);
    const int written = setRecord(app, slot_record(slot), pack_game(app));
    if (slot != kAutoSlot) {
        store_last_slot(app, slot);
        data_idx_save_short(app, record::premium, app.kakin_hensu);
    } else if (written > 0) {
        mark_autosave_made(app);
        store_system_record(app);
    }
    return written;
}

void autosave(GameLib& app) {
    update_saved_values(app, now_get_game_time(app), kAutoSlot);
    mark_autosave_made(app);
    store_in_background(app, {{record::auto_save, pack_game(app)}, system_record(app)});
}

void update_autosave_status(GameLib& app) {
    constexpr std::int64_t kReportIntervalMs = 60'000;
    const std::optional<bool> stored = poll_background_write(app);
    if (!stored || was_played_elsewhere(app)) return;
    std::int64_t& last_report_time = app.sys->auto_save_failure_shown_at;
    if (*stored) {
        last_report_time = -1;
    } else if (last_report_time < 0 ||
               app.sys->running_time - last_report_time >= kReportIntervalMs) {
        last_report_time = app.sys->running_time;
        notify_req(app, message::automatic_save_failed, message::look_at_save_folder,
                   NoticeTime::until_touch);
    }
}

bool has_current_autosave(const GameLib& app) {
    return app.sys->auto_save_failure_shown_at < 0 && quick_save_chk(app);
}

namespace {

/// Whether a manual save is almost identical to the automatic save. After a manual save, the game
/// is saved automatically a few steps later. The play time alone isn't enough to compare, because
/// another game can have the same by chance.
bool is_almost_same(const SavedGame& manual, const SavedGame& automatic) {
    constexpr std::int64_t kMaxPlayTimeDifferenceMs = 60'000;
    constexpr int kMaxStepDifference = 10;
    const auto difference = [&](auto saved_value) {
        return get(automatic, saved_value) - get(manual, saved_value);
    };
    for (int i = 0; i < kGameStartTime.count; ++i)
        if (difference(kGameStartTime[i]) != 0) return false;
    const std::int64_t play_time_difference = difference(saved::play_time_ms);
    if (play_time_difference < 0 || play_time_difference >= kMaxPlayTimeDifferenceMs) return false;
    // Once the play time has reached its maximum, only the party's actions show whether the game
    // has continued.
    return get(automatic, saved::play_time_ms) < kMaxPlayTimeMs ||
           (difference(saved::steps_walked) <= kMaxStepDifference &&
            difference(saved::enemies_defeated) == 0 && difference(saved::gold) == 0);
}

}  // namespace

bool has_progress_only_in_autosave(const GameLib& app) {
    const auto automatic = std::make_unique<SavedGame>(), manual = std::make_unique<SavedGame>();
    const SlotState autosave_state = read_slot(app, kAutoSlot, *automatic);
    if (autosave_state == SlotState::unreadable)
        return true;  // its disk may soon be available again
    if (autosave_state != SlotState::saved &&
        read_slot(app, kAutoSlot, *automatic, RecordCopy::previous) != SlotState::saved)
        return false;
    for (int slot = 0; slot < kSaveSlots; ++slot)
        if (read_slot(app, slot, *manual) == SlotState::saved &&
            is_almost_same(*manual, *automatic))
            return false;
    return true;
}

bool has_been_saved(const GameLib& app) { return get(app, saved::play_time_ms) > 0; }

bool has_any_save(const GameLib& app) {
    bool has_save = quick_save_chk(app);
    for (int slot = 0; slot < kSaveSlots; ++slot)
        has_save = has_save || read_record(app, slot_record(slot)).state != RecordState::absent;
    return has_save;
}

void end_event(GameLib& app) {
    for (const SavedValue event_value :
         {saved::event_request, saved::event_kind, saved::event_running,
          saved::feature_request_state, saved::requested_feature}) {
        set(app, event_value, 0);
    }
}

bool requestSaveKakinShop(GameLib& app, int slot) {
    update_saved_values(app, now_get_game_time(app), kAutoSlot);
    // The event only ends in the save. In the running game, it continues.
    const auto current = std::make_unique<SavedGame>(app);
    end_event(app);
    const std::vector<std::int8_t> bytes = pack_game(app);
    static_cast<SavedGame&>(app) = *current;
    set(app, saved::auto_save_exists, 1);
    std::vector<NewRecord> records{{record::auto_save, bytes},
                                   system_record(app),
                                   {record::premium, to_bytes(app.kakin_hensu)}};
    if (slot >= 0 && slot < kSaveSlots) records.push_back({slot_record(slot), bytes});
    return store_atomically(app, records);
}

bool save_manually(GameLib& app, int slot) {
    const std::int64_t play_time = now_get_game_time(app);
    const bool stored = game_save(app, play_time, slot) > 0;
    if (stored) RequestShowGameAds(app, TypeGameAds::Save);
    game_save(app, play_time, kAutoSlot);
    save_item_make(app);  // updates the list of save slots
    return stored;
}

SlotState game_load(GameLib& app, int slot, RecordCopy copy) {
    const SlotState state = read_slot(app, slot, app, copy);
    if (state != SlotState::saved) {
        rt::log("the save in slot " + std::to_string(slot) + " can't be loaded");
        return state;
    }
    app.game_load_tap = true;
    refresh_loaded_values(app);
    enter_loaded_map(app);
    if (slot != kAutoSlot) {
        store_last_slot(app, slot);
        // A menu must not return to the battle from which the save was loaded.
        if (app.bk_gamPha == kPhaseBattle) app.bk_gamPha = kPhaseLoadShown;
    }
    app.sys->m_IsEnableScriptSkip = app.sys->m_IsEnableAutoEveFadeOutStart = false;
    app.sys->m_MapInEveTyp = EMapInEveTyp::Null;
    app.sys->game_q_save_flg = 1;
    run_callbacks(app, app.sys->after_load, slot);
    remember_last_saved_game(app);
    return state;
}

std::string_view load_error_message(SlotState state) {
    switch (state) {
        case SlotState::empty:
            return message::no_data;
        case SlotState::damaged:
            return message::data_is_damaged;
        case SlotState::unreadable:
            return message::data_is_locked;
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
    for (int i = 0; i < kSaveSlots; ++i) {
        app.menu_one_page_data[i] = "データ．  " + std::to_string(i + 1);
        SlotEntries entries(*game, app.sav_tmp_dat[i]);
        const SlotState state = read_slot(app, i, *game);
        if (state == SlotState::saved) {
            entries.put_game();
            app.sav_tmp_dat_name[i] = party_names(*game);
        } else {
            entries.put_empty_slot(state);
        }
    }
}

}  // namespace seirinki
