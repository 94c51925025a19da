#include "render/textures.h"

#include <algorithm>
#include <stdexcept>
#include <string>
#include <utility>

#include "common/clear.h"
#include "platform/bundles.h"
#include "render/render_state.h"
#include "runtime/files/files.h"
#include "runtime/log.h"
#include "runtime/resources.h"
#include "runtime/texture.h"

namespace seirinki {
namespace {

bool is_texture_slot(int no) { return no >= 0 && no < kTextureSlots; }

/// Deletes the materials of a slot, because they refer to its old picture. They are created again
/// for the new one.
void deleteMaterialSetTexNo(RenderState& render_state, int no) {
    std::erase_if(render_state.materials, [&](const auto& entry) {
        return entry.first.kind == BatchKey::picture &&
               entry.first.texture % kTextureSlots == static_cast<std::uint32_t>(no);
    });
}

std::shared_ptr<rt::Texture> create_bundled_texture(const GameLib& app, const std::string& name) {
    if (!is_bundled(app, name)) return nullptr;
    try {
        return app.sys->draw->resources->create_texture([&app, name](std::size_t max_bytes) {
            return read_bundled(app, name, max_bytes).bytes;
        });
    } catch (const std::runtime_error& error) {
        rt::log("damaged picture " + name + " in its bundle: " + error.what());
        return nullptr;
    }
}

/// Returns the source of a picture: its data bundle or, if it isn't in any, its own file.
rt::PngSource picture_file(const GameLib& app, const std::string& name) {
    if (is_bundled(app, name)) {
        return [&app, name](std::size_t max_bytes) {
            return read_bundled(app, name, max_bytes).bytes;
        };
    }
    const auto path = app.sys->draw->resources->find("pictures/" + name, ".png");
    return [path](std::size_t max_bytes) { return rt::read_start(path, max_bytes).bytes; };
}

/// Returns how many times larger a picture's file is than the sheet in the pattern lists.
int pixel_density(const GameLib& app, const std::string& name, const rt::PngSource& file) {
    constexpr std::size_t kHeaderBytes = 64;
    constexpr int kMaxDensity = 4;  // limits memory use if a file claims a higher resolution
    const int width_in_file = rt::png_size(file(kHeaderBytes)).first;
    const int design_width = std::max(1, pattern_lists(app).sheet_size(name).width);
    return std::clamp(width_in_file / design_width, 1, kMaxDensity);
}

void set_texture_size(gameSystem& sys, int no, int width, int height) {
    sys.tex_width[no] = width;
    sys.tex_height[no] = height;
    if (width > 0 && height > 0) sys.draw->texel_sizes[no] = Vec2(1) / Vec2(width, height);
}

}  // namespace

std::shared_ptr<rt::Texture> load_picture(GameLib& app, const std::string& name) {
    if (!app.sys->draw) return nullptr;
    std::weak_ptr<rt::Texture>& cached = app.sys->draw->bundle_pictures[name];
    if (auto picture = cached.lock()) return picture;
    auto picture = create_bundled_texture(app, name);
    cached = picture;
    return picture ? picture : app.sys->draw->resources->texture("pictures/" + name);
}

int compose_texture(GameLib& app, int no, const std::string& name, int width, int height,
                    std::vector<rt::ImagePiece> pieces) {
    gameSystem& sys = *app.sys;
    if (!is_texture_slot(no) || !sys.draw) return -1;
    const rt::PngSource file = picture_file(app, name);
    std::shared_ptr<rt::Texture> texture;
    try {
        const int density = pixel_density(app, name, file);
        for (rt::ImagePiece& piece : pieces) {
            for (int* value :
                 {&piece.x, &piece.y, &piece.width, &piece.height, &piece.to_x, &piece.to_y})
                *value *= density;
        }
        texture = std::make_shared<rt::Texture>(file, width * density, height * density, pieces);
        if (sys.draw->resources->image_loading == rt::Resources::ImageLoading::in_background)
            texture->read_in_background();
    } catch (const std::runtime_error& error) {
        rt::log_once("picture " + name + ": " + error.what());
    }
    set_texture(app, no, texture);
    if (!texture) return -1;
    set_texture_size(sys, no, width, height);
    return no;
}

void set_texture(GameLib& app, int no, std::shared_ptr<rt::Texture> texture) {
    gameSystem& sys = *app.sys;
    if (!is_texture_slot(no) || !sys.draw) return;
    sys.isTexLoadSuccess[no] = texture != nullptr;
    set_texture_size(sys, no, texture ? texture->width() : 0, texture ? texture->height() : 0);
    sys.cobj_tex_del_flg[no] = false;
    sys.keep_read_tex_name[no].clear();
    deleteMaterialSetTexNo(*sys.draw, no);
    sys.draw->textures[no] = std::move(texture);
    sys.draw->pages[no].clear();
}

int makeTexture_png(GameLib& app, int no, std::string_view name) {
    gameSystem& sys = *app.sys;
    if (!is_texture_slot(no) || !sys.draw) return -1;
    // Keep the previous pages until the new ones are loaded. Most maps use the same pages, which
    // then needn't be loaded again.
    const auto previous_pages = sys.draw->pages[no];
    set_texture(app, no, load_picture(app, std::string(name)));
    if (!sys.isTexLoadSuccess[no]) return -1;
    // Pattern coordinates refer to the sheet's original size. The image file may have a higher
    // resolution.
    if (const auto sheet = sys.draw->pattern_lists.sheet_size(name); sheet.width > 0) {
        set_texture_size(sys, no, sheet.width, sheet.height);
    }
    rt::Resources& resources = *sys.draw->resources;
    const FieldRestorer restore_loading_mode(resources.image_loading);
    // Load these pages when they are first drawn, because only a few are visible at the same time.
    resources.image_loading = rt::Resources::ImageLoading::when_drawn;
    for (int page = 1;; ++page) {  // until a page isn't in the pattern lists
        const std::string next = std::string(name) + '-' + std::to_string(page);
        if (sys.draw->pattern_lists.sheet_size(next).width == 0) return no;
        sys.draw->pages[no].push_back(load_picture(app, next));
    }
}

std::shared_ptr<rt::Texture> texture_of(const GameLib& app, int no) {
    return is_texture_slot(no) && app.sys->draw ? app.sys->draw->textures[no] : nullptr;
}

void deleteTexture(GameLib& app, int no) { set_texture(app, no, nullptr); }

void deleteTexRec(GameLib& app, int no) {
    if (is_texture_slot(no) && app.sys->isTexLoadSuccess[no]) app.sys->cobj_tex_del_flg[no] = true;
}

void keep_read_tex_name_reset(GameLib& app) { app.sys->keep_read_tex_name.fill(""); }

int tex_getWidth(const GameLib& app, int no) {
    return is_texture_slot(no) ? app.sys->tex_width[no] : 0;
}
int tex_getHeight(const GameLib& app, int no) {
    return is_texture_slot(no) ? app.sys->tex_height[no] : 0;
}

}  // namespace seirinki
