#pragma once

#include <vector>

#include "ui/framework/sprite_state.h"

namespace seirinki {
struct GameLib;
}

/// Small pictures that many screens show, cut from the engine's sheets. For a number outside a list
/// the functions return null.
namespace seirinki::XdGUI::Bridge::Sprite {

SpritePtr GetSys00(GameLib& app, int pattern);  ///< any pattern of set_011
SpritePtr GetMenuItemUseTabIcon(GameLib& app, int index, bool isUseTbl);
SpritePtr GetMenuQuestTabIcon(GameLib& app, int index);
SpritePtr GetMenuZukanMapIcon(GameLib& app);                   ///< nobody calls it yet
SpritePtr GetMenuKakinPointSprite(GameLib& app);               ///< nobody calls it yet
SpritePtr GetMenuGatyaRaritySprite(GameLib& app, int rarity);  ///< nobody calls it yet
/// A character's face on a tab, in one of two sizes.
SpritePtr GetStatusTabChrSprite(GameLib& app, int chrID, bool isCockpit2Draw);

std::vector<SpritePtr> GetListResultZoku(GameLib& app);  ///< the six elements
SpritePtr GetMonsterZoku(GameLib& app, int element);     ///< 0: no element; below 0: unknown
std::vector<SpritePtr> GetSaveLodeSprite(GameLib& app);
std::vector<SpritePtr> GetSkillCockpitIcon(GameLib& app);  ///< nobody calls it yet
/// The buttons below the status of the character in a party slot; none if the slot is empty.
std::vector<SpritePtr> GetStatusSubMenuIcon(GameLib& app, int tabNo);

/// The face of the character who tells the player what to do next; null if there is none.
SpritePtr GetCharWordSprite(GameLib& app);
/// The six characters as they walk on the field, looking down. With `isTiretu`, for the line-up,
/// each of them comes twice: looking to the left, then down.
std::vector<SpritePtr> GetCharaWalkSprite(GameLib& app, bool isTiretu);

// Nobody calls these yet; each says what it is for.

SpritePtr GetItemIcon(GameLib& app, int index);                 ///< by icon index, not by pattern
SpritePtr GetSignIcon(GameLib& app, int index);                 ///< minus, plus
SpritePtr GetMenuTopCharStatusSprite(GameLib& app, int index);  ///< the captions HP, EP and SP
std::vector<SpritePtr> GetListMenuStatusMj(GameLib& app);       ///< captions of the stats
std::vector<SpritePtr> GetKainTopMenuIcon(GameLib& app);        ///< entries of the premium shop
/// Returns the index of a pattern among the item icons; -1 if it isn't one.
int GetItemIconIndex(int pattern);

}  // namespace seirinki::XdGUI::Bridge::Sprite
