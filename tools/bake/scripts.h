#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "bake/map_text.h"
#include "state/save_layout.h"
#include "tables/tables.h"

// The compiler for event scripts (docs/scripts.md), from the lowest layer up. Each layer has its
// own file:
//
//   scripts_lines.cpp       lines and their words, error messages
//   scripts_names.cpp       names that all scripts know: things, places, looks, sounds …
//   scripts_values.cpp      values and flags of the story
//   scripts_floors.cpp      where characters can stand
//   scripts_local.cpp       names that a single map's script defines
//   scripts_saved_flags.cpp flags that saves contain
//   scripts_conditions.cpp  conditions after "when" and "if"
//   scripts_people.cpp      people and things on a map
//   scripts_news.cpp        people who have something new to say
//   scripts_required_scenes.cpp       scenes that the party must not be able to avoid
//   message_commands.h      the commands that messages contain
//   scripts_pages.cpp       dialogue: pages, answers, branches
//   scripts_end_positions.cpp        where the party is after a scene
//   scripts_slots.cpp       the arguments of "@" words
//   scripts_words.cpp       "@" words about the game
//   scripts_stage.cpp       "@" words about the stage: light, view, sound, steps
//   scripts_acting.cpp      actions of people in a scene, written as sentences
//   scripts_program.cpp     byte code
//   scripts.cpp             a whole script

namespace bake {

struct CellPosition {
    int x, y;
};

/// One line of a script. Indented lines belong to the one above them.
struct ScriptLine {
    int number = 0;  ///< line number in its file
    int indent = 0;
    std::string text;
};
using ScriptLines = std::vector<ScriptLine>;
/// Separates a speaker from the text: "タミー：よく来たね。". Conditions end with an ordinary
/// colon.
inline constexpr std::string_view kSpeakerColon = "：";
/// A line that begins with this, such as ": よく来たね。", is spoken by the person that the party
/// talks to.
inline constexpr std::string_view kTalkPartnerSpeaks = ": ";
/// The upper left corners of rooms and other places that a map's text names.
using RoomCorners = std::map<std::string, CellPosition, std::less<>>;

/// Splits a script into lines and removes comments and trailing white space. Blank lines are kept,
/// because they end pages.
ScriptLines read_script(std::string_view source);
/// Converts a position relative to the corner of a room to one on the map: "at potter 6 4" becomes
/// "at 11 127".
void resolve_room_positions(ScriptLine& line, const RoomCorners& corners);
/// Converts a text to the game's character encoding.
std::string to_sjis(const ScriptLine& line, std::string text);
/// Throws std::runtime_error with the line number, the error and how to fix it.
[[noreturn]] void script_error(const ScriptLine& line, const std::string& what);
bool is_number(std::string_view word);
/// Returns "; did you mean …?" with the most similar known word, or an empty string.
std::string did_you_mean(std::string_view word, const std::vector<std::string>& known);

/// The kinds of names that scripts know. A number can always be used instead of a name.
enum class NameKind {
    item,
    place,
    quest,
    look,
    sound,
    music,
    tint,
    stage,
    board,
    speaker,
    member,
    doll,
    face,
    balloon,
    picture
};

class WordReader;

/// The values and flags of the story, with their names from `content/scripts/values.txt`.
class StoryValues {
  public:
    enum Kind { value, flag };
    struct Row {
        Kind kind = value;
        int first = 0, last = 0;
        std::string name, meaning;
        std::vector<std::string> owners;  ///< the scripts that write it, or "all"
    };

    StoryValues() = default;
    explicit StoryValues(std::string_view text);

    std::optional<int> find(Kind kind, std::string_view name) const;
    /// Reads the name or number of a value or flag and returns its number.
    int read_id(WordReader& words, Kind kind) const;
    /// Fails if a map's script writes a value that the game ignores or that belongs to another
    /// script.
    void check_write(const WordReader& words, Kind kind, int number, int map) const;

  private:
    std::string free_numbers_hint(Kind kind) const;

    std::vector<Row> rows_, free_;
    std::map<std::pair<Kind, std::string>, int> names_;
};

/// The ground of all maps, read from their baked files.
class Floors {
  public:
    Floors(std::filesystem::path data, tables::Maps maps)
        : data_(std::move(data)), map_info_(std::move(maps)) {}

    enum Ground {
        unknown,
        outside,  ///< outside the map
        open,
        blocked,
        covers_feet  ///< a thing of the map would cover the feet of a character
    };
    Ground ground_at(int map_id, int x, int y);
    /// Whether a character can walk away from a place, given in pixels.
    bool can_walk_away(int map_id, int x, int y);
    RoomCorners room_corners(int map_id);
    /// Returns the names of the map files that have been read. When they change, the script has to
    /// be compiled again.
    const std::set<std::string>& used_files() const { return used_files_; }
    /// Adds the files of a map to `used_files`.
    void use_map(int map_id) { map(map_id); }

  private:
    /// The contents of a map's files.
    struct Map {
        std::string tiles, terrains, levels;
        /// Returns the index of a cell, or nothing if it is outside the map.
        std::optional<std::size_t> cell_at(int x, int y) const;
        int terrain(std::size_t cell) const;
        bool has_floor(std::size_t cell) const;
    };
    const Map& map(int map_id);

    std::filesystem::path data_;
    tables::Maps map_info_;
    std::map<int, Map> maps_;
    std::set<std::string> used_files_;
};

/// A flag that saves contain: that an event has happened on a map, for example.
struct SavedFlag {
    int number;
    std::string name;  ///< empty if the script no longer uses the flag
    int line;          ///< line number in saved_flags.txt
};
using SavedFlags = std::vector<SavedFlag>;

/// All names that scripts know: from the game's tables and from `content/scripts/*.txt`.
class Names {
  public:
    /// Adds a name. `meaning` is a number, or several numbers separated by commas where the game
    /// expects them.
    void add(NameKind kind, std::string_view name, std::string_view meaning);
    /// Returns the meaning of a name, or an empty string if it is unknown.
    std::string find(NameKind kind, std::string_view name) const;
    std::vector<std::string> all(NameKind kind) const;
    std::map<int, int> portraits;  ///< by speaker; full-size images from kFirstFullSizeImage on
    static constexpr int kFirstFullSizeImage = 16;
    /// Speakers who are shown as a full-size image have a separate image for each of a few faces.
    std::map<std::pair<int, std::string>, int> full_size_faces;
    struct Quest {
        std::vector<std::string> begins, ends;  ///< commands that set the story's values
    };
    std::map<int, Quest> quests;
    std::set<int> group_ids;                ///< numbers of monster groups
    std::map<int, SavedFlags> saved_flags;  ///< by map
    tables::Maps maps;
    StoryValues values;
    std::shared_ptr<Floors> floors;  ///< if null, places aren't checked
    /// Whether a scene takes the party elsewhere, by map and name.
    std::map<std::pair<int, std::string>, bool> scenes;
    /// The lines that an "@" word is replaced by, with the parameters in them.
    struct Recipe {
        std::vector<std::string> parameters;
        ScriptLines lines;
    };
    std::map<std::string, Recipe, std::less<>> recipes;

  private:
    std::map<std::pair<NameKind, std::string>, std::string> meanings_;
};
/// Reads `names.txt`, `values.txt`, `people.txt`, `macros.txt` and the names of all scenes from a
/// folder, and the names of the game's things.
Names read_names(const std::filesystem::path& folder);
/// Returns the things that scenes can show, with their numbers. Their names come from the sheet
/// with their images.
std::map<std::string, int> scene_things(const std::filesystem::path& content);
/// Reads "recipe NAME PARAMETER …" and the lines below it. Moves `from` behind them.
void read_recipe(Names& known_names, const ScriptLines& lines, std::size_t& from);
/// Returns an item in the format of messages: "group,number".
std::string message_item_code(int item);

/// The destination of a path or warp. A map can have several places, such as the two ends of a
/// cave.
struct Destination {
    int map = 0, location = 0;
    bool is_current_map = false;  ///< the current map

    /// Returns the number that messages use for the destination: 4 × the map's number, or 207 for
    /// the current map.
    int code() const { return is_current_map ? 207 : kCodesPerMap * map; }
    static constexpr int kCodesPerMap = 4;
};

/// Reads the words of a line one after the other.
class WordReader {
  public:
    explicit WordReader(const ScriptLine& line) : WordReader(line, line.text) {}
    WordReader(const ScriptLine& line, std::string_view text);

    bool at_end() const { return next_ >= words_.size(); }
    std::string_view peek(std::size_t ahead = 0) const;
    /// Skips the next word and returns true if it is `word`.
    bool accept(std::string_view word);
    std::string read_word(std::string_view expected);
    int read_number(std::string_view expected = "a number");
    /// Reads an X or Y in cells, which may be a half: "12", "7.5".
    std::string read_coordinate();
    /// Reads a name or number and returns its meaning.
    std::string read_meaning(const Names& names, NameKind kind);
    int read_id(const Names& names, NameKind kind);
    /// Reads a destination: the name of a place, the number of a map, or "here".
    Destination read_destination(const Names& names);
    /// Returns all remaining words, separated by spaces.
    std::string read_remaining_words();
    /// Fails if there are any words left.
    void expect_end() const;

    const ScriptLine& line() const { return line_; }
    [[noreturn]] void fail(const std::string& what) const { script_error(line_, what); }

  private:
    const ScriptLine& line_;
    std::vector<std::string> words_;
    std::size_t next_ = 0;
};

/// The names that a map's script defines, in addition to those that all scripts know.
class LocalNames {
  public:
    LocalNames(const Names& names, int map) : names(names), map(map) {}

    /// Assigns a number to a person. Fails if the name is taken.
    void add_person(WordReader& words, const std::string& name, int number);
    /// Reads a name and returns the number of the character: a person on the map or a party member.
    /// "view" stands for the camera, which scripts can move like a character.
    int read_character(WordReader& words) const;
    /// Returns the numbers of several people, such as "タミー・フォルク", or none if one of the
    /// names is unknown.
    std::vector<int> find_characters(std::string_view names) const;
    int person_id(const std::string& name) const { return people_.at(name); }
    const std::map<std::string, int, std::less<>>& people() const { return people_; }

    // Finds the people that scenes add in "cast" lines. While such a scene runs, people of the map
    // with the same name are hidden.
    void find_casts(const ScriptLines& lines);
    const std::vector<int>& scenes_with(const std::string& name) const;
    /// The following lines belong to a scene with its own people. 0 ends the scene.
    void set_scene(int scene);
    int scene() const { return scene_; }
    int scene_count() const { return scene_count_; }
    int largest_cast() const { return largest_cast_; }

    /// Returns the number of a permanent flag in the save, for example that an event was seen or
    /// that a person has left. A script may use a flag before the line that defines it.
    int flag_id(const ScriptLine& line, const std::string& name);
    /// Defines a flag and returns its number. Fails if another line has already defined it.
    int define_flag(const ScriptLine& line, const std::string& name);
    /// Whether a scene removes this person permanently.
    bool is_removed_by_scene(const std::string& name) const { return flags_.contains(name); }
    /// Reads the name of a value that is kept while the party is on the map.
    int read_visit_value(WordReader& words);
    void add_scene(WordReader& words, const std::string& name);
    /// A script may continue with a scene before the line that defines it.
    void use_scene(const ScriptLine& line, const std::string& name) {
        used_scenes_.emplace_back(name, line);
    }
    /// Fails if a flag or scene is used but never defined.
    void check_definitions() const;
    /// Returns the numbers of all flags by name.
    std::map<std::string, int> flags() const;

    /// How much room a character needs at its position.
    enum class Footing {
        none,         ///< it may be inside a wall
        open_ground,  ///< things of the map may cover its feet
        free_feet     ///< things of the map mustn't cover its feet
    };
    /// Fails if a cell isn't on its map, or if there is no room for a character there.
    void check_position(const ScriptLine& line, int map_id, int x, int y, Footing footing) const;
    /// Fails if the party couldn't walk away from this place, given in pixels.
    void check_not_stuck(const ScriptLine& line, int map_id, int x, int y) const;

    const Names& names;
    const int map;  ///< -1 if the script doesn't belong to a map

  private:
    int choose_flag_number(const std::string& name) const;

    struct Flag {
        int number;
        bool is_defined;
        ScriptLine line;  ///< the first line that uses the flag
    };
    /// The people of the map and those of the current scene.
    std::map<std::string, int, std::less<>> people_, actors_;
    /// The scenes that add a person, by the person's name.
    std::map<std::string, std::vector<int>, std::less<>> scenes_by_actor_;
    int scene_ = 0, scene_count_ = 0, largest_cast_ = 0;
    Flag& find_or_add_flag(const ScriptLine& line, const std::string& name);

    std::map<std::string, Flag, std::less<>> flags_;
    std::map<int, std::string> scenes_;  ///< by `scene_id`
    std::vector<std::pair<std::string, ScriptLine>> used_scenes_;
    std::vector<std::string> visit_values_;
};

/// A condition on the state of the game, evaluated by `seirinki::is_condition_true`.
struct Condition {
    enum Subject { flag, value, item, gold, member, map_flag, closest, visited, plant };
    enum Comparison { equal, not_equal, at_least, at_most, below, above };
    Subject subject = value;
    Comparison comparison = equal;
    int id = 0;      ///< of the flag, value, item, member …
    int number = 0;  ///< with which it is compared

    bool operator==(const Condition&) const = default;
};
using Conditions = std::vector<Condition>;
/// Returns the condition that a flag of the map isn't set.
inline Condition unset_flag_condition(int flag) {
    return {.subject = Condition::map_flag, .id = flag, .number = 0};
}
/// Reads conditions joined by "and", up to a comma or the end of the line.
Conditions read_conditions(WordReader& words, LocalNames& local);
/// Reads the number of a plant's timer, from 1 on. Timer 0 belongs to the thaw room.
int read_plant_timer(WordReader& words);
/// Return the condition in the formats of the table of people, the table of events, and messages.
std::string encode_for_people(const Condition&);
std::string encode_for_people(const Conditions&);
std::string encode_for_events(const Condition&);
std::string encode_for_messages(const Conditions&);

/// The people and things on a map, and what happens when the party interacts with them.
class Cast {
  public:
    explicit Cast(LocalNames& local) : local_(local) {}

    /// A person who blocks the way while the conditions are true.
    struct PlacedPerson {
        Obstacle obstacle;
        Conditions when;
    };
    /// An invisible place that starts a message when the party steps onto it.
    struct Touch {
        Box bounds;  ///< in half cells
        Conditions when;
        /// Starts as soon as its conditions are true, even if the party is already standing there.
        bool starts_when_standing = false;
        /// The menu tells players to go here, so it doesn't matter if they can walk around this
        /// place.
        bool is_objective = false;
        int line = 0;                ///< line number in the script's file
        std::size_t first_line = 0;  ///< first line of its message
    };

    void add_person(WordReader& words);
    /// Adds the people of a scene from its "cast" lines.
    void add_actors(const ScriptLines& lines, std::size_t from);
    void add_vehicles(WordReader& words);
    void add_exit(WordReader& words);
    /// Adds an invisible place that starts a message when the party steps onto it or, with
    /// `add_look`, when the party looks at it. Returns its number. A place is removed after its
    /// message if that sets `once_flag`, so that it no longer stops the party. Its message starts
    /// at line `first_line`.
    int add_touch(WordReader& words, std::optional<int> once_flag, std::size_t first_line);
    int add_look(WordReader& words);
    /// Makes people start the message with their number when the party talks to them.
    void add_talk_event(const std::vector<int>& people);
    /// Adds the party, which is on every map.
    void add_party();

    std::string characters() const;
    const std::string& event_kinds() const { return event_kinds_; }
    /// Returns how many numbers are in use: by people, invisible places and the people of scenes.
    int id_count() const { return next_id_; }
    /// Returns the people who are always there and block the way.
    std::vector<Obstacle> permanent_obstacles() const;
    const std::vector<PlacedPerson>& placed_people() const { return placed_people_; }
    const std::vector<Touch>& touches() const { return touches_; }

  private:
    int take_id();
    void reserve_actor_ids();
    Conditions read_when(WordReader& words);

    LocalNames& local_;
    std::string map_records_;  ///< records of all characters except those of scenes
    std::string event_kinds_;
    int next_id_ = 0;
    std::vector<PlacedPerson> placed_people_;
    std::vector<Touch> touches_;
    std::optional<Box> first_exit_;  ///< the first path that leads out of the map
    // Scenes use the same numbers for their people, because only one scene runs at a time.
    std::vector<std::string> actor_records_;
    int first_actor_ = 0;
    std::size_t actors_offset_ = 0;  ///< where their records belong in `map_records_`
};

/// Defines a flag for each person that a scene removes permanently. Call before any person is added
/// to the map.
void define_removal_flags(const ScriptLines& lines, LocalNames& local);

/// Returns the first line after a block, which is the next one that isn't indented more than
/// `indent`.
std::size_t block_end(const ScriptLines& lines, std::size_t from, int indent);
using LineTest = std::function<bool(const ScriptLine&)>;
/// Whether `matches` returns true for a line of the statement whose lines begin at `from`.
bool block_contains(const ScriptLines& lines, std::size_t from, const LineTest& matches);
/// Whether a line advances a chapter of the story, such as "@value fern 80".
bool advances_chapter(const ScriptLine& line, const StoryValues& values);
/// Whether a line is "@scene NAME" with one of these scenes.
bool starts_scene(const ScriptLine& line, const std::set<std::string>& scenes);
/// Whether the scene in this line takes the party elsewhere.
bool moves_party(const ScriptLines& lines, std::size_t scene);
/// Returns the scenes that contain a line for which `matches` returns true, and the scenes that
/// lead to them.
std::set<std::string> scenes_leading_to(const ScriptLines& lines, const LineTest& matches);

/// Finds the scenes that the story depends on. Returns the places where they begin, with the people
/// who are there at that time.
std::vector<Gate> find_gates(const ScriptLines& lines, const Cast& cast, LocalNames& local);

/// The table of people who get a speech balloon, because they have something to say that advances
/// the story (see script/news_balloons.h).
class NewsBalloons {
  public:
    NewsBalloons(const ScriptLines& lines, LocalNames& local);
    /// Adds people and their lines, which start at `from` and have already been compiled.
    void add(const std::vector<int>& people, const std::string& name, const ScriptLines& lines,
             std::size_t from);
    const std::string& bytes() const { return bytes_; }

  private:
    struct Case {
        Conditions when;
        bool has_news;
    };
    void add_cases(const ScriptLines& lines, std::size_t from, int indent,
                   const Conditions& outer_conditions);
    Conditions branch_conditions(const ScriptLines& lines, std::size_t branch);
    int once_flag(const ScriptLines& lines, std::size_t once);

    LocalNames& local_;
    std::string name_;  ///< name of the section
    std::size_t first_line_ = 0;
    std::set<std::string> news_scenes_;  ///< scenes that advance the story
    std::vector<Case> cases_;
    std::string bytes_;
};

/// Tracks where the party is during scenes, and where it is when they end.
class PartyTracker {
  public:
    struct Position {
        static constexpr int kUnknown = -1, kHere = -1;
        int line = 0;                                 ///< the last line that moved the party
        int map = kHere, x = kUnknown, y = kUnknown;  ///< `x` and `y` in pixels
        bool has_moved = false;                       ///< since the section began
        auto operator<=>(const Position&) const = default;
    };
    using Positions = std::set<Position>;  ///< one for each combination of answers and conditions

    void begin_section(int section) {
        section_ = section;
        current = {Position{}};
    }
    /// Follows the party's moves in the commands of a message.
    void follow_commands(std::string_view commands, int line);
    /// Call `release_party` when the section ends or the player can move the party for a while, and
    /// `continue_with` when another section follows.
    void release_party();
    void continue_with(int section);
    /// Returns all places where the player regains control of the party.
    Positions final_positions() const;

    Positions current;  ///< the places where the party may be

  private:
    struct Section {
        Positions final_positions;
        std::map<int, Positions> next_sections;  ///< by the number of the next section
    };
    /// Whether the scene can end, in this section or one that follows, without moving the party.
    /// Skips sections that were already visited.
    bool may_end_unmoved(int section, std::set<int>& visited) const;

    std::map<int, Section> sections_;
    int section_ = 0;
};

/// Compiles the messages of a block of sections: texts, choices, branches and commands.
class MessageWriter {
  public:
    /// Answers and branches get numbers from `next` on. A jump looks for its number in the map's
    /// messages first, and only then in the messages that all maps share. So these must not use the
    /// same numbers.
    explicit MessageWriter(LocalNames& local, int next = 1000)
        : local_(local), names_(local.names), next_section_(next) {}

    /// Compiles the section whose first line is `from`, and moves `from` to the line after it.
    /// Several numbers may start the same section. Lines that begin with a colon are spoken by the
    /// first of `speakers`. The names of the flags for "once" lines begin with `name`. If the same
    /// lines are compiled several times, for different speakers, these sections get the same name.
    void write_section(const std::vector<int>& numbers, const std::string& name,
                       const ScriptLines& lines, std::size_t& from,
                       const std::vector<std::string>& speakers = {});
    /// Call before a section to which other scenes may lead. When this section ends, it also
    /// removes the people that the earlier scene has added.
    void inherit_actors() { inherits_actors_ = true; }
    const std::string& bytes() const { return bytes_; }
    /// Returns which sections wait for which conditions, see script/waiting_scenes.h.
    const std::string& waiting_sections() const { return waiting_sections_; }
    /// Fails if a scene leaves the party at a place that it can't walk away from.
    void check_party_positions() const;

    // Used by the functions of "@" words.
    LocalNames& local_names() { return local_; }
    const Names& names() const { return names_; }
    const std::vector<std::string>& speakers() const { return speakers_; }
    /// Adds commands that run together with the text that follows on their page.
    void run_with_text(const std::string& code);
    /// Adds commands that run on their own. The next command waits until they are finished.
    void run_and_wait(const std::string& code);
    /// Like `run_and_wait`, but for changes of the view that take no time. Several in a row, such
    /// as a cut and a zoom, happen in the same frame.
    void run_in_same_frame(const std::string& code);
    /// Adds the last commands of a branch, after which the party leaves the map or another scene
    /// continues.
    void end_branch(const std::string& code);
    void jump_to_scene(const std::string& name);
    /// Adds commands that run in the background while the scene continues.
    void run_in_background(const std::string& code);
    /// Skips the check of the place where the party arrives now, because it doesn't stay there.
    void skip_position_check() { party_.current.clear(); }
    /// Shows the next question on a notice board.
    void use_notice_board() { is_on_notice_board_ = true; }
    /// The group of monsters and the background of a battle. Other features use the two numbers in
    /// their own way.
    using FeatureParameters = std::pair<int, int>;
    /// Starts a battle, a shop or another screen, see state/features.h. The scene continues
    /// afterwards.
    void start_feature(int feature, std::optional<FeatureParameters> parameters = {});
    /// Ends a page with a question that the player answers on the next screen, for example by
    /// choosing a party member. Fails if there is no text.
    void end_question(const ScriptLine& line);

  private:
    struct Speech {
        int speaker;
        std::string_view text;
        std::string portrait_commands{};
        bool is_full_size = false;  ///< the speaker is shown as a full-size image
    };
    /// The face of a speaker, as written in parentheses behind the name.
    struct Face {
        std::string name{};  ///< empty if the line names no face
        std::string eyes_and_mouth = "0,0";
        std::optional<int> side{}, accessory{};
    };
    Face take_face(const ScriptLine& line, std::string_view& speaker) const;
    void add_portrait(Speech& speech, const Face& face, bool is_talk_partner) const;
    Speech parse_speech(const ScriptLine& line, std::string_view speaker,
                        std::string_view text) const;
    int speaker_id(const ScriptLine& line, std::string_view name) const;
    struct Answer {
        std::string_view text;
        bool is_shuffled = false;      ///< "~": shuffles the answers of the question
        bool must_be_short = false;    ///< "*"
        bool is_for_back_key = false;  ///< "<" or a time limit
        bool has_cursor = false;       ///< "<<": the cursor starts on this answer
        int seconds = 0;               ///< time limit, or 0
    };
    static Answer read_answer(const ScriptLine& line);
    std::string with_name_codes(std::string text) const;
    std::optional<Speech> find_speech(const ScriptLine& line) const;

    void add_line(std::string_view bytes) { (bytes_ += bytes) += '\0'; }
    void end_page(std::string_view ending);
    void jump_to_section(int section);
    /// Removes the full-size image of the last speaker if it may still be visible.
    void hide_full_size_image();
    void write_portraits(const ScriptLines& lines, std::size_t from, int indent);
    void write_body(const ScriptLines& lines, std::size_t& from, int indent, int depth);
    void show_actors();
    void remove_actors();
    void write_page(const ScriptLines& lines, std::size_t& from);
    void write_command(const ScriptLine& line, int depth);
    void write_until(const ScriptLines& lines, std::size_t at);
    void expand_recipe(const Names::Recipe& recipe, WordReader& words, int depth);
    void write_choice(const ScriptLines& lines, std::size_t& from, int indent, int depth);
    void write_answers(const ScriptLines& lines, const std::vector<std::size_t>& answers, int depth,
                       bool is_on_notice);
    std::optional<int> read_once_flag(WordReader& words);
    void write_branch(const ScriptLines& lines, std::size_t& from, int depth);
    int write_condition(WordReader& words);

    /// What the scene may look like at a line, depending on the branches that have run.
    struct SceneState {
        bool shows_full_size_image = false;
        PartyTracker::Positions party{};

        void add(const SceneState& other) {
            shows_full_size_image |= other.shows_full_size_image;
            party.insert(other.party.begin(), other.party.end());
        }
    };
    SceneState scene_state() const { return {shows_full_size_image_, party_.current}; }
    /// Continues with lines that the scene can reach in this state.
    void set_scene_state(const SceneState& state) {
        shows_full_size_image_ = state.shows_full_size_image;
        party_.current = state.party;
        is_unreachable_ = false;
    }

    LocalNames& local_;
    const Names& names_;
    std::string bytes_;
    std::vector<std::string> speakers_;
    std::string name_;              ///< name of the section
    int once_count_ = 0;            ///< number of "once" lines so far
    int until_count_ = 0;           ///< number of "@until" lines so far
    std::string waiting_sections_;  ///< see `waiting_sections()`
    PartyTracker party_;
    bool has_actors_ = false;  ///< the people of the scene have been added
    bool inherits_actors_ = false;
    /// The last speaker may still be shown as a full-size image.
    bool shows_full_size_image_ = false;
    bool is_page_open_ = false, has_text_ = false;
    bool is_on_notice_board_ = false;
    bool is_unreachable_ = false;  ///< the following lines are unreachable
    std::string pending_code_;     ///< commands that are written before the next text
    int next_section_;             ///< number for the next answer or branch
    /// The position in `bytes_` after the last page of `run_in_same_frame`.
    std::size_t same_frame_page_end_ = std::string::npos;
};

/// A word after "@". The parts in braces are read from the line, see `fill_template`. Words that
/// are too complex for a template use a function.
struct PageCommand {
    std::string_view name, code;
    enum Timing { with_text, and_wait } timing = with_text;
    void (*write)(MessageWriter& page, WordReader& words) = nullptr;
};
// The "@" words by subject.
std::span<const PageCommand> story_commands();
std::span<const PageCommand> stage_commands();

/// Stores the number of the scene whose people are on the map.
inline constexpr seirinki::SavedValue kCurrentScene = seirinki::saved::map_visit_values[14];
/// Returns the message command that sets a saved value or flag to `number`.
std::string set_command(seirinki::SavedValue value, int number);
/// Replaces the braces in a command by the words of a line.
std::string fill_template(MessageWriter& page, std::string_view code, WordReader& words);
/// Converts actions such as "タミー left 2, waits 40 & party up 1" to commands that run together.
/// `suffix` is appended to each movement, see `read_path` in script/text_moves.cpp.
std::string read_actions(MessageWriter& page, WordReader& words, std::string_view suffix = "");

/// Returns the section number of "scene NAME". It is computed from the name, so that scripts of
/// other maps can refer to it.
int scene_id(std::string_view name);

/// Converts the lines below "program" to byte code: named operations, labels and variables.
std::string assemble_program(const ScriptLines& lines, std::size_t& from);

/// Information about a map from its script, for play files and checks.
struct ScriptInfo {
    /// Numbers of people, events and scenes, and the corners of rooms, for play files. One per
    /// line, such as "person 5 船長".
    std::string numbers;
    std::vector<Obstacle> people;  ///< people who are always there
    std::vector<Gate> gates;
    std::map<std::string, int> flags;  ///< see `LocalNames::flags`
};

/// Reads `saved_flags.txt`. Returns the flags of each map.
std::map<int, SavedFlags> read_saved_flags(const std::filesystem::path& file);
/// Fails if a script has lost flags that saves contain, for example because a person was renamed.
void check_saved_flags(const SavedFlags& saved, const std::map<std::string, int>& flags);
/// Returns the lines that `saved_flags.txt` still needs for a script.
std::string missing_flag_lines(const SavedFlags& saved, const std::map<std::string, int>& flags);

/// Compiles a whole script to the format that the game reads.
std::string compile_script(std::string_view source, const Names& names, int map = -1,
                           ScriptInfo* info = nullptr);

}  // namespace bake
