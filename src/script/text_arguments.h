#pragma once

#include <array>
#include <string_view>
#include <utility>

namespace seirinki {

/// One argument of a command in a message. Numbers may be hexadecimal ('1F or 0x1F), begin with a
/// plus sign or have a fraction.
struct Argument {
    std::string_view text;

    bool is_given() const { return !text.empty(); }
    int number(int fallback = 0) const;
    bool is_number() const { return number(0) == number(1); }
    /// Converts a number of cells to pixels: 3.5 gives 210.
    int pixels() const;
    /// Whether this is a position in the script instead of a section. Positions begin with an
    /// apostrophe.
    bool is_position() const { return text.starts_with('\''); }
    /// The two sides of "NAME=5".
    std::pair<std::string_view, Argument> key_value() const;
};

/// The arguments of a list, separated by commas or parentheses. Arguments after the last one are
/// empty, but a gap is skipped: "1,,3" has the arguments 1 and 3.
class Arguments {
  public:
    explicit Arguments(std::string_view list = {}, std::string_view separators = ",()");

    int size() const { return size_; }
    Argument operator[](int i) const { return i >= 0 && i < size_ ? all_[i] : Argument{}; }
    const Argument* begin() const { return all_.data(); }
    const Argument* end() const { return all_.data() + size_; }

  private:
    std::array<Argument, 20> all_;
    int size_ = 0;
};

}  // namespace seirinki
