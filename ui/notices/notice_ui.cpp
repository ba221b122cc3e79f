#include "ui/notices/notice_ui.h"

#include "app/services/notice_manager.h"
#include "app/stores/player/notice_events.h"
#include "engine/scene/runtime.h"
#include "engine/templates/fields.h"

namespace game {

FIELDS(NoticeUI, scrollSpeed, In(m_bg, m_TxtMsg));

void NoticeUI::OnShow() {
    BasicUIScreen::OnShow();
    CompleteDoRoll();
    Listen(EVENT_DEFINE::SHOW_SYSTEM_NOTICE, Bind<&NoticeUI::CompleteDoRoll>(this));
}

void NoticeUI::OnStep() {
    NoteInfo note;
    if (!m_bg || !m_TxtMsg) return;
    if (!m_bg.Active()) {
        if (NoticeManager::Instance().GetNoteInfo(note)) DoScrolling(note.msg);
        return;
    }
    engine::Area& text = *engine::Area::Of(m_TxtMsg->Object());
    const auto seconds = static_cast<float>(engine::Runtime::Current().Clock().delta);
    text.SetPosition(text.Position() - engine::Vec2{scrollSpeed * seconds, 0});
    if (text.Position().x + text.Size().x < 0) CompleteDoRoll();
}

void NoticeUI::DoScrolling(const std::string& text) {
    m_bg.SetActive(true);
    m_TxtMsg->SetValue(text);
    engine::Area& window = *engine::Area::Of(*m_bg);
    window.SetClips(true);
    engine::Area& place = *engine::Area::Of(m_TxtMsg->Object());
    place.SetLayout({.anchor_min = {0, 0.5f},
                     .anchor_max = {0, 0.5f},
                     .pivot = {0, 0.5f},
                     .position = {window.Size().x, 0},
                     .size = m_TxtMsg->NaturalSize(1e4f)});
}

}  // namespace game
