/*
 * Collects screenshots in memory and lays them out in a grid on one or more PNG sheets. Pictures
 * come in through `add` or `add_if_new`, which shrink them first if the sheet uses half size, and
 * stay in the order in which they were added. Nothing reaches the disk until `write` cuts the list
 * into sheets and has `arrange` draw each one. `write_folder_sheet` does the same with the PNG
 * files of a folder.
 */
#include "devtools/contact_sheet.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

namespace seirinki {
namespace {

constexpr int kGap = 4;

/// Returns a picture at half its size. Each pixel is the average of four.
rt::Image halved(const rt::Image& image) {
    // The division rounds down, so the last column or row of an odd-sized picture is dropped, and
    // the reads at 2 * x + 1 and 2 * y + 1 stay inside the picture.
    rt::Image half(image.width / 2, image.height / 2);
    for (int y = 0; y < half.height; ++y) {
        for (int x = 0; x < half.width; ++x) {
            const rt::Rgba8 four[] = {image.at(2 * x, 2 * y), image.at(2 * x + 1, 2 * y),
                                      image.at(2 * x, 2 * y + 1), image.at(2 * x + 1, 2 * y + 1)};
            int r = 2, g = 2, b = 2;  // half of the divisor, to round to the nearest value
            for (const rt::Rgba8& one : four) r += one.r, g += one.g, b += one.b;
            half.at(x, y) = {static_cast<std::uint8_t>(r / 4), static_cast<std::uint8_t>(g / 4),
                             static_cast<std::uint8_t>(b / 4), 255};
        }
    }
    return half;
}

/// Returns how many thousandths of the pixels differ clearly.
int difference_per_mille(const rt::Image& one, const rt::Image& other) {
    constexpr int kMinDifference = 40;  // out of 765, the sum of the three colour channels
    // Pictures of different sizes count as entirely different. This also keeps the loops below
    // from reading outside the smaller one.
    if (one.width != other.width || one.height != other.height) return 1000;
    int count = 0;
    for (int y = 0; y < one.height; ++y) {
        for (int x = 0; x < one.width; ++x) {
            const rt::Rgba8 a = one.at(x, y), b = other.at(x, y);
            const int difference = std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b);
            if (difference > kMinDifference) ++count;
        }
    }
    // Rounds down: of 1136x640 pixels, 727 changed ones still give 0, and 728 give 1. The maximum
    // avoids a division by zero for empty pictures.
    return 1000 * count / std::max(1, one.width * one.height);
}

}  // namespace

void ContactSheet::add(const rt::Image& screenshot, std::string text) {
    screenshots_.push_back(
        {size_ == SheetSize::half ? halved(screenshot) : screenshot, std::move(text)});
}

bool ContactSheet::add_if_new(const rt::Image& screenshot, int min_per_mille) {
    // Shrink before comparing, because the stored pictures have already been shrunk and a
    // different size would always look new.
    rt::Image image = size_ == SheetSize::half ? halved(screenshot) : screenshot;
    // Compares only with the last picture kept, not the last one offered, so slow changes add up
    // until they reach the limit. A page that returns after a different one is added again.
    const bool is_new = screenshots_.empty() ||
                        difference_per_mille(screenshots_.back().image, image) >= min_per_mille;
    if (!is_new) return false;
    screenshots_.push_back({std::move(image), {}});
    return true;
}

// Needs a `count` of at least 1, and `first + count` within the list.
rt::Image ContactSheet::arrange(std::size_t first, std::size_t count) const {
    const auto max_columns = static_cast<std::size_t>(columns_);
    int width = 0, height = 0;  // of the largest picture, plus a gap
    for (std::size_t i = 0; i < count; ++i) {
        width = std::max(width, screenshots_[first + i].image.width + kGap);
        height = std::max(height, screenshots_[first + i].image.height + kGap);
    }
    // A sheet with fewer pictures than columns is only as wide as they need.
    const auto columns = static_cast<int>(std::min(count, max_columns));
    // Rounds up: 9 pictures in 4 columns need (9 + 3) / 4 = 3 rows.
    const auto rows = static_cast<int>((count + max_columns - 1) / max_columns);
    rt::Image sheet(columns * width - kGap, rows * height - kGap, {255, 255, 255, 255});
    for (std::size_t i = 0; i < count; ++i) {
        const rt::Image& screenshot = screenshots_[first + i].image;
        const int left = static_cast<int>(i % max_columns) * width,
                  top = static_cast<int>(i / max_columns) * height;
        for (int y = 0; y < screenshot.height; ++y)
            std::copy_n(&screenshot.at(0, y), screenshot.width, &sheet.at(left, top + y));
    }
    return sheet;
}

void ContactSheet::write() const {
    const auto per_sheet = static_cast<std::size_t>(columns_) * static_cast<std::size_t>(rows_);
    // Without screenshots, the loop doesn't run and no file is written.
    for (std::size_t first = 0, sheet_number = 1; first < screenshots_.size();
         first += per_sheet, ++sheet_number) {
        std::filesystem::path file = file_;
        // The first sheet keeps the given name; later ones get a number, such as `pages-2.png`
        // after `pages.png`.
        if (sheet_number > 1)
            file.replace_filename(file_.stem().string() + "-" + std::to_string(sheet_number) +
                                  ".png");
        rt::write_png(file, arrange(first, std::min(per_sheet, screenshots_.size() - first)));
    }
}

void write_folder_sheet(const std::filesystem::path& folder) {
    constexpr int kColumns = 6, kRows = 20;
    const std::filesystem::path sheet = folder / "sheet.png";
    std::vector<std::pair<std::filesystem::file_time_type, std::filesystem::path>> files;
    for (const auto& file : std::filesystem::directory_iterator(folder)) {
        if (file.path().extension() == ".png" && file.path() != sheet)
            files.emplace_back(file.last_write_time(), file.path());
    }
    // Oldest first; files with the same time are ordered by path.
    std::ranges::sort(files);
    ContactSheet all(sheet, kColumns, kRows);
    for (const auto& [time, file] : files) all.add(rt::read_png(file));
    all.write();
}

}  // namespace seirinki
