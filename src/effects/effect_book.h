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
        side,      ///< one effect for all targets, in the middle between them
        each_hit,  ///< on the target of each hit
        last_hit,  ///< on the target of the last hit
    };
    int number = -1;
    On on = On::each_target;
    int wait = 0;       ///< frames
    bool fine = false;  ///< skipped at low quality
};

/// The effects of a skill or item.
struct SkillLook {
    std::vector<WorkEffect> effects;
    int between_hits = 10;  ///< frames
};

/// An effect that is shown with a motion of a fighter.
struct MotionLook {
    int effect = -1;
    std::string bone;  ///< the bone that the effect follows
};

/// The effect of an enemy's normal attack.
struct EnemyBlow {
    int effect = -1;
    bool far = false;  ///< the enemy attacks without moving to the target
};

/// Finds effects by number and name. The effect files are in `content/effects`, together with the
/// tables that assign effects to skills, motions and enemies. Errors in these files are logged
/// once, with file and line.
class EffectBook {
  public:
    explicit EffectBook(rt::Resources& resources);

    /// Returns the effect with this number, or a sparkle if there is none.
    const rt::Effect* effect(int number);
    int number_of(std::string_view name);
    const EffectPlan& plan(int number);

    /// Returns the effects of a skill or, if `index` is at least `kSkillWorks`, of an item.
    const SkillLook& look(int index);
    /// Returns the effect of a motion, or null if it has none.
    const MotionLook* motion(std::string_view name) const;
    /// Returns the effect for the normal attack of the enemy with this picture (such as mon20p1),
    /// or null if it has none.
    const EnemyBlow* blow(const std::string& picture) const;

  private:
    void read(const std::string& table, void (EffectBook::*line)(const std::vector<std::string>&));
    void read_numbers(const std::vector<std::string>& words);
    void read_skill(const std::vector<std::string>& words);
    void read_motion(const std::vector<std::string>& words);
    void read_blow(const std::vector<std::string>& words);
    void read_held(const std::vector<std::string>& words);
    /// Returns the number of an effect. Throws an exception if the effect has no file.
    int known_effect(const std::string& name);

    rt::Resources& resources_;
    std::map<int, std::string> names_;
    std::map<std::string, int, std::less<>> numbers_;
    std::map<int, std::shared_ptr<const rt::Effect>> effects_;
    /// The key is the name of a skill, item or category.
    std::map<std::string, SkillLook, std::less<>> looks_;
    std::map<std::string, MotionLook, std::less<>> motions_;
    /// The key is a picture, a type of enemy, or a weapon.
    std::map<std::string, EnemyBlow, std::less<>> blows_;
    /// The weapon that an enemy holds, by the enemy's picture.
    std::map<std::string, std::string, std::less<>> held_;
};

/// Returns the game's effect book, or null if the game runs without a screen.
EffectBook* effect_book(const GameLib& app);

}  // namespace seirinki
