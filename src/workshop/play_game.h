#pragma once

#include <filesystem>
#include <functional>
#include <iosfwd>
#include <map>
#include <stdexcept>
#include <string>
#include <utility>

#include "field/actors/bodies.h"
#include "runtime/devices.h"
#include "runtime/image.h"
#include "workshop/play_diary.h"
#include "workshop/play_menu.h"

namespace rt {
class Machine;
}

namespace seirinki {
struct GameLib;
struct Way;
enum class Vehicle : int;

/// A battle was lost again and again, and given up.
class Beaten : public std::runtime_error {
    using runtime_error::runtime_error;
};

/// Plays the game by its own words, as somebody with a keyboard, a pad or a finger would: walks,
/// talks, answers, fights. Every step throws std::runtime_error that says what is in the way.
class PlayGame {
  public:
    /// Where a dot of a cell is shown, on the screen that taps are given in.
    std::pair<int, int> on_screen(int cell_x, int cell_y, int dx, int dy) const;
    /// Clicks in thought on everything that is drawn on this map, and writes what stays silent.
    void survey(const std::filesystem::path& things, std::ostream& out);

    /// `names` is the folder in which `bake` lists who is on which map.
    PlayGame(rt::Machine& machine, GameLib& app, std::filesystem::path names,
             Hand hand = Hand::keys);

    bool careless = false;  ///< whether it does so before every step of a play, and loses first

    PlayMenu menu;  ///< the way through screens

    /// Walks to a cell, through doors as well, or until something begins: a scene, another map.
    /// Battles on the way are won.
    void go(int x, int y);
    /// Goes in a direction for some frames, whatever is there.
    void steer(const std::string& way, int frames);
    /// The next of the party comes to the front, or the other one of a pair.
    void change();
    /// Goes to another map and in by its gate: on foot, else by warp, ship or airship. Scenes on
    /// the way are read.
    void travel(int map);
    /// Goes to a cell of any map, unless a scene holds the party already; or to where the story's
    /// mark is.
    void visit(int map, int x, int y);
    void visit();
    /// Fails unless the story stands as `--quest` would set it.
    void expect_quest(int quest);
    /// The level that players have when a quest begins.
    int expected_level(int quest) const;
    /// Fights where monsters live until the party has reached a level.
    void train(int level);
    /// The same until it has so many of a thing that they leave behind.
    void hunt(const std::string& thing, int count);
    /// As `train` on the journey, wherever monsters are strong enough to learn from.
    void expect(int level) { expected_ = level; }
    /// Buys from this map's armourer what is better than the party's gear, as far as the purse
    /// goes, and wears the best; then supplies.
    void outfit();
    /// Sleeps at this map's inn.
    void rest();
    /// Walks to somebody or something of the map and speaks to them.
    void talk(const std::string& name);
    /// The same for whatever is at a cell.
    void talk_at(int x, int y);
    /// Reads on to the next question and answers: by number, or by some of the answer's text.
    void answer(const std::string& answer);
    /// Reads messages on until one is free, is asked something, or a battle or shop begins.
    void skip();
    /// Reads on to the battle, unless it was fought on the way here.
    void win_next();
    /// Fights the battle to its end, and leads back to the road.
    void win() { fair_ ? fight_fairly() : fight(true); }
    void lose() { fight(false); }
    /// Lets the party's next member use a skill or item, on the first enemy or on itself, up to the
    /// frame in which it begins.
    void use(const std::string& name);
    /// Shows an effect in a battle: of the party's first on the first enemy, or the other way
    /// round.
    void effect(const std::string& name, bool on_party);
    /// From now on battles aren't given away: the party fights them automatically, and those that
    /// are lost again.
    void fair() { fair_ = true; }
    /// From now on looks at everything that can be reached from where a quest ends, for the diary
    /// alone: the game goes on from before.
    void be_curious() { diary_.curious = true; }
    void look_around();
    /// Saves, as one does before whatever may come; false in a scene.
    bool note_place();
    /// Leaves the game in the storage folder, for those who begin here.
    void keep_for_others(const std::string& file);
    /// After a defeat: from where it was saved, the party grows a little, and comes back there.
    void recover();
    /// Does what people do besides playing on, and finds fault when it harms them: saves and loads,
    /// and once talks to everybody twice, looks ahead and turns back.
    /// False while a scene leaves no choice.
    bool stray();
    /// Loses the battle, fights again, and gives up for once; true when the party is back on the
    /// road, where it was last saved.
    bool lose_first();
    /// From now on every page that is read is written there, too.
    void read_aloud(std::ostream& out) { listener_ = &out; }
    /// Changes a value or flag as a script would: "4=80", "B[54]=1".
    void set(const std::string& setting);
    /// Saves, loads what was saved, and goes on.
    void reload();
    /// Begins an event of this map, by name or number, whatever its conditions say.
    void event(const std::string& name);
    /// Lets what goes on run to its end, and keeps a picture of each page and each longer silence.
    void film(const std::filesystem::path& file);
    /// From now on only what `picture` and `film` look at is drawn.
    void shut_eyes();
    rt::Image picture();
    /// Keeps a picture every few frames and touches nothing: how something moves.
    void film(const std::filesystem::path& file, int every, int pictures);

    std::string cell() const;    ///< "25 33 on map 3, facing left"
    std::string people() const;  ///< who is on the map, and where
    std::string party() const;   ///< everybody's level, points and strength
    std::string diary() const;   ///< how long and strong the party has come so far
    std::string quests() const { return diary_.quests(); }  ///< how long a reader needs for each
    std::string text() const;  ///< the message on the screen, with its answers

  private:
    void frame();
    void look(bool looks);
    /// A key, or the pad's button for it.
    void hold(rt::Key key, bool down);
    void press(rt::Key key, int frames = 2);
    void tap(rt::Vec2 pixel);
    void tap_map(Dot cell);
    /// What a finger does where others press the key that confirms.
    void confirm();
    bool free() const;
    bool flashes() const;  ///< as when ground hurts; afterwards one walks on
    int level() const;     ///< of the party, in the middle
    bool battle() const;
    bool asked() const;
    bool page_stands() const;
    /// Runs frames until the game is where somebody can play on.
    void settle();
    void read_page();
    void fight(bool win);
    void speak_to(int character);
    void set_down();
    /// One frame towards a place; false once there, or when something else has begun.
    bool walk_on(Way& way);
    void let_go(Way& way);
    void walk(Way& way);
    /// One tap towards a place, and the way that the game makes of it. False once there, or when
    /// something else has begun.
    bool walk_by_tap(Way& way);
    /// As near as possible; false when something came between.
    bool approach(int x, int y);
    /// Whether it led through, and not into a scene.
    bool enter(int door);
    bool through_doors(Dot goal, int target);
    /// To near a map to which no way leads on foot.
    void cross_over(int map);
    void warp(int destination);
    /// Goes aboard or ashore, by what is drawn for it.
    void press_button();
    void board(Vehicle vehicle);
    void land_near(int destination);
    void fight_fairly();
    void roam(const std::function<bool()>& enough);
    void grow_here();
    /// One quest of the story runs, all before it are done, none behind it has begun.
    void check_story() const;
    std::vector<int> story() const;  ///< how far its chapters have come
    void keep();
    void go_back_to_kept();
    void arrive();
    void save_and_load();
    void hear_out();
    /// Nobody gives the same thing again.
    void talk_twice(int character);
    void talk_to_everybody();
    void turn_back();
    void look_ahead();
    void advise(bool boldly);
    void give_up();
    void await_battle();
    void choose_after_defeat(int choice);
    /// Walks to somebody who keeps a shop, and buys there.
    void shop(const std::string& keeper, const std::function<void()>& buy);
    /// Whoever is too tired for skills takes something from the bag.
    void refresh();
    /// Everybody or every event that this map's script names, with their numbers.
    void each_name(const std::string& kind,
                   const std::function<void(const std::string&, int)>& visit) const;
    bool is_here(const std::string& person) const;
    int numbered(const std::string& name, const std::string& kind) const;

    rt::Machine& machine_;
    GameLib& app_;
    std::filesystem::path names_;
    Hand hand_;
    PlayDiary diary_;
    std::map<std::pair<int, int>, int> looked_at_;  ///< map and character: in which quest
    bool blind_ = false, fair_ = false, ahead_ = false, strayed_ = false, gave_up_ = false;
    int expected_ = 0;
    std::ostream* listener_ = nullptr;
    Dot before_;  ///< where the party stood when it was last free
};

}  // namespace seirinki
