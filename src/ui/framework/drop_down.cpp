/*
 * Builds the month and day lists of the date picker and keeps their selections consistent. The
 * free functions reach the picker through the handle in `screen_state`; without a picker they do
 * nothing or return a default. A selection is an index into a list's entries, and since entry 0 is
 * the placeholder, the index is also the month or day number. Choosing a month, by a tap or a
 * requested step, refills the day list, because its length depends on the month. `Init` has to
 * come first, as it creates the picker and fills the lists.
 */
#include "ui/framework/drop_down.h"

#include <algorithm>
#include <array>

#include "ui/framework/layout.h"
#include "ui/framework/screen_state.h"
#include "ui/framework/scroll_list.h"

namespace seirinki::XdGUI::DropDown {
namespace {

constexpr std::string_view kTemplate = "XdGUI/Prefab/DropDownMenu";

struct DropDownEntry : UiElementsBaseList {
    using UiElementsBaseList::UiElementsBaseList;
    // Rows are reused for other entries, so the cursor has to be switched off as well as on.
    void show(const std::string& text, bool selected) {
        if (auto* label = GetText("TEXT1")) label->text = text;
        if (rt::Object* cursor = GetObj("CursorSA")) cursor->set_active(selected);
    }
};

/// One of the date picker's two drop-down lists.
class DropDownList {
  public:
    // The template must contain `select/Item`, which is dereferenced here, whereas `label` and
    // `beside` may be missing.
    DropDownList(GameLib& app, const Mapper& mapper)
        : mapper_(mapper), list_(app, mapper, *mapper.object("select/Item")) {
        label_ = mapper.get<rt::ui::Button>("label");
        if (label_) {
            label_->on_click.add([this] { is_open() ? close() : open(); });
        }
        // A tap outside the open list closes it.
        if (rt::Object* outside_area = mapper.object("beside")) {
            outside_area->add<rt::ui::PointerEvents>().on_down = [this] { close(); };
        }
    }

    int selected = 0;
    /// Number of entries by which to move the selection in the next frame, set by
    /// `ListValueAddRequest`.
    int requested_step = 0;
    bool showFlg = false;  ///< opened by `OnDropDown`
    std::function<void()> on_select, on_open;

    int size() const { return static_cast<int>(entries_.size()); }
    bool is_open() const { return popup()->active(); }
    void open() {
        // Runs first, so that the picker can close the other list before this one appears.
        if (on_open) on_open();
        popup()->set_active(true);
        fill();
    }
    void close() { popup()->set_active(false); }
    void set_entries(std::vector<std::string> entries) {
        entries_ = std::move(entries);
        // Keeps the selection if its index still exists, and otherwise goes back to the
        // placeholder. With day 31 selected, a change to February leaves 30 entries, 0 to 29, so
        // the selection becomes 0.
        select_entry(selected < size() ? selected : 0);
    }
    void select_entry(int entry) {
        // The inner `max` keeps the upper limit at 0 for an empty list, since `std::clamp` needs
        // its limits in order.
        selected = std::clamp(entry, 0, std::max(0, size() - 1));
        if (auto* text = mapper_.get<rt::ui::Text>("label/TEXT1"); text && size() > 0) {
            text->text = entries_[selected];
        }
        // An open list has to be refilled to show the new selection. A closed one is filled by
        // `open`.
        if (is_open()) fill();
    }
    void set_interactable(bool on) {
        if (label_) label_->interactable = on;
    }
    bool active() const { return mapper_.root()->active(); }
    void set_active(bool visible) { mapper_.root()->set_active(visible); }

  private:
    rt::Object* popup() const { return mapper_.object("Dropdown_List"); }
    void fill() {
        list_.Make(
            size(),
            [this](DropDownEntry& entry, int index) {
                entry.show(entries_[index], index == selected);
                entry.SetOnClickAction([this](int id) {
                    // Closing first keeps `select_entry` from refilling the list while the tap on
                    // one of its rows is still being handled.
                    close();
                    select_entry(id);
                    if (on_select) on_select();
                });
            },
            selected);
    }

    Mapper mapper_;
    UiScrollListV<DropDownEntry> list_;
    Handle<rt::ui::Button> label_;
    std::vector<std::string> entries_;
};

/// The date picker. It is destroyed together with its object.
class DatePicker : public rt::Component {
  public:
    explicit DatePicker(GameLib& app) : app_(app) {}
    DatePicker(const DatePicker&) = delete;

    bool JapanMode = true;
    PickerMode mode = PickerMode::hidden;
    // Indexed by `MonthMode` and `DayMode`. The lists register callbacks that capture their
    // address, so they must not move in memory.
    std::array<std::unique_ptr<DropDownList>, DropDownMax> elements;

    void fill_days() {
        elements[DayMode]->set_entries(day_entries(elements[MonthMode]->selected, JapanMode));
    }

  protected:
    void on_created() override {
        // The order has to match the values of `MonthMode` and `DayMode`.
        constexpr const char* kNames[] = {"Month", "Day"};
        for (std::size_t i = 0; i < elements.size(); ++i) {
            elements[i] = std::make_unique<DropDownList>(app_, Mapper(object()).child(kNames[i]));
        }
        elements[MonthMode]->on_select = [this] { fill_days(); };
        elements[MonthMode]->on_open = [this] { elements[DayMode]->close(); };
        elements[DayMode]->on_open = [this] { elements[MonthMode]->close(); };
    }
    void update() override {
        for (const auto& element : elements) {
            // Clears the request while reading it, so that a step is applied once and not again in
            // the next frame.
            const int step = std::exchange(element->requested_step, 0);
            if (step == 0) continue;
            element->select_entry(element->selected + step);
            // `select_entry` doesn't call `on_select`, so without this a new month would keep the
            // old number of days. The day list has no `on_select`, hence the check.
            if (element->on_select) element->on_select();
        }
    }

  private:
    GameLib& app_;
};

DatePicker* date_picker(GameLib& app) {
    rt::Object* object = screen_state(app).drop_down.get();
    return object ? object->get<DatePicker>() : nullptr;
}

// Returns null if there is no picker or if `element` is not the index of a list.
DropDownList* find_list(GameLib& app, int element) {
    DatePicker* picker = date_picker(app);
    const bool exists = picker && element >= 0 && element < DropDownMax;
    return exists ? picker->elements[element].get() : nullptr;
}

}  // namespace

std::vector<std::string> month_entries(bool japan) {
    if (!japan) {
        return {"mm",  "Jan", "Feb", "Mar", "Apr", "May", "Jun",
                "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};
    }
    std::vector<std::string> entries{"月"};
    for (int month = 1; month <= 12; ++month) entries.push_back(std::to_string(month));
    return entries;
}

std::vector<std::string> day_entries(int month, bool japan) {
    // By month. Index 0 means that no month is selected.
    constexpr int kDays[] = {31, 31, 29, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31};
    std::vector<std::string> entries{japan ? "日" : "dd"};
    // For month 4 this adds 1 to 30, so with the placeholder there are 31 entries.
    for (int day = 1; day <= kDays[std::clamp(month, 0, 12)]; ++day) {
        entries.push_back(std::to_string(day));
    }
    return entries;
}

void Init(GameLib& app, InitMode initMode, bool japan) {
    rt::Handle<rt::Object>& object = screen_state(app).drop_down;
    if (!object) {
        object = Layout::Create(app, kTemplate);
        if (object) object->add<DatePicker>(app);
    }
    DatePicker* picker = date_picker(app);
    if (!picker) return;
    picker->JapanMode = japan;
    // The months come before the days because `fill_days` reads the selected month. It also reads
    // `JapanMode`, which therefore has to be set by now.
    if (initMode != InitMode::day) picker->elements[MonthMode]->set_entries(month_entries(japan));
    if (initMode != InitMode::month) picker->fill_days();
}

void Delete(GameLib& app) {
    if (screen_state(app).drop_down) screen_state(app).drop_down->destroy();
    // With the handle cleared, the other functions find no picker, and the next `Init` creates a
    // new one.
    screen_state(app).drop_down = nullptr;
}

rt::Object* Object(GameLib& app) { return screen_state(app).drop_down.get(); }

void FontReset(GameLib& app, const std::shared_ptr<rt::Font>& font) {
    if (!Object(app)) return;
    for (rt::ui::Text* text : Object(app)->all<rt::ui::Text>()) text->font = font;
}

int Month(GameLib& app) {
    const DropDownList* month = find_list(app, MonthMode);
    return month ? month->selected : 0;
}

int Day(GameLib& app) {
    const DropDownList* day = find_list(app, DayMode);
    return day ? day->selected : 0;
}

// The days are refilled between the two selections, because `select_entry` doesn't do it.
// Otherwise, going from April to January 31 would stop at 30, the last entry for April. A day
// after the end of the month is reduced to the last one: month 2 with day 31 selects 29.
void DaysReset(GameLib& app, int month, int day) {
    if (!date_picker(app)) return;
    find_list(app, MonthMode)->select_entry(month);
    date_picker(app)->fill_days();
    find_list(app, DayMode)->select_entry(day);
}

void SetMode(GameLib& app, PickerMode mode) {
    DatePicker* picker = date_picker(app);
    if (!picker) return;
    picker->mode = mode;
    SetActive(app, mode != PickerMode::hidden);
    for (const auto& element : picker->elements)
        element->set_interactable(mode != PickerMode::read_only);
}

PickerMode Mode(GameLib& app) {
    return date_picker(app) ? date_picker(app)->mode : PickerMode::hidden;
}

// Switches the two lists and not the picker's object, and leaves `mode` as it is.
void SetActive(GameLib& app, bool visible) {
    for (const int i : {MonthMode, DayMode}) {
        if (DropDownList* element = find_list(app, i)) element->set_active(visible);
    }
}

bool Active(GameLib& app) {
    const DropDownList* month = find_list(app, MonthMode);
    return month && month->active();
}

void OnDropDown(GameLib& app, int element) {
    DropDownList* list = find_list(app, element);
    if (!list) return;
    list->open();
    list->showFlg = true;
}

void OffDropDown(GameLib& app, int element) {
    DropDownList* list = find_list(app, element);
    if (!list) return;
    list->close();
    list->showFlg = false;
}

bool GetOpen(GameLib& app, int element) {
    const DropDownList* list = find_list(app, element);
    return list && list->is_open();
}

bool GetOpenTap(GameLib& app, int element) {
    const DropDownList* list = find_list(app, element);
    return list && list->showFlg;
}

bool ListValueAddRequest(GameLib& app, int element, int add) {
    DropDownList* list = find_list(app, element);
    if (!list) return false;
    // The step is stored even if the result is false, and `update` then limits it to the list:
    // with December selected, adding 1 stays at 12. A second request before the next `update`
    // replaces the first.
    list->requested_step = add;
    const int new_selection = list->selected + add;
    return new_selection >= 0 && new_selection < list->size();
}

}  // namespace seirinki::XdGUI::DropDown
