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

[[noreturn]] void complain(std::string_view what, const std::string& value) {
    throw std::runtime_error("\"" + value + "\" is no " + std::string(what));
}

// Values

std::vector<std::string> words_of(const std::string& value) {
    std::vector<std::string> words(1);
    for (const char c : value) {
        if (c == ' ' || c == ',') {
            if (!words.back().empty()) words.emplace_back();
        } else {
            words.back() += c;
        }
    }
    if (words.back().empty()) words.pop_back();
    return words;
}

float number(const std::string& value) {
    float number = 0;
    const auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), number);
    if (error != std::errc() || end != value.data() + value.size()) complain("number", value);
    return number;
}

/// Reads several numbers. A single number is used for all of them.
template <int count>
glm::vec<count, float> numbers(const std::string& value) {
    const std::vector<std::string> words = words_of(value);
    if (words.size() == 1) return glm::vec<count, float>(number(words[0]));
    if (words.size() != count) complain("list of " + std::to_string(count) + " numbers", value);
    glm::vec<count, float> numbers;
    for (int i = 0; i < count; ++i) numbers[i] = number(words[static_cast<std::size_t>(i)]);
    return numbers;
}

bool yes(const std::string& value) {
    if (value == "yes") return true;
    if (value == "no") return false;
    complain("valid value; expected yes or no", value);
}

/// Reads a colour in the format "#RRGGBB" or "#RRGGBBAA".
Colour colour(const std::string& value) {
    std::uint32_t bits = 0;
    const char* end = value.data() + value.size();
    const bool digits = value.starts_with('#') && (value.size() == 7 || value.size() == 9) &&
                        std::from_chars(value.data() + 1, end, bits, 16).ptr == end;
    if (!digits) complain("colour; expected a value like #ffcc00", value);
    return value.size() == 7 ? colour_of_argb(0xff000000 | bits)
                             : colour_of_argb(bits >> 8 | bits << 24);
}

// Components

/// Returns the component that an attribute applies to. Throws std::runtime_error if the element
/// doesn't have it.
template <class T>
T& part(Object& object) {
    T* found = object.get<T>();
    if (!found) throw std::runtime_error("this element doesn't support the attribute");
    return *found;
}

/// Returns the component that an attribute applies to, adding it if necessary. Used for attributes
/// that any element can have.
template <class T>
T& part_or_new(Object& object) {
    T* found = object.get<T>();
    return found ? *found : object.add<T>();
}

void set_align(Object& object, const std::string& value) {
    Text& text = part<Text>(object);
    for (const std::string& word : words_of(value)) {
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
            complain("alignment such as left, centre or top", word);
    }
}

void set_outline(Object& object, const std::string& value) {
    const std::vector<std::string> words = words_of(value);
    if (words.empty()) complain("outline; expected a value like 0.08 #101430", value);
    TextInk& ink = part<Text>(object).ink;
    ink.outline = number(words[0]);
    if (words.size() > 1) ink.outline_colour = colour(words[1]);
}

void set_shadow(Object& object, const std::string& value) {
    const std::vector<std::string> words = words_of(value);
    if (words.size() != 3) complain("shadow; expected a value like 0.05 -0.05 #00000080", value);
    TextInk& ink = part<Text>(object).ink;
    ink.shadow = {number(words[0]), number(words[1])};
    ink.shadow_colour = colour(words[2]);
}

void set_colour(Object& object, const std::string& value) {
    if (Text* text = object.get<Text>()) {
        text->colour = colour(value);
        return;
    }
    Image& image = part_or_new<Image>(object);
    image.colour = colour(value);
    image.plain = !image.sprite;
}

void set_sprite(Object& object, SpritePtr sprite) {
    Image& image = part_or_new<Image>(object);
    image.sprite = std::move(sprite);
    image.plain = false;
}

/// Sets an element's layer. The camera of a canvas draws only that layer.
void set_layer(Object& object, const std::string& value) {
    const int layer = static_cast<int>(number(value));
    object.set_layer(layer);
    if (Camera* camera = object.get<Camera>()) camera->mask = 1u << layer;
}

void set_across(Object& object, const std::string& value) {
    const bool across = yes(value);
    if (ScrollBar* bar = object.get<ScrollBar>()) {
        bar->direction =
            across ? ScrollBar::Direction::left_to_right : ScrollBar::Direction::bottom_to_top;
        return;
    }
    ScrollView& view = part<ScrollView>(object);
    view.horizontal = across;
    view.vertical = !across;
}

/// Sets a link to a component of another element.
template <class Part, class Kind>
void link(Object& object, const std::string& path, TemplateReader& reader,
          Handle<Kind> Part::*member) {
    Part& owner = part<Part>(object);
    reader.link(object, path,
                [&owner, member](Object& found) { owner.*member = found.get<Kind>(); });
}

using Set = void (*)(Object&, const std::string&, TemplateReader&);
struct Known {
    std::string_view name;
    Set set;
};

// clang-format off
#define VALUE [](Object& object, const std::string& value, [[maybe_unused]] TemplateReader& reader)
const Known kAttributes[] = {
    // Any element
    {"hidden", VALUE { object.set_active(!yes(value)); }},
    {"scale", VALUE { object.set_scale(Vec3(numbers<2>(value), 1)); }},
    {"turn", VALUE { object.set_rotation(quat_of_euler({0, 0, number(value)})); }},
    {"arranged", VALUE { part<Box>(object).arranged = yes(value); }},
    {"opacity", VALUE { part_or_new<Group>(object).opacity = number(value); }},
    {"reacts", VALUE { part_or_new<Group>(object).reacts = yes(value); }},
    {"solid", VALUE { part_or_new<Group>(object).solid = yes(value); }},
    {"mask", VALUE { part_or_new<Mask>(object).inset = numbers<4>(value); }},
    // Pictures
    {"sprite", VALUE { set_sprite(object, reader.sprite(value)); }},
    {"colour", VALUE { set_colour(object, value); }},
    {"sliced", VALUE { part<Image>(object).sliced = yes(value); }},
    {"filled", VALUE { part<Image>(object).filled = number(value); }},
    {"upwards", VALUE { part<Image>(object).filled_upwards = yes(value); }},
    {"target", VALUE { part<Graphic>(object).target = yes(value); }},
    {"grip", VALUE { part<Graphic>(object).grip = numbers<4>(value); }},
    // Texts
    {"text", VALUE { part<Text>(object).text = value; }},
    {"size", VALUE { part<Text>(object).font_size = number(value); }},
    {"align", VALUE { set_align(object, value); }},
    {"lines", VALUE { part<Text>(object).line_spacing = number(value); }},
    {"wrap", VALUE { part<Text>(object).wrap = yes(value); }},
    {"rich", VALUE { part<Text>(object).rich = yes(value); }},
    {"weight", VALUE { part<Text>(object).ink.weight = number(value); }},
    {"outline", VALUE { set_outline(object, value); }},
    {"shadow", VALUE { set_shadow(object, value); }},
    // Rows, columns and grids
    {"spacing", VALUE { part<Arrangement>(object).spacing = numbers<2>(value); }},
    {"padding", VALUE { part<Arrangement>(object).padding = numbers<4>(value); }},
    {"cell", VALUE { part<Arrangement>(object).cell = numbers<2>(value); }},
    {"columns", VALUE { part<Arrangement>(object).columns = static_cast<int>(number(value)); }},
    {"pack", VALUE { part<Arrangement>(object).align = numbers<2>(value); }},
    {"stretches", VALUE { part<Arrangement>(object).stretches = yes(value); }},
    {"fits", VALUE { part<Arrangement>(object).fits = yes(value); }},
    {"places", VALUE { part<Arrangement>(object).set_on(yes(value)); }},
    // Controls
    {"across", VALUE { set_across(object, value); }},
    {"content", VALUE { link(object, value, reader, &ScrollView::content); }},
    {"bar", VALUE { link(object, value, reader, &ScrollView::bar); }},
    {"face", VALUE { link(object, value, reader, &Button::face); }},
    {"label", VALUE { link(object, value, reader, &TextField::label); }},
    {"caret", VALUE { link(object, value, reader, &TextField::caret); }},
    {"fill", VALUE { link(object, value, reader, &Slider::fill); }},
    {"handle", VALUE { object.get<Slider>() ? link(object, value, reader, &Slider::handle) : link(object, value, reader, &ScrollBar::handle); }},
    {"low", VALUE { part<Slider>(object).low = number(value); }},
    {"high", VALUE { part<Slider>(object).high = number(value); }},
    {"whole", VALUE { part<Slider>(object).whole = yes(value); }},
    // Canvases
    {"layer", VALUE { set_layer(object, value); }},
    {"reference", VALUE { part<Canvas>(object).reference = numbers<2>(value); }},
    {"depth", VALUE { part<Camera>(object).depth = number(value); }},
};
#undef VALUE
// clang-format on

constexpr std::string_view kPlaces[] = {"name", "x",     "y",   "w",      "h",
                                        "left", "right", "top", "bottom", "pivot"};

void make_canvas(Object& object) {
    Camera& camera = object.add<Camera>();
    camera.clear = Camera::Clear::depth;
    camera.orthographic = true;
    camera.near = -1000;
    Canvas& canvas = object.add<Canvas>();
    canvas.camera = camera;
}

/// A control reacts to pointers in its whole box, even if it shows no sprite.
void make_target(Object& object) { object.add<Image>().target = true; }

}  // namespace

void begin_element(Object& object, const std::string& tag, TemplateReader& reader) {
    if (tag == "box" || tag == "screen") return;
    if (tag == "image") return void(object.add<Image>());
    if (tag == "text") {
        Text& text = object.add<Text>(reader.font());
        text.align_y = AlignY::middle;
        return;
    }
    if (tag == "row") return void(object.add<Arrangement>(Arrangement::Kind::row));
    if (tag == "column") return void(object.add<Arrangement>(Arrangement::Kind::column));
    if (tag == "grid") return void(object.add<Arrangement>(Arrangement::Kind::grid));
    if (tag == "canvas") return make_canvas(object);
    make_target(object);
    if (tag == "button") return void(object.add<Button>());
    if (tag == "bar") return void(object.add<ScrollBar>());
    if (tag == "slider") return void(object.add<Slider>());
    if (tag == "field") return void(object.add<TextField>());
    if (tag == "scroll") {
        object.add<Mask>();
        object.add<ScrollView>();
        return;
    }
    throw std::runtime_error("there is no element <" + tag + ">");
}

void set_attribute(Object& object, const std::string& name, const std::string& value,
                   TemplateReader& reader) {
    if (std::ranges::find(kPlaces, name) != std::end(kPlaces)) return;
    const auto known = std::ranges::find(kAttributes, name, &Known::name);
    if (known == std::end(kAttributes)) {
        throw std::runtime_error("there is no attribute " + name);
    }
    try {
        known->set(object, value, reader);
    } catch (const std::runtime_error& error) {
        throw std::runtime_error(name + ": " + error.what());
    }
}

void place_element(Object& object, const TemplateReader::Attributes& attributes) {
    const auto given = [&](std::string_view name) -> std::optional<float> {
        const auto found = std::ranges::find(attributes, name, &TemplateReader::Attribute::name);
        if (found == attributes.end()) return std::nullopt;
        return number(found->value);
    };
    Box& box = part<Box>(object);
    const auto pivot = std::ranges::find(attributes, "pivot", &TemplateReader::Attribute::name);
    if (pivot != attributes.end()) box.pivot = numbers<2>(pivot->value);
    // Names of the attributes for each axis: distance from the lower edge, distance from the upper
    // edge, length, and the offset that is added to the position.
    constexpr std::string_view kNames[2][4] = {{"left", "right", "w", "x"},
                                               {"bottom", "top", "h", "y"}};
    for (const int side : {0, 1}) {
        const auto low = given(kNames[side][0]), high = given(kNames[side][1]);
        const auto length = given(kNames[side][2]);
        const float shift = given(kNames[side][3]).value_or(0);
        if (!length) {  // fills the parent except for the distances
            box.anchor_min[side] = 0, box.anchor_max[side] = 1;
            const float from = low.value_or(0) + shift, to = -high.value_or(0) + shift;
            box.stored_size[side] = to - from;
            box.position[side] = from + (to - from) * box.pivot[side];
            continue;
        }
        const float anchor = low ? 0.0f : high ? 1.0f : 0.5f;
        const float start = low ? *low : high ? -*high - *length : -*length * box.pivot[side];
        box.anchor_min[side] = box.anchor_max[side] = anchor;
        box.stored_size[side] = *length;
        box.position[side] = start + *length * box.pivot[side] + shift;
    }
}

}  // namespace rt::ui
