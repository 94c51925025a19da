/*
 * Packs the state of an item or skill screen into a single int and restores it, and opens modal
 * dialogs that take callbacks. Each `ComposePhase` has a matching decompose function that reads
 * the same bit struct, so a layout change affects both directions. Quantity requests travel to the
 * dialog as a plain int vector, and the dialog's result comes back through a lambda that decides
 * whether to run the caller's action.
 */
#include "ui/framework/item_phase.h"

#include <bit>
#include <cstdint>

#include "state/game_lib.h"
#include "ui/framework/bridge_dialogs.h"

namespace seirinki::XdGUI {
namespace {

// The bits of phases, from the lowest bit.

struct ItemPhaseBits {
    // `type` must stay below 100 to survive the division: mode 2 with type 7 gives 207, which
    // splits back into 2 and 7.
    std::uint16_t mode_and_type;  ///< `mode` times `kModeFactor` plus `type`
    std::uint16_t item : 12, use_type : 4;
};
constexpr int kModeFactor = 100;

struct SkillPhaseBits {
    // Characters must fit in 0 to 15 and skills in 0 to 4094, because 4095 is `kNoId`.
    std::uint16_t character : 4, skill : 12;
    std::uint16_t list : 7, is_battle : 1, unused : 8;
};

constexpr int kNoId = 0xfff;  ///< for no item or no skill

// Every negative id becomes `kNoId`, so it is read back as -1.
int pack_id(int id) { return id < 0 ? kNoId : id; }
int unpack_id(int id) { return id == kNoId ? -1 : id; }

}  // namespace

int ComposePhase(const ItemPhase& phase) {
    ItemPhaseBits bits{};
    bits.mode_and_type = phase.mode * kModeFactor + static_cast<int>(phase.type);
    bits.item = pack_id(phase.itemId);
    // Without an item the use type is dropped, so such phases with equal mode and type give the
    // same int.
    bits.use_type = phase.itemId < 0 ? 0 : phase.itemUseType;
    return std::bit_cast<int>(bits);
}

ItemPhase DecomposeItemPhase(int phase) {
    const auto bits = std::bit_cast<ItemPhaseBits>(phase);
    return {.mode = bits.mode_and_type / kModeFactor,
            .type = static_cast<EItemView>(bits.mode_and_type % kModeFactor),
            .itemId = unpack_id(bits.item),
            .itemUseType = bits.use_type};
}

int ComposePhase(const SkillPhase& phase) {
    SkillPhaseBits bits{};
    bits.character = phase.charId;
    bits.skill = pack_id(phase.skillId);
    bits.list = phase.type;
    bits.is_battle = phase.isBattle;
    return std::bit_cast<int>(bits);
}

SkillPhase DecomposeSkillPhase(int phase) {
    const auto bits = std::bit_cast<SkillPhaseBits>(phase);
    return {.charId = bits.character,
            .type = bits.list,
            .skillId = unpack_id(bits.skill),
            .isBattle = bits.is_battle != 0};
}

std::vector<int> QuantityRequest::pack() const {
    return {static_cast<int>(receiver), max_count, initial_count, unit_price, ticket_count};
}

// Expects at least five entries, in the order that `pack` writes them.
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
    // The count is read on confirmation, not when the dialog opens. `app` is captured by reference
    // and must outlive the dialog.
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
                                  // Runs for every result, unlike the quantity dialog, which needs
                                  // 0.
                                  if (action) action();
                              });
}

}  // namespace seirinki::XdGUI
