/*
 * Turns indices and game state into small sprites, by way of lists of pattern numbers. Several
 * getters for one image go through `icon_at`, which checks the index, while others take a pattern
 * straight from one sheet with `GetSys00`. Getters for a whole set use `all_icons`, which keeps
 * the order of the list. The walking sprites take a path of their own: they request their sheet
 * first and read the pattern numbers from a table in `pattern_lists`.
 */
#include "ui/framework/icons.h"

#include <algorithm>

#include "data/engine/sprites.h"
#include "data/texts/quests.h"
#include "party/roster.h"
#include "render/pattern_tables.h"
#include "render/sprite_tables.h"
#include "state/save_layout.h"
#include "ui/framework/pattern.h"

namespace seirinki::XdGUI::Bridge::Sprite {
namespace {

// Numbers of images (patterns) that aren't in any of the engine's lists, such as
// `SYSDAT::item_icon`.
constexpr List<int> top_status{"top_status", {709, 710, 718}};
constexpr List<int> zoku_icon{"zoku_icon", {163, 164, 165, 166, 167, 168}};
constexpr List<int> save_load_icon{"save_load_icon", {53, 54}};
constexpr int kMonsterBookMap = 59, kStarStone = 251;

// Valid indices run from 0 to size - 1. Getters that pass on a caller's index rely on this check
// for their null result.
SpritePtr icon_at(GameLib& app, const List<int>& patterns, int index) {
    const bool is_valid = index >= 0 && index < patterns.size();
    return is_valid ? UiPattern::sprite_by_number(app, patterns[index]) : nullptr;
}

std::vector<SpritePtr> all_icons(GameLib& app, const List<int>& patterns) {
    std::vector<SpritePtr> sprites;
    // Adds one entry per pattern, whatever the lookup returns, so a position in the result equals
    // the position in the list.
    for (const int pattern : patterns) sprites.push_back(UiPattern::sprite_by_number(app, pattern));
    return sprites;
}

}  // namespace

SpritePtr GetSys00(GameLib& app, int pattern) {
    return UiPattern::sheet_pattern(app, UiPattern::NSYS00_IMG, pattern);
}
SpritePtr GetItemIcon(GameLib& app, int index) { return icon_at(app, SYSDAT::item_icon, index); }
SpritePtr GetSignIcon(GameLib& app, int index) { return icon_at(app, SYSDAT::menu_sign, index); }
SpritePtr GetMenuItemUseTabIcon(GameLib& app, int index) {
    return icon_at(app, SYSDAT::menu_item_use_tab, index);
}
SpritePtr GetMenuQuestTabIcon(GameLib& app, int index) {
    return icon_at(app, SYSDAT::quest_icon_tbl, index);
}
SpritePtr GetMenuZukanMapIcon(GameLib& app) { return GetSys00(app, kMonsterBookMap); }
SpritePtr GetMenuKakinPointSprite(GameLib& app) { return GetSys00(app, kStarStone); }
SpritePtr GetMenuGatyaRaritySprite(GameLib& app, int rarity) {
    return icon_at(app, SYSDAT::item_rarity, rarity);
}
SpritePtr GetStatusTabChrSprite(GameLib& app, int chrID, bool isCockpit2Draw) {
    // `icon_at` can't catch these cases, because the list holds both sizes. With six characters,
    // ID 6 in the first size would give the first face of the second size, and ID -1 in the second
    // size would give index 5, a face of the first size.
    if (chrID < 0 || chrID >= kCharacters) return nullptr;
    // The list contains all faces in the first size, and then all faces in the second size.
    const int first_face = isCockpit2Draw ? kCharacters : 0;
    // For character 2, this is index 2 in the first size and 6 + 2 = 8 in the second.
    return icon_at(app, SYSDAT::tab_face_icon, first_face + chrID);
}
SpritePtr GetMenuTopCharStatusSprite(GameLib& app, int index) {
    return icon_at(app, top_status, index);
}

std::vector<SpritePtr> GetListResultZoku(GameLib& app) { return all_icons(app, zoku_icon); }
SpritePtr GetMonsterZoku(GameLib& app, int element) {
    const auto& icons = SYSDAT::zukan_zoku_icon;
    // The last entry of the list stands for an unknown element, so adding an element means
    // inserting it before that entry.
    const int unknown_element = icons.size() - 1;
    return GetSys00(app, icons[element < 0 ? unknown_element : element]);
}
std::vector<SpritePtr> GetSaveLodeSprite(GameLib& app) { return all_icons(app, save_load_icon); }
std::vector<SpritePtr> GetSkillCockpitIcon(GameLib& app) {
    return all_icons(app, SYSDAT::skill_cockpit_icon);
}
std::vector<SpritePtr> GetListMenuStatusMj(GameLib& app) {
    return all_icons(app, SYSDAT::menu_status_mj);
}
std::vector<SpritePtr> GetStatusSubMenuIcon(GameLib& app, int tabNo) {
    // The slot number selects the list of images. The character's ID only tells whether the slot
    // is filled.
    return GetCharaID(app, tabNo) < 0 ? std::vector<SpritePtr>()
                                      : all_icons(app, SYSDAT::sub_menu_icon[tabNo]);
}
std::vector<SpritePtr> GetKainTopMenuIcon(GameLib& app) {
    return all_icons(app, SYSDAT::kakin_top_icon);
}

SpritePtr GetCharWordSprite(GameLib& app) {
    const int face = QDAT::siorData[get(app, saved::guide_step)].face;
    // `face` serves both as the key in this table and as the pattern number. A face that isn't in
    // the table means that there is no icon to show.
    const bool has_icon = SYSDAT::face_icon_tbl.contains(face);
    return has_icon ? UiPattern::sprite_by_number(app, face) : nullptr;
}

std::vector<SpritePtr> GetCharaWalkSprite(GameLib& app, bool isTiretu) {
    constexpr std::string_view kSheet = "set_002";
    constexpr int kFirstCharacterSprite = 2, kImagesPerDirection = 4, kDisplayedImage = 1,
                  kLeft = 2, kDown = 3;
    UiPattern::LoadTexture(app, kSheet, "chr_ptn");
    const PatternLists::Table& walk_patterns = pattern_lists(app).table("chr_ptn_tbl");
    // The loop below runs from this facing to `kDown`, so it makes two passes per character for
    // the line-up and one otherwise. In the line-up, character 2 therefore has the entries 4 and
    // 5.
    const int first_facing = isTiretu ? kLeft : kDown;
    std::vector<SpritePtr> sprites;
    for (int character = 0; character < kCharacters; ++character) {
        const auto images = walk_patterns[character_sprite(kFirstCharacterSprite + character).ptn];
        for (int facing = first_facing; facing <= kDown; ++facing) {
            // Each facing takes up four images in a row: left gives 2 * 4 + 1 = 9, and down gives
            // 3 * 4 + 1 = 13.
            const auto image =
                static_cast<std::size_t>(facing * kImagesPerDirection + kDisplayedImage);
            // A missing image still adds an entry, with pattern -1, so the entries of later
            // characters don't shift.
            const int pattern = image < images.size() ? images[image] : -1;
            sprites.push_back(UiPattern::GetSprite(app, kSheet, pattern));
        }
    }
    return sprites;
}

// Reverses the lookup of `GetItemIcon`. If a pattern occurs more than once, the first index
// counts. The result -1 can be passed on to `GetItemIcon`, which then returns null.
int GetItemIconIndex(int pattern) {
    const List<int>& icons = SYSDAT::item_icon;
    const auto found = std::ranges::find(icons, pattern);
    return found == icons.end() ? -1 : static_cast<int>(found - icons.begin());
}

}  // namespace seirinki::XdGUI::Bridge::Sprite
