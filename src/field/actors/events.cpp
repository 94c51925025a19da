/*
 * Decides whether a character has an event and, if so, starts it through saved variables that the
 * script lookup and `event_init` work with. Treasure boxes get a fixed kind and their content as
 * parameters; for other characters, the kind comes from the map's script. A kind of 0 means that
 * there is no event.
 */
#include "field/actors/events.h"

#include "data/engine/treasure.h"
#include "field/actors/collisions.h"
#include "field/actors/treasure_boxes.h"
#include "render/sprite_tables.h"
#include "script/script_image.h"
#include "script/triggers.h"
#include "state/event_kinds.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kCommonEvent = 1, kCharacterEvent = 2;

bool is_box(int image) { return image == image::plain_box || image == image::fine_box; }

/// Returns the kind of the event that the map's script has for `saved::event_target`, or 0 if there
/// is none.
int scripted_event_kind(GameLib& app, EventMode mode) {
    if (!get(app, saved::event_kind_table_offset)) return 0;
    const bool look_only = mode == EventMode::check_only;
    constexpr int kFirstEntry = 0;
    const int found = scr_action_chk_sub(app, kFirstEntry, EventTable::kinds, look_only);
    // A match is an offset into the script, and the kind is the byte after it: a match at 40 reads
    // byte 41.
    if (found < 0) return 0;
    const int kind_byte = found + 1;
    return get_byte_code(app, kind_byte);
}

/// Sets the three parameters of a treasure box's event: the box and its content.
void set_box_parameters(GameLib& app, int num) {
    // For a box, `gchr_para1` holds its row in `tbox_data`, which is indexed without a range
    // check.
    const int row = app.gchr_para1[num];
    const TreasureBox box = SYSDAT::tbox_data[row];
    app.makParDat[0] = row;
    app.makParDat[1] = box.content;
    app.makParDat[2] = box.count;
    app.makParCnt = 3;
}

void begin_event(GameLib& app, int num, int kind) {
    app.movKey = 0;
    app.sys->is_start_press_held = true;
    app.eve_chr_num = static_cast<std::int16_t>(num);
    set(app, saved::event_kind, kind);
    set(app, saved::event_request, kCharacterEvent);
    set(app, saved::event_running, 1);
    constexpr int kHintBalloonDelay = 5;  // hints don't hide the balloon at once
    app.fuki_disp_cancel_wait = kind == event_kind::hint ? kHintBalloonDelay : 0;
    event_init(app);
}

}  // namespace

bool is_event_running(const GameLib& app) {
    // `request_event` sets only the kind, so a requested event that isn't running yet is
    // recognised by its kind.
    return get(app, saved::event_running) || get(app, saved::event_kind);
}

bool Scr_event_go_chk_sub(GameLib& app, int num, EventMode mode) {
    const bool has_no_event = has_flags(app, num, character_flag::no_event) ||
                              app.gchr_char_type[num] == character_type::townsperson;
    // Must come before the writes below, which would otherwise replace the target of the current
    // event.
    if (is_event_running(app) || has_no_event) return false;
    set(app, saved::event_target, num);
    set(app, saved::event_kind_scan_offset, get(app, saved::event_kind_table_offset));
    set(app, saved::player_x, app.gchr_object_x[app.plyIdx]);
    set(app, saved::player_y, app.gchr_object_y[app.plyIdx]);
    const bool has_box = is_box(app.gchr_image_num[num]);
    // Happens with `check_only` too, so a mere check also replaces the parameters.
    if (has_box) set_box_parameters(app, num);
    const int kind = has_box ? event_kind::box : scripted_event_kind(app, mode);
    if (kind == 0) return false;
    // Drops leftover parameters unless `set_par_flg` marks them as set.
    if (kind == event_kind::talk && !app.set_par_flg) app.makParCnt = 0;
    if (mode == EventMode::start) begin_event(app, num, kind);
    return true;
}

void request_event(GameLib& app, int event) {
    set(app, saved::event_kind, event);
    set(app, saved::event_request, kCommonEvent);
}

}  // namespace seirinki
