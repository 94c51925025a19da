#pragma once

#include <map>
#include <string>
#include <utility>

namespace seirinki {

struct GameLib;

/// Number of quests after which characters are assumed to have something new to say.
inline constexpr int kQuestsUntilNewDialogue = 5;

/// Keeps statistics of a play (an automated run of the game) and estimates how long a human player
/// would need for it, including reading, choosing attacks and exploring. `docs/balance.md` lists
/// the assumptions.
class PlayStatistics {
  public:
    explicit PlayStatistics(const GameLib& app) : app_(&app) {}

    enum class Activity { walking, fighting, watching };
    bool is_training = false;  ///< the party is walking around to find battles
    /// `explores_everything`: assumes a player who explores everything and gets into enough battles
    /// on the way to need no training. `is_exploring`: the play is exploring right now.
    bool explores_everything = false, is_exploring = false;

    /// Call after every frame of the game.
    void count_frame(Activity activity);
    bool count_page(const std::string& page);  ///< returns false if it is still the same page
    void count_answer(const std::string& question);
    void count_battle(bool is_forced);
    void count_defeat() { ++defeats_; }
    void count_shopping();

    /// If the play is `explores_everything`, adds the time that a player needs to think about a
    /// puzzle element, such as a lever, a bell or a rotating picture.
    void count_puzzle();

    int battles() const { return battles_; }
    int quest() const { return quest_; }
    std::string summary() const;
    std::string quest_summary() const;  ///< one line per quest

  private:
    struct TimeSpent {
        double walking = 0, fighting = 0, training = 0, reading = 0, shopping = 0,
               exploring = 0;  // seconds
        int letters = 0;

        double total() const {
            return walking + fighting + training + reading + shopping + exploring;
        }
    };
    /// The time between two scenes, and the quests in which it started and ended.
    struct SceneGap {
        double seconds = 0;
        int first_quest = 0, last_quest = 0;
    };

    TimeSpent& current_quest() { return quests_[quest_]; }
    /// Returns how many times longer a human player walks than the play.
    double human_walking_factor() const;
    /// Adds time of this kind to the current quest. While the party trains or explores, adds it to
    /// the time for that instead.
    void add_time(double TimeSpent::*kind, double seconds);
    /// Adds the time for reading text or answering a question.
    void add_reading_time(double seconds);
    void update_quest_and_conversations();
    /// Adds the time that a player spends talking to the people on this map, unless the party has
    /// met them recently.
    void add_conversation_time();
    void end_scene();
    /// Returns the time from the last scene to the next one, which starts at this time.
    SceneGap gap_until(double scene_start) const;
    double total_seconds() const;

    const GameLib* app_;
    std::map<int, TimeSpent> quests_;
    /// Maps each character (map number, character number) to the quest in which the party last met
    /// it.
    std::map<std::pair<int, int>, int> last_met_;
    int quest_ = -1, frames_ = 0, battles_ = 0, defeats_ = 0, pages_ = 0, letters_ = 0;
    int consecutive_pages_ = 0, walking_frames_ = 0, last_actor_ = -1;
    double scene_start_ = 0;  ///< when the current sequence of pages started, in seconds
    SceneGap longest_gap_;
    /// When the last scene ended, in seconds, and in which quest. At first, the start of the play.
    double last_scene_end_ = 0;
    int last_scene_quest_ = -1;
    std::string last_page_;
};

}  // namespace seirinki
