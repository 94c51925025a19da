#include "field/actors/props.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "field/actors/collisions.h"
#include "field/actors/drawing.h"
#include "field/actors/motions.h"
#include "render/shapes.h"
#include "render/sprite_tables.h"
#include "state/game_system.h"
#include "state/move_slot.h"

namespace seirinki {
namespace {

constexpr int kKneelingPose = 182;
/// Added to the number of a costume that is worn until the party leaves the map. Other costumes are
/// only worn for one scene.
constexpr int kPermanentCostume = 1000;
int costume_of(const GameLib& app, int num) { return app.gchr_worn[num] % kPermanentCostume; }

template <class T>
void set_if_given(T& field, int value) {
    if (value != -1) field = static_cast<T>(value);
}

/// Returns the width and height of a person relative to the figure for which costumes are drawn.
/// They roughly match `wide` and `tall` in content/pictures/people.cast.
Vec2 body_scale(int image) {
    switch (image) {
        case 4:  // folk
            return {1.12F, 1};
        case 5:  // erne
            return {.92F, .82F};
        case 7:  // raul
            return {.92F, .8F};
        case 26:  // grandmother
            return {1, .9F};
        case 31:  // boy
        case 32:  // girl
            return {.88F, .8F};
        case 81:  // vespa
            return {1.08F, .95F};
        case 83:  // yotsuba
            return {.95F, .9F};
        case 84:  // kakeru
            return {.93F, .9F};
        case 85:  // tsuzu
            return {.88F, .76F};
        case 92:  // snow-sprite
            return {1.14F, .98F};
        default:
            return {1, 1};
    }
}

/// Returns by how many pixels the hands of a person are lower than those of the figure for which
/// costumes are drawn.
float hand_offset(const GameLib& app, int num) {
    constexpr float kHandHeight = 20;
    return kHandHeight * (1 - body_scale(app.gchr_image_num[num]).y);
}

bool is_facing_away(int facing) { return straight_facing(facing) == facing::up; }

CharacterSprite prop_sprite(const GameLib& app, CharacterSprite sprite, int prop, int facing,
                            int count) {
    sprite.image = character_sprite(prop).img;
    sprite.pattern = chr_pat_get(app, prop, facing, count);
    sprite.shadow = CharacterSprite::Shadow::none;
    sprite.kneel_depth = 0;
    return sprite;
}

/// Draws a costume over a figure, scaled to the size of its wearer and at the same ground level.
void draw_costume(GameLib& app, int num, const CharacterSprite& wearer, int costume, int facing) {
    CharacterSprite sprite = prop_sprite(app, wearer, costume, facing, 0);
    const auto pattern = character_pattern(app, sprite.pattern);
    if (!pattern) return;
    const Vec2 size = body_scale(app.gchr_image_num[num]);
    sprite.position.y +=
        (static_cast<float>(pattern->area.h) / 2 - 1) * (1 - size.y) * sprite.scale.y;
    if (costume != kKneelingPose) sprite.position.y += static_cast<float>(wearer.kneel_depth);
    sprite.scale = {sprite.scale.x * size.x, sprite.scale.y * size.y};
    draw_chr(app, sprite);
}

void draw_carried_object(GameLib& app, int num, const CharacterSprite& carrier, int facing) {
    const int prop = app.gchr_carried[num];
    // From the middle of the figure to its hand, by facing.
    constexpr std::array<Vec2, 4> kHandOffsets{{{17, 2}, {0, 0}, {-17, 2}, {0, 5}}};
    constexpr int kMaxPropWidth = 48;
    constexpr float kLargePropScale = 0.6F;
    // Things that are carried are animated, such as a flickering flame. Fish and birds
    // (`is_side_view`) are not, because most of the fish that people carry are salted and must not
    // move.
    const int count = character_sprite(prop).is_side_view ? 0 : app.gchr_ptn_cnt[num];
    CharacterSprite sprite = prop_sprite(app, carrier, prop, facing::left, count);
    const auto pattern = character_pattern(app, sprite.pattern);
    if (!pattern) return;
    if (pattern->area.w > kMaxPropWidth) sprite.scale = sprite.scale * kLargePropScale;
    const auto lowered_by = static_cast<float>(std::max(carrier.kneel_depth, carrier.sink_depth));
    sprite.position = sprite.position + kHandOffsets[straight_facing(facing)] +
                      Vec2(0, hand_offset(app, num) + lowered_by);
    sprite.sink_depth = 0;
    sprite.is_reflected = false;
    const auto previous_mode = std::exchange(app.trans_mode, kUntransformed);
    draw_chr(app, sprite);
    app.trans_mode = previous_mode;
}

/// Returns the current position of a thrown object. Its path is an arc, which is higher for longer
/// distances.
Vec2 flight_position(const ThrownObject& object) {
    const float progress = static_cast<float>(object.frame) / static_cast<float>(object.frames);
    const auto distance_x = static_cast<float>(object.to_x - object.from_x);
    const auto distance_y = static_cast<float>(object.to_y - object.from_y);
    const float height = 30 + std::hypot(distance_x, distance_y) / 5;
    return {static_cast<float>(object.from_x) + progress * distance_x,
            static_cast<float>(object.from_y) + progress * distance_y -
                4 * height * progress * (1 - progress)};
}

void draw_and_advance_thrown_object(GameLib& app, ThrownObject& object) {
    const Vec2 at = flight_position(object);
    CharacterSprite sprite;
    sprite.position = screen_position(app, static_cast<int>(at.x), static_cast<int>(at.y));
    constexpr int kCountsPerCycle = 40;
    sprite =
        prop_sprite(app, sprite, object.image, facing::left, 2 * object.frame % kCountsPerCycle);
    const bool to_the_right = object.to_x > object.from_x;
    app.trans_mode =
        character_sprite(object.image).is_side_view && to_the_right ? kMirrored : kUntransformed;
    draw_chr(app, sprite);
    app.trans_mode = kUntransformed;
    ++object.frame;
    if (object.frame < object.frames) return;
    if (object.target >= 0) start_hops(app, object.target, 1);
    object = {};
}

Vec2 hand_position(const GameLib& app, int num) {
    constexpr int kMiddle = kCellSize / 2;
    return screen_position(app, app.gchr_x[num], app.gchr_y[num]) +
           Vec2(static_cast<float>(app.scr_ofs_x + kMiddle),
                static_cast<float>(app.scr_ofs_y + kMiddle) + hand_offset(app, num));
}

/// Draws a thread between two hands. It sags less the further apart they are.
void draw_thread(GameLib& app, int from, int to) {
    const Vec2 start = hand_position(app, from), distance = hand_position(app, to) - start;
    const float sag = std::max(4.F, 34 - std::hypot(distance.x, distance.y) / 14);
    constexpr int kSegments = 20;
    const auto point = [&](int i) {
        const float progress = static_cast<float>(i) / kSegments;
        return start + distance * progress + Vec2(0, 4 * sag * progress * (1 - progress));
    };
    constexpr std::array<std::pair<float, Colour>, 2> kStrands{
        {{5.F, Colour(.11F, .13F, .28F, 1)}, {2.6F, Colour(.89F, .31F, .42F, 1)}}};
    for (const auto& [width, colour] : kStrands) {
        for (int i = 0; i < kSegments; ++i) {
            const Vec2 a = point(i), b = point(i + 1);
            drawLine(app, a.x, a.y, b.x, b.y, colour, width);
        }
    }
}

/// Starts the throw of a step. Returns how many frames the object flies, or 0 if no more objects
/// can fly at the same time.
int throw_object(GameLib& app, int num, const MoveStep& step) {
    auto* const free_slot = std::ranges::find(app.thrown_objects, 0, &ThrownObject::image);
    if (free_slot == app.thrown_objects.end()) return 0;
    ThrownObject object{
        .image = step.thrown_image, .from_x = app.gchr_x[num], .from_y = app.gchr_y[num]};
    object.target = step.throw_target;
    if (object.target >= 0) {
        object.to_x = app.gchr_x[object.target];
        object.to_y = app.gchr_y[object.target];
    } else if (step.throw_x || step.throw_y) {
        object.to_x = step.throw_x;
        object.to_y = step.throw_y;
    } else {
        constexpr int kThrowDistance = 14 * kCellSize, kThrowHeight = 8 * kCellSize;
        const Direction direction = direction_of(straight_facing(app.gchr_muki[num]));
        object.to_x = object.from_x + direction.x * kThrowDistance;
        object.to_y = object.from_y + (direction.y > 0 ? kThrowDistance : -kThrowHeight);
    }
    constexpr int kMinFlightFrames = 16, kPixelsPerFrame = 14;
    const double distance = std::hypot(object.to_x - object.from_x, object.to_y - object.from_y);
    object.frames = kMinFlightFrames + static_cast<int>(distance / kPixelsPerFrame);
    *free_slot = object;
    return object.frames;
}

}  // namespace

int apply_props(GameLib& app, int num, const MoveStep& step) {
    set_if_given(app.gchr_worn[num], step.overlay_image);
    set_if_given(app.gchr_carried[num], step.carried_image);
    set_if_given(app.gchr_pose[num], step.pose_image);
    set_if_given(app.gchr_thread[num], step.thread);
    return step.thrown_image ? throw_object(app, num, step) : 0;
}

void clear_props(GameLib& app) {
    for (auto* props : {&app.gchr_carried, &app.gchr_pose, &app.gchr_thread}) props->fill(0);
    for (auto& costume : app.gchr_worn) {
        if (costume < kPermanentCostume) costume = 0;
    }
    app.thrown_objects.fill({});
}

void clear_props(GameLib& app, int num) {
    app.gchr_worn[num] = app.gchr_carried[num] = 0;
    app.gchr_pose[num] = app.gchr_thread[num] = 0;
}

int displayed_image(const GameLib& app, int num) {
    const int pose = app.gchr_pose[num];
    return pose && pose != kKneelingPose ? pose : app.gchr_image_num[num];
}

bool is_kneeling(const GameLib& app, int num) { return app.gchr_pose[num] == kKneelingPose; }

void draw_props_behind(GameLib& app, int num, const CharacterSprite& sprite, int facing) {
    if (app.gchr_carried[num] && is_facing_away(facing))
        draw_carried_object(app, num, sprite, facing);
}

void draw_props_in_front(GameLib& app, int num, const CharacterSprite& sprite, int facing) {
    if (is_kneeling(app, num)) draw_costume(app, num, sprite, kKneelingPose, facing);
    if (app.gchr_worn[num]) draw_costume(app, num, sprite, costume_of(app, num), facing);
    if (app.gchr_carried[num] && !is_facing_away(facing))
        draw_carried_object(app, num, sprite, facing);
}

void draw_flying_props(GameLib& app) {
    for (int num = 0; num < app.eveChrCnt; ++num) {
        const int to = app.gchr_thread[num] - 1;  // -1 = no thread
        if (to >= 0 && gchr_chk_life(app, num) && gchr_chk_life(app, to)) draw_thread(app, num, to);
    }
    for (ThrownObject& object : app.thrown_objects) {
        if (object.image) draw_and_advance_thrown_object(app, object);
    }
}

}  // namespace seirinki
