/*
 * Fights the party's battles, trains it, shops for it and reports on it. roam() walks about until
 * a condition holds; train() and hunt() supply that condition, and grow_here() and recover() go
 * through train(). fight_fairly() lets the battle pick its commands by the ratings advise() sets,
 * and turns to give_up() after the third defeat. recover() returns to the save and the spot that
 * note_place() has stored. grow_here() and recover() hold expected_ at 0 while they train, so that
 * the walks inside don't start a second training.
 */
#include <algorithm>
#include <array>
#include <stdexcept>
#include <utility>

#include "battle/auto/needs.h"
#include "battle/commands/menu.h"
#include "battle/commands/way.h"
#include "battle/flow/battlers.h"
#include "battle/flow/game_over.h"
#include "battle/flow/phases.h"
#include "data/tables/auto_battle.h"
#include "features/shop.h"
#include "features/synthesis.h"
#include "field/actors/rides.h"
#include "field/map/encounters.h"
#include "party/elements.h"
#include "party/equip.h"
#include "party/gear.h"
#include "party/item_ids.h"
#include "party/items.h"
#include "party/names.h"
#include "party/roster.h"
#include "party/skills.h"
#include "party/stats.h"
#include "party/tactics.h"
#include "party/worn.h"
#include "runtime/files/files.h"
#include "runtime/lines.h"
#include "runtime/log.h"
#include "runtime/machine.h"
#include "script/choices.h"
#include "state/game_system.h"
#include "state/phase.h"
#include "state/save_map.h"
#include "ui/data/item_use.h"
#include "ui/framework/bridge.h"
#include "workshop/play_game.h"
#include "workshop/play_start.h"
#include "workshop/play_way.h"

// How a play's party gets stronger: by its own battles, and with what shops sell.

namespace seirinki {
namespace {

constexpr int kMinute = 3600;  ///< frames

/// The best piece of the open shop that a character can wear and the party can pay, if it is better
/// than what they wear.
void buy_for(GameLib& app, int character, Gear gear) {
    const auto value_of = [&](const HaveItem& row) {
        return base_value(gear, row.ItemId) + row.Level;
    };
    int best = gear_value_at(app, gear, worn_position(app, gear, character));
    HaveItem wish;
    const ItemGroup group = gear == Gear::weapon ? ItemGroup::weapon : ItemGroup::armour;
    for (const HaveItem& row : shop_rows(app, group)) {
        if (!CanSoubiChara(character, row.ItemId) || room_for(app, row).count < 1) continue;
        // An equal piece is skipped, so no money is spent without a gain. best rises with each row
        // kept, so the last one kept is the best in the shop.
        if (value_of(row) <= best) continue;
        best = value_of(row);
        wish = row;
    }
    if (wish.Price == 0) return;
    SetShopBuyNum(app, wish, 1);
    trade_basket(app);
}

int thing_called(const std::string& name) {
    for (int item = 0; item < item_count(); ++item) {
        if (GetItemName(item) == name) return item;
    }
    fail("there is no thing called " + name);
}

/// What is left in the bag makes stronger what the party wears, everybody's in turn.
void forge(GameLib& app) {
    const int members = leader_num_get(app);
    for (const Gear gear : {Gear::weapon, Gear::armour}) {
        // Works on the bag's first place every time; i only picks the member and limits the
        // rounds. With three members, rounds 0 to 4 serve slots 0, 1, 2, 0, 1. The limit ends the
        // loop even if a piece can't be used and stays there.
        for (int i = 0; i < kBagPlaces && piece_at(app, gear, 0).item >= 0; ++i) {
            Synthesis synthesis{gear, worn_position(app, gear, GetCharaID(app, i % members))};
            choose_all(app, synthesis, {0});  // the first piece in the bag
            if (synthesis.base >= 0 && !synthesis.materials.empty()) CustomAction(app, synthesis);
        }
    }
}

/// A stock of what heals, gives energy and wakes: of each the strongest kind of which a sixth of
/// the purse pays for a few.
void buy_supplies(GameLib& app) {
    constexpr int kStock = 20, kFew = 3, kShare = 6;
    // Taken once, before the first purchase, so the three kinds together cost at most half of the
    // gold: with 6000 gold, each may cost up to 1000.
    const int purse = get(app, place::gold) / kShare;
    for (const List<int>* kinds :
         {&GDAT::hp_heal_item_tbl, &GDAT::sp_heal_item_tbl, &GDAT::revival_item_tbl}) {
        const auto rows = shop_rows(app, ItemGroup::supply);
        for (int kind = kinds->size() - 1; kind >= 0; --kind) {
            const auto row = std::ranges::find(rows, (*kinds)[kind], &HaveItem::ItemId);
            // Turns to a weaker kind if this one isn't sold here or fewer than three can be paid.
            // With a purse of 1000, a price of 400 allows two and is passed over; 100 allows ten.
            if (row == rows.end() || purse / std::max(1, row->Price) < kFew) continue;
            const int count =
                std::min({purse / std::max(1, row->Price), kStock - item_get(app, row->ItemId),
                          room_for(app, *row).count});
            if (count > 0) {
                SetShopBuyNum(app, *row, count);
                trade_basket(app);
            }
            // Stops at the strongest affordable kind even if its stock is already full, so weaker
            // ones aren't bought on top.
            break;
        }
    }
}

}  // namespace

/// Before each turn, as who chooses blows by hand: the healer and, in great need, whoever has
/// something in the bag helps; the others save their energy unless they fight boldly.
void PlayGame::advise(bool boldly) {
    constexpr int kHealer = 1, kHurt = 50, kInNeed = 40;
    constexpr int kOften = 0, kSeldom = 2;
    const int actor = acting_battler(app_);
    if (!IsBtlPlayer(app_, actor)) return;
    const int character = GetCharaID(app_, actor);
    // need lets any character help, while the milder limit kHurt counts for the healer alone.
    const bool need = lowest_hp(app_, 0) >= 0 || lowest_hp(app_, kInNeed) >= 0;
    const bool heals = character == kHealer && (need || lowest_hp(app_, kHurt) >= 0);
    const bool helps = heals || need;
    seirinki::set(app_, place::tactics_type[character], kOwnTactic);
    const auto rate = [&](int kind, int rating) {
        seirinki::set(app_, place::custom_tactics(kind, character), rating);
    };
    // A helper gets kSeldom for both kinds of attack. Otherwise a bold fighter prefers attacks
    // that cost energy, and a careful one plain blows. If heals is true without need, the healer
    // supports but uses no items.
    rate(tactic_action::attack, helps || boldly ? kSeldom : kOften);
    rate(tactic_action::energy_attack, !helps && boldly ? kOften : kSeldom);
    rate(tactic_action::energy_support, heals ? kOften : kNeverDone);
    rate(tactic_action::item, need ? kOften : kNeverDone);
}

// The party's average level, rounded down: members at 5, 6 and 8 give 19 / 3 = 6. Levels are
// stored from 0, hence the + 1. An empty party counts as 0 instead of dividing by zero.
int PlayGame::level() const {
    int sum = 0, members = 0;
    for (int slot = 0; slot < leader_num_get(app_); ++slot, ++members)
        sum += get(app_, place::level_index[GetCharaID(app_, slot)]) + 1;
    return members ? sum / members : 0;
}

void PlayGame::train(int wanted) {
    roam([&] { return level() >= wanted; });
}

// The name is looked up before the first step, so an unknown one fails at once. Items already held
// count towards the number.
void PlayGame::hunt(const std::string& thing, int count) {
    const int item = thing_called(thing);
    roam([&] { return item_get(app_, item) >= count; });
}

/// To and fro where the same monsters live, and through no door.
void PlayGame::roam(const std::function<bool()>& enough) {
    constexpr int kPatience = 600, kNear = 3;
    constexpr std::array<Dot, 4> kAround{{{1, 0}, {0, -1}, {-1, 0}, {0, 1}}};
    const auto cell = [&] {
        const Dot at = place_of(app_, app_.plyIdx);
        return Dot{at.x / kCell, at.y / kCell};
    };
    const auto area = [&](Dot at) { return monster_group_get(app_, at.x, at.y); };
    const auto read_on = [&] {
        hear_out();
        refresh();
    };
    read_on();
    if (!enough() && (area(cell()) < 0 || get(app_, place::encounters_off))) travel(0);
    const int map = get(app_, place::map);
    Dot ground = cell();
    diary_.trains = true;
    for (int quiet = 0, fights = diary_.battles(); !enough(); ++quiet) {
        // fights holds the count from the round before; a difference means that a battle has come,
        // and the patience starts anew. Only 600 walks in a row without one make the play fail.
        if (std::exchange(fights, diary_.battles()) != diary_.battles()) quiet = 0;
        if (quiet == kPatience) fail("no monsters come at " + this->cell());
        if (get(app_, place::map) != map) travel(map);  // somebody has led the party away
        // A ground without monsters is replaced by the cell where the party stands now. Otherwise
        // the ground stays fixed, so the walks don't drift away.
        if (area(ground) < 0) ground = cell();
        const Dot way = kAround[static_cast<std::size_t>(quiet) % kAround.size()];
        const auto at = [&](int far) {
            return Dot{ground.x + far * way.x, ground.y + far * way.y};
        };
        // Shortens the walk until its end has the same monster group as the ground. From (10, 5)
        // to the right it tries (13, 5), (12, 5) and (11, 5); at far = 0 the goal is the ground
        // itself.
        int far = kNear;
        while (far > 0 && area(at(far)) != area(ground)) --far;
        const Dot to = at(far);
        Way round{.goal = {to.x * kCell, to.y * kCell}, .map = map};
        walk(round);
        read_on();
    }
    diary_.trains = false;
    if (free()) approach(ground.x, ground.y);
}

void PlayGame::grow_here() {
    constexpr int kWorthIt = 2;  // stronger ones live further on
    const Dot at = place_of(app_, app_.plyIdx);
    const int area = monster_group_get(app_, at.x / kCell, at.y / kCell);
    const int wanted = std::exchange(expected_, 0);  // not again on the way back
    const bool quiet = area < 0 || get(app_, place::encounters_off);
    // Trains only where the monsters are at most two levels below the wanted one: for level 12, an
    // area of level 10 will do, one of level 9 won't.
    if (!quiet && on_foot(app_) && EmyAreaLvGet(app_, area) + kWorthIt >= wanted) {
        const int map = get(app_, place::map);
        train(wanted);
        if (get(app_, place::map) != map) travel(map);
    }
    expected_ = wanted;
}

void PlayGame::win_next() {
    constexpr int kMoment = 60;
    skip();
    // fight_fairly() sets ahead_ for a story battle, which may thus be over before this step asks
    // for it. If none begins within 60 frames, the step counts as done; one that does begin is won
    // as usual.
    for (int i = 0; i < kMoment && ahead_ && !battle(); ++i) frame();
    if (!ahead_ || battle()) win();
    ahead_ = false;
}

void PlayGame::fight_fairly() {
    skip();
    diary_.won(false);
    // A feature state other than 0 counts as a story battle. It is read once, before the battle,
    // and holds for all tries.
    const bool story = get(app_, place::feature_state) != 0;
    ahead_ = ahead_ || story;
    await_battle();
    constexpr int kMostDefeats = 3, kRunsAway = 2;
    int defeats = 0;
    // left counts rounds, and a round may take more than one frame. The game-over phase is part of
    // the condition so that a defeat is handled below instead of ending the loop.
    for (int left = 20 * kMinute; battle() || app_.gamPha == kPhaseGameOver; --left) {
        if (left == 0) fail("the battle doesn't end");
        if (app_.gamPha == kPhaseGameOver) {
            diary_.lost();
            if (++defeats == kMostDefeats) return give_up();
            choose_after_defeat(after_defeat::retry);
            await_battle();
        }
        const bool running = app_.gamPha == kPhaseBattle;
        const bool over = app_.btl_pha == battle_phase::won || app_.btl_pha == battle_phase::result;
        // Repeated each round so that the ratings follow the current hit points. Story battles are
        // fought boldly from the start, others only after a defeat.
        if (running) advise(story || defeats > 0);
        if (running && (over || app_.isBtlChartDraw)) {
            press(rt::Key::enter);
        } else if (running && app_.btl_pha == battle_phase::escape_question) {
            press(app_.genFlg ? rt::Key::enter : rt::Key::right);  // it begins at "no"
        } else if (running && is_asked(app_) && !app_.btl_auto_flg_keep) {
            // Escape is chosen only after two defeats, thus in the last try, and not from a story
            // battle or where reason_against() names an obstacle.
            const bool runs =
                !story && defeats >= kRunsAway && reason_against(app_, choice::escape).empty();
            app_.BtlComSel = runs ? choice::escape : choice::automatic;  // as a tap does
            frame();
        } else {
            frame();
        }
    }
}

/// Back to a save, or on where the story bears a defeat.
void PlayGame::give_up() {
    // Put together before giving up, because going back to a save can change the level and group
    // it reports.
    const std::string beaten = "beaten by group " +
                               std::to_string(get(app_, place::monster_group)) + " at level " +
                               std::to_string(level());
    choose_after_defeat(after_defeat::give_up);
    for (int left = kMinute; app_.gamPha == kPhaseGameOver; --left) {
        if (left == 0) fail("one can't give up");
        frame();
    }
    if (battle()) return;
    arrive();
    throw Beaten(beaten);
}

bool PlayGame::note_place() {
    constexpr int kMoment = 30;  // a scene may be about to begin
    if (!fair_) return false;
    // All 30 frames have to be free. If something begins in between, nothing is stored, and the
    // earlier place and save stay as they were.
    for (int i = 0; i < kMoment; ++i) {
        if (!free()) return false;
        frame();
    }
    before_ = place_of(app_, app_.plyIdx);
    keep();
    return true;
}

void PlayGame::recover() {
    constexpr int kMoreLevels = 2;
    const int wanted = std::exchange(expected_, 0);
    // Closes an open menu before going back, and clears the marks that a broken-off fight or
    // training leaves set.
    const auto go_back = [&] {
        if (XdGUI::Bridge::IsActive(app_)) menu.back_to("field");
        go_back_to_kept();  // the automatic save may lie further on
        diary_.trains = ahead_ = false;
    };
    bool grown = false;
    for (const bool outside : {false, true}) {
        // Each attempt starts from the kept save, so nothing from a failed first one carries over
        // into the second.
        go_back();
        const int map = get(app_, place::map);
        const Dot at = before_;
        try {
            if (outside) travel(0);
            // Counts from the level in the save: a party kept at 7 trains until it reaches 9.
            train(level() + kMoreLevels);
            visit(map, at.x / kCell, at.y / kCell);
            if (free()) approach(at.x / kCell, at.y / kCell);
            grown = true;
            break;
        } catch (const std::runtime_error& error) {  // the same battle again, or no way leads back
            rt::log(std::string("the party can't grow here: ") + error.what());
        }
    }
    if (!grown) go_back();
    expected_ = wanted;
}

void PlayGame::await_battle() {
    for (int left = 600; !battle(); --left) {
        if (left == 0) fail("there is no battle");
        frame();
    }
}

void PlayGame::choose_after_defeat(int choice) {
    const auto asked = [&] {
        return app_.gamPha == kPhaseGameOver && XdGUI::Bridge::IsActive(app_);
    };
    for (int left = kMinute; !asked(); --left) {
        if (left == 0) fail("nobody asks how to go on after the defeat");
        frame();
    }
    constexpr int kFadesIn = 60;  // until then a finger meets nothing
    for (int i = 0; i < kFadesIn; ++i) frame();
    // choice is an index into the button texts, and the menu finds the button by its text. The
    // second call says yes to the confirmation that follows.
    menu.choose(std::string(GetGameOverButtonText(app_)[static_cast<std::size_t>(choice)]));
    menu.choose("はい");
}

void PlayGame::shop(const std::string& keeper, const std::function<void()>& buy) {
    // Somebody may have something to say on the way.
    constexpr int kMostScenes = 5;
    // Each round reads and fights through what is pending and talks to the keeper once more. If no
    // question has come after the last round, answer() below fails.
    for (int scenes = 0; !asked() && scenes < kMostScenes; ++scenes) {
        for (skip(); battle(); skip()) win();
        talk(keeper);
        skip();
    }
    answer("1");
    for (int left = kMinute; !XdGUI::Bridge::IsActive(app_); --left) {
        if (left == 0) fail("the shop doesn't open");
        frame();
    }
    skip();
    buy();
    for (int left = kMinute; XdGUI::Bridge::IsActive(app_); --left) {
        if (left == 0) fail("the shop doesn't close");
        press(rt::Key::escape);
    }
    // If the keeper asks again, the last answer is taken as the one that leaves, for example 3 of
    // 3.
    for (skip(); asked(); skip()) answer(std::to_string(answer_count(app_)));
}

void PlayGame::outfit() {
    diary_.shopped();
    // Supplies come first but take at most half of the gold, which leaves the rest for gear. This
    // shop may be absent; the weapon shop may not.
    if (is_here("道具屋")) shop("道具屋", [&] { buy_supplies(app_); });
    shop("武器屋", [&] {
        for (int slot = 0; slot < leader_num_get(app_); ++slot) {
            for (const Gear gear : {Gear::weapon, Gear::armour})
                buy_for(app_, GetCharaID(app_, slot), gear);
        }
    });
    // Equipping has to come before forging, because forge() uses pieces from the bag, and the new
    // ones are still among them.
    for (int slot = 0; slot < leader_num_get(app_); ++slot)
        saikyou_soubi_set(app_, GetCharaID(app_, slot));
    forge(app_);
}

void PlayGame::rest() {
    talk("宿屋");
    answer("1");
    for (skip(); asked(); skip()) answer(std::to_string(answer_count(app_)));
}

void PlayGame::refresh() {
    if (!fair_ || !free()) return;
    const auto take = [&](int slot, StatValue now, StatValue most, const List<int>& items) {
        const int character = GetCharaID(app_, slot);
        const auto lacks = [&] {
            // Below two thirds, multiplied out to avoid rounding: 130 of 200 gives 390 < 400 and
            // is treated, 134 gives 402 and isn't.
            return chr_para_get(app_, character, now) * 3 < chr_para_get(app_, character, most) * 2;
        };
        // Goes from the end of the table, where the strongest kind stands, so weaker ones are used
        // only when those are gone.
        for (int i = items.size() - 1; i >= 0; --i) {
            while (item_get(app_, items[i]) > 0 && lacks()) itemUse(app_, slot, items[i]);
        }
    };
    for (int slot = 0; slot < leader_num_get(app_); ++slot) {
        take(slot, StatValue::hp, StatValue::max_hp, GDAT::hp_heal_item_tbl);
        take(slot, StatValue::ep, StatValue::max_ep, GDAT::sp_heal_item_tbl);
    }
}

void PlayGame::expect_quest(int quest) {
    settle();
    const std::string differences = story_differs(app_, quest, names_ / "quests.txt");
    if (!differences.empty()) fail("the story stands otherwise: " + differences);
}

// A line's first word is the quest, its second the level. Without a matching line the result is 0;
// with several, the last one counts.
int PlayGame::expected_level(int quest) const {
    int level = 0;
    const rt::FileContent content = rt::read_file(names_ / "quests.txt");
    rt::each_line(rt::as_text(content.bytes), "quests.txt", [&](rt::Words words, int) {
        if (words[0] == std::to_string(quest)) level = std::stoi(words[1]);
    });
    return level;
}

std::string PlayGame::party() const {
    constexpr std::array kShown{StatValue::hp,     StatValue::max_hp, StatValue::ep,
                                StatValue::max_ep, StatValue::attack, StatValue::defence};
    // Runs in step with kShown: each label stands before the value with the same index, giving for
    // instance HP 80/100.
    constexpr std::array kNames{" HP ", "/", " EP ", "/", " attack ", " defence "};
    std::string all;
    for (int slot = 0; slot < leader_num_get(app_); ++slot) {
        const int character = GetCharaID(app_, slot);
        all += (slot ? "\n" : "") + std::string(get_chr_name(app_, character)) + " Lv " +
               std::to_string(get(app_, place::level_index[character]) + 1);
        for (std::size_t i = 0; i < kShown.size(); ++i)
            all += kNames[i] + std::to_string(chr_para_get(app_, character, kShown[i]));
        all += " ranks";
        for (int element = 0; element < kElements; ++element) {
            if (IsChrUseZokusei(app_, character, element))
                all += " " + std::to_string(GetCharaSkillLv(app_, character, element) + 1);
        }
        for (const int skill : learned_active_skills(app_, character, 0, kPartySkills))
            all += " " + GetSkillName(skill);
    }
    return all;
}

std::string PlayGame::diary() const {
    return diary_.total() + "; level " + std::to_string(level()) + ", " +
           std::to_string(get(app_, place::gold)) + " gold";
}

}  // namespace seirinki
