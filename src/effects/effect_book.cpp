#include "effects/effect_book.h"

#include <algorithm>
#include <stdexcept>

#include "data/tables/battle_items.h"
#include "data/tables/skills.h"
#include "effects/effect_words.h"
#include "effects/effect_work.h"
#include "effects/shown_effect.h"
#include "effects/skill_looks.h"
#include "party/items.h"
#include "party/skills.h"
#include "runtime/effect.h"
#include "runtime/lines.h"
#include "runtime/log.h"
#include "runtime/resources.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr int kFirstNamed = 10'000;  ///< effects that have only a name get numbers from here on

constexpr const char* kElementWords[]{"fire", "water", "earth", "wind", "light", "dark"};
constexpr const char* kKinds[]{"elements", "strikes", "claws",   "heals",    "strengthens",
                               "weakens",  "stands",  "revives", "explodes", "nothing"};

/// Whether this is the name of a skill, of an item, or of a category of skills or items.
bool is_known(const std::string& name) {
    if (std::ranges::count(kKinds, name) || std::ranges::count(kElementWords, name)) return true;
    for (int skill = 0; skill < GDAT::skill_data_tbl.size(); ++skill) {
        if (GetSkillName(skill) == name || std::to_string(skill) == name) return true;
    }
    for (int item = 0; item < GDAT::btlItemDataTbl.size(); ++item) {
        if (GetItemName(item) == name) return true;
    }
    return false;
}

/// Returns the category of a skill that has no line of its own in the table: its element or its
/// function.
std::string kind_of_skill(int index) {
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

std::string kind_of_item(int item) {
    constexpr int kHeals = 0x40000013;  // restores HP or EP, cures ailments, or all of these
    constexpr int kRevives = 0x200, kAttacks = 0x400;
    const int effects = GDAT::btlItemDataTbl[item].effects;
    if (effects & kRevives) return "revives";
    if (effects & kAttacks) return "explodes";
    return effects & kHeals ? "heals" : "strengthens";
}

}  // namespace

EffectBook::EffectBook(rt::Resources& resources) : resources_(resources) {
    add_effect_words();
    read("effects/numbers.txt", &EffectBook::read_numbers);
    read("effects/skills.txt", &EffectBook::read_skill);
    read("effects/motions.txt", &EffectBook::read_motion);
    read("effects/blows.txt", &EffectBook::read_blow);
    read("models/mon/held.txt", &EffectBook::read_held);
}

void EffectBook::read(const std::string& table,
                      void (EffectBook::*line)(const std::vector<std::string>&)) {
    try {
        rt::each_line(resources_.text(table), table, [&](rt::Words words, int) {
            (this->*line)({words.begin(), words.end()});
        });
    } catch (const std::runtime_error& error) {
        rt::log_once(error.what());
    }
}

/// Reads a line `NAME NUMBER...`, which assigns one or more numbers to an effect.
void EffectBook::read_numbers(const std::vector<std::string>& words) {
    for (std::size_t i = 1; i < words.size(); ++i) {
        const int number = static_cast<int>(rt::number_at(words, i));
        names_[number] = words[0];
        numbers_.try_emplace(words[0], number);
    }
}

/// Reads a line that lists the effects of a skill, an item or a category of them:
/// `SKILL [side|each|last|fine] EFFECT [after FRAMES] ... [gap FRAMES]`
void EffectBook::read_skill(const std::vector<std::string>& words) {
    if (!is_known(words[0])) {
        throw std::runtime_error("there is no skill, item or category called \"" + words[0] + '"');
    }
    SkillLook look;
    WorkEffect next;
    for (std::size_t i = 1; i < words.size(); ++i) {
        const std::string& word = words[i];
        if (word == "side") {
            next.on = WorkEffect::On::side;
        } else if (word == "each") {
            next.on = WorkEffect::On::each_hit;
        } else if (word == "last") {
            next.on = WorkEffect::On::last_hit;
        } else if (word == "fine") {
            next.fine = true;
        } else if (word == "after") {
            if (look.effects.empty())
                throw std::runtime_error("\"after\" must follow the name of an effect");
            look.effects.back().wait = static_cast<int>(rt::number_at(words, ++i));
        } else if (word == "gap") {
            look.between_hits = static_cast<int>(rt::number_at(words, ++i));
        } else {
            next.number = known_effect(word);
            look.effects.push_back(std::exchange(next, {}));
        }
    }
    looks_[words[0]] = std::move(look);
}

/// Reads a line `MOTION EFFECT [PART]`, which assigns an effect to a motion. The effect follows
/// PART, a bone of the model.
void EffectBook::read_motion(const std::vector<std::string>& words) {
    motions_[words[0]] = {known_effect(rt::word_at(words, 1)),
                          words.size() > 2 ? words[2] : "center"};
}

/// Reads a line `WHO EFFECT [far]`, which assigns an effect to the normal attack of an enemy. WHO
/// is the enemy's picture, its type or its weapon.
void EffectBook::read_blow(const std::vector<std::string>& words) {
    blows_[words[0]] = {known_effect(rt::word_at(words, 1)), words.size() > 2 && words[2] == "far"};
}

/// Reads a line `PICTURE WEAPON`, which defines the weapon that an enemy holds. PICTURE is the
/// enemy's picture.
void EffectBook::read_held(const std::vector<std::string>& words) {
    held_[words[0]] = rt::word_at(words, 1);
}

int EffectBook::known_effect(const std::string& name) {
    if (resources_.find("effects/" + name, ".effect").empty()) {
        throw std::runtime_error("there is no effect \"" + name + '"');
    }
    return number_of(name);
}

const MotionLook* EffectBook::motion(std::string_view name) const {
    const auto look = motions_.find(name);
    return look == motions_.end() ? nullptr : &look->second;
}

const EnemyBlow* EffectBook::blow(const std::string& picture) const {
    const auto holds = held_.find(picture);
    for (const std::string& who : {picture, picture.substr(0, picture.find('p')),
                                   holds == held_.end() ? std::string() : holds->second}) {
        if (const auto look = blows_.find(who); look != blows_.end()) return &look->second;
    }
    return nullptr;
}

int EffectBook::number_of(std::string_view name) {
    const auto known = numbers_.find(name);
    if (known != numbers_.end()) return known->second;
    const int number = kFirstNamed + static_cast<int>(numbers_.size());
    numbers_.emplace(name, number);
    names_.emplace(number, name);
    return number;
}

const rt::Effect* EffectBook::effect(int number) {
    const auto [known, is_new] = effects_.try_emplace(number);
    if (is_new) {
        const auto name = names_.find(number);
        known->second =
            resources_.effect("effects/" + (name == names_.end() ? "sparkle" : name->second));
    }
    return known->second.get();
}

const EffectPlan& EffectBook::plan(int number) {
    static const EffectPlan kPlain;
    const rt::Effect* found = effect(number);
    const auto* shown = found ? found->root().get<ShownEffect>() : nullptr;
    return shown ? *shown->plan : kPlain;
}

const SkillLook& EffectBook::look(int index) {
    static const SkillLook kNothing;
    const bool item = index >= kSkillWorks;
    const int number = item ? index - kSkillWorks : index;
    const std::string names[]{std::to_string(index),
                              item ? std::string(GetItemName(number)) : GetSkillName(number),
                              item ? kind_of_item(number) : kind_of_skill(number)};
    for (const std::string& name : names) {
        if (const auto look = looks_.find(name); look != looks_.end()) return look->second;
    }
    return kNothing;
}

EffectBook* effect_book(const GameLib& app) {
    return app.sys->effects ? app.sys->effects->book.get() : nullptr;
}

}  // namespace seirinki
