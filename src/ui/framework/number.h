#pragma once

#include <chrono>
#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "runtime/ui/binder.h"
#include "runtime/ui/image.h"
#include "ui/framework/sprite_state.h"

namespace seirinki {
struct GameLib;
}

namespace seirinki::XdGUI {

using rt::Handle;
using rt::ui::Mapper;

/// The images of the engine's digits.
namespace UiNumberResource {
GlyphSet GetSprite(GameLib& app);            ///< for menus, with all signs
GlyphSet GetBtlSprite(GameLib& app);         ///< large digits for battles
GlyphSet GetBtlTDamageSprite(GameLib& app);  ///< for the total damage of an attack

// Not called yet.

GlyphSet GetRedSprite(GameLib& app);   ///< only digits, plus and minus
GlyphSet GetBlueSprite(GameLib& app);  ///< only digits, plus and minus

}  // namespace UiNumberResource

/// A number shown as a row of small images, one for each digit.
class UiNumber {
  public:
    // Glyphs that aren't digits.
    enum Mark : int {
        MARK_TYPE_SPACE = 10,
        MARK_TYPE_PLUS,
        MARK_TYPE_MINUS,
        MARK_TYPE_COLOGNE,
        MARK_TYPE_X,
        MARK_TYPE_POINT = 21,
    };
    static constexpr int ZERO_FILL_MODE = 0;  ///< value of `zero_fill` for leading zeros
    static constexpr int kWholeRow = -1;

    UiNumber() = default;
    /// `digit_objects` are the objects that show the digits, from left to right.
    UiNumber(const std::vector<rt::Object*>& digit_objects, GlyphSet glyphs);

    std::int64_t Number = 0;
    int size() const { return static_cast<int>(m_ImageList.size()); }

    /// Writes a right-aligned number into `keta_max` places, starting with place `set_index`.
    /// Places before the number show the glyph `zero_fill`. Negative numbers appear as 9999. If a
    /// number is too long, its first digits are cut off. With `dis`, the row is hidden until the
    /// next number is set.
    void SetNumber(std::int64_t num, int set_index = 0, int keta_max = kWholeRow,
                   int zero_fill = MARK_TYPE_SPACE, bool dis = false);
    /// Shows or hides the row, independently of `SetNumber`.
    void SetActive(bool active);
    /// Sets the colour of digits that are written from now on. With `isColSet`, it also changes the
    /// digits that are already shown.
    void SetColor(const rt::Colour& colour, bool isColSet = true);

    /// Shows dashes in the last `keta` places, or in all places with 0.
    void SetMinus(int keta = 0);
    /// Shows the power and the number of hits of a skill, such as 120×3, or dashes if the skill has
    /// no power.
    void SetSkillPowerNumber(int num, int hitNum);
    /// Shows a percentage, such as 5.07, in the first five places.
    void SetGatyaNumber(int num, int decNum);
    /// Shows hours in `hour_keta` places, then minutes and seconds.
    void SetTime(int hour, int min, int sec, int hour_keta = 3);
    /// Shows a duration in hours, minutes and seconds. After 999 hours, it starts at 0 again.
    void SetTime(std::chrono::seconds time);

  private:
    void set_glyph(int index, int glyph, bool sets_colour = true);
    void show_dashes(int count, bool sets_colour);
    /// Writes a number from right to left, starting at `index`. Returns the next free place.
    int write_digits(int num, int index);

    std::vector<Handle<rt::ui::Image>> m_ImageList;
    GlyphSet m_NumSprite;
    rt::Colour color;
    bool disable = false;  ///< hidden by `SetNumber` with `dis`
};

namespace UiNumberUtility {
/// Makes a number from `digits` copies of the element at `path`, one for each digit. Copies from an
/// earlier call are removed.
UiNumber Make(const Mapper& mapper, std::string_view path, int digits, const GlyphSet& sprite,
              std::int64_t value = 0);
/// Makes `count` numbers with `keta` digits each, one after the other.
std::vector<UiNumber> Make(const Mapper& mapper, std::string_view path, int count, int keta,
                           const GlyphSet& sprite, std::int64_t value = 0);
}  // namespace UiNumberUtility

/// The panel with gold, guild points, premium points, tickets and play time.
class UiGoldTime {
  public:
    /// `objectPath` is the path of the panel, or empty if `mapper` is the panel itself.
    UiGoldTime(GameLib& app, const Mapper& mapper, std::string_view objectPath = {});

    void SetGold(int gold) { m_NumGold.SetNumber(gold); }
    void SetGuild(int point) { m_NumGuild.SetNumber(point); }
    void SetKakin(int point) { m_NumKakin.SetNumber(point); }
    void SetTicket(int point) { m_NumTicket.SetNumber(point); }
    void SetTime(int hour, int minute, int second) { m_NumTime.SetTime(hour, minute, second); }
    void SetTime(std::chrono::seconds time) { m_NumTime.SetTime(time); }

  private:
    UiNumber m_NumGold, m_NumGuild, m_NumKakin, m_NumTicket, m_NumTime;
};

/// Premium points and the two kinds of tickets.
class UiKakinTicket {
  public:
    UiKakinTicket(GameLib& app, const Mapper& mapper, std::string_view objectPath = {});

    void SetKakin(int point) { m_NumKakin.SetNumber(point); }
    void SetTicketFree(int ticket) { m_NumTicketFree.SetNumber(ticket); }
    void SetTicketSpecial(int ticket) { m_NumTicketSpecial.SetNumber(ticket); }

  private:
    UiNumber m_NumKakin, m_NumTicketFree, m_NumTicketSpecial;
};

}  // namespace seirinki::XdGUI
