/*
 * Lays a grid of test points over the pictures of the map's characters and of things listed in a
 * text file, and asks the hit test what each point would meet. The caller passes in what counts as
 * a right answer, so people and things share one counting loop. Nothing is really clicked: only
 * the scroll position changes while counting, and it is put back.
 */
#include <ostream>
#include <sstream>
#include <string>

#include "field/actors/character_table.h"
#include "field/actors/events.h"
#include "field/actors/hits.h"
#include "field/actors/route.h"
#include "field/actors/tap_walk.h"
#include "runtime/files/files.h"
#include "state/game_system.h"
#include "workshop/play_game.h"

// Does what is drawn answer wherever one clicks its picture? One line for each thing:
// kind, name, place, how many of its points answer, how many there are.

namespace seirinki {
namespace {

constexpr int kStep = 15, kEdge = 12;  ///< dots between two clicks, and beside the picture's edge

// Points that are neither `right` nor `other` met nothing or a wall.
struct Count {
    int points = 0, right = 0, other = 0;
};

template <class Meant>
Count click_all(GameLib& app, const Body& picture, Meant meant) {
    Count count;
    // Only what is in view can be clicked.
    const int x0 = app.v2_scr_x[0], y0 = app.v2_scr_y[0];
    app.v2_scr_x[0] = picture.x - 500;
    app.v2_scr_y[0] = picture.y - 280;
    // A picture 54 dots wide is tried at 12, 27 and 42; one under 24 dots in either direction gets
    // no points.
    for (int y = picture.y + kEdge; y <= picture.y + picture.h - kEdge; y += kStep) {
        for (int x = picture.x + kEdge; x <= picture.x + picture.w - kEdge; x += kStep) {
            const int target = what_is_at(app, {x, y});
            ++count.points;
            if (meant(target)) {
                ++count.right;
            } else if (target > 0 && target != kTappedWall) {
                ++count.other;
            }
        }
    }
    app.v2_scr_x[0] = x0;
    app.v2_scr_y[0] = y0;
    return count;
}

void write(std::ostream& out, std::string_view kind, const std::string& name, const Body& at,
           const Count& count) {
    out << "survey " << kind << ' ' << name << ' ' << at.x / kCell << ' ' << at.y / kCell << ' '
        << count.right << ' ' << count.other << ' ' << count.points << std::endl;
}

}  // namespace

std::pair<int, int> PlayGame::on_screen(int cell_x, int cell_y, int dx, int dy) const {
    constexpr int kWide = 1000;  // the world is shown smaller than other maps
    // Two screen points give the scale: if they lie 2000 map dots apart, a spot 300 dots from the
    // corner is at 150. Multiplying before dividing keeps the precision.
    const Dot corner = dot_of_map(app_, 0, 0), far = dot_of_map(app_, kWide, kWide);
    const int x = (cell_x * kCell + dx - corner.x) * kWide / (far.x - corner.x);
    const int y = (cell_y * kCell + dy - corner.y) * kWide / (far.y - corner.y);
    return {x, y};
}

void PlayGame::survey(const std::filesystem::path& things, std::ostream& out) {
    GameLib& app = app_;
    for (int num = 1; num < app.eveChrCnt; ++num) {
        if (!gchr_chk_life(app, num) || has(app, num, flag::hidden)) continue;
        if (app.gchr_image_num[num] < 1 || lies_flat(app.gchr_char_type[num])) continue;
        if (!Scr_event_go_chk_sub(app, num, EventStart::ask)) continue;
        const Body feet = body(app, num);
        // Grows upwards only, so the printed row can lie above the feet.
        const Body picture = {feet.x, feet.y - 30, feet.w, feet.h + 30};  // people are taller
        write(out, "person", std::to_string(num), picture,
              click_all(app, picture, [&](int target) { return target == num; }));
    }
    const rt::FileContent file = rt::read_file(things);
    std::istringstream lines{std::string(rt::as_text(file.bytes))};
    std::string name;
    // Stops at the first row that doesn't parse, and names can't contain spaces.
    for (Body at{}; lines >> name >> at.x >> at.y >> at.w >> at.h;) {
        // Any target but a wall is right here, so `other` stays 0.
        const Count count =
            click_all(app, at, [&](int target) { return target > 0 && target != kTappedWall; });
        write(out, name.starts_with("door:") ? "door" : "thing", name, at, count);
    }
}

}  // namespace seirinki
