#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace rt {
class Effect;
class Resources;
}  // namespace rt

namespace seirinki {
struct EffectPlan;
struct GameLib;

/// An effect among those of a skill or item.
struct WorkEffect {
    enum class On {
        each_target,
        side,      ///< one for all targets, in their middle
        each_hit,  ///< on whoever that hit strikes
        last_hit,  ///< the same, with the last one
    };
    int number = -1;
    On on = On::each_target;
    int wait = 0;       ///< frames
    bool fine = false;  ///< not with low quality
};

/// What is seen of a skill or item.
struct SkillLook {
    std::vector<WorkEffect> effects;
    int between_hits = 10;  ///< frames
};

/// An effect that belongs to a motion of fighters.
struct MotionLook {
    int effect = -1;
    std::string bone;  ///< where it stays
};

/// What the plain blow of an enemy shows.
struct EnemyBlow {
    int effect = -1;
    bool far = false;  ///< it strikes from where it stands
};

/// Effects by number and name. Their files, and the tables that say what shows which, lie in
/// `content/effects`; what is wrong there is told once, with file and line.
class EffectBook {
  public:
    explicit EffectBook(rt::Resources& resources);

    /// The effect that the game asks for by this number; a sparkle for one without a look of its
    /// own.
    const rt::Effect* effect(int number);
    int number_of(std::string_view name);
    const EffectPlan& plan(int number);

    /// The look of a skill or, after the skills, of an item.
    const SkillLook& look(int index);
    /// What a motion shows; or none.
    const MotionLook* motion(std::string_view name) const;
    /// That of an enemy with a picture such as mon20p1; or none.
    const EnemyBlow* blow(const std::string& picture) const;

  private:
    void read(const std::string& table, void (EffectBook::*line)(const std::vector<std::string>&));
    void read_numbers(const std::vector<std::string>& words);
    void read_skill(const std::vector<std::string>& words);
    void read_motion(const std::vector<std::string>& words);
    void read_blow(const std::vector<std::string>& words);
    void read_held(const std::vector<std::string>& words);
    /// The number of an effect that must be there.
    int known_effect(const std::string& name);

    rt::Resources& resources_;
    std::map<int, std::string> names_;
    std::map<std::string, int, std::less<>> numbers_;
    std::map<int, std::shared_ptr<const rt::Effect>> effects_;
    std::map<std::string, SkillLook, std::less<>> looks_;  ///< by skill, item or kind
    std::map<std::string, MotionLook, std::less<>> motions_;
    std::map<std::string, EnemyBlow, std::less<>> blows_;   ///< by picture, kind or what is held
    std::map<std::string, std::string, std::less<>> held_;  ///< by picture
};

/// The game's own; none without a screen.
EffectBook* effect_book(const GameLib& app);

}  // namespace seirinki
