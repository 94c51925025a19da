/*
 * Loads a map's script image and gives bounds-checked access to its bytes, numbers, labels and
 * texts. `load_map_script` puts the common script and the map's own script into `scr_data` one
 * after the other; `scr_init` then sets the valid size, clears what the last script left behind
 * and indexes the labels. Readers go through `get_byte_code`, which relies on that size, and
 * operands that refer to a label are resolved through the index in `scr_label`. Variables live
 * inside the image itself, so writing one changes the loaded bytes.
 */
#include "script/script_image.h"

#include <algorithm>

#include "common/name_slots.h"
#include "common/sjis.h"
#include "data/engine/scripts.h"
#include "platform/data_files.h"
#include "runtime/log.h"
#include "script/message.h"
#include "script/message_pages.h"
#include "script/portraits.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

// A label is defined by the bytes 0xff, 0xfc and its number. An operand refers to one with just
// two bytes, the first of them from 0xfc to 0xfe.
constexpr int kLabelMark = 0xff, kFirstLabelByte = 0xfc, kLastLabelByte = 0xfe;
constexpr int kUnset = 9999;
/// The number of a place whose map has no script of its own, and therefore no people or events. The
/// common script simply continues there.
constexpr int kPlaceWithoutScript = 999;

int image_size(const GameLib& app) { return static_cast<int>(app.scr_data.size()); }

// The reference has its high part first, unlike numbers: 0xfc 0x0c is label 12. A number beyond
// the table is logged and gives position 0. A label within the table that the script doesn't
// define also gives 0, but without a log entry.
int label_position(const GameLib& app, int high, int low) {
    const int label = (high - kFirstLabelByte) * 256 + low;
    if (label < static_cast<int>(app.scr_label.size())) return app.scr_label[label];
    rt::log("the script refers to label " + std::to_string(label) + ", which doesn't exist");
    return 0;
}

/// Finds the positions of all labels. The program starts at the first one.
void find_labels(GameLib& app) {
    app.scr_label.fill(0);
    app.scr_idx = -1;
    constexpr int kLabelLength = 3;  // two bytes that mark a label, and its number
    for (int i = 0; i < app.all_scr_size - kLabelLength; ++i) {
        if (!isScrLabelData(app, i)) continue;
        const auto label = static_cast<std::size_t>(get_byte_code(app, i + 2));
        const int position = i + kLabelLength;
        // A number that occurs twice keeps its last position. As the map's own script comes second
        // in the image, it can replace a label of the common script. The start of the program, in
        // contrast, stays at the first label found.
        if (label < app.scr_label.size())
            app.scr_label[label] = position;
        else
            rt::log("the script has label " + std::to_string(label) + ", which is too high");
        if (app.scr_idx == -1) app.scr_idx = position;
        // The loop's increment then leads to the first byte after the label. For a label at 10,
        // the search goes on at 13, so its number is never read as the start of another mark.
        i = position - 1;  // continue after the label
    }
}

void reset_message(GameLib& app) {
    app.scr_msg_idx = app.scr_msg_idx_mem = -1;
    app.scr_msg_wait_time = app.scr_msg_spd = app.old_scr_msg_wait = 0;
    app.uin_cnt_copy = app.uin_sindo = 0;
    app.top_msg_flg = app.top_msg_tbl_cnt = 0;
    constexpr int kBannerXColumn = 0;
    for (auto& row : app.top_msg_tbl) row[kBannerXColumn] = kUnset;
    app.top_msg.fill({});
    app.name_win_cod = app.name_win_cod_old = kNoSpeaker;
    app.name_kao_set_flg = 0;
    app.bup_not_clr = app.bup_disp_no_msg = false;
    app.msgSendWait = app.msg_skip_cnt = app.rireki_disp_flg = 0;
    app.scr_tbox_msg_flg = app.scr_msg_disp_up_flg = app.scr_msg_win_put_flg = 0;
    app.scr_msg_shop_msg_flg = app.scr_msg_arena_msg_flg = app.yad_plate_flg = 0;
    app.has_greeted_customer = false;
}

// Jumps and return positions refer to the old image and would lead to arbitrary bytes in a new
// one. `wk_scr_gosub_cnt` is the index of the last stored return position, so -1 is an empty
// stack; a `msg_if_jyoken` of -1 means that no condition is pending.
void reset_jumps(GameLib& app) {
    app.msg_jmp_flg = 0;
    app.mes_worp_flg = 0;
    app.msg_if_jyoken = app.msg_jmp_muki = app.msg_jmp_lavel = -1;
    app.wk_scr_gosub_cnt = app.wk_scr_gosub_chr = -1;
    app.wk_scr_ofs_x = app.wk_scr_ofs_y = app.wk_scr_ofs_chr = 0;
}

void reset_moves(GameLib& app) {
    app.chrMakChk = app.move_chr_flg = false;
    app.mov_next_chk = app.mov_next_flg = false;
    app.chr_mov_flg = 0;
    app.makParCnt = app.set_par_flg = 0;
    app.event_after_chk_time = 0;
    app.map_bgm_req_flg = false;
    app.npc_eve_req = app.move_aft_eve = -1;
    app.tefe_lock_tbl.fill({});
    app.tefe_chr_chase.fill(-1);
    app.tefe_lock_cnt = 0;
}

/// Resets the values in the save that are only valid for one visit to a map.
void clear_visit_values(GameLib& app) {
    using namespace saved;
    // Most of these values rest at 0. The ones set after the loops have another resting value and
    // must not join this list.
    for (const SavedValue value :
         {script_scratch, script_controls_view, slide_walk, event_running, shopkeeper,
          event_request, map_change_request, field_menu_open, box_message_mode, reward_amount}) {
        set(app, value, 0);
    }
    for (const SavedList& flags : {switch_pressed, map_flags, choice_states}) {
        for (int i = 0; i < flags.count; ++i) set(app, flags[i], 0);
    }
    set(app, event_message, kUnset);
    set(app, turns_round_sideways, 1);
    set(app, about_turn_frames, 3);
    app.scr_unprotect_flg = 0;
    app.scr_work32 = 0;
}

/// Removes "seen" marks from events that have to run again at each visit, and logs them as errors.
void ClearEachTimeAutoEvent(GameLib& app) {
    // Runs through the table up to its end mark and touches only events that are marked as seen,
    // so a normal visit logs nothing.
    for (const int event : SYSDAT::flg_eve_sys_set_cancel_tbl) {
        if (event == -1) break;  // the end of the table
        const SavedValue seen = saved::events_seen[event];
        if (!get(app, seen)) continue;
        set(app, seen, 0);
        rt::log("ClearEachTimeAutoEvent:Error = " + std::to_string(event));
    }
}

}  // namespace

bool load_map_script(GameLib& app) {
    const int capacity = image_size(app);
    app.all_scr_size = 0;
    // Reading to offset 0 also overwrites the variables that the previous map changed in the
    // common part. A negative size stands for a failed read and counts as 0 below.
    const int common_size = file_read(app, "mstr_000", app.scr_data, 0, capacity);
    if (get(app, saved::location) == kPlaceWithoutScript) {
        // `scr_init` is skipped here, so labels, messages and the program's position stay as they
        // were. They remain valid for the common part, which lies at the same place in each image.
        // Only the size shrinks, so reads in the previous map's part give 0.
        app.all_scr_size = std::max(common_size, 0);
        set(app, saved::map_change_request, 0);
        return common_size > 0;
    }
    int own_size = 0;
    if (common_size >= 0)
        own_size =
            file_read(app, script_file(app), app.scr_data, common_size, capacity - common_size);
    // Has to run before the search below, because `isScrLabelData` sees only bytes within the size
    // that is set here. It also runs when the map's script is missing, which leaves the common
    // script ready to use.
    scr_init(app, std::max(common_size, 0) + std::max(own_size, 0));
    // A map's script without a single label counts as missing.
    for (int i = std::max(common_size, 0); i + 2 < app.all_scr_size; ++i) {
        // The search starts behind the common script, whose own labels would otherwise hide a
        // missing map script.
        if (isScrLabelData(app, i)) return common_size > 0;
    }
    return false;
}

void scr_init(GameLib& app, int scr_size) {
    gameSystem& sys = *app.sys;
    // Must come before `find_labels`, which reads through this size. The clamp keeps later reads
    // inside the array, whatever size the caller passes.
    app.all_scr_size = std::clamp(scr_size, 0, image_size(app));
    reset_message(app);
    reset_jumps(app);
    reset_moves(app);
    clear_visit_values(app);
    scr_msg_clr(app);
    find_labels(app);
    app.ret_cnt = 0;

    initSelScrMsg(app);
    init_name_bust_up(app);
    constexpr bool kFromTheRight = true;
    initBustupPosition(app, kFromTheRight);
    sys.msg_show_flg = 0;
    app.msg_locate_line = 0;
    sys.scrViewX = sys.scrViewY = kUnsetView;
    txt_spd_chg(app);

    // A scene that continues on another map is still skipped there.
    set(app, saved::is_skipping_text, sys.m_IsEnableScriptSkip);
    app.scr_msg_skip_disp_flg = app.scr_msg_skip_disp_wait = app.scr_msg_skip_key_wait = 0;
    // Cleared only now, because the skip setting was copied into the save just above. It therefore
    // carries over to one map at a time.
    sys.m_IsEnableScriptSkip = sys.m_IsBupKeep = false;
    show_message_window(app, true);
    ClearEachTimeAutoEvent(app);
    app.m_MoveHitEve = -1;
    SMINC_Clear(app);
}

void event_init(GameLib& app) {
    init_name_bust_up(app);
    SMINC_Clear(app);
    app.msg_locate_line = 0;
    app.msg_locate_old_y = 0;  // there is no earlier page to align with
}

// The image holds signed bytes. Without the cast, 0xff would come out as -1 and no label mark
// would be recognised.
int get_byte_code(const GameLib& app, int idx) {
    if (idx < 0 || idx >= app.all_scr_size) return 0;
    return static_cast<std::uint8_t>(app.scr_data[idx]);
}

// The low byte comes first: 0x34 0x12 is 52 + 256 * 18 = 4660.
int getScrShortData(const GameLib& app, int idx) {
    return get_byte_code(app, idx) + 256 * get_byte_code(app, idx + 1);
}

bool isScrLabelData(const GameLib& app, int idx) {
    return get_byte_code(app, idx) == kLabelMark && get_byte_code(app, idx + 1) == kFirstLabelByte;
}

// If label 5 is at position 120, the operand 0xfc 0x05 gives 120 as an address, the two-byte
// number at 120 as a value, and the single byte at 120 as an operation. Without a label, the
// operand's own bytes are used.
int get_scr_code(const GameLib& app, int idx, Operand mode) {
    const int first = get_byte_code(app, idx), second = get_byte_code(app, idx + 1);
    const int number = getScrShortData(app, idx);
    // Returns before the label lookup, so a plain number whose low byte is 0xfc to 0xfe neither
    // turns into a label nor causes a log entry.
    if (mode == Operand::raw) return number;
    const bool is_label = first >= kFirstLabelByte && first <= kLastLabelByte;
    const int position = is_label ? label_position(app, first, second) : -1;
    switch (mode) {
        case Operand::operation:
            return is_label ? get_byte_code(app, position) : first;
        case Operand::address:
            return position;
        default:
            return is_label ? getScrShortData(app, position) : number;
    }
}

// Keeps the low 16 bits, low byte first as `getScrShortData` expects. Reading gives 0 to 65535, so
// a stored -1 comes back as 65535 and 70000 as 4464. If the second byte would lie outside the
// image, neither is written.
void set_scr_work(GameLib& app, int idx, int num) {
    if (idx < 0 || idx + 1 >= app.all_scr_size) return;
    app.scr_data[idx] = static_cast<std::int8_t>(num);
    app.scr_data[static_cast<std::size_t>(idx) + 1] = static_cast<std::int8_t>(num >> 8);
}

std::string script_text(const GameLib& app, int idx, int length) {
    // The length is cut at the end of the script, so that leftovers of a longer, earlier script
    // don't get into the text.
    return sjis_to_unicode(app, app.scr_data, idx, std::min(length, app.all_scr_size - idx));
}

}  // namespace seirinki
