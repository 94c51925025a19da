#pragma once

// The bits in the flag words of each battler. Both `battle/flow` and `battle/actions` set and test
// them. A state that lasts for several turns ends when its status counter runs out.
// In these names, "energy" is a hit by an energy skill.

namespace seirinki {

/// The top bit of a 32-bit word.
inline constexpr int kTopBit = -0x7fffffff - 1;

/// Bits of `btl_chr_flg`.
namespace battler_flag {
enum : int {
    guarding = 0x1,        ///< defends itself; set together with `guard_command`
    attacking = 0x2,       ///< is performing a normal attack
    skill_prepared = 0x4,  ///< a skill is prepared for the next action
    escaped = 0x8,         ///< has run away; a party member takes the whole party along
    escape_failed = 0x10,
    fading_out = 0x20,  ///< a defeated enemy that is still fading out
    guard_command = 0x40,
    damaged_each_turn = 0x80,  ///< loses `HpTurnDamNum` percent of its maximum HP at each turn
    ailment_immune = 0x100,
    merged = 0x200,            ///< has united with another enemy, so it fades out, without a shadow
    thorns = 0x400,            ///< the attacker takes half the damage of each blow
    counterattacks = 0x800,    ///< counterattacks after a normal attack
    acts_next = 0x1000,        ///< acts next
    reflects_energy = 0x2000,  ///< reflects the next energy hit
    blocks_energy = 0x4000,
    turned_round = 0x8000,   ///< was turned round in this action, so a hit doesn't turn it back
    fortress = 0x10000,      ///< takes all hits aimed at the battlers on its side
    chest_opened = 0x20000,  ///< an enemy chest that has been opened
    just_asleep = 0x40000,   ///< fell asleep in this action, so its damage doesn't wake it
    substitute = 0x80000,
    covers_all = 0x100000,
    covers_front = 0x200000,
    blocks_damage = 0x400000,
    ends_turn = 0x1000000,           ///< its turn ends after this action
    will_revive_partly = 0x2000000,  ///< with `btl_chr_rerays_value` percent of its HP
    death_countdown = 0x4000000,
    reflects_physical_hit = 0x20000000,  ///< reflects the next blow
    covers_two_rows = 0x40000000,
    reckless = kTopBit,  ///< deals and takes 50 % more damage

    /// The bits that are cleared when a battler loses its turn. Its next command clears
    /// `skill_prepared`, too.
    turn_flags = guarding | attacking | escaped | escape_failed | fading_out | merged | acts_next |
                 turned_round | fortress | just_asleep | substitute,
    last_action_flags = turn_flags | skill_prepared,
};
}

/// Bits of `btl_chr_flg2`.
namespace battler_flag2 {
enum : int {
    reviving_partly = 0x1,   ///< with `btl_chr_rerays_value` percent of its HP
    energy_damage_up = 0x2,  ///< energy skills deal 30 % more damage
    stronger_if_repeated =
        0x4,  ///< the skill that has set this flag deals more damage if used again
    counter_on_death = 0x8,
    critical_up = 0x10,
    hunted = 0x20,  ///< takes 70 % more damage from the party
    reviving_with_full_hp_and_ep = 0x40,
    takes_1_physical_damage = 0x80,
    berserk = 0x100,
    always_critical = 0x200,
    rapid_variant = 0x400,  ///< enemy variant "ラピド"
    boosts_side_damage = 0x800,
    damage_heals = 0x2000,   ///< the next hit heals instead
    energy_mirror = 0x4000,  ///< reflects energy for several turns
    takes_1_energy_damage = 0x8000,
    physical_mirror = 0x10000,  ///< reflects blows for several turns
    next_critical = 0x20000,
    two_actions = 0x40000,  ///< acts twice in each turn
    pursues = 0x80000,
    mutated = 0x100000,           ///< became a variant in this battle
    doomed = 0x200000,            ///< is defeated when this action ends
    large_variant = 0x400000,     ///< enemy variant "グラン"
    action_series = 0x800000,     ///< takes several actions in a row
    summoned = 0x1000000,         ///< a summoned companion
    damage_gives_ep = 0x2000000,  ///< the next hit gives EP instead of taking HP
    half_speed = 0x4000000,
    metal_body = 0x8000000,
    critical = 0x10000000,  ///< all hits are critical for several turns
    stats_rise_next_turn = 0x20000000,
    next_critical_likely = 0x40000000,
    explodes_on_death = kTopBit,
};
}

/// Bits of `btl_chr_flg3`.
namespace battler_flag3 {
enum : int {
    skill_immune_once = 0x1,
    resists_confusion = 0x2,
    damage_reduced = 0x4,  ///< takes `BtlDamDownValue` less damage
    reviving_with_full_hp = 0x8,
    will_revive_with_full_hp = 0x10,
    cautious = 0x20,  ///< deals and takes half the damage
    energy_immune = 0x40,
    will_revive_with_full_hp_and_ep = 0x80,
    revival_target = 0x100,
    formation_bonus_up = 0x200,  ///< formation bonuses are a third larger
    heals_each_turn = 0x400,
    flinched = 0x800,  ///< can't act in this turn
    resists_poison = 0x1000,
    resists_paralysis = 0x2000,
    absorbs_fire = 0x4000,
    resists_darkness = 0x8000,
    double_damage = 0x10000,
    stat_drop_pending = 0x20000,  ///< its stats drop after the action, by `paraDownVaule` steps
    absorbs_water = 0x40000,
    resists_sleep = 0x80000,
    physical_immune = 0x100000,
    energy_immune_once = 0x400000,
    physical_guard_once = 0x800000,
    absorbs_wind = 0x1000000,
    resists_slowness = 0x2000000,
    isolated = 0x4000000,        ///< skips its turns; its HP are stored elsewhere until it returns
    next_damage_up = 0x8000000,  ///< the next hit deals more damage, by `BtlNextDamUpValue`
    resists_rampage = 0x10000000,
    provoked = 0x20000000,  ///< aims at the battler that provoked it
    resists_mark = 0x40000000,
    hit_immune = kTopBit,
};
}

/// Values of `btl_chr_pos`: the row in which a party member fights.
namespace row {
enum : int { front, middle, back };
}

/// Bits of `btl_chr_stat`: raised and lowered stats, and ailments.
namespace ailment {
enum : int {
    agl_up = 0x1,
    atk_up = 0x2,
    def_up = 0x4,
    mnd_up = 0x8,
    mdef_up = 0x10,
    agl_down = 0x20,
    atk_down = 0x40,
    def_down = 0x80,
    mnd_down = 0x100,
    mdef_down = 0x200,
    mark = 0x400,  ///< takes more damage and is attacked more often
    poison = 0x800,
    paralysis = 0x1000,
    seal = 0x2000,  ///< can use neither skills nor items
    sleep = 0x4000,
    slow_skills = 0x8000,
    petrified = 0x10000,  ///< is petrified, so it gets no turns
    rampage = 0x20000,
    confusion = 0x40000,
    darkness = 0x80000,
    frozen = 0x100000,  ///< never set
    severe_poison = 0x200000,
    severe_darkness = 0x400000,
    severe_rampage = 0x800000,
    one_action = 0x1000000,  ///< no second action in this turn
    severe_mark = 0x2000000,

    any_poison = poison | severe_poison,
    any_mark = mark | severe_mark,
    raised_stats = agl_up | atk_up | def_up | mnd_up | mdef_up,
    lowered_stats = agl_down | atk_down | def_down | mnd_down | mdef_down,
    /// Battlers with any of these ailments are shown in the weak pose.
    common_ailments = poison | paralysis | sleep | darkness | severe_poison,
    /// The ailments that skills and items cure if their description says "all ailments".
    curable = common_ailments | seal | confusion | rampage | slow_skills | any_mark,
};
}

/// Bits of `other_flg`, which apply to the whole action.
namespace action_flag {
enum : int {
    skill_wait = 0x4,     ///< the skill has its own waiting time until the next turn
    counterattack = 0x8,  ///< the battler `btl_act_chr_idx` is counterattacking
    /// The acting battler has died or fled. Its waiting time until the next turn doesn't change,
    /// and a skill that it has prepared stays prepared.
    actor_is_gone = 0x10,
    no_waking = 0x20,
    turn_start = 0x40,  ///< the damage comes from ailments at the start of a turn
    critical_hit = 0x100,
    enemies_arrived =
        0x400,  ///< new enemies have arrived, so check again whether the battle is over
    showing_recovery = 0x1000,  ///< the HP and EP gained at the start of a turn are being shown
};
}

/// Commands (`btl_com_dat`). A turn starts with `undecided`.
namespace command {
enum : int {
    attack = 1,
    energy_skill = 2,
    item = 3,
    escape = 6,
    undecided = 8,
    physical_skill = 9
};
}

/// Effects of items (`item_dat_tbl`) that also work on members who are defeated or absent.
namespace item_effect {
enum : int { revives = 34, refreshes = 50 };
}

/// The action that is being carried out (`btlAction`).
namespace action {
enum : int { none = 0, party_attack = 1, item = 2, skill = 3, attack = 4, flee = 5, drain = 6 };
}

}  // namespace seirinki
