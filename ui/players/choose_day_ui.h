#pragma once

#include <cstdint>
#include <string_view>

#include "ui/base/basic_ui_screen.h"
#include "ui/lists/list_adapter.h"

namespace game {

// A year, a month or a day on its drum.
class ChooseDayInfo : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    struct ChooseDayModel {
        int32_t number = 0;
        std::string_view unit;  // text key
    };
    void SetData(const ChooseDayModel& value);

    Widget<Text> dayText;
};

// A drum; the value in the middle of its window is chosen.
class ChooseDayListAdapter : public ListOf<ChooseDayInfo::ChooseDayModel, ChooseDayInfo> {
  public:
    // Called with the value at which a pull by the player comes to rest.
    Callback<void(int32_t value)> OnSelectedValueChanged;

    void OnStart() override;
    void SetNumbers(int32_t first, int32_t count, std::string_view unit);
    void Choose(int32_t value);
    bool Rolls() const { return List() && List()->Scrolling(); }

  private:
    void OnSnapped(int index) {
        if (OnSelectedValueChanged) OnSelectedValueChanged(first_ + index);
    }

    int32_t first_ = 0;
};

// The player chooses his birthday, and is of age. EVENT_BIRTHDAY tells the choice.
class ChooseDayUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open() { Object().SetActive(true); }
    void OnClickClose();
    void OnClickSure();

    Widget<Button> closeButton;
    Widget<ChooseDayListAdapter> yearList, moonList, dayList;
    Widget<Button> sureButton;

    int32_t CurYear = -1, CurMoon = -1, CurDay = -1;

  private:
    void CreatAll();
    void OnYearChanged(int32_t year);
    void OnMonthChanged(int32_t month);
    void OnDayChanged(int32_t day) { CurDay = day; }
};

}  // namespace game
