#pragma once

#include "data/table.h"

namespace seirinki {

namespace GDAT {

// Skill ids that change how a battle shows or treats a skill; 999 alone is an empty list.
extern const List<int> nonEffectSkillTbl;  ///< plays no casting effect
extern const List<int> bskillTypeTbl;      ///< counts as physical whatever its type
extern const List<int> mskillTypeTbl;      ///< counts as energy whatever its type
extern const List<int> waitSkillTbl;       ///< the battle waits for the casting effect
extern const List<int> nonWaitSkillTbl;    ///< the battle never waits for the casting effect
extern const List<int>
    nonHoseiSkillTbl;  ///< effect keeps its place on the back row; nobody reads it yet
/// Range codes of skills that always hit the same areas.
extern const List<int> lockSkillTypeTbl;
/// Effect codes whose skills can't be repeated.
extern const List<int> non_rep_skl_tbl;

/// By compound skill - 102: rank needed of fire, water, earth, wind, light, dark; 0 = not needed.
extern const Table<int> sp_skill_master_lv_tbl;
/// The same rows as texts ("火・土").
extern const List<std::string_view> sp_skill_lock_text_tbl;
/// By place 0-5 in a character's own list: the break level that teaches the skill.
extern const List<int> break_skill_learning_lv;

// Summoned dolls, by doll 0-7. Generated from `content/data/dolls.txt`.
extern const Table<int> hitogataStatusTbl;
extern const List<int> hitogataModelIdxTbl;
extern const List<int> hitogataSizeTbl;
extern const Table<float> hitogataKageOfs;

/// A status bit and the counter for the turns that it still lasts.
struct StatusBit {
    int bit;
    int counter;
};

// Nobody reads these yet; each comment says what the table is for.
/// By compound skill from 102: bits of its elements, for sorting them in a list.
extern const List<int> fukugouSklZokuTbl;
extern const List<int> hitogataKyoukaUpTbl;  ///< what strengthens a doll; nothing does so far
/// What a doll gains from each registration of its kind; no doll can be registered.
extern const List<int> hitogataLvKyoukaTbl;
extern const List<int> monster_shoukan_chk_list;  ///< kinds of dolls that can be registered
/// Raised stats, for effects that loop over all of them.
extern const List<StatusBit> chk_stup_list;
extern const List<StatusBit> chk_stdown_list;  ///< the same for lowered stats
/// Ailments that one battler passes on to another.
extern const List<int> stat_Ijou_skill_flg_list;
extern const Table<int> sklKoteiUpTbl;  ///< stats that a monster raises by itself; no monster does

}  // namespace GDAT
}  // namespace seirinki
