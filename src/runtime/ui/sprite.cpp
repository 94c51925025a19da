#include "runtime/ui/sprite.h"

#include <algorithm>

#include "runtime/texture.h"

namespace rt::ui {

SpritePtr cut_sprite(std::shared_ptr<Texture> texture, const Rect& place, std::string name,
                     Vec2 listed, const Sprite::Edges& edges) {
    if (!texture) return nullptr;
    if (listed == Vec2(0)) listed = {texture->width(), texture->height()};
    const float left = std::clamp(place.x, 0.0f, listed.x);
    const float right = std::clamp(place.x + place.w, left, listed.x);
    const float top = std::clamp(place.y, 0.0f, listed.y);
    const float bottom = std::clamp(place.y + place.h, top, listed.y);
    auto sprite = std::make_shared<Sprite>();
    sprite->name = std::move(name);
    sprite->texture = std::move(texture);
    sprite->area = {left / listed.x, 1 - bottom / listed.y, (right - left) / listed.x,
                    (bottom - top) / listed.y};
    sprite->size = {right - left, bottom - top};
    sprite->edges = edges;
    return sprite;
}

}  // namespace rt::ui
