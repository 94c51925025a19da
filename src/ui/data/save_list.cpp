#include "ui/data/save_list.h"

#include "data/tables/growth.h"
#include "data/texts/quests.h"
#include "features/quests.h"
#include "field/map/map_names.h"
#include "party/names.h"
#include "party/quest_lists.h"
#include "party/skills.h"
#include "platform/sound.h"
#include "state/game_system.h"

namespace seirinki::XdGUI::Bridge::SaveLoad {
namespace {

/// Reads the entries that `save_item_make` has filled in for a slot.
class Entries {
  public:
    Entries(const GameLib& app, int slot) : row_(app.sav_tmp_dat[slot]) {}

    int operator[](int entry) const { return row_[entry]; }
    int wide(int entry) const { return ((*this)[entry] & 0xffff) | (*this)[entry + 1] << 16; }

  private:
    const std::array<std::int16_t, 136>& row_;
};

void tell_quest(const GameLib& app, int number, SaveLoadDat& slot) {
    const Entries entries(app, number);
    const auto named = [&](std::string_view text) { return get_sav_pname_chg(app, text, number); };
    if (slot.quest_no < 0) {
        if (entries[slot_entry::after_story])
            slot.quest_mokuteki = named(QDAT::quest_setumei_tbl[kStoryQuests].goal);
        return;
    }
    const StoryQuest quest = QDAT::quest_setumei_tbl[slot.quest_no];
    slot.quest_text = named(QDAT::quest_name_tbl[slot.quest_no]);
    for (const FixedText line : quest.story) slot.quest_setumei.push_back(named(line));
    const int step = entries[slot_entry::guide_step];
    const auto now_or = [&](FixedText Hint::*text, std::string_view whole) {
        return slot.quest_no < kStoryQuests ? Quest::at_step(step, text, whole) : whole;
    };
    slot.quest_mokuteki = named(now_or(&Hint::goal, quest.goal));
    slot.quest_place = named(Quest::destination(now_or(&Hint::place, quest.place)));
}

std::string clear_mark(int state) { return state & 2 ? "◆ " : state & 4 ? "◆◆ " : ""; }

SaveLoadDat read(const GameLib& app, int number) {
    using namespace slot_entry;
    const Entries entries(app, number);
    SaveLoadDat slot;
    slot.damaged = entries[damaged] == 1;
    slot.locked = entries[damaged] == 2;
    slot.save_ok = entries[state] != 0;
    if (!slot.save_ok) return slot;
    slot.clear_save_mark = clear_mark(entries[state]);
    slot.gold = entries.wide(gold);
    slot.gcoin = entries.wide(guild_points);
    slot.data_h = entries[hours];
    slot.data_m = entries[minutes_seconds] / 256;
    slot.data_s = entries[minutes_seconds] % 256;
    slot.map_name = GetPlaceName(app, entries[map_name], entries[floor]);
    // After the ending, the newest quest may be a sub-quest, which has no row in the table of the
    // story.
    if (entries[quest] < QDAT::quest_setumei_tbl.size()) slot.quest_no = entries[quest];
    tell_quest(app, number, slot);
    for (int i = 0; i < 6; ++i) {
        const int who = entries[character + i];
        if (who >= 0) slot.chr_list.push_back({who, entries[level + i] + 1});
    }
    return slot;
}

}  // namespace

std::vector<SaveLoadDat> GetListInfo(GameLib& app) {
    save_item_make(app);
    std::vector<SaveLoadDat> slots;
    for (int slot = 0; slot < kSlots; ++slot) slots.push_back(read(app, slot));
    return slots;
}

std::vector<CharInfo> GetParty(const GameLib& app, int no) {
    using namespace slot_entry;
    const Entries entries(app, no);
    std::vector<CharInfo> party;
    if (!entries[state]) return party;
    for (int i = 0; i < 6; ++i) {
        const auto points = [&](int low, int high) {
            return (entries[low + i] & 0xffff) | entries[high + i] << 16;
        };
        const int who = entries[character + i];
        if (who < 0) continue;
        party.push_back({.ChrNo = who,
                         .Element = GDAT::init_ply_data[who].elements[0],
                         .Level = entries[level + i] + 1,
                         .HP = points(hp, hp_high),
                         .MaxHP = points(max_hp, max_hp_high),
                         .MP = entries[ep + i],
                         .MaxMP = entries[max_ep + i],
                         .SP = entries[break_gauge + i],
                         .MaxSP = kBreakBar});
    }
    return party;
}

bool Save(GameLib& app, int no) {
    const bool stored = save_by_hand(app, no);
    if (stored) snd_req_sub(app, sound::saved, kChannelEffect);
    if (stored && app.clr_save_flg) app.clr_save_flg = 2;
    if (stored && app.kakin_shop_flg) app.sys->indexAutoSaveKakinShop = no;
    return stored;
}

SlotState Load(GameLib& app, int no) {
    constexpr int kAll = -1;
    const Copy copy = only_previous_whole(app, no) ? Copy::previous : Copy::last;
    const SlotState state = game_load(app, no, copy);
    if (state != SlotState::saved) return state;
    // Reset the state that belongs to the game played before.
    app.sys->indexAutoSaveKakinShop = -1;
    app.btl_auto_flg_keep = false;
    snd_stop(app, kAll);
    return state;
}

std::string_view GetTitle(int index) {
    if (index == 0 || index == 3) return "セーブ";
    return index == 1 ? "ロード" : "ショップ";
}

std::string_view GetGuide(int index) {
    if (index == 0 || index == 3) return "：セーブするデータを選択";
    return index == 1 ? "：ロードするデータを選択" : "：自動セーブするデータを選択";
}

}  // namespace seirinki::XdGUI::Bridge::SaveLoad
