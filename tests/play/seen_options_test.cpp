#include <gtest/gtest.h>

#include "devtools/start_point.h"
#include "state/phase.h"
#include "state/save_layout.h"
#include "support/paths.h"
#include "support/whole_game.h"
#include "ui/data/options.h"

using namespace seirinki;

namespace {

/// The frames of a scene that is always played in the same way.
using Film = std::vector<rt::Image>;

void shoot(Game& game, Film& film, int pictures, int every) {
    while (pictures-- > 0) {
        game.frames(every);
        film.push_back(game.machine.capture());
    }
}

void stand(Game& game, Film& film) { shoot(game, film, 1, 200); }

void read(Game& game, Film& film) {
    for (int i = 0; i < 900 && game.app.scr_msg_put_cnt == 0; ++i) game.frames();
    shoot(game, film, 10, 12);
}

void touch_the_ground(Game& game, Film& film) {
    game.click(568, 480);
    shoot(game, film, 4, 2);
}

void enlarge_the_map(Game& game, Film& film) {
    game.frames(200);
    for (int i = 0; i < 3; ++i) {
        game.click(60, 60);
        shoot(game, film, 1, 15);
    }
}

void open_and_leave_the_menu(Game& game, Film& film) {
    game.frames(200);
    game.app.menu_open_flg = true;
    game.frames(30);
    game.press(rt::Key::m);
    game.frames(90);
    game.press(rt::Key::escape);
    shoot(game, film, 1, 90);
}

void meet(Game& game, int group) {
    set(game.app, saved::monster_group, group);
    game.app.gamPha = kPhaseBattleStart;
    for (int i = 0; i < 100 && game.app.gamPha != kPhaseBattle; ++i) game.frames();
}

void fight_by_itself(Game& game, Film& film) {
    set(game.app, saved::drop_boost_on, 1);
    meet(game, 0);
    game.app.btl_auto_flg_keep = true;
    shoot(game, film, 24, 15);
}

void attack_the_last_one(Game& game, Film& film) {
    constexpr int kAlone = 21;
    meet(game, kAlone);
    game.frames(300);
    game.press(rt::Key::enter);
    game.press(rt::Key::enter);
    shoot(game, film, 10, 12);
}

void look_for_an_item(Game& game, Film& film) {
    constexpr int kOfAnotherTab = 5;
    meet(game, 0);
    set(game.app, saved::battle_item, kOfAnotherTab);
    game.frames(300);
    for (int i = 0; i < 3; ++i) game.press(rt::Key::down);
    game.press(rt::Key::enter);
    shoot(game, film, 1, 40);
}

using Scene = void (*)(Game&, Film&);

/// Plays a scene after setting an option, and returns its pictures. Without `option` nothing is
/// changed.
Film play(Scene scene, int option = -1, int value = 0) {
    Game game;
    StartPoint begins{.cell = {{1, 20, 13}}, .quest = 2};
    if (scene == read) begins = {.quest = 3};  // this quest begins with a text
    start_in_story(game.machine, game.app, begins, baked_files() + "/story/quests.txt");
    for (int i = 0; i < 600 && game.app.gamPha != kPhaseField; ++i) game.frames();
    XdGUI::Bridge::Option::SetOptionDat(game.app, option, value);
    Film film;
    scene(game, film);
    return film;
}

bool same(const Film& one, const Film& other) {
    return std::ranges::equal(one, other, [](const rt::Image& a, const rt::Image& b) {
        return std::ranges::equal(a.pixels, b.pixels, [](rt::Rgba8 p, rt::Rgba8 q) {
            return p.r == q.r && p.g == q.g && p.b == q.b;
        });
    });
}

/// An option, and a value other than its default.
struct Choice {
    const char* name;
    int option, value;
};
struct Seen {
    Scene scene;
    std::vector<Choice> choices;
};

}  // namespace

/// Each option changes the pictures of a scene at once, without a restart of the program. The test
/// leaves out the volumes, which can't be seen, and the battle's camera mode, which only makes a
/// difference on devices that otherwise show battles incorrectly.
TEST(Options, AreSeenAtOnce) {
    constexpr Choice kNothingToSee{"シェア機能", 26, 0};
    const Seen scenes[]{
        {stand,
         {{"クオリティ設定", 31, 2}, {"移動キーモード", 4, 2}, {"ミニマップの透明度", 38, 1}}},
        {touch_the_ground, {{"タップエフェクトの表示", 15, 0}}},
        {enlarge_the_map, {{"ミニマップの表示", 24, 0}}},
        {open_and_leave_the_menu, {{"簡易メニュー開放保持", 34, 0}}},
        {read, {{"文字表示速度", 27, 0}}},
        {fight_by_itself,
         {{"エフェクトの表示", 13, 0},
          {"戦闘オート時のエフェクト", 37, 1},
          {"戦闘ドロップ表示", 32, 1},
          {"戦闘演出スピード", 30, 2}}},
        {attack_the_last_one, {{"戦闘の選択モード", 28, 1}}},
        {look_for_an_item, {{"戦闘コマンドの記憶", 23, 0}}}};
    for (const auto& [scene, choices] : scenes) {
        const Film before = play(scene);
        for (const Choice& choice : choices) {
            EXPECT_FALSE(same(before, play(scene, choice.option, choice.value))) << choice.name;
        }
        EXPECT_TRUE(same(before, play(scene, kNothingToSee.option, kNothingToSee.value)))
            << choices[0].name;
    }
}

/// When the option allows the mini map fewer sizes, a larger size from before counts as the last
/// allowed one.
TEST(Options, FewerStepsEndWithTheWholeArea) {
    constexpr int kSteps = 24, kLast = 2, kLargest = 5;
    const auto seen = [](int size) {
        Game game;
        start_in_story(game.machine, game.app, {.cell = {{0, 200, 54}}, .quest = 46},
                       baked_files() + "/story/quests.txt");
        for (int i = 0; i < 600 && game.app.gamPha != kPhaseField; ++i) game.frames();
        set(game.app, saved::mini_map_size, size);
        XdGUI::Bridge::Option::SetOptionDat(game.app, kSteps, 0);
        Film film;
        stand(game, film);
        return film;
    };
    EXPECT_TRUE(same(seen(kLargest), seen(kLast)));
}
