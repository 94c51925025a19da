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

/// Copies of template elements, where they go, and the colours of what is grey.
namespace seirinki::XdGUI::Layout {

using rt::ui::Mapper;

inline constexpr float DEFAULT_LINE_SPACING = -10;

// Colours

rt::Colour GetFontColor(bool isGrayDown);               ///< grey or white
rt::Colour GetFontGrayColor(const rt::Colour& colour);  ///< a darker shade of its own
rt::Colour GetFontColorLight(bool isGrayDown);          ///< nobody calls it yet
rt::Colour GetFontColorR(bool isRedDown);               ///< nobody calls it yet
/// 0xRRGGBB and an opacity from 0 to 255.
rt::Colour Int2Color(int rgb, int a = 255);

// Texts

/// Places a comment and lets it run past its box.
void CommentAdjust(rt::ui::Text& comment, float y, float space);  ///< nobody calls it yet
void SetTextCenteringMode(rt::ui::Text& text);
/// Writes a text as large as its place allows: from `size` down to the smallest letters.
void write_fitting(rt::ui::Text& text, std::string words, float size);
std::string SetFSizeCode(std::string_view str, int fontSize);
/// Nobody calls it yet.
std::string SetFColorCode(std::string_view str, std::string_view fontColorHexStr);
/// Nobody calls it yet.
std::string SetFSizeColorCode(std::string_view str, int fontSize, std::string_view fontColorHexStr);
std::string SetFSpriteCode(std::string_view str, int spriteIdx);  ///< nobody calls it yet
std::string SetFUnderLineCode(std::string_view str);              ///< nobody calls it yet

// Backdrops over the whole screen

/// Gives an object a half black image of its own.
void AddDarkBack(GameLib& app, rt::Object& object);
/// Puts one behind everything in an object.
rt::Object& SetDarkBack(GameLib& app, rt::Object& parent);

// Copies

/// A new object from the template of this name, as "XdGUI/Prefab/TextInputMenu2"; or none.
rt::Object* Create(GameLib& app, std::string_view path);
/// Copies the element at `path` and binds each copy to a new `T`. With `remake` the copies of an
/// earlier call go first.
template <class T>
std::vector<std::unique_ptr<T>> Make(GameLib& app, const Mapper& mapper, std::string_view path,
                                     int count, const std::function<void(T&, int)>& action = {},
                                     bool remake = true);
/// The copies alone, without the template, which is hidden.
std::vector<rt::Object*> make_copies(const Mapper& mapper, std::string_view path, int count,
                                     bool remake);

// Places. Lists of boxes, in order.

enum class EDir { Horizontal, Vertical };

/// Puts a box of a size into the middle of its parent.
void SetAnchorCenter(rt::ui::Box& box, rt::Vec2 size);
/// To the same place at the other side of what holds it.
void mirror(rt::ui::Box& box);
/// Boxes of one size in rows, each centred, around the place where the first box lies; `rows` says
/// how many stand in each, from the top.
void CenterRows(const std::vector<rt::ui::Box*>& items, const std::vector<int>& rows);
/// The same, centred on where the first item is. Nobody calls it yet.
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

/// Moves a row or column back by half of what `max` entries take up, so that it stays centred.
void CenteringHorizontalOrVertical(rt::Object& object, float margin, int max);
/// One after the other from the first, edge to edge.
void AlignmentTab(const std::vector<rt::ui::Box*>& items, EDir dir);
/// In rows of `columns`, each centred on where the first item was.
void Centering(const std::vector<rt::ui::Box*>& items, int columns, rt::Vec2 spacing);
/// The first `max`, or all, in one row centred on a place and spaced like the row in which they
/// are.
void CenteringH(const std::vector<rt::ui::Box*>& items, float bacePosX, int max = -1);

}  // namespace seirinki::XdGUI::Layout
