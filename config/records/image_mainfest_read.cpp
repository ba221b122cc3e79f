#include "base/serialization/byte_buf.h"
#include "config/records/downloads.h"

namespace game {

// Unlike other maps, the first of several equal names counts.
void ImageMainfestVO::read(tolvi::ByteBuf& buffer) {
    buffer.Read(root_url);
    buffer.Read(cos_folder);
    buffer.Read(res_version);
    buffer.Read(total_size);

    const std::vector<std::string> names = buffer.ReadStringArray();
    tolvi::Rows<ImageFileVO> images;
    buffer.Read(images);
    if (images.Count() < names.size()) {
        engine::Throw(engine::ErrorKind::OutOfRange, "the image manifest has fewer images than names");
    }
    const auto parts = files.Open();
    for (size_t i = 0; i < names.size(); ++i) {
        if (parts.keys->Add(names[i])) parts.values->push_back(images.Any()[i]);
    }
}

}  // namespace game
