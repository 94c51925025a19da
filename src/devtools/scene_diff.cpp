#include "devtools/scene_diff.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <iostream>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "devtools/scene_capture.h"
#include "runtime/image.h"

namespace seirinki {
namespace {

namespace fs = std::filesystem;

/// Size in pixels of the squares whose average colours are compared first.
constexpr int kBlockSize = 8;

struct Page {
    std::string text;
    rt::Image image;
    std::vector<std::array<int, 3>> block_colours;  ///< the average colour of each square
};

std::vector<std::array<int, 3>> block_averages(const rt::Image& picture) {
    const int columns = picture.width / kBlockSize, rows = picture.height / kBlockSize;
    std::vector<std::array<int, 3>> blocks(static_cast<std::size_t>(columns) * rows);
    for (int y = 0; y < rows * kBlockSize; ++y) {
        for (int x = 0; x < columns * kBlockSize; ++x) {
            const rt::Rgba8 pixel = picture.at(x, y);
            auto& block =
                blocks[static_cast<std::size_t>(y / kBlockSize) * columns + x / kBlockSize];
            block[0] += pixel.r, block[1] += pixel.g, block[2] += pixel.b;
        }
    }
    for (auto& block : blocks)
        for (int& colour : block) colour /= kBlockSize * kBlockSize;
    return blocks;
}

std::vector<Page> read_pages(const fs::path& folder) {
    std::vector<Page> pages;
    for (ScenePage& page : read_scene(folder)) {
        rt::Image image = rt::read_png(page.screenshot);
        auto block_colours = block_averages(image);
        pages.push_back({std::move(page.text), std::move(image), std::move(block_colours)});
    }
    return pages;
}

/// Returns the approximate share of the area in which two pages differ, from 0 to 1.
float difference(const Page& one, const Page& other) {
    constexpr int kMinDifference = 28;
    if (one.block_colours.size() != other.block_colours.size()) return 1;
    int count = 0;
    for (std::size_t i = 0; i < one.block_colours.size(); ++i) {
        int max_difference = 0;
        for (int colour = 0; colour < 3; ++colour)
            max_difference = std::max(max_difference, std::abs(one.block_colours[i][colour] -
                                                               other.block_colours[i][colour]));
        if (max_difference > kMinDifference) ++count;
    }
    return static_cast<float>(count) / static_cast<float>(one.block_colours.size());
}

/// The same page in both versions of a scene. One of them is null if the page was added or removed.
struct PagePair {
    const Page *before, *now;
};

/// Returns how unlikely it is that two pages show the same part of the scene.
float match_cost(const Page& one, const Page& other) {
    constexpr float kChangedTextCost = 0.5F, kSameTextFactor = 0.2F;
    const float image_difference = difference(one, other);
    if (one.text != other.text) return kChangedTextCost + image_difference;
    return one.text.empty() ? image_difference : kSameTextFactor * image_difference;
}

/// Matches the pages of two versions of a scene in order. Finds the matches with the lowest total
/// cost, as for an edit distance: `table[i][j]` is the best way to match the first `i` and `j`
/// pages.
std::vector<PagePair> match_pages(const std::vector<Page>& before, const std::vector<Page>& now) {
    constexpr float kUnmatchedCost = 0.3F;
    constexpr int kMaxShift = 40;
    struct Alignment {
        float cost = 1e9F;
        /// The last step: `matched` = two matching pages, `removed` = a page only in `before`,
        /// `added` = a page only in `now`.
        enum { none, matched, removed, added } last_step = none;
    };
    const int rows = static_cast<int>(before.size()), columns = static_cast<int>(now.size());
    std::vector<std::vector<Alignment>> table(rows + 1, std::vector<Alignment>(columns + 1));
    table[0][0].cost = 0;
    const int max_shift = kMaxShift + std::abs(rows - columns);
    for (int i = 0; i <= rows; ++i) {
        for (int j = std::max(0, i - max_shift); j <= std::min(columns, i + max_shift); ++j) {
            Alignment& best = table[i][j];
            const auto try_step = [&](const Alignment& previous, float cost, auto step) {
                if (previous.cost + cost < best.cost) best = {previous.cost + cost, step};
            };
            if (i && j)
                try_step(table[i - 1][j - 1], match_cost(before[i - 1], now[j - 1]),
                         Alignment::matched);
            if (i) try_step(table[i - 1][j], kUnmatchedCost, Alignment::removed);
            if (j) try_step(table[i][j - 1], kUnmatchedCost, Alignment::added);
        }
    }
    std::vector<PagePair> pairs;
    for (int i = rows, j = columns; i || j;) {
        const auto step = table[i][j].last_step;
        pairs.push_back({.before = step == Alignment::added ? nullptr : &before[i - 1],
                         .now = step == Alignment::removed ? nullptr : &now[j - 1]});
        if (step != Alignment::added) --i;
        if (step != Alignment::removed) --j;
    }
    std::ranges::reverse(pairs);
    return pairs;
}

bool differs_clearly(rt::Rgba8 a, rt::Rgba8 b) {
    constexpr int kMinColourDifference = 60;  // out of 765, the sum of the three colour channels
    return std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b) > kMinColourDifference;
}

/// Whether the other picture has this colour at the same position or one pixel away.
bool has_colour_near(rt::Rgba8 colour, const rt::Image& other, int x, int y) {
    for (int j = std::max(0, y - 1); j <= std::min(other.height - 1, y + 1); ++j)
        for (int i = std::max(0, x - 1); i <= std::min(other.width - 1, x + 1); ++i)
            if (!differs_clearly(colour, other.at(i, j))) return true;
    return false;
}

/// Whether a pixel has visibly changed. Ignores edges that have moved by one pixel. This happens
/// when a sprite sheet gets longer, and players don't notice it.
bool is_changed(const rt::Image& one, const rt::Image& other, int x, int y) {
    const rt::Rgba8 a = one.at(x, y), b = other.at(x, y);
    return differs_clearly(a, b) &&
           !(has_colour_near(a, other, x, y) && has_colour_near(b, one, x, y));
}

struct ChangedArea {
    int left = 0, top = 0, right = -1, bottom = -1, pixels = 0;
};

/// Returns the rectangle that contains all changed pixels, and their number.
ChangedArea changed_area(const rt::Image& one, const rt::Image& other) {
    ChangedArea area{one.width, one.height, -1, -1, 0};
    for (int y = 0; y < one.height; ++y) {
        for (int x = 0; x < one.width; ++x) {
            if (!is_changed(one, other, x, y)) continue;
            area = {std::min(area.left, x), std::min(area.top, y), std::max(area.right, x),
                    std::max(area.bottom, y), area.pixels + 1};
        }
    }
    return area;
}

constexpr int kMinChangedPixels = 20;  ///< fewer changed pixels are ignored

/// Whether a picture without dialogue also appears nearby in the other version of the scene. These
/// pictures are taken at fixed intervals, so they shift if the scene's timing has changed.
bool is_seen_nearby(const Page& page, const std::vector<Page>& others, std::ptrdiff_t index) {
    constexpr std::ptrdiff_t kMaxOffset = 4;
    if (!page.text.empty()) return false;
    const std::ptrdiff_t last = std::min(index + kMaxOffset + 1, std::ssize(others));
    for (std::ptrdiff_t i = std::max<std::ptrdiff_t>(index - kMaxOffset, 0); i < last; ++i)
        if (others[i].text.empty() &&
            changed_area(page.image, others[i].image).pixels < kMinChangedPixels)
            return true;
    return false;
}

/// Remembers which changes of a scene were already reported. For example, a chair that was moved
/// differs on every following page, but is only reported once.
class ReportedChanges {
  public:
    /// Marks the difference between two pictures as reported. Returns whether at least
    /// `kMinChangedPixels` pixels of it are new.
    bool add(const rt::Image& before, const rt::Image& now) {
        if (reported_before_.pixels.empty())
            reported_before_ = reported_now_ = rt::Image(before.width, before.height);
        int new_pixels = 0;
        for (int y = 0; y < before.height; ++y) {
            for (int x = 0; x < before.width; ++x) {
                if (!is_changed(before, now, x, y)) continue;
                const bool is_new = differs_clearly(before.at(x, y), reported_before_.at(x, y)) ||
                                    differs_clearly(now.at(x, y), reported_now_.at(x, y));
                if (is_new) ++new_pixels;
                reported_before_.at(x, y) = before.at(x, y);
                reported_now_.at(x, y) = now.at(x, y);
            }
        }
        return new_pixels >= kMinChangedPixels;
    }

  private:
    /// For each pixel, its colours in the last difference that was reported.
    rt::Image reported_before_, reported_now_;
};

/// Draws a thin frame around the changed area.
void frame_area(rt::Image& sheet, int left, int top, const rt::Image& picture,
                const ChangedArea& area) {
    constexpr rt::Rgba8 kFrameColour{255, 0, 160, 255};
    constexpr int kMargin = 4;
    const int x0 = std::max(0, area.left - kMargin), y0 = std::max(0, area.top - kMargin);
    const int x1 = std::min(picture.width - 1, area.right + kMargin),
              y1 = std::min(picture.height - 1, area.bottom + kMargin);
    for (int x = x0; x <= x1; ++x)
        sheet.at(left + x, top + y0) = sheet.at(left + x, top + y1) = kFrameColour;
    for (int y = y0; y <= y1; ++y)
        sheet.at(left + x0, top + y) = sheet.at(left + x1, top + y) = kFrameColour;
}

/// Writes contact sheets with four changed pages each: the old version on the left, the new one on
/// the right.
class ChangeSheets {
  public:
    explicit ChangeSheets(fs::path folder, std::string name)
        : folder_(std::move(folder)), name_(std::move(name)) {}

    void add(const PagePair& pair, const ChangedArea& area) {
        constexpr int kRows = 4, kGap = 4;
        const rt::Image& page_image = (pair.now ? pair.now : pair.before)->image;
        if (row_ == 0)
            sheet_ = rt::Image(2 * page_image.width + kGap,
                               kRows * (page_image.height + kGap) - kGap, {255, 255, 255, 255});
        int left = 0;
        const int top = row_ * (page_image.height + kGap);
        for (const Page* page : {pair.before, pair.now}) {
            if (page) {
                const rt::Image& image = page->image;
                for (int y = 0; y < image.height; ++y)
                    std::copy_n(&image.at(0, y), image.width, &sheet_.at(left, top + y));
                if (area.pixels) frame_area(sheet_, left, top, image, area);
            }
            left += page_image.width + kGap;
        }
        ++row_;
        if (row_ == kRows) write();
    }

    void write() {
        if (row_ == 0) return;
        fs::create_directories(folder_);
        rt::write_png(folder_ / (name_ + "_" + std::to_string(++number_) + ".png"), sheet_);
        row_ = 0;
    }

  private:
    fs::path folder_;
    std::string name_;
    rt::Image sheet_;
    int row_ = 0, number_ = 0;
};

/// The folders of a scene in both versions. One is empty if that version doesn't have the scene.
struct SceneFolders {
    fs::path before, now;
};

/// Returns the folders of all scenes by the name of the scene. The name is the part after the first
/// space: the number before it counts the questions of a play, and may have changed.
std::map<std::string, SceneFolders> scenes_of(const fs::path& before, const fs::path& now) {
    std::map<std::string, SceneFolders> scenes;
    const auto name = [](const fs::directory_entry& scene) {
        const std::string whole = scene.path().filename().string();
        return whole.substr(whole.find(' ') + 1);
    };
    for (const auto& scene : fs::directory_iterator(before)) scenes[name(scene)].before = scene;
    for (const auto& scene : fs::directory_iterator(now)) scenes[name(scene)].now = scene;
    return scenes;
}

/// Reports the pages of a scene that look different. Each line begins with `title`.
void compare_scene(const SceneFolders& folders, const std::string& title, ChangeSheets& sheets) {
    const std::vector<Page> old_pages = read_pages(folders.before),
                            new_pages = read_pages(folders.now);
    ReportedChanges reported;
    std::ptrdiff_t old_number = 0, new_number = 0;  // of the current page in each version
    for (const PagePair& pair : match_pages(old_pages, new_pages)) {
        const auto& [old_page, new_page] = pair;
        if (old_page) ++old_number;
        if (new_page) ++new_number;
        ChangedArea area;
        std::string change;
        if (!new_page) {
            if (is_seen_nearby(*old_page, new_pages, new_number)) continue;
            change = std::to_string(old_number) + " gone: " + old_page->text;
        } else if (!old_page) {
            if (is_seen_nearby(*new_page, old_pages, old_number)) continue;
            change = std::to_string(new_number) + " new: " + new_page->text;
        } else {
            area = changed_area(old_page->image, new_page->image);
            if (area.pixels < kMinChangedPixels) continue;
            const bool has_new_change = reported.add(old_page->image, new_page->image);
            if (!has_new_change) continue;
            if (is_seen_nearby(*old_page, new_pages, new_number) &&
                is_seen_nearby(*new_page, old_pages, old_number))
                continue;
            change = std::to_string(new_number) + ": " + new_page->text;
        }
        sheets.add(pair, area);
        std::cout << title << ' ' << change << std::endl;
    }
}

}  // namespace

void compare_scenes(const fs::path& before, const fs::path& now, const fs::path& sheets) {
    const std::string play = now.filename().string();
    ChangeSheets change_sheets(sheets, play);
    for (const auto& [scene, folders] : scenes_of(before, now))
        compare_scene(folders, play + ' ' + scene, change_sheets);
    change_sheets.write();
}

}  // namespace seirinki
