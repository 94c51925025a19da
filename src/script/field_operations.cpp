// Script operations that affect the game outside the script: story, shops, warps, treasure, sound.

#include <algorithm>
#include <optional>

#include "common/name_slots.h"
#include "common/random.h"
#include "common/text.h"
#include "data/engine/treasure.h"
#include "data/tables/items.h"
#include "field/actors/map_change.h"
#include "field/actors/script_interface.h"
#include "field/map/map_entry.h"
#include "field/map/map_music.h"
#include "party/gold_and_statistics.h"
#include "party/item_ids.h"
#include "party/items.h"
#include "platform/sound.h"
#include "runtime/log.h"
#include "script/choices.h"
#include "script/message.h"
#include "script/operations.h"
#include "script/script_image.h"
#include "script/transitions.h"
#include "script/triggers.h"
#include "script/variables.h"
#include "state/event_kinds.h"
#include "state/game_system.h"
#include "state/save_layout.h"
#include "ui/framework/bridge.h"

namespace seirinki {
namespace {

constexpr int kNone = 0xffff;
/// The messages of events that are identified by their parameters begin at this number.
constexpr int kFirstParameterMessage = 30'000;

int parameter(const GameLib& app, int i) { return i < app.makParCnt ? app.makParDat[i] : 0; }

// Variables with a special meaning.

/// A script requests a value by writing a number to `requested_value`. Returns the value that
/// replaces this number.
int generated_value(GameLib& app, int request) {
    enum { kUnchanged = 2, kRandomNumber = 3, kEventSection = 14 };
    switch (request) {
        case kUnchanged:
            return request;
        case kRandomNumber:  // from 0 to `requested_random_max`
            return srnd(app) % std::max(1, get(app, saved::requested_random_max) + 1);
        case kEventSection:
            return parameter(app, 0) + kFirstParameterMessage;
        default:
            return 0;
    }
}

/// Marks the event that has just ended as seen. If a sub-quest is finished but its closing event
/// hasn't run yet (`sub_quest_closing_pending`), also starts the next automatic event of this map.
void finish_event(GameLib& app) {
    set(app, saved::automatic_event, kNoEvent);
    eve_msg_go_chk_sub(app, kNoEvent);
    const bool is_remembered = app.map_msg_eve <= kLastRememberedEvent;
    if (is_remembered) flg_eve_sys_set(app, app.map_msg_eve);
    if (!get(app, saved::sub_quest_closing_pending)) return;
    if (is_remembered) eve_msg_go_chk(app);
    const bool has_next_event = get(app, saved::automatic_event) != kNoEvent;
    if (!has_next_event) set(app, saved::sub_quest_closing_pending, 0);
}

/// Runs a command that a script has written to `event_message`. Other values aren't commands.
void run_event_command(GameLib& app, int command) {
    enum { kFinishEvent, kStartNextEvent, kStartSelectedEvent };
    if (command == kStartSelectedEvent) eve_msg_go_chk_sub(app, get(app, saved::automatic_event));
    if (command == kStartNextEvent) eve_msg_go_chk(app);
    if (command == kFinishEvent) finish_event(app);
}

void select_automatic_event(GameLib& app) {
    const int event = chk_event(app, get(app, saved::automatic_event_map));
    set(app, saved::automatic_event, event);
    if (event == kNoEvent) return SetDisableAutoEveFadeOutStart(app);
    app.sys->m_IsEnableAutoEveFadeOutStart = false;
}

// Treasure.

enum BoxState { kTaken = 1, kNoRoom = 2, kEmpty = 3 };
/// What was in the box (`box_reward_kind`).
enum RewardKind {
    kWeaponReward = 1,
    kArmourReward = 2,
    kGoldReward = 7,
    kNoReward = 12,
    kMonsters = 13,
    kElementPoints = 65
};
/// Requests of a script: look inside the box, or throw away its content.
constexpr int kLookInside = 99, kDiscardContent = 98;

struct Reward {
    int kind = kNoReward;
    int item = kNone;  ///< item number
    std::string name;
    int displayed_item = item;  ///< the item whose picture is shown
};

/// Adds money or points to a purse that can hold `max`. If `look_only` is set, nothing is added,
/// and `item_status` only shows whether there is room.
void add_to_purse(GameLib& app, SavedValue purse, int amount, int max, bool look_only) {
    const int sum = get(app, purse) + amount;
    int status = kTaken;
    if (look_only && sum > max) status = kNoRoom;
    if (amount == 0) status = kEmpty;
    set(app, saved::item_status, status);
    if (!look_only) set(app, purse, std::min(sum, max));
}

Reward check_item_reward(GameLib& app, const TreasureBox& box) {
    app.item_col_idx2 = get_item_icon(box.content);
    app.item_chk_cnt = std::max(box.count, 1);
    item_chk(app, box.content, ItemAction::check_room);
    const int traits = GDAT::item_dat_tbl[box.content].traits;
    int kind = get_item_group(box.content);
    if (traits & item_trait::armour) kind = kArmourReward;
    if (traits & item_trait::weapon) kind = kWeaponReward;
    return {kind, box.content, counted_item_name(box.content, box.count)};
}

/// Reads the content of a box. Money and points are added at once. Items are given by the script,
/// if there is room.
Reward process_box_content(GameLib& app, const TreasureBox& box, bool look_only) {
    constexpr int kMoneyIcon = 9, kElementIcon = 10;
    app.item_col_idx2 = -1;
    switch (box.content) {
        case box_content::nothing:
            set(app, saved::item_status, kTaken);
            return {};
        case box_content::monsters:
            set(app, saved::item_status, kNoRoom);
            set(app, saved::monster_group, box.count);
            return {kMonsters, 0};
        case box_content::energy_elements:
            app.item_col_idx2 = kElementIcon;
            add_to_purse(app, saved::energy_elements, box.count, kMaxEnergyElements, look_only);
            return {kElementPoints, kNone, counted_item_name(item_id::energy_element, box.count),
                    item_id::energy_element};
        case box_content::money:
            app.item_col_idx2 = kMoneyIcon;
            add_to_purse(app, saved::gold, box.count, kMaxGold, look_only);
            return {kGoldReward, kNone, full_width(box.count) + " ＧＯＬＤ", item_id::gold};
        default:
            return check_item_reward(app, box);
    }
}

/// Stores the content of a box for the script and its message.
void store_reward(GameLib& app, const Reward& reward, int amount) {
    SMINC_SetName(app, reward.name, 0);
    app.code_put_work[0] = amount;
    set(app, saved::reward_amount, amount);
    set(app, saved::box_reward_kind, reward.kind);
}

void play_box_sounds(GameLib& app, bool is_reward_taken) {
    constexpr int kFanfareJingle = 14;
    snd_req_sub(app, is_reward_taken ? sound::lid : sound::confirm, kChannelEffect);
    if (is_reward_taken) snd_req_sub(app, kFanfareJingle, kChannelJingle);
}

/// Opens the window that shows the found item. The message about the item also appears there. The
/// window's phase is the number of the item, with a flag if there was no room for the item.
void show_found_item(GameLib& app, int item, bool no_room) {
    using namespace XdGUI;
    app.scr_tbox_msg_flg = 1;
    if (Bridge::IsActive(app)) return;
    Bridge::SetFadeSpeed(app, 1);
    Bridge::XdGUIBegin(app, {.screen = EPrefab::Game02_tbox00,
                             .layer = 0,
                             .phase = no_room ? item | kNoRoomForItem : item,
                             .trans = ETransition::FadeLayer});
}

/// Returns the number of an item that an entry of an event table specifies by its group and its
/// index in the group.
int getItemNumScrData(const GameLib& app, int at) {
    // Groups that aren't items, such as gold. `item_base_tbl` doesn't contain them.
    constexpr int kSpecialItemNumbers[][2] = {{7, 10'000}, {8, 11'000}, {12, 12'000}};
    const int group = get_byte_code(app, at);
    for (const auto& [kind, number] : kSpecialItemNumbers) {
        if (group == kind) return number;
    }
    return GDAT::item_base_tbl[group] + get_byte_code(app, at + 1);
}

/// Returns the position after the next `code` in an event table, or nothing if the table ends
/// first.
std::optional<int> position_after(const GameLib& app, int at, int code) {
    constexpr int kEndOfTable = 0xfe;
    for (; at < app.all_scr_size && get_byte_code(app, at) != kEndOfTable; ++at) {
        if (get_byte_code(app, at) == code) return at + 1;
    }
    return std::nullopt;
}

/// Lists the contents of the map's treasure boxes, because the look of an open box depends on its
/// content.
void makeItemNumTbxTbl(GameLib& app) {
    constexpr int kEndOfEntry = 0xff, kParameters = 0xec;
    auto& items = app.sys->itemNumTbxTbl;
    std::size_t count = 0;
    int at = get(app, saved::event_kind_table_offset);
    while (const auto next_entry = position_after(app, at, kEndOfEntry)) {
        at = *next_entry;
        const int kind = get_byte_code(app, at);
        if (kind != event_kind::box) continue;
        const auto parameters = position_after(app, at, kParameters);
        if (!parameters || count == items.size()) return;
        items[count] = getItemNumScrData(app, *parameters);
        app.itemNumTbxTblMax = static_cast<int>(++count);
        at = *parameters;
    }
}

/// Returns the number of an event's message. Its decimal digits are the event's parameters a, b and
/// c, and the event's target t if there are fewer than two parameters.
int event_number(const GameLib& app) {
    const int target = get(app, saved::event_target);
    const int target_id = target == kNoEventCharacter ? 0 : target % 1'000;
    const int a = parameter(app, 0), b = parameter(app, 1), c = parameter(app, 2);
    switch (app.makParCnt) {
        case 0:  // ttt
            return target_id;
        case 1:  // attt
            return a * 1'000 + target_id;
        case 2:  // abbb
            return a * 1'000 + b % 1'000;
        default:  // abbcc
            return a * 10'000 + b * 100 + c % 100 + kFirstParameterMessage;
    }
}

/// Returns the number of the message about the last item.
int last_item_message(const GameLib& app) {
    constexpr int kFirstMessage = 20'000;
    const int item = get(app, saved::last_item);
    const int group = item >> 8, index = item & 0xff;
    return group * 1'000 + index + kFirstMessage;
}

/// Whether a flag (parameter 2) has the wrong state for the event. Parameter 3 determines whether
/// the flag must be set.
bool is_event_refused(const GameLib& app) {
    if (app.makParCnt < 4) return false;
    const int state = get(app, saved::save_u8(parameter(app, 2)));
    const bool is_set = state == 1 || state == 2 || state == 4;  // other values don't count
    return parameter(app, 3) ? !is_set : state != 0;
}

/// Whether a flag is the mark that an event has been seen, for an event that isn't remembered.
bool marks_unremembered_event(int flag) {
    const int event = flag - saved::events_seen.first.index;
    return event >= 0 && event < saved::events_seen.count && !flg_eve_sys_set_chk(event);
}

/// Turns the character of the event clockwise by a quarter turn.
void turn_event_character(GameLib& app) {
    const auto character = static_cast<std::size_t>(app.eve_chr_num);
    if (character < app.gchr_muki.size())
        app.gchr_muki[character] = static_cast<std::int8_t>((app.gchr_muki[character] + 3) % 4);
}

}  // namespace

Flow write_flag(GameLib& app, Operands in) {
    const int flag = in.next_value(), value = in.next_value();
    if (flag != saved::event_running.index) MapChrUpdateChkFlgON(app);
    if (value != 0 && marks_unremembered_event(flag)) return Flow::proceed;
    set(app, saved::save_byte(flag), value);
    const bool calls_vehicle =
        flag == saved::ship_parked.index || flag == saved::third_vehicle_call.index;
    if (calls_vehicle) scr_flg_set(app, flag, value);
    if (flag == saved::item_check_result.index) turn_event_character(app);
    return Flow::proceed;
}

Flow write_variable(GameLib& app, Operands in) {
    constexpr int kFindEvent = 9'998;
    const int variable = in.next_raw_value(), value = in.next_value();
    MapChrUpdateChkFlgON(app);
    set(app, saved::save16(variable),
        variable == saved::requested_value.index ? generated_value(app, value) : value);
    if (variable == saved::automatic_event.index && value == kFindEvent)
        select_automatic_event(app);
    if (variable == saved::event_message.index) run_event_command(app, value);
    return Flow::proceed;
}

Flow leave_map(GameLib& app, Operands in) {
    start_map_change(app, in.next_value());
    return Flow::proceed;
}

Flow check_item(GameLib& app, Operands in) {
    const int item = in.next_value(), action = in.next_value(), count = in.next_value();
    app.item_chk_cnt = count;
    if (item == kNone) {
        set(app, saved::last_item, 0);
        return Flow::proceed;
    }
    set(app, saved::item_check_result, item_chk(app, item, static_cast<ItemAction>(action)));
    if (count > 1) SMINC_SetName(app, counted_item_name(item, count), 0);
    return Flow::proceed;
}

/// Stores the number of an event's message in a variable. It is computed from the parameters of the
/// event's table entry and from its target, or from the last item if a script has written
/// `kUseLastItem` to the variable.
Flow compute_event_number(GameLib& app, Operands in) {
    constexpr int kUseLastItem = 6666, kRefusedEvent = 8888;
    const auto variable = in.next_variable();
    if (variable.value == kUseLastItem) {
        variable.store(last_item_message(app));
        return Flow::proceed;
    }
    const int number = is_event_refused(app) ? kRefusedEvent : event_number(app);
    // A variable only has two bytes. `scr_work32` passes larger numbers to the next operation.
    constexpr int kMaxVariable = 0xffff;
    const bool fits_variable = number <= kMaxVariable;
    app.scr_work32 = fits_variable ? 0 : number;
    if (fits_variable) variable.store(number);
    return Flow::proceed;
}

Flow open_box(GameLib& app, Operands in) {
    constexpr int kMessageDelayFrames = 30, kHiddenFrames = 6;
    const auto variable = in.next_variable();
    const int number = parameter(app, 0);
    const TreasureBox box = SYSDAT::tbox_data[number];
    const int request = get(app, saved::box_reward_kind);
    const bool look_only = request == kLookInside, is_discarded = request == kDiscardContent;
    suppress_rendering(app, kHiddenFrames);
    const Reward reward = process_box_content(app, box, look_only);
    store_reward(app, reward, box.count);
    app.msgSendWait = kMessageDelayFrames;
    const int status = get(app, saved::item_status);
    const bool no_room = status == kNoRoom, has_monsters = reward.kind == kMonsters;
    // A script looks inside first. If there is room, it takes the item with a second request, and
    // only that one shows the item.
    if (look_only && !has_monsters) {
        if (no_room) show_found_item(app, reward.displayed_item, no_room);
        return Flow::proceed;
    }
    if (!no_room && !has_monsters && !is_discarded)
        show_found_item(app, reward.displayed_item, no_room);
    play_box_sounds(app, status == kTaken && !is_discarded);
    open_treasure_box(app, number);
    variable.store(reward.item);
    return Flow::proceed;
}

/// Starts a transition. The operation is repeated in each frame until the transition has ended.
Flow run_transition(GameLib& app, Operands in) {
    const int operation_start = app.scr_idx - 1;
    const int kind = in.next_value(), time = in.next_value(), speed = in.next_value(),
              bg = in.next_value();
    const int key_wait = in.next_value();
    if (app.efe_draw_flg == 0) {
        efe_set(app, kind, time, speed, bg, key_wait);
    } else if (disp_efe_ctrl(app)) {
        app.efe_draw_flg = 0;
        return Flow::proceed;
    }
    app.scr_idx = operation_start;
    return Flow::pause;
}

Flow play_music(GameLib& app, Operands in) {
    enum { kResumeStoredMusic = 9'996, kStoreMusic, kResumeMapMusic, kStopMusic };
    const int tune = in.next_value();
    switch (tune) {
        case kResumeStoredMusic:
            bgm_req(app, app.sys->scr_snd_memo);
            break;
        case kStoreMusic:
            app.sys->scr_snd_memo = SndDrv::last_snd_no(app);
            break;
        case kResumeMapMusic:
            map_bgm_req_set(app);
            break;
        case kStopMusic:
            snd_stop(app, kChannelMusic);
            break;
        default:
            bgm_req(app, tune);
    }
    return Flow::proceed;
}

Flow play_sound(GameLib& app, Operands in) {
    constexpr int kEventSound = 5'555, kSoundCount = 98;
    const int requested = in.next_value();
    const int sound = requested == kEventSound ? parameter(app, 0) & 0xff : requested;
    if (sound < kSoundCount) snd_req_sub(app, sound, kChannelEffect);
    return Flow::proceed;
}

Flow build_table(GameLib& app, Operands in) {
    enum { kAutomaticEvents, kBoxContents };
    const int table = in.next_value(), at = in.next_address();
    if (at == -1) return Flow::proceed;
    if (table == kAutomaticEvents) make_eve_field_map_tbl(app, at);
    if (table == kBoxContents) makeItemNumTbxTbl(app);
    return Flow::proceed;
}

}  // namespace seirinki
