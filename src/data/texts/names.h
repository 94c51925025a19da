#pragma once

#include "data/texts/lines.h"

namespace seirinki {

/// One of the forty missions, with hints on where and how.
struct MissionText {
    FixedText name;
    Lines<3> hint;
};

namespace MSTR {

extern const List<std::string_view> monster_name_tbl;  ///< by monster id
extern const List<std::string_view> hako_name_tbl;     ///< by chest enemy - 999
extern const List<std::string_view> hitogataNameTbl;   ///< by summoned doll

extern const List<std::string_view> seisoku_point_name;  ///< by habitat
extern const List<std::string_view> mini_map_str;        ///< by destination
extern const List<std::string_view> jyouhouStrTbl;       ///< by figure of the play record

/// By mission 0-39: four tiers of ten, the tenth asks for all of its tier.
extern const List<MissionText> mission_tbl;
inline constexpr Names panelMissionStr{mission_tbl};
/// Nobody asks for it yet.
inline constexpr Column panelMissionHintStr{mission_tbl, &MissionText::hint};

extern const List<std::string_view> zenmetuHintMsgTbl;  ///< hints for a beaten party

}  // namespace MSTR

namespace GDAT {

/// By place 0-43; then a dash for no place, and the start of a new game.
extern const List<std::string_view> map_str;
/// By place: names by sub-area, empty where the place has but one.
extern const Table<std::string_view> map_str_sub;

extern const List<std::string_view> chr_name_tbl;  ///< speakers; the first six are the party
extern const List<std::string_view> zokuNameTbl;   ///< by element, 0 none

// Profiles of the party.
extern const List<std::string_view> personal_data_idx;  ///< what each line of a profile tells
extern const Table<std::string_view> personal_data;     ///< by character, then those of later
extern const Table<std::string_view> shougouNameTbl;    ///< by character: titles, one after another

/// From `threshold` of a saved short on, a character's profile is this row. Tried in order until
/// one isn't reached.
struct ProfileChange {
    int variable;
    int threshold;
    int profile;
};
/// A character's next title begins once the saved short has reached `threshold`.
struct TitleStep {
    int variable;
    int threshold;
};

extern const Table<ProfileChange> parsonalJyoukenTbl;  ///< by character
extern const Table<TitleStep> shougouNameJyoukenTbl;   ///< by character

}  // namespace GDAT
}  // namespace seirinki
