#include "data/texts/names.h"

namespace seirinki::GDAT {

// clang-format off

constexpr List<std::string_view> personal_data_idx{"personal_data_idx", {
    "身　長", " ", "体　重", "好き", "嫌い",
}};

constexpr Table<std::string_view> personal_data{"personal_data", {
    {"１７８ｃｍ", "", "８０ｋｇ", "干し肉", "よくわからない"},
    {"１６２ｃｍ", "", "ひみつ", "甘い物", "戦争"},
    {"１９０ｃｍ", "", "１１０ｋｇ", "塩辛い物", "戦争"},
    {"１４５ｃｍ", "", "４０ｋｇ", "よくわからない", "よくわからない"},
    {"１７３ｃｍ", "", "ひみつ", "辛いもの", "犠牲"},
    {"１４０ｃｍ", "", "３５ｋｇ", "甘い物", "馬鹿な人"},
}};

constexpr List<std::string_view> shougouNameTbl{"shougouNameTbl", {
    "男性／？？歳／火属性",
    "女性／１９歳／光属性",
    "男性／２８歳／土属性",
    "女性／？？歳／闇属性",
    "女性／２６歳／風属性",
    "男性／１２歳／水属性",
}};

constexpr Table<ProfileChange> parsonalJyoukenTbl{"parsonalJyoukenTbl", {{}, {}, {}, {}, {}, {}}};

constexpr Table<TitleStep> shougouNameJyoukenTbl{"shougouNameJyoukenTbl", {{}, {}, {}, {}, {}, {}}};

// clang-format on

}  // namespace seirinki::GDAT
