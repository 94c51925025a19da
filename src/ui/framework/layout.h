#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "runtime/ui/arrange.h"
#include "runtime/ui/binder.h"
#include "runtime/ui/text.h"

namespace seirinki {
struct GameLib;
}

/// Functions that copy template elements, position boxes and return the colours of greyed-out
/// elements.
namespace seirinki::XdGUI::Layout {

using rt::ui::Mapper;

inline constexpr float DEFAULT_LINE_SPACING = -10;

// Colours

rt::Colour GetFontColor(bool isGrayDown);               ///< grey or white
rt::Colour GetFontGrayColor(const rt::Colour& colour);  ///< a darker shade of the same colour
rt::Colour GetFontColorLight(bool isGrayDown);          ///< not called yet
rt::Colour GetFontColorR(bool isRedDown);               ///< not called yet
/// Returns the colour for 0xRRGGBB and an opacity from 0 to 255.
rt::Colour Int2Color(int rgb, int a = 255);

// Texts

/// Sets the vertical position and the line spacing of a text. Its lines are no longer wrapped and
/// may extend beyond its box.
void CommentAdjust(rt::ui::Text& comment, float y, float space);  ///< not called yet
void SetTextCenteringMode(rt::ui::Text& text);
/// Writes a text in font size `size`, or in a smaller size (at least 16) if its box is too narrow.
void set_fitting_text(rt::ui::Text& text, std::string content, float size);
std::string SetFSizeCode(std::string_view str, int fontSize);
/// Not called yet.
std::string SetFColorCode(std::string_view str, std::string_view fontColorHexStr);
/// Not called yet.
std::string SetFSizeColorCode(std::string_view str, int fontSize, std::string_view fontColorHexStr);
std::string SetFSpriteCode(std::string_view str, int spriteIdx);  ///< not called yet
std::string SetFUnderLineCode(std::string_view str);              ///< not called yet

// Backdrops over the whole screen

/// Adds a half-transparent black image to `object` and makes the object cover the whole screen.
void AddDarkBack(GameLib& app, rt::Object& object);
/// Like `AddDarkBack`, but uses a new object behind everything else in `parent`.
rt::Object& SetDarkBack(GameLib& app, rt::Object& parent);

// Copies

/// Creates an object from a template, such as "XdGUI/Prefab/TextInputMenu2". Returns null if the
/// template doesn't exist.
rt::Object* Create(GameLib& app, std::string_view path);
/// Makes `count` copies of the element at `path` and binds each copy to a new `T`. With `remake`,
/// the copies from an earlier call are removed first.
template <class T>
std::vector<std::unique_ptr<T>> Make(GameLib& app, const Mapper& mapper, std::string_view path,
                                     int count, const std::function<void(T&, int)>& action = {},
                                     bool remake = true);
/// Makes and returns the copies without binding them. The original element is hidden.
std::vector<rt::Object*> make_copies(const Mapper& mapper, std::string_view path, int count,
                                     bool remake = true);

// Positions. Boxes are placed in the order of the list.

enum class EDir { Horizontal, Vertical };

/// Gives a box a size and centres it in its parent.
void SetAnchorCenter(rt::ui::Box& box, rt::Vec2 size);
/// Moves a box to the mirrored position on the other side of its parent.
void mirror(rt::ui::Box& box);
/// Arranges boxes of equal size in centred rows around the position of the first box. `rows`
/// contains the number of boxes in each row, from top to bottom.
void CenterRows(const std::vector<rt::ui::Box*>& items, const std::vector<int>& rows);
/// Arranges boxes in one row, centred on the position of the first one. Not called yet.
void CenteringH(const std::vector<rt::ui::Box*>& items);

template <class T>
std::vector<std::unique_ptr<T>> Make(GameLib& app, const Mapper& mapper, std::string_view path,
                                     int count, const std::function<void(T&, int)>& action,
                                     bool remake) {
    std::vector<std::unique_ptr<T>> elements;
    for (rt::Object* copy : make_copies(mapper, path, count, remake)) {
        elements.push_back(std::make_unique<T>(app));
        elements.back()->Initialize(Mapper(*copy));
        if (action) action(*elements.back(), static_cast<int>(elements.size()) - 1);
    }
    return elements;
}

// Not called yet.

/// Moves a row or column back by half the length of `max` entries, so that it stays centred.
void CenteringHorizontalOrVertical(rt::Object& object, float margin, int max);
/// Places boxes edge to edge, starting at the position of the first box.
void AlignmentTab(const std::vector<rt::ui::Box*>& items, EDir dir);
/// Arranges boxes in rows of `columns` boxes, or in a single row if `columns` is below 2. Full rows
/// are centred on the position of the first box; a shorter last row starts at the left.
void Centering(const std::vector<rt::ui::Box*>& items, int columns, rt::Vec2 spacing);
/// Arranges the first `max` boxes, or all boxes with -1, in one row centred on `bacePosX`. The
/// spacing is that of the row layout that contains the boxes.
void CenteringH(const std::vector<rt::ui::Box*>& items, float bacePosX, int max = -1);

}  // namespace seirinki::XdGUI::Layout
