#include "ui/framework/item_phase.h"

#include "state/game_lib.h"
#include "ui/framework/bridge_dialogs.h"

namespace seirinki::XdGUI {
namespace {

constexpr int kIdMask = 0xfff;
constexpr int kNoId = kIdMask;  ///< the packed value for no item or no skill

// An item phase contains, from the lowest bit: `mode` times `kModeFactor` plus `type`, `itemId` and
// `itemUseType`.
constexpr int kModeFactor = 100, kItemShift = 16, kUseTypeShift = 28;
constexpr int kModeAndTypeMask = 0xffff;

// A skill phase contains, from the lowest bit: `charId`, `skillId`, `type` and `isBattle`.
constexpr int kSkillShift = 4, kListShift = 16, kBattleShift = 23;
constexpr int kCharacterMask = 0xf, kListMask = 0x7f;

}  // namespace

int ComposePhase(const ItemPhase& phase) {
    const int mode_and_type = phase.mode * kModeFactor + static_cast<int>(phase.type);
    if (phase.itemId < 0) return kNoId << kItemShift | mode_and_type;
    return static_cast<int>(static_cast<unsigned>(phase.itemUseType) << kUseTypeShift |
                            static_cast<unsigned>(phase.itemId & kIdMask) << kItemShift |
                            static_cast<unsigned>(mode_and_type));
}

ItemPhase DecomposeItemPhase(int phase) {
    const auto bits = static_cast<unsigned>(phase);
    const int mode_and_type = static_cast<int>(bits & kModeAndTypeMask);
    ItemPhase result{.mode = mode_and_type / kModeFactor,
                     .type = static_cast<EItemView>(mode_and_type % kModeFactor)};
    const bool has_item = bits >> kItemShift != kNoId;
    if (!has_item) return result;
    result.itemId = static_cast<int>(bits >> kItemShift) & kIdMask;
    result.itemUseType = static_cast<int>(bits >> kUseTypeShift);
    return result;
}

int ComposePhase(const SkillPhase& phase) {
    const int skill = phase.skillId < 0 ? kNoId : phase.skillId & kIdMask;
    return (phase.charId & kCharacterMask) | skill << kSkillShift |
           (phase.type & kListMask) << kListShift | phase.isBattle << kBattleShift;
}

SkillPhase DecomposeSkillPhase(int phase) {
    const int skill = phase >> kSkillShift & kIdMask;
    return {.charId = phase & kCharacterMask,
            .type = phase >> kListShift & kListMask,
            .skillId = skill == kNoId ? -1 : skill,
            .isBattle = (phase >> kBattleShift & 1) != 0};
}

std::vector<int> QuantityRequest::pack() const {
    return {static_cast<int>(receiver), max_count, initial_count, unit_price, ticket_count};
}

QuantityRequest QuantityRequest::unpack(const std::vector<int>& param) {
    return {.receiver = static_cast<QuantityReceiver>(param[0]),
            .max_count = param[1],
            .initial_count = param[2],
            .unit_price = param[3],
            .ticket_count = param[4]};
}

void DialogSelectQuantity(GameLib& app, std::function<void()> action, std::string text,
                          const QuantityRequest& request) {
    Bridge::open_modal_dialog(app, EDialog::Dialog_Select_Quantity,
                              {.text = std::move(text), .param = request.pack()},
                              [action = std::move(action)](int result) {
                                  const bool was_confirmed = result == 0;
                                  if (was_confirmed && action) action();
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
