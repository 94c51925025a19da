/*
 * Shows numbers as rows of images, where each place gets one sprite from a glyph set: entries 0 to
 * 9 are the digits, higher ones the signs. The writing methods work out which glyph belongs in
 * which place and leave the assignment to `set_glyph`, which ignores places outside the row.
 * `UiNumberUtility::Make` builds rows from copies of a template element, and the two panels at the
 * end get their numbers from it.
 */
#include "ui/framework/number.h"

#include <algorithm>
#include <string>

#include "data/engine/sprites.h"
#include "ui/framework/layout.h"
#include "ui/framework/pattern.h"

namespace seirinki::XdGUI {
namespace {

/// Returns the images of patterns. Negative pattern numbers stand for a blank.
GlyphSet glyphs_of(GameLib& app, const List<int>& patterns) {
    GlyphSet glyphs;
    for (const int pattern : patterns) {
        // A blank stays in the set as a null entry, because glyphs are found by position. Leaving
        // it out would shift the signs after it.
        glyphs.push_back(pattern < 0 ? nullptr : UiPattern::sprite_by_number(app, pattern));
    }
    return glyphs;
}

// For `sets_colour`: whether a digit gets the colour of the number, or keeps its own.
constexpr bool kSetColour = true, kKeepColour = false;

std::string join_path(std::string_view folder, std::string_view path) {
    // Without a folder there must be no leading slash, because the path then starts at the mapper
    // itself.
    return folder.empty() ? std::string(path) : std::string(folder) + "/" + std::string(path);
}

}  // namespace

GlyphSet UiNumberResource::GetSprite(GameLib& app) {
    // The signs × and "." aren't in the engine's list of digits.
    constexpr int kTimes = 653, kPoint = 654;
    GlyphSet glyphs = glyphs_of(app, SYSDAT::menu_num);
    // Assigning by index doesn't enlarge the set, so `menu_num` needs at least 22 entries for the
    // point at index 21.
    glyphs[UiNumber::MARK_TYPE_X] = UiPattern::sprite_by_number(app, kTimes);
    glyphs[UiNumber::MARK_TYPE_POINT] = UiPattern::sprite_by_number(app, kPoint);
    return glyphs;
}
GlyphSet UiNumberResource::GetRedSprite(GameLib& app) {
    return glyphs_of(app, SYSDAT::menu_num_red);
}
GlyphSet UiNumberResource::GetBlueSprite(GameLib& app) {
    return glyphs_of(app, SYSDAT::menu_num_blue);
}
GlyphSet UiNumberResource::GetBtlSprite(GameLib& app) {
    return glyphs_of(app, SYSDAT::btl_number_tbl);
}
GlyphSet UiNumberResource::GetBtlTDamageSprite(GameLib& app) {
    return glyphs_of(app, SYSDAT::btl_tdamage_number_tbl);
}

UiNumber::UiNumber(const std::vector<rt::Object*>& digit_objects, GlyphSet glyphs)
    : m_NumSprite(std::move(glyphs)) {
    for (rt::Object* digit_object : digit_objects) {
        digit_object->set_active(true);
        // An empty handle still takes a place, so the digits to its right keep their positions.
        // `set_glyph` and the loops over the row skip it.
        m_ImageList.emplace_back(digit_object->get<rt::ui::Image>());
        set_glyph(size() - 1, MARK_TYPE_SPACE);
    }
}

void UiNumber::set_glyph(int index, int glyph, bool sets_colour) {
    if (index < 0 || index >= size() || !m_ImageList[index]) return;
    rt::ui::Image& image = *m_ImageList[index];
    // A negative glyph turns into a huge unsigned value, so the single comparison below rejects
    // both ends of the range and leaves the place without a sprite.
    const auto glyph_index = static_cast<std::size_t>(glyph);
    image.sprite = glyph_index < m_NumSprite.size() ? m_NumSprite[glyph_index] : nullptr;
    if (sets_colour) image.colour = color;
}

void UiNumber::SetNumber(std::int64_t num, int set_index, int keta_max, int zero_fill, bool dis) {
    Number = num;
    // The objects are touched only when `dis` changes. A row that was hidden with `SetActive`
    // therefore stays hidden while numbers are written to it.
    if (dis != disable) SetActive(!dis);
    disable = dis;
    if (dis) return;
    constexpr int kShownIfNegative = 9999;
    std::int64_t remaining = num < 0 ? kShownIfNegative : num;
    if (keta_max == kWholeRow) keta_max = size() - set_index;
    const int last = set_index + keta_max - 1;
    for (int index = last; index >= set_index; --index) {
        // The last place gets a digit even for 0, which would otherwise leave the row blank. In
        // two places, 7 becomes a 7 preceded by `zero_fill`, thus 07 with `ZERO_FILL_MODE`. In
        // three places, 1234 becomes 234.
        const bool is_digit = remaining > 0 || index == last;
        set_glyph(index, is_digit ? static_cast<int>(remaining % 10) : zero_fill);
        remaining /= 10;
    }
}

void UiNumber::SetActive(bool active) {
    for (const auto& image : m_ImageList) {
        if (image) image->object().set_active(active);
    }
}

// With `isColSet`, the places written with `kKeepColour` change as well.
void UiNumber::SetColor(const rt::Colour& colour, bool isColSet) {
    color = colour;
    for (const auto& image : m_ImageList) {
        if (image && isColSet) image->colour = colour;
    }
}

void UiNumber::show_dashes(int count, bool sets_colour) {
    for (int index = 0; index < size(); ++index) {
        // In a row of four with a `count` of 3, place 0 becomes blank and places 1 to 3 get
        // dashes. A `count` above the row's size fills the whole row.
        set_glyph(index, index >= size() - count ? MARK_TYPE_MINUS : MARK_TYPE_SPACE, sets_colour);
    }
}

void UiNumber::SetMinus(int keta) { show_dashes(keta == 0 ? size() : keta, kKeepColour); }

int UiNumber::write_digits(int num, int index) {
    // The loop runs at least once, so that 0 is written as a digit. It stops after place 0, and
    // the result is then -1.
    do {
        set_glyph(index--, num % 10);
        num /= 10;
    } while (num > 0 && index >= 0);
    return index;
}

void UiNumber::SetSkillPowerNumber(int num, int hitNum) {
    if (num < 1) {
        constexpr int kPowerDigits = 3;
        show_dashes(kPowerDigits, kSetColour);
    } else if (hitNum > 1) {
        // The row is filled from the right, because the lengths of both numbers vary. For 120×3 in
        // five places, 3 goes to place 4, the sign to place 3 and 120 to places 0 to 2.
        const int sign_index = write_digits(hitNum, size() - 1);
        set_glyph(sign_index, MARK_TYPE_X);
        if (sign_index > 0) write_digits(num, sign_index - 1);
    } else {
        SetNumber(num);
    }
}

void UiNumber::SetGatyaNumber(int num, int decNum) {
    // `decNum` counts hundredths: 5 and 7 give a blank, 5, the point, 0 and 7. Both arguments have
    // to stay below 100, as each has two places.
    const int glyphs[] = {num >= 10 ? num / 10 : MARK_TYPE_SPACE, num % 10, MARK_TYPE_POINT,
                          decNum / 10, decNum % 10};
    for (int place = 0; place < std::ssize(glyphs); ++place)
        set_glyph(place, glyphs[place], kKeepColour);
}

void UiNumber::SetTime(int hour, int min, int sec, int hour_keta) {
    constexpr int kDigits = 2;  // of the minutes and of the seconds
    // With three places for the hours, the colons are at 3 and 6, the minutes at 4 and 5, and the
    // seconds at 7 and 8. This needs a row of nine places.
    const int first_colon = hour_keta, second_colon = first_colon + kDigits + 1;
    SetNumber(hour, 0, hour_keta);
    set_glyph(first_colon, MARK_TYPE_COLOGNE, kKeepColour);
    SetNumber(min, first_colon + 1, kDigits, ZERO_FILL_MODE);
    set_glyph(second_colon, MARK_TYPE_COLOGNE, kKeepColour);
    SetNumber(sec, second_colon + 1, kDigits, ZERO_FILL_MODE);
}

void UiNumber::SetTime(std::chrono::seconds time) {
    constexpr int kHoursLimit = 1000;  // there are three places for the hours
    // The hours aren't reduced to days: 90,000 seconds give 25 hours.
    const std::chrono::hh_mm_ss parts(time);
    SetTime(static_cast<int>(parts.hours().count() % kHoursLimit),
            static_cast<int>(parts.minutes().count()), static_cast<int>(parts.seconds().count()));
}

UiNumber UiNumberUtility::Make(const Mapper& mapper, std::string_view path, int digits,
                               const GlyphSet& sprite, std::int64_t value) {
    // `front` is valid even if the template has no digits, because the other overload returns
    // `count` numbers in any case.
    return std::move(Make(mapper, path, 1, digits, sprite, value).front());
}

std::vector<UiNumber> UiNumberUtility::Make(const Mapper& mapper, std::string_view path, int count,
                                            int keta, const GlyphSet& sprite, std::int64_t value) {
    // The copies for all numbers are made in one call, since another call for the same path would
    // remove the earlier ones.
    const std::vector<rt::Object*> digit_objects = Layout::make_copies(mapper, path, count * keta);
    // If the template has no element for digits, `digit_objects` is empty and the numbers show
    // nothing.
    const auto digit_at = [&](std::ptrdiff_t index) {
        return digit_objects.begin() + std::min(index, std::ssize(digit_objects));
    };
    std::vector<UiNumber> numbers;
    for (int i = 0; i < count; ++i) {
        // For two numbers of three digits, the first gets copies 0 to 2 and the second copies 3 to
        // 5.
        const std::vector<rt::Object*> own_digits(digit_at(i * keta), digit_at((i + 1) * keta));
        numbers.emplace_back(own_digits, sprite);
        numbers.back().SetNumber(value);
    }
    return numbers;
}

UiGoldTime::UiGoldTime(GameLib& app, const Mapper& mapper, std::string_view objectPath) {
    const GlyphSet glyphs = UiNumberResource::GetSprite(app);
    const auto make = [&](std::string_view path, int digits) {
        return UiNumberUtility::Make(mapper, join_path(objectPath, path), digits, glyphs);
    };
    m_NumGold = make("GOLD/number/number36_18", 8);
    m_NumGuild = make("COIN/value_number/number36_18", 4);
    m_NumKakin = make("KAKIN/value_number/number36_18", 5);
    m_NumTicket = make("TICKET/number_ticket/number36_18", 2);
    m_NumTime = make("TIME/number_hour/number36_18_h", 9);
}

UiKakinTicket::UiKakinTicket(GameLib& app, const Mapper& mapper, std::string_view objectPath) {
    const GlyphSet glyphs = UiNumberResource::GetSprite(app);
    const auto make = [&](std::string_view path, int digits) {
        return UiNumberUtility::Make(mapper, join_path(objectPath, path), digits, glyphs);
    };
    m_NumKakin = make("kakin/kakin_number/number", 8);
    m_NumTicketFree = make("ticket_free/ticket_number/number", 2);
    m_NumTicketSpecial = make("ticket_special/ticket_number/number", 2);
}

}  // namespace seirinki::XdGUI
