#include "app/feature.h"
#include "ui/battle/perks/hykes_tips_ui.h"
#include "ui/settlement/settlement_gve_rank_tips_ui.h"
#include "ui/settlement/settlement_hero_level_up_ui.h"
#include "ui/settlement/settlement_pop_ups.h"
#include "ui/settlement/settlement_report_ui.h"
#include "ui/settlement/settlement_ui.h"

namespace game {

namespace {

constexpr HallScreenRow screens[] = {
    HallScreen<SettlementHeroLevelUpUI>("mainui/hero_level_up", "settlementHeroLevelUpUI"),
    HallScreen<SettlementGveRankTipsUI>("mainui/duo_ren_rong_yao", "duo_ren_rong_yaoUIRoot"),
    HallScreen<SettlementUI>("mainui/settlement", "gve_settlementUIRoot"),
    HallScreen<SettlementEquipmentDescUI>("mainui/settlement_equipment", "settlementEquipmentDescUI"),
    HallScreen<HykesTipsUI>("mainui/hykes_tips", "hykesTipsUI"),
    HallScreen<SettlementReportUI>("mainui/settlement_report", "settlementReportUI"),
};

}  // namespace

namespace features {
extern const Feature settlement_screens{.screens = screens};
}

}  // namespace game
