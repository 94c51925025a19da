#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/saves.h"
#include "ui/data/char_info.h"

namespace seirinki::XdGUI::Bridge::SaveLoad {

/// What the list of saves shows of a slot.
struct SaveLoadDat {
    struct Member {
        int character, level;
    };
    bool save_ok = false;  ///< there is a game in it
    bool damaged = false;  ///< there was one, which can't be read
    bool locked = false;   ///< there is one that belongs to somebody else
    std::string clear_save_mark;
    int gold = 0, gcoin = 0;
    int data_h = 0, data_m = 0, data_s = 0;
    std::string map_name;
    int quest_no = -1;
    std::string quest_text;  ///< its title
    std::vector<std::string> quest_setumei;
    std::string quest_mokuteki, quest_place;  ///< what to do, and where
    std::vector<Member> chr_list;
};

/// All slots as they are on the disk.
std::vector<SaveLoadDat> GetListInfo(GameLib& app);
/// The party of a listed slot with its points, and without stats.
std::vector<CharInfo> GetParty(const GameLib& app, int no);

// `select_save_no` is the slot that the player has chosen, `place::last_slot` the one used last.

/// Stores the game in a slot; false when it could not be written.
bool Save(GameLib& app, int no);
/// Goes on with a stored game. Unless the answer is `saved`, nothing has changed.
SlotState Load(GameLib& app, int no);

/// By what the list is for: 0 and 3 save, 1 load, else the save before a purchase.
std::string_view GetTitle(int index);
std::string_view GetGuide(int index);

}  // namespace seirinki::XdGUI::Bridge::SaveLoad
