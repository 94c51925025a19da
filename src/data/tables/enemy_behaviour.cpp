#include "data/tables/enemy_behaviour.h"

namespace seirinki::GDAT {

// clang-format off

using namespace behaviour;

// Each entry: condition, parameter, action, argument, most uses.
constexpr List<BehaviourScript> btl_emy_thk_tbl{"btl_emy_thk_tbl", {
    {0, {{always, 0, 71}}},  // 0 cowards
    {0, {{always, 0, 0}}},  // 1 plain, small folk
    {0, {{every_turns, 2, 1}, {always, 0, 8}}},  // 2 every second turn the skill
    {0, {{turn_is, 1, 1}, {always, 0, 7}}},  // 3 open then rare, small folk
    {0, {{always, 0, 15}}},  // 4 two soft, small folk
    {0, {{allies_at_most, 2, 3, 0, 2}, {always, 0, 14}}},  // 5 splitter, small folk
    {0, {{always, 0, 41}}},  // 6 flees, small folk
    {0, {{hp_below, 50, 2, 0, 2}, {every_turns, 2, 2}, {always, 0, 65}}},  // 7 medic, small folk
    {0, {{always, 0, 7}}},  // 8 rare, small folk
    {0, {{every_turns, 2, 3}, {always, 0, 54}}},  // 9 three, small folk
    {0, {{turn_is, 1, 2, 0, 1}, {always, 0, 65}}},  // 10 opens with second, small folk
    {0, {{always, 0, 13}}},  // 11 two soft, brutes
    {0, {{every_turns, 3, 2}, {always, 0, 14}}},  // 12 two, brutes
    {0, {{odd_turn, 0, 1}, {always, 0, 2}}},  // 13 charger, brutes
    {0, {{always, 0, 14}}},  // 14 two soft, hunters
    {0, {{every_turns, 3, 2}, {always, 0, 16}}},  // 15 two, hunters
    {0, {{hp_below, 30, 3}, {hp_below, 60, 2}, {always, 0, 8}}},  // 16 wounded, hunters
    {0, {{turn_is, 1, 1, 0, 1}, {always, 0, 82}}},  // 17 opens with first, hunters
    {0, {{allies_at_least, 3, 2}, {allies_at_most, 1, 1}, {always, 0, 8}}},  // 18 pack, hunters
    {0, {{hp_below, 40, 1}, {always, 0, 7}}},  // 19 fuse, small folk
    {0, {{every_turns, 2, 2}, {always, 0, 11}}},  // 20 elements, small folk
    {0, {{hp_below, 35, 1}, {every_turns, 5, 1}, {always, 0, 53}}},  // 21 fuse big, small folk
    {0, {{hp_below, 60, 1}, {always, 0, 8}}},  // 22 nurse, small folk
    {0, {{always, 0, 24}}},  // 23 caster, small folk
    {0, {{every_turns, 3, 3}, {always, 0, 36}}},  // 24 caster3, small folk
    {0, {{every_turns, 2, 2}, {always, 0, 7}}},  // 25 charger2, brutes
    {0, {{hp_below, 30, 3}, {hp_below, 60, 2}, {always, 0, 7}}},  // 26 wounded, brutes
    {0, {{hp_below, 50, 2, 0, 2}, {every_turns, 2, 2}, {always, 0, 8}}},  // 27 medic, hunters
    {0, {{every_turns, 2, 3}, {always, 0, 36}}},  // 28 three, hunters
    {0, {  // 29 ストーンゴーレム
        {hp_below, 100, speak, 108, 1},
        {hp_below_turn, 50, speak, 109, 1},
        {hp_below, 50, use_skill, 206, 1},  // its apology makes the ground shake
        {turn_is, 1, 1, 0, 1},
        {every_turns, 4, 3},
        {always, 0, 53},
    }},
    {0, {{turn_is, 1, 3, 0, 1}, {always, 0, 14}}},  // 30 wall soft, brutes
    {0, {{every_turns, 2, 1}, {hp_below, 40, 2}, {always, 0, 14}}},  // 31 breath, hunters
    {0, {{every_turns, 2, 3}, {always, 0, 82}}},  // 32 three, brutes
    {0, {{always, 0, 8}}},  // 33 some, soldiers
    {0, {{always, 0, 16}}},  // 34 two soft, soldiers
    {0, {{turn_is, 1, 3, 0, 1}, {always, 0, 16}}},  // 35 opens with third, soldiers
    {0, {{turn_is, 1, 2, 0, 1}, {always, 0, 8}}},  // 36 guard, soldiers
    {0, {{allies_at_most, 1, 1, 0, 1}, {always, 0, 82}}},  // 37 caller soft, soldiers
    {0, {{every_turns, 2, 3}, {always, 0, 55}}},  // 38 three, soldiers
    {0, {{hp_below, 50, 2, 0, 2}, {every_turns, 2, 2}, {always, 0, 9}}},  // 39 medic, soldiers
    {0, {{every_turns, 3, 2}, {always, 0, 18}}},  // 40 two, soldiers
    {0, {{odd_turn, 0, 1}, {always, 0, 32}}},  // 41 charger, soldiers
    {0, {{every_turns, 2, 2}, {same_kind, 2, 1, 0, 1}, {always, 0, 53}}},  // 42 union, small folk
    {0, {{every_turns, 2, 2}, {always, 0, 8}}},  // 43 charger2, soldiers
    {0, {  // 44 ファングリーダー
        {allies_at_most, 1, speak, 107, 1},
        {turn_is, 1, 1, 0, 1},
        {hp_below, 40, 2},
        {always, 0, 53},
    }},
    {0, {{hp_below, 60, 2, 0, 2}, {every_turns, 4, 1}, {always, 0, 66}}},  // 45 ティターニア
    {0, {  // 46 レジェンドドラゴン
        {turn_is, 1, 1, 0, 1},
        {every_turns, 4, 2},
        {hp_below, 40, 1},
        {always, 0, 66},
    }},
    {0, {  // 47 ニーズヘッグ
        {hp_below, 60, more_turns_hard, 0, 1},
        {every_turns, 3, 2},
        {hp_below, 50, 1},
        {always, 0, 66},
    }},
    {0, {  // 48 ベヒモス
        {member_present, 5, speak, 116, 1},
        {turn_is, 2, speak, 117, 1},
        {hp_below, 40, more_turns, 0, 1},
        {turn_is, 1, 3, 0, 1},
        {turn_is, 2, use_skill, 247, 1},  // a yawn before each charge
        {every_turns, 5, use_skill, 247},
        {every_turns, 3, 1},
        {always, 0, 53},
    }},
    {0, {  // 49 皇国兵　曹長
        {allies_at_most, 1, 1, 0, 2},
        {turn_is, 2, 1, 0, 1},
        {hp_below, 30, 3},
        {always, 0, 82},
    }},
    {0, {  // 50 ジェダ
        {hp_below_turn, 50, speak, 73, 1},
        {hp_below_turn, 50, 2, 0, 1},
        {always, 0, 10},
    }},
    {0, {  // 51 連合国　二佐
        {hp_below_turn, 50, speak, 110, 1},
        {hp_below_turn, 50, speak, 111, 1},
        {turn_is, 1, 2, 0, 1},
        {hp_below, 40, 3, 0, 2},
        {always, 0, 8},
    }},
    {0, {{hp_below_turn, 50, speak, 104, 1}, {hp_below, 50, 2}, {always, 0, 7}}},  // 52 ゴロツキ
    {0, {  // 53 用心棒
        {hp_below_turn, 60, speak, 103, 1},
        {turn_is, 1, 3, 0, 1},
        {hp_below, 40, 1},
        {always, 0, 53},
    }},
    {0, {  // 54 忠実なローズガルド兵長
        {hp_below, 100, speak, 102, 1},
        {allies_at_most, 1, speak, 119, 1},
        {allies_at_most, 1, use_skill, 182, 1},
        {turn_is, 1, 2, 0, 1},
        {hp_below, 50, 3},
        {always, 0, 9},
    }},
    {0, {{turn_is, 1, 3, 0, 1}, {hp_below, 50, 2}, {always, 0, 8}}},  // 55 ？？？
    {0, {  // 56 ジンパチ
        {hp_below, 100, speak, 4, 1},
        {hp_below_turn, 50, speak, 5, 1},
        {hp_below, 50, more_turns, 0, 1},
        {turn_is, 1, 3, 0, 1},
        {hp_below, 30, 4},
        {always, 0, 79},
    }},
    {0, {  // 57 ナランダ
        {hp_below, 100, speak, 2, 1},
        {hp_below_turn, 50, speak, 3, 1},
        {turn_is, 1, 4, 0, 1},
        {every_turns, 4, 3},
        {hp_below, 50, 2},
        {always, 0, 16},
    }},
    {0, {{hp_below, 60, 2, 0, 3}, {every_turns, 3, 3}, {always, 0, 10}}},  // 58 フロリア
    {0, {  // 59 ベリアル
        {hp_below, 50, more_turns_hard, 0, 1},
        {every_turns, 5, 2},
        {hp_below, 40, 3},
        {always, 0, 9},
    }},
    {0, {{hp_below, 100, speak, 25, 1}, {odd_turn, 0, 3}, {always, 0, 23}}},  // 60 バルザード
    {0, {  // 61 ライゼン
        {hp_below, 100, speak, 24, 1},
        {turn_is, 1, 3, 0, 1},
        {hp_below, 40, more_turns, 0, 1},
        {always, 0, 25},
    }},
    {0, {  // 62 ベルナースネーク keeps time: the third beat is the strong one, later every second
        {member_present, 4, speak, 114, 1},
        {hp_below_turn, 50, speak, 115, 1},
        {hp_below, 50, 1, 0, 0, 8},
        {every_turns, 3, 3},
        {always, 0, 0},
    }},
    {0, {  // 63 スノエル
        {hp_below, 100, speak, 6, 1},
        {hp_below_turn, 50, speak, 7, 1},
        {turn_is, 1, 4, 0, 1},
        {every_turns, 4, 2},
        {hp_below, 40, 1},
        {always, 0, 26},
    }},
    {0, {  // 64 エナジー１４００
        {hp_below, 100, speak, 14, 1},
        {hp_below_turn, 50, speak, 15, 1},
        {turn_is, 1, 4, 0, 1},
        {hp_below, 50, 3, 0, 3},
        {every_turns, 3, 2},
        {always, 0, 9},
    }},
    {0, {  // 65 エナジー５２００
        {hp_below, 100, speak, 16, 1},
        {hp_below, 60, more_turns, 0, 1},
        {turn_is, 1, 4, 0, 1},
        {every_turns, 3, 2},
        {always, 0, 9},
    }},
    {0, {  // 66 エナジー１１００
        {hp_below, 100, speak, 17, 1},
        {every_turns, 4, 3},
        {every_turns, 2, 4},
        {always, 0, 7},
    }},
    {0, {  // 67 エナジー００１４
        {hp_below, 100, speak, 18, 1},
        {every_turns, 4, 2},
        {hp_below, 40, 3},
        {always, 0, 9},
    }},
    {0, {  // 68 エナジー００１４改
        {hp_below, 100, speak, 19, 1},
        {hp_below, 60, more_turns_hard, 0, 1},
        {hp_below, 40, 4, 0, 2},
        {every_turns, 4, 1},
        {always, 0, 33},
    }},
    {0, {  // 69 エナジー０００４
        {hp_below, 100, speak, 20, 1},
        {turn_is, 2, use_skill, 282, 1},  // on the second step, as it says
        {every_turns, 4, 2},
        {hp_below, 40, 1},
        {always, 0, 66},
    }},
    {0, {  // 70 エナジー０００４改
        {hp_below, 100, speak, 21, 1},
        {hp_below, 60, more_turns_hard, 0, 1},
        {odd_turn, 0, 4},
        {always, 0, 36},
    }},
    {0, {  // 71 エナジー０００９
        {hp_below, 100, speak, 22, 1},
        {turn_is, 1, use_skill, 179, 1},  // runs first
        {every_turns, 5, 2},
        {hp_below, 50, 1},
        {always, 0, 66},
    }},
    {0, {  // 72 エナジー０００９改
        {hp_below, 100, speak, 23, 1},
        {hp_below, 50, more_turns_hard, 0, 1},
        {turn_is, 1, 3, 0, 1},
        {every_turns, 4, 2},
        {hp_below, 40, 4, 0, 1},
        {always, 0, 9},
    }},
    {0, {  // 73 火の魔人, in pain
        {hp_below, 100, speak, 112, 1},
        {hp_below_turn, 50, speak, 113, 1},
        {hp_below, 50, use_skill, 234, 1},  // holds its fire back for a turn
        {every_turns, 3, 1},
        {hp_below, 40, 2},
        {always, 0, 66},
    }},
    {0, {  // 74 火の魔人
        {hp_below_turn, 50, speak, 8, 1},
        {every_turns, 4, 1},
        {hp_below, 50, 2},
        {always, 0, 66},
    }},
    {0, {  // 75 水の魔人
        {hp_below_turn, 50, speak, 9, 1},
        {every_turns, 4, 1},
        {hp_below, 50, 3},
        {always, 0, 53},
    }},
    {0, {  // 76 風の魔人
        {hp_below_turn, 50, speak, 10, 1},
        {turn_is, 1, 3, 0, 1},
        {hp_below, 50, more_turns, 0, 1},
        {always, 0, 24},
    }},
    {0, {  // 77 土の魔人
        {hp_below_turn, 50, speak, 11, 1},
        {hp_below, 50, use_skill, 249, 1},  // gives back what it gets
        {turn_is, 1, 3, 0, 1},
        {hp_below, 30, 1},
        {every_turns, 3, 2},
        {always, 0, 7},
    }},
    {0, {  // 78 光の魔人
        {hp_below_turn, 50, speak, 12, 1},
        {hp_below, 50, use_skill, 265, 1},
        {hp_below, 50, 3, 0, 3},
        {every_turns, 4, 1},
        {always, 0, 53},
    }},
    {0, {  // 79 闇の魔人
        {hp_below_turn, 50, speak, 13, 1},
        {hp_below, 50, use_skill, 231, 1},
        {every_turns, 5, 3},
        {hp_below, 40, 1},
        {always, 0, 53},
    }},
    {0, {  // 80 幻影体
        {hp_below_turn, 60, speak, 106, 1},
        {hp_below, 60, use_skill, 161, 1},
        {every_turns, 3, 1},
        {always, 0, 0},
    }},
    {0, {{turn_is, 2, 3, 0, 1}, {hp_below, 50, 1}, {always, 0, 18}}},  // 81 幻影体、幻影体改
    {0, {  // 82 ギゼル
        {hp_below, 100, speak, 0, 1},
        {hp_below_turn, 50, speak, 1, 1},
        {hp_below, 40, more_turns, 0, 1},
        {turn_is, 1, 3, 0, 1},
        {every_turns, 5, 4},
        {hp_below, 50, 1},
        {always, 0, 53},
    }},
    {0, {  // 83 ギゼル
        {hp_below, 100, speak, 0, 1},
        {turn_is, 2, 3, 0, 1},
        {hp_below, 50, 1},
        {always, 0, 53},
    }},
    {0, {  // 84 制御脳
        {hp_below_turn, 50, speak, 26, 1},
        {turn_is, 1, 2, 0, 1},
        {every_turns, 5, 4},
        {every_turns, 3, 1},
        {hp_below, 40, 3, 0, 1},
        {always, 0, 0},
    }},
    {0, {  // 85 クラウゼ
        {hp_below, 100, speak, 27, 1},
        {hp_below_turn, 50, speak, 28, 1},
        {hp_below, 50, more_turns, 0, 1},
        {turn_is, 1, use_skill, 225, 1},
        {hp_below, 25, use_skill, 255, 1},
        {every_turns, 4, use_skill, 274},
        {hp_below, 50, use_skill, 266, 4},
        {every_turns, 3, use_skill, 245},
        {always, 0, 0},
    }},
    {0, {  // 86 エナジー０００１覚醒体
        {hp_below, 100, speak, 29, 1},
        {hp_below_turn, 50, speak, 30, 1},
        {hp_below, 50, more_turns, 0, 1},
        {turn_is, 1, 4, 0, 1},
        {hp_below, 25, 5, 0, 1},
        {every_turns, 4, 3},
        {hp_below, 50, 2, 0, 3},
        {always, 0, 8},
    }},
    {0, {  // 87 エイネルギア
        {hp_below, 100, speak, 31, 1},
        {hp_below_turn, 50, speak, 32, 1},
        {hp_below_turn, 25, speak, 33, 1},
        {turn_is, 2, speak, 120, 1},
        {allies_at_most, 3, speak, 121, 1},
        {fallen_for, 3, use_skill, 279, 1},  // calls a fallen core back
        {every_turns, 6, 1},
        {hp_below, 25, 2, 0, 1},
        {every_turns, 4, 3},
        {hp_below, 60, 4},
        {always, 0, 0},
    }},
    {0, {  // 88 ヒーリングコア
        {every_turns, 3, 1},
        {turn_is, 1, 2, 0, 1},
        {hp_below, 50, 3},
        {always, 0, 25},
    }},
    {0, {{every_turns, 4, 3}, {every_turns, 2, 2}, {always, 0, 7}}},  // 89 ジェミニコア
    {0, {{turn_is, 1, 3, 0, 1}, {every_turns, 3, 1}, {always, 0, 53}}},  // 90 リフレクトコア
    {0, {  // 91 アルド
        {battle_turn, 1, speak_in_turn, 0, 1},
        {hp_below_turn, 50, speak_of_battle, 0, 1},
        {turn_is, 1, 3, 0, 1},
        {hp_below, 50, 4, 0, 1},  // hunger makes him strong, but not for long
        {always, 0, 23},
    }},
    {0, {{hp_below_turn, 50, speak_of_battle, 0, 1}, {hp_below, 50, 3, 0, 2}, {always, 0, 16}}},  // 92 セイル
    {0, {  // 93 カダル
        {hp_below_turn, 50, speak_of_battle, 0, 1},
        {turn_is, 1, 3, 0, 1},
        {hp_below, 50, 2},
        {always, 0, 8},
    }},
    {0, {  // 94 ショコラ
        {hp_below_turn, 50, speak_of_battle, 0, 1},
        {turn_is, 3, use_skill, 361, 1},  // プリン
        {every_turns, 3, 1},
        {turn_is, 2, 3, 0, 1},
        {always, 0, 53},
    }},
    {0, {  // 95 ウォルフ
        {battle_turn, 1, speak_in_turn, 0, 1},
        {hp_below_turn, 50, speak_of_battle, 0, 1},
        {allies_at_most, 2, speak, 105, 1},  // that blow went towards the seats
        {turn_is, 1, 3, 0, 1},
        {always, 0, 25},
    }},
    {0, {  // 96 エナジー１４１７
        {hp_below_turn, 50, speak_of_battle, 0, 1},
        {hp_below, 60, 2, 0, 3},
        {always, 0, 65},
    }},
    {0, {  // 97 ダナン
        {hp_below_turn, 50, speak_of_battle, 0, 1},
        {turn_is, 1, 3, 0, 1},
        {hp_below, 40, 2, 0, 1},
        {always, 0, 8},
    }},
    {0, {  // 98 ラルス
        {hp_below_turn, 50, speak_of_battle, 0, 1},
        {turn_is, 1, 2, 0, 1},
        {every_turns, 3, 3},
        {always, 0, 9},
    }},
    {0, {  // 99 メルティ
        {battle_turn, 1, speak_in_turn, 0, 1},
        {hp_below_turn, 50, speak_of_battle, 0, 1},
        {turn_is, 2, use_skill, 362, 1},  // わたあめ
        {every_turns, 3, 2},
        {turn_is, 1, 3, 0, 1},
        {always, 0, 9},
    }},
    {0, {  // 100 エルネ
        {hp_below_turn, 50, speak_of_battle, 0, 1},
        {every_turns, 4, 2},
        {turn_is, 1, 3, 0, 1},
        {always, 0, 9},
    }},
    {0, {  // 101 ミント
        {hp_below_turn, 50, speak_of_battle, 0, 1},
        {turn_is, 1, 2, 0, 1},
        {every_turns, 4, 3},
        {always, 0, 9},
    }},
    {0, {  // 102 バルク
        {hp_below_turn, 50, speak_of_battle, 0, 1},
        {turn_is, 1, 3, 0, 1},
        {odd_turn, 0, 1},
        {always, 0, 2},
    }},
    {0, {  // 103 ジグ
        {hp_below_turn, 50, speak_of_battle, 0, 1},
        {every_turns, 4, 2},
        {hp_below, 50, 3},
        {always, 0, 9},
    }},
    {0, {  // 104 ライトニング
        {battle_turn, 1, speak_in_turn, 0, 1},
        {hp_below_turn, 50, speak_of_battle, 0, 1},
        {turn_is, 1, 3, 0, 1},
        {hp_below, 50, 1, 0, 2},
        {always, 0, 53},
    }},
    {0, {  // 105 アルド
        {hp_below, 50, more_turns, 0, 1},
        {turn_is, 1, 3, 0, 1},
        {hp_below, 50, 4, 0, 1},
        {always, 0, 23},
    }},
    {0, {{hp_below, 50, more_turns, 0, 1}, {hp_below, 50, 3, 0, 2}, {always, 0, 16}}},  // 106 セイル
    {0, {  // 107 ショコラ
        {hp_below, 50, more_turns, 0, 1},
        {turn_is, 3, use_skill, 361, 1},  // プリン
        {turn_is, 5, use_skill, 365, 1},  // スナック
        {every_turns, 3, 1},
        {turn_is, 2, 3, 0, 1},
        {always, 0, 53},
    }},
    {0, {  // 108 エナジー１４１７
        {hp_below, 50, more_turns, 0, 1},
        {hp_below, 60, 2, 0, 3},
        {always, 0, 65},
    }},
    {0, {  // 109 ダナン
        {hp_below, 50, more_turns, 0, 1},
        {turn_is, 1, 3, 0, 1},
        {hp_below, 40, 2, 0, 1},
        {always, 0, 8},
    }},
    {0, {  // 110 ラルス
        {hp_below, 50, more_turns, 0, 1},
        {turn_is, 1, 2, 0, 1},
        {every_turns, 3, 3},
        {always, 0, 9},
    }},
    {0, {  // 111 メルティ
        {hp_below, 50, more_turns, 0, 1},
        {turn_is, 2, use_skill, 362, 1},  // わたあめ
        {every_turns, 3, 2},
        {turn_is, 1, 3, 0, 1},
        {always, 0, 9},
    }},
    {0, {  // 112 ミント
        {hp_below, 50, more_turns, 0, 1},
        {turn_is, 1, 2, 0, 1},
        {every_turns, 4, 3},
        {always, 0, 9},
    }},
    {0, {  // 113 ジグ
        {hp_below, 50, more_turns, 0, 1},
        {every_turns, 4, 2},
        {hp_below, 50, 3},
        {always, 0, 9},
    }},
    {0, {{hp_below, 50, 2, 0, 2}, {every_turns, 3, 3}, {always, 0, 9}}},  // 114 エルミナ
    {0, {{every_turns, 3, 1}, {always, 0, 32}}},  // 115 オピペウター
    {0, {{turn_is, 1, 3, 0, 1}, {hp_below, 50, 2}, {always, 0, 7}}},  // 116 オパビニア
    {0, {{turn_is, 1, 1, 0, 1}, {every_turns, 3, 3}, {always, 0, 53}}},  // 117 パラオスクール
    {0, {{hp_below, 40, 3, 0, 1}, {every_turns, 4, 2}, {always, 0, 9}}},  // 118 サペリオン
    {0, {{turn_is, 1, 3, 0, 1}, {every_turns, 3, 1}, {always, 0, 53}}},  // 119 バンフィア
    {0, {{turn_is, 1, 3, 0, 1}, {hp_below, 50, 1}, {always, 0, 53}}},  // 120 コノドント
    {0, {  // 121 テロドゥス
        {turn_is, 1, 1, 0, 1},
        {every_turns, 4, 3},
        {hp_below, 50, 2},
        {always, 0, 0},
    }},
    {0, {{hp_below, 40, 3, 0, 2}, {every_turns, 3, 2}, {always, 0, 8}}},  // 122 リニエラ
    {0, {{odd_turn, 0, 3}, {always, 0, 25}}},  // 123 ワプティア
    {0, {{turn_is, 1, 3, 0, 1}, {hp_below, 50, more_turns, 0, 1}, {always, 0, 24}}},  // 124 ヘバーテラ
    {0, {{every_turns, 4, 1}, {hp_below, 50, 3}, {always, 0, 53}}},  // 125 アーヴァンク
    {0, {  // 126 オシリス
        {hp_below, 50, more_turns, 0, 1},
        {every_turns, 5, 1},
        {hp_below, 40, 3, 0, 2},
        {every_turns, 3, 4},
        {always, 0, 53},
    }},
    {0, {{turn_is, 1, 3, 0, 1}, {always, 0, 17}}},  // 127 エルギニア
    {0, {{turn_is, 1, 3, 0, 1}, {every_turns, 3, 1}, {always, 0, 53}}},  // 128 シームリア
    {0, {{every_turns, 3, 2}, {always, 0, 9}}},  // 129 モノチス
    {0, {{turn_is, 1, 3, 0, 1}, {always, 0, 16}}},  // 130 ホラディラ
    {0, {{every_turns, 4, 1}, {hp_below, 50, 3}, {always, 0, 53}}},  // 131 スクヴェイダー
    {0, {{every_turns, 4, 1}, {always, 0, 82}}},  // 132 イピリア
    {0, {{turn_is, 2, 3, 0, 1}, {every_turns, 4, 2}, {always, 0, 9}}},  // 133 スクォンク
    {0, {{every_turns, 4, 1}, {hp_below, 50, 3}, {always, 0, 53}}},  // 134 サーペント
    {0, {  // 135 皇国兵　中佐
        {hp_below_turn, 50, speak, 118, 1},
        {turn_is, 1, 2, 0, 1},
        {hp_below, 40, 3, 0, 2},
        {always, 0, 8},
    }},
    {0, {{hp_below, 60, 2, 0, 1}, {hp_below, 30, 3}, {always, 0, 7}}},  // 136 wounded once, brutes
    {0, {{allies_at_least, 3, 2, 0, 1}, {always, 0, 8}}},  // 137 formation, soldiers
    {0, {{allies_at_least, 3, 2, 0, 1}, {always, 0, 65}}},  // 138 formation and two, soldiers
    {0, {{turn_is, 2, 2, 0, 1}, {always, 0, 65}}},  // 139 marches, soldiers
    {0, {{allies_at_least, 2, 2, 0, 1}, {always, 0, 65}}},  // 140 helps a friend, small folk
}};

constexpr Table<ChanceCode> btl_emy_act_tbl{"btl_emy_act_tbl", {
    {{100, 0}},  // 0
    {{100, 3}},  // 1
    {{100, 4}},  // 2
    {{100, 5}},  // 3
    {{100, 6}},  // 4
    {{100, 7}},  // 5
    {{90, 0}, {100, 3}},  // 6
    {{75, 0}, {100, 3}},  // 7
    {{65, 0}, {100, 3}},  // 8
    {{50, 0}, {100, 3}},  // 9
    {{35, 0}, {100, 3}},  // 10
    {{25, 0}, {100, 3}},  // 11
    {{10, 0}, {100, 3}},  // 12
    {{80, 0}, {50, 3}, {100, 4}},  // 13
    {{60, 0}, {50, 3}, {100, 4}},  // 14
    {{60, 0}, {75, 3}, {100, 4}},  // 15
    {{50, 0}, {50, 3}, {100, 4}},  // 16
    {{40, 0}, {66, 3}, {100, 4}},  // 17
    {{30, 0}, {50, 3}, {100, 4}},  // 18
    {{20, 0}, {75, 3}, {100, 4}},  // 19
    {{10, 0}, {60, 3}, {100, 4}},  // 20
    {{10, 0}, {75, 3}, {100, 4}},  // 21
    {{90, 3}, {100, 4}},  // 22
    {{75, 3}, {100, 4}},  // 23
    {{65, 3}, {100, 4}},  // 24
    {{50, 3}, {100, 4}},  // 25
    {{50, 0}, {100, 5}},  // 26
    {{50, 0}, {100, 6}},  // 27
    {{50, 0}, {100, 7}},  // 28
    {{30, 0}, {50, 5}, {100, 6}},  // 29
    {{20, 3}, {100, 5}},  // 30
    {{65, 4}, {100, 5}},  // 31
    {{50, 4}, {100, 5}},  // 32
    {{50, 5}, {100, 6}},  // 33
    {{100, 10}},  // 34
    {{30, 3}, {50, 4}, {100, 10}},  // 35
    {{34, 3}, {50, 4}, {100, 5}},  // 36
    {{34, 5}, {50, 6}, {100, 7}},  // 37
    {{100, 8}},  // 38
    {{100, 9}},  // 39
    {{60, 3}, {100, 1}},  // 40
    {{80, 1}, {100, 3}},  // 41
    {{20, 3}, {50, 4}, {100, 1}},  // 42
    {{50, 5}, {100, 10}},  // 43
    {{30, 0}, {40, 3}, {100, 7}},  // 44
    {{30, 0}, {50, 3}, {100, 6}},  // 45
    {{30, 0}, {50, 5}, {100, 5}},  // 46
    {{30, 0}, {50, 3}, {100, 10}},  // 47
    {{60, 0}, {88, 3}, {100, 1}},  // 48
    {{30, 3}, {50, 0}, {85, 4}, {100, 1}},  // 49
    {{50, 0}, {60, 3}, {75, 4}, {100, 1}},  // 50
    {{25, 0}, {33, 3}, {50, 4}, {100, 1}},  // 51
    {{80, 1}, {100, 0}},  // 52
    {{50, 0}, {100, 4}},  // 53
    {{50, 3}, {70, 4}, {100, 5}},  // 54
    {{40, 3}, {60, 4}, {100, 5}},  // 55
    {{20, 0}, {50, 3}, {60, 4}, {100, 1}},  // 56
    {{50, 6}, {100, 7}},  // 57
    {{30, 0}, {50, 3}, {70, 4}, {100, 1}},  // 58
    {{50, 5}, {70, 6}, {100, 7}},  // 59
    {{70, 4}, {100, 5}},  // 60
    {{10, 0}, {75, 4}, {100, 3}},  // 61
    {{20, 0}, {65, 4}, {100, 3}},  // 62
    {{30, 3}, {100, 4}},  // 63
    {{50, 6}, {100, 7}},  // 64
    {{50, 3}, {100, 5}},  // 65
    {{30, 0}, {100, 5}},  // 66
    {{50, 0}, {50, 5}, {100, 6}},  // 67
    {{50, 0}, {100, 4}},  // 68
    {{33, 4}, {50, 5}, {100, 6}},  // 69
    {{10, 0}, {100, 4}},  // 70
    {{99, 0}, {100, 1}},  // 71
    {{25, 4}, {100, 5}},  // 72
    {{25, 5}, {100, 6}},  // 73
    {{20, 0}, {100, 8}},  // 74
    {{25, 0}, {100, 9}},  // 75
    {{25, 3}, {33, 4}, {50, 5}, {100, 6}},  // 76
    {{25, 3}, {33, 4}, {50, 5}, {100, 1}},  // 77
    {{50, 4}, {100, 6}},  // 78
    {{50, 3}, {100, 6}},  // 79
    {{50, 5}, {100, 7}},  // 80
    {{100, 11}},  // 81
    {{30, 0}, {50, 4}, {100, 5}},  // 82
    {{30, 0}, {50, 4}, {100, 6}},  // 83
    {{30, 4}, {50, 5}, {100, 6}},  // 84
    {{25, 3}, {100, 6}},  // 85
}};

constexpr Table<ChanceCode> btl_emy_tag_thk_tbl{"btl_emy_tag_thk_tbl", {
    {{100, 0}},  // 0
    {{60, 0}, {100, 5}},  // 1
    {{60, 0}, {50, 3}, {100, 1}},  // 2
    {{50, 0}, {100, 1}},  // 3
    {{50, 0}, {100, 2}},  // 4
    {{50, 0}, {100, 4}},  // 5
    {{50, 0}, {40, 2}, {50, 1}, {100, 3}},  // 6
    {{50, 0}, {100, 9}},  // 7
    {{50, 3}, {100, 1}},  // 8
    {{50, 0}, {100, 15}},  // 9
}};

// clang-format on

}  // namespace seirinki::GDAT
