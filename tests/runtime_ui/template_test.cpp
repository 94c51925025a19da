/*
 * Checks how objects are found by path and how XML templates become objects. The mapper tests look
 * up names in an index of the opened screen. The template tests write files, load them through
 * `templates` and read the resulting components or the messages on the error output.
 */
#include <gtest/gtest.h>

#include "runtime/ui/image.h"
#include "runtime/ui/text.h"
#include "runtime_ui/stage.h"

namespace {

using rt::ui::Mapper;

TEST(Mapper, FindsTheFirstObjectWhosePathEndsLikeThat) {
    TemplateStage stage;
    const Mapper screen = stage.open_template(R"(
        <box name="base"><box name="set" hidden="yes"><text name="TEXT1" text="inner"/></box></box>
        <box name="set"><text name="TEXT1" text="outer"/><text name="TEXT1" text="second"/></box>)");
    // Hidden objects are searched too, from the top down, so the text inside `base/set` comes
    // first. A leading `./` only accepts a path that begins directly below the root.
    EXPECT_EQ(screen.get<rt::ui::Text>("set/TEXT1")->text, "inner");
    EXPECT_EQ(screen.get<rt::ui::Text>("./set/TEXT1")->text, "outer");
    EXPECT_EQ(screen.all("set/TEXT1").size(), 3u);
    const Mapper base = screen.child("base");
    EXPECT_EQ(base.get<rt::ui::Text>("TEXT1")->text, "inner");
    EXPECT_EQ(base.find("./TEXT1"), nullptr);
    EXPECT_EQ(base.find("base/set"), nullptr) << "a path shouldn't include the element itself";
    EXPECT_EQ(base.object("nothing/here"), nullptr);
    // Only `object` has left an entry, while the failed `find` calls above haven't. The list is
    // kept at the root of the screen, even for a mapper of a child.
    EXPECT_EQ(screen.root()->get<rt::ui::PathIndex>()->missing,
              std::vector<std::string>{"base > nothing/here"});

    rt::ui::clone_beside(*screen.object("base"));
    EXPECT_EQ(screen.find("base(Clone)"), nullptr)
        << "a new copy shouldn't be found before `rebuild`";
    screen.rebuild_index();
    EXPECT_TRUE(screen.find("base(Clone)"));
}

TEST(Templates, BlocksTakeValuesAndAttributes) {
    TemplateStage stage;
    // `caption` and `w` on the block are defaults for `$caption` and `$w`. `two` replaces the
    // caption, while its `x` isn't a value of the block and so applies to the image itself.
    stage.write_template("blocks/plate", R"(<block caption="none" w="100">
        <image colour="#ff0000" w="$w" h="20"><text name="TEXT1" text="[$caption]"/></image></block>)");
    const Mapper screen = stage.open_template(R"(
        <include block="plate" name="one"/>
        <include block="plate" name="two" x="50" caption="はい"><box name="extra"/></include>)");
    EXPECT_EQ(screen.get<rt::ui::Text>("one/TEXT1")->text, "[none]");
    EXPECT_EQ(screen.get<rt::ui::Text>("two/TEXT1")->text, "[はい]");
    EXPECT_EQ(screen.get<rt::ui::Box>("two")->position.x, 50);
    EXPECT_EQ(screen.get<rt::ui::Box>("two")->size(), rt::Vec2(100, 20));
    EXPECT_TRUE(screen.find("two/extra"));
}

TEST(Templates, AreReadAgainAfterClearingTheCache) {
    TemplateStage stage;
    const auto displayed_text = [&] {
        return Mapper(stage.machine.scene.clone(*stage.templates.find("page")))
            .get<rt::ui::Text>("TEXT1")
            ->text;
    };
    stage.write_template("page", R"(<canvas><text name="TEXT1" text="old"/></canvas>)");
    EXPECT_EQ(displayed_text(), "old");
    stage.write_template("page", R"(<canvas><text name="TEXT1" text="new"/></canvas>)");
    // The file has changed, but `find` still returns the object that was built from the old one.
    EXPECT_EQ(displayed_text(), "old");
    stage.templates.clear_cache();
    EXPECT_EQ(displayed_text(), "new");
}

TEST(Templates, MistakesNameFileAndLine) {
    TemplateStage stage;
    // The lines count from 1 in the file as written, without the canvas that `open_template` would
    // add.
    const std::pair<const char*, const char*> cases[] = {
        {"<box>\n<text size=\"big\"/></box>", ".xml:2: size: \"big\" is no number"},
        {"<box>\n\n<blob/></box>", ".xml:3: there is no element <blob>"},
        {"<box wide=\"3\"/>", ".xml:1: there is no attribute wide"},
        {"<box text=\"a\"/>", ".xml:1: text: this element doesn't support the attribute"},
        {"<box><text>\n</box>", ".xml:2: "},
        {"<scroll content=\"list\"/>", ".xml:1: there is no object list"},
        {"<include block=\"screen\"/>", "missing template: blocks/screen.xml"},
        {"<box name=\"$who\"/>", "there is no value for $who"},
    };
    int number = 0;
    for (const auto& [xml, message] : cases) {
        // Each case is loaded under a new name, so a cached template can't stand in for it.
        const std::string name = "case" + std::to_string(number++);
        stage.write_template(name, xml);
        testing::internal::CaptureStderr();
        EXPECT_EQ(stage.templates.find(name), nullptr) << xml;
        EXPECT_NE(testing::internal::GetCapturedStderr().find(message), std::string::npos) << xml;
    }
}

}  // namespace
