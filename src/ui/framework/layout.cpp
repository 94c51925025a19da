/*
 * Computes tints, wraps strings in markup, copies template elements and places boxes. The
 * functions keep no state of their own; templates and the scene come from the shared screen state.
 * The functions that place a list of boxes take the size, and mostly the reference position, from
 * the first box, so they expect boxes of equal size. Several of them then move that first box, so
 * a repeated call starts from the new position and can shift the whole group.
 */
#include "ui/framework/layout.h"
#include "ui/framework/colours.h"

#include <algorithm>
#include <utility>

#include "runtime/ui/image.h"
#include "ui/framework/bridge.h"
#include "ui/framework/driver_services.h"
#include "ui/framework/screen_state.h"

namespace seirinki::XdGUI::Layout {
namespace {

/// The brightness of greyed-out buttons and their captions. Captions are brighter, so that they
/// stay readable.
constexpr float kGreyBrightness = 0.55f, kGreyTextBrightness = 0.7f;

rt::Colour grey_tint(bool is_greyed_out, float brightness) {
    return is_greyed_out ? rt::Colour{brightness, brightness, brightness, 1} : rt::Colour{};
}

/// Returns the spacing of the nearest row layout on an object or its ancestors, or 0 if there is
/// none.
float row_spacing(const rt::Object& object) {
    // The search begins at the object itself. Columns and grids on the way up are passed over, so
    // a row further out can still supply the spacing.
    for (const rt::Object* ancestor = &object; ancestor; ancestor = ancestor->parent()) {
        const auto* group = ancestor->get<rt::ui::Arrangement>();
        if (group && group->kind == rt::ui::Arrangement::Kind::row) return group->spacing.x;
    }
    return 0;
}

rt::ui::Image& add_black_image(rt::Object& object) {
    auto& image = object.add<rt::ui::Image>();
    image.fills_with_colour = true;
    image.colour = Bridge::COLOR_HALF_BLACK;
    return image;
}

}  // namespace

rt::Colour GetFontColor(bool isGrayDown) { return grey_tint(isGrayDown, kGreyBrightness); }
rt::Colour GetFontColorLight(bool isGrayDown) {
    constexpr float kLightGreyBrightness = 0.75f;
    return grey_tint(isGrayDown, kLightGreyBrightness);
}
rt::Colour GetFontColorR(bool isRedDown) {
    constexpr rt::Colour kRed{0.8f, 0, 0, 1}, kWhite;
    return isRedDown ? kRed : kWhite;
}
// Only the colour channels are scaled by 0.7, so 0.5 becomes 0.35. The opacity of the argument is
// dropped and the result is opaque.
rt::Colour GetFontGrayColor(const rt::Colour& colour) {
    return {colour.r * kGreyTextBrightness, colour.g * kGreyTextBrightness,
            colour.b * kGreyTextBrightness, 1};
}

rt::Colour Int2Color(int rgb, int a) {
    // The mask keeps the upper bits of `rgb` from mixing with the opacity: 0x102030 with `a` = 255
    // gives 0xFF102030.
    return rt::colour_of_argb(static_cast<std::uint32_t>(a) << 24 |
                              static_cast<std::uint32_t>(rgb & 0xffffff));
}

void CommentAdjust(rt::ui::Text& comment, float y, float space) {
    comment.box().position.y = y;
    comment.line_spacing = space;
    comment.wrap = false;
}

void set_fitting_text(rt::ui::Text& text, std::string content, float size) {
    constexpr float kMinFontSize = 16;
    text.text = std::move(content);
    text.font_size = size;
    // The width is measured after the text and the full size have been set, because it depends on
    // both. A text that is 400 wide at size 40 gets size 20 in a box of 200. At size 24 the result
    // of 12 is raised to 16, so the text can still be too wide. A box without width leaves the
    // size as it is.
    const float available_width = text.box().size().x, width = text.text_size().x;
    if (available_width > 0 && width > available_width)
        text.font_size = std::max(kMinFontSize, size * available_width / width);
}

void SetTextCenteringMode(rt::ui::Text& text) {
    text.align_x = rt::AlignX::centre;
    text.align_y = rt::AlignY::midline;
    text.line_spacing = DEFAULT_LINE_SPACING;
}

std::string SetFSizeCode(std::string_view str, int fontSize) {
    return "<size=" + std::to_string(fontSize) + ">" + std::string(str) + "</size>";
}

std::string SetFColorCode(std::string_view str, std::string_view fontColorHexStr) {
    return "<color=" + std::string(fontColorHexStr) + ">" + std::string(str) + "</color>";
}

std::string SetFSizeColorCode(std::string_view str, int fontSize,
                              std::string_view fontColorHexStr) {
    // The colour tags lie inside the size tags, so that both pairs are nested correctly.
    return SetFSizeCode(SetFColorCode(str, fontColorHexStr), fontSize);
}

std::string SetFSpriteCode(std::string_view str, int spriteIdx) {
    return std::string(str) + "<sprite=" + std::to_string(spriteIdx) + ">";
}

std::string SetFUnderLineCode(std::string_view str) { return "<u>" + std::string(str) + "</u>"; }

void AddDarkBack(GameLib& app, rt::Object& object) {
    add_black_image(object);
    Driver::SetRectTransformWindow(app, object);
}

rt::Object& SetDarkBack(GameLib& app, rt::Object& parent) {
    rt::Object& back = parent.scene().create("DarkBack", &parent);
    back.set_sibling_index(0);
    AddDarkBack(app, back);
    return back;
}

// The result is also null while the state has no templates, so callers have to check it in either
// case.
rt::Object* Create(GameLib& app, std::string_view path) {
    ScreenState& state = screen_state(app);
    const rt::Object* prefab = state.templates ? state.templates->find(path) : nullptr;
    return prefab ? &state.scene->clone(*prefab) : nullptr;
}

std::vector<rt::Object*> make_copies(const Mapper& mapper, std::string_view path, int count,
                                     bool remake) {
    if (remake) {
        // Earlier copies are looked up by name, so the index has to be rebuilt to include them.
        // They are destroyed at once, so that they don't stand beside the new ones.
        mapper.rebuild_index();
        const std::vector<rt::Object*> old_copies = mapper.all(std::string(path) + "(Clone)");
        for (auto copy = old_copies.rbegin(); copy != old_copies.rend(); ++copy)
            (*copy)->destroy_now();
    }
    std::vector<rt::Object*> copies;
    rt::Object* original = mapper.object(path);
    // The list stays empty if the path isn't found, and `Make` then creates no elements.
    if (!original) return copies;
    original->set_active(false);
    for (int i = 0; i < count; ++i) copies.push_back(&rt::ui::clone_beside(*original));
    return copies;
}

void SetAnchorCenter(rt::ui::Box& box, rt::Vec2 size) {
    box.set_anchor({0.5f, 0.5f});
    box.position = {0, 0};
    box.size_offset = size;
}

// Only horizontal values change. The anchors are swapped before they are subtracted from 1, so
// that the minimum stays the smaller one: 0.1 and 0.4 become 0.6 and 0.9. A second call restores
// the box.
void mirror(rt::ui::Box& box) {
    std::swap(box.anchor_min.x, box.anchor_max.x);
    box.anchor_min.x = 1 - box.anchor_min.x;
    box.anchor_max.x = 1 - box.anchor_max.x;
    box.pivot.x = 1 - box.pivot.x;
    box.position.x = -box.position.x;
}

void CenterRows(const std::vector<rt::ui::Box*>& items, const std::vector<int>& rows) {
    if (items.empty()) return;
    // Both values are copied before the loop, which moves the first box as well.
    const rt::Vec2 size = items[0]->size(), middle = items[0]->position;
    auto item = items.begin();
    // The distances of a box from the middle, in boxes.
    float row_offset = static_cast<float>(rows.size() - 1) / 2;
    // With rows {3, 2}, the first row is half a box above the middle with columns at -1, 0 and 1;
    // the second is half a box below it with columns at -0.5 and 0.5. Boxes beyond the sum of
    // `rows` keep their position.
    for (const int count : rows) {
        float column_offset = -static_cast<float>(count - 1) / 2;
        for (int i = 0; i < count && item != items.end(); ++i) {
            (*item)->position = middle + size * rt::Vec2(column_offset, row_offset);
            ++column_offset;
            ++item;
        }
        --row_offset;
    }
}

void CenteringHorizontalOrVertical(rt::Object& object, float margin, int max) {
    const auto* arrangement = object.get<rt::ui::Arrangement>();
    if (!arrangement || arrangement->kind == rt::ui::Arrangement::Kind::grid) return;
    const int axis = arrangement->kind == rt::ui::Arrangement::Kind::row ? 0 : 1;
    // The entries aren't measured, so their length counts only as far as `margin` contains it.
    // Spacing 10, margin 50 and `max` 3 give a shift of 60 * 2 / 2 = 60. Each call shifts the
    // object again.
    const float step = arrangement->spacing[axis] + margin;
    rt::ui::box_of(object).position[axis] -= step * static_cast<float>(max - 1) / 2;
}

void AlignmentTab(const std::vector<rt::ui::Box*>& items, EDir dir) {
    if (items.empty()) return;
    const rt::Vec2 size = items[0]->size_offset, start = items[0]->position;
    for (std::size_t i = 0; i < items.size(); ++i) {
        // The first box stays in place and the other coordinate isn't touched. Vertical lists run
        // downwards: with a height of 40, the third box is 80 below the first.
        const float step = static_cast<float>(i);
        if (dir == EDir::Horizontal) items[i]->position.x = start.x + size.x * step;
        if (dir == EDir::Vertical) items[i]->position.y = start.y - size.y * step;
    }
}

void Centering(const std::vector<rt::ui::Box*>& items, int columns, rt::Vec2 spacing) {
    const int count = static_cast<int>(items.size());
    if (count < 2) return;
    if (columns < 2) columns = count;
    const rt::Vec2 size = items[0]->size(), start = items[0]->position, step = size + spacing;
    // No gap follows the last column, so one spacing is subtracted. Three columns of boxes 100
    // wide with spacing 10 are 320 wide, and their positions are -110, 0 and 110 from the start.
    const float width = step.x * static_cast<float>(columns) - spacing.x;
    for (int i = 0; i < count; ++i) {
        const rt::Vec2 cell(i % columns, i / columns);
        items[i]->position = {start.x + size.x / 2 - width / 2 + step.x * cell.x,
                              start.y - step.y * cell.y};
    }
}

void CenteringH(const std::vector<rt::ui::Box*>& items, float bacePosX, int max) {
    if (items.empty()) return;
    const float step = items[0]->size_offset.x + row_spacing(items[0]->object());
    const std::size_t count =
        max < 0 ? items.size() : std::min(static_cast<std::size_t>(max), items.size());
    // Four boxes with a step of 100 around 0 are placed at -150, -50, 50 and 150. A `max` above
    // the number of boxes is cut to that number.
    const float first = bacePosX - step * (static_cast<float>(count) - 1) / 2;
    for (std::size_t i = 0; i < count; ++i) {
        items[i]->position.x = first + step * static_cast<float>(i);
    }
}

void CenteringH(const std::vector<rt::ui::Box*>& items) {
    // The position is passed by value, so it stays fixed while the other overload moves the first
    // box.
    if (!items.empty()) CenteringH(items, items[0]->position.x);
}

}  // namespace seirinki::XdGUI::Layout
