/*
 * Cuts sprites out of picture sheets. Loaded sheets are kept by name in `mTexDict`, which is part
 * of the screen state, together with the name of the table that lists their patterns. `GetSprite`
 * and `GetSprites` only use sheets that are already loaded, whereas `sheet_pattern` loads a sheet
 * on demand. `sprite_by_number` finds the sheet for an engine-wide number and continues there.
 */
#include "ui/framework/pattern.h"

#include <algorithm>

#include "render/pattern_tables.h"
#include "render/textures.h"
#include "runtime/texture.h"
#include "state/game_system.h"
#include "ui/framework/screen_state.h"

namespace seirinki::XdGUI::UiPattern {
namespace {

SpriteState& sprites(GameLib& app) { return screen_state(app).sprites; }

/// Sheets whose patterns are numbered consecutively, with the number of the first pattern.
struct SheetRange {
    int first;
    std::string_view sheet, table;
};
// Must stay sorted from the highest `first` to the lowest, because `sprite_by_number` takes the
// first range that starts at or below the number. For example, 653 skips 965 and matches 639,
// which gives pattern 14 of `SYS04_IMG`.
constexpr SheetRange kSheetRanges[] = {
    // The first three sheets contain the faces of enemies, the shopkeepers, and the frames of all
    // screens. They aren't part of the engine's own numbering.
    {1 << 22, FOES_IMG, foes_ptn}, {1 << 21, "keepers", "keepers_ptn"},
    {1 << 20, "ui", "ui_ptn"},     {1070, ST_BUP_IMG, st_bup_p_ptn},
    {965, SYS05_IMG, sys05_ptn},   {639, SYS04_IMG, sys04_ptn},
    {262, SYS01_IMG, sys01_ptn},   {0, NSYS00_IMG, nsys00_ptn},
};

SpritePtr cut_pattern(const std::string& name, const SpriteState::TextureCut& sheet,
                      const PatternLists& lists, int pattern) {
    const PatternLists::Size size = lists.sheet_size(name);
    const rt::Vec2 listed_size(size.width, size.height);
    // Without a table, the sheet is one picture and `pattern` is ignored. Its listed size takes
    // precedence over the size of the texture.
    const bool is_single_image = sheet.table.empty();
    if (is_single_image) {
        const bool is_size_listed = size.width != 0;
        const rt::Texture& texture = *sheet.m_Texture;
        const rt::Vec2 full_size =
            is_size_listed ? listed_size : rt::Vec2(texture.width(), texture.height());
        return rt::ui::cut_sprite(sheet.m_Texture, {0, 0, full_size.x, full_size.y}, name + "_0",
                                  full_size);
    }
    const auto row = lists.table(sheet.table)[pattern];  // x, y, width and height
    // A shorter row doesn't describe a rectangle.
    if (row.size() < 4) return nullptr;
    const auto value = [&](std::size_t i) { return static_cast<float>(row[i]); };
    const rt::Rect area{.x = value(0), .y = value(1), .w = value(2), .h = value(3)};
    return rt::ui::cut_sprite(sheet.m_Texture, area, name + "_" + std::to_string(pattern),
                              listed_size);
}

}  // namespace

std::string BUP_IMG(int character) { return "set1_00" + std::to_string(character); }
std::string bup_ptn(int character) { return "bup0" + std::to_string(character) + "_ptn"; }

void LoadTexture(GameLib& app, std::string_view name, std::string_view table) {
    // A loaded sheet keeps its first table, even if this call names another one. A failed load
    // leaves no entry, so the next call tries again.
    if (sprites(app).mTexDict.contains(name)) return;
    if (auto texture = load_picture(app, std::string(name))) {
        texture->read_in_background();
        sprites(app).mTexDict[std::string(name)] = {std::move(texture), std::string(table)};
    }
}

void ReleaseTexture(GameLib& app, std::string_view name) {
    const auto sheet = sprites(app).mTexDict.find(name);
    if (sheet != sprites(app).mTexDict.end()) sprites(app).mTexDict.erase(sheet);
}

void AllReleaseTexture(GameLib& app) {
    // Keep the texture of the faces, because it is large and every visit to the menu needs it.
    const auto faces = sprites(app).mTexDict.find(ST_BUP_IMG);
    // The texture has to be taken before `clear` removes its entry. If the faces aren't loaded,
    // `face_sheet` keeps its earlier value.
    if (faces != sprites(app).mTexDict.end()) sprites(app).face_sheet = faces->second.m_Texture;
    sprites(app).mTexDict.clear();
}

SpritePtr GetSprite(GameLib& app, std::string_view name, int ptnNum) {
    const auto sheet = sprites(app).mTexDict.find(name);
    if (sheet == sprites(app).mTexDict.end()) return nullptr;
    return cut_pattern(sheet->first, sheet->second, pattern_lists(app), ptnNum);
}

std::vector<SpritePtr> GetSprites(GameLib& app, std::string_view name,
                                  std::span<const int> ptnNum) {
    const auto sheet = sprites(app).mTexDict.find(name);
    if (sheet == sprites(app).mTexDict.end()) return {};
    // A sheet without a table gives exactly one entry, whatever numbers were requested, even none.
    if (sheet->second.table.empty()) return {GetSprite(app, name, 0)};
    std::vector<SpritePtr> sprites;
    for (const int number : ptnNum) {
        // Patterns without a sprite are left out, so the result can be shorter than `ptnNum` and
        // its positions needn't match.
        if (SpritePtr sprite = GetSprite(app, name, number)) sprites.push_back(std::move(sprite));
    }
    return sprites;
}

SpritePtr sheet_pattern(GameLib& app, std::string_view name, int ptnNum) {
    const auto sheet = std::ranges::find(kSheetRanges, name, &SheetRange::sheet);
    // A sheet that isn't in `kSheetRanges` is loaded without a table and thus treated as a single
    // picture.
    LoadTexture(app, name, sheet == std::end(kSheetRanges) ? "" : sheet->table);
    return GetSprite(app, name, ptnNum);
}

SpritePtr sprite_by_number(GameLib& app, int number) {
    for (const SheetRange& sheet : kSheetRanges) {
        if (number >= sheet.first) return sheet_pattern(app, sheet.sheet, number - sheet.first);
    }
    // Reached only by negative numbers, because the last range starts at 0.
    return nullptr;
}

}  // namespace seirinki::XdGUI::UiPattern
