#pragma once

#include <array>

#include "data/engine/position.h"
#include "data/texts/fixed_text.h"

namespace seirinki {

/// The text of the quest book for a part of the story.
struct StoryQuest {
    Lines<8> story;
    FixedText place;
    FixedText goal;
};

/// The text of the quest book for a sub-quest.
struct SubQuestText {
    FixedText client;
    FixedText place;
    Lines<3> request;
    FixedText reward;
};

/// A hint about the next task, given by a member of the party. `face` is the member's icon. If
/// `goal` or `place` is empty, the text of the quest is used.
struct Hint {
    int face;
    FixedText line;
    FixedText goal;
    FixedText place;
};

/// The reward of a quest. Kind 2 gives `count` of an item, any other kind gives gold.
struct QuestReward {
    int kind;
    int item_or_gold;  ///< the item, or the amount of gold
    int count;
};

/// A condition of a quest: the value identified by `type` and `index` must be at least `min_value`.
struct QuestCondition {
    enum : int {
        saved_byte,
        saved_short,
        item_count,
        gold,
        energy_elements,
        character_level,
        met_monsters = 9,
        weapon_level,  ///< highest level that a weapon has reached
        finished_sub_quests,
        quest_total = 14,
        story_flag = 16,
    };
    int type;
    int index;
    int min_value;
};

/// A sub-quest that requires items or defeated monsters. Its event can start once there are `count`
/// of them.
struct QuestCount {
    int quest;
    int state;  ///< saved byte of the quest
    int count;
    int defeat_variable;  ///< saved short that counts defeated monsters, -1 for items
    int target;           ///< monster, or item
    bool counts_items;
    int done_flag;  ///< saved byte that is set once the event has run, -1 none
};

/// While the saved byte `state` is 1, strong enemies appear in this encounter area.
struct QuestEncounters {
    int state;
    int area;
};

/// A condition for a marker on the world map.
struct CommandData {
    enum : int {
        at_least = 512,
        equal = 1024,
        at_most = 2048,
        no_flag = 4096,
        flag = 8192,
        has_items = 16384,
        outside = 32768  ///< below `WorkDat`, or at least `end_value`
    };
    int Command = 0;  ///< 0 = no condition
    int WorkNum = 0;  ///< saved short, saved byte or item
    int WorkDat = 0;
    int end_value = 0;
};

/// Destination `DestNum` is marked on the world map once all these conditions are met.
struct WarpQuestData {
    int DestNum = 0;
    std::array<CommandData, 3> CommandTbl{};
};

/// Where the party arrives when it warps to the client of a sub-quest. If `place` is -1, it can't
/// warp there.
struct QuestWarp {
    int place;
    Position cell;  ///< a cell beside the client
    int facing;     ///< direction towards the client
};

/// The party can't warp to this client while the saved short is at least `first_value` and below
/// `end_value`.
struct QuestWarpLock {
    int row;  ///< of the sub-quest in the quest book
    int variable;
    int first_value;
    int end_value;
};

// Quest ids: 0-67 = the story, 68 = the time after the story, 69-97 = sub-quests. The number of a
// sub-quest is its id - 69. Its position in the lists of the screens is its index in
// `sub_quest_narabi_tbl`.
namespace QDAT {

extern const List<std::string_view> quest_name_tbl;     ///< indexed by quest id
extern const List<StoryQuest> quest_setumei_tbl;        ///< indexed by quest id 0-68
extern const List<SubQuestText> sub_quest_setumei_tbl;  ///< indexed by sub-quest number
/// Hints, indexed by step of the story (`saved::guide_step`).
extern const List<Hint> siorData;

// Quest ids in the order in which screens list the quests.
extern const List<int> quest_narabi_tbl;
extern const List<int> sub_quest_narabi_tbl;

// Indexed by sub-quest number. Seven additional rows are reserved for daily quests.
extern const List<QuestReward> sub_quest_item_tbl;
extern const Table<QuestCondition> sub_quest_clear_tbl;
extern const List<WarpQuestData> warp_quest_tbl;

extern const List<QuestCount> sub_quest_mon_cnt;
extern const List<QuestEncounters> sub_quest_encount_up;

extern const List<QuestWarp> sub_quest_rura_tbl;  ///< indexed by the position of a sub-quest
extern const List<QuestWarpLock> sub_quest_rura_lock_tbl;

// Not used yet: the table below.
extern const List<int> day_quest_narabi_tbl;  ///< ids of the daily quests

}  // namespace QDAT
namespace GDAT {

// Not used yet: everything below.
/// By sub-quest: the saved values that it changes, each as {kind of value, index, new value}.
extern const Table<int> sub_quest_hensu_tbl;
/// Items that sub-quests count; see `sub_quest_mon_cnt`.
extern const Table<int> sub_quest_item_cnt;

}  // namespace GDAT
}  // namespace seirinki
