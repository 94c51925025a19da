#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "runtime/image.h"

namespace seirinki {

/// The size of pictures on a contact sheet, compared with what was captured.
enum class SheetSize { half, whole };

/// Puts pictures side by side, usually at half their size, to show a whole scene at once. What
/// doesn't fit on one sheet goes on in `name-2.png`, `name-3.png` …
class ContactSheet {
  public:
    explicit ContactSheet(std::filesystem::path file, int columns = 3, int rows = 5,
                          SheetSize size = SheetSize::half)
        : file_(std::move(file)), columns_(columns), rows_(rows), size_(size) {}
    /// `words`, what is said while the picture is on the screen, are kept with it.
    void add(const rt::Image& picture, std::string words = {});
    /// Adds the picture unless fewer than `per_mille` thousandths of its pixels differ from the
    /// last one added; returns whether it did. 3 notices any change, 12 ignores the breathing of
    /// characters who stand still.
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

/// Puts all pictures of a folder on one sheet, `sheet.png` in that folder, in the order in which
/// they were taken.
void write_sheet_of(const std::filesystem::path& folder);

}  // namespace seirinki
