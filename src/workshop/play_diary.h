#pragma once

#include <map>
#include <string>
#include <utility>

namespace seirinki {

struct GameLib;

inline constexpr int kNewThingsToSay = 5;  ///< so many quests later, people have some

/// What a play has met, and how long somebody would need who reads, chooses blows and looks around:
/// `docs/balance.md` tells what is assumed.
class PlayDiary {
  public:
    explicit PlayDiary(const GameLib& app) : app_(&app) {}

    enum class Doing { walking, fighting, watching };
    bool trains = false;  ///< walks in circles for battles
    /// Looks at everything, and meets on the way what others would train for.
    bool curious = false, looks_around = false;

    /// After every frame of the game.
    void frame(Doing doing);
    bool read(const std::string& page);  ///< false: still the same page
    void answered(const std::string& question);
    void won(bool given_away);
    void lost() { ++defeats_; }
    void shopped();

    /// A lever, a bell, a picture that turns: somebody has to think.
    void tried();

    int battles() const { return battles_; }
    int quest() const { return quest_; }
    std::string total() const;
    std::string quests() const;  ///< a line for each

  private:
    struct Spent {
        double walking = 0, fighting = 0, training = 0, reading = 0, shopping = 0,
               looking = 0;  // seconds
        int letters = 0;

        double all() const { return walking + fighting + training + reading + shopping + looking; }
    };
    /// Between two scenes, from one quest into another.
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
    std::map<std::pair<int, int>, int> met_;  ///< map and character: in which quest
    int quest_ = -1, frames_ = 0, battles_ = 0, defeats_ = 0, pages_ = 0, letters_ = 0;
    int pages_in_row_ = 0, quiet_ = 0, actor_ = -1, scene_quest_ = -1;
    double begun_ = 0;  ///< when the pages in a row began
    Stretch longest_;
    double last_scene_ = 0;
    std::string last_page_;
};

}  // namespace seirinki
