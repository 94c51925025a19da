#include "field/actors/script_interface.h"

#include <algorithm>
#include <optional>

#include "common/counted_actions.h"
#include "data/engine/scripts.h"
#include "effects/screen_effects.h"
#include "field/actors/animation.h"
#include "field/actors/balloons.h"
#include "field/actors/character_commands.h"
#include "field/actors/character_flags.h"
#include "field/actors/character_records.h"
#include "field/actors/character_table.h"
#include "field/actors/floors.h"
#include "field/actors/followers.h"
#include "field/actors/map_sprites.h"
#include "field/actors/motions.h"
#include "field/actors/move_lists.h"
#include "field/actors/move_slots.h"
#include "field/actors/player.h"
#include "field/actors/props.h"
#include "field/actors/saved_objects.h"
#include "field/actors/steps.h"
#include "field/actors/treasure_boxes.h"
#include "field/actors/vehicles.h"
#include "field/actors/warps.h"
#include "field/map/map_music.h"
#include "party/gold_and_statistics.h"
#include "party/roster.h"
#include "render/sprite_tables.h"
#include "script/script_image.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kNoRecord = 0;      ///< offset of the record of an empty slot
constexpr int kOptionsByte = 13;  ///< index of the options in a record (see `read_character`)

/// Whether a record shows a party member that travels with the party, and therefore isn't also on
/// the map. A script can override this with `is_always_on_map`.
bool travels_with_party(const GameLib& app, int record_offset) {
    if (record_offset == kNoRecord) return false;
    const CharacterRecord record = read_character(app, record_offset);
    const int character = record.image - image::first_hero;
    return !record.is_always_on_map && character >= 0 && character < saved::line_up.count &&
           hen_narabi_idx_get(app, character, -1) >= 0;
}

/// Makes the event of a newly created character start if the party is already standing on it. Only
/// characters whose record has a certain option do this.
void start_event_underfoot(GameLib& app, int num, int options) {
    constexpr int kStartsUnderfoot = 4;
    const bool is_underfoot = body(app, num).overlaps(body(app, app.plyIdx));
    if (!(options & kStartsUnderfoot) || !is_underfoot) return;
    app.m_MoveHitEve = num;
    app.player_walk_end_flg |= walk_flag::arrived;
    app.now_hit_chr_num = -1;
    app.bk_talk_id = -1;
}

/// Whether the character of a record is only there for one scene.
bool is_for_one_scene(const GameLib& app, int record_offset) {
    return get_byte_code(app, record_offset + kOptionsByte) & CharacterRecord::kOneSceneFlag;
}

/// Whether two records have different positions for a character.
bool positions_differ(const GameLib& app, int from, int to) {
    const CharacterRecord before = read_character(app, from), now = read_character(app, to);
    return before.x != now.x || before.y != now.y;
}

/// Whether a new record ends a scripted path that the character has started. Repeating paths
/// continue, unless the record moves the character.
bool ends_scripted_path(GameLib& app, int num, int from, int to) {
    const MoveSlot* slot = move_chr_chk(app, num);
    return slot && slot->pos_idx > 0 &&
           (slot->lop_flg == kNoLoop || positions_differ(app, from, to));
}

/// Prepares a character for the change from one record to another: fades it over to its new
/// position, and ends its path if the new record requires that.
void prepare_record_change(GameLib& app, int num, int from, int to) {
    const bool was_on_map = has_flags(app, num, character_flag::in_use);
    if (was_on_map && positions_differ(app, from, to)) {
        const CharacterRecord new_record = read_character(app, to);
        ImageEffect::FadeOver(app, num, new_record.x * kCellSize, new_record.y * kCellSize);
    }
    // A character that returns at another position doesn't continue its previous path.
    if (!was_on_map || ends_scripted_path(app, num, from, to)) move_chr_kill(app, num);
}

/// Creates, replaces or removes the character in a slot, so that it matches the record that the
/// script now has for the slot. The offset `kNoRecord` removes it.
void update_character_slot(GameLib& app, int num, int record_offset) {
    if (num != app.plyIdx && travels_with_party(app, record_offset)) record_offset = kNoRecord;
    int& source_record = app.sys->script_entry_offset[num];
    const bool is_removed = record_offset == kNoRecord;
    const bool changed = source_record != kNoRecord && record_offset != source_record;
    if (changed && !is_removed) prepare_record_change(app, num, source_record, record_offset);
    const bool was_on_map = has_flags(app, num, character_flag::in_use);
    if (was_on_map && (is_removed || changed)) {
        kotei_flo_free(app, num);
        const bool was_for_one_scene = is_for_one_scene(app, source_record);
        if (is_removed || was_for_one_scene) end_path_on_removal(app, num, was_for_one_scene);
        app.gchr_flg[num] = 0;
    }
    const bool is_slot_free = !has_flags(app, num, character_flag::in_use);
    if (is_slot_free && !is_removed) {
        gchr_Chara(app, num, read_character(app, record_offset));
        source_record = record_offset;
        start_event_underfoot(app, num, get_byte_code(app, record_offset + kOptionsByte));
    }
}

void store_objects_and_pending_event(GameLib& app, int /*slot*/) {
    sp_chr_save(app);
    set(app, saved::next_step_starts_scene, is_on_pending_event(app));
}

template <class Step>
void add_once(std::vector<Step>& steps, Step step) {
    if (std::ranges::find(steps, step) == steps.end()) steps.push_back(step);
}

/// Returns the member at a position of the party, or no value if there is none. Scripts can choose
/// another order for the first positions.
std::optional<int> member_at(const GameLib& app, int position) {
    constexpr int kReorderedPositions = 5, kUnchanged = 99, kFirstOptionalPosition = 2;
    if (position >= kReorderedPositions) return position;
    const int chosen = get(app, saved::script_party_order[position]);
    if (chosen == kUnchanged) return position;
    const bool is_empty = chosen == 0 && position >= kFirstOptionalPosition;
    return is_empty ? std::nullopt : std::optional(chosen);
}

/// Makes a character stand still again after a conversation.
void end_gesture(GameLib& app, int num) {
    constexpr int kPeopleImageCount = 39;
    if (num <= 0 || num == app.plyIdx || has_flags(app, num, character_flag::hidden)) return;
    const int image = app.gchr_image_num[num];
    if (image < kPeopleImageCount || IsReigaiTalkChr(image)) app.gchr_ptn_cnt[num] = 0;
}

}  // namespace

void open_treasure_box(GameLib& app, int row) {
    const int map = get(app, saved::map);
    for (int box = 0; box < get_map_item_cnt(map); ++box) {
        if (GetMapTboxIdx(map, box) != row || tbox_open_chk(app, map, box)) continue;
        tbox_open(app, map, box);
        if (app.tboxIdx >= 0) tbx_open_set(app, app.tboxIdx + box);
        Update_Counter(app, saved::opened_box_count, 1);
        count_action(app, CountedAction::opened_treasure_box);
    }
}

void clean_up_after_message(GameLib& app) {
    end_gesture(app, app.gchr_talk_id);
    stop_animations(app, app.plyIdx);  // otherwise the player wouldn't land after a hop
    fukidasi_ctrl(app, kUntilMessageEnds);
    clear_props(app);
    ImageEffect::End(app);
    constexpr int kAlignmentFrames = 2;  // see `align_to_route_grid`
    app.event_after_chk_time = kAlignmentFrames;
    // Saves what the player was told or has found, even if the party takes no step.
    set(app, saved::autosave_pending, 1);
}

void char_make_ctrl(GameLib& app) {
    const int character_count = std::clamp<int>(app.makFlgCnt, 0, kFieldCharacters);
    if (character_count == 0) return;
    char_map_spr_finish(app);
    app.eveChrCnt = static_cast<std::int16_t>(
        std::min(character_count + app.itemNumTbxTblMax, kFieldCharacters));
    const int pictures = std::clamp<int>(app.makSprCnt, 0, app.makSprIdx.size());
    for (int n = 0; n < pictures; ++n) {
        if (app.makSprIdx[n]) gchr_Chara(app, n, read_character(app, app.makSprIdx[n]));
    }
    for (int n = 0; n < character_count; ++n) update_character_slot(app, n, app.makFlgIdx[n]);
    worp_make_ctrl(app);
    sub_mst_make_ctrl(app);
    sub_obj_make_ctrl(app);
    const bool has_treasure_boxes = app.gchr_tbox_flg != 0;
    if (has_treasure_boxes) return;
    app.gchr_tbox_flg = 1;
    tbox_chr_make(app);
}

int gchr_idx_chg(const GameLib& app, int number) {
    // 246 to 254 are the members of the party in reverse order: 254 = the first one. 255 is the
    // character that an event is about, and 256 is also the first member.
    constexpr int kLastMember = 246, kFirstMember = 254, kSubject = 255, kFirstMemberAgain = 256;
    if (number == kSubject) return app.wk_scr_gosub_chr;
    if (number < kLastMember || number > kFirstMemberAgain) return number;

    const auto member = member_at(app, number == kFirstMemberAgain ? 0 : kFirstMember - number);
    if (!member) return 0;
    constexpr int kCharacterColumn = 0;
    const int row = *member < SYSDAT::HenChrIdxChgTbl.size() ? *member : 0;
    return get(app, saved::save16(SYSDAT::HenChrIdxChgTbl[row][kCharacterColumn]));
}

void register_actor_callbacks(gameSystem& sys) {
    add_once(sys.after_leader_change, fairy_init);
    add_once(sys.before_save, store_objects_and_pending_event);
    add_once(sys.before_save, store_music);
}

}  // namespace seirinki
