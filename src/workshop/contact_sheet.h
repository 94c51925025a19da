#pragma once

#include <filesystem>
#include <vector>

#include "runtime/image.h"

namespace seirinki {

/// Pictures side by side in half their size, to look at a whole scene at once. What doesn't fit on
/// one sheet goes on in `name-2.png`, `name-3.png` …
class ContactSheet {
  public:
    explicit ContactSheet(std::filesystem::path file, int columns = 3, int rows = 5)
        : file_(std::move(file)), columns_(columns), rows_(rows) {}
    void add(const rt::Image& picture);
    /// False when less than so many of a thousand dots differ from the last one: 3 tell any change,
    /// 12 more than the breath of those who wait.
    bool add_if_new(const rt::Image& picture, int per_mille = 3);
    std::size_t size() const { return pictures_.size(); }
    void write() const;

  private:
    std::filesystem::path file_;
    int columns_, rows_;
    std::vector<rt::Image> pictures_;
};

/// All pictures of a folder, in the order in which they were taken, on its `sheet.png`.
void write_sheet_of(const std::filesystem::path& folder);

}  // namespace seirinki
