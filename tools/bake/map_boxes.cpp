/*
 * Matches the boxes placed in a map's text with the game's table of treasure boxes. The resulting
 * file has two bytes, x and y, for each of the table's boxes on this map, in the table's order.
 * Boxes without a partner on either side don't stop the work but are added to the map's
 * `troubles`.
 */
#include <algorithm>

#include "bake/map_compiler.h"
#include "bake/map_line.h"
#include "data/engine/treasure.h"

namespace bake {
namespace {

using seirinki::TreasureBox;
namespace box_content = seirinki::box_content;

// The result is compared with the names in the map's text, so the special names must be spelled as
// authors write them. Other contents are indices into `items`.
std::string name_of(const TreasureBox& box, const tables::Names& items) {
    switch (box.content) {
        case box_content::money:
            return "ＧＯＬＤ";
        case box_content::nothing:
            return "空";
        case box_content::energy_elements:
            return "エナジエレメント";
        case box_content::monsters:
            return "魔物";
        default:
            return items.at(static_cast<std::size_t>(box.content));
    }
}

std::string text_of(const TreasureBox& box, const tables::Names& items) {
    const std::string name = name_of(box, items);
    return box.count == 1 ? name : name + ' ' + std::to_string(box.count);
}

}  // namespace

std::string boxes_file(MapText& map, int number, const tables::Names& items) {
    std::string file;
    // These point into `map.boxes`, which must not change meanwhile. Matched boxes are removed, so
    // that two equal boxes in the table need two in the text.
    std::vector<const BoxText*> left;
    for (const BoxText& box : map.boxes) left.push_back(&box);
    std::string missing;
    for (const TreasureBox& box : seirinki::SYSDAT::tbox_data) {
        if (box.map != number) continue;
        const auto found = std::ranges::find_if(left, [&](const BoxText* text) {
            return text->content == name_of(box, items) && text->count == box.count;
        });
        if (found == left.end()) {
            missing += (missing.empty() ? "" : ", ") + text_of(box, items);
            // Keeps the place of the missing box, or the positions after it would belong to the
            // wrong boxes.
            file += {0, 0};
        } else {
            file += {static_cast<char>((*found)->x), static_cast<char>((*found)->y)};
            left.erase(found);
        }
    }
    for (const BoxText* box : left) {
        map.troubles.push_back({box->line,
                                "this map has no box with " + box->content + ' ' +
                                    std::to_string(box->count) + " left",
                                {box->x, box->y, 1, 1}});
    }
    if (!missing.empty())
        map.troubles.push_back({0, "boxes that stand nowhere yet (\"box X Y …\"): " + missing, {}});
    return file;
}

}  // namespace bake
