#include "effects/effect_book.h"

#include <algorithm>
#include <stdexcept>

#include "data/tables/battle_items.h"
#include "data/tables/skills.h"
#include "effects/effect_commands.h"
#include "effects/effect_state.h"
#include "effects/shown_effect.h"
#include "effects/skill_visuals.h"
#include "party/items.h"
#include "party/skills.h"
#include "runtime/effect.h"
#include "runtime/line_reader.h"
#include "runtime/log.h"
#include "runtime/resources.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr int kFirstNamedId = 10'000;  ///< effects that have only a name get numbers from here on

constexpr const char* kElementWords[]{"fire", "water", "earth", "wind", "light", "dark"};
constexpr const char* kCategories[]{"elements", "strikes", "claws",   "heals",    "strengthens",
                                    "weakens",  "stands",  "revives", "explodes", "nothing"};

/// Whether this is the name of a skill, of an item, or of a category of skills or items.
bool is_skill_or_item(const std::string& name) {
    if (std::ranges::count(kCategories, name) || std::ranges::count(kElementWords, name))
        return true;
    for (int skill = 0; skill < GDAT::skill_data_tbl.size(); ++skill) {
        if (GetSkillName(skill) == name || std::to_string(skill) == name) return true;
    }
    for (int item = 0; item < GDAT::btlItemDataTbl.size(); ++item) {
        if (GetItemName(item) == name) return true;
    }
    return false;
}

/// Returns the category of a skill that has no line of its own in `content/effects/skills.txt`: its
/// element or its function.
std::string skill_category(int index) {
    constexpr int kFirstEnemySkill = 161;
    const SkillRow skill = skill_row(index);
    switch (skill.type) {
        case skill_type::heal:
        case skill_type::heal_strike:
            return "heals";
        case skill_type::strengthen:
            return "strengthens";
        case skill_type::weaken:
        case skill_type::weaken_strike:
            return "weakens";
        case skill_type::special:
            return "stands";
        case skill_type::passive:
            return "nothing";
        default:
            break;
    }
    for (int element = 0; element < 6; ++element) {
        if (skill.elements == 1 << element) return kElementWords[element];
    }
    if (skill.elements) return "elements";
    return index < kFirstEnemySkill ? "strikes" : "claws";
}

std::string item_category(int item) {
    constexpr int kHeals = 0x40000013;  // restores HP or EP, cures ailments, or all of these
    constexpr int kRevives = 0x200, kAttacks = 0x400;
    const int effects = GDAT::btlItemDataTbl[item].effects;
    if (effects & kRevives) return "revives";
    if (effects & kAttacks) return "explodes";
    return effects & kHeals ? "heals" : "strengthens";
}

}  // namespace

EffectLibrary::EffectLibrary(rt::Resources& resources) : resources_(resources) {
    add_effect_commands();
    read_table("effects/numbers.txt", &EffectLibrary::read_ids);
    read_table("effects/skills.txt", &EffectLibrary::read_skill);
    read_table("effects/motions.txt", &EffectLibrary::read_motion);
    read_table("effects/blows.txt", &EffectLibrary::read_enemy_attack);
    read_table("models/mon/held.txt", &EffectLibrary::read_enemy_weapon);
}

void EffectLibrary::read_table(const std::string& table,
                               void (EffectLibrary::*read_line)(const std::vector<std::string>&)) {
    try {
        rt::for_each_line(resources_.text(table), table, [&](rt::Words words, int) {
            (this->*read_line)({words.begin(), words.end()});
        });
    } catch (const std::runtime_error& error) {
        rt::log_once(error.what());
    }
}

/// Reads a line `NAME NUMBER...`, which assigns one or more numbers to an effect.
void EffectLibrary::read_ids(const std::vector<std::string>& words) {
    for (std::size_t i = 1; i < words.size(); ++i) {
        const int effect_id = static_cast<int>(rt::number_at(words, i));
        names_[effect_id] = words[0];
        ids_.try_emplace(words[0], effect_id);
    }
}

/// Reads a line that lists the effects of a skill, an item or a category of them:
/// `SKILL [side|each|last|fine] EFFECT [after FRAMES] ... [gap FRAMES]`
/// Effects marked as "fine" aren't shown at low graphics quality.
void EffectLibrary::read_skill(const std::vector<std::string>& words) {
    if (!is_skill_or_item(words[0])) {
        throw std::runtime_error("there is no skill, item or category called \"" + words[0] + '"');
    }
    SkillVisuals visuals;
    SkillVisual visual;
    for (std::size_t i = 1; i < words.size(); ++i) {
        const std::string& word = words[i];
        if (word == "side") {
            visual.placement = SkillVisual::Placement::side;
        } else if (word == "each") {
            visual.placement = SkillVisual::Placement::each_hit;
        } else if (word == "last") {
            visual.placement = SkillVisual::Placement::last_hit;
        } else if (word == "fine") {
            visual.is_optional = true;
        } else if (word == "after") {
            if (visuals.effects.empty())
                throw std::runtime_error("\"after\" must follow the name of an effect");
            visuals.effects.back().wait = static_cast<int>(rt::number_at(words, ++i));
        } else if (word == "gap") {
            visuals.hit_interval_frames = static_cast<int>(rt::number_at(words, ++i));
        } else {
            visual.effect_id = existing_effect_id(word);
            visuals.effects.push_back(std::exchange(visual, {}));
        }
    }
    visuals_[words[0]] = std::move(visuals);
}

/// Reads a line `MOTION EFFECT [PART]`, which assigns an effect to a motion. The effect follows
/// PART, a bone of the model.
void EffectLibrary::read_motion(const std::vector<std::string>& words) {
    motion_effects_[words[0]] = {existing_effect_id(rt::word_at(words, 1)),
                                 words.size() > 2 ? words[2] : "center"};
}

/// Reads a line `WHO EFFECT [far]`, which assigns an effect to the normal attack of an enemy. WHO
/// is the enemy's picture, its type or its weapon.
void EffectLibrary::read_enemy_attack(const std::vector<std::string>& words) {
    enemy_attacks_[words[0]] = {existing_effect_id(rt::word_at(words, 1)),
                                words.size() > 2 && words[2] == "far"};
}

/// Reads a line `PICTURE WEAPON`, which defines the weapon that an enemy holds. PICTURE is the
/// enemy's picture.
void EffectLibrary::read_enemy_weapon(const std::vector<std::string>& words) {
    enemy_weapons_[words[0]] = rt::word_at(words, 1);
}

int EffectLibrary::existing_effect_id(const std::string& name) {
    if (resources_.find("effects/" + name, ".effect").empty()) {
        throw std::runtime_error("there is no effect \"" + name + '"');
    }
    return id_of(name);
}

const MotionEffect* EffectLibrary::motion_effect(std::string_view name) const {
    const auto found = motion_effects_.find(name);
    return found == motion_effects_.end() ? nullptr : &found->second;
}

const EnemyAttackEffect* EffectLibrary::enemy_attack_effect(const std::string& picture) const {
    const std::string type = picture.substr(0, picture.find('p'));  // mon20 for mon20p1
    const auto found_weapon = enemy_weapons_.find(picture);
    const std::string weapon = found_weapon == enemy_weapons_.end() ? "" : found_weapon->second;
    for (const std::string& key : {picture, type, weapon}) {
        if (const auto found = enemy_attacks_.find(key); found != enemy_attacks_.end())
            return &found->second;
    }
    return nullptr;
}

int EffectLibrary::id_of(std::string_view name) {
    const auto found = ids_.find(name);
    if (found != ids_.end()) return found->second;
    const int id = kFirstNamedId + static_cast<int>(ids_.size());
    ids_.emplace(name, id);
    names_.emplace(id, name);
    return id;
}

const rt::Effect* EffectLibrary::effect(int id) {
    const auto [found, is_new] = effects_.try_emplace(id);
    if (is_new) {
        const auto name = names_.find(id);
        const std::string file = name == names_.end() ? "sparkle" : name->second;
        found->second = resources_.effect("effects/" + file);
    }
    return found->second.get();
}

const EffectSettings& EffectLibrary::settings(int id) {
    static const EffectSettings kPlain;
    const rt::Effect* found = effect(id);
    const auto* player = found ? found->root().get<EffectPlayer>() : nullptr;
    return player ? *player->settings : kPlain;
}

const SkillVisuals& EffectLibrary::visuals(int index) {
    static const SkillVisuals kNothing;
    const bool is_item = index >= kFirstItemIndex;
    const int index_in_table = is_item ? index - kFirstItemIndex : index;
    // The most specific name comes first.
    const std::string names[]{
        std::to_string(index),
        is_item ? std::string(GetItemName(index_in_table)) : GetSkillName(index_in_table),
        is_item ? item_category(index_in_table) : skill_category(index_in_table)};
    for (const std::string& name : names) {
        if (const auto found = visuals_.find(name); found != visuals_.end()) return found->second;
    }
    return kNothing;
}

EffectLibrary* effect_library(const GameLib& app) {
    return app.sys->effects ? app.sys->effects->library.get() : nullptr;
}

}  // namespace seirinki
