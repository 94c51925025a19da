#pragma once

#include "data/table.h"

namespace seirinki {

namespace GDAT {

// Skill ids that change how a battle shows or treats a skill. A list that contains only 999 is
// empty.
extern const List<int> nonEffectSkillTbl;  ///< skills without a casting effect
extern const List<int> bskillTypeTbl;      ///< skills that always count as physical
extern const List<int> mskillTypeTbl;      ///< skills that always count as energy
extern const List<int> waitSkillTbl;       ///< the battle waits for their casting effect
extern const List<int> nonWaitSkillTbl;    ///< the battle never waits for their casting effect
extern const List<int> nonHoseiSkillTbl;   ///< effect isn't moved for the back row; not used yet
/// Range codes of skills that always cover the same areas, wherever the player aims.
extern const List<int> lockSkillTypeTbl;
/// Effect codes of skills that can't be repeated.
extern const List<int> non_rep_skl_tbl;

/// Indexed by compound skill id - 102: the required ranks of fire, water, earth, wind, light and
/// dark; 0 = not required.
extern const Table<int> sp_skill_master_lv_tbl;
/// The requirements in `sp_skill_master_lv_tbl` as texts ("火・土").
extern const List<std::string_view> sp_skill_lock_text_tbl;
/// By position 0-5 in a character's own list: one more than the break level at which the skill is
/// learned.
extern const List<int> break_skill_learning_lv;

// Companions that skills call (dolls), by kind 0-7. Generated from `content/data/dolls.txt`.
extern const Table<int> hitogataStatusTbl;
extern const List<int> hitogataModelIdxTbl;
extern const List<int> hitogataSizeTbl;
extern const Table<float> hitogataKageOfs;

/// A status bit, and the counter for its remaining turns.
struct StatusBit {
    int bit;
    int counter;
};

// Not used yet: everything below.
/// By compound skill from 102: bits of its elements, for sorting them in a list.
extern const List<int> fukugouSklZokuTbl;
extern const List<int> hitogataKyoukaUpTbl;  ///< what strengthens a companion; nothing does so far
/// By how often a kind of companion has been registered: how much stronger it would be. There is no
/// way to register companions.
extern const List<int> hitogataLvKyoukaTbl;
extern const List<int> monster_shoukan_chk_list;  ///< kinds of companions for this
/// Raised stats, for effects that loop over all of them.
extern const List<StatusBit> chk_stup_list;
extern const List<StatusBit> chk_stdown_list;  ///< like `chk_stup_list`, but for lowered stats
/// Ailments that one battler passes on to another.
extern const List<int> stat_Ijou_skill_flg_list;
extern const Table<int> sklKoteiUpTbl;  ///< stats that a monster raises by itself; no monster does

}  // namespace GDAT
}  // namespace seirinki
