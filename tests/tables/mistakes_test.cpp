/*
 * Checks how the generators turn content files into C++ tables and how they report errors in them.
 * Each test gets its own copy of the real content in a temporary folder, edits a few words there,
 * and runs one or all of the generators on the copy. The first tests make valid but rare edits and
 * look for the expected fragments in the generated code. The parameterized test makes one wrong
 * edit at a time and expects an exception whose message tells the author what to change.
 */
#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <iterator>
#include <stdexcept>

#include "support/paths.h"
#include "tables/tables.h"

namespace tables {
namespace {

namespace fs = std::filesystem;

/// An error that an author may make in a file: the correct text, the wrong text, and the resulting
/// error message.
struct Mistake {
    // `file` is relative to the content folder. `right` must occur in that file, and only its
    // first occurrence is replaced. `message` is a fragment, not the whole text;
    // RarePropertiesReachTheirTables makes valid edits and uses it for the generated code it
    // expects instead.
    const char *file, *right, *wrong, *message;
};

class ContentFiles : public testing::Test {
  protected:
    // Starts by deleting what an earlier process with the same number may have left behind. The
    // generated folder lies inside the content folder, so creating it with its parents creates
    // both, and the copies below have a place to go.
    ContentFiles() {
        fs::remove_all(folders.content);
        fs::create_directories(folders.generated);
        for (const char* part : {"data", "texts", "effects", "maps"})
            fs::copy(fs::path(source_folder() + "/content") / part, folders.content / part,
                     fs::copy_options::recursive);
        // This folder has to exist before the files are copied: fs::copy puts a file into an
        // existing folder under its own name, but would otherwise create a file called `scripts`.
        // Only two files are copied, so the generators run here without the other scripts.
        fs::create_directory(folders.content / "scripts");
        for (const char* file : {"people.txt", "names.txt"})
            fs::copy(fs::path(source_folder() + "/content/scripts") / file,
                     folders.content / "scripts");
    }
    // Also removes the generated files, which lie inside this folder. It runs after a failed
    // assertion too, so the next test starts afresh.
    ~ContentFiles() override { fs::remove_all(folders.content); }

    // Reads the file unchanged, including spaces and line ends. A file that can't be opened gives
    // an empty string, so a generated file that is missing shows up as a failed expectation.
    static std::string read_text(const fs::path& file) {
        std::ifstream in(file);
        return {std::istreambuf_iterator<char>(in), {}};
    }
    void apply_mistake(const Mistake& mistake) const {
        const fs::path file = folders.content / mistake.file;
        std::string text = read_text(file);
        const auto at = text.find(mistake.right);
        // If the real content changes and no longer contains the text, the test fails here and
        // names it, instead of running with an unchanged file.
        ASSERT_NE(at, text.npos) << mistake.right;
        // Both the position and the length count bytes, so Japanese text of several bytes per
        // character is replaced correctly. The new text may be longer, shorter or empty.
        text.replace(at, std::string_view(mistake.right).size(), mistake.wrong);
        // The unnamed stream is closed at the end of this statement, so the whole text is in the
        // file before a generator or the next edit reads it.
        std::ofstream(file) << text;
    }

    // The process number keeps test processes that run at the same time apart. Tests within one
    // process share the name, one after the other. This member must stay above `folders`, which is
    // built from it.
    const fs::path temporary_folder =
        fs::temp_directory_path() / ("tables_" + std::to_string(getpid()));
    // The last path points into the real source tree, which isn't copied.
    const Folders folders{temporary_folder, temporary_folder / "made", source_folder() + "/src"};
};

// Appends a chapter to the help and expects its entry directly after the line marked その他. That
// line is found by its comment; the text from its line end onwards must then begin with the new
// entry, so an entry anywhere else fails.
TEST_F(ContentFiles, HelpAcceptsANewChapter) {
    std::ofstream(folders.content / "texts/help.txt", std::ios::app) << "\n新しい章\n  本文\n";
    write_texts(folders);
    const std::string generated = read_text(folders.generated / "texts.cpp");
    const auto last = generated.find("  // その他\n");
    ASSERT_NE(last, generated.npos);
    EXPECT_TRUE(generated.substr(generated.find('\n', last))
                    .starts_with("\n    {\"本文\"},  // 新しい章\n"));
}

// The three edits replace common words with rarer ones that are still valid. The two for
// monsters.txt add up, because apply_mistake reads the file anew each time. The messages are empty
// because nothing reads them here.
TEST_F(ContentFiles, RareShapesSizesAndConditionsAreSupported) {
    apply_mistake({"data/skills.txt", "power 300 · column", "power 300 · cross", ""});
    apply_mistake({"data/monsters.txt", "einergia 0 · big", "einergia 0 · huge", ""});
    apply_mistake(
        {"data/monsters.txt", "    hp 100%: say", "    2 mirrors and party above 1 HP: say", ""});
    write_skills(folders);
    write_monsters(folders);
    EXPECT_THAT(read_text(folders.generated / "skills.cpp"),
                testing::HasSubstr("0, 14, 1, 22, 300"));
    const std::string monsters = read_text(folders.generated / "monsters.cpp");
    EXPECT_THAT(monsters, testing::HasSubstr(", 2, 140, 138, 0}"));
    // The condition `2 mirrors and party above 1 HP` must produce both of its parts: the number 2
    // goes with the mirrors, and the part after `and` is looked for separately below.
    EXPECT_THAT(monsters, testing::HasSubstr("behaviour::mirrors_at_least, 2, behaviour::speak"));
    EXPECT_THAT(monsters, testing::HasSubstr("behaviour::party_max_hp_above_1"));
}

TEST_F(ContentFiles, RarePropertiesReachTheirTables) {
    // The last text of each entry is the generated code that the edit should lead to. For example,
    // `times 15 · rounds 3` must give `{15, 3, `. The order matters for members.txt: the first
    // edit inserts a line that itself contains `likes 甘い物`, the text that the second one searches
    // for.
    const Mistake words[] = {
        {"data/members.txt", "dislikes よくわからない\n",
         "dislikes よくわからない\n  later 1 50 likes 甘い物\n", "{{1, 50, 6}"},
        {"data/members.txt", "likes 甘い物\n", "likes 甘い物\n  later 4 70 title 先生\n",
         "属性\", \"先生\"}"},
        {"data/quests.txt", "marked 1 when 3 >= 10", "marked 1 when 3 = 10, no flag 560",
         "{1, {{{1024, 3, 10}, {4096, 560, 0}"},
        {"data/quests.txt", "wants 光ゴケ 1", "defeats ポイズンスライム 2 · counted 229",
         "{70, 470, 2, 229, 31, 0, 205}"},
        {"data/missions.txt", "times 15", "times 15 · rounds 3", "{15, 3, "},
        {"data/habitats.txt", "\n  opens place 28", "\n  opens flag 531", "{1, 531, 1}"},
    };
    // All edits are made before the generators run once, so they must also be valid together.
    for (const Mistake& word : words) apply_mistake(word);
    write_all(folders);
    std::string generated;
    // The four files are joined, so a fragment is accepted from whichever of them contains it.
    for (const char* file : {"members.cpp", "quests.cpp", "missions.cpp", "monsters.cpp"})
        generated += read_text(folders.generated / file);
    for (const Mistake& word : words) EXPECT_THAT(generated, testing::HasSubstr(word.message));
}

// Every parameter is a test with its own fixture and so its own fresh copy of the content:
// mistakes can't hide or cause one another.
class Mistakes : public ContentFiles, public testing::WithParamInterface<Mistake> {};

TEST_P(Mistakes, AreReportedWithAFix) {
    apply_mistake(GetParam());
    try {
        // Runs all the generators, since a mistake may only show against other content: `shows
        // fyre-1` in skills.txt is wrong because there is no such file in the effects folder.
        write_all(folders);
        // Reached only if nothing was thrown. An exception of another type isn't caught below, and
        // the test framework reports it as a failure.
        FAIL() << "the mistake should be reported";
    } catch (const std::runtime_error& error) {
        EXPECT_THAT(error.what(), testing::HasSubstr(GetParam().message));
    }
}

// Entries give file, right text, wrong text and message. A line break in the right text ties it to
// the start or end of a line: `\n0 ` can't match inside `10 `. Some messages depend on numbers.
// The longer request has 25 full-width characters, 3 above the limit of 22. Lowering one chance
// from 23 to 22 leaves a sum of 99. `No, never, Yes, Light` splits at its commas into 4 values
// where 3 are needed. When the content itself is edited, the right texts and such numbers may have
// to follow.
INSTANTIATE_TEST_SUITE_P(
    OneAKind, Mistakes,
    testing::Values(
        Mistake{"data/weapons.txt", "  for アルベ", "　　for アルベ",
                "indent this line with spaces"},
        Mistake{"data/weapons.txt", "アルベ · attack", "アルベ ・ attack",
                "separate properties with the narrow"},
        Mistake{"data/weapons.txt", "attack 20", "atack 20",
                "ショートソード: unknown property \"atack\"; did you mean \"attack\"?"},
        Mistake{"data/weapons.txt", "66 ショートソード", "387 ショートソード",
                "weapons have the numbers 66 to 196, not 387; no number is free"},
        Mistake{"data/weapons.txt", "67 シルバーソード", "82 シルバーソード",
                "replace one of the spare entries (予備) 82, 105"},
        Mistake{"data/monsters.txt", "102 エナジスピリット", "999 新顔\n\n102 エナジスピリット",
                "instead of 999"},
        Mistake{"data/monsters.txt", "look wisp 0", "look whisp 0", "did you mean \"wisp\"?"},
        Mistake{"data/groups.txt", "\n1 ルント村周辺", "\n0 ルント村周辺",
                "already used or out of range; 1 is free for random groups"},
        Mistake{"data/shops.txt", "sells ヒールドロップ,", "sells ショートソード,",
                "weapons and armour need a separate shop"},
        Mistake{"data/skills.txt", "code atk-buff", "code atk-buf", "did you mean \"atk-buff\"?"},
        Mistake{"data/skills.txt", "code atk-buff", "code isolation",
                "only monsters can use \"isolation\""},
        Mistake{"data/skills.txt", "power 300 · column", "power 300 · column · cross",
                "バーンブラスト: can't be both \"column\" and \"cross\""},
        Mistake{"data/skills.txt", "shows fire-1", "shows fyre-1",
                "no content/effects/fyre-1.effect"},
        Mistake{"data/quests.txt", "pays エリクサー 1", "pays エリクサ 1",
                "did you mean \"エリクサー\"?"},
        Mistake{"data/quests.txt", "done value 129 >= 4", "done value 129 > 3",
                "\"value 129 > 3\" should read \"value N >= N\""},
        Mistake{"data/quests.txt", "asks おばあさんとの思い出の詰まったコインを",
                "asks おばあさんとの思い出がいくつも詰まった銀のコインを",
                "exceeds the limit of 22 full-width characters by 3"},
        Mistake{"data/quests.txt", "noticed 206", "noticed 205",
                "\"noticed 205\" is already used by \"資材調達担当者の依頼\""},
        Mistake{"data/story.txt", "begins 4=80", "begins 12=80", "must also contain \"4=…\""},
        Mistake{"data/shops.txt", "sells as リン村の道具屋", "sells as リン村",
                "there is no shop \"リン村\""},
        Mistake{"data/shops.txt",
                "  sells as リン村の道具屋\n\n7 スモールタウンの道具屋\n  sells as リン村の道具屋",
                "  sells as スモールタウンの道具屋\n\n7 スモールタウンの道具屋\n"
                "  sells as カシュナの町の道具屋",
                "leads back to this shop in a circle"},
        Mistake{"data/shops.txt", "sells ヒールドロップ,",
                "sells ヒールドロップ +1 for 5 more once 4,",
                "only weapons and armour can have \"+N for N more once N\""},
        Mistake{"data/shops.txt", "once 1,", "once 0,", "needs a different number after \"once\""},
        Mistake{"data/shops.txt", "most 1 once 4822", "most 1 once 4",
                "the number after \"once\" must be 4822 or 4823"},
        Mistake{"data/prizes.txt", "chance 23", "chance 22", "must add up to 100, not 99"},
        Mistake{"data/prizes.txt", "panel 7", "panel 6",
                "eight panels, 0 to 7, needs exactly one prize"},
        Mistake{"data/prizes.txt", "54 ベニテング", "55 ベニテング",
                "the number of \"55 ベニテング"},
        Mistake{"data/prizes.txt", "strength 30", "strenght 30", "did you mean \"strength\"?"},
        Mistake{"data/monsters.txt", "吸引\n", "吸引, 吸引\n", "lists more than five skills"},
        Mistake{"data/monsters.txt", "ＥＰマキナ\n", "ＥＰマキナ, ＥＰマキナ\n",
                "lists more than three items"},
        Mistake{"data/monsters.txt", "    hp 100%: say", "    hp 100% and turn 5: say",
                "\"turn 5\" after \"and\"; expected one of: ailing, even turn"},
        Mistake{"data/monsters.txt", "    hp 100%: say", "    at least 2 left: say",
                "the condition \"at least 2 left\" works only with actions"},
        Mistake{"data/monsters.txt", "    else: attack\n", "    else: attack\n    turn 2: flee\n",
                "\"turn 2: flee\" would never happen: put it above \"else\""},
        Mistake{"data/monsters.txt", "    hp 100%: say", "    turn 0: say",
                "\"turn 0\" is never true: numbers start at 1"},
        Mistake{"data/monsters.txt", "hp 25%: more-turns · once", "hp 25%: more-turns",
                "needs \" · once\" at its end"},
        Mistake{"data/monsters.txt", "hp 25%: more-turns", "hp 25%: more-turns 3",
                "unexpected \"3\" after \"more-turns\""},
        Mistake{"data/areas.txt", "53 忘却の研究室", "57 忘却の研究室", "must be 0 to 56, not 57"},
        Mistake{"data/formations.txt", "\n0 ", "\n21 新しい陣形\n\n0 ", "room for only 21 entries"},
        Mistake{"data/missions.txt", "\n0 ", "\n40 新しい課題\n\n0 ", "room for only 40 entries"},
        Mistake{"data/battle_pass.txt", "\n1 100", "\n101 10100\n1 100",
                "room for only 100 entries"},
        Mistake{"data/battle_pass.txt", "\n1 100", "\n1 150", "write 100 instead of 150"},
        Mistake{"data/groups.txt", "    ジグ「足", "    ジーグ「足",
                "must begin with the name of a monster"},
        Mistake{"data/areas.txt", "21 ルントの洞窟", "21 ルント洞窟",
                "did you mean \"ルントの洞窟\"?"},
        Mistake{"texts/advice.txt", "タミー：やったー", "タミ：やったー",
                "must begin with タミー："},
        Mistake{"texts/advice.txt", "やったー！", "やったー · ", "unknown property"},
        Mistake{"data/weapons.txt", "66 ショートソード", "66 ショートソード, 改",
                "write a comma inside a name as ，"},
        Mistake{"texts/menus.txt", "GDAT ask_str", "ask_str", "menus.txt:5"},
        Mistake{"texts/messages/shops.txt", "worn_by  ", "is_favourite  ",
                "the name is_favourite is already used"},
        Mistake{"texts/messages/shops.txt", "worn_by  {0}が身につけています。", "worn_by",
                "worn_by has no text"},
        Mistake{"texts/messages/shops.txt", "worn_by  {0}", "worn_by  {1}",
                "the placeholders of worn_by must be numbered {0}"},
        Mistake{"texts/messages/shops.txt", "worn_by  {0}が", "worn_by  誰かが",
                "write {0} in the text of worn_by"},
        Mistake{"texts/messages/shops.txt", "worn_by  {0}", "worn_by  {0}{1}",
                "remove {1} from the text of worn_by"},
        Mistake{"texts/options.txt", "values 表示しない, 表示する, 軽量",
                "values No, never, Yes, Light",
                "needs 3 values, not 4; write a comma inside a value as ，"},
        Mistake{"texts/dialogs.txt", "answers いいえ, はい", "answers No, thanks, Yes, please",
                "write a comma inside an answer as ，"},
        Mistake{"data/members.txt", "1 タミー", "1 Tammy",
                "write \"タミー · shown Tammy\" in content/scripts/people.txt"},
        Mistake{"scripts/people.txt", "タミー · portrait", "Tammy · portrait",
                "write \"タミー · shown Tammy\""},
        Mistake{"texts/messages/shops.txt", "worn_by  ", "",
                "must begin with the name of the sentence"},
        Mistake{"maps/m0_map00.map", "map 1 セレナ村", "map 2 セレナ村", "use 1 instead of 2"},
        Mistake{"maps/m0_map00.map", "music village", "music vilage", "did you mean \"village\"?"},
        Mistake{"maps/m0_map00.map", "marked village", "marked city", "there is no \"city\""},
        Mistake{"maps/m0_map00.map", "box 1 at", "box 12 at", "use 1 instead of 2"},
        Mistake{"maps/m0_map00.map", "ヒールドロップ 3", "ヒールドロプ 3",
                "did you mean \"ヒールドロップ\"?"},
        Mistake{"maps/m0_map02.map", "\nbox 0",
                "\nbox 14 at 1 1 空\nbox 15 at 1 1 空\nbox 16 at 1 1 空\nbox 0",
                "no room for another box"}));

}  // namespace
}  // namespace tables
