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

/// Lines without remarks and white space at their ends; blank ones stay, they end pages.
ScriptLines read_script(std::string_view source);
/// "at potter 6 4" counts from the corner of that room: becomes "at 11 127".
void count_from_corners(ScriptLine& line, const Corners& corners);
/// The text in the game's own character set.
std::string to_sjis(const ScriptLine& line, std::string text);
/// What is wrong and what would be right, with the line's number.
[[noreturn]] void script_error(const ScriptLine& line, const std::string& what);
bool is_number(std::string_view word);
/// "; did you mean …?" with the known word that looks most like this one, or nothing.
std::string did_you_mean(std::string_view word, const std::vector<std::string>& known);

/// What names stand for in scripts. A number always does as well.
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
    /// The number behind a name, or behind itself.
    int read(Words& words, bool flag) const;
    /// Complains when a map's script writes what the game ignores or another script keeps.
    void check_write(const Words& words, bool flag, int number, int map) const;

  private:
    std::string left(bool flag) const;

    std::vector<Row> rows_, free_;
    std::map<std::pair<bool, std::string>, int> names_;
};

/// The ground of all maps, as it has been baked.
class Floors {
  public:
    Floors(std::filesystem::path data, tables::Maps maps)
        : data_(std::move(data)), stems_(std::move(maps)) {}

    enum Ground { unknown, outside, open, blocked, in_thing };
    Ground at(int map, int x, int y);
    /// Whether one gets about from a place, in dots.
    bool leads_on(int map, int x, int y);
    Corners corners(int map);
    /// The files that have been asked, "ground 0 NAME" a line.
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
    /// A name stands for a number or, where the game asks for several, for numbers with commas.
    void add(Named kind, std::string_view name, std::string_view meaning);
    /// Empty when nothing is called so.
    std::string find(Named kind, std::string_view name) const;
    std::vector<std::string> all(Named kind) const;
    std::map<int, int> portraits;  ///< by speaker; from kFirstPainted on pictures
    static constexpr int kFirstPainted = 16;
    /// Who is a picture has one for each of a few faces.
    std::map<std::pair<int, std::string>, int> painted_faces;
    struct Quest {
        std::vector<std::string> begins, ends;  ///< commands
    };
    std::map<int, Quest> quests;
    std::set<int> groups;  ///< of monsters
    tables::Maps maps;
    StoryValues values;
    std::shared_ptr<Floors> floors;  ///< without them places aren't checked
    /// By map; whether they take the party elsewhere.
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
/// Things that scenes show stand in the sheet of their pictures, with a name and a number.
std::map<std::string, int> scene_things(const std::filesystem::path& content);
/// "recipe NAME PARAMETER …" and its lines; `from` goes on behind them.
void read_recipe(Names& known, const ScriptLines& lines, std::size_t& from);
/// "group,number", as messages call a thing.
std::string item_in_its_group(int item);

/// Where a way or a warp leads. A map can have several places, such as the two ends of a cave.
struct Goal {
    int map = 0, place = 0;
    bool here = false;  ///< stays on its map

    /// A map and its part share a number; another one stands for where one is.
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
    /// Nothing may be left.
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

    /// The number of a person, who mustn't be known yet.
    void add_person(Words& words, const std::string& name, int number);
    /// Somebody on the map, the party or the view.
    int character(Words& words) const;
    /// "タミー・フォルク": several of them. Nobody when one of the names is unknown.
    std::vector<int> characters(std::string_view names) const;
    int person(const std::string& name) const { return people_.at(name); }
    const std::map<std::string, int, std::less<>>& people() const { return people_; }

    // Scenes bring people of their own. While one runs, whoever stands on the map under the same
    // name stays away.
    void find_casts(const ScriptLines& lines);
    const std::vector<int>& scenes_with(const std::string& name) const;
    /// From here on lines belong to a scene with people of its own; 0 ends it.
    void enter_scene(int scene);
    int scene() const { return scene_; }
    int scenes() const { return scenes_; }
    int largest_cast() const { return largest_cast_; }

    /// Something that is remembered for the whole game: that an event was seen, or somebody is
    /// gone. Who asks may do so before it is defined.
    int mark(const ScriptLine& line, const std::string& name, bool defines);
    /// Whether a scene lets somebody leave for good.
    bool leaves(const std::string& name) const { return marks_.contains(name); }
    /// A value that lasts while the party is on the map.
    int visit_value(Words& words);
    /// All marks that are asked for have to be somewhere.
    void check() const;

    /// A cell has to lie on its map, and whoever stands there needs room.
    void check_place(const ScriptLine& line, int on, int x, int y, bool needs_room,
                     bool feet_free = false) const;
    /// Whoever is left at a place, in dots, has to get away.
    void check_way_on(const ScriptLine& line, int on, int x, int y) const;

    const Names& names;
    const int map;  ///< -1 when the script belongs to none

  private:
    struct Mark {
        int number;
        bool defined;
        ScriptLine line;  ///< that asked first
    };
    std::map<std::string, int, std::less<>> people_, players_;    ///< of the map, of the scene
    std::map<std::string, std::vector<int>, std::less<>> casts_;  ///< scenes by people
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
/// Conditions joined by "and", up to the end or to a comma.
Conditions read_conditions(Words& words, Local& local);
/// One of the clocks that run in real time. The thaw room has the first.
int plant_clock(Words& words);
/// The same question in the tables of people, of events, and in a message.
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
        bool standing = false;  ///< waits for a moment, not for who comes by
        bool sought = false;    ///< one is sent there, and may pass by
        int line = 0;           ///< of the script's file
        std::size_t below = 0;  ///< first line of what it says
    };

    void add_person(Words& words);
    /// The people of a scene, from its "cast" lines.
    void add_players(const ScriptLines& lines, std::size_t from);
    void add_vehicles(Words& words);
    void add_way(Words& words);
    /// An unseen place that speaks when the party steps onto it, or looks at it. Its number.
    /// One that speaks `once` is gone afterwards, and no longer stops who walks over it. What it
    /// says stands from line `below` on.
    int add_touch(Words& words, bool once, std::size_t below);
    int add_look(Words& words);
    /// Speaking to these people begins the message with the number of each.
    void let_talk(const std::vector<int>& people);
    /// The party is on every map.
    void add_party();

    std::string characters() const;
    const std::string& kinds() const { return kinds_; }
    /// How many have a number: people, unseen places, players.
    int size() const { return next_; }
    /// Those who are there whatever happens, and in the way.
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
    std::optional<Box> way_out_;  ///< the first
    // Scenes share the numbers of their people, for only one runs at a time.
    std::vector<std::string> players_;
    int first_player_ = 0;
    std::size_t players_at_ = 0;  ///< among the characters
};

/// Marks whom scenes let go, before anybody is put on the map.
void find_leavers(const ScriptLines& lines, Local& local);

/// The end of the lines that are indented further.
std::size_t block_end(const ScriptLines& lines, std::size_t from, int indent);
/// "@value fern 80": one of the story's chapters moves on.
bool moves_chapter(std::string_view text, const StoryValues& values);
/// "@scene NAME" with one of these.
bool leads_to(std::string_view text, const std::set<std::string>& scenes);
/// Whether the scene of this line takes the party elsewhere.
bool moves_party(const ScriptLines& lines, std::size_t scene);
/// Scenes with a line of this kind, and those that lead to them.
std::set<std::string> scenes_that(const ScriptLines& lines,
                                  const std::function<bool(std::string_view)>& say);

/// Places where scenes begin that the story can't do without, with who stands there then.
std::vector<Gate> gates_of(const ScriptLines& lines, const Cast& cast, Local& local);

/// Finds who has something to tell that leads on: they have a balloon.
class NewsFinder {
  public:
    NewsFinder(const ScriptLines& lines, Local& local);
    /// What these people say stands from line `from` on, and has been written already.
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
        int line = 0;  ///< that has put it there; 0 while it is where the section has found it
        int map = kHere, x = kUnknown, y = kUnknown;  ///< dots
        auto operator<=>(const Stand&) const = default;
    };
    using Stands = std::set<Stand>;  ///< by what was answered and what holds

    void begin(int section) {
        section_ = section;
        now = {Stand{}};
    }
    /// Reads its moves out of a message.
    void follow(std::string_view commands, int line);
    /// The section ends, or lets it go for a while.
    void is_free();
    void goes_on(int section);
    /// Wherever a section has let it go.
    Stands left() const;

    Stands now;  ///< where it may be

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

/// Messages of one block of sections: texts, choices, branches and commands.
class MessageWriter {
  public:
    /// Answers and branches get numbers from `next` on. Jumps look among a map's messages first, so
    /// shared ones need others.
    explicit MessageWriter(Local& local, int next = 1000)
        : local_(local), names_(local.names), next_section_(next) {}

    /// A section with the lines below the one before `from`, which moves past them. Several numbers
    /// lead to it. Lines that begin with a colon are said by the first of `talkers`. Sections that
    /// share their lines share a `name`, too, and with it what happens only once.
    void section(const std::vector<int>& numbers, const ScriptLines& lines, std::size_t& from,
                 const std::vector<std::string>& talkers = {}, const std::string& name = {});
    /// The next section may go on where another has left, and the people of that one go with it.
    void takes_over() { takes_over_ = true; }
    const std::string& bytes() const { return bytes_; }
    /// Which sections wait for what, see script/waiting_scenes.h.
    const std::string& waits() const { return waits_; }
    /// Wherever a scene leaves the party, it has to get away.
    void check_ends() const;

    // What "@" words are made of.
    Local& local() { return local_; }
    const Names& names() const { return names_; }
    const std::vector<std::string>& talkers() const { return talkers_; }
    /// Runs with its page, together with the text that follows.
    void now(const std::string& code);
    /// Runs alone; what comes next waits until it is over.
    void alone(const std::string& code);
    /// The same for a view that changes at once: a cut and how near it is, written one after the
    /// other, are seen in one frame.
    void at_once(const std::string& code);
    /// Runs as the last of its branch: the party leaves the map, or the scene goes on elsewhere.
    void leave(const std::string& code);
    void leave_for(int section);
    /// Runs alone, and nothing waits for it.
    void go_on(const std::string& code);
    /// Wherever the party comes now, it doesn't stay.
    void takes_party_on() { party_.now.clear(); }
    /// The question that follows is put by a notice on a board.
    void ask_on_notice() { on_notice_ = true; }
    /// Hands over to a battle, a shop or another part of the game, see `core/feature_requests`.
    void feature(const std::string& request);
    /// The same with a screen that answers what was just said.
    void ask_with(const std::string& request, const ScriptLine& line);

  private:
    struct Speech {
        int speaker;
        std::string_view text;
        std::string manner{};  ///< commands for how it is said
        bool painted = false;  ///< by somebody who is a picture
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
    int onces_ = 0;      ///< in it
    int untils_ = 0;     ///< the same
    std::string waits_;  ///< of all sections
    Whereabouts party_;
    bool staged_ = false;  ///< its own people have come
    bool takes_over_ = false;
    bool painted_ = false;  ///< whoever spoke last may still be seen as a picture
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
// Each subject has its table.
std::span<const PageWord> story_words();
std::span<const PageWord> stage_words();

/// The scene whose people are on the map.
inline constexpr seirinki::Place kScene = seirinki::place::map_visit[14];
/// How messages write a value or flag of the story.
std::string written(seirinki::Place at, int number);
/// Puts the words of a line into the code of a command.
std::string fill_in(MessageWriter& page, std::string_view code, Words& words);
/// "タミー left 2, waits 40 & party up 1" as commands that run together. `how` stands behind each
/// way, see `read_way` in script/text_moves.cpp.
std::string read_deeds(MessageWriter& page, Words& words, std::string_view how = "");

/// The section of "scene NAME": other maps have to find it, too.
int scene_number(std::string_view name);

/// The byte code of a program: operations by name, labels and variables.
std::string assemble(const ScriptLines& lines, std::size_t& from);

/// What a script brings to its map.
struct Brought {
    std::string numbers;  ///< of people and events, "person 5 船長" a line, for play files
    std::vector<Standing> people;  ///< those who are always there
    std::vector<Gate> gates;
};

/// A whole script as the game reads it.
std::string compile_script(std::string_view source, const Names& names, int map = -1,
                           Brought* brought = nullptr);

}  // namespace bake
