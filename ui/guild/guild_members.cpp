#include "ui/guild/guild_members.h"

#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "app/text/player_texts.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "ui/base/player_name.h"

namespace game {

FIELDS(GuildMemberItem_V2, is_me, icon_item, player_name, level, job_title, contribution, week_contribution,
       online);

void GuildMemberItem_V2::SetData(const UserGuildMemberVO& member, int32_t) {
    is_me.SetActive(member.session_id == Store<UserCurrentDBVO>().session_id);
    icon_item->SetData(CardOf(member));
    ShowPlayerName(player_name, member.name);
    level->SetValue(PlayerTexts::Level(member.level));
    job_title->SetValue(member.Has(GuildTitle::Member) ? "" : GameUtils::GetGuildTitleStr(member.title));
    contribution->SetValue(GameUtils::GetFullValue(member.contribution));
    week_contribution->SetValue(GameUtils::GetFullValue(member.week_contribution));
    const bool is_there = member.online != 0;
    online->SetValue(is_there ? PlayerTexts::Online(member.online)
                              : GameUtils::GetOfflineTime(member.offline_time, GameUtils::Most::SevenDays));
    online->SetColor(is_there ? engine::look::good : engine::look::note);
}

}  // namespace game
