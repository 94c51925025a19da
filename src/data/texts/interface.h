#pragma once

#include "data/texts/fixed_text.h"

namespace seirinki {

/// A choice of a new game's settings.
struct StartChoice {
    FixedText name;
    FixedText setumei;
};

// Texts of the menus and screens that the engine draws itself.
namespace GDAT {

extern const List<std::string_view> sftKeyTbl;  ///< indexed by soft key label, 0 = none

extern const List<std::string_view> ask_str;      ///< no, yes
extern const List<std::string_view> esc_ask_str;  ///< stay in the battle, leave it

extern const List<std::string_view> quest_state_str;  ///< states of a quest on the board

extern const List<std::string_view>
    mayose_bairitu_str;  ///< not used yet: encounter rates at magic statues

// Choices about downloaded data.
extern const List<std::string_view> res_down_str;
extern const List<std::string_view> res_redown_str;

// Gamepad settings.
extern const List<std::string_view> gpad_opt_str;
extern const List<std::string_view> gpad_opt_btn_str;

extern const List<std::string_view> skl_err_str;   ///< by code: why a skill or item is refused
extern const List<std::string_view> add_stat_str;  ///< names of stats

// Settings before a new game starts.
extern const List<int> startOptionTbl;               ///< options that are offered to the player
extern const Table<StartChoice> startOptionSetumei;  ///< descriptions, by setting and value

// Not used yet: answers in the opposite order, tabs, slots of gear, targets of skills, and headings
// for the questions before a new game.
extern const List<std::string_view> ask_str2;
extern const List<std::string_view> item_tab_str;
extern const List<std::string_view> soubi_tab_str;
extern const List<std::string_view> soubi_tab_str2;
extern const List<std::string_view> slot_str;
extern const List<std::string_view> skillAreaStr;
/// Names of item tabs. Unused, because the tabs have other texts.
extern const List<std::string_view> item_tab_str2;
extern const List<std::string_view> res_del_str;  ///< for deleting downloaded data
// Digits and signs, in case small and large numbers are ever drawn as text.
extern const List<std::string_view> num_str_large;
extern const List<std::string_view> num_str_small;
extern const List<std::string_view> minus_str;
extern const List<std::string_view> plus_str;
extern const List<std::string_view> startOptionHeader;

}  // namespace GDAT
}  // namespace seirinki
