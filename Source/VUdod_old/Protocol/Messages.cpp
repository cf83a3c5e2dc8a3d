#include "VUdod_old/Protocol/Messages.h"

#include "VUdod_old/Protocol/types.pb.h"

namespace
{
constexpr size_t maxMessageSize = 64 << 20;

// At load, so that nothing runs with a library that does not fit the generated code.
[[maybe_unused]] const bool libraryFits = []
{
    GOOGLE_PROTOBUF_VERIFY_VERSION;
    return true;
}();
} // namespace

bool ParseMessage(google::protobuf::MessageLite& message, const void* data, size_t size)
{
    message.Clear();
    return size <= maxMessageSize && message.ParseFromArray(data, static_cast<int>(size));
}

void DropUnknownFields(mavu::love::UserInfo& info)
{
    auto drop = [](auto* message) { message->mutable_unknown_fields()->clear(); };

    drop(&info);
    if (info.has_user_info_extra())
        drop(info.mutable_user_info_extra());
    if (info.has_behaviour_to_user_info())
        drop(info.mutable_behaviour_to_user_info());
    if (!info.has_user_privilege())
        return;
    auto* data = info.mutable_user_privilege();
    drop(data);
    if (!data->has_user_privilege())
        return;
    auto* privilege = data->mutable_user_privilege();
    drop(privilege);
    if (privilege->has_extended_info())
        drop(privilege->mutable_extended_info());
}
