#include "bake/map_ground.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

namespace bake {
namespace {

/// Returns a pseudo-random number for each cell. The bits have to be mixed well, otherwise the
/// results would form visible diagonal lines.
unsigned chance_at(int x, int y) {
    unsigned chance = static_cast<unsigned>(x) * 73856093U ^ static_cast<unsigned>(y) * 19349663U;
    chance = (chance ^ chance >> 15) * 0x2c1b3c6dU;
    chance = (chance ^ chance >> 12) * 0x297a2d39U;
    return chance ^ chance >> 15;
}

/// Returns the drawing for quarter `q` (0 to 3) of a cell that belongs to a patch: ground with its
/// own edges, such as a path. `beside` (left or right), `along` (above or below) and `between`
/// (diagonal) say which neighbours belong to the patch, too. There is an edge towards the others.
const int& part_of_patch(const Tile& patch, int q, bool beside, bool along, bool between) {
    const int right = q % 2, low = q / 2;
    int column = beside ? 2 - right : 3 * right, row = along ? 2 - low : 3 * low;
    if (beside && along) {
        column = between ? 2 + right : right;
        row = 4 + low;
    }
    return patch.parts[row * patch.width + column];
}

}  // namespace

int GroundLook::part(int x, int y, int q) const {
    const Tile& whole = tile(x, y);
    if (whole.patch) return patch_part(whole, x, y, q);
    if (whole.is_face()) return wall_part(whole, x, y, q);
    if (const int* bent = bend_part(x, y, q, false)) return *bent;
    if (const Tile* rim = sister(x, y, "-rim"); rim && harm(x, y, 0, 0))
        return harm_part(whole, *rim, x, y, q);
    if (const Tile* sill = sister(x, y, "-sill")) {
        const int edge = harm(x, y, q % 2 ? 1 : -1, 0) + 2 * harm(x, y, 0, q / 2 ? 1 : -1);
        if (edge) return sill->parts[q / 2 * sill->width + 2 * (edge - 1) + q % 2];
    }
    if (const Tile* ends = sister(x, y, "-shaded-ends"); ends && y > 0) {
        // Where the wall above ends, its shadow ends as well.
        if (this->tile(x, y - 1).is_face() && ends_shade(x + (q % 2 ? 1 : -1), y - 1))
            return ends->parts[q];
    }
    if (const Tile* lights = sister(x, y, "-lights"); lights && !in_shade(x, y))
        return lit_part(*lights, x, y, q);
    const Tile& tile = variant(whole, x, y);
    const int above = tile.land == kOpen ? y : run(x, y, -1);
    const int column = (2 * x + q % 2) % tile.width, row = (2 * above + q / 2) % tile.height;
    return tile.parts[row * tile.width + column];
}

/// Whether the neighbouring cell has damaging ground and can be on the screen together with this
/// one.
bool GroundLook::harm(int x, int y, int dx, int dy) const {
    return map_.letters.at(letter_at(map_, x + dx, y + dy)).tile.ends_with("-harm") &&
           !leaves_view(x, y, x + dx, y + dy);
}

/// Returns the drawing for quarter `q` of a cell with damaging ground. Such ground has a rim, and
/// the game doesn't recognise a cell that only shows pieces of the rim. At least one quarter has to
/// show the inside of the ground, or the variant `-above-edge` that is used at its lower edge. If
/// none does, the first quarter shows the inside.
int GroundLook::harm_part(const Tile& tile, const Tile& rim, int x, int y, int q) const {
    const int inside = tile.parts[0], above_edge = sister(x, y, "-above-edge")->parts[0];
    const auto part = [&](int quarter) {
        const int right = quarter % 2, low = quarter / 2;
        const int dx = right ? 1 : -1, dy = low ? 1 : -1;
        const auto same = [&](int nx, int ny) {
            return seen_at(nx, ny) == letter_at(map_, x, y) || leaves_view(x, y, nx, ny);
        };
        const bool beside = same(x + dx, y), along = same(x, y + dy);
        if (beside && along && same(x + dx, y + dy)) return inside;
        if (beside && !along && low) return above_edge;
        return part_of_patch(rim, quarter, beside, along, false);
    };
    const std::array parts{part(0), part(1), part(2), part(3)};
    const bool known = std::ranges::any_of(
        parts, [&](int number) { return number == inside || number == above_edge; });
    return known || q > 0 ? parts[q] : inside;
}

bool GroundLook::beside_harm(int x, int y) const {
    return harm(x, y, -1, 0) || harm(x, y, 1, 0) || harm(x, y, 0, -1) || harm(x, y, 0, 1);
}

const Tile* GroundLook::sister(int x, int y, const char* how) const {
    const auto found = ground_.find(map_.letters.at(letter_at(map_, x, y)).tile + how);
    return found == ground_.end() ? nullptr : &found->second;
}

/// Whether this cell casts no shadow, so that the shadow of a wall beside it ends here. Floors and
/// ledges cast none.
bool GroundLook::ends_shade(int x, int y) const {
    const Tile& tile = this->tile(x, y);
    return tile.land != kWall || (!tile.patch && !tile.is_face());
}

/// Whether a wall casts its shadow on this cell and the ground has tiles for that.
bool GroundLook::in_shade(int x, int y) const {
    return y > 0 && this->tile(x, y - 1).is_face() &&
           (sister(x, y, "-shaded") || sister(x, y, "-below-wall"));
}

/// Returns the tile for a cell of floor: shaded below a wall, and occasionally worn or cracked, if
/// there are tiles for that.
const Tile& GroundLook::variant(const Tile& tile, int x, int y) const {
    constexpr int kAcross = 7, kDown = 4;
    const auto called = [&](const char* how) -> const Tile& {
        const Tile* found = sister(x, y, how);
        return found ? *found : tile;
    };
    if (tile.land != kOpen) return tile;
    if (this->tile(x, y > 0 ? y - 1 : 0).is_face()) return called("-shaded");
    // One cell in each block is worn or cracked, and two such cells are never next to each other.
    // Neighbouring blocks alternate between the two tiles, so that the same crack isn't visible
    // twice.
    const int row = y / kDown, column = (x + row % 2 * 2) / kAcross;
    const unsigned chance = chance_at(column, row);
    const int at_x = static_cast<int>(chance % (kAcross - 1));
    const int at_y = static_cast<int>(chance / kAcross % (kDown - 1));
    if ((x + row % 2 * 2) % kAcross != at_x || y % kDown != at_y) return tile;
    if (covered_[y][x]) return tile;  // part of the crack would show next to the crate
    if (sister(x, y, "-sill") && beside_harm(x, y)) return tile;
    return called((column + row) % 2 ? "-worn" : "-cracked");
}

/// Returns how the corner of a cell is lit: 0 = normal, 1 = shaded, 2 = lit. Open ground has large
/// patches of light and shade. They run diagonally, because along rows and columns of cells they
/// would have straight edges. There are none next to other kinds of ground.
int GroundLook::light_at(int x, int y) const {
    const auto wave = [](int at_x, int at_y) {
        return std::sin(at_x * 0.37 + at_y * 0.23 + 1.3 * std::sin(at_y * 0.29)) *
               std::sin(at_y * 0.39 - at_x * 0.25 + 1.3 * std::sin(at_x * 0.23));
    };
    constexpr double kFrom = 0.25;
    if (std::abs(wave(x, y)) < kFrom) return 0;
    const std::string& ground = map_.letters.at(letter_at(map_, x, y)).tile;
    for (int i = 1; i < 4; ++i) {
        const int nx = x - i % 2, ny = y - i / 2;
        if (nx < 0 || ny < 0 || map_.letters.at(seen_at(nx, ny)).tile != ground) return 0;
        if (in_shade(nx, ny)) return 0;
    }
    if (wave(x, y) > 0) return 1;
    for (int i = 0; i < 9; ++i) {  // no cell has both lit and shaded corners
        if (wave(x + i % 3 - 1, y + i / 3 - 1) >= kFrom) return 0;
    }
    return 2;
}

/// Returns the piece that shows the light on a cell. `lights` has one cell for each combination of
/// shaded corners, followed by one for each combination of lit corners.
int GroundLook::lit_part(const Tile& lights, int x, int y, int q) const {
    constexpr int kAcross = 8, kCorners = 16;
    std::array<int, 3> corners{};
    for (int i = 0; i < 4; ++i) {
        const int nx = x + i % 2, ny = y + i / 2;
        const bool inside = nx < map_.width() && ny < map_.height();
        corners[inside ? light_at(nx, ny) : 0] += 1 << i;
    }
    const int cell = corners[1] ? corners[1] : kCorners + corners[2];
    return lights
        .parts[(2 * (cell / kAcross) + q / 2) * lights.width + 2 * (cell % kAcross) + q % 2];
}

/// Returns the letter of the ground that is visible here. A secret passage looks like other ground,
/// so its neighbours have no edge towards it.
char GroundLook::seen_at(int x, int y) const {
    for (const Spot& spot : map_.spots) {
        if (spot.kind == Spot::secret && spot.place.holds(x, y))
            return letter_at(map_, spot.to_x + x - spot.place.x, spot.to_y + y - spot.place.y);
    }
    return letter_at(map_, x, y);
}

/// Returns how many cells of the same ground follow above (-1) or below (1).
int GroundLook::run(int x, int y, int way) const {
    int cells = 0;
    for (int next = y + way; next >= 0 && next < map_.height(); next += way, ++cells) {
        if (seen_at(x, next) != seen_at(x, y)) break;
    }
    return cells;
}

/// Returns the row of the wall's tile for the upper or (`low`) lower half of a cell. Rows are
/// counted from the top of the wall on the map. A wall that is one cell high shows the first and
/// the last row.
int GroundLook::wall_row(const Tile& tile, int x, int y, int low) const {
    const int above = run(x, y, -1), below = run(x, y, 1);
    if (above + below == 0) return low * (tile.height - 1);
    // High rock has a top edge and a foot, without repeating bands between them.
    if (above > 0 && below > 0 && sister(x, y, "-meets")) return 2;
    if (above > 0 && below == 0 && sister(x, y, "-meets")) return 2 + low;
    return (2 * above + low) % tile.height;
}

/// Returns the piece of a wall's face. Its corner is visible where the wall ends or stands in front
/// of the neighbouring piece, if there are tiles for that.
int GroundLook::wall_part(const Tile& tile, int x, int y, int q) const {
    const int above = run(x, y, -1), below = run(x, y, 1);
    const int right = q % 2, next = x + (right ? 1 : -1);
    const int row = wall_row(tile, x, y, q / 2);
    const char self = letter_at(map_, x, y), other = seen_at(next, y);
    const std::string& ends = map_.letters.at(self).middle;
    // Steps have a stone border on each side.
    const Tile* cheek = this->tile(next, y).land == kStairs ? sister(x, y, "-by-steps") : nullptr;
    if (cheek && other != self) return cheek->parts[row * cheek->width + right];
    if (!ends.empty() && other != self) return middle_part(ends, x, y, 2 * row + right);
    // The front of a wall starts with different tiles if the wall's top is visible above it.
    const bool below_top = above == 0 && y > 0 && this->tile(x, y - 1).patch &&
                           this->tile(x, y - 1).land == kWall && !leaves_view(x, y, x, y - 1);
    const Tile* capped = below_top && !(q / 2 && below == 0) ? sister(x, y, "-capped") : nullptr;
    if (capped) return capped->parts[q / 2 * capped->width + (2 * x + right) % capped->width];
    const Tile* rim = above + q / 2 == 0 && y > 0 ? sister(x, y, "-rim") : nullptr;
    if (rim && !leaves_view(x, y, x, y - 1)) {
        const bool goes_on = this->tile(next, y).land == kWall;
        if (this->tile(x, y - 1).land != kWall) {
            // This part of the wall stands in front of the neighbouring one, so its side is
            // visible.
            if (other == self && run(next, y, 1) < below && !leaves_view(x, y, next, y))
                return rim->parts[6 + right];
            return rim->parts[goes_on ? 1 + right : 3 * right];
        }
        // There is rock above this cell, but floor diagonally above it: show the corner of that
        // floor.
        if (goes_on && this->tile(next, y - 1).land != kWall && !leaves_view(x, y, next, y - 1))
            return rim->parts[4 + right];
    }
    // The wall begins in this row in the neighbouring column, but higher up in this one: show the
    // corner of the floor above the neighbouring piece.
    const Tile* lower = above > 0 && q / 2 == 0 && other == self ? sister(x, y, "-rim") : nullptr;
    if (lower && lower->width > 8 && this->tile(next, y - 1).land != kWall &&
        !leaves_view(x, y, next, y - 1))
        return lower->parts[8 + right];
    const Tile* corner = sister(x, y, "-ends");
    if (corner && !leaves_view(x, y, next, y)) {
        const Tile& beside = this->tile(next, y);
        const bool ledge = beside.land == kWall && !beside.patch && !beside.is_face();
        const bool middle = above > 0 && below > 0;  // the middle of high rock
        const bool free = beside.land != kWall || (ledge && middle);
        const bool in_front = (ledge && !middle) || (other == self && run(next, y, 1) < below);
        const bool shaded =
            corner->width > 4 && !in_front && beside.land == kOpen && in_shade(next, y);
        const int column = right + 2 * in_front + 4 * shaded;
        if ((free || in_front) && column < corner->width)
            return corner->parts[row * corner->width + column];
    }
    return tile.parts[row * tile.width + (2 * x + right) % tile.width];
}

/// Returns the piece for the top of a rock next to a cell that shows the front of a wall, or null.
const int* GroundLook::rock_beside_face(int x, int y, int q) const {
    const int next = x + (q % 2 ? 1 : -1), low = q / 2;
    const Tile& face = tile(next, y);
    const Tile* meets = face.is_face() ? sister(next, y, "-meets") : nullptr;
    if (!meets || leaves_view(x, y, next, y)) return nullptr;
    const auto open = [&](int nx, int ny) {
        return ny >= 0 && ny < map_.height() && tile(nx, ny).land != kWall &&
               !leaves_view(x, y, nx, ny);
    };
    int row = wall_row(face, next, y, low);
    if (low && open(x, y + 1)) return nullptr;  // the rock shows its own edge instead
    if (row == 0 && open(x, y - 1))
        row = 5;
    else if (row == 0 && open(next, y - 1))
        row = 4;
    else if (!low && open(x, y - 1))
        return nullptr;
    return &meets->parts[row * meets->width + q % 2];
}

/// Returns the piece of a cloud at this place in the sky, or null. Each block of cells has one
/// cloud at a random position, if there is room for all of it.
const int* GroundLook::cloud_part(int x, int y, int q) const {
    constexpr int kAcross = 4, kDown = 2, kLong = 2;
    const auto clouds = ground_.find("clouds-apart");
    if (clouds == ground_.end()) return nullptr;
    const int row = y / kDown, shift = static_cast<int>(chance_at(0, row) % kAcross);
    const int column = (x + shift) / kAcross;
    const unsigned chance = chance_at(column, row);
    const int left = column * kAcross - shift + static_cast<int>(chance % (kAcross - kLong + 1));
    const int top = row * kDown + static_cast<int>(chance / 8 % kDown);
    if (y != top || x < left || x >= left + kLong) return nullptr;
    // Keep clouds away from floors. The side of a floor is visible in the two cells of sky below
    // it.
    for (int ny = top - 3; ny <= top + 1; ++ny) {
        for (int nx = left - 1; nx <= left + kLong; ++nx) {
            const bool inside = nx >= 0 && ny >= 0 && nx < map_.width() && ny < map_.height();
            if (inside && !leaves_view(x, y, nx, ny) && seen_at(nx, ny) != seen_at(x, y))
                return nullptr;
        }
    }
    const Tile& tile = clouds->second;
    const int form = (3 * column + 2 * row) % (tile.height / 2);  // never two alike side by side
    return &tile.parts[(2 * form + q / 2) * tile.width + 2 * (x - left) + q % 2];
}

/// Returns the piece of a patch for a quarter of a cell. It depends on the neighbours beside it,
/// above or below it, and diagonal to it.
int GroundLook::patch_part(const Tile& tile, int x, int y, int q) const {
    const int right = q % 2, low = q / 2;
    const int dx = right ? 1 : -1, dy = low ? 1 : -1;
    const char self = letter_at(map_, x, y);
    if (const int* part = tile.land == kWall ? rock_beside_face(x, y, q) : nullptr) return *part;
    const auto same = [&](int nx, int ny) {
        const char other = seen_at(nx, ny);
        if (other == self || leaves_view(x, y, nx, ny)) return true;
        // Paths continue without an edge into other paths, stairs and ground that is drawn on top
        // of them.
        const Tile& next = this->tile(nx, ny);
        // The top of a rock has no edge towards the rock's own front, if there are tiles for that.
        if (tile.land == kWall && next.is_face())
            return sister(x, y, "-faced") && (ny > y || !sister(nx, ny, "-meets"));
        // A wall within a room continues into the walls around the room.
        if (tile.ground == "wall-top" && next.ground == "hall-top") return next.patch || ny > y;
        // Water continues below a pier.
        if (tile.ground == "water" && next.patch && next.under == tile.ground) return true;
        // Sand has no edge towards a pond, because the pond's tiles show the shore.
        const auto has_shore = [&](int at_x, int at_y, const Tile& sand) {
            const Tile* shore = sister(at_x, at_y, "-on-way");
            return shore && sand.patch && shore->under == sand.ground;
        };
        if (tile.land != kOpen) return has_shore(x, y, next);
        // The rim of an iron floor doesn't cross the exit.
        if (tile.ground == "iron" && map_.leads_down(nx, ny)) return true;
        if (next.land != kOpen && has_shore(nx, ny, tile)) return true;
        if (tile.closed) return next.land == kStairs;
        // Grass in a hall reaches its walls.
        if (tile.ground == "grass" && next.ground == "hall-top") return true;
        constexpr std::array<std::string_view, 3> kPaved{"paving", "marble", "cobble"};
        const bool paved = std::ranges::find(kPaved, tile.ground) != kPaved.end();
        // No ground has an edge towards a wall with battlements. Paving, narrow paths (which lead
        // to a door) and ground with variants for a wall's shadow have no edge towards the front of
        // any wall above them.
        const bool leads_in =
            tile.ground == "earth" && seen_at(x - 1, y) != self && seen_at(x + 1, y) != self;
        if (next.battlements ||
            (ny < y && next.is_face() && (paved || leads_in || sister(x, y, "-shade-ends"))))
            return true;
        // The tiles for the corners of a rock also show the ground beside it.
        const Tile* ends = sister(nx, ny, "-ends");
        if (ends && ends->ground == tile.ground) return true;
        return next.land == kStairs || next.under == tile.ground ||
               (next.land == kOpen && next.patch && !next.raised() && !next.verge &&
                next.ground != tile.under);
    };
    const bool beside = same(x + dx, y), along = same(x, y + dy);
    const bool between = same(x + dx, y + dy);
    if (const int* part = beside ? end_of_side(x, y, q, between) : nullptr) return *part;
    if (const int* part = kerb_part(x, y, q, beside, along, between)) return *part;
    // Below the upper edge of a pit, its side is visible. If the pit ends directly below this cell,
    // the variant `-depth-foot` is used, which also shows the edge of what is there.
    const Tile* depth = sister(x, y, along ? "-depth" : "-depth-foot");
    const int above = run(x, y, -1), down = 2 * above + low;
    const bool below_edge = down > 0 && !leaves_view(x, y, x, y - above - 1);
    if (depth && below_edge && down <= depth->height)
        return depth_part(*depth, x, y, q, beside, between);
    if (const int* part = bend_part(x, y, q, !beside && !along)) return *part;
    if (beside && along) {
        const std::string& middle = map_.letters.at(self).middle;
        if (between && !middle.empty()) return middle_part(middle, x, y, q);
        const int* cloud = tile.ground == "open-sky" ? cloud_part(x, y, q) : nullptr;
        if (cloud) return *cloud;
        const Tile& worn = variant(tile, x, y);
        const auto all_around = [&] {
            for (int i = 0; i < 9; ++i) {
                if (!same(x + i % 3 - 1, y + i / 3 - 1)) return false;
            }
            return true;
        };
        if (&worn != &tile && all_around()) return worn.parts.at(q);
        if (between && sister(x, y, "-deep")) return deep_part(tile, x, y, q);
    }
    // If the front of another rock is visible beside this cell, show it instead of floor.
    const Tile* faced = sister(x, y, "-faced");
    const auto rock = [&](int ny) {
        return this->tile(x + dx, ny).is_face() && sister(x + dx, ny, "-ends");
    };
    const bool floor_beyond = !along && this->tile(x, y + dy).land != kWall;
    const bool stands_out = faced && (rock(y) || (beside && !floor_beyond && rock(y + dy)));
    // The tiles at the edge of a patch also show some of the floor beside it. If this floor is in
    // the shadow of a wall, use tiles that show it shaded. A pit or path directly below the wall is
    // in the shadow itself.
    const bool below = tile.land != kWall && y > 0 && this->tile(x, y - 1).is_face();
    const bool lit = !below && (beside || tile.land == kOpen);
    const Tile* shade_ends =
        below && ends_shade(x + dx, y - 1) ? sister(x, y, "-shade-ends") : nullptr;
    const Tile* below_wall = lit ? nullptr : shade_ends ? shade_ends : sister(x, y, "-below-wall");
    const bool shaded = below_wall && (below || in_shade(x + dx, y));
    const Tile& shown = stands_out ? *faced : shaded ? *below_wall : tile;
    return part_of_patch(shown, q, beside, along, between);
}

/// Returns the letter of the path that surrounds this corner of the cell, or 0. The path then
/// covers the corner, so that it looks less angular. Terraces keep their corners.
char GroundLook::bend(int x, int y, int dx, int dy) const {
    const int nx = x + dx, ny = y + dy;
    if (std::min({x, nx, y - 1, ny - 1}) < 0 || std::max(x, nx) >= map_.width() ||
        std::max(y, ny) >= map_.height())
        return 0;
    const char way = seen_at(nx, ny);
    if (seen_at(nx, y) != way || seen_at(x, ny) != way) return 0;
    const Tile* bends = sister(nx, ny, "-bends");
    const Tile& plain = tile(x, y);
    if (!bends || plain.raised()) return 0;
    // Ice floes are surrounded by water. Water has no `ground`, so the name of its tile is
    // compared.
    const std::string& around =
        plain.land == kOpen ? plain.ground : map_.letters.at(seen_at(x, y)).tile;
    if (around != bends->under) return 0;
    const bool knows_shade = sister(nx, ny, "-bends-below-wall");
    for (const auto& [cx, cy] : {std::pair{x, y}, {nx, y}, {x, ny}, {nx, ny}}) {
        if (leaves_view(x, y, cx, cy)) return 0;
        if (!knows_shade && tile(cx, cy - 1).is_face()) return 0;
    }
    return way;
}

/// Returns the piece that smooths a diagonal path, or null. Without these pieces, the path would
/// look like stairs. They cut its outer corners and fill its inner ones.
const int* GroundLook::bend_part(int x, int y, int q, bool corner) const {
    const int right = q % 2, low = q / 2, dx = right ? 1 : -1, dy = low ? 1 : -1;
    const auto piece = [&](char way, int cell) -> const int* {
        if (!way) return nullptr;
        const bool shaded = tile(x, y - 1).is_face();
        const char* how = !shaded                     ? "-bends"
                          : ends_shade(x + dx, y - 1) ? "-bends-shade-ends"
                                                      : "-bends-below-wall";
        const Tile& bends = ground_.at(map_.letters.at(way).tile + how);
        return &bends.parts[(cell / 2 * 2 + low) * bends.width + cell % 2 * 2 + right];
    };
    if (const int* cut = piece(bend(x, y, dx, dy), 0)) return cut;
    if (corner) {
        const char beside = bend(x + dx, y, -dx, -dy);
        return piece(beside ? beside : bend(x, y + dy, -dx, -dy), 1);
    }
    if (const int* upright = piece(bend(x + dx, y, -dx, dy), 2)) return upright;
    if (const int* level = piece(bend(x, y + dy, dx, -dy), 3)) return level;
    return piece(bend(x + dx, y + dy, -dx, -dy), 4);
}

/// Returns the kerb where paving meets an earth path, or null.
const int* GroundLook::kerb_part(int x, int y, int q, bool beside, bool along, bool between) const {
    const Tile* kerb = sister(x, y, "-on-way");
    if (!kerb) return nullptr;
    const int right = q % 2, low = q / 2, dx = right ? 1 : -1, dy = low ? 1 : -1;
    const auto way = [&](int nx, int ny) {
        const Tile& next = tile(nx, ny);
        return next.patch && next.ground == kerb->under && !leaves_view(x, y, nx, ny);
    };
    const bool way_beside = way(x + dx, y), way_along = way(x, y + dy);
    const bool inner = beside && along && !way_beside && !way_along;
    if (!way_beside && !way_along && !(inner && way(x + dx, y + dy))) return nullptr;
    const Tile* ends = sister(x, y, "-on-way-ends");
    if (ends && !inner && (way_beside ? !along && !way_along : !beside))
        return &ends->parts[low * ends->width + 2 * way_along + right];
    // Where the edge of the path meets the paving, the kerb has different tiles.
    const Tile* joins = sister(x, y, "-on-way-joins");
    if (joins && beside && along && way_beside != way_along && !between)
        return &joins->parts[low * joins->width + 2 * way_along + right];
    return &part_of_patch(*kerb, q, beside && !way_beside, along && !way_along, false);
}

/// Returns the distance of a cell from the edge of its patch, up to `most`.
int GroundLook::inside(int x, int y, int most) const {
    const char self = letter_at(map_, x, y);
    for (int far = 1; far <= most; ++far) {
        for (int i = -far; i <= far; ++i) {
            for (const auto& [nx, ny] : {std::pair{x + i, y - far},
                                         {x + i, y + far},
                                         {x - far, y + i},
                                         {x + far, y + i}}) {
                if (seen_at(nx, ny) != self && !leaves_view(x, y, nx, ny)) return far - 1;
            }
        }
    }
    return most;
}

/// Marks the cells that are covered by things and boxes.
void GroundLook::find_covered(const Tiles& things) {
    covered_.assign(map_.height(), std::vector<char>(map_.width()));
    for (const Thing& thing : map_.things) {
        const Tile& tile = things.at(thing.name);
        // Things without a line number are the walls of rooms.
        if (tile.flat || thing.line == 0) continue;
        const int right = std::min(map_.width(), (thing.x + tile.width + 1) / 2);
        const int end = std::min(map_.height(), (thing.y + tile.height + 1) / 2);
        for (int y = std::max(0, thing.y / 2); y < end; ++y) {
            for (int x = std::max(0, thing.x / 2); x < right; ++x) covered_[y][x] = 1;
        }
    }
    for (const BoxText& box : map_.boxes) {
        if (box.x < map_.width() && box.y < map_.height()) covered_[box.y][box.x] = 1;
    }
}

/// Marks the cells that are at least two cells from the edge of their patch. The first such row of
/// a pit is left out, because the pit's side is visible there. Small groups are left out as well,
/// because they would look like holes.
void GroundLook::find_deep_ground() {
    constexpr int kDeep = 2, kFewest = 24;
    std::vector<std::vector<char>> found(map_.height(), std::vector<char>(map_.width()));
    for (int y = 0; y < map_.height(); ++y) {
        for (int x = 0; x < map_.width(); ++x)
            found[y][x] = sister(x, y, "-deep") && inside(x, y, kDeep) == kDeep &&
                          !(sister(x, y, "-depth") && run(x, y, -1) == kDeep);
    }
    // Only squares of 2 × 2 cells count, because a narrow strip would look like a stain.
    deep_.assign(map_.height(), std::vector<char>(map_.width()));
    for (int y = 0; y + 1 < map_.height(); ++y) {
        for (int x = 0; x + 1 < map_.width(); ++x) {
            if (found[y][x] && found[y][x + 1] && found[y + 1][x] && found[y + 1][x + 1])
                deep_[y][x] = deep_[y][x + 1] = deep_[y + 1][x] = deep_[y + 1][x + 1] = 1;
        }
    }
    found = deep_;
    for (int y = 0; y < map_.height(); ++y) {
        for (int x = 0; x < map_.width(); ++x) {
            std::vector<std::pair<int, int>> patch;
            const auto take = [&](int nx, int ny) {
                if (nx < 0 || ny < 0 || nx >= map_.width() || ny >= map_.height()) return;
                if (std::exchange(found[ny][nx], 0)) patch.emplace_back(nx, ny);
            };
            take(x, y);
            for (std::size_t i = 0; i < patch.size(); ++i) {
                const auto [px, py] = patch[i];
                take(px - 1, py);
                take(px + 1, py);
                take(px, py - 1);
                take(px, py + 1);
            }
            if (patch.size() >= kFewest) continue;
            for (const auto& [px, py] : patch) deep_[py][px] = 0;
        }
    }
}

/// Returns the piece for rock that gets darker away from walkable ground: a patch within the patch.
int GroundLook::deep_part(const Tile& tile, int x, int y, int q) const {
    const Tile& deep = *sister(x, y, "-deep");
    const int right = q % 2, low = q / 2, dx = right ? 1 : -1, dy = low ? 1 : -1;
    const auto lies_deep = [&](int nx, int ny) {
        if (seen_at(nx, ny) != letter_at(map_, x, y)) return leaves_view(x, y, nx, ny);
        // The ground continues beyond the map's edge.
        return deep_[std::clamp(ny, 0, map_.height() - 1)][std::clamp(nx, 0, map_.width() - 1)] !=
               0;
    };
    if (!lies_deep(x, y)) return part_of_patch(tile, q, true, true, true);
    return part_of_patch(deep, q, lies_deep(x + dx, y), lies_deep(x, y + dy),
                         lies_deep(x + dx, y + dy));
}

/// Returns the piece for the side of a pit, which gets darker below the edge. The columns of
/// `depth` are:
/// - 0 and 3: the left and the right corner of the pit
/// - 1 and 2: two alternating pieces between them
/// - 4 and 5: the left and the right end of the side, where the pit reaches further up in the
///   neighbouring column
/// - 6 and 7: beside a corner of the floor on the left or on the right
int GroundLook::depth_part(const Tile& depth, int x, int y, int q, bool beside,
                           bool between) const {
    const int right = q % 2, above = run(x, y, -1);
    int column = beside ? 1 + right : 3 * right;
    if (beside && !between)
        column = 6 + right;
    else if (beside && run(x + (right ? 1 : -1), y, -1) > above)
        column = 4 + right;
    // A pit with a single row is dark immediately, otherwise it would look like a slab on the
    // floor.
    const int row = single_row(x, y) ? 2 : 2 * above + q / 2 - 1;
    return depth.parts[row * depth.width + column];
}

/// In a column where the pit reaches much further up than in the neighbouring one, returns the
/// drawing for the end of the neighbouring column's side. Returns null if no side ends here.
const int* GroundLook::end_of_side(int x, int y, int q, bool between) const {
    const Tile* cross = sister(x, y, "-cross");
    const Tile* foot = q / 2 && !between ? sister(x, y, "-cross-foot") : nullptr;
    if (foot) cross = foot;
    const int right = q % 2, low = q / 2, next = x + (right ? 1 : -1);
    if (!cross || leaves_view(x, y, next, y) || seen_at(next, y) != letter_at(map_, x, y))
        return nullptr;
    const int above = run(next, y, -1), row = 2 * above + low;
    // If the pit reaches only a little further up in this column, the side of this column is still
    // visible here, and not the end of the neighbouring one.
    const bool in_the_dark = 2 * (run(x, y, -1) - above) > cross->height;
    if (!in_the_dark || row >= cross->height || y == above) return nullptr;
    if (leaves_view(next, y, next, y - above - 1)) return nullptr;
    const int shown = low && single_row(next, y) ? 3 : row;  // as dark as the neighbouring side
    return &cross->parts[shown * cross->width + right];
}

int GroundLook::middle_part(const std::string& name, int x, int y, int part) const {
    const auto tile = ground_.find(name);
    if (tile == ground_.end()) fail_at(x, y, "there is no ground tile " + name);
    const auto& parts = tile->second.parts;
    return parts.at(part % parts.size());  // a single piece is the same everywhere
}

bool GroundLook::leaves_view(int x, int y, int nx, int ny) const {
    return map_.areas.size() > 1 && std::ranges::none_of(map_.areas, [&](const Box& area) {
               return area.holds(x, y) && area.holds(nx, ny);
           });
}

}  // namespace bake
