/*
 * Prepares the contents of the save and load screen and carries out the player's choice of a slot.
 * `GetListInfo` has `save_item_make` fill `sav_tmp_dat`, which holds a row of 16-bit entries per
 * slot, and then decodes each row into a `SaveLoadDat`. `GetParty` decodes the same rows without
 * refreshing them, so they must have been filled before. `Save` and `Load` work on the slot itself
 * and, on success, update the state that depends on it.
 */
#include "ui/data/save_list.h"

#include <optional>
#include <span>

#include "activities/quest_book.h"
#include "data/tables/growth.h"
#include "data/texts/quests.h"
#include "field/map/map_names.h"
#include "party/names.h"
#include "party/quest_lists.h"
#include "party/roster.h"
#include "party/skills.h"
#include "platform/sound.h"
#include "state/game_system.h"

namespace seirinki::XdGUI::Bridge::SaveLoad {
namespace {

// The mask removes the sign extension of the lower half. For example, 40000 is stored as the
// halves -25536 and 0; without the mask, the result would be -25536 again.
int join_halves(int low, int high) { return (low & 0xffff) | high << 16; }

/// Reads the entries that `save_item_make` has filled in for a slot.
class SlotEntries {
  public:
    // Keeps a view of the row, not a copy, so `app` must outlive this object.
    SlotEntries(const GameLib& app, int slot) : row_(app.sav_tmp_dat[slot]) {}

    int operator[](int entry) const { return row_[static_cast<std::size_t>(entry)]; }
    /// Returns a value that is stored in two entries, the lower half first.
    int entry32(int entry) const { return join_halves((*this)[entry], (*this)[entry + 1]); }

  private:
    std::span<const std::int16_t> row_;
};

// Expects `quest_no` to be set already. If it is negative, no quest of the table applies, and at
// most the goal for the time after the story is filled in.
void read_quest_texts(const GameLib& app, int slot_index, SaveLoadDat& slot) {
    const SlotEntries entries(app, slot_index);
    const auto with_party_names = [&](std::string_view text) {
        return get_sav_pname_chg(app, text, slot_index);
    };
    if (slot.quest_no < 0) {
        // The row after the quests of the story is for the time after its end.
        if (entries[slot_entry::after_story])
            slot.quest_mokuteki = with_party_names(QDAT::quest_setumei_tbl[kStoryQuests].goal);
        return;
    }
    const StoryQuest quest = QDAT::quest_setumei_tbl[slot.quest_no];
    slot.quest_text = with_party_names(QDAT::quest_name_tbl[slot.quest_no]);
    for (const FixedText line : quest.story) slot.quest_setumei.push_back(with_party_names(line));
    std::optional<int> step;
    // Rows from `kStoryQuests` on have no guide step, so `step` stays empty for them.
    if (slot.quest_no < kStoryQuests) step = entries[slot_entry::guide_step];
    const Quest::StoryTask task = Quest::story_task(slot.quest_no, step);
    slot.quest_mokuteki = with_party_names(task.goal);
    slot.quest_place = with_party_names(Quest::format_destination(task.place));
}

/// Returns the diamonds that show how often the story was completed. `state` is the value of
/// `slot_entry::state`.
std::string clear_mark_text(int state) {
    constexpr int kOneDiamond = 2, kTwoDiamonds = 4;  // bits of `state`
    // This bit takes precedence: a state of 6 has both bits but shows one diamond. A state with
    // neither bit, such as 1, shows none.
    if (state & kOneDiamond) return "◆ ";
    return state & kTwoDiamonds ? "◆◆ " : "";
}

SaveLoadDat read_list_entry(const GameLib& app, int slot_index) {
    using namespace slot_entry;
    const SlotEntries entries(app, slot_index);
    SaveLoadDat slot;
    slot.is_damaged = entries[load_error] == static_cast<int>(SlotState::damaged);
    slot.is_unreadable = entries[load_error] == static_cast<int>(SlotState::unreadable);
    slot.save_ok = entries[state] != 0;
    // The error flags are set before this return, so the screen can still tell a damaged or
    // unreadable slot from an empty one. The other fields keep their defaults.
    if (!slot.save_ok) return slot;
    slot.clear_save_mark = clear_mark_text(entries[state]);
    slot.gold = entries.entry32(gold);
    slot.gcoin = entries.entry32(energy_elements);
    slot.data_h = entries[hours];
    constexpr int kMinuteFactor = 256;  // `minutes_seconds` contains both values
    // For example, 12 minutes and 34 seconds are stored as 12 * 256 + 34 = 3106; the division
    // returns 12 and the remainder 34.
    slot.data_m = entries[minutes_seconds] / kMinuteFactor;
    slot.data_s = entries[minutes_seconds] % kMinuteFactor;
    slot.map_name = GetPlaceName(app, entries[map_name], entries[floor]);
    // After the ending, the newest quest may be a sub-quest, which has no row in the table of the
    // story.
    if (entries[quest] < QDAT::quest_setumei_tbl.size()) slot.quest_no = entries[quest];
    read_quest_texts(app, slot_index, slot);
    for (int i = 0; i < kPartySlots; ++i) {
        const int character_id = entries[character + i];
        // Levels are stored from 0, so a stored 9 is shown as 10. Empty party slots have a
        // negative character and are left out.
        if (character_id >= 0) slot.chr_list.push_back({character_id, entries[level + i] + 1});
    }
    return slot;
}

}  // namespace

std::vector<SaveLoadDat> GetListInfo(GameLib& app) {
    // Must come first, because `read_list_entry` only sees what this call has put into the rows.
    save_item_make(app);
    std::vector<SaveLoadDat> slots;
    for (int slot = 0; slot < kSaveSlots; ++slot) slots.push_back(read_list_entry(app, slot));
    return slots;
}

std::vector<CharInfo> GetParty(const GameLib& app, int no) {
    using namespace slot_entry;
    const SlotEntries entries(app, no);
    std::vector<CharInfo> party;
    if (!entries[state]) return party;
    for (int i = 0; i < kPartySlots; ++i) {
        const int character_id = entries[character + i];
        if (character_id < 0) continue;
        // The element comes from the table of initial character data, not from the slot. The
        // halves of HP lie in two separate groups of entries, so `entry32`, which expects them
        // side by side, can't read them.
        party.push_back({.ChrNo = character_id,
                         .Element = GDAT::init_ply_data[character_id].elements[0],
                         .Level = entries[level + i] + 1,
                         .HP = join_halves(entries[hp + i], entries[hp_high + i]),
                         .MaxHP = join_halves(entries[max_hp + i], entries[max_hp_high + i]),
                         .MP = entries[ep + i],
                         .MaxMP = entries[max_ep + i],
                         .SP = entries[break_gauge + i],
                         .MaxSP = kBreakBarValue});
    }
    return party;
}

bool Save(GameLib& app, int no) {
    // After a failed save, neither the sound nor the flags below are touched.
    if (!save_manually(app, no)) return false;
    snd_req_sub(app, sound::saved, kChannelEffect);
    constexpr int kNotAfterEnding = 0, kCompletedStorySaved = 2;
    if (app.clr_save_flg != kNotAfterEnding) app.clr_save_flg = kCompletedStorySaved;
    // Remembers the slot for the shop's automatic saving; `Load` sets it back to -1.
    if (app.kakin_shop_flg) app.sys->indexAutoSaveKakinShop = no;
    return true;
}

SlotState Load(GameLib& app, int no) {
    // The previous copy is used only if it alone is intact. Otherwise the current one is tried,
    // and `game_load` reports its state.
    const RecordCopy copy =
        is_only_backup_intact(app, no) ? RecordCopy::previous : RecordCopy::current;
    const SlotState state = game_load(app, no, copy);
    // On failure, the resets below are skipped, so the auto mode and the music aren't changed
    // here.
    if (state != SlotState::saved) return state;
    // Reset the state that belongs to the game played before.
    app.sys->indexAutoSaveKakinShop = -1;
    app.btl_auto_flg_keep = false;
    snd_stop(app, kChannelMusic);
    return state;
}

std::string_view GetTitle(SaveLoadAction action) {
    // The action is the index, so the order of the texts must match the values of
    // `SaveLoadAction`, here and in `GetGuide`.
    constexpr std::string_view kTitles[] = {"セーブ", "ロード", "ショップ"};
    return kTitles[static_cast<std::size_t>(action)];
}

std::string_view GetGuide(SaveLoadAction action) {
    constexpr std::string_view kGuides[] = {"：セーブするデータを選択", "：ロードするデータを選択",
                                            "：自動セーブするデータを選択"};
    return kGuides[static_cast<std::size_t>(action)];
}

}  // namespace seirinki::XdGUI::Bridge::SaveLoad
