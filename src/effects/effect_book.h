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
struct EffectSettings;
struct GameLib;

/// One of the effects that a skill or item shows.
struct SkillVisual {
    enum class Placement {
        each_target,
        side,      ///< one effect for all targets, in the middle between them
        each_hit,  ///< on the target of each hit
        last_hit,  ///< on the target of the last hit
    };
    int effect_id = -1;
    Placement placement = Placement::each_target;
    int wait = 0;              ///< frames
    bool is_optional = false;  ///< skipped at low quality
};

/// The effects of a skill or item.
struct SkillVisuals {
    std::vector<SkillVisual> effects;
    int hit_interval_frames = 10;
};

/// An effect that is shown with a motion of a fighter.
struct MotionEffect {
    int effect_id = -1;
    std::string bone;  ///< the bone that the effect follows
};

/// The effect of an enemy's normal attack.
struct EnemyAttackEffect {
    int effect_id = -1;
    bool is_ranged = false;  ///< the enemy attacks without moving to the target
};

/// Finds effects by number and name. The effect files are in `content/effects`, together with the
/// tables that assign effects to skills, motions and enemies. Errors in these files are logged
/// once, with file and line.
class EffectLibrary {
  public:
    explicit EffectLibrary(rt::Resources& resources);

    /// Returns the effect with this number, or a sparkle if there is none.
    const rt::Effect* effect(int id);
    int id_of(std::string_view name);
    const EffectSettings& settings(int id);

    /// Returns the effects of a skill or, if `index` is at least `kFirstItemIndex`, of an item.
    const SkillVisuals& visuals(int index);
    /// Returns the effect of a motion, or null if it has none.
    const MotionEffect* motion_effect(std::string_view name) const;
    /// Returns the effect for the normal attack of the enemy with this picture (such as mon20p1),
    /// or null if it has none.
    const EnemyAttackEffect* enemy_attack_effect(const std::string& picture) const;

  private:
    void read_table(const std::string& table,
                    void (EffectLibrary::*read_line)(const std::vector<std::string>&));
    void read_ids(const std::vector<std::string>& words);
    void read_skill(const std::vector<std::string>& words);
    void read_motion(const std::vector<std::string>& words);
    void read_enemy_attack(const std::vector<std::string>& words);
    void read_enemy_weapon(const std::vector<std::string>& words);
    /// Returns the number of an effect. Throws an exception if the effect has no file.
    int existing_effect_id(const std::string& name);

    rt::Resources& resources_;
    std::map<int, std::string> names_;
    std::map<std::string, int, std::less<>> ids_;
    std::map<int, std::shared_ptr<const rt::Effect>> effects_;
    /// The key is the name of a skill, item or category.
    std::map<std::string, SkillVisuals, std::less<>> visuals_;
    std::map<std::string, MotionEffect, std::less<>> motion_effects_;
    /// The key is a picture, a type of enemy, or a weapon.
    std::map<std::string, EnemyAttackEffect, std::less<>> enemy_attacks_;
    /// The weapon that an enemy holds, by the enemy's picture.
    std::map<std::string, std::string, std::less<>> enemy_weapons_;
};

/// Returns the game's effect library, or null if the game runs without a screen.
EffectLibrary* effect_library(const GameLib& app);

}  // namespace seirinki
