#include "ui/framework/item_phase.h"

#include "state/game_lib.h"
#include "ui/framework/bridge_dialogs.h"

namespace seirinki::XdGUI {
namespace {

constexpr int kNoId = 0xfff;  ///< the packed value for no item or no skill

// An item phase contains, from the lowest bit: `mode` times `kModeFactor` plus `type`, `itemId` and
// `itemUseType`.
constexpr int kModeFactor = 100, kItemShift = 16, kUseTypeShift = 28;

// A skill phase contains, from the lowest bit: `charId`, `skillId`, `type` and `isBattle`.
constexpr int kSkillShift = 4, kListShift = 16, kBattleShift = 23;
constexpr int kCharacterMask = 0xf, kListMask = 0x7f;

}  // namespace

int ComposePhase(const ItemPhase& phase) {
    const int low = phase.mode * kModeFactor + static_cast<int>(phase.type);
    if (phase.itemId < 0) return kNoId << kItemShift | low;
    return static_cast<int>(static_cast<unsigned>(phase.itemUseType) << kUseTypeShift |
                            static_cast<unsigned>(phase.itemId & kNoId) << kItemShift |
                            static_cast<unsigned>(low));
}

ItemPhase DecomposeItemPhase(int phase) {
    const auto bits = static_cast<unsigned>(phase);
    const int low = static_cast<int>(bits & 0xffff);
    const int item = static_cast<int>(bits >> kItemShift) & kNoId;
    ItemPhase result{low / kModeFactor, static_cast<EItemView>(low % kModeFactor)};
    if (bits >> kItemShift == kNoId) return result;
    result.itemId = item;
    result.itemUseType = static_cast<int>(bits >> kUseTypeShift);
    return result;
}

int ComposePhase(const SkillPhase& phase) {
    const int skill = phase.skillId < 0 ? kNoId : phase.skillId & kNoId;
    return (phase.charId & kCharacterMask) | skill << kSkillShift |
           (phase.type & kListMask) << kListShift | phase.isBattle << kBattleShift;
}

SkillPhase DecomposeSkillPhase(int phase) {
    const int skill = phase >> kSkillShift & kNoId;
    return {.charId = phase & kCharacterMask,
            .type = phase >> kListShift & kListMask,
            .skillId = skill == kNoId ? -1 : skill,
            .isBattle = (phase >> kBattleShift & 1) != 0};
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
