/*
 * Converts a pixel rectangle measured from the top left into texture fractions measured from the
 * bottom left, clamped to the sheet.
 */
#include "runtime/ui/sprite.h"

#include <algorithm>

#include "runtime/texture.h"

namespace rt::ui {

SpritePtr cut_sprite(std::shared_ptr<Texture> texture, const Rect& area, std::string name,
                     Vec2 sheet_size, const Sprite::Edges& edges) {
    if (!texture) return nullptr;
    if (sheet_size == Vec2(0)) sheet_size = {texture->width(), texture->height()};
    const float left = std::clamp(area.x, 0.0f, sheet_size.x);
    // The lower limit `left` keeps the width from becoming negative; an area entirely outside gets
    // size 0.
    const float right = std::clamp(area.x + area.w, left, sheet_size.x);
    const float top = std::clamp(area.y, 0.0f, sheet_size.y);
    const float bottom = std::clamp(area.y + area.h, top, sheet_size.y);
    auto sprite = std::make_shared<Sprite>();
    sprite->name = std::move(name);
    sprite->texture = std::move(texture);
    // On a sheet 100 high, rows 10 to 30 start at 1 - 0.3 = 0.7 and are 0.2 high.
    sprite->uv_area = {left / sheet_size.x, 1 - bottom / sheet_size.y,
                       (right - left) / sheet_size.x, (bottom - top) / sheet_size.y};
    sprite->size = {right - left, bottom - top};
    sprite->edges = edges;
    return sprite;
}

}  // namespace rt::ui
