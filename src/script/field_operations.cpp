// Script operations that affect the game outside the script: story, shops, warps, treasure, sound.

#include <algorithm>

#include "common/name_slots.h"
#include "common/random.h"
#include "common/text.h"
#include "data/engine/treasure.h"
#include "data/tables/items.h"
#include "field/actors/journeys.h"
#include "field/actors/script_links.h"
#include "field/map/entry.h"
#include "field/map/map_music.h"
#include "party/counters.h"
#include "party/item_ids.h"
#include "party/items.h"
#include "platform/sound.h"
#include "runtime/log.h"
#include "script/choices.h"
#include "script/image.h"
#include "script/message.h"
#include "script/operations.h"
#include "script/transitions.h"
#include "script/triggers.h"
#include "script/variables.h"
#include "state/game_system.h"
#include "state/save_map.h"
#include "ui/framework/bridge.h"

namespace seirinki {
namespace {

constexpr int kNone = 0xffff;

int parameter(const GameLib& app, int i) { return i < app.makParCnt ? app.makParDat[i] : 0; }

// Variables with a special meaning.

/// A script requests a value by writing a number to `drawn_value`. Returns the value that replaces
/// the number `asked`: 14 = the event's parameter + 30,000, 3 = a random number from 0 to
/// `draw_limit`, 2 = 2, all others = 0.
int drawn_value(GameLib& app, int asked) {
    if (asked == 14) return parameter(app, 0) + 30'000;
    if (asked == 3) return srnd(app) % std::max(1, get(app, place::draw_limit) + 1);
    return asked == 2 ? 2 : 0;
}

/// Marks the event that has just ended as seen. If a sub-quest is finished but its closing event
/// hasn't run yet (`quest_event_due`), also starts the next automatic event of this map.
void finish_event(GameLib& app) {
    constexpr int kRemembered = 149;
    set(app, place::automatic_event, kNoEvent);
    eve_msg_go_chk_sub(app, kNoEvent);
    const bool remembered = app.map_msg_eve <= kRemembered;
    if (remembered) flg_eve_sys_set(app, app.map_msg_eve);
    if (!get(app, place::quest_event_due)) return;
    if (remembered) eve_msg_go_chk(app);
    if (!remembered || get(app, place::automatic_event) == kNoEvent)
        set(app, place::quest_event_due, 0);
}

void run_event_command(GameLib& app, int command) {
    if (command == 2) eve_msg_go_chk_sub(app, get(app, place::automatic_event));
    if (command == 1) eve_msg_go_chk(app);
    if (command == 0) finish_event(app);
}

void look_for_event(GameLib& app) {
    const int event = chk_event(app, get(app, place::event_map_asked));
    set(app, place::automatic_event, event);
    if (event == kNoEvent) return SetDisableAutoEveFadeOutStart(app);
    app.sys->m_IsEnableAutoEveFadeOutStart = false;
}

// Treasure.

enum BoxState { kTaken = 1, kFull = 2, kEmpty = 3 };
/// What was in the box (`box_reward_kind`).
enum RewardKind { kGoldReward = 7, kNoReward = 12, kMonsters = 13, kElementPoints = 65 };
/// Requests of a script: look inside the box, or throw away its content.
constexpr int kLook = 99, kThrowAway = 98;

struct Reward {
    int kind = kNoReward;
    int number = kNone;  ///< item number
    std::string name;
    int picture = number;  ///< the item whose picture is shown
};

/// Adds money or points to a purse that can hold `most`. If `look` is set, nothing is added, and
/// `item_status` only shows whether there is room.
void pay(GameLib& app, Place purse, int amount, int most, bool look) {
    const int sum = get(app, purse) + amount;
    set(app, place::item_status, amount == 0 ? kEmpty : look && sum > most ? kFull : kTaken);
    if (!look) set(app, purse, std::min(sum, most));
}

std::string counted_name(int item, int count) {
    const std::string name(GetItemName(item));
    return count > 1 ? name + "×" + full_width(count) : name;
}

Reward read_item(GameLib& app, const TreasureBox& box) {
    app.item_col_idx2 = get_item_icon(box.content);
    app.item_chk_cnt = std::max(box.count, 1);
    item_chk(app, box.content, ItemDeed::ask_for_room);
    const int traits = GDAT::item_dat_tbl[box.content].traits;
    const int kind = traits & item_trait::weapon   ? 1
                     : traits & item_trait::armour ? 2
                                                   : get_item_group(box.content);
    return {kind, box.content, counted_name(box.content, box.count)};
}

/// Reads the content of a box. Money and points are added at once. Items are given by the script,
/// if there is room.
Reward read_box(GameLib& app, const TreasureBox& box, bool look) {
    app.item_col_idx2 = -1;
    switch (box.content) {
        case box_content::nothing:
            set(app, place::item_status, kTaken);
            return {};
        case box_content::monsters:
            set(app, place::item_status, kFull);
            set(app, place::monster_group, box.count);
            return {kMonsters, 0};
        case box_content::energy_elements:
            app.item_col_idx2 = 10;
            pay(app, place::guild_points, box.count, kMostElements, look);
            return {kElementPoints, kNone, counted_name(thing::energy_element, box.count),
                    thing::energy_element};
        case box_content::money:
            app.item_col_idx2 = 9;
            pay(app, place::gold, box.count, kMostGold, look);
            return {kGoldReward, kNone, full_width(box.count) + " ＧＯＬＤ", thing::gold};
        default:
            return read_item(app, box);
    }
}

/// Opens the window that shows the found item. The message about the item also appears there.
void show_find(GameLib& app, int item, bool full) {
    using namespace XdGUI;
    app.scr_tbox_msg_flg = 1;
    if (Bridge::IsActive(app)) return;
    Bridge::SetFadeSpeed(app, 1);
    Bridge::XdGUIBegin(app, {.screen = EPrefab::Game02_tbox00,
                             .layer = 0,
                             .phase = full ? item | kNoRoomForFind : item,
                             .trans = ETransition::FadeLayer});
}

/// Returns the number of an item that an entry of an event table specifies by its group and its
/// index in the group.
int getItemNumScrData(const GameLib& app, int at) {
    constexpr int kOther[][2] = {{7, 10'000}, {8, 11'000}, {12, 12'000}};
    const int group = get_byte_code(app, at);
    for (const auto& [kind, number] : kOther) {
        if (group == kind) return number;
    }
    return GDAT::item_base_tbl[group] + get_byte_code(app, at + 1);
}

/// Lists the contents of the map's treasure boxes, because the look of an open box depends on its
/// content.
void makeItemNumTbxTbl(GameLib& app) {
    constexpr int kTableEnds = 0xfe, kEntryEnds = 0xff, kBox = 13, kParameters = 0xec;
    auto& items = app.sys->itemNumTbxTbl;
    std::size_t count = 0;
    for (int at = get(app, place::kind_table_at); at < app.all_scr_size; ++at) {
        const int code = get_byte_code(app, at);
        if (code == kTableEnds) return;
        if (code != kEntryEnds || get_byte_code(app, at + 1) != kBox) continue;
        while (at < app.all_scr_size && get_byte_code(app, at) != kParameters) {
            if (get_byte_code(app, at++) == kTableEnds) return;
        }
        if (count == items.size()) return;
        items[count] = getItemNumScrData(app, at + 1);
        app.itemNumTbxTblMax = static_cast<int>(++count);
    }
}

}  // namespace

Flow write_flag(GameLib& app, Operands in) {
    constexpr int kFirstSeen = 230, kLastSeen = 399;
    const int flag = in.value(), value = in.value();
    if (flag != place::event_running.at) MapChrUpdateChkFlgON(app);
    const bool seen = flag >= kFirstSeen && flag <= kLastSeen;
    if (seen && value != 0 && !flg_eve_sys_set_chk(flag - kFirstSeen)) return Flow::go_on;
    set(app, place::save_byte(flag), value);
    if (flag == place::ship_parked.at || flag == place::third_vehicle_call.at)
        scr_flg_set(app, flag, value);
    const auto character = static_cast<std::size_t>(app.eve_chr_num);
    if (flag == place::item_check_result.at && character < app.gchr_muki.size())
        app.gchr_muki[character] = static_cast<std::int8_t>((app.gchr_muki[character] + 3) % 4);
    return Flow::go_on;
}

Flow write_variable(GameLib& app, Operands in) {
    constexpr int kLookForOne = 9'998;
    const int variable = in.raw(), value = in.value();
    MapChrUpdateChkFlgON(app);
    set(app, place::save16(variable),
        variable == place::drawn_value.at ? drawn_value(app, value) : value);
    if (variable == place::automatic_event.at && value == kLookForOne) look_for_event(app);
    if (variable == place::event_message.at) run_event_command(app, value);
    return Flow::go_on;
}

Flow leave_map(GameLib& app, Operands in) {
    set_out(app, in.value());
    return Flow::go_on;
}

Flow check_item(GameLib& app, Operands in) {
    const int item = in.value(), deed = in.value(), count = in.value();
    app.item_chk_cnt = count;
    if (item == kNone) {
        set(app, place::last_item, 0);
        return Flow::go_on;
    }
    set(app, place::item_check_result, item_chk(app, item, static_cast<ItemDeed>(deed)));
    if (count > 1) SMINC_SetName(app, counted_name(item, count), 0);
    return Flow::go_on;
}

/// Computes the number of an event's message from the parameters of its table entry and from its
/// target.
Flow event_number(GameLib& app, Operands in) {
    constexpr int kLastItem = 6666, kPlayer = 230, kRefused = 8888;
    auto variable = in.variable();
    if (variable.value == kLastItem) {
        const int item = get(app, place::last_item);
        variable = (item >> 8) * 1'000 + (item & 0xff) + 20'000;
        return Flow::go_on;
    }
    const int target = get(app, place::event_target);
    const int who = target == kPlayer ? 0 : target % 1'000;
    const int a = parameter(app, 0), b = parameter(app, 1), c = parameter(app, 2);
    int number = who;
    if (app.makParCnt == 1) number = a * 1'000 + who;
    if (app.makParCnt == 2) number = a * 1'000 + b % 1'000;
    if (app.makParCnt >= 3) number = a * 10'000 + b * 100 + c % 100 + 30'000;
    if (app.makParCnt >= 4) {
        const int state = get(app, place::save_u8(c));
        const bool reached = state == 1 || state == 2 || state == 4;
        if (parameter(app, 3) ? !reached : state != 0) number = kRefused;
    }
    app.scr_work32 = number > kNone ? number : 0;
    if (!app.scr_work32) variable = number;
    return Flow::go_on;
}

Flow open_box(GameLib& app, Operands in) {
    constexpr int kFanfare = 14, kKeyWait = 30;
    auto variable = in.variable();
    const int number = parameter(app, 0);
    const TreasureBox box = SYSDAT::tbox_data[number];
    const int asked = get(app, place::box_reward_kind);
    const bool look = asked == kLook;
    hide_passes(app, 6);
    const Reward reward = read_box(app, box, look);
    SMINC_SetName(app, reward.name, 0);
    app.code_put_work[0] = box.count;
    set(app, place::reward_amount, box.count);
    set(app, place::box_reward_kind, reward.kind);
    app.msgSendWait = kKeyWait;
    const bool full = get(app, place::item_status) == kFull;
    if (reward.kind != kMonsters && asked != kThrowAway && look == full)
        show_find(app, reward.picture, full);
    if (look && reward.kind != kMonsters) return Flow::go_on;
    const bool dull = asked == kThrowAway || get(app, place::item_status) != kTaken;
    snd_req_sub(app, dull ? sound::confirm : sound::lid, kChannelEffect);
    if (!dull) snd_req_sub(app, kFanfare, kChannelJingle);
    open_box(app, number);
    variable = reward.number;
    return Flow::go_on;
}

/// Starts a transition. The operation is repeated in each frame until the transition has ended.
Flow screen_effect(GameLib& app, Operands in) {
    const int again = app.scr_idx - 1;
    const int kind = in.value(), time = in.value(), speed = in.value(), bg = in.value();
    const int key_wait = in.value();
    if (app.efe_draw_flg == 0) {
        efe_set(app, kind, time, speed, bg, key_wait);
    } else if (disp_efe_ctrl(app)) {
        app.efe_draw_flg = 0;
        return Flow::go_on;
    }
    app.scr_idx = again;
    return Flow::pause;
}

Flow play_music(GameLib& app, Operands in) {
    enum { kRemembered = 9'996, kRemember, kOfTheMap, kSilence };
    const int tune = in.value();
    switch (tune) {
        case kRemembered:
            bgm_req(app, app.sys->scr_snd_memo);
            break;
        case kRemember:
            app.sys->scr_snd_memo = SndDrv::last_snd_no(app);
            break;
        case kOfTheMap:
            map_bgm_req_set(app);
            break;
        case kSilence:
            snd_stop(app, kChannelMusic);
            break;
        default:
            bgm_req(app, tune);
    }
    return Flow::go_on;
}

Flow play_sound(GameLib& app, Operands in) {
    constexpr int kOfTheEvent = 5'555, kSounds = 98;
    const int asked = in.value();
    const int sound = asked == kOfTheEvent ? parameter(app, 0) & 0xff : asked;
    if (sound < kSounds) snd_req_sub(app, sound, kChannelEffect);
    return Flow::go_on;
}

Flow build_table(GameLib& app, Operands in) {
    const int table = in.value(), at = in.address();
    if (table == 0 && at != -1) make_eve_field_map_tbl(app, at);
    if (table == 1 && at != -1) makeItemNumTbxTbl(app);
    return Flow::go_on;
}

}  // namespace seirinki
