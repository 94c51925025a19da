/*
 * Maps names to functions that are called at each lookup, so a play file gets the present value
 * and not the one at registration. Whatever these functions refer to must outlive this object.
 */
#include "devtools/game_values.h"

#include <charconv>

namespace seirinki {

void GameValues::add(std::string name, std::function<long()> read) {
    // Adding a name again replaces its function.
    values_[std::move(name)] = std::move(read);
}

void GameValues::add_list(std::string name, int size, std::function<long(int)> read) {
    lists_[std::move(name)] = {size, std::move(read)};
}

std::optional<long> GameValues::value(std::string_view name) const {
    if (const auto found = values_.find(name); found != values_.end()) return found->second();
    const std::size_t bracket = name.find('[');
    if (bracket == name.npos || !name.ends_with(']')) return std::nullopt;
    const auto list = lists_.find(name.substr(0, bracket));
    // Stays -1 if no number can be read or it overflows, so "S[]" is rejected by the range test
    // below. "S[1x]" fails because reading stops before the bracket.
    int index = -1;
    const char* end = name.data() + name.size() - 1;
    const auto read = std::from_chars(name.data() + bracket + 1, end, index);
    if (list == lists_.end() || read.ptr != end || index < 0 || index >= list->second.size) {
        return std::nullopt;
    }
    return list->second.read(index);
}

std::string GameValues::all_names() const {
    std::string names;
    for (const auto& [name, read] : values_) names += (names.empty() ? "" : ", ") + name;
    for (const auto& [name, list] : lists_) {
        names += (names.empty() ? "" : ", ") + name + "[0…" + std::to_string(list.size - 1) + "]";
    }
    return names.empty() ? "none" : names;
}

}  // namespace seirinki
