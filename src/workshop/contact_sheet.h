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
    bool add_if_new(const rt::Image& picture);  ///< false when it looks like the last one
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
