#include "battle/loop/lasting_news.h"

#include <utility>

#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"

namespace game {

// What is announced in this frame may only become true in its course.
void LastingNews::Add(std::function<bool()> holds, std::function<void()> tell) {
    if (!BattleUserDBManager::Instance().IsShowEffect()) return;
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    std::erase_if(news_, [now](const News& old) { return old.since != now && !old.holds(); });
    news_.push_back({now, std::move(holds), std::move(tell)});
}

void LastingNews::TellAgain() {
    std::erase_if(news_, [](const News& old) { return !old.holds(); });
    for (const News& news : news_) news.tell();
}

void ShowWhile(std::function<bool()> holds, std::function<void()> tell) {
    if (IsShownLive()) tell();
    LastingNews::Instance().Add(std::move(holds), std::move(tell));
}

void ShowFor(int32_t frames, std::function<void(int32_t left)> tell) {
    const auto left = [end = TimeUtils::GetCurrentTimeIndex() + frames] {
        return end - TimeUtils::GetCurrentTimeIndex();
    };
    ShowWhile([left] { return left() > 0; }, [left, tell = std::move(tell)] { tell(left()); });
}

}  // namespace game

INSTANCE(game::LastingNews)
