/*
 * Turns the data of a save into what the player sees: a short row for a slot, and a panel with the
 * gold, the coins, the party and the quest of the selected save. Both take the story number from
 * `story_number`, so they agree. Rows and panel are used again for other saves, so the methods
 * also have to hide or reset what a save doesn't have.
 */
#include "ui/screens/system/save_slots.h"

#include "common/text.h"
#include "messages/system.h"
#include "ui/framework/driver.h"
#include "ui/framework/icons.h"
#include "ui/framework/layout.h"

namespace seirinki::XdGUI {
namespace {

// `quest_no` counts from 0 and is negative without a story quest. A value of 4 gives story number
// 5 after the mark for a cleared game, and -1 gives only the mark.
std::string story_number(const SaveLoadDat& save) {
    if (save.quest_no < 0) return save.clear_save_mark;
    return save.clear_save_mark + "ストーリー" + full_width(save.quest_no + 1);
}

// The order decides if several flags are set: a usable save shows its place, and a save that can't
// be read is reported as locked even if it is also marked as damaged. With no flag set, the slot
// is empty.
std::string location_text(const SaveLoadDat& save) {
    if (save.save_ok) return save.map_name;
    if (save.is_unreadable) return message::game_is_locked;
    return save.is_damaged ? message::game_is_damaged : message::no_game_here;
}

}  // namespace

// Slots count from 0, but players see them from 1: slot 0 is "データ 1".
std::string slot_name(int slot) { return "データ " + std::to_string(slot + 1); }

// Creates the cursor and the digits, so it has to run before `SetSlot`, `SetSelected` and `Run`
// use them.
void SavElements::OtherInit() {
    constexpr int kDigits = 9;
    rt::ui::Image* cursor = GetImage("CursorSA");
    Cursor = SelectableCursor(app, cursor);
    time_ = UiNumberUtility::Make(m_Mapper, "number_hour/number36_18_h", kDigits,
                                  UiNumberResource::GetSprite(app));
}

/// Shows a save in the row. The row contains each text twice: a normal one, and a bright one that
/// is shown while the cursor is on the row.
void SavElements::SetSlot(int slot, const SaveLoadDat& save) {
    for (const std::string set : {"text_data", "text_data_active"}) {
        GetText(set + "/TEXT1")->text = slot_name(slot);
        GetText(set + "/TEXT2")->text = story_number(save);
        GetText(set + "/TEXT3")->text = location_text(save);
    }
    // The digits exist only once in the row, outside the two sets of texts, so they are set after
    // the loop.
    time_.SetTime(save.data_h, save.data_m, save.data_s);
}

// Switches the two sets of texts in opposite directions, so that exactly one of them is visible.
void SavElements::SetSelected(bool selected) {
    IsSelected = selected;
    Cursor.SetMode(selected ? SelectableCursor::Mode::Select : SelectableCursor::Mode::None);
    GetObj("text_data")->set_active(!selected);
    GetObj("text_data_active")->set_active(selected);
}

void SavElements::Run() { Cursor.Run(Driver::FrameCount(app)); }

void SaveCharaStatus::SetChrInfo(int character, int level) {
    constexpr bool kForLineUp = false;
    const auto faces = Bridge::Sprite::GetCharaWalkSprite(app, kForLineUp);
    // A negative character becomes a huge index in this cast, so it ends up without a face, just
    // like a number past the end of the list.
    const auto index = static_cast<std::size_t>(character);
    GetImage("cha_chip")->sprite = index < faces.size() ? faces[index] : nullptr;
    GetText("Lv")->text = "Lv." + std::to_string(level);
}

SavePanel::SavePanel(GameLib& app, const Mapper& screen) : quest_(app) {
    constexpr int kPartySize = 6, kGoldDigits = 8, kCoinDigits = 4;
    const GlyphSet glyphs = UiNumberResource::GetSprite(app);
    quest_.Initialize(screen.child("quest_txt_waku"));
    gold_ = UiNumberUtility::Make(screen, "number_gold/number36_18", kGoldDigits, glyphs);
    guild_coins_ = UiNumberUtility::Make(screen, "number_coin/number36_18", kCoinDigits, glyphs);
    // Makes places for a full party of six; `Show` hides those that a save doesn't fill.
    party_ = Layout::Make<SaveCharaStatus>(app, screen, "cha_all", kPartySize);
}

void SavePanel::Show(const SaveLoadDat& save) {
    gold_.SetNumber(save.gold);
    guild_coins_.SetNumber(save.gcoin);
    // Goes through the places, not the members. With four members, places 4 and 5 are hidden, and
    // members beyond the last place would be left out.
    for (std::size_t i = 0; i < party_.size(); ++i) {
        const bool has_member = i < save.chr_list.size();
        party_[i]->Root()->set_active(has_member);
        if (has_member) party_[i]->SetChrInfo(save.chr_list[i].character, save.chr_list[i].level);
    }
    // A save without a story quest can still have a goal, which then takes the place of the
    // message that no quest is running.
    quest_.SetEmptyText(save.quest_mokuteki.empty() ? message::no_quest_runs : save.quest_mokuteki);
    quest_.SetDescriptionEmpty(save.quest_no < 0);
    // The quest texts of the save shown before stay in place here, so `SetDescriptionEmpty` has to
    // come first. The next save with a quest replaces all of them.
    if (save.quest_no < 0) return;
    quest_.SetQuestNoText(story_number(save));
    quest_.SetQuestName(save.quest_text);
    quest_.SetQuestSetumei(save.quest_setumei);
    quest_.SetQuestPlace(save.quest_place);
    quest_.SetQuestMokuteki(save.quest_mokuteki);
}

}  // namespace seirinki::XdGUI
