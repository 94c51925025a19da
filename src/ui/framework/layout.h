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

/// Copies template elements, places boxes and gives the colours of greyed parts.
namespace seirinki::XdGUI::Layout {

using rt::ui::Mapper;

inline constexpr float DEFAULT_LINE_SPACING = -10;

// Colours

rt::Colour GetFontColor(bool isGrayDown);               ///< grey or white
rt::Colour GetFontGrayColor(const rt::Colour& colour);  ///< a darker shade of the same colour
rt::Colour GetFontColorLight(bool isGrayDown);          ///< nobody calls it yet
rt::Colour GetFontColorR(bool isRedDown);               ///< nobody calls it yet
/// Converts 0xRRGGBB and an opacity from 0 to 255.
rt::Colour Int2Color(int rgb, int a = 255);

// Texts

/// Places a comment vertically and sets its line spacing. Its lines are no longer wrapped and may
/// run past its box.
void CommentAdjust(rt::ui::Text& comment, float y, float space);  ///< nobody calls it yet
void SetTextCenteringMode(rt::ui::Text& text);
/// Writes a text in font size `size`, or smaller (down to 16) if its box is too narrow.
void write_fitting(rt::ui::Text& text, std::string words, float size);
std::string SetFSizeCode(std::string_view str, int fontSize);
/// Nobody calls it yet.
std::string SetFColorCode(std::string_view str, std::string_view fontColorHexStr);
/// Nobody calls it yet.
std::string SetFSizeColorCode(std::string_view str, int fontSize, std::string_view fontColorHexStr);
std::string SetFSpriteCode(std::string_view str, int spriteIdx);  ///< nobody calls it yet
std::string SetFUnderLineCode(std::string_view str);              ///< nobody calls it yet

// Backdrops over the whole screen

/// Covers the screen with a half-transparent black image on `object` itself.
void AddDarkBack(GameLib& app, rt::Object& object);
/// Adds such a backdrop as a new object behind everything else in `parent`.
rt::Object& SetDarkBack(GameLib& app, rt::Object& parent);

// Copies

/// Creates an object from a template, such as "XdGUI/Prefab/TextInputMenu2". Returns null if the
/// template doesn't exist.
rt::Object* Create(GameLib& app, std::string_view path);
/// Copies the element at `path` and binds each copy to a new `T`. With `remake` the copies of an
/// earlier call are removed first.
template <class T>
std::vector<std::unique_ptr<T>> Make(GameLib& app, const Mapper& mapper, std::string_view path,
                                     int count, const std::function<void(T&, int)>& action = {},
                                     bool remake = true);
/// Makes and returns only the copies. The element that was copied is hidden.
std::vector<rt::Object*> make_copies(const Mapper& mapper, std::string_view path, int count,
                                     bool remake);

// Positions. Boxes are placed in the order of the list.

enum class EDir { Horizontal, Vertical };

/// Gives a box a size and centres it in its parent.
void SetAnchorCenter(rt::ui::Box& box, rt::Vec2 size);
/// Moves a box to the mirrored place at the other side of its parent.
void mirror(rt::ui::Box& box);
/// Arranges boxes of one size in centred rows around the position of the first box. `rows` tells
/// how many boxes stand in each row, from the top.
void CenterRows(const std::vector<rt::ui::Box*>& items, const std::vector<int>& rows);
/// Arranges boxes in one row, centred on the position of the first one. Nobody calls it yet.
void CenteringH(const std::vector<rt::ui::Box*>& items);

template <class T>
std::vector<std::unique_ptr<T>> Make(GameLib& app, const Mapper& mapper, std::string_view path,
                                     int count, const std::function<void(T&, int)>& action,
                                     bool remake) {
    std::vector<std::unique_ptr<T>> made;
    for (rt::Object* copy : make_copies(mapper, path, count, remake)) {
        made.push_back(std::make_unique<T>(app));
        made.back()->Initialize(Mapper(*copy));
        if (action) action(*made.back(), static_cast<int>(made.size()) - 1);
    }
    return made;
}

// Nobody calls these yet; each says what it is for.

/// Moves a row or column back by half the length of `max` entries, so that it stays centred.
void CenteringHorizontalOrVertical(rt::Object& object, float margin, int max);
/// Places boxes edge to edge, one after the other, beginning with the first.
void AlignmentTab(const std::vector<rt::ui::Box*>& items, EDir dir);
/// Arranges boxes in rows of `columns`, each centred on the position of the first box.
void Centering(const std::vector<rt::ui::Box*>& items, int columns, rt::Vec2 spacing);
/// Arranges the first `max` boxes, or all with -1, in one row. It is centred on `bacePosX` and
/// spaced like the row that contains the boxes.
void CenteringH(const std::vector<rt::ui::Box*>& items, float bacePosX, int max = -1);

}  // namespace seirinki::XdGUI::Layout
