#pragma once

#include <vector>

#include "ui/framework/sprite_state.h"

namespace seirinki {
struct GameLib;
}

/// Small images that many screens show, cut from the engine's sprite sheets. For an index outside a
/// list, the functions return null.
namespace seirinki::XdGUI::Bridge::Sprite {

SpritePtr GetSys00(GameLib& app, int pattern);  ///< any image of the sheet set_011
/// Returns the icon for using one piece (0) or all pieces (1) of an item.
SpritePtr GetMenuItemUseTabIcon(GameLib& app, int index);
SpritePtr GetMenuQuestTabIcon(GameLib& app, int index);
SpritePtr GetMenuZukanMapIcon(GameLib& app);                   ///< not called yet
SpritePtr GetMenuKakinPointSprite(GameLib& app);               ///< not called yet
SpritePtr GetMenuGatyaRaritySprite(GameLib& app, int rarity);  ///< not called yet
/// Returns a character's face for a tab. `isCockpit2Draw` selects the second of two sizes.
SpritePtr GetStatusTabChrSprite(GameLib& app, int chrID, bool isCockpit2Draw = false);

std::vector<SpritePtr> GetListResultZoku(GameLib& app);  ///< the six elements
SpritePtr GetMonsterZoku(GameLib& app, int element);     ///< 0 = no element, negative = unknown
std::vector<SpritePtr> GetSaveLodeSprite(GameLib& app);
std::vector<SpritePtr> GetSkillCockpitIcon(GameLib& app);  ///< not called yet
/// Returns the images for the buttons below the status of the character in a party slot, or an
/// empty list if the slot is empty.
std::vector<SpritePtr> GetStatusSubMenuIcon(GameLib& app, int tabNo);

/// Returns the face of the character who tells the player what to do next, or null if there is
/// none.
SpritePtr GetCharWordSprite(GameLib& app);
/// Returns images of the six characters as they walk on the field, facing down. With `isTiretu`,
/// which is for the line-up, the list contains two images of each character: facing left, then
/// facing down.
std::vector<SpritePtr> GetCharaWalkSprite(GameLib& app, bool isTiretu);

// Not called yet.

SpritePtr GetItemIcon(GameLib& app, int index);  ///< by index in the list of icons, not by pattern
SpritePtr GetSignIcon(GameLib& app, int index);  ///< 0 = minus, 1 = plus
SpritePtr GetMenuTopCharStatusSprite(GameLib& app, int index);  ///< the captions HP, EP and SP
std::vector<SpritePtr> GetListMenuStatusMj(GameLib& app);       ///< captions of the stats
std::vector<SpritePtr> GetKainTopMenuIcon(GameLib& app);        ///< entries of the premium shop
/// Returns the index of a pattern among the item icons, or -1 if the pattern isn't an item icon.
int GetItemIconIndex(int pattern);

}  // namespace seirinki::XdGUI::Bridge::Sprite
