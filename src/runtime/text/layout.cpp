#include "runtime/text/layout.h"

#include <algorithm>
#include <charconv>
#include <optional>
#include <span>
#include <string_view>

#include "runtime/text/utf8.h"

namespace rt {
namespace {

/// A character and the tags that apply to it. Images are also stored as characters.
struct Character {
    char32_t code_point = 0;
    int image_index = -1;
    float size = 0;
    std::int32_t colour = -1;
    bool underlined = false;
    float advance = 0;
    const Glyph* glyph = nullptr;
};

/// The tags that are currently open. A closing tag ends the most recent tag of the same kind, even
/// if other tags were opened after it.
struct Tags {
    std::vector<float> sizes;
    std::vector<std::int32_t> colours;
    int underlines = 0;
};

int parse_integer(std::string_view text, int base = 10) {
    int number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number, base);
    return number;
}

template <class T>
void close_tag(std::vector<T>& open) {
    if (!open.empty()) open.pop_back();
}

/// Removes a tag from the start of the text and applies it to `tags` or `image_index`. Returns
/// false if there is no valid tag; the text is then treated as normal characters.
bool take_tag(std::string_view& text, Tags& tags, int& image_index) {
    const std::size_t end = text.find('>');
    if (text[0] != '<' || end == text.npos) return false;
    const std::string_view tag = text.substr(1, end - 1);
    const auto value = [&](std::string_view name) {
        return tag.starts_with(name) ? tag.substr(name.size()) : std::string_view();
    };
    if (!value("size=").empty()) {
        tags.sizes.push_back(static_cast<float>(parse_integer(value("size="))));
    } else if (!value("color=").empty()) {
        std::string_view digits = value("color=");
        if (digits[0] == '#') digits.remove_prefix(1);
        tags.colours.push_back(parse_integer(digits.substr(0, 6), 16));
    } else if (!value("sprite=").empty()) {
        image_index = parse_integer(value("sprite="));
    } else if (tag == "u") {
        ++tags.underlines;
    } else if (tag == "/size") {
        close_tag(tags.sizes);
    } else if (tag == "/color") {
        close_tag(tags.colours);
    } else if (tag == "/u") {
        tags.underlines = std::max(0, tags.underlines - 1);
    } else {
        return false;
    }
    text.remove_prefix(end + 1);
    return true;
}

std::vector<Character> parse_characters(const Font& font, const StyledText& styled_text) {
    std::vector<Character> characters;
    characters.reserve(styled_text.text.size());
    Tags tags;
    std::string_view rest = styled_text.text;
    while (!rest.empty()) {
        Character c;
        const bool took_tag = styled_text.rich && take_tag(rest, tags, c.image_index);
        const bool is_image = c.image_index >= 0;
        if (took_tag && !is_image) continue;  // the tag only changes the text after it
        c.size = tags.sizes.empty() ? styled_text.font_size : tags.sizes.back();
        c.colour = tags.colours.empty() ? -1 : tags.colours.back();
        c.underlined = tags.underlines > 0;
        if (is_image) {
            c.advance = c.size;
        } else {
            c.code_point = next_character(rest);
            c.glyph = font.find(c.code_point);
            if (!c.glyph && c.code_point != '\n') continue;
            c.advance = c.glyph ? c.glyph->advance * c.size / Font::kLineHeight : 0;
        }
        characters.push_back(c);
    }
    return characters;
}

bool is_one_of(std::u32string_view letters, char32_t c) { return letters.find(c) != letters.npos; }

/// Whether a character is a punctuation mark that may extend past the edge of the text, so that it
/// doesn't start a new line.
bool is_hanging_punctuation(char32_t c) {
    return is_one_of(U"、。，．・！？）」』】〉》ー…々,.!?)", c);
}

bool is_opening_bracket(char32_t c) { return is_one_of(U"（「『【〈《", c); }
bool is_closing_bracket(char32_t c) { return is_one_of(U"）」』】〉》", c); }

/// Whether a line break between two characters is forbidden. Small kana stay with the character
/// before them, opening brackets with the one after them.
bool must_stay_together(char32_t before, char32_t after) {
    return is_opening_bracket(before) || is_one_of(U"ぁぃぅぇぉっゃゅょァィゥェォッャュョ", after);
}

/// Whether a character is part of a word that must not be broken: all visible ASCII characters,
/// full-width letters and digits, ＋ and ％.
bool is_word_character(char32_t c) {
    const auto within = [&](char32_t first, char32_t last) { return c >= first && c <= last; };
    return within(U'!', U'~') || within(U'０', U'９') || within(U'Ａ', U'Ｚ') ||
           within(U'ａ', U'ｚ') || c == U'＋' || c == U'％';
}

using Line = std::span<const Character>;

float width_of(Line line) {
    float width = 0;
    for (const Character& c : line) width += c.advance;
    return width;
}

/// Returns the end of a line that starts at `first` and is at most `max_width` wide.
std::size_t line_end(Line all, std::size_t first, float max_width) {
    float width = 0;
    std::size_t word = first;  // start of the current word, where the line can be broken
    for (std::size_t i = first; i < all.size(); ++i) {
        const char32_t code_point = all[i].code_point;
        if (code_point == '\n') return i;
        width += all[i].advance;
        if (width > max_width && i > first && !is_hanging_punctuation(code_point)) {
            std::size_t end = is_word_character(code_point) && word > first ? word : i;
            while (end > first + 1 &&
                   must_stay_together(all[end - 1].code_point, all[end].code_point))
                --end;
            return end;
        }
        if (!is_word_character(code_point)) word = i + 1;
    }
    return all.size();
}

bool is_hiragana(char32_t c) { return c >= U'ぁ' && c <= U'ん'; }

/// Whether a phrase ends between two characters, where a reader would pause: at a punctuation mark
/// or bracket, or after a hiragana if the next character isn't one. "お" and "ご" belong to the
/// word after them, so they don't end a phrase.
bool is_phrase_end(char32_t before, char32_t after) {
    if (is_hanging_punctuation(after)) return false;
    if (is_opening_bracket(after)) return !is_opening_bracket(before);
    if (is_closing_bracket(before)) return !is_hiragana(after);
    if (is_hanging_punctuation(before)) return before != U'ー' && before != U'…';
    const bool is_honorific_prefix = before == U'お' || before == U'ご';
    return is_hiragana(before) && !is_hiragana(after) && !is_honorific_prefix;
}

bool is_sentence_end(char32_t before, char32_t after) {
    return is_one_of(U"。！？", before) && (!is_hanging_punctuation(after) || after == U'…');
}

bool is_clause_end(char32_t before, char32_t after) {
    return before == U'、' && !is_hanging_punctuation(after);
}

/// Returns the number of characters up to the next line break in the text.
std::size_t characters_until_break(Line all, std::size_t from) {
    const auto end = std::ranges::find(all.subspan(from), U'\n', &Character::code_point);
    return static_cast<std::size_t>(end - all.begin()) - from;
}

/// A line for which the best end is being searched.
struct OpenLine {
    Line all;             ///< the whole text
    std::size_t first;    ///< the start of the line
    std::size_t max_end;  ///< the end of the line if it is filled completely

    std::size_t length() const { return max_end - first; }
    /// Lines don't end in their first third.
    std::size_t min_end() const { return first + length() / 3; }

    /// Whether a quotation would be broken if the line ended at `end`. This only applies to
    /// quotations that fit on the line completely or begin after its first third.
    bool breaks_quotation(std::size_t end) const {
        const Line rest = all.subspan(end, max_end - end);
        const bool fits_on_line =
            std::ranges::any_of(rest, is_closing_bracket, &Character::code_point);
        const std::size_t min_start = fits_on_line ? first : min_end() + 1;
        for (std::size_t i = end; i-- > min_start && !is_closing_bracket(all[i].code_point);) {
            if (is_opening_bracket(all[i].code_point)) return true;
        }
        return false;
    }

    /// Returns the last position up to `end` where the line can end and that matches `is_end`.
    template <class IsEnd>
    std::optional<std::size_t> last_end(IsEnd is_end, std::size_t end) const {
        for (; end > min_end(); --end) {
            if (is_end(all[end - 1].code_point, all[end].code_point) && !breaks_quotation(end))
                return end;
        }
        return std::nullopt;
    }
};

/// Returns the best end for a line that can't extend past `max_end`. This is the end of a sentence
/// or phrase, if there is one after the first third of the line. Also avoids leaving a single short
/// word on the last line.
std::size_t phrase_end(Line all, std::size_t first, std::size_t max_end) {
    if (max_end >= all.size() || all[max_end].code_point == '\n') return max_end;
    constexpr std::size_t kShortWord = 4;
    const OpenLine line{all, first, max_end};
    if (const auto sentence_end = line.last_end(is_sentence_end, max_end)) return *sentence_end;
    const auto last_phrase_end = line.last_end(is_phrase_end, max_end);
    if (!last_phrase_end) return max_end;
    const bool leaves_short_word = characters_until_break(all, *last_phrase_end) <= kShortWord;
    if (!leaves_short_word) return *last_phrase_end;
    const std::size_t before = *last_phrase_end - 1;
    for (const auto earlier_end :
         {line.last_end(is_clause_end, before), line.last_end(is_phrase_end, before)}) {
        const bool rest_fits_on_line =
            earlier_end && characters_until_break(all, *earlier_end) <= line.length();
        if (rest_fits_on_line) return *earlier_end;
    }
    return *last_phrase_end;
}

/// Where lines end: when they are full, or at the end of a phrase before that.
enum class LineEnds { when_full, at_phrases };

std::vector<Line> break_lines(Line all, float max_width, LineEnds line_ends) {
    std::vector<Line> lines;
    std::size_t first = 0;
    while (true) {
        std::size_t end = line_end(all, first, max_width);
        if (line_ends == LineEnds::at_phrases) end = phrase_end(all, first, end);
        lines.push_back(all.subspan(first, end - first));
        if (end == all.size()) return lines;
        // Skips a space between two sentences, so that it doesn't start a line.
        const char32_t next = all[end].code_point;
        const bool is_space = (next == ' ' || next == U'　') && end + 1 < all.size();
        first = next == '\n' || is_space ? end + 1 : end;
    }
}

/// Returns the distance from one line to the next.
float line_pitch(const StyledText& styled_text) {
    return styled_text.font_size * (kLinePitch + styled_text.line_spacing / 100);
}

float text_height(const StyledText& styled_text, std::size_t line_count) {
    return styled_text.font_size + line_pitch(styled_text) * static_cast<float>(line_count - 1);
}

/// Breaks a text into lines. Lines end at the end of a phrase, unless the text would then need more
/// lines than fit.
std::vector<Line> break_lines(Line all, const StyledText& styled_text, Vec2 available_size) {
    constexpr float kEndless = 1e9f;
    std::vector<Line> full_lines =
        break_lines(all, styled_text.wrap ? available_size.x : kEndless, LineEnds::when_full);
    if (!styled_text.wrap || full_lines.size() < 2) return full_lines;
    std::vector<Line> phrase_lines = break_lines(all, available_size.x, LineEnds::at_phrases);
    const bool fits = phrase_lines.size() <= full_lines.size() ||
                      text_height(styled_text, phrase_lines.size()) <= available_size.y;
    return fits ? phrase_lines : full_lines;
}

/// Returns the height of the first baseline above the bottom of the available space.
float first_baseline(const StyledText& styled_text, float available_height,
                     std::size_t line_count) {
    constexpr float kAscent = Font::kBaseline / Font::kLineHeight;
    const float height = text_height(styled_text, line_count);
    switch (styled_text.align_y) {
        case AlignY::top:
            return available_height - kAscent * styled_text.font_size;
        case AlignY::bottom:
            return height - kAscent * styled_text.font_size;
        case AlignY::baseline:
            return (available_height + height - styled_text.font_size) / 2;
        case AlignY::middle:
        case AlignY::midline:
            break;
    }
    return (available_height + height) / 2 - kAscent * styled_text.font_size;
}

void place_line(Line line, Vec2 pen, TextLayout& layout) {
    for (const Character& c : line) {
        if (c.glyph) layout.glyphs.push_back({c.glyph, pen, c.size / Font::kLineHeight, c.colour});
        if (c.image_index >= 0) {
            constexpr float kDescent = 1 - Font::kBaseline / Font::kLineHeight;
            layout.images.push_back(
                {c.image_index, {pen.x, pen.y - kDescent * c.size, c.size, c.size}});
        }
        if (c.underlined) {
            constexpr float kUnderlineDepth = 0.12f, kUnderlineThickness = 0.06f;  // x font size
            const Rect stroke{pen.x, pen.y - c.size * kUnderlineDepth, c.advance,
                              c.size * kUnderlineThickness};
            layout.underlines.push_back({stroke, c.colour});
        }
        pen.x += c.advance;
    }
}

}  // namespace

TextLayout lay_out_text(const Font& font, const StyledText& styled_text, Vec2 available_size) {
    TextLayout layout;
    const std::vector<Character> all = parse_characters(font, styled_text);
    const std::vector<Line> lines = break_lines(all, styled_text, available_size);
    float baseline = first_baseline(styled_text, available_size.y, lines.size());
    layout.glyphs.reserve(all.size());
    for (const Line line : lines) {
        const float width = width_of(line);
        const float left = line_start(styled_text.align_x, available_size.x - width);
        place_line(line, {left, baseline}, layout);
        layout.size.x = std::max(layout.size.x, width);
        baseline -= line_pitch(styled_text);
    }
    layout.size.y = text_height(styled_text, lines.size());
    return layout;
}

}  // namespace rt
