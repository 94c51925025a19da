#pragma once

#include <vector>

#include "ui/framework/sprite_state.h"

namespace seirinki {
struct GameLib;
}

/// The small pictures that many screens show, cut from the engine's sheets. A number outside a list
/// gives none.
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
SpritePtr GetMonsterZoku(GameLib& app, int element);     ///< 0 none; below it is unknown
std::vector<SpritePtr> GetSaveLodeSprite(GameLib& app);
std::vector<SpritePtr> GetSkillCockpitIcon(GameLib& app);  ///< nobody calls it yet
/// Buttons below the status of whoever stands in a party slot; none for an empty one.
std::vector<SpritePtr> GetStatusSubMenuIcon(GameLib& app, int tabNo);

/// Whoever says what to do next; none when it is nobody.
SpritePtr GetCharWordSprite(GameLib& app);
/// The six characters as they walk on the field, looking down; for the line-up each of them first
/// looking to the left and then down.
std::vector<SpritePtr> GetCharaWalkSprite(GameLib& app, bool isTiretu);

// Nobody calls these yet; each says what it is for.

SpritePtr GetItemIcon(GameLib& app, int index);                 ///< by icon index, not by pattern
SpritePtr GetSignIcon(GameLib& app, int index);                 ///< minus, plus
SpritePtr GetMenuTopCharStatusSprite(GameLib& app, int index);  ///< the captions HP, EP and SP
std::vector<SpritePtr> GetListMenuStatusMj(GameLib& app);       ///< captions of the stats
std::vector<SpritePtr> GetKainTopMenuIcon(GameLib& app);        ///< entries of the premium shop
/// Place of a pattern among the item icons; -1 when it is none of them.
int GetItemIconIndex(int pattern);

}  // namespace seirinki::XdGUI::Bridge::Sprite
