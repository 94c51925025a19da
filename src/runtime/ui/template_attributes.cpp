/*
 * Translates the tags and attributes of XML screens into components and their settings. For each
 * element, `begin_element` has to come first, because it adds the components that most attributes
 * require. `set_attribute` then looks up a name in a table of small functions, which parse the
 * text and write to a component. It skips the position attributes, since these depend on each
 * other; `place_element` evaluates them together. Invalid input is reported by throwing
 * std::runtime_error.
 */
#include "runtime/ui/template_attributes.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <optional>
#include <span>

#include "runtime/ui/arrange.h"
#include "runtime/ui/field.h"
#include "runtime/ui/group.h"
#include "runtime/ui/scroll.h"
#include "runtime/ui/text.h"

namespace rt::ui {
namespace {

// Declared as not returning, so that functions such as `parse_boolean` can end with this call. The
// message starts with the quoted value; `set_attribute` puts the attribute's name before it.
[[noreturn]] void throw_invalid(const std::string& value, const std::string& problem) {
    throw std::runtime_error("\"" + value + "\" " + problem);
}

// Values

std::vector<std::string> split_words(const std::string& value) {
    // The list starts with one empty word that is filled character by character. A separator only
    // begins a new word if the current one has characters, so "1, 2" gives two words and not
    // three. An empty value gives an empty list.
    std::vector<std::string> words(1);
    for (const char c : value) {
        if (c == ' ' || c == ',') {
            if (!words.back().empty()) words.emplace_back();
        } else {
            words.back() += c;
        }
    }
    // A separator at the end leaves an empty word behind, as does an empty value.
    if (words.back().empty()) words.pop_back();
    return words;
}

float parse_number(const std::string& value) {
    float number = 0;
    const auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), number);
    // `from_chars` stops at the first character that doesn't fit, so the end has to be checked as
    // well: "12px" would otherwise be read as 12. It ignores the locale and accepts neither
    // leading spaces nor a plus sign.
    if (error != std::errc() || end != value.data() + value.size())
        throw_invalid(value, "is no number");
    return number;
}

/// Reads several numbers. A single number is used for all of them.
template <int count>
glm::vec<count, float> parse_numbers(const std::string& value) {
    const std::vector<std::string> words = split_words(value);
    // "4" as four numbers gives (4, 4, 4, 4). Any other count must match exactly; two words for
    // four numbers are an error, and so is an empty value.
    if (words.size() == 1) return glm::vec<count, float>(parse_number(words[0]));
    if (words.size() != count)
        throw_invalid(value, "is no list of " + std::to_string(count) + " numbers");
    glm::vec<count, float> numbers;
    for (int i = 0; i < count; ++i) numbers[i] = parse_number(words[static_cast<std::size_t>(i)]);
    return numbers;
}

bool parse_boolean(const std::string& value) {
    if (value == "yes") return true;
    if (value == "no") return false;
    throw_invalid(value, "is no valid value; expected yes or no");
}

/// Reads a colour in the format "#RRGGBB" or "#RRGGBBAA".
Colour parse_colour(const std::string& value) {
    std::uint32_t bits = 0;
    const char* end = value.data() + value.size();
    // The length is checked before the digits are read, so that "#fff" is rejected and the digits
    // fit into 32 bits. Comparing the end rejects values with other characters among the digits.
    const bool digits = value.starts_with('#') && (value.size() == 7 || value.size() == 9) &&
                        std::from_chars(value.data() + 1, end, bits, 16).ptr == end;
    if (!digits) throw_invalid(value, "is no colour; expected a value like #ffcc00");
    const bool has_opacity = value.size() == 9;
    // Moves the opacity from the lowest to the highest byte: #11223380 becomes 0x80112233. Without
    // an opacity, the highest byte is ff, so #112233 becomes 0xff112233.
    return colour_of_argb(has_opacity ? bits >> 8 | bits << 24 : 0xff000000 | bits);
}

// Components

/// Returns the component that an attribute applies to. Throws std::runtime_error if the element
/// doesn't have it.
template <class T>
T& get_component(Object& object) {
    // An attribute on the wrong element is an error rather than ignored, for example `cell` on a
    // text.
    T* found = object.get<T>();
    if (!found) throw std::runtime_error("this element doesn't support the attribute");
    return *found;
}

/// Returns the component that an attribute applies to, adding it if necessary. Used for attributes
/// that any element can have.
template <class T>
T& get_or_add_component(Object& object) {
    // An existing component is reused, so that several attributes can set up the same one:
    // `opacity` and `solid` on one element share a single `Group`.
    T* found = object.get<T>();
    return found ? *found : object.add<T>();
}

void set_align(Object& object, const std::string& value) {
    Text& text = get_component<Text>(object);
    // The words can come in any order, since each sets only one axis: "right top" and "top right"
    // are the same. An axis that isn't mentioned keeps its alignment, and of two words for the
    // same axis the last one counts.
    for (const std::string& word : split_words(value)) {
        if (word == "left")
            text.align_x = AlignX::left;
        else if (word == "centre")
            text.align_x = AlignX::centre;
        else if (word == "right")
            text.align_x = AlignX::right;
        else if (word == "top")
            text.align_y = AlignY::top;
        else if (word == "middle")
            text.align_y = AlignY::middle;
        else if (word == "bottom")
            text.align_y = AlignY::bottom;
        else if (word == "midline")
            text.align_y = AlignY::midline;
        else if (word == "baseline")
            text.align_y = AlignY::baseline;
        else
            throw_invalid(word, "is no alignment such as left, centre or top");
    }
}

void set_outline(Object& object, const std::string& value) {
    const std::vector<std::string> words = split_words(value);
    if (words.empty()) throw_invalid(value, "is no outline; expected a value like 0.08 #101430");
    GlyphStyle& ink = get_component<Text>(object).glyph_style;
    ink.outline_width = parse_number(words[0]);
    // The colour is optional; without it, the text keeps the outline colour it had.
    if (words.size() > 1) ink.outline_colour = parse_colour(words[1]);
}

void set_shadow(Object& object, const std::string& value) {
    const std::vector<std::string> words = split_words(value);
    // All three parts are required: the horizontal offset, the vertical offset and the colour.
    if (words.size() != 3)
        throw_invalid(value, "is no shadow; expected a value like 0.05 -0.05 #00000080");
    GlyphStyle& ink = get_component<Text>(object).glyph_style;
    ink.shadow_offset = {parse_number(words[0]), parse_number(words[1])};
    ink.shadow_colour = parse_colour(words[2]);
}

void set_colour(Object& object, const std::string& value) {
    // Texts are checked first, so that the colour applies to the glyphs and no image is added to
    // the element.
    if (Text* text = object.get<Text>()) {
        text->colour = parse_colour(value);
        return;
    }
    Image& image = get_or_add_component<Image>(object);
    image.colour = parse_colour(value);
    // Together with `set_sprite`, this makes the order of `colour` and `sprite` irrelevant once a
    // sprite is found: if the sprite is already there, the flag becomes false here, and if it
    // comes later, `set_sprite` clears the flag. A box with only a colour becomes a filled area.
    image.fills_with_colour = !image.sprite;
}

void set_sprite(Object& object, SpritePtr sprite) {
    Image& image = get_or_add_component<Image>(object);
    image.sprite = std::move(sprite);
    image.fills_with_colour = false;
}

/// Sets an element's layer. The camera of a canvas draws only that layer.
void set_layer(Object& object, const std::string& value) {
    const int layer = static_cast<int>(parse_number(value));
    object.set_layer(layer);
    // The mask has one bit per layer, so layer 5 gives 32. The layer must therefore be from 0 to
    // 31. Only a canvas gets a camera from its tag, so for other elements just the layer is set.
    if (Camera* camera = object.get<Camera>()) camera->mask = 1u << layer;
}

void set_horizontal(Object& object, const std::string& value) {
    const bool is_horizontal = parse_boolean(value);
    // One attribute serves two controls. A bar only changes its direction, while a view switches
    // one axis on and the other off, so that it scrolls along exactly one of them.
    if (ScrollBar* bar = object.get<ScrollBar>()) {
        bar->direction = is_horizontal ? ScrollBar::Direction::left_to_right
                                       : ScrollBar::Direction::bottom_to_top;
        return;
    }
    ScrollView& view = get_component<ScrollView>(object);
    view.horizontal = is_horizontal;
    view.vertical = !is_horizontal;
}

/// Sets a link to a component of another element.
template <class Part, class Kind>
void set_link(Object& object, const std::string& path, TemplateReader& reader,
              Handle<Kind> Part::*member) {
    // Looked up before the link is requested, so an element without the component fails
    // immediately. `Part` and `Kind` are deduced from the member: `&ScrollView::content` stands
    // for a `ScrollView` and a `Box`.
    Part& owner = get_component<Part>(object);
    // The callback refers to the component itself, which must stay in place until the reader has
    // called it. The member pointer is copied, because the parameter ends with this function.
    reader.link(object, path,
                [&owner, member](Object& found) { owner.*member = found.get<Kind>(); });
}

using SetAttribute = void (*)(Object&, const std::string&, TemplateReader&);
// An entry of the attribute table. A plain function pointer is enough, because the lambdas in the
// table capture nothing.
struct AttributeSetter {
    std::string_view name;
    SetAttribute set;
};

// clang-format off
#define VALUE [](Object& object, const std::string& value, [[maybe_unused]] TemplateReader& reader)
// Each entry parses its value and writes it to the component it names. Entries with
// `get_component` only work on elements whose tag added that component, while those with
// `get_or_add_component` work on any element. `hidden` is stored inverted, as the active state.
// `handle` exists for two controls: it applies to a slider if the element has one and otherwise to
// a scroll bar, so on any other element the error comes from the missing `ScrollBar`.
const AttributeSetter kAttributes[] = {
    // Any element
    {"hidden", VALUE { object.set_active(!parse_boolean(value)); }},
    {"scale", VALUE { object.set_scale(Vec3(parse_numbers<2>(value), 1)); }},
    {"turn", VALUE { object.set_rotation(quat_of_euler({0, 0, parse_number(value)})); }},
    {"arranged", VALUE { get_component<Box>(object).can_be_arranged = parse_boolean(value); }},
    {"opacity", VALUE { get_or_add_component<Group>(object).opacity = parse_number(value); }},
    {"reacts", VALUE { get_or_add_component<Group>(object).accepts_input = parse_boolean(value); }},
    {"solid", VALUE { get_or_add_component<Group>(object).blocks_pointers = parse_boolean(value); }},
    {"mask", VALUE { get_or_add_component<Mask>(object).inset = parse_numbers<4>(value); }},
    // Pictures
    {"sprite", VALUE { set_sprite(object, reader.sprite(value)); }},
    {"colour", VALUE { set_colour(object, value); }},
    {"sliced", VALUE { get_component<Image>(object).sliced = parse_boolean(value); }},
    {"filled", VALUE { get_component<Image>(object).filled_fraction = parse_number(value); }},
    {"upwards", VALUE { get_component<Image>(object).filled_upwards = parse_boolean(value); }},
    {"target", VALUE { get_component<Graphic>(object).is_hit_target = parse_boolean(value); }},
    {"grip", VALUE { get_component<Graphic>(object).hit_inset = parse_numbers<4>(value); }},
    // Texts
    {"text", VALUE { get_component<Text>(object).text = value; }},
    {"size", VALUE { get_component<Text>(object).font_size = parse_number(value); }},
    {"align", VALUE { set_align(object, value); }},
    {"lines", VALUE { get_component<Text>(object).line_spacing = parse_number(value); }},
    {"wrap", VALUE { get_component<Text>(object).wrap = parse_boolean(value); }},
    {"rich", VALUE { get_component<Text>(object).rich = parse_boolean(value); }},
    {"weight", VALUE { get_component<Text>(object).glyph_style.weight = parse_number(value); }},
    {"outline", VALUE { set_outline(object, value); }},
    {"shadow", VALUE { set_shadow(object, value); }},
    // Rows, columns and grids
    {"spacing", VALUE { get_component<Arrangement>(object).spacing = parse_numbers<2>(value); }},
    {"padding", VALUE { get_component<Arrangement>(object).padding = parse_numbers<4>(value); }},
    {"cell", VALUE { get_component<Arrangement>(object).cell = parse_numbers<2>(value); }},
    {"columns", VALUE { get_component<Arrangement>(object).columns = static_cast<int>(parse_number(value)); }},
    {"pack", VALUE { get_component<Arrangement>(object).align = parse_numbers<2>(value); }},
    {"stretches", VALUE { get_component<Arrangement>(object).stretches_boxes = parse_boolean(value); }},
    {"fits", VALUE { get_component<Arrangement>(object).fits_contents = parse_boolean(value); }},
    {"places", VALUE { get_component<Arrangement>(object).set_enabled(parse_boolean(value)); }},
    // Controls
    {"across", VALUE { set_horizontal(object, value); }},
    {"content", VALUE { set_link(object, value, reader, &ScrollView::content); }},
    {"bar", VALUE { set_link(object, value, reader, &ScrollView::scroll_bar); }},
    {"face", VALUE { set_link(object, value, reader, &Button::state_image); }},
    {"label", VALUE { set_link(object, value, reader, &TextField::label); }},
    {"caret", VALUE { set_link(object, value, reader, &TextField::caret); }},
    {"fill", VALUE { set_link(object, value, reader, &Slider::fill); }},
    {"handle", VALUE { object.get<Slider>() ? set_link(object, value, reader, &Slider::handle) : set_link(object, value, reader, &ScrollBar::handle); }},
    {"low", VALUE { get_component<Slider>(object).min_value = parse_number(value); }},
    {"high", VALUE { get_component<Slider>(object).max_value = parse_number(value); }},
    {"whole", VALUE { get_component<Slider>(object).whole_numbers = parse_boolean(value); }},
    // Canvases
    {"layer", VALUE { set_layer(object, value); }},
    {"reference", VALUE { get_component<Canvas>(object).reference_size = parse_numbers<2>(value); }},
    {"depth", VALUE { get_component<Camera>(object).depth = parse_number(value); }},
};
#undef VALUE
// clang-format on

constexpr std::string_view kPositionAttributes[] = {"name", "x",     "y",   "w",      "h",
                                                    "left", "right", "top", "bottom", "pivot"};

// Adds the camera together with the canvas, since `layer`, `reference` and `depth` look for these
// components later. The near plane can be negative because the projection is orthographic;
// elements up to 1000 units behind the camera's position are still in view.
void add_canvas(Object& object) {
    Camera& camera = object.add<Camera>();
    camera.clear = Camera::Clear::depth;
    camera.orthographic = true;
    camera.near = -1000;
    Canvas& canvas = object.add<Canvas>();
    canvas.camera = camera;
}

/// A control reacts to pointers in its whole box, even if it shows no sprite.
void make_hit_target(Object& object) { object.add<Image>().is_hit_target = true; }

// Handles the tags that `begin_element` doesn't know, so a tag that matches nothing here either is
// an error. The image comes first for all controls; `sprite` and `colour` later find and reuse it.
void add_control(Object& object, const std::string& tag) {
    make_hit_target(object);
    if (tag == "button") {
        object.add<Button>();
    } else if (tag == "bar") {
        object.add<ScrollBar>();
    } else if (tag == "slider") {
        object.add<Slider>();
    } else if (tag == "field") {
        object.add<TextField>();
    } else if (tag == "scroll") {
        // Clips the content to the view's box, which `ScrollView` doesn't do by itself.
        object.add<Mask>();
        object.add<ScrollView>();
    } else {
        throw std::runtime_error("there is no element <" + tag + ">");
    }
}

/// Where an element is placed along one axis.
struct AxisPlacement {
    // Empty if the attribute is missing. This differs from 0: `left` = 0 attaches the element to
    // the left edge, while without `left` and `right` an element with a width is centred.
    std::optional<float> low, high;  ///< distances from the edges of the parent
    std::optional<float> length;
    float shift;  ///< added to the position
};

// Converts distances from the parent's edges into anchors, size and pivot position. It reads the
// box's pivot, which must have its final value by then.
void place_along_axis(Box& box, int axis, const AxisPlacement& placement) {
    const auto& [low, high, length, shift] = placement;
    if (!length) {  // fills the parent except for the distances
        box.anchor_min[axis] = 0;
        box.anchor_max[axis] = 1;
        // With distances 10 and 20 and a pivot of 0.5, the edges are at 10 and -20 from the
        // parent's edges. The size offset is then -30 and the position -5: in a parent of 100, the
        // box is 70 long and its middle is at 45. The shift moves both edges and leaves the size
        // alone.
        const float from = low.value_or(0) + shift, to = -high.value_or(0) + shift;
        box.size_offset[axis] = to - from;
        box.position[axis] = from + (to - from) * box.pivot[axis];
        return;
    }
    const float start_to_pivot = *length * box.pivot[axis];
    // By default, the pivot is in the middle of the parent.
    float anchor = 0.5f, pivot_position = 0;
    // If both distances are given along with a length, `low` takes precedence and `high` has no
    // effect.
    if (low) {
        anchor = 0;
        pivot_position = *low + start_to_pivot;
    } else if (high) {
        anchor = 1;
        // The distance is measured to the far edge of the element: with `high` 20, length 100 and
        // pivot 0.5, the pivot is at -20 - 100 + 50 = -70, so the element ends 20 before the
        // parent's edge.
        pivot_position = -*high - *length + start_to_pivot;
    }
    box.anchor_min[axis] = box.anchor_max[axis] = anchor;
    box.size_offset[axis] = *length;
    box.position[axis] = pivot_position + shift;
}

}  // namespace

void begin_element(Object& object, const std::string& tag, TemplateReader& reader) {
    if (tag == "box" || tag == "screen") return;  // a box without content of its own
    if (tag == "image") {
        object.add<Image>();
    } else if (tag == "text") {
        // Set before the attributes are read, so that `align` can still replace it.
        object.add<Text>(reader.font()).align_y = AlignY::middle;
    } else if (tag == "row") {
        object.add<Arrangement>(Arrangement::Kind::row);
    } else if (tag == "column") {
        object.add<Arrangement>(Arrangement::Kind::column);
    } else if (tag == "grid") {
        object.add<Arrangement>(Arrangement::Kind::grid);
    } else if (tag == "canvas") {
        add_canvas(object);
    } else {
        add_control(object, tag);
    }
}

void set_attribute(Object& object, const std::string& name, const std::string& value,
                   TemplateReader& reader) {
    // These names are valid but have no entry in the table, so they must be filtered out before
    // the search, which would report them as unknown.
    const bool is_position =  // handled by `place_element`
        std::ranges::find(kPositionAttributes, name) != std::end(kPositionAttributes);
    if (is_position) return;
    const auto found = std::ranges::find(kAttributes, name, &AttributeSetter::name);
    if (found == std::end(kAttributes)) {
        throw std::runtime_error("there is no attribute " + name);
    }
    try {
        found->set(object, value, reader);
    } catch (const std::runtime_error& error) {
        // Adds the attribute to the message, for example: size: "big" is no number.
        throw std::runtime_error(name + ": " + error.what());
    }
}

void place_element(Object& object, const TemplateReader::Attributes& attributes) {
    const auto attribute_value = [&](std::string_view name) -> std::optional<float> {
        // Returns the first attribute with the name. A missing one stays distinguishable from 0,
        // which `place_along_axis` relies on.
        const auto found = std::ranges::find(attributes, name, &TemplateReader::Attribute::name);
        if (found == attributes.end()) return std::nullopt;
        return parse_number(found->value);
    };
    Box& box = get_component<Box>(object);
    const auto pivot = std::ranges::find(attributes, "pivot", &TemplateReader::Attribute::name);
    // Must be set before the calls below, which compute the position from the pivot.
    if (pivot != attributes.end()) box.pivot = parse_numbers<2>(pivot->value);
    const auto placement = [&](std::string_view low, std::string_view high, std::string_view length,
                               std::string_view shift) -> AxisPlacement {
        return {attribute_value(low), attribute_value(high), attribute_value(length),
                attribute_value(shift).value_or(0)};
    };
    // An element without any of these attributes fills its parent, because a missing `w` or `h`
    // means stretching. On the vertical axis, `bottom` is the low side, since y points upwards.
    place_along_axis(box, 0, placement("left", "right", "w", "x"));
    place_along_axis(box, 1, placement("bottom", "top", "h", "y"));
}

}  // namespace rt::ui
