#include "runtime/ui/arrange.h"

#include <algorithm>

namespace rt::ui {

std::vector<Box*> Arrangement::boxes() const {
    std::vector<Box*> boxes;
    for (Object* child : object().children()) {
        Box* box = child->active() ? child->get<Box>() : nullptr;
        if (box && box->arranged) boxes.push_back(box);
    }
    return boxes;
}

int Arrangement::columns_for(std::size_t count) const {
    if (columns > 0) return columns;
    const float room = box().size().x - padding.x - padding.z + spacing.x;
    const int most = static_cast<int>(room / std::max(1.0f, cell.x + spacing.x));
    return std::clamp(most, 1, std::max(1, static_cast<int>(count)));
}

/// Returns the total size needed by the boxes, without padding.
Vec2 Arrangement::room_for(const std::vector<Box*>& boxes, Vec2 (Box::*size_of)() const) const {
    if (boxes.empty()) return Vec2(0);
    if (kind == Kind::grid) {
        const int wide = columns_for(boxes.size());
        const int high = (static_cast<int>(boxes.size()) + wide - 1) / wide;
        return Vec2(wide, high) * (cell + spacing) - spacing;
    }
    const int along = kind == Kind::row ? 0 : 1;
    Vec2 room(0);
    for (const Box* box : boxes) {
        const Vec2 size = (box->*size_of)();
        room[along] += size[along] + spacing[along];
        room[1 - along] = std::max(room[1 - along], size[1 - along]);
    }
    room[along] -= spacing[along];
    return room;
}

void Arrangement::fit() {
    if (!fits) return;
    const Vec2 needed =
        room_for(boxes(), &Box::own_size) + Vec2(padding.x + padding.z, padding.y + padding.w);
    // A width or height that depends on the parent is not changed.
    for (const int side : {0, 1}) {
        if (box().anchor_min[side] == box().anchor_max[side])
            box().stored_size[side] = needed[side];
    }
}

void Arrangement::arrange() {
    const std::vector<Box*> all = boxes();
    if (all.empty()) return;
    const Vec2 size = box().size();
    const Vec2 low(padding.x, padding.y), high = size - Vec2(padding.z, padding.w);
    const Vec2 spare = high - low - room_for(all, &Box::size);
    // `pen` is the upper left corner of the next box.
    const Vec2 start(low.x + spare.x * align.x, high.y - spare.y * (1 - align.y));
    const int wide = kind == Kind::grid ? columns_for(all.size()) : 1;
    const int along = kind == Kind::row ? 0 : 1;
    Vec2 pen = start;
    for (std::size_t i = 0; i < all.size(); ++i) {
        Box& box = *all[i];
        Vec2 own = box.size();
        if (kind == Kind::grid) {
            own = cell;
            const Vec2 step(static_cast<int>(i) % wide, static_cast<int>(i) / wide);
            pen = start + step * (cell + spacing) * Vec2(1, -1);
        } else {
            const int across = 1 - along;
            if (stretches) own[across] = high[across] - low[across];
            const float free = high[across] - low[across] - own[across];
            pen[across] = across == 0 ? low.x + free * align.x : high.y - free * (1 - align.y);
        }
        box.set_anchor({0, 0});
        box.stored_size = own;
        box.position = {pen.x + own.x * box.pivot.x, pen.y - own.y * (1 - box.pivot.y)};
        if (kind == Kind::row) pen.x += own.x + spacing.x;
        if (kind == Kind::column) pen.y -= own.y + spacing.y;
    }
}

}  // namespace rt::ui
