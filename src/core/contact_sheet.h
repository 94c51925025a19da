#pragma once

#include <filesystem>
#include <vector>

#include "runtime/image.h"

namespace seirinki {

/// Pictures side by side in half their size, to look at a whole scene at once. What doesn't fit on
/// one sheet goes on in `name-2.png`, `name-3.png` …
class ContactSheet {
  public:
    explicit ContactSheet(std::filesystem::path file) : file_(std::move(file)) {}
    void add(const rt::Image& picture);
    void write() const;

  private:
    std::filesystem::path file_;
    std::vector<rt::Image> pictures_;
};

}  // namespace seirinki
