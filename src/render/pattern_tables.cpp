/*
 * Parses a text of words into two maps, one with sheet sizes and one with tables of 16-bit
 * numbers, and looks up their entries by name. The constructor takes its words one by one from a
 * `TokenReader`, which counts lines for the error messages. Lookups of unknown names give empty
 * results instead of errors, so a caller can index a missing table and gets an empty row.
 */
#include "render/pattern_tables.h"

#include <charconv>
#include <stdexcept>

#include "render/render_state.h"

namespace seirinki {
namespace {

/// Splits a text into words.
class TokenReader {
  public:
    // The reader and the words it returns only refer to `text`, which must outlive them.
    explicit TokenReader(std::string_view text) : rest_(text) {}

    /// Returns the next word, or an empty string at the end of the text.
    std::string_view next_token() {
        while (!rest_.empty() && is_space(rest_.front())) skip();
        std::size_t length = 0;
        while (length < rest_.size() && !is_space(rest_[length])) ++length;
        const std::string_view word = rest_.substr(0, length);
        rest_.remove_prefix(length);
        return word;
    }

    int read_integer() {
        const std::string_view word = next_token();
        int value = 0;
        const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), value);
        // `from_chars` stops at the first character that doesn't fit, so the check of `end`
        // rejects words such as "12x". The empty word at the end of the text is an error too.
        if (error != std::errc() || end != word.data() + word.size())
            fail("expected a number, not ", word);
        return value;
    }

    int read_positive_integer() {
        const int value = read_integer();
        if (value <= 0) fail("expected a number above 0, not ", std::to_string(value));
        return value;
    }

    [[noreturn]] void fail(std::string_view what, std::string_view word) const {
        throw std::runtime_error("pattern list, line " + std::to_string(line_) + ": " +
                                 std::string(what) + std::string(word));
    }

  private:
    static bool is_space(char c) { return c == ' ' || c == '\n' || c == '\r' || c == '\t'; }
    void skip() {
        // A word ends before the line break that follows it, so `line_` is still the line of the
        // last word when `fail` is called.
        if (rest_.front() == '\n') ++line_;
        rest_.remove_prefix(1);
    }

    std::string_view rest_;
    int line_ = 1;
};

}  // namespace

std::span<const std::int16_t> PatternLists::Table::operator[](int row) const {
    if (row < 0 || row >= size()) return {};
    const auto width = static_cast<std::size_t>(columns);
    // With 4 columns, row 2 consists of cells 8 to 11.
    return std::span(cells).subspan(row * width, width);
}

PatternLists::PatternLists(std::string_view text) {
    TokenReader tokens(text);
    for (std::string_view keyword = tokens.next_token(); !keyword.empty();
         keyword = tokens.next_token()) {
        const std::string name(tokens.next_token());
        if (keyword == "sheet") {
            const int width = tokens.read_positive_integer();
            sheets_[name] = {width, tokens.read_positive_integer()};
        } else if (keyword == "table") {
            Table& rows = tables_[name];
            const int count = tokens.read_integer();
            // Must be above 0 because `Table::size` divides by it. A row count of 0 is accepted
            // and leaves the table empty.
            rows.columns = tokens.read_positive_integer();
            // If a name occurs twice, the later table replaces the earlier one instead of being
            // appended to it.
            rows.cells.clear();
            for (int i = 0; i < count * rows.columns; ++i) {
                rows.cells.push_back(static_cast<std::int16_t>(tokens.read_integer()));
            }
        } else {
            tokens.fail("expected sheet or table, not ", keyword);
        }
    }
}

const PatternLists::Table& PatternLists::table(std::string_view name) const {
    // Static, because the function returns a reference to it.
    static const Table none;
    const auto found = tables_.find(name);
    return found == tables_.end() ? none : found->second;
}

PatternLists::Size PatternLists::sheet_size(std::string_view name) const {
    const auto found = sheets_.find(name);
    return found == sheets_.end() ? Size{} : found->second;
}

const PatternLists& pattern_lists(const GameLib& app) {
    static const PatternLists none;
    return app.sys->draw ? app.sys->draw->pattern_lists : none;
}

}  // namespace seirinki
