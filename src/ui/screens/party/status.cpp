/*
 * Shows the values, ranks, profile and portrait of one party member and leads to the pages for
 * gear, skills, tactics, renaming and the full portrait. The view holds the position of the shown
 * member and draws it; the controller turns taps and keys into a change of member or page.
 * `app.show_chr` links this page with those it opens: `SelectChar` writes the character there, and
 * `WakeupEnd` reads it back and looks up the position anew. The portrait is updated apart from
 * `SelectChar`, so whoever switches the member has to do both. A small second screen shows only
 * the portrait.
 */
#include "ui/screens/party/status.h"

#include <algorithm>

#include "party/roster.h"
#include "state/game_lib.h"
#include "ui/data/char_info.h"
#include "ui/framework/bridge.h"
#include "ui/framework/common_elements.h"
#include "ui/framework/driver.h"
#include "ui/framework/focus_links.h"
#include "ui/framework/icons.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/layout.h"
#include "ui/framework/pattern.h"
#include "ui/framework/soft_button.h"
#include "ui/framework/sound.h"
#include "ui/screens/page_table.h"
#include "ui/screens/parts/profile.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

/// A button of the screen and the page that it opens.
struct StatusLink {
    const char* label;
    Page page;
};
/// The first links are a row of buttons; the others have keys of their own.
constexpr int kRowLinks = 3, kTacticsLink = 3, kRenameLink = 4, kPortraitLink = 5;
// The index in this table is also the button number that `Selected` receives, so a change of order
// has to be matched in the constants above. The first `kRowLinks` entries must stay at the front,
// because `Initialize` labels the copied buttons from them.
constexpr StatusLink kStatusLinks[] = {{"装備変更", Page::gear},         {"エナジ技", Page::skills},
                                       {"SPスキル", Page::break_skills}, {"戦略", Page::tactics},
                                       {"名前変更", Page::rename},       {"全身", Page::portrait}};

}  // namespace

// `member` has to be set first, since the icons and ranks are fetched for it. The ranks must exist
// before `SelectChar`, which fills in whatever `ranks_` holds at that time.
void Menu04_Status_00_View::Initialize(const Mapper& screen) {
    UtilityUI::SetTitleText(screen, "ステータス");
    member = requested_index();
    portrait = std::make_unique<StatusPortrait>(app, screen);
    const auto icons = Bridge::Sprite::GetStatusSubMenuIcon(app, member);
    for (rt::Object* copy : Layout::make_copies(screen, "status_sita_select_button", kRowLinks)) {
        // Taken before the new button is added, so it is that button's own index: 0, 1, 2.
        const auto i = buttons.size();
        UiButton& button =
            *buttons.emplace_back(std::make_unique<UiButton>(app, *copy, static_cast<int>(i)));
        button.SetText(kStatusLinks[i].label);
        constexpr std::size_t kIconsPerButton = 2;  // only the first one is shown
        // Buttons 0, 1 and 2 take icons 0, 2 and 4. If the list is too short, the button is left
        // without a call to set its icon.
        if (kIconsPerButton * i < icons.size()) button.SetIconImg(icons[kIconsPerButton * i]);
        button.SetGrayDown(!has_page(app, kStatusLinks[i].page));
    }
    make_arrows(screen);
    ranks_ = make_ranks(app, screen, "rank/parameter", GetCharaID(app, member));
    SelectChar(member);
    portrait->Show(GetCharaID(app, member));
}

void Menu04_Status_00_View::set_text(std::string_view path, std::string text) {
    m_UiCache.get<rt::ui::Text>(path)->text = std::move(text);
}

/// Makes the arrows to the previous and the next member, or hides them in a party of one.
void Menu04_Status_00_View::make_arrows(const Mapper& screen) {
    // Returning here leaves `previous` and `next` null, which `Run` and `Setup` check for.
    if (player_num_get(app) < 2) {
        for (const char* name : {"scroll_left", "scroll_right"})
            screen.object(name)->set_active(false);
        return;
    }
    enum ArrowId : int { kPrevious, kNext };
    rt::Object& left = *screen.object("scroll_left_button");
    rt::Object& right = *screen.object("scroll_right_button");
    previous = std::make_unique<UiButtonArrowOnly>(app, left, kPrevious);
    next = std::make_unique<UiButtonArrowOnly>(app, right, kNext);
    previous->SetArrowLeftMode();
    next->SetArrowRightMode();
}

// Fills in everything that depends on the member except the portrait. `index` must be a valid
// position, because it isn't wrapped or checked here; the callers do that.
void Menu04_Status_00_View::SelectChar(int index) {
    constexpr int kMaxLevel = 999;
    member = index;
    const CharInfo info = GetPartyMemberInfo(app, index);
    // The pages that are opened from this page use this character.
    app.show_chr = static_cast<std::int8_t>(info.ChrNo);
    set_text("cha_odaimoku/TEXT1", info.Name);
    set_text("LV_data/TEXT1", std::to_string(info.Level) + "/" + std::to_string(kMaxLevel));
    // Each name is the start of a text's path: "ATK" fills "ATK_data/TEXT1".
    const std::pair<const char*, int> values[] = {
        {"NEXT", info.NextExp}, {"MAXHP", info.MaxHP}, {"MAXMP", info.MaxMP}, {"ATK", info.Atk},
        {"DEF", info.Def},      {"STR", info.Str},     {"VIT", info.Vit},     {"INT", info.Int},
        {"MND", info.MVit},     {"SPD", info.Spd}};
    for (const auto& [name, value] : values) {
        set_text(std::string(name) + "_data/TEXT1", std::to_string(value));
    }
    for (std::size_t i = 0; i < ranks_.size(); ++i) {
        ranks_[i]->SetRank(info.ChrNo, static_cast<int>(i));
    }
    show_profile(app, m_UiCache, info.ChrNo);
    show_neighbours();
}

void Menu04_Status_00_View::WakeupEnd() {
    constexpr int kFirstMember = 0;  // if the character isn't in the party
    // Looks up the position by character, because the line-up may have changed while another page
    // was open. `max` keeps a negative result from being used as a position.
    SelectChar(std::max<int>(0, hen_tairetu_idx_get(app, app.show_chr, kFirstMember)));
    // Has to follow `SelectChar`, which sets `show_chr` to the member really shown, even if the
    // character wasn't found and the first member took its place.
    portrait->Show(app.show_chr);
}

/// Shows the faces of the previous and the next member on the arrows.
void Menu04_Status_00_View::show_neighbours() {
    constexpr int kFirstFace = 154;
    const int count = player_num_get(app);
    const auto show = [&](std::string_view path, int index) {
        // Adding `count` before the remainder wraps both ends. With four members and the first one
        // shown, the left index is (-1 + 4) % 4 = 3; with the last one shown, the right index is
        // (4 + 4) % 4 = 0.
        m_UiCache.get<rt::ui::Image>(path)->sprite = UiPattern::sheet_pattern(
            app, UiPattern::SYS04_IMG, kFirstFace + GetCharaID(app, (index + count) % count));
    };
    show("scroll_kao_left", member - 1);
    show("scroll_kao_right", member + 1);
}

void Menu04_Status_00_View::Run() {
    for (const auto& button : buttons) button->Run();
    for (UiButtonArrowOnly* arrow : {previous.get(), next.get()}) {
        if (arrow) arrow->Run();
    }
    portrait->Run();
}

void Menu04_Status_00_Controller::Setup() {
    for (const auto& button : view().buttons) {
        button->SetOnClickListener([this](int id) { Selected(id); });
    }
    add_button("soft_L_sc_button", kStatusLinks[kTacticsLink].label, InputFocus::SPECIAL_KEY_X,
               [this] { Selected(kTacticsLink); });
    add_button("name_henkou_sc_button", kStatusLinks[kRenameLink].label, InputFocus::SPECIAL_KEY_Y,
               [this] { Selected(kRenameLink); });
    add_button("soft_UL_sc_button", kStatusLinks[kPortraitLink].label, InputFocus::SPECIAL_KEY_PLUS,
               [this] { Selected(kPortraitLink); });
    // Checking one arrow is enough, as both are made together or not at all.
    if (view().previous) {
        view().previous->SetOnClickListener([this](int) { SelectChrAdd(-1); });
        view().next->SetOnClickListener([this](int) { SelectChrAdd(1); });
    }
    const auto buttons = InputFocus::widgets_of(view().buttons);
    InputFocus::SetFocusAdd(app, Layer, buttons);
    InputFocus::ButtonKeyConnectLR(buttons);
    // Without arrows, the L and R keys are still registered, but with a null widget;
    // `SelectChrAdd` then ignores them in a party of one.
    const auto arrow = [](const auto& button) { return button ? button->Root() : nullptr; };
    InputFocus::SetSpecialKeyActionSet(
        app, [this] { SelectChrAdd(-1); }, InputFocus::SPECIAL_KEY_L, Layer,
        arrow(view().previous));
    InputFocus::SetSpecialKeyActionSet(
        app, [this] { SelectChrAdd(1); }, InputFocus::SPECIAL_KEY_R, Layer, arrow(view().next));
    InputFocus::FocusSet(app, buttons.front(), Driver::state(app).KeyInputFlag);
}

void Menu04_Status_00_Controller::Run() { view().Run(); }

void Menu04_Status_00_Controller::SelectChrAdd(int add) {
    const int count = player_num_get(app);
    if (count < 2) return;
    Bridge::Sound::PlaySe(app, ESound::Select);
    view().SelectChar((view().member + add + count) % count);
    // Reads `member` after `SelectChar` has moved it, so the portrait follows the new character.
    view().portrait->Request(GetCharaID(app, view().member));
}

void Menu04_Status_00_Controller::Selected(int button) {
    const Page page = kStatusLinks[button].page;
    // Tested again here because the keys for tactics, renaming and the portrait reach this method
    // without a button that was greyed out in `Initialize`.
    if (!has_page(app, page)) return;
    Bridge::Sound::PlaySe(app, ESound::OK);
    const int member = view().member;
    // Renaming needs the character's ID along with the position; the other pages get only the
    // position.
    if (button == kRenameLink) return open_page_with(app, page, {member, GetCharaID(app, member)});
    const bool is_full_party = button == kTacticsLink && player_num_get(app) == kCharacters;
    open_page(app, is_full_party ? Page::tactics_of_six : page, member);
}

/// Moves the cursor of the main menu to the member shown last.
bool Menu04_Status_00_Controller::Back() {
    Bridge::SendCommand(app, ECommand::CockpitSelect, EPrefab::Menu00_TOP, view().member);
    return false;
}

namespace {

/// The full portrait with nothing in front of it. A tap, or any key that confirms or goes back,
/// closes it.
class FullPortrait : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    void Initialize() override {
        needs_reading_time = true;
        portrait_ = std::make_unique<StatusPortrait>(app, screen());
        // Depends on `SelectChar` having stored the character before this page was opened.
        portrait_->Show(app.show_chr);
        background_ = std::make_unique<UiButton>(app, *screen().object("ground"), 0);
        background_->SetOnClickListener([this](int) { Bridge::leave_page(app); });
    }
    void Setup() override {
        // The background is the only widget in the focus list, so a confirming key acts on it and
        // runs the same listener as a tap.
        InputFocus::SetFocusAdd(app, Layer, {background_.get()});
        InputFocus::FocusSet(app, background_.get(), Bridge::IsKeyInput(app));
    }
    void Run() override { portrait_->Run(); }

  private:
    std::unique_ptr<StatusPortrait> portrait_;
    std::unique_ptr<UiButton> background_;
};

const Screen<FullPortrait> kMenu04Figure{"Menu04_Figure"};
const Screen<Menu04_Status_00_View, Menu04_Status_00_Controller> kMenu04Status00{
    "Menu04_Status_00"};

}  // namespace

}  // namespace seirinki::XdGUI
