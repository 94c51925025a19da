#include "render/images.h"

#include <algorithm>
#include <array>
#include <string>
#include <utility>

#include "common/text.h"
#include "data/engine/keys.h"
#include "data/engine/world.h"
#include "render/picture_quad.h"
#include "render/render_state.h"
#include "render/shapes.h"
#include "render/sprite_tables.h"
#include "render/text.h"
#include "render/textures.h"
#include "runtime/log.h"
#include "runtime/texture.h"
#include "state/cell_size.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kFirstKeySlot = kImageSlots;  ///< texture slot of the first on-screen key picture
constexpr int kPatternCount = 1935;
constexpr int kFieldKeyPictures = 11;  ///< the first on-screen key pictures are for the field

/// Returns the name of a sheet. For example, "set" and 11 give set_011.
std::string sheet_name(std::string_view family, int number) {
    return std::string(family) + "_" + ZeroFill(number, 3);
}

/// Returns how many pattern numbers are available from `first`. Each portrait has a range of
/// numbers, which ends where that of the next portrait begins. The last patterns of a portrait
/// sheet don't fit into this range and don't get a number.
int available_pattern_count(std::string_view table, int first) {
    constexpr std::array kFirstPortraitPatterns{1139, 1193, 1247, 1301, 1355, 1409, 1463, 1517,
                                                1571, 1625, 1679, 1681, 1683, 1685, 1687, 1689};
    if (!table.starts_with("bup")) return kPatternCount - first;
    const auto next = std::ranges::upper_bound(kFirstPortraitPatterns, first);
    return (next == kFirstPortraitPatterns.end() ? kPatternCount : *next) - first;
}

void register_patterns(GameLib& app, int image, std::string_view table, int first) {
    if (table.empty() || first < 0 || first >= kPatternCount) return;
    const PatternLists::Table& rows = pattern_lists(app).table(table);
    if (rows.size() == 0) rt::log_once("there is no pattern table " + std::string(table));
    const int count = std::min(rows.size(), available_pattern_count(table, first));
    constexpr int kCutValues = 4;  // x, y, width, height
    for (int i = 0; i < count; ++i) {
        std::copy_n(rows[i].begin(), kCutValues, app.all_ptn.begin() + (first + i) * kCutValues);
        app.all_idx[first + i] = static_cast<std::int16_t>(image);
    }
}

}  // namespace

void image_ptn_set_name_png(GameLib& app, std::string_view name, int imgIdx, std::string_view table,
                            int ptnIdx, int num) {
    if (imgIdx < 0 || imgIdx >= kImageSlots) return;
    if (image_set_png(app, sheet_name(name, num), imgIdx) != -1) {
        // Use smooth filtering, because many patterns of the sheet are drawn at a reduced size.
        texture_of(app, imgIdx)->set_filter(rt::Filter::smooth);
        for (const auto& page : app.sys->draw->pages[imgIdx]) {
            if (page) page->set_filter(rt::Filter::smooth);
        }
        register_patterns(app, imgIdx, table, ptnIdx);
    }
    app.img_type_tbl[imgIdx] = kImageInUse;  // even if the picture is missing
}

int image_set_png(GameLib& app, std::string_view name, int imgIdx) {
    if (imgIdx < 0 || imgIdx >= kImageSlots) return -1;
    int& slot = app.sys->shared_data.all_img[imgIdx];
    slot = makeTexture_png(app, imgIdx, name);
    if (slot != -1) app.img_type_tbl[imgIdx] = kImageInUse;
    return slot;
}

void load_image_part(GameLib& app, const std::string& name, int imgIdx, Cut part) {
    if (imgIdx < 0 || imgIdx >= kImageSlots) return;
    int& slot = app.sys->shared_data.all_img[imgIdx];
    slot = compose_texture(app, imgIdx, name, part.w, part.h, {{part.x, part.y, part.w, part.h}});
    if (slot == -1) return;
    app.img_type_tbl[imgIdx] = kImageInUse;
    texture_of(app, imgIdx)->set_filter(rt::Filter::smooth);
    texture_of(app, imgIdx)->read_in_background();
}

void Iimage_free(GameLib& app, int num) {
    if (num < 0 || num >= kImageSlots) return;
    deleteTexture(app, num);
    app.sys->shared_data.all_img[num] = -1;
}

void image_delete(GameLib& app, int imgIdx) {
    if (imgIdx < 0 || imgIdx >= kImageSlots) return;
    Iimage_free(app, imgIdx);
    app.img_type_tbl[imgIdx] = 0;
}

void image_set_tbl(GameLib& app, int idx) {
    if (idx < 0 || idx >= SYSDAT::texture_tbl.size()) return;
    app.sys->shared_data.sys_tex_font[idx] =
        makeTexture_png(app, kFirstKeySlot + idx, SYSDAT::texture_tbl[idx]);
}

void key_picture_delete(GameLib& app, int idx) {
    deleteTexture(app, kFirstKeySlot + idx);
    app.sys->shared_data.sys_tex_font[idx] = -1;
}

void app_image_delate(GameLib& app) {
    for (int i = 0; i < kFieldKeyPictures; ++i) key_picture_delete(app, i);
}

namespace {

/// Loads a picture by drawing one of its pixels.
void preload_picture(GameLib& app, std::uint32_t picture) {
    const int slot = picture_slot(picture);
    PictureQuad pixel;
    pixel.texture = slot;
    pixel.cut = {0, static_cast<float>(picture_page(picture) * app.sys->tex_height[slot]), 1, 1};
    drawImage(*app.sys, pixel);
}

}  // namespace

void preload_images(GameLib& app, std::span<const int> images) {
    if (!app.sys->draw) return;
    for (const int image : images) preload_picture(app, picture_id(image, 0));
    drawString(app, "字", 0, 0);  // loads the font
}

void release_images(GameLib& app, std::span<const int> images) {
    if (!app.sys->draw) return;
    for (const int image : images) {
        const auto additional_pages = std::ssize(app.sys->draw->pages[image]);
        for (int page = 0; page < 1 + additional_pages; ++page) {
            const std::uint32_t picture = picture_id(image, page);
            const auto& texture = find_picture(*app.sys->draw, picture);
            if (texture && texture->release_memory())
                app.sys->draw->released_pictures.push_back(picture);
        }
    }
}

void reload_images(GameLib& app) {
    if (!app.sys->draw) return;
    for (const std::uint32_t picture : app.sys->draw->released_pictures) {
        if (const auto& texture = find_picture(*app.sys->draw, picture))
            texture->read_in_background();
    }
}

void preload_released_images(GameLib& app) {
    if (!app.sys->draw) return;
    for (const std::uint32_t picture : std::exchange(app.sys->draw->released_pictures, {}))
        preload_picture(app, picture);
    drawString(app, "字", 0, 0);  // loads the font
}

namespace {

/// A sprite sheet and the image slot into which it is loaded.
struct Sheet {
    std::string_view family;
    int number;
    int image_slot;
    std::string_view patterns = "";  ///< name of its pattern table
    int first_pattern = -1;
};

void load_sheet(GameLib& app, const Sheet& sheet) {
    image_ptn_set_name_png(app, sheet.family, sheet.image_slot, sheet.patterns, sheet.first_pattern,
                           sheet.number);
}

void load_system_sheets(GameLib& app) {
    // Name and number of the sheet, image slot, pattern table, number of the first pattern.
    constexpr std::array<Sheet, 7> kSheets{{{"set", 20, 61, "sys04_ptn", 639},
                                            {"set", 18, 45, "sys02_ptn", 584},
                                            {"set", 12, 9},
                                            {"set", 8, 17},
                                            {"set", 33, 33},
                                            {"set", 22, 63, "sys06_ptn", 998},
                                            {"set1", 25, 39}}};
    for (const Sheet& sheet : kSheets) load_sheet(app, sheet);
}

/// Sets the size of map cells, and how many of them are needed to fill the width of the screen.
void set_cell_size(GameLib& app) {
    app.map_cel_size = kCellSize;
    app.map_cel_line_x =
        static_cast<std::int16_t>((app.sys->screen_width + kCellSize - 1) / kCellSize);
}

void load_field_keys(GameLib& app) {
    for (int i = 0; i < kFieldKeyPictures; ++i) image_set_tbl(app, i);
}

void load_battle_model(GameLib& app) {
    const int position = app.ply_model_load_idx;
    if (position >= saved::line_up.count) return;
    const int character = get(app, saved::line_up[position]);
    if (character < 0) return;
    const bool is_loaded = app.sys->gsys.isCobj3dLoad[character];
    app.sys->BtlPlyObjLoad(app, position, is_loaded);
}

void load_character_patterns(GameLib& app) {
    for (int i = 1; i < std::ssize(app.image_ptn); ++i) {
        app.image_ptn[i] = static_cast<std::int16_t>(character_sprite(i).ptn);
    }
    app.image_ptn[1] = kFirstMemberImage;  // the leader, until `set_leader_appearance` changes it
}

void load_cloud_sheets(GameLib& app) {
    constexpr int kFogMarker = 2;  ///< value in `top_obj_make_area_tbl` for fog instead of clouds
    constexpr int kSlot = 49;
    // Name and number of the sheet, image slot, pattern table, number of the first pattern.
    constexpr Sheet kWorldClouds{"set1", 24, kSlot, "kumo01_ptn", 1050},
        kFog{"set1", 26, kSlot, "kumo02_ptn", 1053}, kClouds{"set1", 27, kSlot, "kumo00_ptn", 1050};
    const int map = get(app, saved::map);
    if (map <= 0) return load_sheet(app, kWorldClouds);
    const auto clouds = SYSDAT::top_obj_make_area_tbl[map - 1];
    const bool is_foggy = clouds.size() > 0 && clouds[0] == kFogMarker;
    load_sheet(app, is_foggy ? kFog : kClouds);
}

}  // namespace

void char_font_set(GameLib& app, int sets) {
    constexpr Sheet kMain{.family = "set",
                          .number = 11,
                          .image_slot = 31,
                          .patterns = "nsys00_ptn",
                          .first_pattern = 0};
    constexpr Sheet kProps{.family = "set1", .number = 20, .image_slot = 12};
    if (sets & kMainSheet) load_sheet(app, kMain);
    if (sets & kSystemSheets) load_system_sheets(app);
    if (sets & kFieldKeys) {
        set_cell_size(app);
        load_field_keys(app);
    }
    if (sets & kBattleModel) load_battle_model(app);
    if (sets & kCharacterPatterns) load_character_patterns(app);
    if (sets & kCloudSheets) {
        load_sheet(app, kProps);
        load_cloud_sheets(app);
    }
}

}  // namespace seirinki
