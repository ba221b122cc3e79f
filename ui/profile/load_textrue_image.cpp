#include "ui/profile/load_textrue_image.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "app/platform/open_file_panel_manager.h"
#include "engine/core/main_thread.h"
#include "engine/core/worker_pool.h"
#include "engine/io/files.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"

namespace game {

using engine::Area;
using engine::Image;
using engine::PointerStep;
using engine::Vec2;

FIELDS(LoadTextrueImage, In(picture_gob, image), cut_frame, slider, button, cut_button);

namespace {

constexpr int most_side = 4096;  // of a picture to cut: larger ones not every device can show

// A square of the picture; x and y are pixels from the lower left corner.
Image Part(const Image& image, int x, int y, int side) {
    Image part(side, side);
    for (int row = 0; row < side; ++row) {
        for (int column = 0; column < side; ++column) {
            part.At(column, row) = image.At(std::clamp(x + column, 0, image.width - 1),
                                            std::clamp(y + row, 0, image.height - 1));
        }
    }
    return part;
}

}  // namespace

void CutFrame::OnCreate() {
    Graphic::OnCreate();
    SetBlocksTouches(false);
}

void CutFrame::Paint(const engine::Sheet& sheet) {
    const float side = sheet.Size(side_), line = sheet.Line(2);
    const engine::Rect hole = {sheet.area.x + (sheet.area.width - side) / 2,
                               sheet.area.y + (sheet.area.height - side) / 2, side, side};
    const engine::MaskHole holes[] = {{.area = hole}};
    sheet.list.Mask(sheet.area, {0.03f, 0.05f, 0.08f, 0.72f}, holes);
    sheet.list.Box(
        hole,
        {.top = {0, 0, 0, 0}, .bottom = {0, 0, 0, 0}, .border = engine::look::gold, .border_width = line});
}

void LoadTextrueImage::OnCreate() {
    BasicUIScreen::OnCreate();
    cut_frame->SetSide(frame_);
    if (!image) return;
    image->SetBlocksTouches(true);  // it's pulled
    auto& pointer = image->Object().GetOrAdd<engine::PointerListener>();
    pointer.On(PointerStep::BeginDrag).Add(Bind<&LoadTextrueImage::OnBeginDrag>(this));
    pointer.On(PointerStep::Drag).Add(Bind<&LoadTextrueImage::OnMouseDrag>(this));
}

void LoadTextrueImage::OnShow() {
    BasicUIScreen::OnShow();
    Listen(button, Bind<&LoadTextrueImage::OnClick>(this));
    Listen(cut_button, Bind<&LoadTextrueImage::OnCutClick>(this));
    Listen(slider, Bind<&LoadTextrueImage::SliderTest>(this));
}

void LoadTextrueImage::OnHide() {
    BasicUIScreen::OnHide();
    image->SetTexture({});
    texture_ = nullptr;
}

void LoadTextrueImage::Read(const std::string& path, const Callback<void(std::shared_ptr<Image>)>& done) {
    engine::WorkerPool::Shared().Post([path, done] {
        const std::optional<engine::Bytes> file = engine::ReadFile(path);
        std::optional<Image> picture = file ? engine::DecodePhoto(*file, most_side) : std::nullopt;
        const auto found = picture ? std::make_shared<Image>(std::move(*picture)) : nullptr;
        engine::MainThread::Post([done, found] { done(found); });
    });
}

void LoadTextrueImage::OnClick() {
    OpenFilePanelManager::Instance().OpenFilePanel([self = engine::Ref(this)](const std::string& path) {
        if (path.empty()) return;
        Read(path, [self](const std::shared_ptr<Image>& picture) {
            if (self && picture) self->SetPreviewTexutre(std::move(*picture), 1);
        });
    });
}

void LoadTextrueImage::SetPreviewTexutre(Image picture, float value) {
    const auto width = static_cast<float>(picture.width), height = static_cast<float>(picture.height);
    texture_ = std::make_shared<engine::Texture>(std::move(picture));
    image->SetTexture(*texture_);
    least_ = std::max(frame_ / width, frame_ / height);
    most_ = std::max(least_, 1.0f);
    slider->SetRange(least_, most_);
    slider.SetActive(most_ > least_);
    Area::Of(image->Object())->SetLayout({.size = {width, height}});
    SliderTest(std::clamp(value, least_, most_));
}

void LoadTextrueImage::SliderTest(float value) {
    if (!texture_) return;
    const Vec2 offset = Offset();
    scale_float = std::clamp(value, least_, most_);
    slider->SetValueSilently(scale_float);
    Area::Of(image->Object())
        ->SetSize({static_cast<float>(texture_->Width()) * scale_float,
                   static_cast<float>(texture_->Height()) * scale_float});
    MoveTo(offset);
}

Vec2 LoadTextrueImage::Offset() const {
    return Area::Of(image->Object())->Position();
}

// Limits the offset, so that the picture always covers the frame.
void LoadTextrueImage::MoveTo(Vec2 offset) {
    const auto within = [&](float place, int pixels) {
        const float room = std::max((static_cast<float>(pixels) * scale_float - frame_) / 2, 0.0f);
        return std::clamp(place, -room, room);
    };
    Area::Of(image->Object())
        ->SetPosition({within(offset.x, texture_->Width()), within(offset.y, texture_->Height())});
}

float LoadTextrueImage::UnitsOf(float pixels) const {
    const Area& area = *Area::Of(*picture_gob);
    return pixels * area.Size().x / std::max(area.ScreenRect().width, 1.0f);
}

void LoadTextrueImage::OnBeginDrag(const engine::PointerEvent&) {
    start_drag_pos_ = Offset();
}

void LoadTextrueImage::OnMouseDrag(const engine::PointerEvent& event) {
    if (!texture_) return;
    const Vec2 pixels = event.position - event.pressed_at;
    const Vec2 way = {UnitsOf(pixels.x), UnitsOf(pixels.y)};
    if (is_pinched) start_drag_pos_ = Offset() - way;  // one finger pulls on from there
    MoveTo(start_drag_pos_ + way);
}

std::optional<Image> LoadTextrueImage::Cut() const {
    if (!texture_) return {};
    const Image& whole = texture_->Pixels();
    const auto side = std::min({static_cast<int>(frame_ / scale_float), whole.width, whole.height});
    const Vec2 offset = Offset();
    const int x = (whole.width - side) / 2 - static_cast<int>(offset.x / scale_float);
    const int y = (whole.height - side) / 2 - static_cast<int>(offset.y / scale_float);
    return Part(whole, x, y, side);
}

void LoadTextrueImage::OnCutClick() {
    if (std::optional<Image> cut = Cut()) SetPreviewTexutre(std::move(*cut), scale_float);
}

}  // namespace game
