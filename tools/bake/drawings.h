#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>

namespace bake {

/// CSS variables for one use of a drawing: name without dashes -> value.
using CssVariables = std::map<std::string, std::string, std::less<>>;

/// A rectangle in whole pixels.
struct Box {
    int x = 0;
    int y = 0;
    int width = 0;
    int height = 0;

    bool contains(int at_x, int at_y) const {
        return at_x >= x && at_y >= y && at_x < x + width && at_y < y + height;
    }
};

/// A library of drawings, which are the `<symbol>` elements of SVG files.
///
/// The drawings contain CSS variables, so that one drawing can be used in many colours. A symbol
/// may `<use>` other symbols and set variables for them in `style`. These also apply to the symbols
/// that those symbols use. `data-scatter` scatters copies of a used drawing over an area, such as
/// stars or trees.
///
/// `--w` and `--h` are the size at which a drawing is shown. A symbol without a viewBox fills this
/// size and calculates its lengths with `calc(a - b)`. The SVG renderer supports neither variables
/// nor `calc`, so `to_svg` replaces them by their values.
class Drawings {
  public:
    /// Reads more drawings. Throws if the file isn't valid SVG.
    void read(const std::filesystem::path& file);

    /// Names a set of CSS variables, so that `<use class="NAME">` can apply it.
    void name_look(const std::string& name, const CssVariables& look) { looks_[name] = look; }

    /// Returns SVG text that shows a drawing in `box`, clipped to the area `clip_area`. Throws if
    /// no drawing has this name.
    std::string to_svg(std::string_view name, CssVariables look, const Box& box,
                       const Box& clip_area) const;

    /// Returns the gradients, filters and styles that all drawings share.
    const std::string& shared_definitions() const { return shared_definitions_; }

  private:
    struct Drawing {
        std::string view_box;  ///< the attribute `viewBox`, or empty
        std::string body;
    };
    std::string replace_variables(std::string_view text, const CssVariables& look) const;
    void check_references(std::string_view drawing) const;
    std::string expand(const Drawing& drawing, const CssVariables& look) const;
    std::string expand_use(std::string_view tag, const CssVariables& look) const;
    const Drawing& find(std::string_view name) const;

    std::map<std::string, Drawing, std::less<>> drawings_;
    std::map<std::string, CssVariables, std::less<>> looks_;
    std::string shared_definitions_;
};

/// Renders SVG text as a PNG file of this size. `includes_half_size` also stores a half-size copy
/// in the file (see `rt::half_size_png`), for images with a higher resolution than most screens.
std::string render_png(const std::string& svg, int width, int height, bool includes_half_size);

}  // namespace bake
