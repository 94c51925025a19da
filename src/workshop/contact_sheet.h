#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "runtime/image.h"

namespace seirinki {

/// How large its pictures are.
enum class SheetSize { half, whole };

/// Pictures side by side, usually in half their size, to look at a whole scene at once. What
/// doesn't fit on one sheet goes on in `name-2.png`, `name-3.png` …
class ContactSheet {
  public:
    explicit ContactSheet(std::filesystem::path file, int columns = 3, int rows = 5,
                          SheetSize size = SheetSize::half)
        : file_(std::move(file)), columns_(columns), rows_(rows), size_(size) {}
    /// What is said while one sees it stays with the picture.
    void add(const rt::Image& picture, std::string words = {});
    /// False when less than so many of a thousand dots differ from the last one: 3 tell any change,
    /// 12 more than the breath of those who wait.
    bool add_if_new(const rt::Image& picture, int per_mille = 3);
    std::size_t size() const { return pictures_.size(); }
    void write() const;

    struct Picture {
        rt::Image seen;
        std::string words;
    };
    const std::vector<Picture>& pictures() const { return pictures_; }

  private:
    std::filesystem::path file_;
    int columns_, rows_;
    SheetSize size_;
    std::vector<Picture> pictures_;
};

/// All pictures of a folder, in the order in which they were taken, on its `sheet.png`.
void write_sheet_of(const std::filesystem::path& folder);

}  // namespace seirinki
