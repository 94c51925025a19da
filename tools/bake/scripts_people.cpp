#include <algorithm>
#include <array>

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
constexpr int kForExits = 0;                         ///< movement type of a `kPlaceholder`
constexpr int kPortableThing = 3, kPartnerType = 4;  ///< values of `special_type`
enum Seat { kNoSeat, kBehindTable, kOnChair };       ///< a table hides the legs

struct MovementWord {
    std::string_view word;
    CharacterType type;
    int movement;
    int image = 0;  ///< 0 means that the script chooses the look
};
constexpr int kPlateImage = 78;
constexpr MovementWord kMovementWords[] = {
    {"follows", kPerson, movement::companion},
    {"drifts", kPerson, movement::drifts_to_party},
    {"pushable", kSpecial, kPushableBlock},  // a block that stays where it was pushed
    {"plate", kFlatObject, movement::floor_plate, kPlateImage},
    {"flat", kFlatObject, movement::stationary},  // the party walks over it
    {"travels", kFlatObject, movement::floor},    // along the path of the map's `floor`
    {"passes", kPerson, movement::ignores_land},
    {"holds-out", kPerson, movement::never_steps_aside},
    {"returns", kPerson, movement::restarts_at_edge},
    {"paces", kPerson, movement::turns_around},  // walks straight ahead and turns back at walls
    {"vanishes", kPerson, movement::vanishes},
    {"settles", kPerson, movement::stops},
};

struct TraitWord {
    std::string_view word;
    int trait;
};
constexpr TraitWord kTraitWords[] = {
    {"jumps", trait::jumps},
    {"shivers", trait::shivers},
    {"glows", trait::glows},  // in the dark
    {"floats", trait::floats},
    {"above", trait::above_map},  // such as things that hang on a wall
    {"stares", trait::keeps_facing},
    {"mirrored", trait::mirrored},
    {"beckons", trait::shows_notice},
    {"frozen", trait::frozen},
    {"blinks", trait::blinks},
    {"rigid", trait::locks_facing},
    {"spins", trait::spins},
    {"close-up", trait::fades_with_zoom},
};

/// A character's record of 20 bytes. Conditions may follow it, so the first byte of the next record
/// marks where they end.
struct CharacterEntry {
    int image = 0, facing = 3;
    CharacterType type = kPerson;
    int movement = movement::stationary;  ///< its meaning depends on the type
    int traits = 0;                       ///< bits of `trait`
    int special_type = 0;
    int x = 0, y = 0, width = 1, height = 1;
    int offset_x = 0, offset_y = 0;  ///< additional offset in pixels
    /// A party member who is also on the map as a separate character.
    bool is_separate_member = false;
    /// Its message also starts if the party already stands there.
    bool starts_when_standing = false;
    bool is_alternative = false;  ///< used if the conditions of the previous record are false
    bool is_actor = false;        ///< only appears in one scene
    Seat seat = kNoSeat;
    bool lies = false;
    int size_percent = 0;  ///< 0 means 100
    int opacity = 0;       ///< percent; 0 means 100
    bool has_no_shadow = false;

    /// Whether the party can neither walk through this person or thing nor move it away.
    bool blocks_path() const {
        // People with the last two types only walk in scenes.
        const bool stays_in_place = movement == movement::stationary ||
                                    movement == movement::ignores_land ||
                                    movement == movement::never_steps_aside;
        return type == kPerson && stays_in_place && !special_type && !(traits & trait::above_map);
    }

    bool is_at_whole_cell() const { return !offset_x && !offset_y; }

    Box bounds_in_half_cells() const {
        constexpr int kHalfCell = seirinki::kCellSize / 2;
        return {2 * x + offset_x / kHalfCell, 2 * y + offset_y / kHalfCell, 2 * width, 2 * height};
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
        constexpr int kQuarterTurn = 1;
        // Two bytes contain flags and the upper bits of values that don't fit into one byte.
        const int upper_movement_bit = movement >> 4, upper_trait_bits = traits >> 8,
                  upper_image_bits = image >> 8;
        const int flags = is_separate_member | is_alternative << 1 | starts_when_standing << 2 |
                          seat << 3 | upper_image_bits << 5 |
                          (is_actor ? seirinki::CharacterRecord::kOneSceneFlag : 0);
        std::string record{kEndOfEntry};
        const auto add = [&](int byte) { record += static_cast<char>(byte); };
        add(image);
        add(facing);
        add(type << 4 | (movement & 15));
        record += two_bytes(x) + two_bytes(y);
        add(special_type);
        add(width);
        add(height);
        add(upper_movement_bit | upper_trait_bits << 1);
        add(offset_x);
        add(flags);
        add(offset_y);
        add(traits);
        add(0);  // only used for treasure boxes
        add(kNoEvent);
        add(opacity_code());
        add(!size_percent && lies ? kQuarterTurn : size_percent);  // one byte, so only one of them
        return record;
    }
};

constexpr CharacterEntry kParty{.image = 1};
/// Stands for all exits of the map when a character touches one of them.
constexpr CharacterEntry kExitPlaceholder{.type = kPlaceholder, .movement = kForExits};

/// Reads a position in cells, which may be fractional, and stores it in pixels.
void read_position(CharacterEntry& entry, WordReader& words) {
    const auto read = [&](int& whole, int& pixels) {
        const double cell = std::stod(words.read_coordinate());
        whole = static_cast<int>(cell);
        pixels = static_cast<int>((cell - whole) * seirinki::kCellSize);
    };
    read(entry.x, entry.offset_x);
    read(entry.y, entry.offset_y);
}

/// Reads an option that isn't in the tables above. Returns false if the next word isn't one.
bool read_other_option(CharacterEntry& entry, WordReader& words, const Names& names) {
    if (words.accept("looks")) {
        entry.image = words.read_id(names, NameKind::look);
    } else if (words.accept("faces")) {
        entry.facing = words.accept("front") ? seirinki::CharacterRecord::kAlwaysFacesDown
                                             : read_facing(words);
    } else if (words.accept("apart")) {
        entry.is_separate_member = true;
    } else if (words.accept("partner")) {  // a party member who walks separately
        entry.is_separate_member = true;
        entry.special_type = kPartnerType;
    } else if (words.accept("portable")) {
        entry.special_type = kPortableThing;
    } else if (words.accept("sits")) {
        entry.seat = words.accept("high") ? kOnChair : kBehindTable;
    } else if (words.accept("lies")) {
        entry.lies = true;
    } else if (words.accept("size")) {
        entry.size_percent = read_percent(words, 10, 255);
    } else if (words.accept("opacity")) {
        entry.opacity = read_percent(words, 1, 100);
    } else if (words.accept("shadowless")) {
        entry.has_no_shadow = true;
    } else {
        return words.accept("stands");  // the default
    }
    return true;
}

[[noreturn]] void fail_unknown_option(const WordReader& words) {
    std::vector<std::string> options{"at",         "looks",  "faces", "apart", "partner",
                                     "portable",   "sits",   "lies",  "size",  "opacity",
                                     "shadowless", "stands", "when"};
    for (const MovementWord& known : kMovementWords) options.emplace_back(known.word);
    for (const TraitWord& known : kTraitWords) options.emplace_back(known.word);
    words.fail("'" + std::string(words.peek()) +
               "' isn't an option such as \"at 12 5\" or \"looks girl\"" +
               did_you_mean(words.peek(), options) +
               "; if it belongs to the name, remove the space between them");
}

/// Reads the options between a person's name and their conditions.
void read_options(CharacterEntry& entry, WordReader& words, const Names& names) {
    bool has_position = entry.is_alternative;
    int traits = 0;
    while (!words.at_end() && words.peek() != "," && words.peek() != "when") {
        const auto* movement = std::ranges::find(kMovementWords, words.peek(), &MovementWord::word);
        const auto* trait = std::ranges::find(kTraitWords, words.peek(), &TraitWord::word);
        if (movement != std::end(kMovementWords)) {
            words.accept(movement->word);
            entry.type = movement->type;
            entry.movement = movement->movement;
            if (movement->image) entry.image = movement->image;
        } else if (trait != std::end(kTraitWords)) {
            words.accept(trait->word);
            traits |= trait->trait;
        } else if (words.accept("at")) {
            read_position(entry, words);
            has_position = true;
        } else if (!read_other_option(entry, words, names)) {
            fail_unknown_option(words);
        }
    }
    // At the second place of a person, new traits replace those of the first.
    if (traits) entry.traits = traits;
    if (!has_position) words.fail("the position is missing; add \"at X Y\"");
    if (entry.image == 0) words.fail("the look is missing; add \"looks NAME\"");
}

}  // namespace

int Cast::take_id() {
    add_party();  // always has the first ID
    return next_id_++;
}

void Cast::reserve_actor_ids() {
    if (first_actor_ > 0) return;
    add_party();  // always has the first ID
    first_actor_ = next_id_;
    actors_offset_ = map_records_.size();
    actor_records_.resize(static_cast<std::size_t>(local_.largest_cast()));
    next_id_ += local_.largest_cast();
}

std::string Cast::characters() const {
    std::string actors;
    for (const std::string& records : actor_records_) actors += records;
    return std::string(map_records_).insert(actors_offset_, actors);
}

void Cast::add_party() {
    if (next_id_ > 0) return;
    map_records_ = kParty.bytes() + kExitPlaceholder.bytes();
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
    const std::size_t end = block_end(lines, from, 0);
    reserve_actor_ids();
    for (int actor = 0; from < end; ++from) {
        if (!lines[from].text.starts_with("cast ")) continue;
        WordReader words(lines[from]);
        words.read_word("cast");
        const std::string name = words.read_word("a name");
        // Other scenes may already have added their own people with this ID.
        std::string& records = actor_records_[static_cast<std::size_t>(actor)];
        local_.add_person(words, name, first_actor_ + actor);
        ++actor;
        const std::string look = local_.names.find(NameKind::look, name);
        CharacterEntry entry{.image = look.empty() ? 0 : std::stoi(look),
                             .is_separate_member = true,
                             .is_actor = true};
        read_options(entry, words, local_.names);
        local_.check_position(words.line(), local_.map, entry.x, entry.y,
                              LocalNames::Footing::none);
        entry.is_alternative = !records.empty();
        records +=
            entry.bytes() + only_in_scene(local_.scene()) + encode_for_people(read_when(words));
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
    const CharacterEntry ship{.image = kShip}, airship{.image = kAirship, .type = kFlatObject};
    map_records_ = kParty.bytes();
    map_records_ += ship.bytes() + parked_condition(saved::ship_parked);
    map_records_ += airship.bytes() + parked_condition(saved::airship_parked);
    map_records_ += kExitPlaceholder.bytes();
    next_id_ = 4;  // behind these four records
    // The party boards the ship as if it talked to it. The airship needs no entry here, because the
    // game requests its event without this table.
    constexpr char kShipId = 1;
    event_kinds_ += {kEndOfEntry, event_kind::board_ship, kTarget, kShipId};
}

/// Returns how much room a person or thing needs.
static LocalNames::Footing needed_footing(const CharacterEntry& entry) {
    using Footing = LocalNames::Footing;
    // Most looks above this number are things, which may be inside walls.
    constexpr int kLastPersonLook = 40;
    if (entry.image > kLastPersonLook || entry.seat) return Footing::none;
    // Positions at half cells are intentional: the character is in a cage or close to an object.
    return entry.is_at_whole_cell() ? Footing::free_feet : Footing::open_ground;
}

/// Reads "person NAME at X Y looks LOOK [faces DIRECTION] [when …]". After a comma, the same person
/// can be placed elsewhere; options that aren't repeated stay the same.
void Cast::add_person(WordReader& words) {
    const std::string name = words.read_word("a name");
    local_.add_person(words, name, take_id());
    const bool leaves = local_.is_removed_by_scene(name);
    const int flag = leaves ? local_.flag_id(words.line(), name) : 0;
    CharacterEntry entry;
    do {
        read_options(entry, words, local_.names);
        local_.check_position(words.line(), local_.map, entry.x, entry.y, needed_footing(entry));
        const Conditions when = read_when(words);
        // Without conditions, the second place applies when the first doesn't. This can't be
        // written as conditions, so the checks of the map ignore such a place.
        const bool has_unknown_conditions = entry.is_alternative && when.empty();
        if (!leaves && entry.blocks_path() && !has_unknown_conditions) {
            const Box bounds = entry.bounds_in_half_cells();
            placed_people_.push_back({{name, bounds.x, bounds.y, words.line().number}, when});
        }
        map_records_ += entry.bytes() + encode_for_people(when);
        if (leaves) map_records_ += encode_for_people(unset_flag_condition(flag));
        for (const int scene : local_.scenes_with(name)) map_records_ += not_in_scene(scene);
        entry.is_alternative = true;
    } while (words.accept(","));
    words.expect_end();
}

/// Reads "way X Y WIDTH HEIGHT to PLACE X Y FACING [unmarked] [when …]".
void Cast::add_exit(WordReader& words) {
    constexpr char kOnFoot = '\xd0';
    add_party();  // always has the first ID
    Box bounds;
    bounds.x = words.read_number("a column");
    bounds.y = words.read_number("a row");
    bounds.width = words.read_number("a width");
    bounds.height = words.read_number("a height");
    if (!words.accept("to")) words.fail("expected \"way X Y WIDTH HEIGHT to PLACE X Y FACING\"");
    const Destination goal = words.read_destination(local_.names);
    if (!goal.is_current_map && !first_exit_) first_exit_ = bounds;
    const int x = words.read_number("a column"), y = words.read_number("a row");
    const int map_id = goal.is_current_map ? local_.map : goal.map;
    local_.check_position(words.line(), map_id, x, y, LocalNames::Footing::open_ground);
    local_.check_not_stuck(words.line(), map_id, seirinki::kCellSize * x, seirinki::kCellSize * y);
    const int facing = read_facing(words);
    // Names of places are counted from 1, because 0 means none.
    const int place_name = goal.is_current_map ? 0 : goal.location + 1;
    // After the first visit, the party can return by warp. Warp points begin with location 1.
    const int warp_point = words.accept("unmarked") ? 0 : goal.location;

    // The record that `ScriptWarp` in field/actors/warps.cpp reads.
    const auto byte = [](int number) { return static_cast<char>(number); };
    map_records_ += std::string{kStartOfExit, 0, byte(facing), kOnFoot};
    map_records_ += two_bytes(bounds.x) + two_bytes(bounds.y);
    map_records_ += {byte(bounds.width), byte(bounds.height)};
    map_records_ += two_bytes(x) + two_bytes(y);
    map_records_ += {byte(facing), byte(goal.code()), 0, 0, byte(place_name), byte(warp_point)};
    map_records_ += encode_for_people(read_when(words));
    words.expect_end();
}

/// Reads "touch X Y WIDTH HEIGHT [standing] [sought] [shunned] [when …]". "sought" means that the
/// menu sends the player to this area, "shunned" that the party's routes lead around it.
int Cast::add_touch(WordReader& words, std::optional<int> once_flag, std::size_t first_line) {
    const int number = take_id();
    CharacterEntry entry{.type = kFlatObject};
    if (words.accept("way")) {
        if (!first_exit_)
            words.fail("\"touch way\" needs a line \"way …\" above it that leads out of this map");
        entry.x = first_exit_->x;
        entry.y = first_exit_->y;
        entry.width = first_exit_->width;
        entry.height = first_exit_->height;
    } else {
        read_position(entry, words);
        entry.width = words.read_number("a width");
        entry.height = words.read_number("a height");
    }
    entry.starts_when_standing = words.accept("standing");
    const bool is_objective = words.accept("sought");
    if (words.accept("shunned")) entry.traits = trait::avoided;
    const Conditions when = read_when(words);
    touches_.push_back({.bounds = entry.bounds_in_half_cells(),
                        .when = when,
                        .starts_when_standing = entry.starts_when_standing,
                        .is_objective = is_objective,
                        .line = words.line().number,
                        .first_line = first_line});
    map_records_ += entry.bytes() + encode_for_people(when);
    if (once_flag) map_records_ += encode_for_people(unset_flag_condition(*once_flag));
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
        CharacterEntry entry{.is_alternative = is_alternative};
        read_position(entry, words);
        if (is_number(words.peek())) {
            entry.width = words.read_number("a width");
            entry.height = words.read_number("a height");
        }
        is_alternative = true;
        map_records_ += entry.bytes() + encode_for_people(read_when(words));
    } while (words.accept(","));
    words.expect_end();
    return number;
}

void Cast::add_talk_event(const std::vector<int>& people) {
    event_kinds_ += {kEndOfEntry, event_kind::talk, kTarget};
    for (const int number : people) event_kinds_ += static_cast<char>(number);
}

}  // namespace bake
