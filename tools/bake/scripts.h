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
#include "state/save_map.h"
#include "tables/tables.h"

// The language of event scripts (docs/scripts.md) in layers, a file each:
//
//   scripts_lines.cpp       lines and their words, and how mistakes are told
//   scripts_names.cpp       what may be called by name: things, places, looks, sounds …
//   scripts_values.cpp      values and flags of the story
//   scripts_floors.cpp      where one can stand
//   scripts_local.cpp       what one map's script calls by name
//   scripts_conditions.cpp  "when" and "if"
//   scripts_people.cpp      who and what stands on a map
//   scripts_news.cpp        who has something to tell
//   scripts_gates.cpp       which places nobody may get past
//   scripts_pages.cpp       what is said: pages, answers, branches
//   scripts_ends.cpp        where scenes leave the party
//   scripts_slots.cpp       what "@" words read behind them
//   scripts_words.cpp       "@" words about the game
//   scripts_stage.cpp       "@" words about the stage: light, view, sound, steps
//   scripts_acting.cpp      what people do there, told as sentences
//   scripts_program.cpp     byte code
//   scripts.cpp             a whole script

namespace bake {

/// One line of a script. Indented lines belong to the one above them.
struct ScriptLine {
    int number = 0;  ///< in its file
    int indent = 0;
    std::string text;
};
using ScriptLines = std::vector<ScriptLine>;
/// The upper left corners of rooms and other places that a map's text names.
using Corners = std::map<std::string, std::pair<int, int>, std::less<>>;

/// Splits a script into lines, without remarks and white space at their ends. Blank lines stay:
/// they end pages.
ScriptLines read_script(std::string_view source);
/// Replaces a cell that is counted from the corner of a room: "at potter 6 4" becomes "at 11 127".
void count_from_corners(ScriptLine& line, const Corners& corners);
/// Converts a text to the game's own character set.
std::string to_sjis(const ScriptLine& line, std::string text);
/// Throws std::runtime_error with the line's number, what is wrong and what would be right.
[[noreturn]] void script_error(const ScriptLine& line, const std::string& what);
bool is_number(std::string_view word);
/// "; did you mean …?" with the known word that looks most like this one, or nothing.
std::string did_you_mean(std::string_view word, const std::vector<std::string>& known);

/// The kinds of names that scripts know. A number can always stand in place of a name.
enum class Named {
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

class Words;

/// Values and flags of the story, as `content/scripts/values.txt` names them.
class StoryValues {
  public:
    struct Row {
        bool flag = false;
        int first = 0, last = 0;
        std::string name, meaning;
        std::vector<std::string> owners;  ///< scripts that write it, or "all"
    };

    StoryValues() = default;
    explicit StoryValues(std::string_view text);

    std::optional<int> find(bool flag, std::string_view name) const;
    /// Reads the number of a value or flag: its name, or the number itself.
    int read(Words& words, bool flag) const;
    /// Complains when a map's script writes what the game ignores or another script keeps.
    void check_write(const Words& words, bool flag, int number, int map) const;

  private:
    std::string left(bool flag) const;

    std::vector<Row> rows_, free_;
    std::map<std::pair<bool, std::string>, int> names_;
};

/// The ground of all maps, read from their baked files.
class Floors {
  public:
    Floors(std::filesystem::path data, tables::Maps maps)
        : data_(std::move(data)), stems_(std::move(maps)) {}

    enum Ground { unknown, outside, open, blocked, in_thing };
    Ground at(int map, int x, int y);
    /// Whether somebody can walk away from a place, in dots.
    bool leads_on(int map, int x, int y);
    Corners corners(int map);
    /// The files that have been read, "ground 0 NAME" a line.
    std::string asked() const;

  private:
    struct Map {
        std::string cells, lands, levels;
        std::optional<std::size_t> cell(int x, int y) const;
        int land(std::size_t cell) const;
    };
    const Map& map(int number);

    std::filesystem::path data_;
    tables::Maps stems_;
    std::map<int, Map> maps_;
    std::set<std::string> asked_;
};

/// All names that scripts know: those of the game's tables and those of `content/scripts/*.txt`.
class Names {
  public:
    /// `meaning` is a number or, where the game asks for several, numbers with commas.
    void add(Named kind, std::string_view name, std::string_view meaning);
    /// The meaning of a name; empty when nothing is called so.
    std::string find(Named kind, std::string_view name) const;
    std::vector<std::string> all(Named kind) const;
    std::map<int, int> portraits;  ///< by speaker; from kFirstPainted on they are whole pictures
    static constexpr int kFirstPainted = 16;
    /// Speakers who are shown as a whole picture have one for each of a few faces.
    std::map<std::pair<int, std::string>, int> painted_faces;
    struct Quest {
        std::vector<std::string> begins, ends;  ///< commands of messages
    };
    std::map<int, Quest> quests;
    std::set<int> groups;  ///< of monsters
    tables::Maps maps;
    StoryValues values;
    std::shared_ptr<Floors> floors;  ///< without them places aren't checked
    /// By map and name: whether the scene takes the party elsewhere.
    std::map<std::pair<int, std::string>, bool> scenes;
    /// Lines that an "@" word stands for, with the words that are replaced in them.
    struct Recipe {
        std::vector<std::string> parameters;
        ScriptLines lines;
    };
    std::map<std::string, Recipe, std::less<>> recipes;

  private:
    std::map<std::pair<Named, std::string>, std::string> meanings_;
};
/// From `names.txt`, `people.txt` and `recipes.txt` of a folder, and from the things beside it.
Names read_names(const std::filesystem::path& folder);
/// Things that scenes show, with their numbers; the sheet of their pictures names them.
std::map<std::string, int> scene_things(const std::filesystem::path& content);
/// Reads "recipe NAME PARAMETER …" and the lines below it; `from` moves past them.
void read_recipe(Names& known, const ScriptLines& lines, std::size_t& from);
/// An item as messages call it: "group,number".
std::string item_in_its_group(int item);

/// Where a way or a warp leads. A map can have several places, such as the two ends of a cave.
struct Goal {
    int map = 0, place = 0;
    bool here = false;  ///< on the map where the scene is

    /// The number by which messages know a map and its part; 207 is the map where the scene is.
    int code() const { return here ? 207 : 4 * map; }
};

/// The words of a line, read one after the other.
class Words {
  public:
    explicit Words(const ScriptLine& line) : Words(line, line.text) {}
    Words(const ScriptLine& line, std::string_view text);

    bool done() const { return at_ >= words_.size(); }
    std::string_view peek(std::size_t ahead = 0) const;
    /// Passes over a word when it comes next.
    bool take(std::string_view word);
    std::string next(std::string_view what);
    int number(std::string_view what = "a number");
    /// A cell, or half of one: "12", "7.5".
    std::string cell();
    /// What a name or a number stands for.
    std::string meaning(const Names& names, Named kind);
    int number_of(const Names& names, Named kind);
    /// A place by its name, a map by its number, or "here".
    Goal goal(const Names& names);
    /// All that is left, with blanks between.
    std::string rest();
    /// Fails if any word is left.
    void end() const;

    const ScriptLine& line() const { return line_; }
    [[noreturn]] void wrong(const std::string& what) const { script_error(line_, what); }

  private:
    const ScriptLine& line_;
    std::vector<std::string> words_;
    std::size_t at_ = 0;
};

/// What a map's script calls by name, besides what all scripts know.
class Local {
  public:
    Local(const Names& names, int map) : names(names), map(map) {}

    /// Gives a person their number; fails if the name is taken.
    void add_person(Words& words, const std::string& name, int number);
    /// Reads a name and returns the number of somebody on the map, of the party or of the view.
    int character(Words& words) const;
    /// The numbers of several people: "タミー・フォルク". None when one of the names is unknown.
    std::vector<int> characters(std::string_view names) const;
    int person(const std::string& name) const { return people_.at(name); }
    const std::map<std::string, int, std::less<>>& people() const { return people_; }

    // Finds the people whom scenes bring along in "cast" lines. While such a scene runs, people of
    // the map with the same name stay away.
    void find_casts(const ScriptLines& lines);
    const std::vector<int>& scenes_with(const std::string& name) const;
    /// From here on lines belong to a scene with people of its own; 0 ends it.
    void enter_scene(int scene);
    int scene() const { return scene_; }
    int scenes() const { return scenes_; }
    int largest_cast() const { return largest_cast_; }

    /// The number of a mark: something that saved games remember for good, such as that an event
    /// was seen or that somebody is gone. A script may ask for a mark before it defines it.
    int mark(const ScriptLine& line, const std::string& name, bool defines);
    /// Whether a scene lets somebody leave for good.
    bool leaves(const std::string& name) const { return marks_.contains(name); }
    /// Reads the name of a value that lasts while the party is on the map.
    int visit_value(Words& words);
    /// Fails if a mark is asked for that nothing defines.
    void check() const;

    /// Fails if a cell isn't on its map, or if somebody who stands there has no room.
    void check_place(const ScriptLine& line, int on, int x, int y, bool needs_room,
                     bool feet_free = false) const;
    /// Fails if the party, left at this place in dots, couldn't walk away.
    void check_way_on(const ScriptLine& line, int on, int x, int y) const;

    const Names& names;
    const int map;  ///< -1 when the script belongs to none

  private:
    struct Mark {
        int number;
        bool defined;
        ScriptLine line;  ///< the one that asked for it first
    };
    /// People of the map, and of the current scene.
    std::map<std::string, int, std::less<>> people_, players_;
    /// By name: the scenes that bring such a person.
    std::map<std::string, std::vector<int>, std::less<>> casts_;
    int scene_ = 0, scenes_ = 0, largest_cast_ = 0;
    std::map<std::string, Mark, std::less<>> marks_;
    std::vector<std::string> visit_values_;
};

/// A question about the game, as `seirinki::asked` answers it.
struct Condition {
    enum Of { flag, value, item, gold, member, mark, closest, visited, plant };
    enum Is { equal, other, least, most, below, above };
    Of of = value;
    Is is = equal;
    int element = 0, number = 0;
};
using Conditions = std::vector<Condition>;
/// Reads conditions joined by "and", up to the end or to a comma.
Conditions read_conditions(Words& words, Local& local);
/// Reads the number of a clock that runs in real time. The thaw room has the first.
int plant_clock(Words& words);
/// A condition as it stands in the tables of people, in those of events, and in a message.
std::string for_people(const Condition&);
std::string for_events(const Condition&);
std::string for_messages(const Conditions&);

/// Who and what stands on a map, and what they answer to.
class Cast {
  public:
    explicit Cast(Local& local) : local_(local) {}

    /// Somebody who is in the way while conditions hold.
    struct Placed {
        Standing at;
        Conditions when;
    };
    /// An unseen place that speaks when the party steps onto it.
    struct Touch {
        Box place;  ///< in half cells
        Conditions when;
        /// Speaks as soon as its conditions hold, also when the party stands there already.
        bool standing = false;
        bool sought = false;    ///< the party is sent there, so it may also pass by
        int line = 0;           ///< of the script's file
        std::size_t below = 0;  ///< first line of what it says
    };

    void add_person(Words& words);
    /// Adds the people of a scene, from its "cast" lines.
    void add_players(const ScriptLines& lines, std::size_t from);
    void add_vehicles(Words& words);
    void add_way(Words& words);
    /// Adds an unseen place that speaks when the party steps onto it, or, with `add_look`, when the
    /// party looks at it. Returns its number. A place that speaks `once` is gone afterwards, and no
    /// longer stops a party that walks over it. What it says stands from line `below` on.
    int add_touch(Words& words, bool once, std::size_t below);
    int add_look(Words& words);
    /// Lets people be spoken to: that begins the message with the number of each.
    void let_talk(const std::vector<int>& people);
    /// Adds the party, which is on every map.
    void add_party();

    std::string characters() const;
    const std::string& kinds() const { return kinds_; }
    /// How many numbers are taken: by people, unseen places and the people of scenes.
    int size() const { return next_; }
    /// Those who are always there, and in the way.
    std::vector<Standing> standing() const;
    const std::vector<Placed>& placed() const { return placed_; }
    const std::vector<Touch>& touches() const { return touches_; }

  private:
    int next();
    void keep_numbers_for_players();
    Conditions conditions(Words& words);

    Local& local_;
    std::string characters_, kinds_;
    int next_ = 0;
    std::vector<Placed> placed_;
    std::vector<Touch> touches_;
    std::optional<Box> way_out_;  ///< the first way that leads out of the map
    // Scenes share the numbers of their people, for only one runs at a time.
    std::vector<std::string> players_;
    int first_player_ = 0;
    std::size_t players_at_ = 0;  ///< where their records begin among the characters
};

/// Marks the people whom scenes let leave for good, before anybody is put on the map.
void find_leavers(const ScriptLines& lines, Local& local);

/// The first line behind a block: one that isn't indented further than `indent`.
std::size_t block_end(const ScriptLines& lines, std::size_t from, int indent);
/// Whether a line moves on one of the story's chapters, such as "@value fern 80".
bool moves_chapter(std::string_view text, const StoryValues& values);
/// Whether a line is "@scene NAME" with one of these scenes.
bool leads_to(std::string_view text, const std::set<std::string>& scenes);
/// Whether the scene of this line takes the party elsewhere.
bool moves_party(const ScriptLines& lines, std::size_t scene);
/// Scenes with a line of this kind, and those that lead to them.
std::set<std::string> scenes_that(const ScriptLines& lines,
                                  const std::function<bool(std::string_view)>& say);

/// The places where scenes begin that the story can't do without, with the people who stand there
/// then.
std::vector<Gate> gates_of(const ScriptLines& lines, const Cast& cast, Local& local);

/// Finds the people who have something to say that moves the story on: they get a balloon.
class NewsFinder {
  public:
    NewsFinder(const ScriptLines& lines, Local& local);
    /// `lines` from `from` on are what these people say; that has been written already.
    void add(const std::vector<int>& people, const std::string& name, const ScriptLines& lines,
             std::size_t from);
    const std::string& bytes() const { return bytes_; }

  private:
    struct Case {
        Conditions when;
        bool news;
    };
    void read(const ScriptLines& lines, std::size_t from, int indent, const Conditions& above);

    int mark_of_once(const ScriptLines& lines, std::size_t below);

    Local& local_;
    std::string name_;  ///< of the section, and where it begins
    std::size_t from_ = 0;
    std::set<std::string> scenes_;  ///< that lead on
    std::vector<Case> cases_;
    std::string bytes_;
};

/// Where the party is while scenes go on, and where they leave it.
class Whereabouts {
  public:
    struct Stand {
        static constexpr int kUnknown = -1, kHere = -1;
        /// The line that has put it there; 0 while it is where the section has found it.
        int line = 0;
        int map = kHere, x = kUnknown, y = kUnknown;  ///< dots
        auto operator<=>(const Stand&) const = default;
    };
    using Stands = std::set<Stand>;  ///< one for each course that answers and conditions can take

    void begin(int section) {
        section_ = section;
        now = {Stand{}};
    }
    /// Follows the party's moves in the commands of a message.
    void follow(std::string_view commands, int line);
    /// `is_free`: the section ends, or lets the party go for a while. `goes_on`: another section
    /// follows.
    void is_free();
    void goes_on(int section);
    /// All places where sections have let the party go.
    Stands left() const;

    Stands now;  ///< where the party may be

  private:
    struct Section {
        Stands left;
        std::map<int, Stands> goes_on;  ///< by the section that follows
    };
    /// Whether a way through a section, and those that follow, leaves it where it was.
    bool stays(int section, std::set<int>& passed) const;

    std::map<int, Section> sections_;
    int section_ = 0;
};

/// Writes the messages of one block of sections: texts, choices, branches and commands.
class MessageWriter {
  public:
    /// Answers and branches get numbers from `next` on. Jumps look among a map's messages first, so
    /// shared ones need others.
    explicit MessageWriter(Local& local, int next = 1000)
        : local_(local), names_(local.names), next_section_(next) {}

    /// Writes a section: the lines below the one before `from`, which moves past them. Several
    /// numbers may lead to it. Lines that begin with a colon are said by the first of `talkers`.
    /// Sections that share their lines share a `name`, too, and with it what happens only once.
    void section(const std::vector<int>& numbers, const ScriptLines& lines, std::size_t& from,
                 const std::vector<std::string>& talkers = {}, const std::string& name = {});
    /// The next section may go on where another has left, and the people of that one go with it.
    void takes_over() { takes_over_ = true; }
    const std::string& bytes() const { return bytes_; }
    /// Which sections wait for what, see script/waiting_scenes.h.
    const std::string& waits() const { return waits_; }
    /// Fails if a scene leaves the party where it can't walk away.
    void check_ends() const;

    // What the functions of "@" words need.
    Local& local() { return local_; }
    const Names& names() const { return names_; }
    const std::vector<std::string>& talkers() const { return talkers_; }
    /// Adds commands that run with their page, together with the text that follows.
    void now(const std::string& code);
    /// Adds commands that run alone; what comes next waits until they are over.
    void alone(const std::string& code);
    /// The same for changes of the view that take no time: several in a row, such as a cut and a
    /// zoom, happen in one frame.
    void at_once(const std::string& code);
    /// Adds the last commands of a branch: the party leaves the map, or the scene goes on
    /// elsewhere.
    void leave(const std::string& code);
    void leave_for(int section);
    /// Adds commands that run alone while the scene goes on.
    void go_on(const std::string& code);
    /// Says that the party doesn't stay where it arrives now, so that nobody checks that place.
    void takes_party_on() { party_.now.clear(); }
    /// Says that the question that follows is put by a notice on a board.
    void ask_on_notice() { on_notice_ = true; }
    /// Hands over to a battle, a shop or another part of the game, see `core/feature_requests`.
    void feature(const std::string& request);
    /// The same for a screen that answers the question just asked.
    void ask_with(const std::string& request, const ScriptLine& line);

  private:
    struct Speech {
        int speaker;
        std::string_view text;
        std::string manner{};  ///< commands for how it is said
        bool painted = false;  ///< by somebody who is shown as a whole picture
    };
    Speech spoken(const ScriptLine& line, std::string_view who, std::string_view text) const;
    int speaker(const ScriptLine& line, std::string_view name) const;
    std::string with_party_names(std::string text) const;
    std::optional<Speech> speech_of(const ScriptLine& line) const;

    void line(std::string_view bytes) { (bytes_ += bytes) += '\0'; }
    void end_page(std::string_view how);
    void go_to(int section);
    void introduce(const ScriptLines& lines, std::size_t from, int indent);
    void body(const ScriptLines& lines, std::size_t& from, int indent, int depth);
    void speech(const ScriptLines& lines, std::size_t& from);
    void command(const ScriptLine& line, int depth);
    void wait_until(const ScriptLines& lines, std::size_t at);
    void cook(const Names::Recipe& recipe, Words& words, int depth);
    void choice(const ScriptLines& lines, std::size_t& from, int indent, int depth);
    std::optional<int> mark_of_once(Words& words);
    void branch(const ScriptLines& lines, std::size_t& from, int depth);

    Local& local_;
    const Names& names_;
    std::string bytes_;
    std::vector<std::string> talkers_;
    std::string name_;   ///< of the section
    int onces_ = 0;      ///< how many "once" it has had
    int untils_ = 0;     ///< the same for "@until"
    std::string waits_;  ///< what all sections wait for
    Whereabouts party_;
    bool staged_ = false;  ///< the people of the scene have come
    bool takes_over_ = false;
    bool painted_ = false;  ///< the last speaker may still be shown as a whole picture
    bool page_open_ = false, has_text_ = false;
    bool on_notice_ = false;
    bool left_ = false;    ///< what follows is never reached
    std::string waiting_;  ///< commands that go before the next text
    int next_section_;     ///< for answers and branches
    /// Where in `bytes_` the view was last changed at once.
    std::size_t at_once_end_ = std::string::npos;
};

/// A word behind "@". What stands in braces is read from the line, see `fill_in`; what a template
/// can't say, a function does.
struct PageWord {
    std::string_view name, code;
    enum How { together, waits } how = together;
    void (*write)(MessageWriter& page, Words& words) = nullptr;
};
// The "@" words of each subject.
std::span<const PageWord> story_words();
std::span<const PageWord> stage_words();

/// The value with the number of the scene whose people are on the map.
inline constexpr seirinki::Place kScene = seirinki::place::map_visit[14];
/// The command with which messages write a value or flag of the story.
std::string written(seirinki::Place at, int number);
/// Puts the words of a line into the code of a command.
std::string fill_in(MessageWriter& page, std::string_view code, Words& words);
/// "タミー left 2, waits 40 & party up 1" as commands that run together. `how` stands behind each
/// way, see `read_way` in script/text_moves.cpp.
std::string read_deeds(MessageWriter& page, Words& words, std::string_view how = "");

/// The section of "scene NAME". It follows from the name alone, so that scripts of other maps find
/// it, too.
int scene_number(std::string_view name);

/// The byte code of a program: operations by name, labels and variables.
std::string assemble(const ScriptLines& lines, std::size_t& from);

/// What a script says about its map, for play files and for checks.
struct Brought {
    std::string numbers;  ///< of people and events, "person 5 船長" a line, for play files
    std::vector<Standing> people;  ///< those who are always there
    std::vector<Gate> gates;
};

/// A whole script as the game reads it.
std::string compile_script(std::string_view source, const Names& names, int map = -1,
                           Brought* brought = nullptr);

}  // namespace bake
