/*
 * Reads a map object's creation data by place and type. An entry that is past the end or of
 * another type counts as missing, so the object keeps what it had.
 */
#include "game/multiplayer/replication/NetworkInitializerBase.h"

namespace {

/// The places in a map object's data.
enum class Item : std::size_t { Uid = 0, SpawnParams = 3, Scale = 4 };

template <class T>
const T* Find(const ValueList& data, Item item) {
    const auto place = static_cast<std::size_t>(item);
    return place < data.size() ? std::get_if<T>(&data[place]) : nullptr;
}

}  // namespace

void NetworkInitializerBase::TakeNameAndScale(const ValueList& data) {
    // A NaN or infinite scale is dropped here, and the name is still taken.
    if (const Vector3* scale = Find<Vector3>(data, Item::Scale); scale && scale->IsFinite())
        transform.SetLocalScale(*scale);
    if (const std::string* uid = Find<std::string>(data, Item::Uid))
        object.SetName(*uid);
}

std::string NetworkInitializerBase::SpawnParams(const ValueList& data) {
    const std::string* parameters = Find<std::string>(data, Item::SpawnParams);
    return parameters ? *parameters : "";
}
