#include "ui/framework/icons.h"

#include <algorithm>
#include <span>

#include "data/texts/quests.h"
#include "party/roster.h"
#include "render/pattern_tables.h"
#include "render/sprite_tables.h"
#include "state/save_map.h"
#include "ui/framework/pattern.h"

namespace seirinki::XdGUI::Bridge::Sprite {
namespace {

// Patterns by the engine's numbers.
constexpr int item_icon[] = {0,   94,  49,  50,  17,  18,  19, 16, 195, 196, 3,  4, 6, 5,
                             200, 201, 202, 199, 197, 198, 9,  10, 11,  13,  14, 7, 8};
constexpr int menu_sign[] = {652, 651};
constexpr int menu_item_use_tab[] = {0, 1, 31, 31};
constexpr int quest_icon_tbl[] = {40, 41};
constexpr int face_icon_tbl[] = {188, 189, 190, 191, 192};
constexpr int item_rarity[] = {986, 990, 989, 988, 987};
constexpr int tab_face_icon[] = {757, 758, 759, 760, 761, 799, 800, 801, 802, 803, 804, 805};
constexpr int top_status[] = {709, 710, 718};
constexpr int zoku_icon[] = {163, 164, 165, 166, 167, 168};
constexpr int save_load_icon[] = {53, 54};
constexpr int skill_cockpit_icon[] = {20, 21, 22, 23};
constexpr int menu_status_mj[] = {709, 710, 718, 711, 712, 713, 715, 716, 717, 921, 922};
constexpr int sub_menu_icon[] = {31, 720, 26, 748, 15, 733};
constexpr int kakin_top_icon[] = {991, 992, 994, 993, 997, 996};

SpritePtr one(GameLib& app, std::span<const int> patterns, int index) {
    const auto place = static_cast<std::size_t>(index);
    return place < patterns.size() ? UiPattern::engine_pattern(app, patterns[place]) : nullptr;
}

std::vector<SpritePtr> all(GameLib& app, std::span<const int> patterns) {
    std::vector<SpritePtr> sprites;
    for (const int pattern : patterns) sprites.push_back(UiPattern::engine_pattern(app, pattern));
    return sprites;
}

}  // namespace

SpritePtr GetSys00(GameLib& app, int pattern) {
    return UiPattern::sheet_pattern(app, UiPattern::NSYS00_IMG, pattern);
}
SpritePtr GetItemIcon(GameLib& app, int index) { return one(app, item_icon, index); }
SpritePtr GetSignIcon(GameLib& app, int index) { return one(app, menu_sign, index); }
SpritePtr GetMenuItemUseTabIcon(GameLib& app, int index, bool isUseTbl) {
    return isUseTbl ? one(app, menu_item_use_tab, index) : GetSys00(app, index);
}
SpritePtr GetMenuQuestTabIcon(GameLib& app, int index) { return one(app, quest_icon_tbl, index); }
SpritePtr GetMenuZukanMapIcon(GameLib& app) { return GetSys00(app, 59); }
SpritePtr GetMenuKakinPointSprite(GameLib& app) { return GetSys00(app, 251); }
SpritePtr GetMenuGatyaRaritySprite(GameLib& app, int rarity) {
    return one(app, item_rarity, rarity);
}
SpritePtr GetStatusTabChrSprite(GameLib& app, int chrID, bool isCockpit2Draw) {
    constexpr int kSecondSize = 6;
    if (chrID < 0 || chrID >= kSecondSize) return nullptr;
    return one(app, tab_face_icon, chrID + (isCockpit2Draw ? kSecondSize : 0));
}
SpritePtr GetMenuTopCharStatusSprite(GameLib& app, int index) {
    return one(app, top_status, index);
}

std::vector<SpritePtr> GetListResultZoku(GameLib& app) { return all(app, zoku_icon); }
std::vector<SpritePtr> GetSaveLodeSprite(GameLib& app) { return all(app, save_load_icon); }
std::vector<SpritePtr> GetSkillCockpitIcon(GameLib& app) { return all(app, skill_cockpit_icon); }
std::vector<SpritePtr> GetListMenuStatusMj(GameLib& app) { return all(app, menu_status_mj); }
std::vector<SpritePtr> GetStatusSubMenuIcon(GameLib& app, int tabNo) {
    return GetCharaID(app, tabNo) < 0 ? std::vector<SpritePtr>() : all(app, sub_menu_icon);
}
std::vector<SpritePtr> GetKainTopMenuIcon(GameLib& app) { return all(app, kakin_top_icon); }

SpritePtr GetCharWordSprite(GameLib& app) {
    const int face = QDAT::siorData[get(app, place::guide_step)].face;
    const bool known = std::ranges::find(face_icon_tbl, face) != std::end(face_icon_tbl);
    return known ? UiPattern::engine_pattern(app, face) : nullptr;
}

std::vector<SpritePtr> GetCharaWalkSprite(GameLib& app, bool isTiretu) {
    constexpr std::string_view kSheet = "set_002";
    constexpr int kFirstImage = 2, kSteps = 4, kStep = 1, kLeft = 2, kDown = 3;
    UiPattern::LoadTexture(app, kSheet, "chr_ptn");
    const PatternLists::Rows& figures = pattern_lists(app).table("chr_ptn_tbl");
    std::vector<SpritePtr> sprites;
    for (int character = 0; character < kCharacters; ++character) {
        const auto steps = figures[SYSDAT::chr_ptn_idx_tbl[kFirstImage + character].ptn];
        for (int facing = isTiretu ? kLeft : kDown; facing <= kDown; ++facing) {
            const auto step = static_cast<std::size_t>(facing * kSteps + kStep);
            const int pattern = step < steps.size() ? steps[step] : -1;
            sprites.push_back(UiPattern::GetSprite(app, kSheet, pattern));
        }
    }
    return sprites;
}

int GetItemIconIndex(int pattern) {
    const auto found = std::ranges::find(item_icon, pattern);
    return found == std::end(item_icon) ? -1 : static_cast<int>(found - std::begin(item_icon));
}

}  // namespace seirinki::XdGUI::Bridge::Sprite
