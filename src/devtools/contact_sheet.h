#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "runtime/image.h"

namespace seirinki {

/// The size of the pictures on a contact sheet, relative to the captured frames.
enum class SheetSize { half, whole };

/// Arranges pictures side by side on one image, usually at half their size, to show a whole scene
/// at once. Pictures that don't fit on the first sheet are written to `name-2.png`, `name-3.png` …
class ContactSheet {
  public:
    explicit ContactSheet(std::filesystem::path file, int columns = 3, int rows = 5,
                          SheetSize size = SheetSize::half)
        : file_(std::move(file)), columns_(columns), rows_(rows), size_(size) {}
    /// Adds a picture. `text` is the dialogue shown in it, which is stored with the picture.
    void add(const rt::Image& screenshot, std::string text = {});
    /// Adds the picture if it differs from the last picture added: in at least `min_per_mille`
    /// thousandths of its pixels. Returns whether it was added. 3 detects any visible change; 12
    /// ignores the breathing animation of characters who stand still.
    bool add_if_new(const rt::Image& screenshot, int min_per_mille = 3);
    std::size_t size() const { return screenshots_.size(); }
    void write() const;

    struct Screenshot {
        rt::Image image;
        std::string text;
    };
    const std::vector<Screenshot>& screenshots() const { return screenshots_; }

  private:
    /// Returns a sheet with `count` of the pictures.
    rt::Image arrange(std::size_t first, std::size_t count) const;

    std::filesystem::path file_;
    int columns_, rows_;
    SheetSize size_;
    std::vector<Screenshot> screenshots_;
};

/// Writes all pictures in a folder to a contact sheet, `sheet.png` in the same folder, in the order
/// in which they were taken.
void write_folder_sheet(const std::filesystem::path& folder);

}  // namespace seirinki
