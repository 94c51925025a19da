#include "bake/drawings.h"

#include <cairo.h>
#include <librsvg/rsvg.h>
#include <zlib.h>

#include <algorithm>
#include <cstdint>
#include <memory>
#include <optional>
#include <random>
#include <sstream>
#include <stdexcept>

#include "bake/baker.h"
#include "runtime/image.h"

namespace bake {
namespace {

/// Returns the text between the first `open` and the next `close`, and removes everything up to
/// there from `text`. Returns nothing if `text` doesn't contain `open`.
std::optional<std::string_view> take_between(std::string_view& text, std::string_view open,
                                             std::string_view close) {
    const std::size_t opening = text.find(open);
    if (opening == text.npos) return std::nullopt;
    const std::size_t start = opening + open.size();
    const std::size_t end = text.find(close, start);
    if (end == text.npos) throw std::runtime_error(std::string(open) + " is never closed");
    const std::string_view inside = text.substr(start, end - start);
    text.remove_prefix(end + close.size());
    return inside;
}

/// Returns the value of an attribute in a tag, or `fallback` if it is missing.
std::string attribute(std::string_view tag, const std::string& name, const char* fallback = "") {
    return std::string(take_between(tag, ' ' + name + "=\"", "\"").value_or(fallback));
}

std::string_view trim(std::string_view text) {
    const std::size_t first = text.find_first_not_of(" \n");
    if (first == text.npos) return {};
    return text.substr(first, text.find_last_not_of(" \n") - first + 1);
}

/// Returns `look` with the variables that a `style` attribute sets.
CssVariables with_style(CssVariables look, std::string_view style) {
    while (!style.empty()) {
        const std::size_t end = std::min(style.find(';'), style.size());
        const std::string_view entry = trim(style.substr(0, end));
        const std::size_t colon = entry.find(':');
        if (entry.starts_with("--") && colon != entry.npos) {
            look[std::string(entry.substr(2, colon - 2))] = trim(entry.substr(colon + 1));
        }
        style.remove_prefix(std::min(end + 1, style.size()));
    }
    return look;
}

/// Returns the position of the parenthesis that closes the one in front of `text`.
std::size_t closing_parenthesis(std::string_view text) {
    int depth = 1;
    for (std::size_t at = 0; at < text.size(); ++at) {
        if (text[at] == '(') ++depth;
        if (text[at] == ')' && --depth == 0) return at;
    }
    throw std::runtime_error("var( is never closed");
}

/// Replaces every `calc(a + b)` and `calc(a - b)` by its result.
std::string replace_calc(std::string text) {
    constexpr std::string_view kCalc = "calc(";
    for (std::size_t at; (at = text.find(kCalc)) != text.npos;) {
        const std::size_t end = text.find(')', at), sum_start = at + kCalc.size();
        std::istringstream words(text.substr(sum_start, end - sum_start));
        double a = 0, b = 0;
        std::string sign;
        if (end == text.npos || !(words >> a >> sign >> b) || (sign != "+" && sign != "-")) {
            throw std::runtime_error(
                "expected \"calc(A + B)\" or \"calc(A - B)\" with numbers, not " +
                text.substr(at, end - at + 1));
        }
        std::ostringstream result;
        result << (sign == "+" ? a + b : a - b);
        text.replace(at, end - at + 1, result.str());
    }
    return text;
}

/// Returns copies of a drawing scattered over an area, with the lower ones in front. `options` has
/// the form `COUNT WIDTH HEIGHT SEED SMALLEST LARGEST`; small copies are more frequent.
std::string scatter_copies(const std::string& drawing, const std::string& options) {
    std::istringstream words(options);
    int count = 0, width = 0, height = 0, seed = 0;
    double smallest = 1, largest = 1;
    words >> count >> width >> height >> seed >> smallest >> largest;
    std::minstd_rand random(seed);
    const auto random_fraction = [&] { return double(random() % 1000) / 1000; };
    std::ostringstream out;
    for (int i = 0; i < count; ++i) {
        const double size = random_fraction();
        out << "<g transform=\"translate(" << random_fraction() * width << ' '
            << (i + random_fraction()) * height / count << ") scale("
            << smallest + (largest - smallest) * size * size * size << ")\">" << drawing << "</g>";
    }
    return out.str();
}

using SvgHandle = std::unique_ptr<RsvgHandle, decltype(&g_object_unref)>;

SvgHandle parse_svg(const std::string& svg) {
    GError* error = nullptr;
    const auto* bytes = reinterpret_cast<const guint8*>(svg.data());
    SvgHandle picture(rsvg_handle_new_from_data(bytes, svg.size(), &error), g_object_unref);
    if (picture) return picture;
    const std::string why = error->message;
    g_error_free(error);
    throw std::runtime_error(why);
}

}  // namespace

void Drawings::read(const std::filesystem::path& file) {
    const std::string text = read_file(file);
    try {
        parse_svg(text);
    } catch (const std::exception& error) {
        throw std::runtime_error(file.string() + ": " + error.what());
    }
    std::string_view definitions = text, symbols = text;
    shared_definitions_ += take_between(definitions, "<defs>", "</defs>").value_or("");
    while (const auto tag = take_between(symbols, "<symbol", ">")) {
        const std::string name = attribute(*tag, "id");
        const auto [entry, is_new] = drawings_.try_emplace(name);
        if (!is_new) {
            throw std::runtime_error(file.string() + ": the name " + name +
                                     " is already used by another drawing of the same sheet");
        }
        Drawing& drawing = entry->second;
        drawing.view_box = attribute(*tag, "viewBox");
        if (tag->ends_with('/')) continue;  // an empty drawing
        drawing.body = symbols.substr(0, symbols.find("</symbol>"));
    }
}

const Drawings::Drawing& Drawings::find(std::string_view name) const {
    const auto found = drawings_.find(name);
    if (found == drawings_.end())
        throw std::runtime_error("there is no drawing " + std::string(name));
    return found->second;
}

std::string Drawings::to_svg(std::string_view name, CssVariables look, const Box& box,
                             const Box& clip_area) const {
    look["w"] = std::to_string(box.width);
    look["h"] = std::to_string(box.height);
    const auto attributes = [](int x, int y, const Box& size) {
        return " x=\"" + std::to_string(x) + "\" y=\"" + std::to_string(y) + "\" width=\"" +
               std::to_string(size.width) + "\" height=\"" + std::to_string(size.height) + '"';
    };
    const Drawing& drawing = find(name);
    const std::string view =
        drawing.view_box.empty() ? "0 0 " + look["w"] + ' ' + look["h"] : drawing.view_box;
    const std::string content = expand(drawing, look);
    check_references(content);
    // The outer element clips the drawing, the inner one places it.
    return "<svg" + attributes(clip_area.x, clip_area.y, clip_area) + "><svg" +
           attributes(box.x - clip_area.x, box.y - clip_area.y, box) +
           " overflow=\"visible\" viewBox=\"" + view + "\">" + content + "</svg></svg>\n";
}

/// Throws if a drawing uses a gradient or similar definition that only another drawing contains,
/// because the renderer would silently ignore it.
void Drawings::check_references(std::string_view drawing) const {
    std::string_view rest = drawing;
    while (const auto name = take_between(rest, "url(#", ")")) {
        const std::string definition = "id=\"" + std::string(*name) + '"';
        if (drawing.find(definition) == drawing.npos &&
            shared_definitions_.find(definition) == shared_definitions_.npos)
            throw std::runtime_error(
                "#" + std::string(*name) +
                " is defined neither in this drawing nor in the <defs> of its sheet");
    }
}

/// Replaces every `var(--name, default)`. The default may contain further variables.
std::string Drawings::replace_variables(std::string_view text, const CssVariables& look) const {
    constexpr std::string_view kVariable = "var(--";
    std::string out;
    for (std::size_t start; (start = text.find(kVariable)) != text.npos;) {
        out += text.substr(0, start);
        text.remove_prefix(start + kVariable.size());
        const std::size_t end = closing_parenthesis(text);
        const std::string_view inside = text.substr(0, end);
        text.remove_prefix(end + 1);
        const std::size_t comma = inside.find(',');
        const auto value = look.find(trim(inside.substr(0, comma)));
        if (value != look.end()) {
            out += value->second;
        } else if (comma != inside.npos) {
            out += replace_variables(trim(inside.substr(comma + 1)), look);
        } else {
            throw std::runtime_error("the variable --" + std::string(inside) + " has no value");
        }
    }
    return out.append(text);
}

std::string Drawings::expand(const Drawing& drawing, const CssVariables& look) const {
    const std::string text = replace_calc(replace_variables(drawing.body, look));
    std::string_view rest = text;
    std::string out;
    for (std::size_t start; (start = rest.find("<use ")) != rest.npos;) {
        out += rest.substr(0, start);
        rest.remove_prefix(start);
        out += expand_use(*take_between(rest, "<use", "/>"), look);
    }
    return out.append(rest);
}

/// Replaces a `<use>` by a group, which is scaled if the tag sets a size.
std::string Drawings::expand_use(std::string_view tag, const CssVariables& look) const {
    const Drawing& drawing = find(attribute(tag, "href").substr(1));  // without the "#"
    const std::string width = attribute(tag, "width");
    std::string out = "<g opacity=\"" + attribute(tag, "opacity", "1") + "\" transform=\"" +
                      attribute(tag, "transform") + " translate(" + attribute(tag, "x", "0") + ' ' +
                      attribute(tag, "y", "0") + ")\">";
    if (!width.empty()) {
        out += "<svg width=\"" + width + "\" height=\"" + attribute(tag, "height", width.c_str()) +
               "\" overflow=\"" + attribute(tag, "overflow", "visible") + "\" viewBox=\"" +
               drawing.view_box + "\">";
    }
    CssVariables inner = look;
    if (const auto named = looks_.find(attribute(tag, "class")); named != looks_.end()) {
        for (const auto& [name, value] : named->second) inner[name] = value;
    }
    const std::string content = expand(drawing, with_style(inner, attribute(tag, "style")));
    const std::string scatter = attribute(tag, "data-scatter");
    out += scatter.empty() ? content : scatter_copies(content, scatter);
    return out + (width.empty() ? "</g>" : "</svg></g>");
}

namespace {

using Surface = std::unique_ptr<cairo_surface_t, decltype(&cairo_surface_destroy)>;

Surface make_surface(int width, int height) {
    return {cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height), cairo_surface_destroy};
}

/// Returns the image at half its size: each pixel is the mean of four.
Surface half_size(cairo_surface_t* whole) {
    Surface half = make_surface(cairo_image_surface_get_width(whole) / 2,
                                cairo_image_surface_get_height(whole) / 2);
    cairo_surface_flush(whole);
    constexpr int kChannels = 4;  // with one byte each
    const unsigned char* from = cairo_image_surface_get_data(whole);
    unsigned char* to = cairo_image_surface_get_data(half.get());
    const int from_row = cairo_image_surface_get_stride(whole);
    const int to_row = cairo_image_surface_get_stride(half.get());
    for (int y = 0; y < cairo_image_surface_get_height(half.get()); ++y) {
        for (int i = 0; i < cairo_image_surface_get_width(half.get()) * kChannels; ++i) {
            const int x = i / kChannels, channel = i % kChannels;
            const unsigned char* first = from + 2 * y * from_row + 2 * x * kChannels + channel;
            const int sum =
                first[0] + first[kChannels] + first[from_row] + first[from_row + kChannels];
            to[y * to_row + i] = static_cast<unsigned char>((sum + 2) / 4);  // rounded
        }
    }
    cairo_surface_mark_dirty(half.get());
    return half;
}

std::string big_endian(std::uint32_t number) {
    std::string bytes;
    for (int shift = 24; shift >= 0; shift -= 8) bytes += static_cast<char>(number >> shift & 0xff);
    return bytes;
}

/// Returns a chunk of a PNG file: its length, name, content and checksum.
std::string chunk(const std::string& name, const std::string& content) {
    const std::string named = name + content;
    const uLong sum = crc32(0, reinterpret_cast<const Bytef*>(named.data()), named.size());
    return big_endian(static_cast<std::uint32_t>(content.size())) + named +
           big_endian(static_cast<std::uint32_t>(sum));
}

/// Returns the pixels of an image as a PNG contains them before compression, without row filters.
std::string png_rows(cairo_surface_t* surface) {
    cairo_surface_flush(surface);
    const int width = cairo_image_surface_get_width(surface);
    const int height = cairo_image_surface_get_height(surface);
    // Each row has a byte for the type of its filter, then four for each pixel.
    std::string rows(static_cast<std::size_t>(height) * (1 + 4 * static_cast<std::size_t>(width)),
                     '\0');
    char* to = rows.data();
    for (int y = 0; y < height; ++y) {
        const unsigned char* pixel =
            cairo_image_surface_get_data(surface) +
            static_cast<std::ptrdiff_t>(y) * cairo_image_surface_get_stride(surface);
        ++to;  // filter type 0: none
        for (int x = 0; x < width; ++x, pixel += 4, to += 4) {
            const int opacity = pixel[3];
            if (opacity == 0) continue;
            // Cairo stores blue, green and red multiplied by the opacity. A PNG contains red, green
            // and blue without that.
            for (int channel = 0; channel < 3; ++channel)
                to[channel] = static_cast<char>((pixel[2 - channel] * 255 + opacity / 2) / opacity);
            to[3] = static_cast<char>(opacity);
        }
    }
    return rows;
}

std::string compressed(const std::string& bytes) {
    constexpr int kCompressionLevel = 4;
    uLongf size = compressBound(bytes.size());
    std::string packed(size, '\0');
    if (compress2(reinterpret_cast<Bytef*>(packed.data()), &size,
                  reinterpret_cast<const Bytef*>(bytes.data()), bytes.size(),
                  kCompressionLevel) != Z_OK)
        throw std::runtime_error("cannot write a PNG");
    packed.resize(size);
    return packed;
}

/// Encodes an image as a PNG without row filters. For drawings this is smaller than a usual PNG,
/// and the game loads it twice as fast.
std::string png_of(cairo_surface_t* surface) {
    const int width = cairo_image_surface_get_width(surface);
    const int height = cairo_image_surface_get_height(surface);
    const std::string format{'\x08', '\x06', '\0', '\0', '\0'};  // 8 bits per channel, RGBA
    return "\x89PNG\r\n\x1a\n" +
           chunk("IHDR", big_endian(static_cast<std::uint32_t>(width)) +
                             big_endian(static_cast<std::uint32_t>(height)) + format) +
           chunk("IDAT", compressed(png_rows(surface))) + chunk("IEND", "");
}

}  // namespace

std::string render_png(const std::string& svg, int width, int height, bool includes_half_size) {
    const SvgHandle picture = parse_svg(svg);
    const Surface surface = make_surface(width, height);
    const std::unique_ptr<cairo_t, decltype(&cairo_destroy)> cairo(cairo_create(surface.get()),
                                                                   cairo_destroy);
    const RsvgRectangle whole{0, 0, double(width), double(height)};
    GError* error = nullptr;
    if (!rsvg_handle_render_document(picture.get(), cairo.get(), &whole, &error)) {
        const std::string why = error->message;
        g_error_free(error);
        throw std::runtime_error(why);
    }
    // Length of the PNG signature and the header chunk. Further chunks may follow.
    constexpr std::size_t kHeaderSize = 33;
    std::string png = png_of(surface.get());
    if (includes_half_size && width % 2 == 0 && height % 2 == 0)
        png.insert(kHeaderSize,
                   chunk(rt::kHalfSizeChunkName, png_of(half_size(surface.get()).get())));
    return png;
}

}  // namespace bake
