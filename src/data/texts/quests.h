#pragma once

#include <array>

#include "data/engine/spot.h"
#include "data/texts/lines.h"

namespace seirinki {

/// What the quest book says of a part of the story.
struct StoryQuest {
    Lines<8> story;
    FixedText place;
    FixedText goal;
};

/// What the quest book says of a sub-quest.
struct SubQuestText {
    FixedText client;
    FixedText place;
    Lines<3> request;
    FixedText reward;
};

/// A member of the party says what to do next; `face` is the icon. The quest's own goal and place
/// hold where the step has none.
struct Hint {
    int face;
    FixedText line;
    FixedText goal;
    FixedText place;
};

/// Kind 2 pays `count` of an item, any other kind `value` gold.
struct QuestReward {
    int kind;
    int value;
    int count;
};

/// The value that `type` and `index` name must reach `least`.
struct QuestCondition {
    int type;
    int index;
    int least;
};

/// A sub-quest that asks for things or defeats. Once there are `count`, its event can start.
struct QuestCount {
    int quest;
    int state;  ///< saved byte of the quest
    int count;
    int defeats;  ///< saved short that counts them, -1 for things
    int target;   ///< monster, or item
    bool things;
    int done;  ///< saved byte that is set once the event has run, -1 none
};

/// While the saved byte is 1, strong enemies come from this encounter area.
struct QuestEncounters {
    int state;
    int area;
};

/// What a mark of the world map asks for.
struct CommandData {
    enum : int {
        least = 512,
        equal = 1024,
        most = 2048,
        no_flag = 4096,
        flag = 8192,
        things = 16384
    };
    int Command = 0;  ///< 0 for nothing
    int WorkNum = 0;  ///< saved short, saved byte or item
    int WorkDat = 0;
};

/// The world map marks a destination once all of this holds.
struct WarpQuestData {
    int DestNum = 0;
    std::array<CommandData, 3> CommandTbl{};
};

/// Where a sub-quest's client stands; place -1 can't be reached by warp.
struct QuestWarp {
    int place;
    Spot cell;   ///< beside the client
    int facing;  ///< towards them
};

/// No warp to this client while the saved short lies from `low` to below `high`.
struct QuestWarpLock {
    int position;
    int variable;
    int low;
    int high;
};

// Quests have ids: 0-67 the story, 68 what comes after it, 69-97 sub-quests. A sub-quest's number
// is its id - 69, its position is the one in `sub_quest_narabi_tbl`, which screens show.
namespace QDAT {

extern const List<std::string_view> quest_name_tbl;     ///< by id
extern const List<StoryQuest> quest_setumei_tbl;        ///< by id 0-68
extern const List<SubQuestText> sub_quest_setumei_tbl;  ///< by number
extern const List<Hint> siorData;                       ///< by step of the story, saved short 259

// Ids in the order of the lists.
extern const List<int> quest_narabi_tbl;
extern const List<int> sub_quest_narabi_tbl;

// By number. Seven rows more than there are sub-quests wait for daily ones.
extern const List<QuestReward> sub_quest_item_tbl;
extern const Table<QuestCondition> sub_quest_clear_tbl;
extern const List<WarpQuestData> warp_quest_tbl;

extern const List<QuestCount> sub_quest_mon_cnt;
extern const List<QuestEncounters> sub_quest_encount_up;

extern const List<QuestWarp> sub_quest_rura_tbl;  ///< by position
extern const List<QuestWarpLock> sub_quest_rura_lock_tbl;

// Nobody asks for these yet; each says what it is for.
extern const List<int> day_quest_narabi_tbl;  ///< ids for the day's hunts

}  // namespace QDAT
namespace GDAT {

// Nobody asks for these yet; each says what it is for.
/// By side quest: {kind, element, value} of all that it ever sets.
extern const Table<int> sub_quest_hensu_tbl;
/// Things that side quests count; see `sub_quest_mon_cnt`.
extern const Table<int> sub_quest_item_cnt;

}  // namespace GDAT
}  // namespace seirinki
