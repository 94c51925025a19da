#include <algorithm>
#include <stdexcept>

#include "tables/cpp_file.h"
#include "tables/tables.h"

// The goods of shops and their prices.

namespace tables {
namespace {

bool is_gear(int item) {
    constexpr int kFirstWeapon = 66, kFirstKeepsake = 321;
    return item >= kFirstWeapon && item < kFirstKeepsake;
}

/// Goods that are sold only once, by the number of their flag in the save.
using SoldOnceItems = std::map<int, std::string>;

/// Fails if a flag doesn't exist or already belongs to other goods. `text` describes the goods.
void reserve_sold_flag(const Entry& shop, const std::string& text, int sold_flag,
                       SoldOnceItems& sold_once) {
    constexpr int kFlagCount = 150;
    if (sold_flag < 0 || sold_flag >= kFlagCount)
        shop.fail("the number after \"once\" must be 0 to 149, not as in \"" + text + "\"");
    const std::string& first_user = sold_once.try_emplace(sold_flag, text).first->second;
    if (first_user != text)
        shop.fail("\"" + text + "\" needs a different number after \"once\": \"" + first_user +
                  "\" already uses this number");
}

/// Reads an item for sale: "ショートソード", or "ショートソード +5 for 200 more once 0", which is
/// forged five times, costs 200 more, and is sold only once, which is stored in flag 0.
std::string shop_item_row(const Entry& shop, const std::string& text, const Names& items,
                          SoldOnceItems& sold_once) {
    constexpr int kFirstAccessory = 256;
    const auto enhancement_start = text.find(" +");
    const int item = id_of(shop, text.substr(0, enhancement_start), items);
    if (enhancement_start == text.npos) return braced_list({item});
    const auto enhancement =
        match_numbers(shop, text.substr(enhancement_start + 1), "+N for N more once N");
    if (!is_gear(item) || item >= kFirstAccessory)
        shop.fail("only weapons and armour can have \"+N for N more once N\", not \"" + text +
                  "\"");
    const int level = enhancement[0], extra_price = enhancement[1], sold_flag = enhancement[2];
    reserve_sold_flag(shop, text, sold_flag, sold_once);
    return braced_list({item, level, extra_price, sold_flag});
}

/// Fails if a shop sells both gear and other items, because its screen can only show one of the
/// two.
void check_items(const Entry& shop, const std::vector<std::string>& goods, const Names& items) {
    const auto name = [](const std::string& good) { return good.substr(0, good.find(" +")); };
    const auto gear = [&](const std::string& good) {
        return is_gear(id_of(shop, name(good), items));
    };
    for (const std::string& good : goods) {
        if (gear(good) != gear(goods[0]))
            shop.fail("can't sell both " + name(goods[0]) + " and " + name(good) +
                      ": weapons and armour need a separate shop, such as セレナ村の武具屋");
    }
}

const Entry& find_shop(const std::vector<Entry>& shops, std::string_view name) {
    const auto found = std::ranges::find(shops, name, &Entry::name);
    if (found == shops.end())
        throw std::runtime_error("shops.txt: there is no shop \"" + std::string(name) + "\"");
    return *found;
}

/// Converts a list of goods that are separated by commas.
std::string goods_row(const Entry& shop, const std::string& text, const Names& items,
                      SoldOnceItems& sold_once) {
    const auto goods = split(text, ",");
    check_items(shop, goods, items);
    std::string row;
    for (const std::string& good : goods)
        row += (row.empty() ? "{" : ", ") + shop_item_row(shop, good, items, sold_once);
    return row.empty() ? "{}" : row + "}";
}

/// Returns a shop's goods by the step of the story from which on they are sold. "as NAME" stands
/// for the final goods of another shop. `depth` counts these references to detect cycles.
std::map<int, std::string> stock_by_story_level(const Entry& shop, const std::vector<Entry>& shops,
                                                const Names& items, SoldOnceItems& sold_once,
                                                std::size_t depth = 0) {
    if (depth > shops.size())
        shop.fail("\"as\" leads back to this shop in a circle; list the goods in one of the shops");
    std::map<int, std::string> stocks;
    const auto add_stock = [&](int level, const std::string& goods) {
        constexpr std::string_view kReference = "as ";
        if (!goods.starts_with(kReference)) {
            stocks[level] = goods_row(shop, goods, items, sold_once);
            return;
        }
        const Entry& other_shop = find_shop(shops, goods.substr(kReference.size()));
        const auto other_stocks =
            stock_by_story_level(other_shop, shops, items, sold_once, depth + 1);
        stocks[level] = other_stocks.rbegin()->second;
    };
    add_stock(0, shop.joined_text("sells"));
    for (const Entry::Property* word : shop.find_all("from")) {
        std::string goods = word->value;
        for (const std::string& line : word->lines_below) goods += " " + line;
        const auto end = std::min(goods.find(' '), goods.size());
        add_stock(to_number(shop, goods.substr(0, end)),
                  goods.substr(std::min(end + 1, goods.size())));
    }
    return stocks;
}

/// Writes lines of "NAME PRICE" as rows of "{price, item}".
void write_exchange_goods(CppFile& out, const char* table, const Entry& shop, const char* word,
                          const Names& items) {
    out.begin_array("GDAT", "List<ElementGood>", table);
    for (const std::string& line : shop.lines(word)) {
        if (line.empty()) continue;
        const auto [item, price] = read_quantity(shop, line, items);
        out.add_row(braced_list({price, item}), items[static_cast<std::size_t>(item)]);
    }
    out.end_array();
}

/// Reads "NAME 40 -": a price for each currency, or "-" if the item isn't sold for that currency.
std::string read_seed(const Entry& shop, const std::string& line, const Names& items) {
    const auto words = split(line, " ");
    if (words.size() != 3)
        shop.fail("\"" + line + "\" needs a name and two prices; one price may be \"-\"");
    std::vector<int> row;
    for (std::size_t i = 1; i < 3; ++i)
        row.push_back(words[i] == "-" ? -1 : to_number(shop, words[i]));
    row.push_back(id_of(shop, words[0], items));
    return braced_list(row);
}

/// Reads "NAME 60 most 9": the price, and how many of the item the party may own. "once 4822" after
/// it means that the item is sold only once, and names the flag for this.
std::string read_premium_good(const Entry& shop, const std::string& line, const Names& items) {
    constexpr int kFirstFlag = 4822, kFlagCount = 2;
    const auto end = std::min(line.find(' '), line.size());
    const bool once = line.find(" once ") != line.npos;
    const auto numbers =
        match_numbers(shop, line.substr(end), once ? " N most N once N" : " N most N");
    const int price = numbers[0], max_count = numbers[1], sold_flag = once ? numbers[2] : -1;
    if (once && (sold_flag < kFirstFlag || sold_flag >= kFirstFlag + kFlagCount))
        shop.fail(
            "the number after \"once\" must be 4822 or 4823 (flags that mark the item as sold), "
            "not as in \"" +
            line + "\"");
    constexpr int kUnused = -1, kCount = 1;
    return braced_list({price, kUnused, id_of(shop, line.substr(0, end), items), kCount, max_count,
                        kUnused, sold_flag});
}

/// Writes the goods of all shops that sell for gold.
void write_shop_goods(CppFile& out, const std::vector<const Entry*>& shops,
                      const std::vector<Entry>& entries, const Names& items) {
    SoldOnceItems sold_once;
    out.begin_array("GDAT", "Table<ShopStock>", "item_shop_list");
    for (const Entry* shop : shops) {
        if (shop->has("coins")) continue;
        std::string row;
        for (const auto& [level, goods] : stock_by_story_level(*shop, entries, items, sold_once))
            row += (row.empty() ? "{{" : ", {") + std::to_string(level) + ", " + goods + "}";
        out.add_row(row + "}", std::to_string(shop->id) + " " + shop->name);
    }
    out.end_array();
}

}  // namespace

void write_shops(const Folders& folders) {
    const auto entries = read_entries(folders.content / "data/shops.txt");
    const Names items = item_names(folders.content);
    std::vector<const Entry*> numbered_shops;  // the others have tables of their own
    for (const Entry& shop : entries)
        if (shop.id >= 0) numbered_shops.push_back(&shop);
    const auto shops = sorted_by_id(numbered_shops);

    CppFile out(folders.generated / "shops.cpp", {"data/tables/shops.h"});
    write_shop_goods(out, shops, entries, items);
    out.add_array("GDAT", "List<std::string_view>", "shop_name_tbl", shops,
                  [](const Entry& e) { return literal(e.name); });
    write_exchange_goods(out, "item_guild_shop_tbl", find_shop(entries, "交換所"), "coins", items);
    write_exchange_goods(out, "item_tiketto_shop_tbl", find_shop(entries, "tickets"), "sells",
                         items);
    const auto write_rows = [&](const char* name, const char* type, const char* table, auto row) {
        const Entry& shop = find_shop(entries, name);
        out.begin_array("GDAT", type, table);
        for (const std::string& line : shop.lines("sells"))
            if (!line.empty()) out.add_row(row(shop, line, items), line.substr(0, line.find(' ')));
        out.end_array();
    };
    write_rows("seeds", "List<SeedGood>", "item_seed_shop_tbl", read_seed);
    write_rows("stones", "List<PremiumGood>", "kakin_item_para", read_premium_good);
    for (const Entry& shop : entries) shop.check_all_read();
    out.write();
}

}  // namespace tables
