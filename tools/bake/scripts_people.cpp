#include <algorithm>
#include <array>
#include <utility>

#include "bake/scripts.h"
#include "field/actors/character_records.h"
#include "state/cell_size.h"
#include "state/event_kinds.h"

namespace bake {
namespace {

constexpr char kEndOfEntry = '\xff', kStartOfExit = '\xe0', kTarget = '\xed';
constexpr std::array<std::string_view, 4> kFacings{"right", "up", "left", "down"};

std::string two_bytes(int number) {
    return {static_cast<char>(number), static_cast<char>(number >> 8)};
}

int read_facing(WordReader& words) {
    const std::string name = words.read_word("right, up, left or down");
    const auto* found = std::ranges::find(kFacings, name);
    if (found == kFacings.end()) words.fail("expected right, up, left or down, not '" + name + "'");
    return static_cast<int>(found - kFacings.begin());
}

int read_percent(WordReader& words, int min, int max) {
    const std::string range = std::to_string(min) + " to " + std::to_string(max) + " percent";
    const int number = words.read_number(range);
    if (number < min || number > max)
        words.fail("expected " + range + ", not " + std::to_string(number));
    return number;
}

namespace movement = seirinki::movement;
namespace trait = seirinki::trait;
namespace event_kind = seirinki::event_kind;

/// The behaviour of a person or thing on the field (see field/actors/character_records.cpp).
enum CharacterType { kPerson, kFlatObject = 2, kSpecial = 5, kPlaceholder = 13 };
constexpr int kPushableBlock = 5;                    ///< movement type of a `kSpecial` character
constexpr int kPortableThing = 3, kPartnerType = 4;  ///< values of `special_type`
enum Seat { kNoSeat, kBehindTable, kOnChair };       ///< a table hides the legs
constexpr int kQuarterTurn = 1;                      ///< value of `turn_or_size`
struct CharacterOption {
    std::string_view word;
    int kind = kPerson, movement_type = movement::stationary;
    int behaviour = 0, special_type = 0;
};
constexpr CharacterOption kCharacterOptions[] = {
    {"stands"},
    {"follows", kPerson, movement::companion},
    {"drifts", kPerson, movement::drifts_to_party},
    {"pushable", kSpecial, kPushableBlock},  // a block that stays where it was pushed
    {"portable", kPerson, movement::stationary, 0, kPortableThing},
    {"partner", kPerson, movement::stationary, 0,
     kPartnerType},  // a party member who walks separately
    {"plate", kFlatObject, movement::floor_plate},
    {"flat", kFlatObject, movement::stationary},  // the party walks over it
    {"travels", kFlatObject, movement::floor},    // along the path of the map's `floor`
    {"passes", kPerson, movement::ignores_land},
    {"holds-out", kPerson, movement::never_steps_aside},
    {"returns", kPerson, movement::restarts_at_edge},
    {"paces", kPerson, movement::turns_around},  // walks straight ahead and turns back at walls
    {"vanishes", kPerson, movement::vanishes},
    {"settles", kPerson, movement::stops},
    {"jumps", kPerson, movement::stationary, trait::jumps},
    {"shivers", kPerson, movement::stationary, trait::shivers},
    {"glows", kPerson, movement::stationary, trait::glows},  // in the dark
    {"floats", kPerson, movement::stationary, trait::floats},
    {"above", kPerson, movement::stationary,
     trait::above_map},  // such as things that hang on a wall
    {"stares", kPerson, movement::stationary, trait::keeps_facing},
    {"mirrored", kPerson, movement::stationary, trait::mirrored},
    {"beckons", kPerson, movement::stationary, trait::shows_notice},
    {"frozen", kPerson, movement::stationary, trait::frozen},
    {"blinks", kPerson, movement::stationary, trait::blinks},
    {"rigid", kPerson, movement::stationary, trait::locks_facing},
    {"spins", kPerson, movement::stationary, trait::spins},
    {"close-up", kPerson, movement::stationary, trait::fades_with_zoom},
};

/// Combines two options, such as "portable glows".
CharacterOption combined(const CharacterOption& first, const CharacterOption& second) {
    CharacterOption both = second;
    if (second.kind == kPerson && second.movement_type == movement::stationary) {
        both.kind = first.kind;
        both.movement_type = first.movement_type;
    }
    both.behaviour |= first.behaviour;
    if (!both.special_type) both.special_type = first.special_type;
    return both;
}

/// A character's record of 20 bytes. Conditions may follow it, so the first byte of the next record
/// marks where they end.
struct CharacterEntry {
    int image = 0, facing = 3;
    CharacterOption options{};
    int x = 0, y = 0, width = 1, height = 1;
    int offset_x = 0, offset_y = 0;  ///< additional offset in pixels
    /// A party member who is also on the map as a separate character.
    bool is_separate_member = false;
    /// Its message also starts if the party already stands there.
    bool starts_when_standing = false;
    bool is_alternative = false;  ///< used if the conditions of the previous record are false
    bool is_actor = false;        ///< only appears in one scene
    Seat seat = kNoSeat;
    int turn_or_size = 0;  ///< `kQuarterTurn`, or from 10 on the size in percent
    int opacity = 0;       ///< percent; 0 means 100
    bool has_no_shadow = false;

    /// Whether the party can neither walk through this person or thing nor move it away.
    bool blocks_path() const {
        const bool stands = options.movement_type == movement::stationary ||
                            options.movement_type == movement::ignores_land ||
                            options.movement_type == movement::never_steps_aside;
        return options.kind == kPerson && stands && !options.special_type &&
               !(options.behaviour & trait::above_map);
    }

    /// Returns the opacity in percent, where 0 means 100. From 101 on, it is the opacity plus 100,
    /// without a shadow.
    int opacity_code() const {
        constexpr int kOpaque = 100, kShadowless = 100;
        if (!has_no_shadow) return opacity;
        return kShadowless + (opacity ? opacity : kOpaque);
    }

    /// Returns the record in the format that `read_character` reads (see
    /// field/actors/character_records.cpp).
    std::string bytes() const {
        constexpr char kNoEvent = '\xff';
        // Values that don't fit into their own byte continue in one of these two.
        const int more_traits = options.movement_type >> 4 | options.behaviour >> 8 << 1;
        const int flags = is_separate_member | is_alternative << 1 | starts_when_standing << 2 |
                          seat << 3 | (image >> 8 & 3) << 5 |
                          (is_actor ? seirinki::CharacterRecord::kOneSceneFlag : 0);
        std::string record{kEndOfEntry};
        const auto add = [&](int byte) { record += static_cast<char>(byte); };
        add(image);
        add(facing);
        add(options.kind << 4 | (options.movement_type & 15));
        record += two_bytes(x) + two_bytes(y);
        add(options.special_type);
        add(width);
        add(height);
        add(more_traits);
        add(offset_x);
        add(flags);
        add(offset_y);
        add(options.behaviour);
        add(0);  // only used for treasure boxes
        add(kNoEvent);
        add(opacity_code());
        add(turn_or_size);
        return record;
    }
};

constexpr int kHalfCell = 30;  ///< pixels per half cell

/// Reads a position in cells, which may be fractional, and stores it in pixels.
void read_position(CharacterEntry& record, WordReader& words) {
    const auto read = [&](int& whole, int& pixels) {
        const double cell = std::stod(words.read_cell());
        whole = static_cast<int>(cell);
        pixels = static_cast<int>((cell - whole) * seirinki::kCellSize);
    };
    read(record.x, record.offset_x);
    read(record.y, record.offset_y);
}

/// Reads the options between a person's name and their conditions.
void read_record(CharacterEntry& record, WordReader& words, const Names& names) {
    constexpr int kPlateImage = 78;
    bool has_position = record.is_alternative, keeps_behaviour = record.is_alternative;
    while (!words.at_end() && words.peek() != "," && words.peek() != "when") {
        const auto* found =
            std::ranges::find(kCharacterOptions, words.peek(), &CharacterOption::word);
        if (found != std::end(kCharacterOptions)) {
            // After a comma, the first behaviour replaces those of the previous position.
            if (found->behaviour && keeps_behaviour) {
                record.options.behaviour = 0;
                keeps_behaviour = false;
            }
            record.options = combined(record.options, *found);
            if (found->word == "plate") record.image = kPlateImage;
            if (found->word == "partner") record.is_separate_member = true;
            words.accept(found->word);
        } else if (words.accept("at")) {
            read_position(record, words);
            has_position = true;
        } else if (words.accept("looks")) {
            record.image = words.read_id(names, NameKind::look);
        } else if (words.accept("faces")) {
            record.facing = words.accept("front") ? seirinki::CharacterRecord::kAlwaysFacesDown
                                                  : read_facing(words);
        } else if (words.accept("apart")) {
            record.is_separate_member = true;
        } else if (words.accept("sits")) {
            record.seat = words.accept("high") ? kOnChair : kBehindTable;
        } else if (words.accept("lies")) {
            record.turn_or_size = kQuarterTurn;
        } else if (words.accept("size")) {
            record.turn_or_size = read_percent(words, 10, 255);
        } else if (words.accept("opacity")) {
            record.opacity = read_percent(words, 1, 100);
        } else if (words.accept("shadowless")) {
            record.has_no_shadow = true;
        } else {
            std::vector<std::string> options{"at",   "looks", "faces",   "apart",      "sits",
                                             "lies", "size",  "opacity", "shadowless", "when"};
            for (const CharacterOption& option : kCharacterOptions)
                options.emplace_back(option.word);
            words.fail("'" + std::string(words.peek()) +
                       "' isn't an option such as \"at 12 5\" or \"looks girl\"" +
                       did_you_mean(words.peek(), options) +
                       "; if it belongs to the name, remove the space between them");
        }
    }
    if (!has_position) words.fail("the position is missing; add \"at X Y\"");
    if (record.image == 0) words.fail("the look is missing; add \"looks NAME\"");
}

}  // namespace

int Cast::take_id() {
    if (next_id_ == 0) add_party();
    return next_id_++;
}

void Cast::reserve_actor_ids() {
    if (first_actor_ > 0) return;
    add_party();
    first_actor_ = next_id_;
    actors_offset_ = characters_.size();
    actors_.resize(static_cast<std::size_t>(local_.largest_cast()));
    next_id_ += local_.largest_cast();
}

std::string Cast::characters() const {
    std::string all = characters_;
    std::string actors;
    for (const std::string& records : actors_) actors += records;
    return all.insert(actors_offset_, actors);
}

void Cast::add_party() {
    if (next_id_ > 0) return;
    characters_ += CharacterEntry{.image = 1}.bytes();
    characters_ += CharacterEntry{.options = {"", kPlaceholder, 0}}.bytes();
    next_id_ = 2;  // behind these two records
}

std::string encode_for_people(const Conditions& conditions) {
    std::string all;
    for (const Condition& condition : conditions) all += encode_for_people(condition);
    return all;
}

Conditions Cast::read_when(WordReader& words) {
    return words.accept("when") ? read_conditions(words, local_) : Conditions{};
}

std::vector<Obstacle> Cast::permanent_obstacles() const {
    std::vector<Obstacle> always;
    for (const PlacedPerson& person : placed_people_) {
        if (person.when.empty()) always.push_back(person.obstacle);
    }
    return always;
}

/// Returns the condition for people who only appear in one scene, and for people who are hidden
/// during a scene because an actor replaces them.
std::string only_in_scene(int scene) {
    return encode_for_people({Condition::value, Condition::equal, kCurrentScene.index, scene});
}
std::string not_in_scene(int scene) {
    return encode_for_people({Condition::value, Condition::not_equal, kCurrentScene.index, scene});
}

void Cast::add_actors(const ScriptLines& lines, std::size_t from) {
    const auto belongs = [&] {
        return from < lines.size() && (lines[from].indent > 0 || lines[from].text.empty());
    };
    reserve_actor_ids();
    for (int actor = 0; belongs(); ++from) {
        if (!lines[from].text.starts_with("cast ")) continue;
        WordReader words(lines[from]);
        words.read_word("cast");
        const std::string name = words.read_word("a name");
        std::string& records = actors_[static_cast<std::size_t>(actor)];
        local_.add_person(words, name, first_actor_ + actor);
        ++actor;
        const std::string look = local_.names.find(NameKind::look, name);
        CharacterEntry record{.image = look.empty() ? 0 : std::stoi(look),
                              .is_separate_member = true,
                              .is_actor = true};
        read_record(record, words, local_.names);
        local_.check_position(words.line(), local_.map, record.x, record.y,
                              LocalNames::Footing::none);
        record.is_alternative = !records.empty();
        records +=
            record.bytes() + only_in_scene(local_.scene()) + encode_for_people(read_when(words));
        words.expect_end();
    }
}

/// Adds the ship and the airship at the places where the party left them.
void Cast::add_vehicles(WordReader& words) {
    namespace saved = seirinki::saved;
    constexpr int kShip = 41, kAirship = 42;  // looks
    if (next_id_ != 0) words.fail("the line \"vehicles\" must be above all people and things");
    const auto parked_condition = [](seirinki::SavedValue flag) {
        return encode_for_people({.subject = Condition::flag, .id = flag.index, .number = 1});
    };
    constexpr char kShipId = 1;  // the party is 0
    characters_ += CharacterEntry{.image = 1}.bytes();
    characters_ += CharacterEntry{.image = kShip}.bytes() + parked_condition(saved::ship_parked);
    characters_ += CharacterEntry{.image = kAirship, .options = {"", kFlatObject}}.bytes() +
                   parked_condition(saved::airship_parked);
    characters_ += CharacterEntry{.options = {"", kPlaceholder, 0}}.bytes();
    event_kinds_ += {kEndOfEntry, event_kind::board_ship, kTarget, kShipId};
    next_id_ = 4;  // behind these four records
}

/// Reads "person NAME at X Y looks LOOK [faces DIRECTION] [when …]". After a comma, the same person
/// can be placed elsewhere; options that aren't repeated stay the same.
void Cast::add_person(WordReader& words) {
    // Only looks up to this number need free ground. Most of the others are things, which may be
    // inside walls.
    constexpr int kLastPersonLook = 40;
    using Footing = LocalNames::Footing;
    const std::string name = words.read_word("a name");
    local_.add_person(words, name, take_id());
    const bool leaves = local_.is_removed_by_scene(name);
    const int flag = leaves ? local_.flag_id(words.line(), name) : 0;
    CharacterEntry record;
    do {
        read_record(record, words, local_.names);
        // Positions at half cells are intentional: the character is in a cage or close to an
        // object.
        const bool is_at_whole_cell = !record.offset_x && !record.offset_y;
        Footing footing = Footing::none;
        if (record.image <= kLastPersonLook && !record.seat)
            footing = is_at_whole_cell ? Footing::free_feet : Footing::open_ground;
        local_.check_position(words.line(), local_.map, record.x, record.y, footing);
        const Conditions when = read_when(words);
        if (!leaves && record.blocks_path() && (!record.is_alternative || !when.empty()))
            placed_people_.push_back(
                {{name, 2 * record.x + record.offset_x / kHalfCell,
                  2 * record.y + record.offset_y / kHalfCell, words.line().number},
                 when});
        characters_ += record.bytes() + encode_for_people(when);
        if (leaves) characters_ += encode_for_people(unset_flag_condition(flag));
        for (const int scene : local_.scenes_with(name)) characters_ += not_in_scene(scene);
        record.is_alternative = true;
    } while (words.accept(","));
    words.expect_end();
}

/// Reads "way X Y WIDTH HEIGHT to PLACE X Y FACING [unmarked] [when …]".
void Cast::add_exit(WordReader& words) {
    // Bytes of the record, see `ScriptWarp` in field/actors/warps.cpp. Positions have two bytes.
    enum ExitByte : std::size_t {
        kFacing = 2,
        kVehicle = 3,
        kColumn = 4,
        kRow = 6,
        kWidth = 8,
        kHeight = 9,
        kDestinationColumn = 10,
        kDestinationRow = 12,
        kDestinationFacing = 14,
        kDestinationMap = 15,
        kLocation = 18,
        kWarpPoint = 19,
        kExitBytes = 20
    };
    constexpr char kOnFoot = '\xd0';
    add_party();
    std::string record(kExitBytes, '\0');
    record[0] = kStartOfExit;
    record[kVehicle] = kOnFoot;
    Box bounds;
    bounds.x = words.read_number("a column");
    bounds.y = words.read_number("a row");
    bounds.width = words.read_number("a width");
    bounds.height = words.read_number("a height");
    record.replace(kColumn, 2, two_bytes(bounds.x));
    record.replace(kRow, 2, two_bytes(bounds.y));
    record[kWidth] = static_cast<char>(bounds.width);
    record[kHeight] = static_cast<char>(bounds.height);
    if (!words.accept("to")) words.fail("expected \"way X Y WIDTH HEIGHT to PLACE X Y FACING\"");
    const Destination goal = words.read_destination(local_.names);
    if (!goal.is_current_map && !first_exit_) first_exit_ = bounds;
    const int x = words.read_number("a column"), y = words.read_number("a row");
    const int map_id = goal.is_current_map ? local_.map : goal.map;
    local_.check_position(words.line(), map_id, x, y, LocalNames::Footing::open_ground);
    local_.check_not_stuck(words.line(), map_id, seirinki::kCellSize * x, seirinki::kCellSize * y);
    record.replace(kDestinationColumn, 2, two_bytes(x));
    record.replace(kDestinationRow, 2, two_bytes(y));
    record[kFacing] = record[kDestinationFacing] = static_cast<char>(read_facing(words));
    record[kDestinationMap] = static_cast<char>(goal.code());
    if (!goal.is_current_map) record[kLocation] = static_cast<char>(goal.location + 1);
    // After the first visit, the party can return by warp.
    if (!words.accept("unmarked")) record[kWarpPoint] = static_cast<char>(goal.location);
    characters_ += record + encode_for_people(read_when(words));
    words.expect_end();
}

int Cast::add_touch(WordReader& words, std::optional<int> once_flag, std::size_t first_line) {
    const int number = take_id();
    CharacterEntry record{.options = {"", kFlatObject}};
    if (words.accept("way")) {
        if (!first_exit_)
            words.fail("\"touch way\" needs a line \"way …\" above it that leads out of this map");
        record.x = first_exit_->x;
        record.y = first_exit_->y;
        record.width = first_exit_->width;
        record.height = first_exit_->height;
    } else {
        read_position(record, words);
        record.width = words.read_number("a width");
        record.height = words.read_number("a height");
    }
    record.starts_when_standing = words.accept("standing");
    const bool is_objective = words.accept("sought");
    if (words.accept("shunned")) record.options.behaviour = trait::avoided;
    const Conditions when = read_when(words);
    const Box half_cells{2 * record.x + record.offset_x / kHalfCell,
                         2 * record.y + record.offset_y / kHalfCell, 2 * record.width,
                         2 * record.height};
    touches_.push_back({.bounds = half_cells,
                        .when = when,
                        .starts_when_standing = record.starts_when_standing,
                        .is_objective = is_objective,
                        .line = words.line().number,
                        .first_line = first_line});
    characters_ += record.bytes() + encode_for_people(when);
    if (once_flag) characters_ += encode_for_people(unset_flag_condition(*once_flag));
    words.expect_end();
    return number;
}

/// Reads "look at X Y [WIDTH HEIGHT] [when …]". After a comma, another place can follow, which is
/// used if the conditions of the previous one are false.
int Cast::add_look(WordReader& words) {
    const int number = take_id();
    bool is_alternative = false;
    do {
        if (!words.accept("at")) words.fail("expected \"look at X Y\"");
        CharacterEntry record;
        read_position(record, words);
        if (const std::string_view next = words.peek();
            !next.empty() && next[0] >= '0' && next[0] <= '9') {
            record.width = words.read_number("a width");
            record.height = words.read_number("a height");
        }
        record.is_alternative = is_alternative;
        is_alternative = true;
        characters_ += record.bytes() + encode_for_people(read_when(words));
    } while (words.accept(","));
    words.expect_end();
    return number;
}

void Cast::add_talk_event(const std::vector<int>& people) {
    event_kinds_ += {kEndOfEntry, event_kind::talk, kTarget};
    for (const int number : people) event_kinds_ += static_cast<char>(number);
}

}  // namespace bake
