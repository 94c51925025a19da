#include "data_texts/all_texts.h"

#include "data/texts/items.h"
#include "data/texts/skills.h"

namespace seirinki {
namespace {

class Collector {
  public:
    void line(std::string where, std::string_view text, double width) {
        if (!text.empty()) lines_.push_back({std::move(where), text, width});
    }
    template <class Row>
    void list(const List<Row>& list, double width) {
        int row = 0;
        for (const auto& text : list) line(named(list.name, row++), text, width);
    }
    template <std::size_t N>
    void lines(std::string_view table, int row, const Lines<N>& lines, double width) {
        for (const FixedText text : lines) line(named(table, row), text, width);
    }
    std::vector<ShownLine> take() && { return std::move(lines_); }

    static std::string named(std::string_view table, int row) {
        return std::string(table) + " " + std::to_string(row);
    }

  private:
    std::vector<ShownLine> lines_;
};

void items_and_skills(Collector& out) {
    for (int id = 0; id < ISTR::item_tbl.size(); ++id) {
        const ItemText item = ISTR::item_tbl[id];
        out.line(Collector::named("item_tbl", id), item.name, 12);
        out.lines("item_tbl", id, item.setumei, 24);
        out.lines("item_tbl", id, item.flavor, 24);
    }
    for (int id = 0; id < ISTR::skill_tbl.size(); ++id) {
        const SkillText skill = ISTR::skill_tbl[id];
        out.line(Collector::named("skill_tbl", id), skill.name, 10);
        out.lines("skill_tbl", id, skill.setumei, 24);
        out.lines("skill_tbl", id, skill.flavor, 24);
    }
    out.list(ISTR::enemy_skill_name_tbl, 14);
    for (int id = 0; id < ISTR::jinkei_tbl.size(); ++id) {
        const FormationText formation = ISTR::jinkei_tbl[id];
        out.line(Collector::named("jinkei_tbl", id), formation.name, 10);
        out.lines("jinkei_tbl", id, formation.setumei, 17);
    }
}

}  // namespace

std::vector<ShownLine> all_texts() {
    Collector out;
    items_and_skills(out);
    return std::move(out).take();
}

std::vector<char32_t> code_points(std::string_view text) {
    std::vector<char32_t> points;
    for (const unsigned char byte : text) {
        if (byte < 0x80)
            points.push_back(byte);
        else if (byte < 0xC0)
            points.back() = points.back() << 6 | (byte & 0x3F);
        else
            points.push_back(byte < 0xE0 ? byte & 0x1F : byte & 0x0F);
    }
    return points;
}

double width_of(std::string_view text) {
    double width = 0;
    for (const char32_t point : code_points(text)) {
        const bool half = point < 0x100 || (point >= 0xFF61 && point <= 0xFF9F);
        width += half ? 0.5 : 1;
    }
    return width;
}

}  // namespace seirinki
