#include "devtools/start_point.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <climits>
#include <cstdlib>
#include <memory>
#include <sstream>
#include <stdexcept>

#include "battle/result/levels.h"
#include "common/travel.h"
#include "core/boot_phases.h"
#include "core/phases.h"
#include "core/save_upgrades.h"
#include "core/title_phases.h"
#include "data/engine/world.h"
#include "data/tables/map_files.h"
#include "data/tables/shops.h"
#include "data/texts/names.h"
#include "field/actors/terrain.h"
#include "field/map/mini_map.h"
#include "party/elements.h"
#include "party/equip.h"
#include "party/equipped_gear.h"
#include "party/gear.h"
#include "party/names.h"
#include "party/new_game.h"
#include "party/quest_lists.h"
#include "party/roster.h"
#include "party/stats.h"
#include "party/story_points.h"
#include "platform/purse.h"
#include "platform/records.h"
#include "platform/saves.h"
#include "render/images.h"
#include "runtime/files/files.h"
#include "runtime/line_reader.h"
#include "runtime/log.h"
#include "runtime/machine.h"
#include "script/party_changes.h"
#include "script/variables.h"
#include "state/cell_size.h"
#include "state/features.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kMaxLevel = 999, kFirstQuestFlag = 400;

int parse_integer(std::string_view text) {
    int value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size())
        throw std::runtime_error("\"" + std::string(text) + "\" is no number");
    return value;
}

/// The state of the game at the start of a story quest: an entry of `content/data/story.txt`.
struct QuestStart {
    int quest, level, party, map;
    int goal, hint;
    int x, y;  ///< cell on the map, or -1 to start at the map's entrance
    /// Values and flags that the quest sets. The first one is the progress of the quest's chapter.
    std::vector<std::string> settings;
};

std::vector<QuestStart> read_quests(const std::filesystem::path& file) {
    const rt::FileContent content = rt::read_file(file);
    if (!content) throw std::runtime_error(file.string() + ": cannot be read");
    enum Column { quest, level, party, map, first_setting, goal, hint, x, y, other_settings };
    std::vector<QuestStart> quests;
    rt::for_each_line(rt::as_text(content.bytes), file.string(), [&](rt::Words words, int) {
        const auto number = [&](Column column) {
            return parse_integer(rt::word_at(words, column));
        };
        QuestStart start{.quest = number(quest),
                         .level = number(level),
                         .party = number(party),
                         .map = number(map),
                         .goal = number(goal),
                         .hint = number(hint),
                         .x = number(x),
                         .y = number(y),
                         .settings = {words[first_setting]}};
        start.settings.insert(start.settings.end(), words.begin() + other_settings, words.end());
        quests.push_back(std::move(start));
    });
    return quests;
}

const QuestStart& find_quest(const std::vector<QuestStart>& quests, const StartPoint& start) {
    if (start.quest) {
        const auto found = std::ranges::find(quests, *start.quest, &QuestStart::quest);
        const std::string number = std::to_string(*start.quest);
        if (found == quests.end())
            throw std::runtime_error("the main story has no quest " + number +
                                     "; if it is a side quest, tests/story/quest_" + number +
                                     ".play has the options that start it");
        return *found;
    }
    const auto later = std::ranges::find_if(
        quests, [&](const QuestStart& quest) { return quest.level > start.level.value_or(0); });
    return later == quests.begin() ? *later : *std::prev(later);
}

/// Sets the state of the story to the start of a quest: all earlier quests are completed, and the
/// quest's first scene hasn't been played yet. If `is_at_destination`, the party has already
/// reached the place of the quest.
void set_story_state(GameLib& app, const std::vector<QuestStart>& quests,
                     const QuestStart& start_quest, bool is_at_destination) {
    for (const QuestStart& quest : quests) {
        const bool is_current = quest.quest == start_quest.quest;
        scr_flg_set(app, kFirstQuestFlag + quest.quest,
                    is_current ? quest_state::under_way : quest_state::cleared);
        // A place is unlocked on the world map when the party enters it. The quest's own settings
        // below can override this.
        const bool was_entered = !is_current || is_at_destination;
        if (quest.goal >= 0 && was_entered) set(app, saved::open_warp_points[quest.goal], 1);
        for (const std::string& setting : quest.settings) set_by_name(app, setting);
        if (is_current) break;
    }
    // Mark all automatic help pages as seen, so that they don't interrupt a test.
    for (int page = 0; page < saved::tutorials_seen.count; ++page)
        set(app, saved::tutorials_seen[page], 1);
    set(app, saved::next_destination, start_quest.goal);
    set(app, saved::guide_step, start_quest.hint);
}

std::vector<int> parse_party(const GameLib& app, const std::string& party, int default_count) {
    std::vector<int> members;
    const bool is_number = party.size() == 1 && party[0] >= '1' && party[0] <= '6';
    if (party.empty() || party == "all" || is_number) {
        int count = kCharacters;
        if (party.empty()) count = default_count;
        if (is_number) count = party[0] - '0';
        for (int c = 0; c < count; ++c) members.push_back(c);
        return members;
    }
    std::istringstream names(party);
    for (std::string name; std::getline(names, name, ',');) {
        int character = 0;
        // Accept both the character's current name and the default one.
        const auto is_called = [&](int id) {
            return name == get_chr_name(app, id) || name == GDAT::chr_name_tbl[id];
        };
        while (character < kCharacters && !is_called(character)) ++character;
        if (character == kCharacters)
            throw std::runtime_error("--party: no character is called " + name);
        members.push_back(character);
    }
    return members;
}

/// Returns the skill rank that characters usually have in their own element at this level. The
/// numbers are from `tools/balance/simulate`.
int typical_skill_rank(int level) { return std::min({level * 54 / 100, 37 + level / 5, 99}); }

/// Sets a character's level and stats, and teaches the skills that characters usually have by then.
void raise_to_level(GameLib& app, int character, int level) {
    set(app, saved::level_index[character], level - 1);
    lvup_dat_set(app, character, NextExp::set);
    for (int element = 0; element < kElements; ++element) {
        if (!IsChrUseZokusei(app, character, element)) continue;
        while (GetCharaSkillLv(app, character, element) + 1 < typical_skill_rank(level))
            ResultSkillLvUp(app, character, element);
    }
    break_skill_set(app, character);
}

/// Gives a member the best gear that shops have sold up to this point in the story, with a typical
/// number of enhancements.
void equip_best_gear(GameLib& app, int character, int level) {
    constexpr int kLevelsPerEnhancement = 8, kMaxEnhancements = 99;
    const int shop_rank_mask = (StoryShopRankGet(app) << 1) - 1;  // the current rank and lower ones
    const int enhancements = std::min(level / kLevelsPerEnhancement, kMaxEnhancements);
    for (const GearKind kind : {GearKind::weapon, GearKind::armour}) {
        int best = -1;
        for (int item = kFirstWeapon; item < kFirstAccessory; ++item) {
            const bool is_sold = GDAT::item_shop_tbl[item] & shop_rank_mask;
            const bool can_wear = is_gear_of_kind(kind, item) && CanSoubiChara(character, item);
            if (!is_sold || !can_wear) continue;
            if (best < 0 || base_gear_value(kind, item) > base_gear_value(kind, best)) best = item;
        }
        const int slot = static_cast<int>(kind);
        const int equipped = GetNowUseSoubiID(app, character, slot);
        if (best < 0 ||
            (equipped >= 0 && base_gear_value(kind, equipped) >= base_gear_value(kind, best)))
            continue;
        if (!equip_new_item(app, slot, best, character)) continue;
        const int data_id = get(app, GetSoubiParamHensu(character, slot));
        set_gear_param(app, kind, data_id, gear_field::level, enhancements);
    }
    all_stat_add(app, character);
}

void create_party(GameLib& app, const std::vector<int>& members, int level) {
    for (int slot = 0; slot < saved::party_slots.count; ++slot) SetCharaID(app, slot, -1);
    for (const int character : members) join_party(app, character);
    for (int character = 0; character < kCharacters; ++character) {
        raise_to_level(app, character, level);
        // There are no shops before the world map is unlocked.
        if (get(app, saved::world_map_unlocked)) equip_best_gear(app, character, level);
        heal_member(app, character);
    }
    InitGetSkillTable(app);  // the next battle doesn't announce the skills learned here
}

/// Creates a game in the state of having been played up to the quest, but doesn't load a map.
/// `is_at_destination` is used as in `set_story_state`.
void create_game_at(GameLib& app, const std::vector<QuestStart>& quests,
                    const QuestStart& start_quest, const StartPoint& start,
                    bool is_at_destination) {
    game_data_init(app);
    set(app, saved::difficulty, get(app, saved::option_difficulty));
    set(app, saved::music_request, -1);  // no music
    set_story_state(app, quests, start_quest, is_at_destination);
    // Version 0 makes `upgrade_save` run all upgrades, which also bring the counters up to date
    // with the story.
    set(app, saved::save_version, 0);
    upgrade_save(app);
    load_party_names(app);  // the story gives one character a name
    create_party(app, parse_party(app, start.party, start_quest.party),
                 start.level.value_or(start_quest.level));
}

int parse_facing(const std::string& word) {
    constexpr std::array kFacings{"right", "up", "left", "down"};
    const auto found = std::ranges::find(kFacings, word);
    if (found == kFacings.end())
        throw std::runtime_error("--facing must be right, up, left or down, not " + word);
    return static_cast<int>(found - kFacings.begin());
}

/// Returns the cell given by the options, or otherwise the one at which the quest starts.
StartPoint::Cell start_cell(const StartPoint& start, const QuestStart& start_quest) {
    if (start.cell) {
        const int map = start.cell->map;
        if (map < 0 || map >= GDAT::map_stems.size())
            throw std::runtime_error("--at: there is no map " + std::to_string(map));
        return *start.cell;
    }
    if (start_quest.x >= 0) return {start_quest.map, start_quest.x, start_quest.y};
    const int place = std::max(start_quest.goal, 0);
    const WarpDestination entrance = SYSDAT::map_escape_tbl[place];
    return {entrance.map, entrance.cell.x, entrance.cell.y};
}

/// Returns the value of `saved::location` for a cell: the place with the nearest entrance on this
/// map. The game shows the name of this place.
int location_of(const StartPoint::Cell& cell) {
    std::optional<int> nearest_place;
    int min_distance = INT_MAX;
    for (int place = 0; place < SYSDAT::map_escape_tbl.size(); ++place) {
        const WarpDestination entrance = SYSDAT::map_escape_tbl[place];
        const int distance =
            std::abs(entrance.cell.x - cell.x) + std::abs(entrance.cell.y - cell.y);
        if (entrance.map != cell.map || distance >= min_distance) continue;
        nearest_place = place;
        min_distance = distance;
    }
    // Locations count the places from 1. The world map, which has no entrance, is location 0.
    return nearest_place ? *nearest_place + 1 : cell.map;
}

void run_frame(rt::Machine& machine) {
    if (!machine.run_frame()) throw std::runtime_error("the game was closed while it was starting");
}

/// Throws the game's own error message if the game couldn't start.
void check_start(const GameLib& app) {
    if (app.dialogFlg) throw std::runtime_error(app.diaStr + " " + app.diaSubStr);
}

/// Skips the logo and title screens, but does their initialisation.
void skip_title(rt::Machine& machine, GameLib& app) {
    while (app.gamPha != kPhaseLogo) {
        run_frame(machine);
        check_start(app);
    }
    char_font_set(app, kSystemSheets | kCharacterPatterns | kFieldKeys);  // loads these images
    init_version_texts(app);
    app.isAutoSaveRestart = true;  // don't load the title screen's images
    init_title(app);
    app.isAutoSaveRestart = false;
    reset_title_menu(app);
    app.tapStartFlg = false;
}

void enter_map(rt::Machine& machine, const GameLib& app) {
    constexpr int kMaxFrames = 600;
    for (int frame = 0; app.gamPha != kPhaseField; ++frame) {
        if (frame == kMaxFrames)
            throw std::runtime_error("the map hasn't appeared within ten seconds");
        run_frame(machine);
    }
}

void start_from_save(rt::Machine& machine, GameLib& app, const StartPoint& start) {
    const std::filesystem::path& file = start.save_file;
    const rt::FileContent game = rt::read_file(file);
    if (!game) throw std::runtime_error(file.string() + ": cannot be read");
    const std::string record = "savedata" + std::to_string(record::auto_save);
    // Copy the file as it is. The checksum at the end of a save may be missing, as in older saves.
    rt::write_file(app.sys->mem_path + record, game.bytes);
    skip_title(machine, app);
    if (game_load(app, kAutoSlot) != SlotState::saved)
        throw std::runtime_error(file.string() + " isn't a save that can be loaded");
    for (const std::string& setting : start.settings) set_by_name(app, setting);
    enter_map(machine, app);
}

/// Starts a battle after the map has appeared and the automatic save has been written.
void start_battle_with(rt::Machine& machine, GameLib& app, int group) {
    constexpr int kFieldFrames = 10;
    set(app, saved::autosave_pending, 1);
    for (int frames = 0; frames < kFieldFrames;) {
        run_frame(machine);
        if (app.gamPha == kPhaseField) ++frames;
    }
    set(app, saved::monster_group, group);
    app.gamPha = kPhaseBattleStart;
}

/// Values that may differ between a game that was really played and one created by
/// `create_game_at`.
struct IgnoredRange {
    SavedValue first, last;
};
constexpr IgnoredRange kIgnoredRanges[] = {
    // `create_game_at` marks all automatic help pages as seen.
    {saved::tutorials_seen[0], saved::tutorials_seen[saved::tutorials_seen.count - 1]},
    // Stats, skills and equipment depend on how the party has played.
    {saved::hp[0], saved::experience_needed[7]},
    {saved::element_rank(0, 0), saved::defence_total[7]},
    {saved::equipped_weapon_data_id[0], saved::weapon_data(185, 11)},
    {saved::break_skill_experience(0, 0), saved::passive_magic_defence[7]},
    {saved::equipped_armour_data_id[0], saved::armour_data(181, 11)},
    // Characters may have given further hints on the way.
    {saved::guide_step, saved::guide_step},
    // Ships are where the party has left them.
    {saved::airship_x, saved::airship_y},
    {saved::ship_x, saved::ship_y},
    // Late in the story, loading a save unlocks warping.
    {saved::warp_locked, saved::warp_locked},
    // Side quests also give points for the battle pass.
    {saved::battle_pass_points, saved::battle_pass_points},
    // `story_differences` compares separately which places can be warped to, and reports them by
    // name.
    {saved::open_warp_points[0], saved::open_warp_points[saved::open_warp_points.count - 1]},
};

/// `index` is the index of a value in `SavedGame::scr_hensu`.
bool is_ignored(int index) {
    return std::ranges::any_of(kIgnoredRanges, [&](const IgnoredRange& range) {
        return index >= range.first.index && index <= range.last.index;
    });
}

/// Whether a quest sets this value or flag when it starts.
bool quest_sets(const QuestStart& quest, const std::string& name) {
    const bool is_goal = name == std::to_string(saved::next_destination.index);
    if (is_goal) return true;  // every quest has one
    return std::ranges::any_of(quest.settings, [&](const std::string& setting) {
        return setting.starts_with(name + "=");
    });
}

/// A list of values that `set_by_name` can set: "S[" for "S[4]".
struct ValueList {
    std::string_view prefix;
    std::size_t (*size)(const GameLib& app);
    void (*set_value)(GameLib& app, int index, int value);
};
constexpr ValueList kValueLists[] = {
    {"S[", [](const GameLib& app) { return app.scr_hensu.size(); },
     [](GameLib& app, int index, int value) {
         set(app, saved::save16(index), value);
         scr_hensu_set(app, index, value);
     }},
    {"B[", [](const GameLib& app) { return app.scr_flg.size(); },
     [](GameLib& app, int index, int value) {
         set(app, saved::save_byte(index), value);
         scr_flg_set(app, index, value);
     }},
    {"Y[", [](const GameLib& app) { return app.sys_save.size(); },
     [](GameLib& app, int index, int value) { set(app, saved::sys_byte(index), value); }},
    {"W[", [](const GameLib&) { return std::size_t{saved::open_warp_points.count}; },
     [](GameLib& app, int index, int value) { set(app, saved::open_warp_points[index], value); }},
};
constexpr const ValueList& kDefaultList = kValueLists[0];  ///< "4" is the same as "S[4]"

/// The saved values of two games that weren't played, for `story_differences`.
struct ReferenceGames {
    SavedGame new_game, at_quest;
};

/// Creates a new game and one at the start of a quest. Creating a game also stores its settings, so
/// this needs a folder of its own, which is deleted afterwards.
ReferenceGames create_reference_games(const std::string& folder,
                                      const std::vector<QuestStart>& quests,
                                      const QuestStart& quest) {
    const auto system = std::make_unique<gameSystem>();
    system->mem_path = folder;
    GameLib& app = system->gameLibWork;
    game_data_init(app);
    const SavedGame new_game = app;
    constexpr bool kIsAtDestination = false;
    create_game_at(app, quests, quest, {}, kIsAtDestination);
    std::error_code ignored;
    std::filesystem::remove_all(folder, ignored);
    return {new_game, app};
}

}  // namespace

void set_by_name(GameLib& app, const std::string& setting) {
    const std::size_t equals = setting.find('=');
    if (equals == setting.npos) throw std::runtime_error("expected NAME=VALUE, not " + setting);
    std::string_view name = std::string_view(setting).substr(0, equals);
    const int value = parse_integer(std::string_view(setting).substr(equals + 1));
    if (name == "stones") {  // these aren't part of a save
        kakin_dat_set(app, value, kStoreNow);
        return;
    }
    const ValueList* list = std::ranges::find_if(
        kValueLists, [&](const ValueList& one) { return name.starts_with(one.prefix); });
    if (list == std::end(kValueLists)) {
        list = &kDefaultList;
    } else {
        if (!name.ends_with(']')) throw std::runtime_error("\"]\" is missing in " + setting);
        name.remove_prefix(list->prefix.size());
        name.remove_suffix(1);
    }
    const int index = parse_integer(name);
    if (index < 0 || index >= static_cast<int>(list->size(app)))
        throw std::runtime_error("there is no value or flag with this number: " + setting);
    list->set_value(app, index, value);
}

std::string story_differences(const GameLib& app, int quest,
                              const std::filesystem::path& quests_file) {
    const std::vector<QuestStart> quests = read_quests(quests_file);
    const QuestStart& start_quest = find_quest(quests, {.quest = quest});
    const ReferenceGames games =
        create_reference_games(app.sys->mem_path + "beside/", quests, start_quest);
    const SavedGame& reference = games.at_quest;

    std::string differences;
    const auto add_difference = [&](const std::string& what) {
        differences += (differences.empty() ? "" : ", ") + what;
    };
    for (int point = 0; point < MSTR::mini_map_str.size(); ++point) {
        if (get(reference, saved::open_warp_points[point]) &&
            !get(app, saved::open_warp_points[point]))
            add_difference(std::string(MSTR::mini_map_str[point]) + " isn't on the world map");
    }
    // The quest's first scene may already have been played on the way to its place. It changes the
    // values that the quest has set.
    const std::string& chapter_setting = start_quest.settings[0];
    const int chapter_value =
        parse_integer(std::string_view(chapter_setting).substr(0, chapter_setting.find('=')));
    const bool has_played_scene = app.scr_hensu[chapter_value] > reference.scr_hensu[chapter_value];
    const auto compare = [&](const std::string& name, int actual, int expected, int initial) {
        if (actual == expected) return;
        if (has_played_scene && quest_sets(start_quest, name)) return;
        // Ignore values that the story doesn't set. A value that a quest has reset to its initial
        // value counts.
        const bool is_set_by_story =
            expected != initial || std::ranges::any_of(quests, [&](const QuestStart& one) {
                return one.quest <= quest && quest_sets(one, name);
            });
        if (!is_set_by_story) return;
        add_difference(name + " is " + std::to_string(actual) + " instead of " +
                       std::to_string(expected));
    };
    compare("the number of party members", leader_num_get(app), start_quest.party, 0);
    for (int i = 0; i < static_cast<int>(app.scr_hensu.size()); ++i) {
        if (!is_ignored(i))
            compare(std::to_string(i), app.scr_hensu[i], reference.scr_hensu[i],
                    games.new_game.scr_hensu[i]);
    }
    for (int i = 0; i < static_cast<int>(app.scr_flg.size()); ++i)
        compare("B[" + std::to_string(i) + "]", app.scr_flg[i], reference.scr_flg[i],
                games.new_game.scr_flg[i]);
    return differences;
}

void save_and_export_game(GameLib& app, const std::filesystem::path& file) {
    constexpr int kSlot = 0;
    constexpr std::size_t kMaxBytes = 1 << 16;
    std::vector<std::int8_t> game(kMaxBytes);
    // `save_manually` also updates the automatic save. Use that one, because only it contains the
    // party's exact position.
    const bool is_stored = save_manually(app, kSlot);
    const int size = is_stored ? getRecord(app, record::auto_save, game) : -1;
    if (size < 0 || !rt::write_file(file, std::as_bytes(std::span(game).first(size))))
        throw std::runtime_error("the save can't be written to " + file.string());
}

void start_in_story(rt::Machine& machine, GameLib& app, const StartPoint& start,
                    const std::filesystem::path& quests_file) {
    if (!start.save_file.empty()) return start_from_save(machine, app, start);
    const std::vector<QuestStart> quests = read_quests(quests_file);
    const QuestStart& start_quest = find_quest(quests, start);
    const int level = start.level.value_or(start_quest.level), facing = parse_facing(start.facing);
    if (level < 1 || level > kMaxLevel) throw std::runtime_error("--level must be from 1 to 999");
    const StartPoint::Cell cell = start_cell(start, start_quest);

    skip_title(machine, app);
    const bool is_at_destination = !start.cell;  // without --at, the party starts there
    create_game_at(app, quests, start_quest, start, is_at_destination);
    set(app, saved::map, cell.map);
    set(app, saved::location, location_of(cell));
    if (start.gold) set(app, saved::gold, *start.gold);
    for (const std::string& setting : start.settings) set_by_name(app, setting);
    set_arrival(app, {cell.x * kCellSize, cell.y * kCellSize}, facing, MapEntry::walk_in);
    app.gamPha = kPhaseMapChange;
    enter_map(machine, app);
    // Move the party's marker on the world map to this place.
    if (cell.map > 0) set_map_pos(app, get(app, saved::location));
    // The inside of a forest counts as passable, but has no floor.
    if (!is_passable(app, map_data_get(app, cell.x, cell.y)) ||
        map_dat_height_get(app, cell.x, cell.y) == kNoFloor)
        rt::log("nobody can stand at " + std::to_string(cell.x) + " " + std::to_string(cell.y) +
                " of map " + std::to_string(cell.map) +
                "; the pictures in build/maps show where the party can be");
    if (!start.monster_group) return;
    start_battle_with(machine, app, *start.monster_group);
    if (start.battle_background) {  // set the background in the same way as a battle of a scene
        set(app, saved::feature_request_state, feature_state::requested);
        app.scr_btl_field = static_cast<std::int16_t>(*start.battle_background);
    }
}

}  // namespace seirinki
