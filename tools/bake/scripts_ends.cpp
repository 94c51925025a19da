// Checks that the party can walk away from the place where a scene leaves it.

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "bake/scripts.h"
#include "state/cell.h"

namespace bake {
namespace {

using Stand = Whereabouts::Stand;
using Stands = Whereabouts::Stands;

// The first two must begin a command, but `follow` looks for the third anywhere in the text,
// before it follows any movement.
constexpr std::string_view kMoves = "%m0(", kWarp = "%t(", kUntilCaught = "+L01";

/// Converts cells such as "19.2" to pixels, as messages do.
int dots(std::string_view cells) {
    // The cast cuts off fractions, so a product just below a whole pixel would otherwise come out
    // one pixel short.
    constexpr double kRounding = 0.001;
    if (cells.empty()) return 0;
    return static_cast<int>(std::stod(std::string(cells)) * seirinki::kCell + kRounding);
}

/// Follows one command of a movement, see script/text_moves.cpp. If the destination depends on
/// another character, the party's position is unknown from then on.
void follow_code(Stand& party, std::string_view code, int line) {
    constexpr std::string_view kMostCells = "254";  // larger numbers mean a character's position
    const std::size_t number = std::min(code.find_first_of("0123456789"), code.size());
    const std::string_view word = code.substr(0, number);
    const int far = dots(code.substr(number));
    // An unknown coordinate has to stay unknown, because adding a distance would turn it into an
    // ordinary number.
    const auto go = [](int& from, int way) {
        if (from != Stand::kUnknown) from += way;
    };
    // "X19.2" sets x and leaves y as it was. A number above 254 makes only that coordinate
    // unknown, until a later code sets it.
    if (word == "X" || word == "Y") {
        (word == "X" ? party.x : party.y) = far > dots(kMostCells) ? Stand::kUnknown : far;
    } else if (far > 0 && !word.empty() && word.find_first_not_of("RULD") == word.npos) {
        // Each letter moves by the full distance, so "RD5" adds five cells to x and five to y.
        for (const char side : word) {
            if (side == 'R' || side == 'L') go(party.x, side == 'R' ? far : -far);
            if (side == 'U' || side == 'D') go(party.y, side == 'D' ? far : -far);
        }
    } else if (word == "AH" || word == "F" || word == "PO" || word == "PC" || word == "PD" ||
               word.starts_with('V') || (word.starts_with("MC") && word != "MCM=")) {
        party.x = party.y = Stand::kUnknown;
    } else {
        // The line isn't updated here, so it still names the last command that affected the
        // position.
        return;
    }
    party.line = line;
}

}  // namespace

bool moves_party(const ScriptLines& lines, std::size_t scene) {
    const auto begin = lines.begin() + static_cast<long>(scene);
    const auto end = lines.begin() + static_cast<long>(block_end(lines, scene + 1, 0));
    return std::any_of(begin, end, [](const ScriptLine& line) {
        return line.text.starts_with("@warp ") || line.text.starts_with("@scene ") ||
               line.text.find("party to ") != line.text.npos ||
               line.text.find("party at ") != line.text.npos;
    });
}

void Whereabouts::follow(std::string_view commands, int line) {
    if (commands.find(kUntilCaught) != commands.npos) is_free();
    for (std::size_t at = 0; at < commands.size();) {
        const std::size_t end = std::min(commands.find('%', at + 1), commands.size());
        const std::string_view command = commands.substr(at, end - at);
        at = end;
        const bool warps = command.starts_with(kWarp);
        if (!warps && !command.starts_with(kMoves)) continue;
        const std::string_view way = command.substr(command.find('(') + 1);
        const int here = Goal{.here = true}.code();
        const int goal = warps ? static_cast<int>(std::strtol(way.data(), nullptr, 16)) : here;
        // Elements of a set can't be changed in place. Stands that become equal also merge into
        // one here.
        Stands moved;
        for (Stand party : now) {
            if (goal != here) party.map = goal / Goal{.map = 1}.code();
            for (std::string_view codes = way; !codes.empty();) {
                const std::size_t next = std::min(codes.find_first_of(",()+"), codes.size());
                follow_code(party, codes.substr(0, next), line);
                codes.remove_prefix(std::min(next + 1, codes.size()));
            }
            moved.insert(party);
        }
        now = std::move(moved);
        if (goal != here) is_free();
    }
}

// Records the current stands as places where the party is left, then continues with a single new
// one. Its line sets it apart from the plain `Stand{}` that `stays` looks for.
void Whereabouts::is_free() {
    sections_[section_].left.merge(now);
    now = {Stand{.line = Stand::kUnknown}};
}

void Whereabouts::goes_on(int section) {
    sections_[section_].goes_on[section].merge(now);
    // `merge` leaves behind the stands that the other set already has.
    now.clear();
}

// Whether the party can pass from this section to an end without being moved. `passed` stops loops
// such as 1 to 2 to 1.
bool Whereabouts::stays(int section, std::set<int>& passed) const {
    const auto found = sections_.find(section);
    if (found == sections_.end() || !passed.insert(section).second) return false;
    return found->second.left.contains(Stand{}) ||
           std::ranges::any_of(found->second.goes_on, [&](const auto& next) {
               return next.second.contains(Stand{}) && stays(next.first, passed);
           });
}

// If section 1 moves the party and goes on to section 2, which may end without moving it, the
// stand from section 1 counts as well.
Stands Whereabouts::left() const {
    Stands all;
    for (const auto& [number, section] : sections_) {
        all.insert(section.left.begin(), section.left.end());
        for (const auto& [next, stands] : section.goes_on) {
            // Each search needs an empty set, since `stays` returns false for sections already
            // passed.
            std::set<int> passed;
            if (stays(next, passed)) all.insert(stands.begin(), stands.end());
        }
    }
    // One unknown coordinate is enough to rule out checking a stand.
    std::erase_if(all, [](const Stand& party) {
        return party.x == Stand::kUnknown || party.y == Stand::kUnknown;
    });
    return all;
}

void MessageWriter::check_ends() const {
    for (const Stand& party : party_.left()) {
        const int on = party.map == Stand::kHere ? local_.map : party.map;
        // Errors name the line that last affected the party's position, which may be well above
        // the end of the scene.
        local_.check_way_on({party.line}, on, party.x, party.y);
    }
}

}  // namespace bake
