/*
 * Exercises the script engine in small pieces, from operand decoding and 16-bit arithmetic to
 * write rules, conditions, section lookup, event tables and character commands. Byte code is
 * written by hand as strings, loaded behind label 1 and run by `scr_go`; the test then reads the
 * script's variables. Other tests call an engine function directly and look at the state in `app`.
 * The steps of a test share that state, so their order matters wherever a rule depends on an
 * earlier write.
 */
#include "common/notify.h"
#include "field/actors/character_commands.h"
#include "field/map/encounters.h"
#include "script/conditions.h"
#include "script/field_lock.h"
#include "script/sections.h"
#include "script/triggers.h"
#include "script/variables.h"
#include "story.h"

using namespace seirinki;
using namespace std::string_literals;

namespace {

struct Rules : ScriptTest {
    int value(int element) const { return get(app, saved::save16(element)); }
    int flag(int element) const { return get(app, saved::save_byte(element)); }
    /// Runs byte code up to its first pause. Labels 10 and 11 are variables behind the code.
    void run_code(const std::string& code) {
        // The leading zero byte is the pause. Each \xff\xfc then defines the label numbered by the
        // next byte, so label 10 starts as 3 (bytes 3, 0) and label 11 as 0. Every call loads the
        // script again, which resets both. The `s` suffix keeps the zero bytes, which would
        // otherwise end the string.
        load_script(code + "\0\xff\xfc\x0a\x03\0\xff\xfc\x0b\0\0"s);
        scr_go(app);
    }
    int variable(int label) const { return getScrShortData(app, app.scr_label[label]); }
};

TEST_F(Rules, OperandsAreNumbersOrLabels) {
    // Two-byte operands stand at offsets 0, 2 and 4: label 5, the number 0x12ff with its low byte
    // first, and an undefined label. Label 5 marks the bytes 07 01, which read as 0x0107 for a
    // value but as 7 for an operation.
    load_script("\xfc\x05\xff\x12\xfd\x05"s + "\xff\xfc\x05\x07\x01"s);
    const int at = app.scr_idx;
    EXPECT_EQ(get_scr_code(app, at, Operand::value), 0x0107);
    EXPECT_EQ(get_scr_code(app, at, Operand::operation), 7);
    EXPECT_EQ(get_scr_code(app, at, Operand::address), app.scr_label[5]);
    EXPECT_EQ(get_scr_code(app, at + 2, Operand::value), 0x12ff);
    EXPECT_EQ(get_scr_code(app, at + 2, Operand::address), -1);
    EXPECT_EQ(get_scr_code(app, at + 4, Operand::value), getScrShortData(app, 0))
        << "an unknown label must refer to address 0";
    EXPECT_EQ(get_byte_code(app, -1) + get_byte_code(app, 400'000), 0);
}

TEST_F(Rules, ByteCodeUses16BitArithmetic) {
    run_code("\x10\xfc\x0a\x05\0"s);  // 3 - 5
    EXPECT_EQ(variable(10), 65'534);
    run_code("\x03\0\0\xfc\x0b"s);  // this operation stores 1 instead of 0
    EXPECT_EQ(variable(11), 1);
    // Label 10 holds 3 again before this run, so the 0 comes from the division and isn't left
    // over.
    run_code("\x12\xfc\x0a\0\0"s);  // divided by 0
    EXPECT_EQ(variable(10), 0);
    set(app, saved::save_byte(60), 255);
    run_code("\x1b\xfc\x0a\x3c\0"s);
    EXPECT_EQ(variable(10), 65'535)
        << "a flag of 255 must be read as -1, which is 65535 in a 16-bit variable";
}

TEST_F(Rules, ScriptsThatNeverPauseAreStopped) {
    // `load_script` puts label 1 directly before the code. The check is that `scr_go` returns at
    // all.
    run_code("\x01\xfc\x01"s);  // jumps to itself
    SUCCEED();
}

TEST_F(Rules, CallsNestSevenDeep) {
    run_code("\x1d\xfc\x01"s);  // calls itself; the eighth call is ignored, so the code reaches its
                                // pause
    EXPECT_EQ(app.ret_cnt, 7);
}

TEST_F(Rules, ProtectedValuesFollowTheirRules) {
    // After `scr_init`, a write to flag 700 is ignored until variable 9999 has been set to 1. The
    // next `scr_init` withdraws this permission, so the later write to variable 1000 has no effect
    // either.
    scr_init(app, 0);
    scr_flg_set(app, 700, 1);
    EXPECT_EQ(flag(700), 0);
    scr_hensu_set(app, 9999, 1);
    scr_flg_set(app, 700, 1);
    EXPECT_EQ(flag(700), 1);
    scr_init(app, 0);  // the next map
    scr_hensu_set(app, 1000, 5);
    EXPECT_NE(value(1000), 5);

    set(app, saved::save_byte(4300), 9);
    scr_flg_set(app, 4300, 5);
    EXPECT_EQ(flag(4300), 9) << "a lower result must not replace the best one";
    scr_flg_set(app, 65, 1);
    EXPECT_EQ(flag(146), 1);
    EXPECT_EQ(flag(31), 2);

    scr_hensu_set(app, 421, 5);
    EXPECT_EQ(value(421), 4);
    set(app, saved::world_offset_x, 7);
    // The number is scaled by 60 and the offset is added: 3 × 60 + 7 = 187.
    scr_hensu_set(app, 412, 3);
    EXPECT_EQ(value(412), 187);
    scr_hensu_set(app, 272, 98);
    EXPECT_EQ(value(370), 3);
    // The upper limit depends on the element: 130 is cut to 100 for element 22 but passes for 25.
    EXPECT_EQ(hensu_min_max_chk(22, 130), 100);
    EXPECT_EQ(hensu_min_max_chk(25, 130), 130);

    set(app, saved::save16(5830), 4);
    app.gchr_object_x[4] = 120;
    // Here 599 acts as a request and isn't stored. Element 5830 keeps its 4, which selects the
    // object whose x, 120, is copied to element 5838.
    scr_hensu_set(app, 5830, 599);
    EXPECT_EQ(value(5838), 120);
    EXPECT_EQ(value(5830), 4);
}

TEST_F(Rules, RandomValuesCanExcludeOne) {
    for (int i = 0; i < 50; ++i) {
        set(app, saved::save16(30), 2);
        // The -2 excludes the value that the element holds now, not the number 2. The last case
        // shows this: with a limit of 1 and a current value of 0, nothing is left. The element
        // must therefore be set to 2 again before each draw.
        flg_hen_rnd_set(app, 1, 30, 4, -2);
        EXPECT_NE(value(30), 2);
        EXPECT_LT(value(30), 4);
    }
    set(app, saved::save16(30), 0);
    flg_hen_rnd_set(app, 1, 30, 1, -2);  // no number is left to draw
    EXPECT_EQ(value(30), 0);
}

TEST_F(Rules, Conditions) {
    set(app, saved::save16(40), 1352);
    EXPECT_TRUE(chk_hensu(app, 40, 300, 230)) << "1352 must match, because its hundreds digit is 3";
    EXPECT_FALSE(chk_hensu(app, 40, 300, 229));
    EXPECT_FALSE(chk_hensu(app, 40, 400, 230));
    EXPECT_TRUE(chk_hensu(app, 403, 5, 228)) << "member 5 must be in the party";
    set(app, saved::save16(25), 9);
    EXPECT_TRUE(chk_hensu(app, 25, 0, 228));

    set(app, saved::save_byte(60), 3);
    // A result of 0 means that the condition holds: flag 60 is 3, so FON gives 0, while FEQ with 2
    // gives 1. An unknown condition also gives 0.
    EXPECT_EQ(ScrIfChk(app, "FON", 60, 0, 0), 0);
    EXPECT_EQ(ScrIfChk(app, "FEQ", 60, 2, 0), 1);
    EXPECT_EQ(ScrIfChk(app, "GGE", 2'000'000, 0, 0), 1);
    EXPECT_EQ(ScrIfChk(app, "WHATEVER", 0, 0, 0), 0);
    set(app, saved::random_range, 6);
    // This check has a side effect, which is what the test is about: it resets the random range.
    ScrIfChk(app, "HEQ", 450, 0, 0);
    EXPECT_EQ(get(app, saved::random_range), 0);
}

TEST_F(Rules, SectionsAreFoundByNumberAndName) {
    show_message("text\n\\E\n\\12\ntwelve\n$door\nname\n\\9999\nany\n");
    const auto text = [&](int at) { return script_text(app, at, 3); };
    EXPECT_EQ(text(chk_scr_msg(app, app.scr_idx, 12)), "twe");
    // There is no section 40, so the search by number falls back to \9999. A search by name has no
    // such fallback and returns -1.
    EXPECT_EQ(text(chk_scr_msg(app, app.scr_idx, 40)), "any");
    EXPECT_EQ(text(chk_scr_msg(app, app.scr_idx, "door")), "nam");
    EXPECT_EQ(chk_scr_msg(app, app.scr_idx, "window"), -1);
    show_message("表12\n\\12\nright\n");  // the second half of 表 is a backslash
    EXPECT_EQ(text(chk_scr_msg(app, app.scr_idx, 12)), "rig");
}

/// The table says: character 2 speaks while flag 60 is off, character 3 always, both only when the
/// player talks to them.
TEST_F(Rules, TablesDefineTalkEvents) {
    load_script("\xff\x04\xed\x02\xfc\x3c\xff\x0d\xed\x03\xfe"s);
    set(app, saved::save_byte(60), 0);
    const auto event_kind = [&](int who) {
        set(app, saved::event_kind_scan_offset, app.scr_idx);
        set(app, saved::event_target, who);
        set(app, saved::event_initiator, 230);
        // The result is the position of the entry's \xff byte, and the byte after it is the kind:
        // 4 for the first entry, 13 for the second.
        const int found = scr_action_chk_sub(app, 0, EventTable::kinds);
        return found < 0 ? 0 : get_byte_code(app, found + 1);
    };
    EXPECT_EQ(event_kind(2), 4);
    EXPECT_EQ(event_kind(3), 13);
    EXPECT_EQ(event_kind(4), 0);
    set(app, saved::save_byte(60), 1);
    EXPECT_EQ(event_kind(2), 0);
}

TEST_F(Rules, CharacterCommandsTakeEffect) {
    constexpr int kSomebody = 4;
    app.gchr_flg[kSomebody] = 1;
    app.gchr_scaleW[kSomebody] = app.gchr_scaleH[kSomebody] = 1;
    run_character_command(app, "SetScale", "4,150,0");
    // Growing from 1 to 150 percent in a single step leaves 0.5 to add.
    EXPECT_FLOAT_EQ(app.gchr_scaleW_add[kSomebody], 0.5f);
    EXPECT_EQ(app.gchr_scaleH_cnt[kSomebody], 1)
        << "a change of size without a duration must apply at once";
    run_character_command(app, "SetColor", "4,0,60,0");
    EXPECT_EQ(app.gchr_color_cnt[kSomebody], 60);
    run_character_command(app, "ICH", "4,32");
    EXPECT_EQ(app.gchr_image_num[kSomebody], 32);
    run_character_command(app, "ICH", "5,32");
    EXPECT_NE(app.gchr_image_num[5], 32) << "an unused character must keep its image";
    set(app, saved::vehicle_state, 1);
    app.gchr_x[app.plyIdx] = 600;
    run_character_command(app, "B_OFF", "1");
    EXPECT_EQ(get(app, saved::vehicle_state), 0);
    EXPECT_EQ(get(app, saved::ship_x), 600);
}

TEST_F(Rules, ACommandUsesUpTheMagicStatueOfTheArea) {
    constexpr int kArea = 40, kOtherArea = 13;
    const int statue = magic_statue_of(kArea);
    ASSERT_GE(statue, 0);
    ASSERT_NE(statue, magic_statue_of(kOtherArea));
    // The encounter map is a single cell that holds `kArea`. The monster group names another area,
    // so the test fails if the command takes the area from there.
    app.map_emy_data_x_ed = app.map_emy_data_y_ed = 1;
    app.map_emy_data[0][0] = kArea;
    set(app, saved::monster_group, kOtherArea);
    run_character_command(app, "SPOT_USE", "");
    for (int i = 0; i < saved::used_up_lure_areas.count; ++i)
        EXPECT_EQ(get(app, saved::used_up_lure_areas[i]), i == statue) << i;
}

TEST_F(Rules, NoMoreThanFiveNoticesAreStored) {
    show_message("a\n\\E\n");
    run_frames();
    EXPECT_TRUE(Scr_lock_chk(app));
    // The message opened above keeps the script locked while six notices are requested.
    for (int i = 0; i < 6; ++i) story_notify_req(app, "title", "text");
    story_notify_ctrl(app);
    EXPECT_EQ(sys.story_notify_cnt, 5) << "no more than five notices may be stored";
}

}  // namespace
