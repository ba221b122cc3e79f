#include "ui/cosmetics/ornament_pages.h"

#include <algorithm>

#include "app/services/red_dot_manager.h"
#include "config/constants/red_dot_type.h"
#include "engine/core/error.h"

namespace game {

namespace {

template <const auto& event>
void Tell(const PlayWithAdornVO& entry) {
    if constexpr (requires { event.Raise(entry); }) {
        event.Raise(entry);
    } else {
        event.Raise(entry.id);
    }
}

using enum OrnamentType;
namespace on = EVENT_DEFINE;

constexpr OrnamentPage pages[] = {
    {ADORN_TYPE::HEAD, ICONFRAME, ROOMALL, Tell<on::INDIVIDUA_CHOOSE_USER_ICON_FRAME>},
    {ADORN_TYPE::ROOM, ROOM, ROOMALL, Tell<on::INDIVIDUA_CHOOSE_USER_ICON_FRAME>, false},
    {ADORN_TYPE::SHOW, SHOW, ROOMALL, Tell<on::INDIVIDUA_CHOOSE_USER_ICON_FRAME>},
    {ADORN_TYPE::ACHIEVE, ACHIEVE, ROOMALL, Tell<on::INDIVIDUA_CHOOSE_USER_ACHIEVE>},
    {ADORN_TYPE::DECORATION, BORDER, ROOMALL, Tell<on::INDIVIDUA_CHOOSE_USER_ICON_FRAME>, true, true},
    {ADORN_TYPE::MESSAGE_BOARD, MESSAGE, ROOMALL, Tell<on::INDIVIDUA_CHOOSE_USER_ICON_FRAME>, true, true},
    {ADORN_TYPE::INDIVIDUALBG, INDIVIDUAL_BG, OTHER, Tell<on::INDIVIDUA_CHOOSE_USER_INDIVIDUALBG>},
    {ADORN_TYPE::MAINBG, MAIN_BG, OTHER, Tell<on::INDIVIDUA_CHOOSE_USER_MAINBG>},
    {ADORN_TYPE::CARD, VISITINGCARD, OTHER, Tell<on::INDIVIDUA_CHOOSE_USER_VISITING_CARD>},
    {ADORN_TYPE::NAME, NAME, OTHER, Tell<on::INDIVIDUA_CHOOSE_USER_NAME>},
    {ADORN_TYPE::CHAT, CHAT_BG, OTHER, Tell<on::INDIVIDUA_CHOOSE_USER_CHATBG>},
    {ADORN_TYPE::RANKBG, RANK_BG, OTHER, Tell<on::INDIVIDUA_CHOOSE_USER_RANKBG>},
    {ADORN_TYPE::BATTLE_FLAG, BATTLE_FLAG, OTHER, Tell<on::INDIVIDUA_CHOOSE_USER_BATTLE_FLAG>},
};

}  // namespace

std::span<const OrnamentPage> OrnamentPage::All() {
    return pages;
}

bool OrnamentPage::HasRedDot() const {
    const bool tells = page != NAME && page != CHAT_BG;
    return tells && RedDotManager::Instance().CheckRedDot(RedDotOf(kind));
}

const OrnamentPage& OrnamentPage::Of(OrnamentType page) {
    const auto* found = std::ranges::find(pages, page, &OrnamentPage::page);
    if (found == std::end(pages)) engine::Throw(engine::ErrorKind::Argument, "there are no such ornaments");
    return *found;
}

}  // namespace game
