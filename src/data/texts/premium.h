#pragma once

#include "data/texts/fixed_text.h"

// Texts about the star stones: their shop, the crafting draw, the secret room.
namespace seirinki::GDAT {

extern const List<std::string_view> gatya_rare_str_tbl;  ///< names of rarities
extern const List<std::string_view> gatya_list_str;      ///< texts below the list of prizes
extern const List<std::string_view> gatya_help_str;      ///< a help text; its heading comes first

extern const List<Lines<2>> kakin_top_setumei;  ///< texts for the buttons of the shop's first page

extern const List<std::string_view> himitu_setumei_tbl;
extern const List<Lines<3>> himitu_kouka_tbl;  ///< by boost: the effect of a level

// Messages that explain why the player has to choose a place for saving before the shop opens. The
// last table is shown in a speech balloon.
extern const List<std::string_view> kakinShopMessageTable;
extern const List<std::string_view> FirstUnlockMessageTable;   ///< not used yet
extern const List<std::string_view> fukidasiShopMessageTable;  ///< not used yet

// The choices after a lost battle. Entry 3 replaces entry 0 if the player has a revival stone.
extern const List<std::string_view> retry_str;
/// Like the list above, but for battles after which the party can also leave.
extern const List<std::string_view> retry_str2;

extern const List<std::string_view> review_str;

// Not used yet: a draw that takes tickets, and the messages before stones are bought.
extern const List<std::string_view> gatya_menu_str;
extern const List<std::string_view> gatya_top_str;
extern const List<std::string_view> shopPointInMessageTable;

}  // namespace seirinki::GDAT
