#include "workshop/play_game.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cstdio>
#include <cstdlib>
#include <optional>
#include <stdexcept>
#include <utility>

#include "battle/actions/changes.h"
#include "battle/actions/item_action.h"
#include "battle/actions/normal_attack.h"
#include "battle/actions/skill_action.h"
#include "battle/actions/skill_rows.h"
#include "battle/auto/auto_battle.h"
#include "battle/battler_marks.h"
#include "battle/flow/battlers.h"
#include "battle/flow/phases.h"
#include "battle/flow/targets.h"
#include "data/tables/battle_items.h"
#include "effects/battle_effects.h"
#include "effects/requests.h"
#include "effects/skill_looks.h"
#include "input/keys.h"
#include "party/items.h"
#include "party/names.h"
#include "party/skills.h"
#include "platform/saves.h"
#include "render/draw_work.h"
#include "runtime/files/files.h"
#include "runtime/lines.h"
#include "runtime/machine.h"
#include "script/choices.h"
#include "script/field_lock.h"
#include "script/message.h"
#include "script/transitions.h"
#include "state/game_system.h"
#include "state/save_map.h"
#include "ui/framework/bridge.h"
#include "workshop/contact_sheet.h"
#include "workshop/play_start.h"
#include "workshop/play_way.h"

namespace seirinki {
namespace {

constexpr int kMinute = 3600;  ///< frames

std::string cell_text(const GameLib& app, int num) {
    return std::to_string(app.gchr_x[num] / kCell) + " " + std::to_string(app.gchr_y[num] / kCell);
}

/// The party attacks whoever stands in front.
void attack_first(GameLib& app) {
    const int target = BtlEmyFastAreaTargetGet(app);
    app.btl_com_dat = command::attack;
    app.Attack_Target = target;
    BtlNormalAttackDataSet(app, acting_battler(app), app.btl_chr_area[target]);
}

void only_defend(GameLib& app) {
    BtlActionDefense(app);
    app.btl_pha = battle_phase::action_over;
}

int wanted = -1;  ///< what the next member uses: a skill or, after the skills, an item

int number_of(const std::string& name) {
    for (int skill = 0; skill < GDAT::skill_data_tbl.size(); ++skill) {
        if (GetSkillName(skill) == name) return skill;
    }
    for (int item = 0; item < GDAT::btlItemDataTbl.size(); ++item) {
        if (GetItemName(item) == name) return kSkillWorks + item;
    }
    fail("there is no skill or item called " + name);
}

/// Rules may forbid it: then nothing happens in the turn.
void use_wanted(GameLib& app) {
    const int actor = acting_battler(app), enemy = BtlEmyFastAreaTargetGet(app);
    const bool item = wanted >= kSkillWorks;
    const bool helps = item ? !IsBtlAtkItem(wanted - kSkillWorks) : IsSupportTypeSkill(wanted);
    app.Attack_Target = helps ? actor : enemy;
    const int area = app.btl_chr_area[static_cast<std::size_t>(app.Attack_Target)];
    app.have_item_list[0] = static_cast<std::int16_t>(item ? wanted - kSkillWorks : wanted);
    if (item) return BtlItemUseDataSet(app, 0, area);
    BtlSkillUseDataSet(app, 0, area);
    app.btl_pha = battle_phase::turn_over;
    app.btlPhaEndChk = 0;
}

/// One side stands as on its first day, the other has a last breath left.
void favour(GameLib& app, bool party) {
    for (int idx = 0; idx < app.btl_chr_max; ++idx) {
        int& hp = app.btl_chr_hp[idx];
        if (hp > 0) hp = IsBtlEnemy(app, idx) == party ? 1 : app.btl_chr_hp_max[idx];
        app.btl_chr_hp_write[idx] = hp;
    }
}

/// Short answers are spaced out.
std::string unspaced(std::string words) {
    constexpr std::string_view kSpace = "　";
    for (auto at = words.find(kSpace); at != words.npos; at = words.find(kSpace))
        words.erase(at, kSpace.size());
    return words;
}

}  // namespace

PlayGame::PlayGame(rt::Machine& machine, GameLib& app, std::filesystem::path names, Hand hand)
    : menu(machine, app, hand),
      machine_(machine),
      app_(app),
      names_(std::move(names)),
      hand_(hand),
      diary_(app) {}

void PlayGame::look(bool looks) {
    if (!blind_) return;
    app_.sys->draw->unseen = !looks;
    if (looks) machine_.run_frame();
}

void PlayGame::shut_eyes() {
    blind_ = true;
    look(false);
}

rt::Image PlayGame::picture() {
    look(true);
    look(false);
    return machine_.capture();
}

void PlayGame::frame() {
    using enum PlayDiary::Doing;
    if (!machine_.run_frame()) fail("the game ended by itself");
    diary_.frame(battle() ? fighting : free() ? walking : watching);
}

void PlayGame::hold(rt::Key key, bool down) {
    using Kind = rt::DeviceEvent::Kind;
    constexpr std::pair<rt::Key, rt::PadButton> kButtons[] = {
        {rt::Key::left, rt::PadButton::left},   {rt::Key::right, rt::PadButton::right},
        {rt::Key::up, rt::PadButton::up},       {rt::Key::down, rt::PadButton::down},
        {rt::Key::enter, rt::PadButton::south}, {rt::Key::b, rt::PadButton::east},
    };
    const auto* found = std::ranges::find(kButtons, key, &std::pair<rt::Key, rt::PadButton>::first);
    if (hand_ != Hand::pad || found == std::end(kButtons)) {
        machine_.send({.kind = Kind::key, .code = static_cast<int>(key), .down = down});
        return;
    }
    if (!machine_.devices.has(rt::DeviceEvent::pad))
        machine_.send({.kind = Kind::plugged, .code = rt::DeviceEvent::pad, .down = true});
    machine_.send(
        {.kind = Kind::pad_button, .code = static_cast<int>(found->second), .down = down});
}

void PlayGame::press(rt::Key key, int frames) {
    hold(key, true);
    while (frames-- > 0) frame();
    hold(key, false);
    frame();
}

void PlayGame::tap(rt::Vec2 pixel) {
    constexpr int kFrames = 3;
    using Kind = rt::DeviceEvent::Kind;
    machine_.send({.kind = Kind::touch, .phase = rt::TouchPhase::began, .position = pixel});
    for (int i = 0; i < kFrames; ++i) frame();
    machine_.send({.kind = Kind::touch, .phase = rt::TouchPhase::ended, .position = pixel});
    frame();
}

void PlayGame::confirm() {
    if (hand_ != Hand::finger) return press(rt::Key::enter);
    tap({static_cast<float>(machine_.width()) / 2, static_cast<float>(machine_.height()) / 8});
}

bool PlayGame::battle() const {
    constexpr std::array kPhases{kPhaseBattleStart, kPhaseBattleScene, kPhaseBattle,
                                 kPhaseBattleLeft,  kPhaseBattleEnd,   kPhaseBattleAgain,
                                 kPhaseBattleData,  kPhasePartyModels, kPhasePartyBattlers,
                                 kPhaseEnemies,     kPhaseFirstTurn,   kPhaseFieldAgain};
    return std::ranges::find(kPhases, app_.gamPha) != kPhases.end();
}

bool PlayGame::free() const {
    return app_.gamPha == kPhaseField && gchr_chk_life(app_, app_.plyIdx) && !Scr_lock_chk(app_) &&
           !app_.scr_msg_wait && !message_runs(app_) && !app_.worpWalk && !app_.dialogFlg &&
           !transition_runs(app_);
}

bool PlayGame::flashes() const {
    return app_.gamPha == kPhaseField && transition_runs(app_) && !Scr_lock_chk(app_) &&
           !app_.scr_msg_wait && !message_runs(app_) && !app_.map_effect_mode;
}

bool PlayGame::asked() const {
    return app_.scr_msg_wait == kForChoice && answer_count(app_) > 0 && !app_.scr_msg_sel_wait;
}

bool PlayGame::page_stands() const {
    return app_.scr_msg_wait == kForKey && app_.scr_msg_put_cnt >= app_.scr_msg_cnt_max &&
           !app_.mov_next_flg && !app_.msgSendWait && !transition_runs(app_);
}

void PlayGame::settle() {
    // Right after an arrival nobody stands on the map yet, and its scene hasn't begun.
    constexpr int kMoment = 30;
    for (int quiet = 0, left = kMinute; quiet < kMoment; --left) {
        if (asked() || page_stands() || battle()) return;
        if (left == 0) fail("a minute has passed, and still one can't play on");
        quiet = free() ? quiet + 1 : 0;
        frame();
    }
}

void PlayGame::read_page() {
    if (const std::string page = text(); diary_.read(page) && listener_) {
        *listener_ << page << std::endl;
    }
    // Letters may still be appearing, or the page has just been turned.
    confirm();
    for (int i = 0; i < 8 && !page_stands(); ++i) frame();
}

void PlayGame::skip() {
    constexpr int kMoment = 30;
    int waited = 0;
    for (int quiet = 0; quiet < kMoment; ++waited) {
        if (waited > 10 * kMinute) fail("ten minutes have passed, and the scene still goes on");
        if (asked() || battle() || app_.gamPha == kPhaseStaffRoll) return;
        if (page_stands()) {
            read_page();
            quiet = 0;
            continue;
        }
        const bool feature = app_.scr_msg_wait == kForFeature && XdGUI::Bridge::IsActive(app_);
        quiet = free() || feature ? quiet + 1 : 0;
        frame();
    }
}

void PlayGame::each_name(const std::string& kind,
                         const std::function<void(const std::string&, int)>& visit) const {
    char file[32];
    std::snprintf(file, sizeof file, "names_%03d.txt", get(app_, place::map) + 1);
    const rt::FileContent content = rt::read_file(names_ / file);
    rt::each_line(rt::as_text(content.bytes), file, [&](rt::Words words, int) {
        if (words.size() == 3 && words[0] == kind) visit(words[2], std::atoi(words[1].c_str()));
    });
}

bool PlayGame::is_here(const std::string& person) const {
    bool here = false;
    each_name("person", [&](const std::string& name, int num) {
        here = here || (name == person && is_there(app_, num));
    });
    return here;
}

int PlayGame::numbered(const std::string& name, const std::string& kind) const {
    int number = -1;
    std::string known;
    each_name(kind, [&](const std::string& there, int num) {
        if (there == name) number = num;
        known += (known.empty() ? "" : ", ") + there;
    });
    if (number < 0) fail("this map has no " + kind + " called " + name + "; it knows " + known);
    return number;
}

void PlayGame::talk(const std::string& name) { speak_to(numbered(name, "person")); }

void PlayGame::answer(const std::string& answer) {
    skip();
    if (!asked()) fail("nothing is asked");
    if (listener_) *listener_ << text() << "\n> " << answer << std::endl;
    diary_.answered(text());
    int row = -1;
    const auto [end, error] = std::from_chars(answer.data(), answer.data() + answer.size(), row);
    const bool number = error == std::errc() && end == answer.data() + answer.size();
    row = number ? row - 1 : -1;
    for (int i = 0; !number && i < answer_count(app_); ++i) {
        const auto line = static_cast<std::size_t>(app_.rnd_line_sta + i);
        if (row < 0 && unspaced(app_.a_msg[line]).find(unspaced(answer)) != std::string::npos)
            row = i;
    }
    if (row < 0 || row >= answer_count(app_)) fail("there is no such answer:\n" + text());
    // Answers that have just appeared don't listen yet.
    constexpr int kMostPresses = 30;
    const auto question = app_.sys->sel_a_msg;  // the next one may follow at once
    const auto still_asked = [&] {
        return app_.scr_msg_wait == kForChoice && app_.sys->sel_a_msg == question;
    };
    for (int i = 0; i < kMostPresses && still_asked(); ++i) {
        if (hand_ == Hand::finger) {
            const int key = KEY_DIR_0 + row;
            if (menu.shows(key)) tap(menu.pixel_of(key));
        } else {
            press(app_.sel_idx == row ? rt::Key::enter : rt::Key::down);
        }
        for (int wait = 0; wait < 4 && still_asked(); ++wait) frame();
    }
}

void PlayGame::fight(bool win) {
    skip();
    diary_.won(true);
    await_battle();
    auto& command = app_.sys->BtlPlyCommandCtrl;
    const auto before = std::exchange(command, win ? attack_first : only_defend);
    XdGUI::Bridge::XdGUIEndPrefab(app_, XdGUI::EPrefab::Btl00_TOP);
    for (int left = 5 * kMinute; battle(); --left) {
        const bool running = app_.gamPha == kPhaseBattle;
        const bool over = app_.btl_pha == battle_phase::won || app_.btl_pha == battle_phase::lost ||
                          app_.btl_pha == battle_phase::result;
        if (left == 0) {
            command = before;
            fail("the battle doesn't end");
        }
        if (running && over) {
            confirm();
            continue;
        }
        if (running) favour(app_, win);
        frame();
    }
    command = before;
}

void PlayGame::use(const std::string& name) {
    constexpr int kFullGauge = 100;
    wanted = number_of(name);
    const auto ready = [&] { return app_.gamPha == kPhaseBattle && IsBtlChrActionTurn(app_); };
    for (int left = kMinute; !ready() || app_.btl_pha != battle_phase::command; --left) {
        if (left == 0) fail("nobody of the party has a turn");
        frame();
    }
    for (int idx = 0; idx < app_.btl_chr_max; ++idx) {
        app_.btl_chr_sp_write[idx] = app_.btl_chr_sp[idx] = app_.btl_chr_sp_max[idx];
        if (IsBtlPlayer(app_, idx)) BtlBpAdd(app_, idx, kFullGauge);
    }
    XdGUI::Bridge::XdGUIEndPrefab(app_, XdGUI::EPrefab::Btl00_TOP);
    auto& command = app_.sys->BtlPlyCommandCtrl;
    const auto before = std::exchange(command, use_wanted);
    for (int left = kMinute;
         left > 0 && app_.btlAction != action::skill && app_.btlAction != action::item; --left) {
        frame();
    }
    command = before;
}

void PlayGame::effect(const std::string& name, bool on_party) {
    for (int left = kMinute; app_.gamPha != kPhaseBattle || app_.btl_pha != battle_phase::command;
         --left) {
        if (left == 0) fail("there is no battle");
        frame();
    }
    if (machine_.resources.find("effects/" + name, ".effect").empty()) {
        fail("there is no effect called " + name);
    }
    const int enemy = BtlEmyFastAreaTargetGet(app_), target = on_party ? 0 : enemy;
    BtlEffectRequestInit(app_, on_party ? enemy : 0);
    efe_pos_set(app_, target);
    effect_request_sub(app_, {.number = effect_book(app_)->number_of(name),
                              .x = app_.efe_pos[0],
                              .y = app_.efe_pos[1],
                              .z = app_.efe_pos[2],
                              .battler = target});
}

void PlayGame::set(const std::string& setting) { set_as_script(app_, setting); }

void PlayGame::reload() {
    constexpr int kSlot = 0;
    settle();
    if (!save_by_hand(app_, kSlot)) fail("the game can't be saved");
    // Only the automatic slot knows where the party stands.
    if (game_load(app_, kAutoSlot) != SlotState::saved) fail("the game can't be loaded");
    for (int left = kMinute; !free(); --left) {
        if (left == 0) fail("the map isn't there after a minute");
        frame();
    }
    settle();
}

void PlayGame::event(const std::string& name) {
    settle();
    int number = 0;
    const auto [end, error] = std::from_chars(name.data(), name.data() + name.size(), number);
    if (error != std::errc() || end != name.data() + name.size()) number = numbered(name, "event");
    // As a scene goes on that has led to this map: its section is shown on arrival.
    constexpr int kFirstSection = 10'000;
    const int me = app_.plyIdx;
    seirinki::set(app_, place::next_section, kFirstSection + number);
    app_.worpFlg = 1;
    app_.worpPosX = app_.gchr_x[me];
    app_.worpPosY = app_.gchr_y[me];
    app_.worpMuki = app_.gchr_muki[me] & 3;
    app_.gamPha = kPhaseMapChange;
    do frame();
    while (app_.gamPha != kPhaseField);
}

void PlayGame::film(const std::filesystem::path& file) {
    constexpr int kSilence = 45, kOver = 60;
    ContactSheet sheet(file);
    look(true);
    int silent = 0, over = 0;
    for (int left = 10 * kMinute; left > 0 && over < kOver; --left) {
        if (page_stands() || asked()) {
            sheet.add(machine_.capture());
            asked() ? answer("1") : read_page();
            silent = over = 0;
            continue;
        }
        if (battle()) {
            win();
            continue;
        }
        over = free() ? over + 1 : 0;
        if (++silent == kSilence && !free()) sheet.add(machine_.capture());
        frame();
    }
    sheet.add(machine_.capture());
    sheet.write();
    look(false);
}

void PlayGame::film(const std::filesystem::path& file, int every, int pictures) {
    ContactSheet sheet(file);
    look(true);
    for (int i = 0; i < pictures; ++i) {
        sheet.add(machine_.capture());
        for (int passed = 0; passed < every; ++passed) frame();
    }
    sheet.write();
    look(false);
}

// Telling.

std::string PlayGame::cell() const {
    constexpr std::array kFacings{"right", "up", "left", "down"};
    const int me = app_.plyIdx;
    return cell_text(app_, me) + " on map " + std::to_string(get(app_, place::map)) + ", facing " +
           kFacings[static_cast<std::size_t>(app_.gchr_muki[me] & 3)];
}

std::string PlayGame::people() const {
    std::string all;
    each_name("person", [&](const std::string& name, int num) {
        if (num <= 0 || num >= kFieldCharacters || !is_there(app_, num)) return;
        all += (all.empty() ? "" : ", ") + name + " " + cell_text(app_, num);
    });
    return all;
}

std::string PlayGame::text() const {
    if (!message_runs(app_)) return "";
    std::string all;
    const bool spoken = app_.name_win_idx != -1 && app_.name_win_cod != 999;
    if (spoken) all = get_chr_name(app_, app_.name_win_idx) + "：";
    const int lines = std::min(app_.scr_msg_line + 1, 10);
    if (asked()) {
        for (const std::string& line : app_.sys->sel_a_msg) all += line;
        for (int i = 0; i < answer_count(app_); ++i)
            all += "\n  " + std::to_string(i + 1) + " " +
                   app_.a_msg[static_cast<std::size_t>(app_.rnd_line_sta + i)];
        return all;
    }
    for (int i = 0; i < lines; ++i) all += app_.a_msg[static_cast<std::size_t>(i)];
    return all;
}

}  // namespace seirinki
