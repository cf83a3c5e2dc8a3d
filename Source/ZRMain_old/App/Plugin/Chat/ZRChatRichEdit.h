#pragma once

#include "Platform/Graphics/FontSpec.h"
#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/RichEditCtrl.h"
#include "ZRMain_old/App/Plugin/Chat/ZRChatMessage.h"

// The chat's input. A face or a mention counts as one character in it. It takes no more than a message can
// show, in which a mention is a text.
class ZRChatRichEdit : public ComExtension<ZRChatRichEdit, CKZRichEditCtrl>
{
public:
    static constexpr GUID clsid = "{3D6B90E4-57AC-4F18-B2D9-C84E17A05F63}"_guid;
    static constexpr GUID iid = "{EEDFD405-FDAF-4A2F-BAF8-457CB4AF7D2D}"_guid;

    using Content = std::vector<Piece>;
    // What is being typed after an "@".
    struct MentionKey
    {
        std::u16string key;
        int32_t position; // of the "@"
    };

    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;

    // Null while it is empty. Caret and selection stay.
    ComPtr<IZRChatMessage> GetMessage() const;
    // Puts what GetContent gave back into the edit, which has to be empty.
    void PutBack(const Content& content);
    // What is being typed at the caret.
    std::optional<MentionKey> GetMentionKey() const;
    // The mention replaces what was typed, else the selection. False when there is no room for it.
    bool InsertMention(uint64_t uid, std::u16string_view nick, const std::optional<MentionKey>& typed);
    // The size is in units.
    static FontSpec GetDefaultFont() { return {u"Microsoft YaHei", 13}; }

private:
    void FitLimit();

    int32_t m_mostCharacters = 0;
    QVListener m_textListener;
};
using IZRChatRichEdit = ZRChatRichEdit;
