/*
 * Runs three connected screens: one sells draws from a prize box, one reveals the drawn prizes,
 * and one lists what is left in the box. After the player confirms, `SetGatyaReslut` returns the
 * prizes as row numbers of `gatya_box_table`, and an empty list means that the draw failed. The
 * row numbers go to the animation as its page parameter, and it looks up item, rank and strength
 * there. The draw is settled before the first card appears, so skipping the animation changes only
 * what is shown. A further draw can start from the animation, which then begins again on the same
 * screen.
 */
#include "ui/screens/activities/crafting_draw.h"

#include <algorithm>

#include "activities/purchase.h"
#include "common/text.h"
#include "data/tables/battle_effects.h"
#include "data/texts/premium.h"
#include "messages/activities.h"
#include "messages/shops.h"
#include "party/descriptions.h"
#include "party/gear.h"
#include "party/item_ids.h"
#include "party/items.h"
#include "platform/purse.h"
#include "state/game_lib.h"
#include "state/save_layout.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/common_elements.h"
#include "ui/framework/effect.h"
#include "ui/framework/icons.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/layout.h"
#include "ui/framework/soft_button.h"
#include "ui/framework/sound.h"
#include "ui/screens/page_table.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

// Prizes have ranks from 1 to `kHighestRank`. The arrays indexed by rank in this file therefore
// have five entries, and a higher rank needs a new entry in each of them.
constexpr int kBoxIndex = 0, kHighestRank = 4;

/// The buttons that pay for a draw. They are added first.
enum DrawButton : int { kDrawOne, kDrawTen };

/// The row of `anime_link_tbl` with the animation for each rank of a prize.
constexpr int kRankAnimations[] = {0, 1, 2, 3, 6};

/// Returns the text colour for the name of a rank.
rt::Colour rank_colour(int rank) {
    // The rank is used as an index without a check, so it must be between 0 and 4.
    constexpr int kColours[] = {0xffffff, 0xbfd8ff, 0x8ff0b0, 0xffd870, 0xff9ad8};
    return Layout::Int2Color(kColours[rank]);
}

// Gear counts as owned while it is worn, too. Without that, an equipped sword would look like a
// new item in the animation and in the list.
int owned_count(const GameLib& app, int item) {
    return IsWeapon(item) || IsArmor(item)
               ? get_have_gear_num(app, gear_kind(item), item, CountedGear::in_bag_and_equipped)
               : get_have_item_num(app, item);
}

constexpr float kPrizeRowOffset = 24;  ///< moves the row of prizes up, above the buttons

// The caption of the large draw depends on the payment: tickets buy ten prizes, star stones buy
// ten and one more. `make_cards` has a table of positions for either number.
std::string_view draw_caption(const GachaPrice& price, bool draws_ten) {
    if (!draws_ten) return "１回錬成する";
    return price.uses_tickets ? "１０回錬成する" : "１０＋１回錬成する";
}

/// Shows light rays behind a prize. The rarer the prize, the brighter its rays.
void show_rays(rt::ui::Image& rays, int rank) {
    constexpr float kRayOpacities[] = {0, 0.35f, 0.55f, 0.8f, 1};
    // This assignment replaces the whole colour including its opacity, so the opacity has to be
    // set after it.
    rays.colour = rank_colour(rank);
    rays.colour.a = kRayOpacities[rank];
}

/// Writes a name from top to bottom, with one character per line. The long vowel mark is replaced
/// by its vertical form.
std::string vertical_text(std::string_view name) {
    std::string column;
    for (const char byte : name) {
        // Continuation bytes have the form 10xxxxxx. For "ー", which is e3 83 bc, the mask gives
        // c0, 80 and 80, so only the first byte starts a new line and the three bytes stay
        // together.
        const bool starts_character = (byte & 0xc0) != 0x80;  // else it continues one, in UTF-8
        if (starts_character && !column.empty()) column += '\n';
        column += byte;
    }
    // This works after the loop because a line break is put only in front of a whole character, so
    // the bytes of the mark are still adjacent.
    replace(column, "ー", "┃");
    return column;
}

}  // namespace

// The first page of the crafting draw, in which the player pays for random pieces of equipment

void Menu11_ShopGatya_Top_Controller::Initialize() {
    UtilityUI::SetTitleText(screen(), "装備錬成");
    const auto draw_action = [this](DrawButton button) {
        return [this, button] { confirm_draw(button == kDrawTen); };
    };
    const auto page_opener = [this](Page page) { return [this, page] { open_page(app, page); }; };
    // The captions of the two draw buttons stay empty here, because they depend on the price and
    // `show_prices` writes them.
    buttons_.add(app, screen().child("gacha_suru_BTN_L/gacha_suru_button"), "",
                 draw_action(kDrawOne));
    buttons_.add(app, screen().child("gacha_suru_BTN_R/gacha_suru_button"), "",
                 draw_action(kDrawTen));
    buttons_.add(app, screen().child("setumei_button"), "錬成について",
                 page_opener(Page::crafting_draw_help));
    buttons_.add(app, screen().child("list_button"), "排出リスト",
                 page_opener(Page::crafting_draw_prizes));
    stone_button_.Initialize(screen().child("stones/soft_L_sc_button"));
    // Must come after both draw buttons are added, since it accesses them by their position in
    // `buttons_`.
    show_prices();
}

void Menu11_ShopGatya_Top_Controller::Setup() {
    constexpr int kColumns = 2;
    buttons_.take_focus(app, kColumns);
    stone_button_.SetSpecialKeyX(Layer);
}

void Menu11_ShopGatya_Top_Controller::Run() {
    buttons_.animate_cursor();
    // The number of star stones can change while the page is open. Comparing it in each frame
    // keeps the prices and the grey state current without rewriting the texts every time.
    if (kakin_dat_get(app) != stones_) show_prices();
}

// Remembers the number of star stones in `stones_`, which stops `Run` from calling this again
// until the number changes.
void Menu11_ShopGatya_Top_Controller::show_prices() {
    stones_ = kakin_dat_get(app);
    for (const bool draws_ten : {false, true}) {
        const GachaPrice price = gacha_price(app, draws_ten);
        UiButtonExt& button = buttons_[draws_ten ? kDrawTen : kDrawOne];
        const Mapper parts(*button.Root());
        button.SetText(draw_caption(price, draws_ten));
        parts.get<rt::ui::Text>("amount")->text = std::to_string(price.amount);
        parts.object("icon_isi")->set_active(!price.uses_tickets);
        parts.object("icon_ticket")->set_active(price.uses_tickets);
        // Only a price in star stones can make the button grey. The colour is just a hint, as
        // `confirm_draw` checks for a refusal itself.
        button.SetGrayDown(!price.uses_tickets && kakin_dat_get(app) < price.amount);
    }
    screen().get<rt::ui::Text>("KAKIN/TEXT1")->text = std::to_string(kakin_dat_get(app));
    screen().get<rt::ui::Text>("TICKET/TEXT1")->text =
        std::to_string(get(app, saved::prize_draw_tickets));
    screen().get<rt::ui::Text>("left/TEXT1")->text =
        "ＢＯＸの残り　" + full_width(GetGatyaBoxAmount(app, kBoxIndex)) + "個";
}

void Menu11_ShopGatya_Top_Controller::confirm_draw(bool draws_ten) {
    // The price is determined once and then captured by value, so the draw uses the same price
    // that the question showed, even if the state changes while the dialog is open.
    const GachaPrice price = gacha_price(app, draws_ten);
    if (const auto refusal = gacha_refusal(app, price)) {
        return Bridge::DialogBeginTypeMessage(
            app, EDialog::Dialog_Text,
            {.text = refusal->text, .sub = refusal->detail, .Layer = Layer});
    }
    const GachaMessage question = gacha_question(app, price);
    Bridge::ask_question(
        app, this,
        {.text = question.text + "\n" + question.detail, .answers = {"錬成する", "やめておく"}},
        [this, price] {
            // An empty result leaves this page open with a message. Otherwise the row numbers move
            // on to the animation.
            std::vector<int> prizes = SetGatyaReslut(app, price);
            if (!prizes.empty())
                return open_page_with(app, Page::crafting_draw_animation, std::move(prizes));
            show_message(message::not_stored);
        });
}

// The animation of a crafting draw

void Menu11_ShopGatya_Efe_Controller::Initialize() {
    button_.add(app, screen().child("w240_dialog_YN_button"), "", [this] { skip_or_leave(); });
    again_button_ =
        &add_button("again/soft_L_sc_button", "続けて錬成", InputFocus::SPECIAL_KEY_X, [this] {
            // The button is hidden until all cards are shown. This check also ignores a press that
            // arrives before that.
            if (is_finished()) draw_again();
        });
}

void Menu11_ShopGatya_Efe_Controller::Setup() {
    button_.take_focus(app);
    // Needs the buttons from `Initialize`, because `start_animation` changes the caption of one
    // and hides the other.
    start_animation(Bridge::GetParamArray(app, Layer));
}

/// Makes a hidden card for each prize. Several cards are arranged in one row, with the first prize
/// in the middle.
void Menu11_ShopGatya_Efe_Controller::make_cards() {
    const int count = static_cast<int>(prizes_.size());
    // Remove the cards of the previous draw.
    for (const char* element : {"prize", "strip"}) Layout::make_copies(screen(), element, 0);
    // `is_single` and `is_finished` look at the size of `cards_`, not of `prizes_`, so they
    // describe the new draw only from here on.
    cards_ = Layout::make_copies(screen(), count == 1 ? "prize" : "strip", count);
    for (rt::Object* card : cards_) card->set_active(false);
    if (is_single()) return;  // a single card stays in its place
    // Every number of cards other than one and eleven uses the tables for ten, which must have an
    // offset for each card.
    const bool is_eleven = count == GDAT::gatya_offset_X_11.size();
    const List<int>& x_offsets = is_eleven ? GDAT::gatya_offset_X_11 : GDAT::gatya_offset_X_10;
    const List<int>& y_offsets = is_eleven ? GDAT::gatya_offset_Y_11 : GDAT::gatya_offset_Y_10;
    for (int i = 0; i < count; ++i) {
        rt::ui::box_of(*cards_[i]).position = {static_cast<float>(x_offsets[i]),
                                               static_cast<float>(y_offsets[i]) + kPrizeRowOffset};
    }
}

void Menu11_ShopGatya_Efe_Controller::start_animation(std::vector<int> prizes) {
    prizes_ = std::move(prizes);
    make_cards();
    screen().get<rt::ui::Text>("about")->text.clear();
    // With the count at zero and at least one card, `is_finished` becomes false and `Run` starts
    // to reveal prizes again.
    shown_count_ = 0;
    frame_ = 0;
    button_[0].SetText("スキップ");
    again_button_->Hide(true);
    constexpr int kWheelEffect = 418;
    const int best_rank = app.gatya_rare;
    const int rank_animation = Bridge::Effect::effect_chain(kRankAnimations[best_rank]);
    // A single prize gets the animation of its rank, for example row 6 of `anime_link_tbl` for
    // rank 4. Several prizes share the same wheel, whatever their ranks.
    Bridge::Effect::draw_2d_req(app, Bridge::ScreenCenterX, Bridge::ScreenCenterY,
                                is_single() ? rank_animation : kWheelEffect);
}

void Menu11_ShopGatya_Efe_Controller::Run() {
    constexpr float kDegreesPerFrame = 0.4f;
    button_.animate_cursor();
    angle_ += kDegreesPerFrame;
    // The rays turn before the check for the end, so they keep turning while the player looks at
    // the result. At 0.4 degrees per frame, a full turn takes 900 frames.
    for (rt::Object* card : cards_)
        Mapper(*card).object("rays")->set_rotation(rt::quat_of_euler({0, 0, angle_}));
    if (is_finished()) return;
    ++frame_;
    // Keeps the index, because `show_next_prize` increases `shown_count_` and the effect must
    // still go to the card that was just shown.
    const std::size_t next_prize = shown_count_;
    if (frame_ < prize_frame(next_prize)) return;
    show_next_prize();
    play_prize_effect(next_prize);
    if (is_finished()) finish_animation();
}

/// Returns the frame of the animation in which a prize appears. A single prize appears shortly
/// after the last effect of the chain has started. Several prizes appear one after the other.
int Menu11_ShopGatya_Efe_Controller::prize_frame(std::size_t index) const {
    constexpr int kOpenFrames = 30, kFramesPerPrize = 6;
    constexpr int kLastEffectFrame = 5;  // column of `anime_link_tbl`
    const int best_rank = app.gatya_rare, animation = kRankAnimations[best_rank];
    if (is_single()) return GDAT::anime_link_tbl[animation][kLastEffectFrame] + kOpenFrames;
    // Each prize follows six frames after the one before, so the tenth, with index 9, appears 54
    // frames after the first. The waiting time is looked up with the same row number as the
    // animation.
    return GDAT::gatya_efe_wait_tbl[animation] + kFramesPerPrize * static_cast<int>(index);
}

// Reveals one card and requires that one is left, so callers check `is_finished` first. It starts
// no effect: `Run` adds that separately, and a skipped animation shows the remaining cards without
// effects.
void Menu11_ShopGatya_Efe_Controller::show_next_prize() {
    const std::size_t index = shown_count_;
    ++shown_count_;
    const BoxPrize prize = GDAT::gatya_box_table[kBoxIndex][prizes_[index]];
    cards_[index]->set_active(true);
    const Mapper card(*cards_[index]);
    card.get<rt::ui::Image>("item_icon")->sprite =
        Bridge::Sprite::GetSys00(app, get_item_icon(prize.item));
    card.object("owned")->set_active(was_owned_before(index));
    show_name_and_rank(card, prize);
    rt::ui::Image& rays = *card.get<rt::ui::Image>("rays");
    // Among several prizes, those of the lowest rank have no rays.
    rays.object().set_active(prize.rank > 1 || is_single());
    show_rays(rays, prize.rank);
    if (is_single()) describe_prize(prize);
}

/// Whether the party already had this item, either before the draw or as an earlier prize of it.
/// All prizes are in the bag by now.
bool Menu11_ShopGatya_Efe_Controller::was_owned_before(std::size_t index) const {
    // Copies from this position onwards don't count as owned before. If the party had none and
    // draws rows 7, 3 and 7, it now owns two of the first item. At index 0, 2 > 2 is false, but at
    // index 2, 2 > 1 is true.
    const int prize = prizes_[index];
    const auto new_count =
        std::count(prizes_.begin() + static_cast<std::ptrdiff_t>(index), prizes_.end(), prize);
    return owned_count(app, GDAT::gatya_box_table[kBoxIndex][prize].item) > new_count;
}

void Menu11_ShopGatya_Efe_Controller::show_name_and_rank(const Mapper& card,
                                                         const BoxPrize& prize) {
    const std::string strength = prize.strength ? "+" + std::to_string(prize.strength) : "";
    rt::ui::Text& name = *card.get<rt::ui::Text>("name");
    rt::ui::Text& rank = *card.get<rt::ui::Text>("rank");
    rank.colour = rank_colour(prize.rank);
    if (is_single()) {
        name.text = std::string(GetItemName(prize.item)) + '\n' + strength;
        rank.text = GDAT::gatya_rare_str_tbl[prize.rank];
    } else {
        // A narrow strip shows the rank only by colour. Its `rank` text holds the strength
        // instead, and stays empty if the strength is 0.
        name.text = vertical_text(GetItemName(prize.item));
        name.colour = rank.colour;
        rank.text = strength;
    }
}

void Menu11_ShopGatya_Efe_Controller::play_prize_effect(std::size_t index) {
    const int rank = GDAT::gatya_box_table[kBoxIndex][prizes_[index]].rank;
    // The effects of the ranks have consecutive numbers, so rank 3 uses `gatya_efe_num` + 3.
    Bridge::Effect::request_over(app, *cards_[index], GDAT::gatya_efe_num + rank);
}

void Menu11_ShopGatya_Efe_Controller::describe_prize(const BoxPrize& prize) {
    std::string lines = allowed_wearers_text(app, prize.item);
    if (IsWeapon(prize.item) || IsArmor(prize.item)) {
        // The strength is already included in the shown value: a weapon with a base value of 40
        // and a strength of 3 gets "ATK 43" in front of its wearers.
        const int value = base_gear_value(gear_kind(prize.item), prize.item) + prize.strength;
        lines = (IsWeapon(prize.item) ? "ATK " : "DEF ") + std::to_string(value) + "　" + lines;
    }
    for (const std::string& line : GetItemDescription(app, prize.item))
        if (!line.empty()) lines += '\n' + line;
    screen().get<rt::ui::Text>("about")->text = lines;
}

void Menu11_ShopGatya_Efe_Controller::finish_animation() {
    // `skip_or_leave` measures from this moment, whether the animation ran to its end or was
    // skipped.
    end_time_ = scene().clock.real_now;
    button_[0].SetText("戻る");
    again_button_->Hide(false);
}

void Menu11_ShopGatya_Efe_Controller::draw_again() {
    const bool draws_ten = !is_single();
    // Repeats the size of the last draw but asks for a new price, because the payment may differ
    // this time.
    const GachaPrice price = gacha_price(app, draws_ten);
    if (const auto refusal = gacha_refusal(app, price))
        return show_message(refusal->text + refusal->detail);
    GachaMessage question = gacha_question(app, price);
    // If too few prizes are left, the question says that the box will be reset, so it stays.
    const bool has_enough_prizes = GetGatyaBoxAmount(app, kBoxIndex) >= price.prize_count;
    // Only the main sentence is replaced, the detail stays. With 8 prizes left and 11 to draw, the
    // original question is kept.
    if (has_enough_prizes) question.text = message::forge_once_more;
    Bridge::Sound::PlaySe(app, ESound::OK);
    Bridge::ask_question(
        app, this,
        {.text = question.text + "\n" + question.detail, .answers = {"錬成する", "やめておく"}},
        [this, price] {
            // The player can share the shown prizes before the new ones replace them.
            offer_share([this, price] {
                std::vector<int> prizes = SetGatyaReslut(app, price);
                // After a failed draw the old cards remain on the screen, since only
                // `start_animation` replaces them.
                if (prizes.empty()) return show_message(message::not_stored);
                start_animation(std::move(prizes));
            });
        });
}

/// Skips the animation or, after its end, returns to the previous screen. The second half of a
/// double press doesn't return, so that the player sees the prizes.
void Menu11_ShopGatya_Efe_Controller::skip_or_leave() {
    constexpr double kDoubleClickSeconds = 0.6;
    if (is_finished()) {
        // If the animation ends at 10.0 seconds, a press at 10.3 does nothing and one at 10.7
        // leaves the screen.
        if (scene().clock.real_now - end_time_ > kDoubleClickSeconds) leave();
        return;
    }
    Bridge::Effect::MenuEffectAllDestory(app);
    while (!is_finished()) show_next_prize();
    finish_animation();
}

void Menu11_ShopGatya_Efe_Controller::leave() {
    Bridge::Effect::MenuEffectAllDestory(app);
    offer_share([this] { Bridge::leave_page(app); });
}

/// After a rare prize, asks whether the player wants to share it. Calls `on_finished` in any case.
void Menu11_ShopGatya_Efe_Controller::offer_share(std::function<void()> on_finished) {
    if (!IsSharePostReq(app)) return on_finished();
    // Both answers lead to `on_finished`, so a refusal to share doesn't stop the next draw or the
    // way back. The callbacks use this screen, hence `while_alive`.
    Bridge::DialogBeginTypeSelect(
        app, EDialog::Dialog_Gatya_Share,
        {.text = message::share_forging(GetShareText(app), GetSharePostGatyaMsg(app))},
        {"シェアする", "キャンセル"},
        while_alive(this,
                    [this, on_finished] {
                        RequestSharePost(app);
                        on_finished();
                    }),
        while_alive(this, on_finished));
}

// Gives the back key the same meaning as the button: the first press reveals all prizes, a later
// one leaves. The result is true even if the press came too early and was ignored.
bool Menu11_ShopGatya_Efe_Controller::Back() {
    skip_or_leave();
    return true;
}

void DrawBox::Initialize() {
    set_up_list("排出リスト");
    screen().get<rt::ui::Text>("shoji_count/TEXT1")->text = "残り";
    std::string note;
    for (const std::string_view line : GDAT::gatya_list_str)
        note.append(note.empty() ? "" : "\n").append(line);
    screen().get<rt::ui::Text>("note")->text = note;
    add_button("okiniiri/soft_L_sc_button", "リセット", InputFocus::SPECIAL_KEY_X,
               [this] { confirm_reset(); });
}

// Lists the prizes from the highest rank to the lowest, and in the order of the table within a
// rank. `ListIndex` keeps the row of the table, because the position in the list differs from it.
HaveItems DrawBox::entries() const {
    HaveItems rows;
    const auto box = GDAT::gatya_box_table[kBoxIndex];
    for (int rank = kHighestRank; rank > 0; --rank) {
        for (int i = 0; i < box.size(); ++i) {
            if (box[i].rank != rank) continue;
            rows.push_back({.ItemId = box[i].item,
                            .Amount = GetGatyaBoxItemNum(app, kBoxIndex, i),
                            .Level = box[i].strength,
                            .Max = box[i].copies,
                            .Rarity = rank,
                            .ListIndex = i});
        }
    }
    return rows;
}

void DrawBox::fill_row(ItemListRow& row, const HaveItem& entry) {
    row.SetIcon(Bridge::Sprite::GetSys00(app, get_item_icon(entry.ItemId)));
    row.SetName(std::string(GetItemName(entry.ItemId)) +
                (entry.Level ? " +" + std::to_string(entry.Level) : ""));
    row.SetHaveValueActive(true);
    row.SetHaveValue(entry.Amount);
    // Prizes with no copies left stay in the list and are only greyed out.
    row.SetGrayDown(entry.Amount == 0);
    row.GetObj("owned")->set_active(owned_count(app, entry.ItemId) > 0);
}

// The number of prizes left and the chances of the ranks don't depend on the selected row. They
// are just refreshed on the same occasion.
void DrawBox::on_selected(const HaveItem& entry) {
    screen().get<rt::ui::Text>("shoji_count/TEXT2")->text =
        std::to_string(GetGatyaBoxAmount(app, kBoxIndex)) + "個";
    screen().get<rt::ui::Text>("chance")->text =
        std::string(GDAT::gatya_rare_str_tbl[entry.Rarity]) + "\n" +
        GetGatyaKakurituText(app, entry);
    show_rank_chances();
}

/// Shows the chance of each rank in its colour, starting with the rarest.
void DrawBox::show_rank_chances() {
    // The names must stay in descending order, because `rank` counts down with them: UR is 4 and R
    // is 1.
    int rank = kHighestRank;
    for (const std::string name : {"UR", "SR", "HR", "R"}) {
        screen().get<rt::ui::Text>("ranks/" + name + "/label")->colour = rank_colour(rank);
        screen().get<rt::ui::Text>("ranks/" + name + "/TEXT1")->text = rank_chance_text(app, rank);
        --rank;
    }
}

void DrawBox::confirm_reset() {
    Bridge::Sound::PlaySe(app, ESound::OK);
    Bridge::ask_question(
        app, this, {.text = message::reset_box, .answers = {"リセットする", "やめておく"}}, [this] {
            // The list is reloaded whether or not saving worked, and before the message, so the
            // dialog appears above current numbers.
            const bool is_saved = refill_gacha_box(app);
            reload();
            show_message(is_saved ? message::box_is_reset : message::not_stored);
        });
}

namespace {

const Screen<Menu11_ShopGatya_Top_Controller> kMenu11ShopGatyaTop{"Menu11_ShopGatya_Top"};
const Screen<Menu11_ShopGatya_Efe_Controller> kMenu11ShopGatyaEfe{"Menu11_ShopGatya_Efe"};
const Screen<DrawBox> kMenu11ShopGatyaRes{"Menu11_ShopGatya_Res"};

}  // namespace

}  // namespace seirinki::XdGUI
