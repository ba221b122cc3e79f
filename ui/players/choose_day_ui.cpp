#include "ui/players/choose_day_ui.h"

#include <algorithm>
#include <chrono>
#include <ctime>

#include "app/stores/player/profile_events.h"
#include "app/text/game_clock.h"
#include "app/text/text_of.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/base/page_window.h"

namespace game {

FIELDS(ChooseDayInfo, dayText);
FIELDS(ChooseDayUI, closeButton, yearList, moonList, dayList, sureButton);

namespace {

constexpr int32_t youngest = 18, oldest = 99;  // years

// The birthday of those who come of age today.
struct LastDay {
    std::tm today = GameClock::GetDateTime(GameClock::GetCurrentSecond());
    int32_t year = today.tm_year + 1900 - youngest, month = today.tm_mon + 1, day = today.tm_mday;
};

int32_t MonthsOf(int32_t year) {
    const LastDay last;
    return year == last.year ? last.month : 12;
}
int32_t DaysOf(int32_t year, int32_t month) {
    using namespace std::chrono;
    const year_month_day_last end{std::chrono::year(year),
                                  month_day_last(std::chrono::month(static_cast<unsigned>(month)))};
    const auto days = static_cast<int32_t>(static_cast<unsigned>(end.day()));
    const LastDay last;
    return year == last.year && month == last.month ? std::min(days, last.day) : days;
}

// Gives a drum the numbers from 1 on. The chosen one stays if it's among them.
void Fit(const Widget<ChooseDayListAdapter>& drum, int32_t& chosen, int32_t count, std::string_view unit) {
    chosen = std::min(chosen, count);
    if (drum->GetItemsCount() != count) drum->SetNumbers(1, count, unit);
    if (drum->Rolls() || drum->IsDragging()) return;  // and tells where it comes to rest
    drum->Choose(chosen);
}

}  // namespace

void ChooseDayInfo::SetData(const ChooseDayModel& value) {
    dayText->SetValue(engine::Concat(value.number, TextOf(value.unit)));
}

// ---- a drum

void ChooseDayListAdapter::OnStart() {
    ListOf::OnStart();
    if (!List()) return;
    List()->snaps = true;
    List()->snapped.Add(Bind<&ChooseDayListAdapter::OnSnapped>(this));
}

void ChooseDayListAdapter::SetNumbers(int32_t first, int32_t count, std::string_view unit) {
    if (!List()) return;
    // Leaves room above and below, so that the first and the last value can come to the middle, too.
    constexpr float row = 48;
    List()->padding.top = List()->padding.bottom = (engine::Area::Of(List()->Object())->Size().y - row) / 2;
    first_ = first;
    std::vector<ChooseDayInfo::ChooseDayModel> values;
    for (int32_t number = first; number < first + count; ++number) values.push_back({number, unit});
    SetData(std::move(values));
}

void ChooseDayListAdapter::Choose(int32_t value) {
    ScrollTo(value - first_, engine::centred);
}

// ---- all three

void ChooseDayUI::OnShow() {
    BasicUIScreen::OnShow();
    PageWindow::On(this);
    Listen(closeButton, Bind<&ChooseDayUI::OnClickClose>(this));
    Listen(sureButton, Bind<&ChooseDayUI::OnClickSure>(this));
    CurYear = 2001;
    CurMoon = CurDay = 1;
    yearList->OnSelectedValueChanged = Bind<&ChooseDayUI::OnYearChanged>(this);
    moonList->OnSelectedValueChanged = Bind<&ChooseDayUI::OnMonthChanged>(this);
    dayList->OnSelectedValueChanged = Bind<&ChooseDayUI::OnDayChanged>(this);
    FillLater(dayList, Bind<&ChooseDayUI::CreatAll>(this));
}

void ChooseDayUI::CreatAll() {
    constexpr int32_t years = oldest - youngest;
    yearList->SetNumbers(LastDay().year - years, years + 1, "SYSTEM_TIPS_393");
    yearList->Choose(CurYear);
    OnYearChanged(CurYear);
}

void ChooseDayUI::OnYearChanged(int32_t year) {
    CurYear = year;
    Fit(moonList, CurMoon, MonthsOf(year), "SYSTEM_TIPS_392");
    OnMonthChanged(CurMoon);
}

void ChooseDayUI::OnMonthChanged(int32_t month) {
    CurMoon = month;
    Fit(dayList, CurDay, DaysOf(CurYear, month), "DAY_OF_MONTH");
}

void ChooseDayUI::OnClickClose() {
    CancelCall(Bind<&ChooseDayUI::OnClickSure>(this));
    Object().SetActive(false);
}

void ChooseDayUI::OnClickSure() {
    // What a drum comes to rest at counts.
    if (yearList->Rolls() || moonList->Rolls() || dayList->Rolls())
        return CallLater(0, Bind<&ChooseDayUI::OnClickSure>(this));
    std::tm midnight = {};
    midnight.tm_year = CurYear - 1900;
    midnight.tm_mon = CurMoon - 1;
    midnight.tm_mday = CurDay;
    midnight.tm_isdst = -1;
    OnClickClose();
    EVENT_DEFINE::EVENT_BIRTHDAY.Raise(int64_t{std::mktime(&midnight)} * 1000);
}

}  // namespace game
