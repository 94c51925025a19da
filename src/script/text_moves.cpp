#include <algorithm>
#include <cstdlib>
#include <utility>
#include <vector>

#include "field/actors/character_flags.h"
#include "field/actors/character_table.h"
#include "field/actors/crossings.h"
#include "field/actors/move_slots.h"
#include "field/actors/script_interface.h"
#include "field/map/view_moves.h"
#include "field/map/views.h"
#include "script/position_records.h"
#include "script/text_commands.h"
#include "script/text_pass.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Which way the character faces along its path.
enum class PathFacing {
    as_given,            ///< as the codes of each step say
    move_direction,      ///< in the direction in which it moves
    nearer_player,       ///< like `move_direction`; x or y of the destination is that of the player
    as_event_character,  ///< like the character whose event this is
};

enum class Axis { x, y };

/// Values of `MoveStep::jmp`.
enum StepJump { kJumpWithView = 1, kJumpAlone = 2 };

constexpr int kFixedFacing = 0x10, kTurnForwards = 0x40000, kTurnBackwards = 0x80000;
constexpr int kHeightScale = 4096, kMaxSteps = 25;
constexpr std::size_t kNoStep = kMaxSteps + 1;

/// The codes of one step: "X10,Y4,W30".
class CodeReader {
  public:
    explicit CodeReader(std::string_view text) : text_(text) {}

    bool empty() const { return text_.empty(); }
    char peek() const { return text_.empty() ? '\0' : text_.front(); }
    char next() {
        const char letter = peek();
        if (!text_.empty()) text_.remove_prefix(1);
        return letter;
    }
    bool consume(std::string_view word) {
        if (!text_.starts_with(word)) return false;
        text_.remove_prefix(word.size());
        return true;
    }
    /// Returns the text up to the next comma, and skips both.
    Argument next_value() {
        const std::size_t end = std::min(text_.find_first_of(",)"), text_.size());
        const Argument argument{text_.substr(0, end)};
        text_.remove_prefix(std::min(end + 1, text_.size()));
        return argument;
    }
    int next_number(int fallback = 0) { return next_value().number(fallback); }
    bool has_value() const { return !text_.empty() && text_.front() != ','; }
    /// Removes a list such as "(1,2,3)" from the text and returns it.
    Arguments next_list() {
        const std::size_t end = std::min(text_.find(')'), text_.size());
        const Arguments arguments(text_.substr(0, end));
        text_.remove_prefix(std::min(end + 1, text_.size()));
        consume(",");
        return arguments;
    }

  private:
    std::string_view text_;
};

/// The path along which a command will move a character or the view. It is put together while the
/// command is parsed; the movement starts afterwards.
struct MovePath {
    GameLib& app;
    int num;  ///< field character, or a view
    MoveStep start{};
    std::vector<MoveStep> steps{};
    PathFacing facing = PathFacing::as_given;
    bool only_sets_offset = false;  ///< the command only sets an offset for later commands
    bool disappears_at_end = false;
    int loop_mode = 0;  ///< a `PathLoop`
    bool others_can_move = false, starts_event = false, runs_in_background = false;

    /// From these steps on, x and y are positions on the map. In earlier steps they are only
    /// distances.
    std::size_t first_absolute_x = kNoStep, first_absolute_y = kNoStep;

    bool moves_view() const { return num >= kFirstViewId; }
    MoveStep& step() { return steps.back(); }
    void mark_absolute(Axis axis) {
        std::size_t& first = axis == Axis::x ? first_absolute_x : first_absolute_y;
        first = std::min(first, steps.size() - 1);
    }
    void mark_absolute() {
        mark_absolute(Axis::x);
        mark_absolute(Axis::y);
    }
    /// Chooses the facing on the way to the event's character: the direction of the move, unless
    /// both coordinates of the destination are already those of the player. Called for x and for y;
    /// `is_like_player` means that this coordinate is that of the player.
    void choose_facing(bool is_like_player) {
        if (is_like_player)
            facing = facing == PathFacing::nearer_player ? PathFacing::as_event_character
                                                         : PathFacing::nearer_player;
        else if (facing == PathFacing::as_given)
            facing = PathFacing::move_direction;
    }
    void move_to(PixelPosition at) {
        mark_absolute();
        step().pos_x = at.x - app.wk_scr_ofs_x;
        step().pos_y = at.y - app.wk_scr_ofs_y;
    }
};

/// Returns the record of a character's position, or -1 if there is none.
int chk_record_chridx(const GameLib& app, int num) {
    for (int i = 0; i < position_record_count(); ++i) {
        const PositionRecord record = position_record(i);
        const bool is_used = get(app, record.x) || get(app, record.y);
        if (is_used && get(app, record.character) == num) return i;
    }
    return -1;
}
void restore_view(GameLib& app) {
    app.view_x = app.view_object_x = get(app, saved::recorded_view_x);
    app.view_y = app.view_object_y = get(app, saved::recorded_view_y);
}
/// Returns the field character of the scripts' leader, the first character in `script_party_order`.
int script_leader(const GameLib& app) {
    const int slot = get(app, saved::script_party_order[0]);
    const PositionRecord record = position_record(slot < position_record_count() ? slot : 0);
    return std::clamp(get(app, record.character), 0, kFieldCharacters - 1);
}

void set_bits(int& set, int& clear, std::uint32_t bit, bool on) {
    (on ? set : clear) |= static_cast<int>(bit);
}
void set_step_flag(MoveStep& step, std::uint32_t bit, bool on) {
    set_bits(step.flg_set, step.flg_clr, bit, on);
}
void set_flag2(MoveStep& step, std::uint32_t bit, bool on) {
    set_bits(step.flg2_set, step.flg2_clr, bit, on);
}

// Codes for places.

/// Numbers that select a place instead of a cell. Some also decide how the character faces there.
enum class NamedPlace {
    player = 255,
    script_leader = 256,    ///< with the leader's facing
    event_character = 257,  ///< see `MovePath::choose_facing`
    recorded = 258,         ///< with the recorded facing; the character stays if there is no record
    event_character_middle = 259,  ///< with the facing of the event's character
};

/// Reads the X or Y of a step: a cell or a `NamedPlace`.
void read_coordinate(MovePath& path, CodeReader& codes, Axis axis) {
    GameLib& app = path.app;
    const bool horizontal = axis == Axis::x;
    const Argument argument = codes.next_value();
    const int number = argument.number();
    const auto axis_value = [&](PixelPosition at) { return horizontal ? at.x : at.y; };
    int& to = horizontal ? path.step().pos_x : path.step().pos_y;
    const int offset = horizontal ? app.wk_scr_ofs_x : app.wk_scr_ofs_y;
    const int character = std::max<int>(0, app.eve_chr_num);
    const int size = horizontal ? app.gchr_atr_size_x[character] : app.gchr_atr_size_y[character];
    const int middle_cell =
        size / (2 * kCellSize) * kCellSize;  // of a character with several cells
    path.mark_absolute(axis);
    switch (static_cast<NamedPlace>(number)) {
        case NamedPlace::player:
            to = axis_value(position_of(app, app.plyIdx)) - offset;
            if (path.num == 0) to = round_down(to, kCellSize);  // the party's first member
            return;
        case NamedPlace::script_leader:
            to = axis_value(position_of(app, script_leader(app))) - offset;
            path.step().muki = app.gchr_muki[script_leader(app)];
            return;
        case NamedPlace::event_character:
            to = round_down(axis_value(position_of(app, character)), kCellSize) + middle_cell;
            path.choose_facing(to == axis_value(position_of(app, app.plyIdx)));
            return;
        case NamedPlace::recorded: {
            const int found = chk_record_chridx(app, path.num);
            if (found < 0) return;
            const PositionRecord record = position_record(found);
            to = get(app, horizontal ? record.x : record.y);
            path.step().muki = get(app, record.facing);
            if (path.num == 0) restore_view(path.app);  // recorded together with this character
            return;
        }
        case NamedPlace::event_character_middle:
            to = round_down(axis_value(position_of(app, character)) + size / 2, kCellSize);
            path.facing = PathFacing::as_event_character;
            return;
        default:
            to = argument.pixels();
            if (number != 0) to += horizontal ? app.map_move_ofs_x : app.map_move_ofs_y;
    }
}

/// Goes a number of cells beyond an edge of the screen.
void go_beyond_edge(MovePath& path, CodeReader& codes) {
    const GameLib& app = path.app;
    const char edge = codes.next();
    const int distance = codes.next_value().pixels();
    path.mark_absolute(edge == 'R' || edge == 'L' ? Axis::x : Axis::y);
    const int right = std::min(app.scr_x + app.scr_put_dot_size_x, app.scr_max_x);
    const int bottom = std::min(app.scr_y + app.scr_put_dot_size_y, app.scr_max_y);
    if (edge == 'R') path.step().pos_x = right + distance;
    if (edge == 'L') path.step().pos_x = std::max(app.scr_x, app.scr_min_x) - distance - kCellSize;
    if (edge == 'D') path.step().pos_y = bottom + distance;
    if (edge == 'U') path.step().pos_y = std::max(app.scr_y, app.scr_min_y) - distance - kCellSize;
}

/// Goes to the player's character or the scripts' leader, turns to that character and disappears.
/// With "N", disappears without going there.
void join_character(MovePath& path, CodeReader& codes, int target) {
    path.disappears_at_end = true;
    if (codes.consume("N")) return;
    const GameLib& app = path.app;
    const PixelPosition to = position_of(app, target);
    path.move_to(to);
    if (!path.moves_view()) {
        const PixelPosition from = position_of(app, path.num);
        constexpr int kNoCurrentFacing = -1;  // also turns for the shortest moves
        path.step().muki = GetMoveMuki(app, path.num, from.x, from.y, to.x, to.y, kNoCurrentFacing);
    }
}

/// Returns the direction given by a letter ("R") or a pair of letters ("UR"), or -1 if there is
/// none.
int GetMukiChar2Vec(CodeReader& codes, char first) {
    struct Pair {
        char letters[3];
        int facing;
    };
    constexpr Pair pairs[] = {{"UR", 4}, {"RU", 4}, {"UL", 5}, {"LU", 5},
                              {"DL", 6}, {"LD", 6}, {"DR", 7}, {"RD", 7}};
    for (const auto& [letters, facing] : pairs) {
        if (letters[0] != first || letters[1] != codes.peek()) continue;
        codes.next();
        return facing;
    }
    const std::size_t straight = std::string_view("RULD").find(first);
    return straight == std::string_view::npos ? -1 : static_cast<int>(straight);
}

/// Walks in a direction if a distance follows; otherwise only turns in that direction.
void SetCommandMoveMuki(MovePath& path, CodeReader& codes, char first) {
    int facing = GetMukiChar2Vec(codes, first);
    const bool has_diagonal_images =
        path.moves_view() || IsChrVec8(path.app.gchr_image_num[path.num]);
    if (!has_diagonal_images) facing &= 3;  // one of the four straight directions
    const Direction towards = direction_of(facing);
    MoveStep& step = path.step();
    if (codes.peek() == '+' || codes.peek() == '-') {
        step.flg2_clr |= codes.next() == '+' ? kTurnForwards : kTurnBackwards;
        facing += kFixedFacing;
    }
    if (codes.has_value()) {
        const int distance = codes.next_value().pixels();
        step.pos_x += towards.x * distance;
        step.pos_y += towards.y * distance;
    } else {
        step.muki = facing;
        codes.consume(",");
    }
}

/// Turns to another character.
void face_character(MovePath& path, CodeReader& codes) {
    MoveStep& step = path.step();
    if (codes.consume("+")) step.flg2_clr |= kTurnForwards;
    if (codes.consume("-")) step.flg2_clr |= kTurnBackwards;
    if (codes.peek() >= '0' && codes.peek() <= '9') step.muki_wait = codes.next() - '0';
    codes.consume("=");
    const int target = gchr_idx_chg(path.app, codes.next_number());
    if (path.moves_view() || target < 0 || target >= kFieldCharacters) return;
    step.muki = kFixedFacing;
    step.look_target = target;
}

/// Goes to the position of another character.
void go_to_character(MovePath& path, CodeReader& codes) {
    const GameLib& app = path.app;
    const int target = std::clamp(gchr_idx_chg(app, codes.next_number()), 0, kFieldCharacters - 1);
    path.mark_absolute();
    path.step().pos_x = app.gchr_x[target] + app.gchr_ofs_x[target];
    path.step().pos_y = app.gchr_y[target] + app.gchr_ofs_y[target];
}

/// Like `go_to_character`, but stops one cell before that position, measured in the direction that
/// the player faces.
void go_behind_character(MovePath& path, CodeReader& codes) {
    const GameLib& app = path.app;
    go_to_character(path, codes);
    const Direction ahead = direction_of(app.gchr_muki[app.plyIdx] & 3);
    path.step().pos_x -= ahead.x * kCellSize;
    path.step().pos_y -= ahead.y * kCellSize;
}

/// Walks a number of cells in the direction that the character faces.
void walk_forward(MovePath& path, CodeReader& codes) {
    if (path.moves_view()) return;
    const Direction ahead = direction_of(path.app.gchr_muki[path.num] & 3);
    const int distance = codes.next_value().pixels();
    path.step().pos_x += ahead.x * distance;
    path.step().pos_y += ahead.y * distance;
}

// Codes for looks and motions.

void rotate_sprite(MoveStep& step, CodeReader& codes) {
    const int mirrored = codes.consume("M") ? 4 : 0;
    const std::size_t side = std::string_view("URDL").find(codes.next());
    if (side != std::string_view::npos) step.ang = mirrored + static_cast<int>(side);
    step.ang_cnt = codes.next_number();
}

/// The last two digits of `code` are the kind and the number of hops, the others are the frames for
/// each image.
void set_hops(MoveStep& step, int code) {
    step.pyon_cnt = code % 100;
    step.pyon_wait = code / 100;
}

/// Makes the character spin while it hops. From 10 to 29, the tens digit of `code` is the direction
/// of the spin, and the last digit is the number of turns. Other codes are only a direction: below
/// 10 its number, and from 30 on 1 if they are even and 2 if they are odd.
void spin(MoveStep& step, int code) {
    const bool has_turn_count = code >= 10 && code < 30;
    if (has_turn_count) {
        step.pyon_rot = code / 10;
        step.pyon_rot_cnt = std::max(0, code % 10 - 1);
    } else {
        step.pyon_rot = code < 10 ? code : 1 + code % 2;
    }
}

/// Makes the character look to both sides. If the looks are short, it shakes its head.
void look_around(MoveStep& step, int rounds, int frames) {
    step.look_rounds = std::max(rounds, 1);
    step.look_frames = std::max(frames, 1);
}
/// The last digit of `code` is the duration of each look (from 100 on, the last two digits). The
/// digits before it are the number of rounds.
void look_around(MoveStep& step, int code) {
    const int unit = code >= 100 ? 100 : 10;
    look_around(step, code / unit, code % unit);
}

/// Makes the character turn endlessly. The last digit of `code` is the direction, the others are
/// the frames for each facing.
void turn_endlessly(MoveStep& step, int code) {
    constexpr int kBackwards = 1, kForwards = 2;
    const int frames = code / 10, direction = code % 10;
    step.muki_cnt = frames;
    set_step_flag(step, character_flag::spins_backwards, direction == kBackwards);
    set_step_flag(step, character_flag::spins_forwards, direction == kForwards);
}

void set_step_colour(MoveStep& step, CodeReader& codes) {
    const auto component = [&] { return static_cast<float>(codes.next_number()) / 255; };
    const float red = component(), green = component(), blue = component();
    step.color = {red, green, blue, 1};
    step.color_time = std::max(1, codes.next_number());
}

void set_step_scale(MoveStep& step, CodeReader& codes) {
    step.scaleW = static_cast<float>(codes.next_number(100)) / 100;
    step.scaleH = static_cast<float>(codes.next_number(100)) / 100;
    step.scale_time = std::max(1, codes.next_number());
}

/// Shows a balloon over the character's head. Parameters: the kind of balloon and its duration.
void set_step_balloon(MoveStep& step, CodeReader& codes) {
    constexpr int kDefaultFrames = 12;
    if (!codes.has_value()) return;
    const int kind = codes.next_number();
    step.balloon = {kind, codes.has_value() ? codes.next_number() : kDefaultFrames};
}

// Codes that begin with a star.

/// Starts a transition. The parameters are those of `efe_set`, in the same order.
void set_step_transition(MoveStep& step, const Arguments& a) {
    step.transition = {.kind = a[0].number(),
                       .time = a[1].number(),
                       .spd = a[2].number(),
                       .bg = a[3].number(),
                       .key_wait = a[4].number()};
}

void set_step_effect(MovePath& path, const Arguments& a) {
    MoveStep& step = path.step();
    const bool by_character = a[4].is_given();
    const auto coordinate = [&](int i, SavedValue stored) {
        if (a[i].number() == -1) return get(path.app, stored);
        return by_character ? a[i].number() : a[i].pixels();
    };
    step.pefe_req = a[0].number(-1);
    step.pefe_x = coordinate(1, saved::stored_x);
    step.pefe_y = coordinate(2, saved::stored_y);
    step.pefe_id = a[3].number();
    if (by_character) step.pefe_chr = gchr_idx_chg(path.app, a[4].number());
}

void read_starred_code(MovePath& path, CodeReader& codes) {
    MoveStep& step = path.step();
    const char letter = codes.next();
    if (letter == 'M') {
        const int sound = codes.next_number();
        step.snd_para = {sound / 100, sound % 100};
        return;
    }
    const Arguments a = codes.next_list();
    if (letter == 'D') step.fset_para = {a[0].number(), 0};  // clears a flag
    if (letter == 'U') step.fset_para = {a[0].number(), 1};
    if (letter == 'F') step.fset_para = {a[0].number(), a[1].number()};
    if (letter == 'H') step.hset_para = {a[0].number(), a[1].number()};  // sets a variable
    if (letter == 'E') set_step_transition(step, a);
    if (letter == 'e') set_step_effect(path, a);
    if (letter == 'V') step.vibration = a[0].number();
}

/// Throws a picture: "(picture,NUMBER)" at a character, "(picture,X,Y)" to a cell, "(picture)" far
/// away.
void throw_image(MovePath& path, CodeReader& codes) {
    const Arguments a = codes.next_list();
    path.step().thrown_image = a[0].number();
    if (a[2].is_given()) {
        path.step().throw_x = a[1].pixels();
        path.step().throw_y = a[2].pixels();
    } else if (a[1].is_given()) {
        path.step().throw_target = gchr_idx_chg(path.app, a[1].number());
    }
}

/// The first match is used, so a code has to come before all shorter codes that it begins with.
struct MoveCode {
    std::string_view word;
    void (*run)(MovePath& path, CodeReader& codes);
};
constexpr MoveCode kMoveCodes[] = {
    {"MCX=",
     [](MovePath& p, CodeReader& c) {
         p.step().pos_x = position_of(p.app, gchr_idx_chg(p.app, c.next_number())).x;
     }},
    {"MCY=",
     [](MovePath& p, CodeReader& c) {
         p.step().pos_y = position_of(p.app, gchr_idx_chg(p.app, c.next_number())).y;
     }},
    {"MCS=", go_behind_character},
    {"MC=", go_to_character},
    {"MCM", face_character},
    {"MR",
     [](MovePath& p, CodeReader& c) {
         set_flag2(p.step(), character_flag2::mirrored, c.next_number() == 1);
     }},
    {"X", [](MovePath& p, CodeReader& c) { read_coordinate(p, c, Axis::x); }},
    {"Y", [](MovePath& p, CodeReader& c) { read_coordinate(p, c, Axis::y); }},
    {"V", go_beyond_edge},
    {"PO",
     [](MovePath& p, CodeReader&) {
         p.move_to(position_of(p.app, p.app.plyIdx));
         p.step().muki = p.app.gchr_muki[p.app.plyIdx];
         p.step().jmp = kJumpWithView;
     }},
    {"PC", [](MovePath& p, CodeReader& c) { join_character(p, c, p.app.plyIdx); }},
    {"PD", [](MovePath& p, CodeReader& c) { join_character(p, c, script_leader(p.app)); }},
    {"PR", [](MovePath& p, CodeReader& c) { p.step().pru_cnt = c.next_number(); }},
    {"PTS", [](MovePath& p, CodeReader& c) { p.step().ptn_spd = c.next_number(); }},
    {"PT", [](MovePath& p, CodeReader& c) { p.step().ptn_num = c.next_number(); }},
    {"P", [](MovePath& p, CodeReader& c) { set_hops(p.step(), c.next_number()); }},
    {"pr",
     [](MovePath& p, CodeReader& c) {
         const bool on = c.next_number() == 1;
         set_step_flag(p.step(), character_flag::shivers, on);
         if (on) p.step().pru_cnt = 1;
     }},
    {"p",
     [](MovePath& p, CodeReader& c) {
         const int hops = c.next_number();
         set_step_flag(p.step(), character_flag::jumps, hops != 0);
         set_hops(p.step(), hops);
     }},
    {"F",
     [](MovePath& p, CodeReader&) {
         p.move_to({get(p.app, saved::arrival_x), get(p.app, saved::arrival_y)});
         p.step().muki = static_cast<std::int8_t>(get(p.app, saved::arrival_facing));
         p.step().jmp = kJumpWithView;
     }},
    {"J", [](MovePath& p, CodeReader&) { p.step().jmp = kJumpWithView; }},
    {"S",
     [](MovePath& p, CodeReader& c) {
         const int speed = c.next_number();
         const bool is_immediate = speed == 99 || speed == 999;
         if (is_immediate)
             p.step().jmp = kJumpAlone;
         else
             p.step().spd = speed;
     }},
    {"W", [](MovePath& p, CodeReader& c) { p.step().wait = c.next_number(); }},
    {"G", [](MovePath& p, CodeReader& c) { rotate_sprite(p.step(), c); }},
    {"KO",  // shakes its head
     [](MovePath& p, CodeReader& c) {
         constexpr int kFrames = 7;  // duration of each look to the left or right
         look_around(p.step(), c.next_number(), kFrames);
     }},
    {"K", [](MovePath& p, CodeReader& c) { spin(p.step(), c.next_number()); }},
    {"k", [](MovePath& p, CodeReader& c) { p.step().pyon_rot_frame = c.next_number(); }},
    {"BU",
     [](MovePath& p, CodeReader& c) { p.step().kubifuri_cnt = std::max(c.next_number(), 1); }},
    {"B",
     [](MovePath& p, CodeReader& c) {
         p.app.wk_scr_ofs_x = c.next_number() * kCellSize;
         p.only_sets_offset = true;
     }},
    {"b",
     [](MovePath& p, CodeReader& c) {
         p.app.wk_scr_ofs_y = c.next_number() * kCellSize;
         p.only_sets_offset = true;
     }},
    {"c",
     [](MovePath& p, CodeReader& c) {
         p.app.wk_scr_ofs_chr = c.next_number();
         p.only_sets_offset = true;
     }},
    {"O", [](MovePath& p, CodeReader& c) { p.step().draw_ofx = c.next_number(); }},
    {"o", [](MovePath& p, CodeReader& c) { p.step().draw_ofy = c.next_number(); }},
    {"r", [](MovePath& p, CodeReader& c) { turn_endlessly(p.step(), c.next_number()); }},
    {"zs",
     [](MovePath& p, CodeReader& c) {
         p.step().zspd = c.next_value().pixels() * kHeightScale / kCellSize;
     }},
    {"za",
     [](MovePath& p, CodeReader& c) {
         p.step().pos_z = c.next_value().pixels() * kHeightScale / kCellSize;
     }},
    {"HIG", [](MovePath& p, CodeReader& c) { p.step().height = c.next_number(); }},
    {"H",
     [](MovePath& p, CodeReader& c) {
         set_step_flag(p.step(), character_flag::no_shadow, c.next_number() == 1);
     }},
    {"C",
     [](MovePath& p, CodeReader& c) {
         set_step_flag(p.step(), character_flag::hidden, c.next_number() == 1);
     }},
    {"Q",
     [](MovePath& p, CodeReader& c) {
         set_step_flag(p.step(), character_flag::frozen, c.next_number() == 1);
     }},
    {"TOP",
     [](MovePath& p, CodeReader& c) {
         set_flag2(p.step(), character_flag2::above_map, c.next_number() == 1);
     }},
    {"T",
     [](MovePath& p, CodeReader& c) {
         set_step_flag(p.step(), character_flag::blinking, c.next_number() == 1);
     }},
    {"fl",
     [](MovePath& p, CodeReader& c) {
         set_flag2(p.step(), character_flag2::floats, c.next_number() != 0);
     }},
    {"fr", [](MovePath& p, CodeReader& c) { look_around(p.step(), c.next_number()); }},
    {"f", [](MovePath& p, CodeReader& c) { set_step_balloon(p.step(), c); }},
    {"AH", walk_forward},
    {"AL",
     [](MovePath& p, CodeReader& c) { p.step().alpha = std::clamp(c.next_number(), 0, 100); }},
    {"AS", [](MovePath& p, CodeReader& c) { p.step().alpha_time = std::max(0, c.next_number()); }},
    {"AAC",
     [](MovePath& p, CodeReader& c) { p.step().blend_add_cnt = std::max(0, c.next_number()); }},
    {"AAS",
     [](MovePath& p, CodeReader& c) { p.step().blend_add_time = std::max(0, c.next_number()); }},
    {"AAN",
     [](MovePath& p, CodeReader& c) { p.step().blend_add = std::clamp(c.next_number(), 0, 100); }},
    {"E", [](MovePath& p, CodeReader& c) { set_step_colour(p.step(), c); }},
    {"Z", [](MovePath& p, CodeReader& c) { set_step_scale(p.step(), c); }},
    {"IW", [](MovePath& p, CodeReader& c) { p.step().overlay_image = c.next_number(); }},
    {"IS",
     [](MovePath& p, CodeReader& c) {
         constexpr int kPermanentCostume = 1000;  // is added to the number of the image
         p.step().overlay_image = kPermanentCostume + c.next_number();
     }},
    {"IC", [](MovePath& p, CodeReader& c) { p.step().carried_image = c.next_number(); }},
    {"IP", [](MovePath& p, CodeReader& c) { p.step().pose_image = c.next_number(); }},
    {"IR",
     [](MovePath& p, CodeReader& c) {
         p.step().thread = c.has_value() ? gchr_idx_chg(p.app, c.next_number()) + 1 : 0;
     }},
    {"IT(", throw_image},
    {"*", read_starred_code},
    {"D", [](MovePath& p, CodeReader& c) { SetCommandMoveMuki(p, c, 'D'); }},
    {"L", [](MovePath& p, CodeReader& c) { SetCommandMoveMuki(p, c, 'L'); }},
    {"R", [](MovePath& p, CodeReader& c) { SetCommandMoveMuki(p, c, 'R'); }},
    {"U", [](MovePath& p, CodeReader& c) { SetCommandMoveMuki(p, c, 'U'); }},
};

void read_step(MovePath& path, std::string_view text) {
    CodeReader codes(text);
    while (!codes.empty()) {
        const auto* code = std::ranges::find_if(
            kMoveCodes, [&](const MoveCode& known) { return codes.consume(known.word); });
        if (code == std::end(kMoveCodes))
            codes.next();
        else
            code->run(path, codes);
    }
    if (!path.moves_view() && path.step().spd == 0) path.step().spd = kWalkSpeed;
}

/// Moves a view to the position at which its path starts, and returns that position. For the event
/// view, also ends its scripted move.
PixelPosition prepare_view_start(GameLib& app, int view) {
    PixelPosition at{app.scr_now_x, app.scr_now_y};
    if (view == kEventViewId)
        ClearViewMove(app);
    else if (app.sys->scrViewX != kUnsetView)
        at = {app.sys->scrViewX, app.sys->scrViewY};
    else
        at = {app.v2_scr_x[0], app.v2_scr_y[0]};
    app.view_x = app.view_object_x = at.x;
    app.view_y = app.view_object_y = at.y;
    const bool is_still_moving = app.next_sroll_init < 0;
    return is_still_moving ? PixelPosition{app.scr_now_x, app.scr_now_y} : at;
}

/// Returns the start of the path: the position of the character, or that of `prepare_view_start`.
MoveStep prepare_path_start(const MovePath& path) {
    GameLib& app = path.app;
    MoveStep start;
    if (path.moves_view()) {
        const PixelPosition at = prepare_view_start(app, path.num);
        start.pos_x = at.x;
        start.pos_y = at.y;
        return start;
    }
    start.pos_x = app.gchr_x[path.num];
    start.pos_y = app.gchr_y[path.num];
    start.height = app.gchr_height[path.num][0];
    return start;
}

/// Returns a new step that begins where the last one ends.
MoveStep following_step(const MoveStep& before) {
    MoveStep step;
    step.pos_x = before.pos_x;
    step.pos_y = before.pos_y;
    step.spd = before.spd;
    step.height = before.height;
    return step;
}

/// Removes the text from "(" to the matching ")", and returns the text between them.
std::string_view take_parentheses(std::string_view& rest) {
    int depth = 0;
    for (std::size_t i = 0; i < rest.size(); ++i) {
        if (rest[i] == '(') ++depth;
        if (rest[i] == ')') --depth;
        if (depth > 0) continue;
        const std::string_view inside = rest.substr(1, i - 1);
        rest.remove_prefix(i + 1);
        return inside;
    }
    return std::exchange(rest, {}).substr(1);
}

constexpr std::size_t kSuffixLength = 4;  ///< the length of "+L00" after the steps of a path

/// Reads an option after the steps of a path, such as "+L00". The letters mean: A = everybody on
/// the map can move meanwhile; E = like A, and an event starts afterwards; L = the path repeats
/// forever, or with 01 until the party has caught the character; M = the scene continues meanwhile.
void read_path_option(MovePath& path, std::string_view& rest) {
    const char letter = rest[1];
    path.others_can_move |= letter == 'A' || letter == 'E';
    path.starts_event |= letter == 'E';
    if (letter == 'L') path.loop_mode = rest.substr(2, 2) == "01" ? kLoopUntilCaught : kLoopForever;
    path.runs_in_background |= letter == 'M';
    rest.remove_prefix(std::min(kSuffixLength, rest.size()));
}

/// Reads a path with its options, such as "(…)+(…)+L00".
void read_path(MovePath& path, std::string_view& rest) {
    path.start = prepare_path_start(path);
    path.steps.push_back(path.start);
    read_step(path, take_parentheses(rest));
    while (rest.size() > 1 && rest[0] == '+') {
        const char letter = rest[1];
        if (std::string_view("AELM").find(letter) != std::string_view::npos) {
            read_path_option(path, rest);
        } else if (letter == '(') {
            rest.remove_prefix(1);
            const std::string_view codes = take_parentheses(rest);
            if (std::ssize(path.steps) >= kMaxSteps) continue;
            path.steps.push_back(following_step(path.step()));
            read_step(path, codes);
        } else {
            return;
        }
    }
    if (!path.disappears_at_end) return;
    // The character disappears: it jumps to the corner of the map.
    path.steps.push_back(following_step(path.step()));
    path.step().pos_x = path.step().pos_y = 0;
    path.step().jmp = kJumpWithView;
}

int step_facing(const MovePath& path, const MoveStep& step) {
    constexpr int kMoveDirection = 127;
    if (path.facing == PathFacing::as_given) return step.muki;
    return path.facing == PathFacing::as_event_character ? path.app.gchr_muki[path.app.eve_chr_num]
                                                         : kMoveDirection;
}

/// Moves a character by the difference between the current offset and the offset that applied when
/// the character was created. Scripts use such offsets for parts of a map that they describe as if
/// they were at another place (see script/triggers.h).
void apply_current_offset(GameLib& app, int num) {
    const int dx = app.map_move_ofs_x - app.gchr_make_base_x[num];
    const int dy = app.map_move_ofs_y - app.gchr_make_base_y[num];
    set_character_position(app, num, app.gchr_x[num] + dx, app.gchr_y[num] + dy);
    app.gchr_make_base_x[num] = app.map_move_ofs_x;
    app.gchr_make_base_y[num] = app.map_move_ofs_y;
}

/// Adds the steps of a path to a slot. Steps that are only distances are moved by `shift`.
void append_steps(const MovePath& path, MoveSlot& slot, PixelPosition shift) {
    const GameLib& app = path.app;
    for (std::size_t i = 0; i < path.steps.size(); ++i) {
        if (std::ssize(slot.steps) >= kMaxSteps) return;
        MoveStep step = path.steps[i];
        step.muki = step_facing(path, step);
        step.pos_x += app.wk_scr_ofs_x + (i < path.first_absolute_x ? shift.x : 0);
        step.pos_y += app.wk_scr_ofs_y + (i < path.first_absolute_y ? shift.y : 0);
        slot.steps.push_back(step);
    }
}

/// Starts moving character `num` along the path, together with all characters up to
/// `last_character` if that is given.
void start_path(const MovePath& path, int num, int last_character = -1) {
    GameLib& app = path.app;
    MoveSlot* slot = move_chr_make_idx_get(app, num + app.wk_scr_ofs_chr, last_character);
    if (!slot) return;
    if (path.starts_event) app.move_aft_eve = num;
    app.move_act_flg |= path.others_can_move;
    slot->lop_flg = path.loop_mode;
    slot->runs_in_background = path.runs_in_background;
    PixelPosition shift{};
    if (!slot->steps.empty()) {  // continues at the end of the existing path
        shift.x = slot->steps.back().pos_x - path.start.pos_x;
        shift.y = slot->steps.back().pos_y - path.start.pos_y;
    } else {
        slot->wait_time = slot->pos_idx = 0;
    }
    if (path.moves_view())
        set(app, saved::script_controls_view, 1);
    else
        slot->chr_spd_mem = app.gchr_spd[num];
    if (!path.moves_view() && num != app.plyIdx) apply_current_offset(app, num);
    append_steps(path, *slot, shift);
}

/// Moves past a path without reading it.
void skip_path(std::string_view& rest) {
    take_parentheses(rest);
    while (rest.starts_with("+(")) {
        rest.remove_prefix(1);
        take_parentheses(rest);
    }
    while (rest.starts_with('+')) rest.remove_prefix(std::min(kSuffixLength, rest.size()));
}

/// Reads a pause such as "(w30)": the message waits for 30 frames.
void read_message_pause(TextPass& pass) {
    const Argument frames{take_parentheses(pass.remaining).substr(1)};
    if (pass.is_drawing()) return;
    GameLib& app = pass.app;
    app.scr_msg_wait_time = get(app, saved::is_skipping_text) ? 0 : frames.number();
}

}  // namespace

void move_characters(TextPass& pass) {
    GameLib& app = pass.app;
    std::string_view& rest = pass.remaining;
    const std::size_t open = std::min(rest.find('('), rest.size());
    // A character, the first and last of several ("5:8"), or the id of a view.
    const Arguments numbers(rest.substr(0, open), ":");
    rest.remove_prefix(open);
    if (rest.empty()) return;
    if (rest.starts_with("(w")) return read_message_pause(pass);
    constexpr int kFirstMemberAndLeader = 256, kLeader = 0;
    const int number = numbers[0].number(), last_character = numbers[1].number(-1);
    MovePath path{app, gchr_idx_chg(app, number)};
    const bool is_valid = path.num >= 0 && path.num <= kEventViewId && path.num != kFieldCharacters;
    if (!is_valid || pass.is_drawing()) return skip_path(rest);
    read_path(path, rest);
    if (path.only_sets_offset) return;
    start_path(path, path.num, last_character);
    if (number == kFirstMemberAndLeader) start_path(path, kLeader);
}

}  // namespace seirinki
