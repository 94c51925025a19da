#include <algorithm>
#include <array>
#include <utility>

#include "bake/scripts.h"
#include "field/actors/making.h"
#include "state/cell.h"
#include "state/event_kinds.h"

namespace bake {
namespace {

constexpr char kEntryEnds = '\xff', kWayBegins = '\xe0', kTarget = '\xed';
constexpr std::array<std::string_view, 4> kFacings{"right", "up", "left", "down"};

std::string word(int number) { return {static_cast<char>(number), static_cast<char>(number >> 8)}; }

int facing(Words& words) {
    const std::string name = words.next("right, up, left or down");
    const auto* found = std::ranges::find(kFacings, name);
    if (found == kFacings.end())
        words.wrong("expected right, up, left or down, not '" + name + "'");
    return static_cast<int>(found - kFacings.begin());
}

int percent(Words& words, int least, int most) {
    const std::string range = std::to_string(least) + " to " + std::to_string(most) + " percent";
    const int number = words.number(range);
    if (number < least || number > most)
        words.wrong("expected " + range + ", not " + std::to_string(number));
    return number;
}

namespace movement = seirinki::movement;
namespace bearing = seirinki::bearing;
namespace event_kind = seirinki::event_kind;

/// The behaviour of a person or thing on the field (see field/actors/making.cpp).
enum Kind { kSomebody, kLiesFlat = 2, kBlock = 5, kPlaceholder = 13 };
struct Manner {
    std::string_view word;
    int kind = kSomebody, way = movement::stands;
    int behaviour = 0, special = 0;
};
constexpr Manner kManners[] = {
    {"stands"},
    {"follows", kSomebody, movement::follows},
    {"drifts", kSomebody, movement::drifts},
    {"pushable", kBlock, 5},  // a block that stays where it was pushed
    {"portable", kSomebody, movement::stands, 0, 3},
    {"partner", kSomebody, movement::stands, 0, 4},  // a party member who walks separately
    {"plate", kLiesFlat, movement::plate},
    {"flat", kLiesFlat, movement::stands},      // the party walks over it
    {"travels", kLiesFlat, movement::travels},  // along the path of the map's `floor`
    {"passes", kSomebody, movement::passes_all},
    {"holds-out", kSomebody, movement::holds_out},
    {"returns", kSomebody, movement::returns},
    {"paces", kSomebody, movement::paces},  // walks straight ahead and turns back at walls
    {"vanishes", kSomebody, movement::vanishes},
    {"settles", kSomebody, movement::settles},
    {"jumps", kSomebody, movement::stands, bearing::jumps},
    {"shivers", kSomebody, movement::stands, bearing::shivers},
    {"glows", kSomebody, movement::stands, bearing::glows},  // in the dark
    {"floats", kSomebody, movement::stands, bearing::floats},
    {"above", kSomebody, movement::stands, bearing::above},  // such as things that hang on a wall
    {"stares", kSomebody, movement::stands, bearing::stares},
    {"mirrored", kSomebody, movement::stands, bearing::mirrored},
    {"beckons", kSomebody, movement::stands, bearing::beckons},
    {"frozen", kSomebody, movement::stands, bearing::frozen},
    {"blinks", kSomebody, movement::stands, bearing::blinks},
    {"rigid", kSomebody, movement::stands, bearing::rigid},
    {"spins", kSomebody, movement::stands, bearing::spins},
    {"close-up", kSomebody, movement::stands, bearing::close_up},
};

/// Combines two manners, such as "portable glows".
Manner joined(const Manner& one, const Manner& more) {
    Manner both = more;
    if (more.kind == kSomebody && more.way == movement::stands) {
        both.kind = one.kind;
        both.way = one.way;
    }
    both.behaviour |= one.behaviour;
    if (!both.special) both.special = one.special;
    return both;
}

/// A character's record of 20 bytes. Conditions may follow it, so the first byte of the next record
/// marks where they end.
struct Record {
    int image = 0, facing = 3;
    Manner manner{};
    int x = 0, y = 0, width = 1, height = 1;
    int half_x = 0, half_y = 0;  ///< additional offset in pixels
    bool apart = false;          ///< a party member who is also on the map as a separate character
    bool standing = false;       ///< its message also starts if the party already stands there
    bool instead = false;        ///< used if the conditions of the previous record are false
    bool plays = false;          ///< only appears in one scene
    int seat = 0;                ///< 1 = behind something that hides the legs, 2 = on a chair
    int turn_or_size = 0;        ///< 1 = a quarter turn; from 10 on: size in percent
    int opacity = 0;             ///< percent; 0 means 100
    bool shadowless = false;

    /// Whether the party can neither walk through this person or thing nor move it away.
    bool shuts_way() const {
        const bool stands = manner.way == movement::stands || manner.way == movement::passes_all ||
                            manner.way == movement::holds_out;
        return manner.kind == kSomebody && stands && !manner.special &&
               !(manner.behaviour & bearing::above);
    }

    std::string bytes() const {
        std::string record(20, '\0');
        record[0] = kEntryEnds;
        record[1] = static_cast<char>(image);
        record[2] = static_cast<char>(facing);
        record[3] = static_cast<char>(manner.kind << 4 | (manner.way & 15));
        record.replace(4, 2, word(x));
        record.replace(6, 2, word(y));
        record[9] = static_cast<char>(width);
        record[8] = static_cast<char>(manner.special);
        record[10] = static_cast<char>(height);
        record[11] = static_cast<char>(manner.way >> 4 | manner.behaviour >> 8 << 1);
        record[13] = static_cast<char>(apart | instead << 1 | standing << 2 | seat << 3 |
                                       (image >> 8 & 3) << 5 |
                                       (plays ? seirinki::CharacterRecord::kPlays : 0));
        record[12] = static_cast<char>(half_x);
        record[14] = static_cast<char>(half_y);
        record[15] = static_cast<char>(manner.behaviour);
        record[17] = '\xff';
        record[18] = static_cast<char>(shadowless ? 100 + (opacity ? opacity : 100) : opacity);
        record[19] = static_cast<char>(turn_or_size);
        return record;
    }
};

constexpr int kHalf = 30;  ///< pixels per half cell

/// Reads a position in cells, which may be fractional, and stores it in pixels.
void put_place(Record& record, Words& words) {
    const auto read = [&](int& whole, int& dots) {
        const double cell = std::stod(words.cell());
        whole = static_cast<int>(cell);
        dots = static_cast<int>((cell - whole) * 60);
    };
    read(record.x, record.half_x);
    read(record.y, record.half_y);
}

/// Reads the options between a person's name and their conditions.
void read_record(Record& record, Words& words, const Names& names) {
    constexpr int kPlate = 78;
    bool placed = record.instead, as_before = record.instead;
    while (!words.done() && words.peek() != "," && words.peek() != "when") {
        const auto* manner = std::ranges::find(kManners, words.peek(), &Manner::word);
        if (manner != std::end(kManners)) {
            if (manner->behaviour && std::exchange(as_before, false)) record.manner.behaviour = 0;
            record.manner = joined(record.manner, *manner);
            if (words.take("plate")) record.image = kPlate;
            if (manner->word == "partner") record.apart = true;
            words.take(manner->word);
        } else if (words.take("at")) {
            put_place(record, words);
            placed = true;
        } else if (words.take("looks")) {
            record.image = words.number_of(names, Named::look);
        } else if (words.take("faces")) {
            record.facing =
                words.take("front") ? seirinki::CharacterRecord::kFrontal : facing(words);
        } else if (words.take("apart")) {
            record.apart = true;
        } else if (words.take("sits")) {
            record.seat = words.take("high") ? 2 : 1;
        } else if (words.take("lies")) {
            record.turn_or_size = 1;
        } else if (words.take("size")) {
            record.turn_or_size = percent(words, 10, 255);
        } else if (words.take("opacity")) {
            record.opacity = percent(words, 1, 100);
        } else if (words.take("shadowless")) {
            record.shadowless = true;
        } else {
            std::vector<std::string> known{"at",   "looks", "faces",   "apart",      "sits",
                                           "lies", "size",  "opacity", "shadowless", "when"};
            for (const Manner& one : kManners) known.emplace_back(one.word);
            words.wrong("'" + std::string(words.peek()) +
                        "' isn't an option such as \"at 12 5\" or \"looks girl\"" +
                        did_you_mean(words.peek(), known));
        }
    }
    if (!placed) words.wrong("the position is missing; add \"at X Y\"");
    if (record.image == 0) words.wrong("the look is missing; add \"looks NAME\"");
}

}  // namespace

int Cast::next() {
    if (next_ == 0) add_party();
    return next_++;
}

void Cast::keep_numbers_for_players() {
    if (first_player_ > 0) return;
    add_party();
    first_player_ = next_;
    players_at_ = characters_.size();
    players_.resize(static_cast<std::size_t>(local_.largest_cast()));
    next_ += local_.largest_cast();
}

std::string Cast::characters() const {
    std::string all = characters_;
    std::string players;
    for (const std::string& records : players_) players += records;
    return all.insert(players_at_, players);
}

void Cast::add_party() {
    if (next_ > 0) return;
    characters_ += Record{.image = 1}.bytes();
    characters_ += Record{.manner = {"", kPlaceholder, 0}}.bytes();
    next_ = 2;
}

std::string for_people(const Conditions& conditions) {
    std::string all;
    for (const Condition& condition : conditions) all += for_people(condition);
    return all;
}

Conditions Cast::conditions(Words& words) {
    return words.take("when") ? read_conditions(words, local_) : Conditions{};
}

std::vector<Standing> Cast::standing() const {
    std::vector<Standing> always;
    for (const Placed& one : placed_) {
        if (one.when.empty()) always.push_back(one.at);
    }
    return always;
}

/// Returns the condition for people who only appear in one scene, and for people who are hidden
/// during a scene because an actor replaces them.
std::string only_in(int scene) {
    return for_people({Condition::value, Condition::equal, kScene.at, scene});
}
std::string not_in(int scene) {
    return for_people({Condition::value, Condition::other, kScene.at, scene});
}

void Cast::add_players(const ScriptLines& lines, std::size_t from) {
    const auto belongs = [&] {
        return from < lines.size() && (lines[from].indent > 0 || lines[from].text.empty());
    };
    keep_numbers_for_players();
    for (int player = 0; belongs(); ++from) {
        if (!lines[from].text.starts_with("cast ")) continue;
        Words words(lines[from]);
        words.next("cast");
        const std::string name = words.next("a name");
        std::string& records = players_[static_cast<std::size_t>(player)];
        local_.add_person(words, name, first_player_ + player++);
        const std::string look = local_.names.find(Named::look, name);
        Record record{.image = look.empty() ? 0 : std::stoi(look), .apart = true, .plays = true};
        read_record(record, words, local_.names);
        local_.check_place(words.line(), local_.map, record.x, record.y, false);
        record.instead = !records.empty();
        records += record.bytes() + only_in(local_.scene()) + for_people(conditions(words));
        words.end();
    }
}

/// Adds the ship and the airship at the places where the party left them.
void Cast::add_vehicles(Words& words) {
    constexpr int kShip = 41, kAirship = 42;
    if (next_ != 0) words.wrong("the line \"vehicles\" must be above all people and things");
    const auto parked = [](int flag) {
        return for_people({.of = Condition::flag, .element = flag, .number = 1});
    };
    characters_ += Record{.image = 1}.bytes();
    characters_ += Record{.image = kShip}.bytes() + parked(54);
    characters_ += Record{.image = kAirship, .manner = {"", kLiesFlat}}.bytes() + parked(58);
    characters_ += Record{.manner = {"", kPlaceholder, 0}}.bytes();
    kinds_ += {kEntryEnds, event_kind::boards_ship, kTarget, 1};
    next_ = 4;
}

/// Reads "person NAME at X Y looks LOOK [faces DIRECTION] [when …]". After a comma, the same person
/// can be placed elsewhere; options that aren't repeated stay the same.
void Cast::add_person(Words& words) {
    // Only looks up to this number need free ground. Most of the others are things, which may be
    // inside walls.
    constexpr int kLastPerson = 40;
    const std::string name = words.next("a name");
    local_.add_person(words, name, next());
    const bool leaves = local_.leaves(name);
    const int mark = leaves ? local_.mark(words.line(), name, false) : 0;
    Record record;
    do {
        read_record(record, words, local_.names);
        const bool stands = record.image <= kLastPerson && !record.seat;
        // Positions at half cells are intentional: the character is in a cage or close to an
        // object.
        local_.check_place(words.line(), local_.map, record.x, record.y, stands,
                           stands && !record.half_x && !record.half_y);
        const Conditions when = conditions(words);
        if (!leaves && record.shuts_way() && (!record.instead || !when.empty()))
            placed_.push_back({{name, 2 * record.x + record.half_x / kHalf,
                                2 * record.y + record.half_y / kHalf, words.line().number},
                               when});
        characters_ += record.bytes() + for_people(when);
        if (leaves) characters_ += for_people({Condition::mark, Condition::equal, mark, 0});
        for (const int scene : local_.scenes_with(name)) characters_ += not_in(scene);
        record.instead = true;
    } while (words.take(","));
    words.end();
}

/// Reads "way X Y WIDTH HEIGHT to PLACE X Y FACING [unmarked] [when …]".
void Cast::add_way(Words& words) {
    add_party();
    std::string way(20, '\0');
    way[0] = kWayBegins;
    way[3] = '\xd0';
    Box place;
    place.x = words.number("a column");
    place.y = words.number("a row");
    place.width = words.number("a width");
    place.height = words.number("a height");
    way.replace(4, 2, word(place.x));
    way.replace(6, 2, word(place.y));
    way[8] = static_cast<char>(place.width);
    way[9] = static_cast<char>(place.height);
    if (!words.take("to")) words.wrong("expected \"way X Y WIDTH HEIGHT to PLACE X Y FACING\"");
    const Goal goal = words.goal(local_.names);
    if (!goal.here && !way_out_) way_out_ = place;
    const int x = words.number("a column"), y = words.number("a row");
    const int on = goal.here ? local_.map : goal.map;
    local_.check_place(words.line(), on, x, y, true);
    local_.check_way_on(words.line(), on, seirinki::kCell * x, seirinki::kCell * y);
    way.replace(10, 2, word(x));
    way.replace(12, 2, word(y));
    way[2] = way[14] = static_cast<char>(facing(words));
    way[15] = static_cast<char>(goal.code());
    if (!goal.here) way[18] = static_cast<char>(goal.place + 1);
    // After the first visit, the party can return by warp.
    if (!words.take("unmarked")) way[19] = static_cast<char>(goal.place);
    characters_ += way + for_people(conditions(words));
    words.end();
}

int Cast::add_touch(Words& words, bool once, std::size_t below) {
    const int number = next();
    Record record{.manner = {"", kLiesFlat}};
    if (words.take("way")) {
        if (!way_out_)
            words.wrong("\"touch way\" needs a line \"way …\" above it that leads out of this map");
        record.x = way_out_->x;
        record.y = way_out_->y;
        record.width = way_out_->width;
        record.height = way_out_->height;
    } else {
        put_place(record, words);
        record.width = words.number("a width");
        record.height = words.number("a height");
    }
    record.standing = words.take("standing");
    const bool sought = words.take("sought");
    if (words.take("shunned")) record.manner.behaviour = bearing::shunned;
    const Conditions when = conditions(words);
    touches_.push_back({{2 * record.x + record.half_x / kHalf, 2 * record.y + record.half_y / kHalf,
                         2 * record.width, 2 * record.height},
                        when,
                        record.standing,
                        sought,
                        words.line().number,
                        below});
    characters_ += record.bytes() + for_people(when);
    if (once) {
        const int mark = local_.mark(words.line(), std::to_string(number) + " once 1", false);
        characters_ += for_people({Condition::mark, Condition::equal, mark, 0});
    }
    words.end();
    return number;
}

/// Reads "look at X Y [WIDTH HEIGHT] [when …]". After a comma, another place can follow, which is
/// used if the conditions of the previous one are false.
int Cast::add_look(Words& words) {
    const int number = next();
    bool instead = false;
    do {
        if (!words.take("at")) words.wrong("expected \"look at X Y\"");
        Record record;
        put_place(record, words);
        if (const std::string_view next = words.peek();
            !next.empty() && next[0] >= '0' && next[0] <= '9') {
            record.width = words.number("a width");
            record.height = words.number("a height");
        }
        record.instead = std::exchange(instead, true);
        characters_ += record.bytes() + for_people(conditions(words));
    } while (words.take(","));
    words.end();
    return number;
}

void Cast::let_talk(const std::vector<int>& people) {
    kinds_ += {kEntryEnds, event_kind::talk, kTarget};
    for (const int number : people) kinds_ += static_cast<char>(number);
}

}  // namespace bake
