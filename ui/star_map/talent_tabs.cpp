#include "ui/star_map/talent_tabs.h"

#include "app/stores/server.h"
#include "app/text/text_of.h"
#include "engine/templates/fields.h"
#include "net/messages/endless.h"
#include "ui/star_map/star_map_events.h"
#include "ui/star_map/star_pages.h"

namespace game {

FIELDS(EndlessTagItem, infoButton, selectTag, tag_name, lockTag);
FIELDS(TalentTabs, btn_tag, current_tag_text, rename_button, In(panel_tag_gob, btn_tag_bg, tagItemList),
       renameName);

namespace {

enum SetType : int32_t { use = 1, rename = 2 };

}  // namespace

void EndlessTagItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(infoButton, Bind<&EndlessTagItem::ClickInfo>(this));
}

void EndlessTagItem::SetData(const std::string& name, int32_t tag_index, int32_t used_knowledge_index) {
    this->tag_index = tag_index;
    tag_name->SetValue(name);
    selectTag.SetActive(tag_index == used_knowledge_index);
    lockTag.SetActive(StarPages::IsLocked(tag_index));
}

void EndlessTagItem::ClickInfo() {
    if (!StarPages::TellLocked(tag_index)) EVENT_DEFINE::ENDLESS_BOOK_CHOOSE_TAG.Raise(tag_index, use);
}

void TalentTabs::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_tag, Bind<&TalentTabs::OnClickTag>(this));
    Listen(btn_tag_bg, Bind<&TalentTabs::OnClicktagClose>(this));
    Listen(rename_button, Bind<&TalentTabs::OpenRename>(this));
    Listen(EVENT_DEFINE::ENDLESS_BOOK_CHOOSE_TAG, Bind<&TalentTabs::GetChoosePageData>(this));
    OnClicktagClose();
    SetTagData();
}

void TalentTabs::SetTagData() {
    const int32_t used = StarPages::ShownIndex();
    current_tag_text->SetValue(StarPages::NameOf(used));
    for (size_t page = 0; page < tagItemList.size(); ++page) {
        const auto number = static_cast<int32_t>(page);
        tagItemList[page]->SetData(StarPages::NameOf(number), number, used);
    }
}

void TalentTabs::OnClickTag() {
    panel_tag_gob.SetActive(!panel_tag_gob.Active());
}
void TalentTabs::OnClicktagClose() {
    panel_tag_gob.SetActive(false);
}

void TalentTabs::GetChoosePageData(int32_t tag_index, int32_t type) {
    OnClicktagClose();
    StarPages::LookAt(-1);
    Server::Send(C2S_MESSAGE_TYPE::ENDLESS_ESOTERICA_RENAME,
                 {.name = StarPages::Shown().name, .current_knowledge_index = tag_index, .set_type = type});
    // Behind it comes the list, which others ask for, too.
    for (const Widget<Button>& button : {btn_tag, rename_button})
        LockUntilAnswer(button, {S2C_MESSAGE_TYPE::ENDLESS_ESOTERICA_RENAME});
}

void TalentTabs::OpenRename() {
    const int32_t page = StarPages::ShownIndex();
    renameName->Open({.title = TextOf("STAR_MAP_RENAME"), .limit = 12},
                     Callback<void(const std::string&)>([page](const std::string& name) {
                         Server::Send(C2S_MESSAGE_TYPE::ENDLESS_ESOTERICA_RENAME,
                                      {.name = name, .current_knowledge_index = page, .set_type = rename});
                     }));
}

}  // namespace game
