#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/saves.h"
#include "ui/data/char_info.h"
#include "ui/framework/item_phase.h"

namespace seirinki::XdGUI::Bridge::SaveLoad {

/// The values that the list of saves shows for a slot.
struct SaveLoadDat {
    struct Member {
        int character, level;
    };
    bool save_ok = false;        ///< the slot has a save that can be loaded
    bool is_damaged = false;     ///< the save is corrupted; the one before it may still be loaded
    bool is_unreadable = false;  ///< the slot can't be read at the moment
    std::string clear_save_mark;
    int gold = 0, gcoin = 0;
    int data_h = 0, data_m = 0, data_s = 0;
    std::string map_name;
    int quest_no = -1;
    std::string quest_text;  ///< the quest's title
    std::vector<std::string> quest_setumei;
    std::string quest_mokuteki, quest_place;  ///< what to do next, and where
    std::vector<Member> chr_list;
};

/// Reads all slots from the disk.
std::vector<SaveLoadDat> GetListInfo(GameLib& app);
/// Returns the party of a listed save, with HP, EP and SP but without stats.
std::vector<CharInfo> GetParty(const GameLib& app, int no);

// `select_save_no` is the slot that the player has chosen, `saved::last_slot` the one used last.

/// Writes the save to a slot. Returns false if it could not be written.
bool Save(GameLib& app, int no);
/// Loads the save in a slot and continues the game from there. Unless the result is `saved`,
/// nothing has changed.
SlotState Load(GameLib& app, int no);

/// Returns the heading of the list.
std::string_view GetTitle(SaveLoadAction action);
std::string_view GetGuide(SaveLoadAction action);

}  // namespace seirinki::XdGUI::Bridge::SaveLoad
