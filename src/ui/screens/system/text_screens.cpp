/*
 * Contains the screens that consist mainly of text: the help topics, the text of a topic, the play
 * record, the licences and the log. Most of them give a list a number of rows and a function that
 * fills a row by its index. The help screens also share `app.help_idx`, which holds the topic last
 * focused or opened: the topic grid restores its focus from it, and the text screen releases the
 * images of that topic when it closes.
 */
#include "ui/screens/system/text_screens.h"

#include <algorithm>
#include <utility>

#include "common/counted_actions.h"
#include "data/texts/notices.h"
#include "messages/system.h"
#include "script/history.h"
#include "state/game_system.h"
#include "state/save_layout.h"
#include "ui/data/help_charts.h"
#include "ui/data/help_pages.h"
#include "ui/data/play_record.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_data.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/common_elements.h"
#include "ui/framework/focus_links.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/layout.h"
#include "ui/framework/soft_button.h"
#include "ui/framework/sound.h"
#include "ui/screens/page_table.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

namespace Help = Info::Help;

// Help

namespace {

constexpr int kTopicColumns = 2;

/// Links the topics for the arrow keys.
void link_topics(const InputFocus::Widgets& topics) {
    constexpr bool kStopsAtEnds = true;  // left leads from the first column to the tabs
    InputFocus::ButtonKeyConnectAll(topics, kTopicColumns, kStopsAtEnds);
    // `ButtonKeyConnectAll` doesn't link a last row with only one topic, so link the left column
    // separately.
    InputFocus::Widgets left;
    // Takes every second topic, so five topics give 0, 2 and 4, and the single topic in the last
    // row can be reached with up and down.
    for (std::size_t i = 0; i < topics.size(); i += kTopicColumns) left.push_back(topics[i]);
    InputFocus::ButtonKeyConnectUD(left);
}

}  // namespace

void HelpBase_Controller::Initialize() {
    constexpr int kRows = 5;
    auto& grid = *screen().get<rt::ui::Arrangement>("help");
    // Adding 1 rounds an odd number up, so 11 topics need 6 rows. The height of a cell then
    // shrinks so that the rows with their spacing fill the same room: a cell of 50 with a spacing
    // of 10 becomes 60 * 5 / 6 - 10 = 40. Up to ten topics leave it unchanged.
    const int rows = std::max(kRows, (Help::HelpMax() + 1) / kTopicColumns);
    // The template has room for `kRows` rows. If there are more, they share this room.
    grid.cell.y =
        (grid.cell.y + grid.spacing.y) * kRows / static_cast<float>(rows) - grid.spacing.y;
    for (rt::Object* copy : Layout::make_copies(screen(), "select_data", Help::HelpMax())) {
        // Equals the index of the button that is added next, so ids can index `topics_` and the
        // help data.
        const int topic = static_cast<int>(topics_.size());
        topics_.push_back(std::make_unique<UiButton>(app, *copy, topic));
        topics_.back()->SetText(Help::HelpName(topic));
        topics_.back()->SetOnClickListener([this](int id) { open_topic(id); });
    }
}

void HelpBase_Controller::Setup() {
    count_action(app, CountedAction::read_help);
    // The title can request the page of a topic.
    opens_topic_first_ = is_direct_help_index(app.help_idx);
    // Turns the special value into an ordinary topic number. This must come before the focus is
    // set, where `help_idx` is used as an index of the buttons.
    if (opens_topic_first_) app.help_idx = direct_help_topic(app.help_idx);
    const auto buttons = InputFocus::widgets_of(topics_);
    // Remembers the topic whenever the focus moves, so the cursor can return to it.
    InputFocus::SetFocusAdd(app, Layer, buttons,
                            [this](int topic) { app.help_idx = static_cast<std::int8_t>(topic); });
    link_topics(buttons);
    const bool uses_keys = Bridge::IsKeyInput(app);
    InputFocus::FocusSet(app, buttons[app.help_idx], uses_keys);
    const auto show_cursor = [this](bool on) {
        // Marks at most one topic, and none while `on` is false. It reads `help_idx` at the time
        // of the call, so it follows later changes of the focus.
        for (const auto& topic : topics_) topic->SetSelected(on && topic->Id == app.help_idx);
    };
    InputFocus::SetTabChageData(app, Layer, Bridge::GetLayerTabMax(app, tab_layer(Layer)),
                                while_alive(this, show_cursor));
    const bool in_menu = Bridge::IsContainPrefab(app, EPrefab::Menu00_TOP);
    // The chart is left out if a topic is about to open over this screen.
    if (in_menu && !opens_topic_first_)
        Info::Chart::ChartDrawChk(app, Layer, Info::Chart::CHART_HELP);
}

void HelpBase_Controller::Run() {
    for (const auto& topic : topics_) topic->Run();
    if (!opens_topic_first_) return;
    // Cleared before the page opens, so that the next `Run` doesn't open it again.
    opens_topic_first_ = false;
    open_page(app, Page::help_topic, app.help_idx);
}

void HelpBase_Controller::open_topic(int topic) {
    Bridge::Sound::PlaySe(app, ESound::OK);
    // A tap may open a topic that wasn't focused, so the number is stored here too.
    // `HelpInfo_Controller::DestroyEnd` depends on it.
    app.help_idx = static_cast<std::int8_t>(topic);
    for (const auto& each : topics_) each->SetSelected(each->Id == topic);
    open_page(app, Page::help_topic, topic);
}

/// Markers in help texts. `kHeadingMark` is on both sides of the heading of a chapter. A line that
/// starts with `kEmptyLineMark` is shown as an empty line.
constexpr std::string_view kHeadingMark = "■■■", kEmptyLineMark = "----";

namespace {

bool is_heading(const Help::Line& line) { return line.text.starts_with(kHeadingMark); }

/// Returns the text of a line without the markers.
std::string text_without_marks(const Help::Line& line) {
    if (line.text.starts_with(kEmptyLineMark)) return "";
    if (!is_heading(line)) return line.text;
    // Cuts the mark from both ends, so "■■■魔法■■■" becomes "魔法". The sizes are in bytes, which is
    // why the size of the mark is used and not its three characters.
    return line.text.substr(kHeadingMark.size(), line.text.size() - 2 * kHeadingMark.size());
}

// Sets every property, including the defaults for plain lines, so that a row which showed a
// heading or an image before keeps nothing of it.
void show_help_line(UiElementsBaseList& row, const Help::Line& line) {
    rt::ui::Text& text = *row.GetText("TEXT1");
    text.text = text_without_marks(line);
    text.colour = line.colour ? Layout::Int2Color(*line.colour) : rt::Colour();
    text.align_x = line.is_centred ? rt::AlignX::centre : rt::AlignX::left;
    rt::ui::box_of(text.object()).position.x = static_cast<float>(line.offset);
    row.GetObj("band")->set_active(is_heading(line));
    rt::ui::Image& image = *row.GetImage("image1");
    image.sprite = line.image;
    image.object().set_active(line.image != nullptr);
}

}  // namespace

void HelpInfo_Controller::Initialize() {
    const int topic = requested_index();
    UtilityUI::SetTitleText(screen(), "説　明");
    // Collects the line numbers of the headings in ascending order, which `change_chapter` relies
    // on. This has to happen before the buttons are added, because they are hidden if there are
    // fewer than two chapters.
    for (int i = 0; i < Help::GetHelpLines(topic); ++i)
        if (is_heading(Help::GetHelpTextData(app, topic, i))) chapters_.push_back(i);
    list_.show(Help::GetHelpLines(topic), [this, topic](UiElementsBaseList& row, int i) {
        show_help_line(row, Help::GetHelpTextData(app, topic, i));
    });
    const auto button = [&](const char* name, int key, int direction) {
        // The callback copies `direction`, since it runs long after this helper has returned.
        add_button(name, "", key, [this, direction] {
            change_chapter(direction);
        }).Hide(chapters_.size() < 2);
    };
    button("previous_chapter", InputFocus::SPECIAL_KEY_L, -1);
    button("next_chapter", InputFocus::SPECIAL_KEY_R, 1);
}

/// Scrolls to the previous or to the next chapter.
void HelpInfo_Controller::change_chapter(int direction) {
    constexpr int kNearRows = 2;  // a chapter that starts this close is the one being read
    const int first_row = list_.first_visible_row();
    std::vector<int> first_rows;
    for (const int heading : chapters_)
        first_rows.push_back(std::max(0, heading - 1));   // with the line above the heading
    if (direction < 0) std::ranges::reverse(first_rows);  // search from the nearest chapter
    const auto chapter = std::ranges::find_if(first_rows, [&](int row) {
        return direction < 0 ? row < first_row : row > first_row + kNearRows;
    });
    // Before the first or after the last chapter, the key does nothing and makes no sound.
    if (chapter == first_rows.end()) return;
    Bridge::Sound::PlaySe(app, ESound::Select);
    list_.scroll_to(*chapter);
}

// Uses `help_idx` and not the requested index. Both are the same topic because the help screen
// stores the number before it opens this page.
void HelpInfo_Controller::DestroyEnd() { Help::HelpImageRelease(app, app.help_idx); }

// Play record and licences

namespace {

/// A value of the play record that counts for an achievement, and where the stars earned so far are
/// stored.
struct Achievement {
    // Index of the row in the list of the play record, counted from 0. If rows are inserted or
    // moved there, these numbers must follow.
    int row;
    SavedValue stars;
};
constexpr Achievement kAchievements[] = {{0, saved::walking_tier},
                                         {4, saved::combo_tier},
                                         {6, saved::damage_tier},
                                         {8, saved::boxes_tier},
                                         {9, saved::weapon_tier}};

/// Returns the stars of a value, such as "★★☆"; empty if the value doesn't count for an
/// achievement.
std::string stars_of(const GameLib& app, int row) {
    constexpr int kMaxStars = 3;
    const auto* achievement = std::ranges::find(kAchievements, row, &Achievement::row);
    if (achievement == std::end(kAchievements)) return "";
    std::string text;
    // Two stored stars give "★★☆" and none gives "☆☆☆". The text always has three characters, even
    // if the stored number is higher.
    for (int star = 0; star < kMaxStars; ++star)
        text += star < get(app, achievement->stars) ? "★" : "☆";
    return text;
}

}  // namespace

void Menu08_Info_Controller::Initialize() {
    std::vector<std::string> names = GetRecordName(), values = GetRecordNum(app);
    // Names and values are matched by index, so each added name needs its value at the same
    // position.
    names.push_back("鍛えた武器の最高強化値");
    values.push_back(std::to_string(get(app, saved::max_weapon_level)));
    list_.show(static_cast<int>(names.size()),
               [this, names, values](UiElementsBaseList& row, int i) {
                   row.GetText("TEXT1")->text = names[i];
                   row.GetText("TEXT2")->text = values[i];
                   row.GetText("stars")->text = stars_of(app, i);
               });
    add_button("roll_sc_button", "スタッフロール", InputFocus::SPECIAL_KEY_X, [this] {
        Bridge::Sound::PlaySe(app, ESound::OK);
        Bridge::ask_question(
            app, this, {.text = message::watch_the_roll, .is_harmless = true}, [this] {
                Bridge::SetGuiCommand(app, GCOM::GUICOM_TITLE_RET, {kPhaseStaffRollReplay});
            });
    }).Hide(!get(app, saved::game_cleared));
}

void Kenri_Controller::Initialize() {
    list_.show(GDAT::FontLicensesStr.size(), [](UiElementsBaseList& row, int i) {
        row.GetText("TEXT1")->text = GDAT::FontLicensesStr[i];
    });
}

// The log

void Menu08_Rireki_Controller::Initialize() {
    constexpr int kSpeakerColour = 0x5fdc8c;
    // The rows end at `count - 1`, so `count` lies just past the newest entry.
    const int count = app.scr_keep_msg_idx, first_row = count;  // shows the end of the log
    list_.empty_text = message::nothing_was_said;
    list_.empty_hint = message::what_was_said_stays;
    list_.show(
        count,
        [this](UiElementsBaseList& row, int i) {
            // Names and messages are separate entries of the same log. An entry marked as a name
            // gets the dot and its own colour, and the others keep the default colour.
            const bool is_speaker_name = app.scr_keep_name_idx[i] == kLogName;
            rt::ui::Text& text = *row.GetText("TEXT1");
            text.text = (is_speaker_name ? "●" : "") + app.scr_keep_msg[i];
            text.colour = is_speaker_name ? Layout::Int2Color(kSpeakerColour) : rt::Colour();
        },
        0, first_row);
}

void Menu08_Rireki_Controller::Setup() {
    TextListScreen::Setup();
    Bridge::BackBtn::Init(app);
}

bool Menu08_Rireki_Controller::Back() {
    // Only a log opened from a message is closed here; otherwise false leaves the key to the
    // caller.
    if (Bridge::GetPhase(app, Layer) != kLogOpenedFromMessage) return false;
    Bridge::Sound::PlaySe(app, ESound::Cancel);
    const bool is_only_screen = Layer == 0;
    // Above another screen, just this layer ends and the screen below stays. On layer 0 nothing
    // lies below, so the whole interface ends with a fade.
    if (!is_only_screen) {
        Bridge::XdGUIEndLayer(app, Layer);
    } else {
        Bridge::XdGUIEnd(app, ETransition::FadeLayer);
    }
    return true;
}

namespace {

const Screen<HelpBase_Controller> kHelpBase{"HelpBase"};
const Screen<HelpInfo_Controller> kHelpInfo{"HelpInfo"};
const Screen<Menu08_Info_Controller> kMenu08Info{"Menu08_Info"};
const Screen<Kenri_Controller> kKenri{"Kenri"};
const Screen<Menu08_Rireki_Controller> kMenu08Rireki{"Menu08_Rireki"};

}  // namespace

}  // namespace seirinki::XdGUI
