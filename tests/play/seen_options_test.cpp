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
using Frames = std::vector<rt::Image>;

void capture_frames(Game& game, Frames& film, int pictures, int interval) {
    while (pictures-- > 0) {
        game.run_frames(interval);
        film.push_back(game.machine.capture());
    }
}

void show_map(Game& game, Frames& film) { capture_frames(game, film, 1, 200); }

void show_story_text(Game& game, Frames& film) {
    for (int i = 0; i < 900 && game.app.scr_msg_put_cnt == 0; ++i) game.run_frames();
    capture_frames(game, film, 10, 12);
}

void tap_ground(Game& game, Frames& film) {
    game.click(568, 480);
    capture_frames(game, film, 4, 2);
}

void enlarge_mini_map(Game& game, Frames& film) {
    game.run_frames(200);
    for (int i = 0; i < 3; ++i) {
        game.click(60, 60);
        capture_frames(game, film, 1, 15);
    }
}

void open_and_close_menu(Game& game, Frames& film) {
    game.run_frames(200);
    game.app.menu_open_flg = true;
    game.run_frames(30);
    game.press(rt::Key::m);
    game.run_frames(90);
    game.press(rt::Key::escape);
    capture_frames(game, film, 1, 90);
}

void start_battle(Game& game, int group) {
    set(game.app, saved::monster_group, group);
    game.app.gamPha = kPhaseBattleStart;
    for (int i = 0; i < 100 && game.app.gamPha != kPhaseBattle; ++i) game.run_frames();
}

void show_auto_battle(Game& game, Frames& film) {
    set(game.app, saved::drop_boost_on, 1);
    start_battle(game, 0);
    game.app.btl_auto_flg_keep = true;
    capture_frames(game, film, 24, 15);
}

void attack_single_enemy(Game& game, Frames& film) {
    constexpr int kAlone = 21;
    start_battle(game, kAlone);
    game.run_frames(300);
    game.press(rt::Key::enter);
    game.press(rt::Key::enter);
    capture_frames(game, film, 10, 12);
}

void open_item_list(Game& game, Frames& film) {
    constexpr int kOfAnotherTab = 5;
    start_battle(game, 0);
    set(game.app, saved::battle_item, kOfAnotherTab);
    game.run_frames(300);
    for (int i = 0; i < 3; ++i) game.press(rt::Key::down);
    game.press(rt::Key::enter);
    capture_frames(game, film, 1, 40);
}

const StartPoint kInVillage{.cell = {{1, 20, 13}}, .quest = 2};
const StartPoint kAtStoryText{.quest = 3};

struct Scene {
    void (*play)(Game&, Frames&);
    const StartPoint& start = kInVillage;
};

/// Plays a scene after setting an option, and returns its pictures. Without `option` nothing is
/// changed.
Frames film_scene(const Scene& scene, int option = -1, int value = 0) {
    Game game;
    start_in_story(game.machine, game.app, scene.start, assets_folder() + "/story/quests.txt");
    for (int i = 0; i < 600 && game.app.gamPha != kPhaseField; ++i) game.run_frames();
    XdGUI::Bridge::Option::SetOptionDat(game.app, option, value);
    Frames film;
    scene.play(game, film);
    return film;
}

bool are_equal(const Frames& one, const Frames& other) {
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
struct SceneOptions {
    Scene scene;
    std::vector<Choice> choices;
};

}  // namespace

/// Each option changes the pictures of a scene at once, without a restart of the program. The test
/// leaves out the volumes, which can't be seen, and the battle's camera mode, which only makes a
/// difference on devices that otherwise show battles incorrectly.
TEST(Options, ChangeTheScreenAtOnce) {
    constexpr Choice kNothingToSee{"シェア機能", 26, 0};
    const SceneOptions scenes[]{
        {{show_map},
         {{"クオリティ設定", 31, 2}, {"移動キーモード", 4, 2}, {"ミニマップの透明度", 38, 1}}},
        {{tap_ground}, {{"タップエフェクトの表示", 15, 0}}},
        {{enlarge_mini_map}, {{"ミニマップの表示", 24, 0}}},
        {{open_and_close_menu}, {{"簡易メニュー開放保持", 34, 0}}},
        {{show_story_text, kAtStoryText}, {{"文字表示速度", 27, 0}}},
        {{show_auto_battle},
         {{"エフェクトの表示", 13, 0},
          {"戦闘オート時のエフェクト", 37, 1},
          {"戦闘ドロップ表示", 32, 1},
          {"戦闘演出スピード", 30, 2}}},
        {{attack_single_enemy}, {{"戦闘の選択モード", 28, 1}}},
        {{open_item_list}, {{"戦闘コマンドの記憶", 23, 0}}}};
    for (const auto& [scene, choices] : scenes) {
        const Frames before = film_scene(scene);
        for (const Choice& choice : choices) {
            EXPECT_FALSE(are_equal(before, film_scene(scene, choice.option, choice.value)))
                << choice.name;
        }
        EXPECT_TRUE(are_equal(before, film_scene(scene, kNothingToSee.option, kNothingToSee.value)))
            << choices[0].name;
    }
}

/// When the option allows the mini map fewer sizes, a larger size from before counts as the last
/// allowed one.
TEST(Options, LargerMiniMapSizesCountAsTheLastAllowedOne) {
    constexpr int kSteps = 24, kLast = 2, kLargest = 5;
    const auto film_at_size = [](int size) {
        Game game;
        start_in_story(game.machine, game.app, {.cell = {{0, 200, 54}}, .quest = 46},
                       assets_folder() + "/story/quests.txt");
        for (int i = 0; i < 600 && game.app.gamPha != kPhaseField; ++i) game.run_frames();
        set(game.app, saved::mini_map_size, size);
        XdGUI::Bridge::Option::SetOptionDat(game.app, kSteps, 0);
        Frames film;
        show_map(game, film);
        return film;
    };
    EXPECT_TRUE(are_equal(film_at_size(kLargest), film_at_size(kLast)));
}
