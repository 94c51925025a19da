#pragma once

#include "data/texts/fixed_text.h"

namespace seirinki {

/// One of the forty missions, with hints on where and how to complete it.
struct MissionText {
    FixedText name;
    Lines<3> hint;
};

namespace MSTR {

extern const List<std::string_view> monster_name_tbl;  ///< indexed by monster id
/// Names of chest enemies, indexed by id - 999.
extern const List<std::string_view> hako_name_tbl;
extern const List<std::string_view> hitogataNameTbl;  ///< names of the kinds of companions

extern const List<std::string_view> seisoku_point_name;  ///< names of habitats
extern const List<std::string_view> mini_map_str;        ///< names of destinations
/// Names of the numbers in the play record.
extern const List<std::string_view> jyouhouStrTbl;

/// By mission 0-39: four tiers of ten. The tenth mission of a tier requires the other nine.
extern const List<MissionText> mission_tbl;
inline constexpr Names panelMissionStr{mission_tbl};
/// Not used yet.
inline constexpr Column panelMissionHintStr{mission_tbl, &MissionText::hint};

extern const List<std::string_view> zenmetuHintMsgTbl;  ///< hints after a lost battle

}  // namespace MSTR

namespace GDAT {

/// Names by place 0-43, followed by a dash for "no place" and the text for the start of a new game.
extern const List<std::string_view> map_str;
/// By place: names of its sub-areas, empty if the place has only one.
extern const Table<std::string_view> map_str_sub;

extern const List<std::string_view> chr_name_tbl;  ///< speakers; the first six are the party
extern const List<std::string_view> zokuNameTbl;   ///< names of elements, 0 = none

// Profiles of the party.
extern const List<std::string_view> personal_data_idx;  ///< headings of the lines of a profile
/// Indexed by character, followed by the profiles of later chapters.
extern const Table<std::string_view> personal_data;
extern const Table<std::string_view> shougouNameTbl;  ///< by character: titles, one after another

/// A character's profile is row `profile` once a saved short has reached `threshold`. The entries
/// are checked in order, up to the first one that hasn't been reached.
struct ProfileChange {
    int variable;
    int threshold;
    int profile;
};
/// A character gets the next title once the saved short has reached `threshold`.
struct TitleStep {
    int variable;
    int threshold;
};

extern const Table<ProfileChange> parsonalJyoukenTbl;  ///< indexed by character
extern const Table<TitleStep> shougouNameJyoukenTbl;   ///< indexed by character

}  // namespace GDAT
}  // namespace seirinki
