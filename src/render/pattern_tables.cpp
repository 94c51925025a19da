#include "render/pattern_tables.h"

#include <charconv>
#include <stdexcept>

#include "render/render_state.h"

namespace seirinki {
namespace {

/// Splits a text into words.
class Words {
  public:
    explicit Words(std::string_view text) : rest_(text) {}

    /// Returns the next word, or an empty string at the end of the text.
    std::string_view next() {
        while (!rest_.empty() && is_space(rest_.front())) skip();
        std::size_t length = 0;
        while (length < rest_.size() && !is_space(rest_[length])) ++length;
        const std::string_view word = rest_.substr(0, length);
        rest_.remove_prefix(length);
        return word;
    }

    int number() {
        const std::string_view word = next();
        int value = 0;
        const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), value);
        if (error != std::errc() || end != word.data() + word.size())
            fail("expected a number, not ", word);
        return value;
    }

    int positive() {
        const int value = number();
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
        if (rest_.front() == '\n') ++line_;
        rest_.remove_prefix(1);
    }

    std::string_view rest_;
    int line_ = 1;
};

}  // namespace

std::span<const std::int16_t> PatternLists::Rows::operator[](int row) const {
    if (row < 0 || row >= size()) return {};
    const auto width = static_cast<std::size_t>(columns);
    return std::span(cells).subspan(row * width, width);
}

PatternLists::PatternLists(std::string_view text) {
    Words words(text);
    for (std::string_view word = words.next(); !word.empty(); word = words.next()) {
        const std::string name(words.next());
        if (word == "sheet") {
            const int width = words.positive();
            sheets_[name] = {width, words.positive()};
        } else if (word == "table") {
            Rows& rows = tables_[name];
            const int count = words.number();
            rows.columns = words.positive();
            rows.cells.clear();
            for (int i = 0; i < count * rows.columns; ++i) {
                rows.cells.push_back(static_cast<std::int16_t>(words.number()));
            }
        } else {
            words.fail("expected sheet or table, not ", word);
        }
    }
}

const PatternLists::Rows& PatternLists::table(std::string_view name) const {
    static const Rows none;
    const auto found = tables_.find(name);
    return found == tables_.end() ? none : found->second;
}

PatternLists::Size PatternLists::sheet(std::string_view name) const {
    const auto found = sheets_.find(name);
    return found == sheets_.end() ? Size{} : found->second;
}

const PatternLists& pattern_lists(const GameLib& app) {
    static const PatternLists none;
    return app.sys->draw ? app.sys->draw->lists : none;
}

}  // namespace seirinki
