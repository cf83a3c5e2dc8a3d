#include "ZRMain_old/App/Plugin/Profile/ZRProfile.h"

#include "Platform/Core/Text.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/user.pb.h"

using namespace mavu::love;

namespace
{
std::vector<std::u16string> Wide(const google::protobuf::RepeatedPtrField<std::string>& words)
{
    std::vector<std::u16string> wide;
    for (const std::string& word : words)
        wide.push_back(Util::Convert::WSFromUtf8(word));
    return wide;
}
} // namespace

HRESULT ZRProfile::RequestUserTags()
{
    const auto onReply = [this](const ZRReply& reply, const GetUserTagsRsp& tags)
    {
        if (reply.code == ErrorCode::TimeOut)
            return Util::Log::Write(Util::Log::Failure, u"ZRProfile", u"cmd  %u send time out",
                                    Command::GetUserTags.number);
        if (!reply.Succeeded())
            Util::Log::Write(Util::Log::Failure, u"ZRProfile", u"error code = %d", reply.code);
        Fire(&IZRProfileEvt::OnGetUserTags, Wide(tags.user_tags()), Wide(tags.trends()),
             Wide(tags.dosomethings()));
    };
    return m_question.Ask(Command::GetUserTags, GetUserTagsReq(), onReply) ? S_OK : E_FAIL;
}
