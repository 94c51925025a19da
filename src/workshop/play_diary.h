#pragma once

#include <map>
#include <string>
#include <utility>

namespace seirinki {

struct GameLib;

/// After so many quests, people have something new to say.
inline constexpr int kNewThingsToSay = 5;

/// Counts what happens in a play, and estimates how long a human player would need who reads,
/// chooses attacks and looks around; `docs/balance.md` lists the assumptions.
class PlayDiary {
  public:
    explicit PlayDiary(const GameLib& app) : app_(&app) {}

    enum class Doing { walking, fighting, watching };
    bool trains = false;  ///< the party walks in circles to find battles
    /// `curious`: models a player who looks at everything and meets enough battles on the way to
    /// need no training. `looks_around`: the play is on such a detour now.
    bool curious = false, looks_around = false;

    /// Call this after every frame of the game.
    void frame(Doing doing);
    bool read(const std::string& page);  ///< false if it is still the same page
    void answered(const std::string& question);
    void won(bool given_away);
    void lost() { ++defeats_; }
    void shopped();

    /// Adds the time to think about a lever, a bell or a picture that turns.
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
    /// The time between two scenes, with the quests in which it began and ended.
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
    /// Map and character -> the quest in which the party last met them.
    std::map<std::pair<int, int>, int> met_;
    int quest_ = -1, frames_ = 0, battles_ = 0, defeats_ = 0, pages_ = 0, letters_ = 0;
    int pages_in_row_ = 0, quiet_ = 0, actor_ = -1, scene_quest_ = -1;
    double begun_ = 0;  ///< when the current series of pages began, in seconds
    Stretch longest_;
    double last_scene_ = 0;
    std::string last_page_;
};

}  // namespace seirinki
