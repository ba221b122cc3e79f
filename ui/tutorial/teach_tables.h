#pragma once

#include <string_view>

#include "config/records/tutorial.h"

namespace game {

// Finds the data of commands by their ids, in any table of steps. The functions return null for commands that
// the table doesn't have.
//
//     constexpr TeachTables tables = TeachTables::Of<TutorialMainConfigManager, TutorialMainConfigVO>();
struct TeachTables {
    template <class Row>
    using Find = const Row* (*)(std::string_view id);

    Find<TipsVO> tips = nullptr;
    Find<MaskVO> mask = nullptr;
    Find<HighLightVO> highlight = nullptr;
    Find<ShowArrowVO> showarrow = nullptr;
    Find<ArrowMoveVO> arrowmove = nullptr;
    Find<ShowImageVO> showimage = nullptr;
    Find<NoticVO> notic = nullptr;
    Find<HeadChatVO> headchat = nullptr;
    Find<UIMoveUpVO> uimoveup = nullptr;
    Find<InitVO> init = nullptr;

    template <class Manager, class Table>
    static constexpr TeachTables Of() {
        TeachTables all;
        if constexpr (requires(Table table) { table.tips; })
            all.tips = [](std::string_view id) { return Manager::Instance().GetTipsDataByID(id); };
        if constexpr (requires(Table table) { table.mask; })
            all.mask = [](std::string_view id) { return Manager::Instance().GetMaskDataByID(id); };
        if constexpr (requires(Table table) { table.highlight; })
            all.highlight = [](std::string_view id) { return Manager::Instance().GetHighLightDataByID(id); };
        if constexpr (requires(Table table) { table.showarrow; })
            all.showarrow = [](std::string_view id) { return Manager::Instance().GetShowArrowDataByID(id); };
        if constexpr (requires(Table table) { table.arrowmove; })
            all.arrowmove = [](std::string_view id) { return Manager::Instance().GetArrowMoveDataByID(id); };
        if constexpr (requires(Table table) { table.showimage; })
            all.showimage = [](std::string_view id) { return Manager::Instance().GetShowImageDataByID(id); };
        if constexpr (requires(Table table) { table.notic; })
            all.notic = [](std::string_view id) { return Manager::Instance().GetNoticDataByID(id); };
        if constexpr (requires(Table table) { table.headchat; })
            all.headchat = [](std::string_view id) { return Manager::Instance().GetHeadChatDataByID(id); };
        if constexpr (requires(Table table) { table.uimoveup; })
            all.uimoveup = [](std::string_view id) { return Manager::Instance().GetUIMoveUpDataByID(id); };
        if constexpr (requires(Table table) { table.init; })
            all.init = [](std::string_view id) { return Manager::Instance().GetInitDataByID(id); };
        return all;
    }
};

}  // namespace game
