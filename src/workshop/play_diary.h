#pragma once

#include <map>
#include <string>
#include <utility>

namespace seirinki {

struct GameLib;

/// Number of quests after which characters are assumed to have something new to say.
inline constexpr int kNewThingsToSay = 5;

/// Keeps statistics of a play (an automated run of the game) and estimates how long a human player
/// would need for it, including reading, choosing attacks and exploring. `docs/balance.md` lists
/// the assumptions.
class PlayDiary {
  public:
    explicit PlayDiary(const GameLib& app) : app_(&app) {}

    enum class Doing { walking, fighting, watching };
    bool trains = false;  ///< the party is walking around to find battles
    /// `curious`: assumes a player who explores everything and gets into enough battles on the way
    /// to need no training. `looks_around`: the play is exploring right now.
    bool curious = false, looks_around = false;

    /// Call after every frame of the game.
    void frame(Doing doing);
    bool read(const std::string& page);  ///< returns false if it is still the same page
    void answered(const std::string& question);
    void won(bool given_away);
    void lost() { ++defeats_; }
    void shopped();

    /// If the play is `curious`, adds the time that a player needs to think about a puzzle element,
    /// such as a lever, a bell or a rotating picture.
    void tried();

    int battles() const { return battles_; }
    int quest() const { return quest_; }
    std::string total() const;
    std::string quests() const;  ///< one line per quest

  private:
    struct Spent {
        double walking = 0, fighting = 0, training = 0, reading = 0, shopping = 0,
               looking = 0;  // seconds
        int letters = 0;

        double all() const { return walking + fighting + training + reading + shopping + looking; }
    };
    /// A period between two scenes, and the quests in which it started and ended.
    struct Stretch {
        double seconds = 0;
        int from = 0, to = 0;
    };

    Spent& now() { return quests_[quest_]; }
    void look_up();
    void meet_people();
    void end_scene();
    double clock() const;

    const GameLib* app_;
    std::map<int, Spent> quests_;
    /// Maps each character (map number, character number) to the quest in which the party last met
    /// it.
    std::map<std::pair<int, int>, int> met_;
    int quest_ = -1, frames_ = 0, battles_ = 0, defeats_ = 0, pages_ = 0, letters_ = 0;
    int pages_in_row_ = 0, quiet_ = 0, actor_ = -1, scene_quest_ = -1;
    double begun_ = 0;  ///< when the current sequence of pages started, in seconds
    Stretch longest_;
    double last_scene_ = 0;
    std::string last_page_;
};

}  // namespace seirinki
