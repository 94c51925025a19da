/*
 * Checks the parts of the interface framework that decide where the focus and the selection go,
 * along with some small helpers. The link tests join bare widgets through InputFocus and then read
 * each widget's Move, either as a neighbour or as the result of a key press. The list tests call a
 * plain function that maps a selection and a move to a new selection and window. The rest covers
 * number formats, scroll positions, packed phases and the order of tabs. Apart from the widgets of
 * the link fixture, the tests share no state.
 */
#include <gmock/gmock.h>

#include "ui/framework/common.h"
#include "ui/framework/focus_auto.h"
#include "ui/framework/focus_links.h"
#include "ui/framework/item_phase.h"
#include "ui/framework/scroll_list.h"
#include "ui/screen_stage.h"

namespace {

using namespace seirinki::XdGUI;
using testing::ElementsAre;
using Dir = ESelectableDir;

// A widget without an object on the screen. The link tests use just its Move member, so a null
// root is enough.
struct Widget : ISelectable {
    rt::Object* Root() const override { return nullptr; }
};

struct FocusLinks : testing::Test {
    std::vector<std::unique_ptr<Widget>> widgets;

    // The fixture owns the widgets, and the result refers to them. It covers the whole vector, so
    // a second call in one test would return the earlier widgets too.
    InputFocus::Widgets make_widgets(int count) {
        for (int i = 0; i < count; ++i) widgets.push_back(std::make_unique<Widget>());
        return InputFocus::widgets_of(widgets);
    }
    /// Returns the number of each widget's neighbour, or −1 for none.
    std::vector<int> neighbours(Dir dir) const {
        std::vector<int> numbers;
        for (const auto& widget : widgets) {
            // Neighbours are matched by address. A widget without a neighbour has a null pointer
            // there, which matches none of the widgets and so gives −1.
            const auto found = std::ranges::find_if(
                widgets, [&](const auto& other) { return other.get() == widget->Move.to(dir); });
            numbers.push_back(found == widgets.end() ? -1
                                                     : static_cast<int>(found - widgets.begin()));
        }
        return numbers;
    }
};

TEST_F(FocusLinks, JoinRowsAndTheirEnds) {
    const auto row = make_widgets(3);
    // In this call each widget has the one before it on its left, and widget 0 has none. The next
    // call leaves out the third argument: the order then runs the other way and the ends are
    // joined, so widget 0 has 1 on its left and 2 on its right.
    InputFocus::ButtonKeyConnectLR(row, false, true);
    EXPECT_THAT(neighbours(Dir::Left), ElementsAre(-1, 0, 1));
    InputFocus::ButtonKeyConnectLR(row, true);
    EXPECT_THAT(neighbours(Dir::Left), ElementsAre(1, 2, 0));
    EXPECT_THAT(neighbours(Dir::Right), ElementsAre(2, 0, 1));
}

TEST_F(FocusLinks, JoinWholeRowsOfAGrid) {
    const auto grid = make_widgets(7);
    // Seven widgets in rows of three make two whole rows, 0 to 2 and 3 to 5. Up from widget 0
    // wraps round to 3, while widget 6 belongs to no whole row and gets no neighbour. To the
    // right, the rows end without wrapping.
    InputFocus::ButtonKeyConnectAll(grid, 3, true);
    EXPECT_THAT(neighbours(Dir::Up), ElementsAre(3, 4, 5, 0, 1, 2, -1));
    EXPECT_THAT(neighbours(Dir::Right), ElementsAre(1, 2, -1, 4, 5, -1, -1));
    // Here the numbers run down the columns, so widget 0 has widget 3 on its right instead of 1.
    // The links of the earlier call remain where this one sets nothing.
    InputFocus::ButtonKeyConnectAllY(grid, 3, true);
    EXPECT_THAT(neighbours(Dir::Right), ElementsAre(3, 4, 5, 4, 5, -1, -1))
        << "widgets 3 to 5 are the last column, so their right neighbours should stay as they were";
}

TEST_F(FocusLinks, FollowATable) {
    const auto list = make_widgets(2);
    InputFocus::ButtonKeyConnect(list, {{1, 0, 1, 1}, {0, 1, 0, 99}});
    EXPECT_THAT(neighbours(Dir::Up), ElementsAre(1, 0));
    EXPECT_THAT(neighbours(Dir::Right), ElementsAre(1, -1))
        << "there is no widget 99, so the second one should have no neighbour";
    // Removing the vertical links must leave the horizontal ones from the table alone.
    InputFocus::ButtonKeyDeleteUD(list);
    EXPECT_THAT(neighbours(Dir::Up), ElementsAre(-1, -1));
    EXPECT_THAT(neighbours(Dir::Left), ElementsAre(1, 0));
}

TEST_F(FocusLinks, ForgetWidgetsThatAreGone) {
    const auto row = make_widgets(2);
    InputFocus::ButtonKeyConnectLR(row);
    // The fixture owns the widget, so this destroys it. The link must then read as null and not as
    // the old address.
    widgets.pop_back();
    EXPECT_EQ(widgets[0]->Move.to(Dir::Right), nullptr);
}

/// The results of the arrow keys on a widget. Each text contains what the action has written, and
/// then "+" if the focus moves on or "-" if it doesn't.
struct KeyResults {
    std::string left, right, up, down;
};

TEST_F(FocusLinks, KeysCanDoMoreThanMove) {
    std::string ran;
    // Makes an action that appends its name to the shared text. The name is copied into the
    // action, while the text is held by reference and so has to outlive it.
    const auto act = [&](std::string name) { return [&ran, name] { ran += name; }; };
    const InputFocus::Action any = act("!");
    const InputFocus::IndexAction index = [&](int place) { ran += std::to_string(place); };
    // The comma operator returns the flag after the letter has been written. Right therefore gives
    // "r" and lets the focus move on, and left gives "l" and holds it.
    const auto check = [&](bool right) { return ran += right ? 'r' : 'l', right; };
    // Each case pairs a function that installs key actions with the expected results for the
    // second widget. An action with an index receives that widget's place, hence "1+". Actions
    // without an index hold the focus unless a flag lets it move on.
    const std::pair<std::function<void(const InputFocus::Widgets&)>, KeyResults> kCases[] = {
        {[&](auto& w) { InputFocus::ButtonKeyActionL(*w[1], any); },
         {.left = "!-", .right = "+", .up = "+", .down = "+"}},
        {[&](auto& w) { InputFocus::ButtonKeyActionR(*w[1], any); },
         {.left = "+", .right = "!-", .up = "+", .down = "+"}},
        {[&](auto& w) { InputFocus::ButtonKeyActionLR(w, any); },
         {.left = "!-", .right = "!-", .up = "+", .down = "+"}},
        {[&](auto& w) { InputFocus::ButtonKeyFuncDirLR(w, any); },
         {.left = "!-", .right = "!-", .up = "+", .down = "+"}},
        {[&](auto& w) { InputFocus::ButtonKeyFuncDirUD(w, any); },
         {.left = "+", .right = "+", .up = "!-", .down = "!-"}},
        {[&](auto& w) { InputFocus::ButtonKeyFuncDirLR(w, index); },
         {.left = "1+", .right = "1+", .up = "+", .down = "+"}},
        {[&](auto& w) { InputFocus::ButtonKeyFuncDirUD(w, index); },
         {.left = "+", .right = "+", .up = "1+", .down = "1+"}},
        {[&](auto& w) { InputFocus::ButtonKeyFuncDirUD(w, act("u"), act("d"), true); },
         {.left = "+", .right = "+", .up = "u+", .down = "d+"}},
        {[&](auto& w) {
             // The first flag belongs to up and down and the second to right: up gives "u+", but
             // right gives "r-".
             InputFocus::ButtonKeyFuncDirUDR(w, act("u"), act("d"), act("r"), true, false);
         },
         {.left = "+", .right = "r-", .up = "u+", .down = "d+"}},
        {[&](auto& w) { InputFocus::ButtonKeyFuncDirChkLR(w, check); },
         {.left = "l-", .right = "r+", .up = "+", .down = "+"}},
    };
    const auto pair = make_widgets(2);
    for (const auto& [install, expected] : kCases) {
        // All cases use the same two widgets, so an installation must also undo the one before it.
        // The second case, for example, expects left to be a plain move again.
        install(pair);
        const auto press = [&](Dir dir) {
            // The text is cleared before each key, so that a result shows what this one press has
            // run.
            ran.clear();
            const bool goes_on = pair[1]->Move.FuncDir(dir);
            return ran + (goes_on ? "+" : "-");
        };
        EXPECT_EQ(press(Dir::Left), expected.left);
        EXPECT_EQ(press(Dir::Right), expected.right);
        EXPECT_EQ(press(Dir::Up), expected.up);
        EXPECT_EQ(press(Dir::Down), expected.down);
    }
}

TEST(SearchAngle, PrefersWhatLiesAhead) {
    // The straight distance to (100, 30) is about 104.4, and to (70, 60) about 92.2. The first
    // counts as 75 because it lies nearly straight ahead, so it wins although it is farther away.
    const auto ahead = InputFocus::SearchAngle({0, 0}, {100, 30});
    const auto beside = InputFocus::SearchAngle({0, 0}, {70, 60});
    EXPECT_EQ(ahead.direction, InputFocus::Bearing::right);
    EXPECT_EQ(beside.direction, InputFocus::Bearing::right);
    EXPECT_NEAR(ahead.distance, 75, 0.1);
    EXPECT_NEAR(beside.distance, 92.2, 0.1);
    EXPECT_EQ(InputFocus::SearchAngle({0, 0}, {0, 10}).direction, InputFocus::Bearing::down)
        << "y should increase downwards";
}

/// Moves the selection in a list of 100 rows, of which 10 are in view. All rows can be selected
/// unless `enabled` excludes them.
ListSelection move_selection(int selected, int window, int move,
                             std::function<bool(int)> enabled = {}, bool is_key_repeating = false) {
    // With ten of 100 rows in view, a window starting at w shows rows w to w + 9, and the last
    // full window starts at 90.
    return selection_after_move({.first_visible = window,
                                 .selected = selected,
                                 .rows = 100,
                                 .visible_rows = 10,
                                 .first_selectable = 0,
                                 .last_selectable = 99,
                                 .can_select = std::move(enabled),
                                 .is_key_repeating = is_key_repeating},
                                move);
}

TEST(ListKeys, StepPageWrapAndPassOver) {
    const auto is = [](int selected, int window) {
        return testing::AllOf(testing::Field(&ListSelection::selected, selected),
                              testing::Field(&ListSelection::first_visible, window));
    };
    EXPECT_THAT(move_selection(3, 0, 1), is(4, 0));
    // Row 9 is the last in view, so the window follows by one row. At the top edge, the next case
    // does the same in the other direction.
    EXPECT_THAT(move_selection(9, 0, 1), is(10, 1));
    EXPECT_THAT(move_selection(20, 20, -1), is(19, 19));
    // A page moves the selection and the window together: row 12 is nine rows below the window's
    // start, and so is row 22. In the next case 95 + 10 is past the end, so the selection stops at
    // 99 and the window stays at 90.
    EXPECT_THAT(move_selection(12, 3, 10), is(22, 13));
    EXPECT_THAT(move_selection(95, 90, 10), is(99, 90));
    // A single step beyond either end wraps round, and the window jumps with it.
    EXPECT_THAT(move_selection(0, 0, -1), is(99, 90));
    EXPECT_THAT(move_selection(99, 90, 1), is(0, 0));
    EXPECT_THAT(move_selection(99, 90, 1, {}, true), is(99, 90))
        << "a held key should stop at the end";
    EXPECT_THAT(move_selection(0, 0, -1, {}, true), is(0, 0));
    EXPECT_THAT(move_selection(99, 40, 1), is(99, 40))
        << "the selected row is out of view, so the selection should stay";
    // Row 99 is odd but allowed, so that a step from 98 has somewhere to go. From row 4, the step
    // passes over 5 and ends on 6.
    const auto even = [](int row) { return row % 2 == 0 || row == 99; };
    EXPECT_THAT(move_selection(4, 0, 1, even), is(6, 0));
    EXPECT_THAT(move_selection(98, 90, 1, even), is(99, 90));
}

TEST(Common, MovementsAndNumbers) {
    EXPECT_FLOAT_EQ(Common::BezieCursorMoveGet(4, 0), 0);
    // The movement goes out to its full size at half time and is back at zero by the end. A time
    // beyond the end also gives zero.
    EXPECT_FLOAT_EQ(Common::BezieCursorMoveGet(4, 0.5), 4);
    EXPECT_FLOAT_EQ(Common::BezieCursorMoveGet(4, 1.05), 0);
    EXPECT_FLOAT_EQ(Common::GetPingPongValue(10, 0, 2, 1), 10);
    EXPECT_EQ(Common::GetLargeNumber(-12), "－１２");
    // The second argument is the least number of digits, filled up with full-width zeros.
    EXPECT_EQ(Common::GetLargeNumber(5, 3), "００５");
    const int items[] = {7, 8, 9, 10, 11, 12, 13, 14, 15, 16};
    // The value 15 is at index 8 of ten. With four rows in view the last window starts at 6, so
    // the position stops there. A value that isn't in the list selects index 0.
    EXPECT_EQ(Common::CalcScrollSelected(items, 15, 4).selected, 8);
    EXPECT_EQ(Common::CalcScrollSelected(items, 15, 4).scrollPos, 6);
    EXPECT_EQ(Common::CalcScrollSelected(items, 99, 4).selected, 0);
}

TEST(Phases, CanBePackedIntoOneNumber) {
    for (const ItemPhase& phase :
         {ItemPhase{0, EItemView::Battle, 120, 2}, ItemPhase{7, EItemView::Gatya}}) {
        // Packing and unpacking must give back all fields, including a negative number and one
        // such as 299 that doesn't fit into eight bits.
        EXPECT_EQ(DecomposeItemPhase(ComposePhase(phase)), phase);
    }
    for (const SkillPhase& phase : {SkillPhase{3, 6, -1, true}, SkillPhase{5, 0, 299, false}}) {
        EXPECT_EQ(DecomposeSkillPhase(ComposePhase(phase)), phase);
    }
}

TEST(Tabs, OfGoodsComeInAFixedOrder) {
    using seirinki::ItemGroup;
    // The goods are listed with the weapon first, yet the tab for supplies comes first in the
    // result: the order doesn't depend on the input.
    const std::vector goods{ItemGroup::weapon, ItemGroup::consumable, ItemGroup::key_item};
    EXPECT_THAT(Tab::tabs_for_items(goods, 5, 0),
                ElementsAre(ETabType::Supplies, ETabType::Weapon, ETabType::Valuables));
    constexpr int kGuild = 999;
    // With this number, the same three goods share a single tab.
    EXPECT_THAT(Tab::tabs_for_items(goods, kGuild, 0), ElementsAre(ETabType::ShopGuildItem));
}

}  // namespace
