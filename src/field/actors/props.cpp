#include "field/actors/props.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "field/actors/drawing.h"
#include "field/actors/hits.h"
#include "field/actors/motions.h"
#include "render/pattern_tables.h"
#include "render/shapes.h"
#include "render/sprite_tables.h"
#include "state/game_system.h"
#include "state/move_slot.h"

namespace seirinki {
namespace {

constexpr int kKnees = 182;
/// Added to the number of a costume that is worn until the party leaves the map.
constexpr int kStays = 1000;

template <class T>
void change(T& field, int value) {
    if (value != -1) field = static_cast<T>(value);
}

/// Returns the width and height of a person relative to the figure for which costumes are drawn.
/// They roughly match `wide` and `tall` in content/pictures/people.cast.
Vec2 stature(int image) {
    struct Small {
        int image;
        Vec2 size;
    };
    constexpr std::array<Small, 11> kSmall{{{4, {1.12F, 1}},
                                            {5, {.92F, .82F}},
                                            {7, {.92F, .8F}},
                                            {26, {1, .9F}},
                                            {31, {.88F, .8F}},
                                            {32, {.88F, .8F}},
                                            {81, {1.08F, .95F}},
                                            {83, {.95F, .9F}},
                                            {84, {.93F, .9F}},
                                            {85, {.88F, .76F}},
                                            {92, {1.14F, .98F}}}};
    const auto* found = std::ranges::find(kSmall, image, &Small::image);
    return found == kSmall.end() ? Vec2(1, 1) : found->size;
}

Figure thing_at(const GameLib& app, Figure figure, int thing, int facing, int count) {
    figure.image = drawn_as(thing).img;
    figure.pattern = chr_pat_get(app, thing, facing, count);
    figure.shadow = Figure::Shadow::none;
    figure.lowered = 0;
    return figure;
}

/// Draws a costume over a figure, scaled to the size of its wearer and at the same ground level.
void draw_over(GameLib& app, int num, const Figure& wearer, int thing, int facing) {
    Figure figure = thing_at(app, wearer, thing, facing, 0);
    const auto cut = pattern_lists(app).table("chr_ptn")[figure.pattern];
    if (cut.size() < 6) return;
    const Vec2 size = stature(app.gchr_image_num[num]);
    figure.at.y += (static_cast<float>(cut[3]) / 2 - 1) * (1 - size.y) * figure.scale.y;
    if (thing != kKnees) figure.at.y += static_cast<float>(wearer.lowered);
    figure.scale = {figure.scale.x * size.x, figure.scale.y * size.y};
    draw_chr(app, figure);
}

void draw_load(GameLib& app, int num, const Figure& carrier, int facing) {
    const int thing = app.gchr_carried[num];
    constexpr std::array<Vec2, 4> kHands{{{17, 2}, {0, 0}, {-17, 2}, {0, 5}}};
    constexpr int kSmall = 48;
    // Things that are carried are animated, such as a flickering flame. Fish and birds
    // (`has_sides`) are not, because most of the fish that people carry are salted and must not
    // move.
    const int count = drawn_as(thing).has_sides ? 0 : app.gchr_ptn_cnt[num];
    Figure figure = thing_at(app, carrier, thing, 2, count);
    const auto cut = pattern_lists(app).table("chr_ptn")[figure.pattern];
    if (cut.size() < 6) return;
    if (cut[2] > kSmall) figure.scale = figure.scale * .6F;
    const float shorter = 20 * (1 - stature(app.gchr_image_num[num]).y);
    figure.at = figure.at + kHands[facing & 3] +
                Vec2(0, shorter + static_cast<float>(std::max(carrier.lowered, carrier.sunk)));
    figure.sunk = 0;
    figure.reflected = false;
    const auto turn = app.trans_mode;
    app.trans_mode = 0;
    draw_chr(app, figure);
    app.trans_mode = turn;
}

/// Returns the current position of a thrown object. Its path is an arc, which is higher for longer
/// distances.
Vec2 flight_of(const Thrown& thing) {
    const float part = static_cast<float>(thing.frame) / static_cast<float>(thing.frames);
    const auto way_x = static_cast<float>(thing.to_x - thing.from_x);
    const auto way_y = static_cast<float>(thing.to_y - thing.from_y);
    const float height = 30 + std::hypot(way_x, way_y) / 5;
    return {static_cast<float>(thing.from_x) + part * way_x,
            static_cast<float>(thing.from_y) + part * way_y - 4 * height * part * (1 - part)};
}

void fly(GameLib& app, Thrown& thing) {
    const Vec2 at = flight_of(thing);
    Figure figure;
    figure.at = on_screen(app, static_cast<int>(at.x), static_cast<int>(at.y));
    constexpr int kLeft = 2, kCounts = 40;
    figure = thing_at(app, figure, thing.image, kLeft, 2 * thing.frame % kCounts);
    const bool to_the_right = thing.to_x > thing.from_x;
    app.trans_mode = drawn_as(thing.image).has_sides && to_the_right ? kMirrored : 0;
    draw_chr(app, figure);
    app.trans_mode = 0;
    if (++thing.frame < thing.frames) return;
    if (thing.target >= 0) hop_on_the_spot(app, thing.target, 1);
    thing = {};
}

Vec2 hand_of(const GameLib& app, int num) {
    const float shorter = 20 * (1 - stature(app.gchr_image_num[num]).y);
    return on_screen(app, app.gchr_x[num], app.gchr_y[num]) +
           Vec2(static_cast<float>(app.scr_ofs_x + 30),
                static_cast<float>(app.scr_ofs_y + 30) + shorter);
}

/// Draws a thread between two hands. It sags less the further apart they are.
void draw_thread(GameLib& app, int from, int to) {
    const Vec2 start = hand_of(app, from), way = hand_of(app, to) - start;
    const float sag = std::max(4.F, 34 - std::hypot(way.x, way.y) / 14);
    constexpr int kParts = 20;
    const auto point = [&](int i) {
        const float part = static_cast<float>(i) / kParts;
        return start + way * part + Vec2(0, 4 * sag * part * (1 - part));
    };
    constexpr std::array<std::pair<float, Colour>, 2> kStrands{
        {{5.F, Colour(.11F, .13F, .28F, 1)}, {2.6F, Colour(.89F, .31F, .42F, 1)}}};
    for (const auto& [width, colour] : kStrands) {
        for (int i = 0; i < kParts; ++i) {
            const Vec2 a = point(i), b = point(i + 1);
            drawLine(app, a.x, a.y, b.x, b.y, colour, width);
        }
    }
}

int throw_thing(GameLib& app, int num, const MoveStep& step) {
    auto* const free = std::ranges::find(app.thrown, 0, &Thrown::image);
    if (free == app.thrown.end()) return 0;
    Thrown thing{.image = step.thrown, .from_x = app.gchr_x[num], .from_y = app.gchr_y[num]};
    thing.target = step.thrown_at;
    if (thing.target >= 0) {
        thing.to_x = app.gchr_x[thing.target];
        thing.to_y = app.gchr_y[thing.target];
    } else if (step.thrown_x || step.thrown_y) {
        thing.to_x = step.thrown_x;
        thing.to_y = step.thrown_y;
    } else {
        constexpr int kFar = 14 * kCell, kUp = 8 * kCell;
        const int facing = app.gchr_muki[num] & 3;
        thing.to_x = thing.from_x + (facing == 0 ? kFar : facing == 2 ? -kFar : 0);
        thing.to_y = thing.from_y + (facing == 3 ? kFar : -kUp);
    }
    constexpr int kShortest = 16, kDotsAFrame = 14;
    const double way = std::hypot(thing.to_x - thing.from_x, thing.to_y - thing.from_y);
    thing.frames = kShortest + static_cast<int>(way / kDotsAFrame);
    *free = thing;
    return thing.frames;
}

}  // namespace

int take_props(GameLib& app, int num, const MoveStep& step) {
    change(app.gchr_worn[num], step.worn);
    change(app.gchr_carried[num], step.carried);
    change(app.gchr_pose[num], step.pose);
    change(app.gchr_thread[num], step.thread);
    return step.thrown ? throw_thing(app, num, step) : 0;
}

void end_props(GameLib& app) {
    for (auto* props : {&app.gchr_carried, &app.gchr_pose, &app.gchr_thread}) props->fill(0);
    for (auto& worn : app.gchr_worn) {
        if (worn < kStays) worn = 0;
    }
    app.thrown.fill({});
}

void end_props(GameLib& app, int num) {
    app.gchr_worn[num] = app.gchr_carried[num] = 0;
    app.gchr_pose[num] = app.gchr_thread[num] = 0;
}

int picture_of(const GameLib& app, int num) {
    const int pose = app.gchr_pose[num];
    return pose && pose != kKnees ? pose : app.gchr_image_num[num];
}

bool kneels(const GameLib& app, int num) { return app.gchr_pose[num] == kKnees; }

void draw_props_behind(GameLib& app, int num, const Figure& figure, int facing) {
    constexpr int kAway = 1;
    if (app.gchr_carried[num] && (facing & 3) == kAway) draw_load(app, num, figure, facing);
}

void draw_props_before(GameLib& app, int num, const Figure& figure, int facing) {
    constexpr int kAway = 1;
    if (kneels(app, num)) draw_over(app, num, figure, kKnees, facing);
    if (app.gchr_worn[num]) draw_over(app, num, figure, app.gchr_worn[num] % kStays, facing);
    if (app.gchr_carried[num] && (facing & 3) != kAway) draw_load(app, num, figure, facing);
}

void draw_flying_props(GameLib& app) {
    for (int num = 0; num < app.eveChrCnt; ++num) {
        const int to = app.gchr_thread[num] - 1;
        if (to >= 0 && gchr_chk_life(app, num) && gchr_chk_life(app, to)) draw_thread(app, num, to);
    }
    for (Thrown& thing : app.thrown) {
        if (thing.image) fly(app, thing);
    }
}

}  // namespace seirinki
