#pragma once

#include <array>
#include <memory>
#include <vector>

#include "ui/framework/elements.h"

namespace seirinki::XdGUI {

/// The nine stats of a character, each with the change that a piece of gear would bring.
class UiCockpitStatus {
  public:
    /// The values are in the order of `GetCharaStatus`: HP, EP, attack, defence …
    using Stats = std::array<int, 9>;

    explicit UiCockpitStatus(const Mapper& mapper);

    void SetParam(const Stats& values);
    /// Shows changes with their sign, in a colour that depends on the sign.
    void SetParamSub(const Stats& changes);
    void HideSub();

  private:
    struct Line {
        Handle<rt::ui::Text> value, change;
    };
    std::array<Line, 9> lines_;
};

/// A character's rank in an element, and the experience needed for the next rank.
class UiCockpitRank : public UiElementsBase {
  public:
    using UiElementsBase::UiElementsBase;

    void SetRank(int character, int element);
};

/// Creates the rows for all six elements by copying the row at `path`.
std::vector<std::unique_ptr<UiCockpitRank>> make_ranks(GameLib& app, const Mapper& mapper,
                                                       std::string_view path, int character);

}  // namespace seirinki::XdGUI
