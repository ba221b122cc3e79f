#include "ui/base/row_pool.h"

#include <utility>

#include "engine/ui/pointer.h"

namespace game {

using engine::SceneObject;

void AnyRowPool::Prepare(const engine::Ref<SceneObject>& original, size_t count) {
    if (original && original_ != original) {
        // Rows of another template can't show these items.
        for (const auto& row : std::exchange(rows_, {})) {
            if (row) row->Destroy();
        }
        original_ = original;
        original_->SetActive(false);
    }
    if (!original_) count = 0;
    if (count < static_cast<size_t>(count_)) {
        // Each row may stand for the next item by now.
        for (const auto& row : rows_) {
            if (row) engine::Pointer::Current().Forget(*row);
        }
    }
    count_ = 0;  // until all of them stand there
    for (size_t i = count; i < rows_.size(); ++i) {
        if (rows_[i]) rows_[i]->SetActive(false);
    }
    if (rows_.size() < count) rows_.resize(count);
    const SceneObject* before = original_.Get();
    for (size_t i = 0; i < count; ++i) {
        if (!rows_[i]) {
            // Puts the row right behind the one before, since other things may follow the rows.
            SceneObject& row = SceneObject::Copy(*original_, original_->Parent());
            row.SetSiblingIndex(before->SiblingIndex() + 1);
            rows_[i] = row;
        }
        before = rows_[i].Get();
        rows_[i]->SetActive(true);
    }
    count_ = static_cast<int>(count);
}

SceneObject* AnyRowPool::At(size_t index) const {
    return index < rows_.size() ? rows_[index].Get() : nullptr;
}

}  // namespace game
