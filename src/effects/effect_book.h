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

/// One of the effects that a skill or item shows.
struct WorkEffect {
    enum class On {
        each_target,
        side,      ///< one for all targets, in their middle
        each_hit,  ///< on the target of each hit
        last_hit,  ///< on the target of the last hit
    };
    int number = -1;
    On on = On::each_target;
    int wait = 0;       ///< frames
    bool fine = false;  ///< left out with low quality
};

/// The effects of a skill or item.
struct SkillLook {
    std::vector<WorkEffect> effects;
    int between_hits = 10;  ///< frames
};

/// An effect that is shown with a motion of a fighter.
struct MotionLook {
    int effect = -1;
    std::string bone;  ///< the part of the body that the effect follows
};

/// The effect of an enemy's normal attack.
struct EnemyBlow {
    int effect = -1;
    bool far = false;  ///< the enemy attacks from where it stands
};

/// Finds effects by number and name. Their files lie in `content/effects`, with the tables that say
/// which skill, motion or enemy shows which effect. Mistakes in these files are logged once, with
/// file and line.
class EffectBook {
  public:
    explicit EffectBook(rt::Resources& resources);

    /// The effect with this number; a sparkle if the number has no effect of its own.
    const rt::Effect* effect(int number);
    int number_of(std::string_view name);
    const EffectPlan& plan(int number);

    /// The effects of a skill or, from `kSkillWorks` on, of an item.
    const SkillLook& look(int index);
    /// The effect of a motion, or null.
    const MotionLook* motion(std::string_view name) const;
    /// The effect of the normal attack of an enemy with a picture such as mon20p1, or null.
    const EnemyBlow* blow(const std::string& picture) const;

  private:
    void read(const std::string& table, void (EffectBook::*line)(const std::vector<std::string>&));
    void read_numbers(const std::vector<std::string>& words);
    void read_skill(const std::vector<std::string>& words);
    void read_motion(const std::vector<std::string>& words);
    void read_blow(const std::vector<std::string>& words);
    void read_held(const std::vector<std::string>& words);
    /// The number of an effect; throws an error if the effect has no file.
    int known_effect(const std::string& name);

    rt::Resources& resources_;
    std::map<int, std::string> names_;
    std::map<std::string, int, std::less<>> numbers_;
    std::map<int, std::shared_ptr<const rt::Effect>> effects_;
    std::map<std::string, SkillLook, std::less<>> looks_;  ///< by skill, item or kind
    std::map<std::string, MotionLook, std::less<>> motions_;
    std::map<std::string, EnemyBlow, std::less<>> blows_;  ///< by picture, kind of enemy, or weapon
    /// The weapon in an enemy's hand, by picture.
    std::map<std::string, std::string, std::less<>> held_;
};

/// The game's effect book; null without a screen.
EffectBook* effect_book(const GameLib& app);

}  // namespace seirinki
