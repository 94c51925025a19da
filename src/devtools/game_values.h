#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace seirinki {

/// Values of the running game that a play file can read by name, such as `phase` or `S[12]`.
class GameValues {
  public:
    void add(std::string name, std::function<long()> read);
    /// Adds `name[n]` for every n from 0 to `size` - 1.
    void add_list(std::string name, int size, std::function<long(int index)> read);

    /// Returns the current value, or none if the name is unknown.
    std::optional<long> value(std::string_view name) const;
    /// Returns all names for use in messages, such as "frame, phase, S[0…2999]".
    std::string all_names() const;

  private:
    struct List {
        int size;
        std::function<long(int)> read;
    };
    std::map<std::string, std::function<long()>, std::less<>> values_;
    std::map<std::string, List, std::less<>> lists_;
};

}  // namespace seirinki
