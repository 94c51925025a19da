#include "workshop/scene_changes.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <iostream>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "runtime/image.h"
#include "workshop/scenes.h"

namespace seirinki {
namespace {

namespace fs = std::filesystem;

/// Size in pixels of the squares whose average colours are compared first.
constexpr int kPart = 8;

struct Page {
    std::string words;
    rt::Image seen;
    std::vector<std::array<int, 3>> parts;  ///< the average colour of each square
};

std::vector<std::array<int, 3>> parts_of(const rt::Image& picture) {
    const int across = picture.width / kPart, down = picture.height / kPart;
    std::vector<std::array<int, 3>> parts(static_cast<std::size_t>(across) * down);
    for (int y = 0; y < down * kPart; ++y) {
        for (int x = 0; x < across * kPart; ++x) {
            const rt::Rgba8 dot = picture.at(x, y);
            auto& part = parts[static_cast<std::size_t>(y / kPart) * across + x / kPart];
            part[0] += dot.r, part[1] += dot.g, part[2] += dot.b;
        }
    }
    for (auto& part : parts)
        for (int& colour : part) colour /= kPart * kPart;
    return parts;
}

std::vector<Page> read(const fs::path& folder) {
    std::vector<Page> pages;
    for (ScenePage& page : read_scene(folder)) {
        rt::Image seen = rt::read_png(page.picture);
        auto parts = parts_of(seen);
        pages.push_back({std::move(page.words), std::move(seen), std::move(parts)});
    }
    return pages;
}

/// Returns the approximate share of the area in which two pages differ, from 0 to 1.
float differs(const Page& one, const Page& other) {
    constexpr int kClearly = 28;
    if (one.parts.size() != other.parts.size()) return 1;
    int count = 0;
    for (std::size_t i = 0; i < one.parts.size(); ++i) {
        int most = 0;
        for (int colour = 0; colour < 3; ++colour)
            most = std::max(most, std::abs(one.parts[i][colour] - other.parts[i][colour]));
        count += most > kClearly;
    }
    return static_cast<float>(count) / static_cast<float>(one.parts.size());
}

using Pair = std::pair<const Page*, const Page*>;

/// Matches the pages of two versions of a scene in order. A page that was added or removed is
/// paired with null.
std::vector<Pair> side_by_side(const std::vector<Page>& before, const std::vector<Page>& now) {
    constexpr float kOtherWords = 0.5F, kSameWords = 0.2F, kAlone = 0.3F;
    constexpr int kFar = 40;
    struct Way {
        float cost = 1e9F;
        /// The last step: `both` = two matching pages, `gone` = a page only in `before`, `fresh` =
        /// a page only in `now`.
        enum { nothing, both, gone, fresh } last = nothing;
    };
    const int rows = static_cast<int>(before.size()), columns = static_cast<int>(now.size());
    std::vector<std::vector<Way>> ways(rows + 1, std::vector<Way>(columns + 1));
    ways[0][0].cost = 0;
    const int far = kFar + std::abs(rows - columns);
    for (int i = 0; i <= rows; ++i) {
        for (int j = std::max(0, i - far); j <= std::min(columns, i + far); ++j) {
            Way& best = ways[i][j];
            const auto offer = [&](const Way& way, float cost, auto last) {
                if (way.cost + cost < best.cost) best = {way.cost + cost, last};
            };
            if (i && j) {
                const Page &one = before[i - 1], &other = now[j - 1];
                const float looks = differs(one, other);
                const float cost = one.words != other.words ? kOtherWords + looks
                                   : one.words.empty()      ? looks
                                                            : kSameWords * looks;
                offer(ways[i - 1][j - 1], cost, Way::both);
            }
            if (i) offer(ways[i - 1][j], kAlone, Way::gone);
            if (j) offer(ways[i][j - 1], kAlone, Way::fresh);
        }
    }
    std::vector<Pair> pairs;
    for (int i = rows, j = columns; i || j;) {
        const auto last = ways[i][j].last;
        pairs.emplace_back(last == Way::fresh ? nullptr : &before[i - 1],
                           last == Way::gone ? nullptr : &now[j - 1]);
        if (last != Way::fresh) --i;
        if (last != Way::gone) --j;
    }
    std::ranges::reverse(pairs);
    return pairs;
}

bool is_clearly_other(rt::Rgba8 a, rt::Rgba8 b) {
    constexpr int kClearly = 60;  // out of 765, the sum of the three colour channels
    return std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b) > kClearly;
}

/// Whether the other picture has this colour at the same position or one pixel away.
bool is_near(rt::Rgba8 dot, const rt::Image& other, int x, int y) {
    for (int j = std::max(0, y - 1); j <= std::min(other.height - 1, y + 1); ++j)
        for (int i = std::max(0, x - 1); i <= std::min(other.width - 1, x + 1); ++i)
            if (!is_clearly_other(dot, other.at(i, j))) return true;
    return false;
}

/// Whether a pixel has visibly changed. Ignores edges that have moved by one pixel. This happens
/// when a sprite sheet gets longer, and players don't notice it.
bool is_changed(const rt::Image& one, const rt::Image& other, int x, int y) {
    const rt::Rgba8 a = one.at(x, y), b = other.at(x, y);
    return is_clearly_other(a, b) && !(is_near(a, other, x, y) && is_near(b, one, x, y));
}

struct Patch {
    int left = 0, top = 0, right = -1, bottom = -1, dots = 0;
};

/// Returns the rectangle that contains all changed pixels, and their number.
Patch where_changed(const rt::Image& one, const rt::Image& other) {
    Patch patch{one.width, one.height, -1, -1, 0};
    for (int y = 0; y < one.height; ++y) {
        for (int x = 0; x < one.width; ++x) {
            if (!is_changed(one, other, x, y)) continue;
            patch = {std::min(patch.left, x), std::min(patch.top, y), std::max(patch.right, x),
                     std::max(patch.bottom, y), patch.dots + 1};
        }
    }
    return patch;
}

constexpr int kSeen = 20;  ///< fewer changed pixels are ignored

/// Whether a picture without dialogue also appears nearby in the other version of the scene. These
/// pictures are taken at fixed intervals, so they shift if the scene's timing has changed.
bool is_seen_nearby(const Page& page, const std::vector<Page>& others, std::ptrdiff_t place) {
    constexpr std::ptrdiff_t kNear = 4;
    if (!page.words.empty()) return false;
    const std::ptrdiff_t last = std::min(place + kNear + 1, std::ssize(others));
    for (std::ptrdiff_t i = std::max<std::ptrdiff_t>(place - kNear, 0); i < last; ++i)
        if (others[i].words.empty() && where_changed(page.seen, others[i].seen).dots < kSeen)
            return true;
    return false;
}

/// Remembers which changes of a scene were already reported. For example, a chair that was moved
/// differs on every following page, but is only reported once.
class Shown {
  public:
    /// Whether two pictures differ in a way that wasn't reported yet. Marks the difference as
    /// reported.
    bool is_new(const rt::Image& one, const rt::Image& other) {
        if (before_.pixels.empty()) before_ = now_ = rt::Image(one.width, one.height);
        int fresh = 0;
        for (int y = 0; y < one.height; ++y) {
            for (int x = 0; x < one.width; ++x) {
                if (!is_changed(one, other, x, y)) continue;
                const rt::Rgba8 a = one.at(x, y), b = other.at(x, y);
                rt::Rgba8 &before = before_.at(x, y), &now = now_.at(x, y);
                fresh += is_clearly_other(a, before) || is_clearly_other(b, now);
                before = a, now = b;
            }
        }
        return fresh >= kSeen;
    }

  private:
    rt::Image before_, now_;
};

/// Draws a thin frame around the changed area.
void mark(rt::Image& sheet, int left, int top, const rt::Image& picture, const Patch& patch) {
    constexpr rt::Rgba8 kMark{255, 0, 160, 255};
    constexpr int kAround = 4;
    const int x0 = std::max(0, patch.left - kAround), y0 = std::max(0, patch.top - kAround);
    const int x1 = std::min(picture.width - 1, patch.right + kAround),
              y1 = std::min(picture.height - 1, patch.bottom + kAround);
    for (int x = x0; x <= x1; ++x)
        sheet.at(left + x, top + y0) = sheet.at(left + x, top + y1) = kMark;
    for (int y = y0; y <= y1; ++y)
        sheet.at(left + x0, top + y) = sheet.at(left + x1, top + y) = kMark;
}

/// Writes contact sheets with four changed pages each: the old version on the left, the new one on
/// the right.
class Sheets {
  public:
    explicit Sheets(fs::path folder, std::string name)
        : folder_(std::move(folder)), name_(std::move(name)) {}

    void add(const Pair& pair, const Patch& patch) {
        constexpr int kRows = 4, kGap = 4;
        const rt::Image& some = (pair.second ? pair.second : pair.first)->seen;
        if (row_ == 0)
            sheet_ = rt::Image(2 * some.width + kGap, kRows * (some.height + kGap) - kGap,
                               {255, 255, 255, 255});
        int left = 0;
        const int top = row_ * (some.height + kGap);
        for (const Page* page : {pair.first, pair.second}) {
            if (page) {
                const rt::Image& seen = page->seen;
                for (int y = 0; y < seen.height; ++y)
                    std::copy_n(&seen.at(0, y), seen.width, &sheet_.at(left, top + y));
                if (patch.dots) mark(sheet_, left, top, seen, patch);
            }
            left += some.width + kGap;
        }
        if (++row_ == kRows) write();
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

/// Returns the folders of the scenes in both versions, by the name of the scene. The name is the
/// part after the first space: the number before it counts the questions of a play, and may have
/// changed.
std::map<std::string, std::pair<fs::path, fs::path>> scenes_of(const fs::path& before,
                                                               const fs::path& now) {
    std::map<std::string, std::pair<fs::path, fs::path>> scenes;
    const auto name = [](const fs::directory_entry& scene) {
        const std::string whole = scene.path().filename().string();
        return whole.substr(whole.find(' ') + 1);
    };
    for (const auto& scene : fs::directory_iterator(before)) scenes[name(scene)].first = scene;
    for (const auto& scene : fs::directory_iterator(now)) scenes[name(scene)].second = scene;
    return scenes;
}

}  // namespace

void compare_scenes(const fs::path& before, const fs::path& now, const fs::path& sheets) {
    Sheets all(sheets, now.filename().string());
    for (const auto& [scene, folders] : scenes_of(before, now)) {
        const std::vector<Page> old = read(folders.first), fresh = read(folders.second);
        Shown shown;
        std::ptrdiff_t was = 0, is = 0;  // number of pages processed in each version
        for (const Pair& pair : side_by_side(old, fresh)) {
            const bool both = pair.first && pair.second;
            const Patch patch = both ? where_changed(pair.first->seen, pair.second->seen) : Patch{};
            was += pair.first != nullptr;
            is += pair.second != nullptr;
            if (both && (patch.dots < kSeen || !shown.is_new(pair.first->seen, pair.second->seen)))
                continue;
            if ((!pair.first || is_seen_nearby(*pair.first, fresh, is)) &&
                (!pair.second || is_seen_nearby(*pair.second, old, was)))
                continue;
            all.add(pair, patch);
            const auto place = pair.second ? pair.second - fresh.data() : pair.first - old.data();
            std::cout << now.filename().string() << ' ' << scene << ' ' << place + 1
                      << (both          ? ""
                          : pair.second ? " new"
                                        : " gone")
                      << ": " << (pair.second ? pair.second : pair.first)->words << std::endl;
        }
    }
    all.write();
}

}  // namespace seirinki
