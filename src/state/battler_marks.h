#pragma once

// The bits in the flag words of each battler. Both `battle/flow` and `battle/actions` set and test
// them. A state that lasts for several turns ends when its status counter runs out.

namespace seirinki {

/// The top bit of a 32-bit word.
inline constexpr int kTopBit = -0x7fffffff - 1;

/// `btl_chr_flg`
namespace mark {
enum : int {
    guards = 0x1,    ///< set together with `guard_command`
    attacks = 0x2,   ///< a normal attack is going on
    prepared = 0x4,  ///< a skill is prepared for the next action
    escaped = 0x8,   ///< the party has run away
    escape_failed = 0x10,
    falls = 0x20,  ///< a fallen enemy that still fades out
    guard_command = 0x40,
    hurt_at_turn = 0x80,  ///< takes `HpTurnDamNum` when its turn starts
    no_ailments = 0x100,
    merged = 0x200,            ///< part of a union, not drawn
    thorns = 0x400,            ///< half of each blow goes back
    counters = 0x800,          ///< strikes back at normal attacks
    quick = 0x1000,            ///< acts next
    reflects_energy = 0x2000,  ///< once
    blocks_energy = 0x4000,
    was_turned = 0x8000,    ///< turned round in this action: a hit doesn't turn it back
    fortress = 0x10000,     ///< takes all hits aimed at its side of the battle
    opened = 0x20000,       ///< an opened chest
    just_asleep = 0x40000,  ///< fell asleep in this action, so its damage doesn't wake it
    substitute = 0x80000,
    covers_all = 0x100000,
    covers_front = 0x200000,
    blocks_damage = 0x400000,
    ends_turn = 0x1000000,      ///< its turn ends after this action
    revival_ready = 0x2000000,  ///< will revive with `btl_chr_rerays_value` percent of its HP
    counts_down = 0x4000000,
    reflects_blow = 0x20000000,  ///< once
    covers_two_rows = 0x40000000,
    reckless = kTopBit,  ///< deals and takes half as much again

    /// The bits that are cleared when a battler loses its turn. Its next command clears `prepared`,
    /// too.
    of_turn = guards | attacks | escaped | escape_failed | falls | merged | quick | was_turned |
              fortress | just_asleep | substitute,
    of_last_action = of_turn | prepared,
};
}

/// `btl_chr_flg2`
namespace mark2 {
enum : int {
    revives_partly = 0x1,      ///< revives now, with `btl_chr_rerays_value` percent of its HP
    energy_up = 0x2,           ///< deals 30 % more
    harder_if_repeated = 0x4,  ///< the skill that set this deals more damage if used again
    counter_on_death = 0x8,
    critical_up = 0x10,
    hunted = 0x20,  ///< the party deals it 70 % more
    revives_fully = 0x40,
    blows_do_1 = 0x80,
    berserk = 0x100,
    always_critical = 0x200,
    rapid = 0x400,  ///< enemy variant "ラピド"
    armed = 0x800,
    damage_heals = 0x2000,  ///< once
    mirror = 0x4000,        ///< reflects energy for a while
    energy_does_1 = 0x8000,
    blow_mirror = 0x10000,  ///< reflects blows for a while
    next_critical = 0x20000,
    two_actions = 0x40000,  ///< in each turn
    pursues = 0x80000,
    mutated = 0x100000,           ///< became a variant in this battle
    doomed = 0x200000,            ///< falls when this action is over
    large = 0x400000,             ///< enemy variant "グラン"
    more_actions = 0x800000,      ///< several in a row
    summoned = 0x1000000,         ///< a companion that was called
    damage_gives_ep = 0x2000000,  ///< once
    half_speed = 0x4000000,
    metal_like = 0x8000000,
    critical = 0x10000000,  ///< for a while
    rises_next_turn = 0x20000000,
    critical_chance = 0x40000000,
    blast_on_death = kTopBit,
};
}

/// `btl_chr_flg3`
namespace mark3 {
enum : int {
    skill_guard = 0x1,
    resists_confusion = 0x2,
    less_damage = 0x4,  ///< by `BtlDamDownValue`
    revives_whole = 0x8,
    revival_armed = 0x10,
    cautious = 0x20,  ///< deals and takes half
    no_energy = 0x40,
    reraise = 0x80,
    revival_target = 0x100,
    formation_up = 0x200,  ///< formations help it a third more
    heals_by_turn = 0x400,
    flinched = 0x800,  ///< can't act in this turn
    resists_poison = 0x1000,
    resists_paralysis = 0x2000,
    absorbs_fire = 0x4000,
    resists_darkness = 0x8000,
    double_damage = 0x10000,
    weakened = 0x20000,  ///< loses strength after the action: `paraDownVaule`
    absorbs_water = 0x40000,
    resists_sleep = 0x80000,
    no_blows = 0x100000,
    no_energy_once = 0x400000,
    blow_guard_once = 0x800000,
    absorbs_wind = 0x1000000,
    resists_slowness = 0x2000000,
    isolated = 0x4000000,        ///< skips its turns; its HP are stored elsewhere meanwhile
    next_damage_up = 0x8000000,  ///< by `BtlNextDamUpValue`
    resists_rampage = 0x10000000,
    provoked = 0x20000000,  ///< aims at the battler that provoked it
    resists_mark = 0x40000000,
    no_hits = kTopBit,
};
}

/// `btl_chr_pos`: rows of the party.
namespace row {
enum : int { front, middle, back };
}

/// `btl_chr_stat`: raised and lowered values, and ailments.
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
    target = 0x400,  ///< takes more damage and is aimed at more often
    poison = 0x800,
    paralysis = 0x1000,
    seal = 0x2000,  ///< can use neither skills nor items
    sleep = 0x4000,
    slow_skills = 0x8000,
    rock = 0x10000,  ///< gets no turns
    rampage = 0x20000,
    confusion = 0x40000,
    darkness = 0x80000,
    frozen = 0x100000,  ///< its model stands still until the damage is done
    severe_poison = 0x200000,
    severe_darkness = 0x400000,
    severe_rampage = 0x800000,
    one_action = 0x1000000,  ///< no second action in this turn
    severe_target = 0x2000000,

    any_poison = poison | severe_poison,
    any_target = target | severe_target,
    raised = agl_up | atk_up | def_up | mnd_up | mdef_up,
    lowered = agl_down | atk_down | def_down | mnd_down | mdef_down,
    /// Battlers with any of these stand in the weak pose.
    weak_pose = poison | paralysis | sleep | darkness | severe_poison,
    /// What "all ailments" means for skills and items.
    curable = weak_pose | seal | confusion | rampage | slow_skills | any_target,
};
}

/// `other_flg`: what holds for the whole action.
namespace action_mark {
enum : int {
    skill_wait = 0x4,       ///< the skill's own wait delays the next turn
    counterattack = 0x8,    ///< the battler that strikes back is `btl_act_chr_idx`
    no_wait_change = 0x10,  ///< nothing changes the wait, and a prepared skill stays prepared
    no_waking = 0x20,
    turn_start = 0x40,  ///< the damage is that of ailments at the start of a turn
    all_critical = 0x100,
    enemies_came = 0x400,  ///< new enemies came, so check the end of the battle again
    recovers = 0x1000,     ///< the gains at the start of a turn are being shown
};
}

/// Commands (`btl_com_dat`).
namespace command {
enum : int { attack = 1, energy_skill = 2, item = 3, escape = 6, enemy = 8, body_skill = 9 };
}

/// Effects of items (`item_dat_tbl`) that also work on members who have fallen or are away.
namespace item_effect {
enum : int { revives = 34, refreshes = 50 };
}

/// Actions being carried out (`btlAction`).
namespace action {
enum : int { none = 0, party_attack = 1, item = 2, skill = 3, attack = 4, flee = 5, drain = 6 };
}

}  // namespace seirinki
