#include "ui/framework/item_phase.h"

#include "state/game_lib.h"
#include "ui/framework/bridge_dialogs.h"

namespace seirinki::XdGUI {
namespace {

constexpr int kNoId = 0xfff;  ///< the packed value for no item or no skill

}  // namespace

int ComposePhase(const ItemPhase& phase) {
    const int low = phase.mode * 100 + static_cast<int>(phase.type);
    if (phase.itemId < 0) return kNoId << 16 | low;
    return static_cast<int>(static_cast<unsigned>(phase.itemUseType) << 28 |
                            static_cast<unsigned>(phase.itemId & kNoId) << 16 |
                            static_cast<unsigned>(low));
}

ItemPhase DecomposeItemPhase(int phase) {
    const auto bits = static_cast<unsigned>(phase);
    const int low = static_cast<int>(bits & 0xffff), high = static_cast<int>(bits >> 16);
    ItemPhase result{low / 100, static_cast<EItemView>(low % 100)};
    if (high == kNoId) return result;
    result.itemId = high & kNoId;
    result.itemUseType = high >> 12;
    return result;
}

int ComposePhase(const SkillPhase& phase) {
    const int skill = phase.skillId < 0 ? kNoId : phase.skillId & kNoId;
    return (phase.charId & 0xf) | skill << 4 | (phase.type & 0x7f) << 16 | phase.isBattle << 23;
}

SkillPhase DecomposeSkillPhase(int phase) {
    const int skill = phase >> 4 & kNoId;
    return {phase & 0xf, phase >> 16 & 0x7f, skill == kNoId ? -1 : skill, (phase >> 23 & 1) != 0};
}

std::vector<int> QuantityRequest::pack() const {
    return {static_cast<int>(receiver), max_count, initial_count, unit_price, ticket_count};
}

QuantityRequest QuantityRequest::unpack(const std::vector<int>& param) {
    return {static_cast<QuantityReceiver>(param[0]), param[1], param[2], param[3], param[4]};
}

void DialogSelectQuantity(GameLib& app, std::function<void()> action, std::string text,
                          const QuantityRequest& request) {
    Bridge::open_modal_dialog(app, EDialog::Dialog_Select_Quantity,
                              {.text = std::move(text), .param = request.pack()},
                              [action = std::move(action)](int result) {
                                  if (result == 0 && action) action();
                              });
}

void DialogBuyForStones(GameLib& app, std::string text, int price, int max_count,
                        std::function<void(int)> on_buy, int ticket_count) {
    DialogSelectQuantity(app, [&app, buy = std::move(on_buy)] { buy(app.himituOpenNum); },
                         std::move(text),
                         {.receiver = QuantityReceiver::star_stones,
                          .max_count = max_count,
                          .unit_price = price,
                          .ticket_count = ticket_count});
}

void DialogStrEnd(GameLib& app, std::string text, std::function<void()> action) {
    Bridge::open_modal_dialog(app, EDialog::Dialog_Text, {.text = std::move(text)},
                              [action = std::move(action)](int) {
                                  if (action) action();
                              });
}

}  // namespace seirinki::XdGUI
