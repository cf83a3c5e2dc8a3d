#pragma once

#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/ClipboardCode.h"

struct XmlElement;

// Text with faces and mentions, as the XML of RichFormat.h. Its two dialects follow.
class CXmlClipboardCode : public CWJClipboardCode
{
public:
    void Encode(const CKZRichEditCtrl& edit, CKZOleDataSource& data) const final;
    bool CanDecode(const CKZOleDataSource& data) const final;
    bool Decode(CKZRichEditCtrl& edit, const CKZOleDataSource& data) const final;

protected:
    CXmlClipboardCode(uint32_t format, std::string_view root) : m_format(format), m_root(root) {}

    // Nothing when the encoding cannot hold it.
    virtual std::optional<std::string> ToBytes(std::u16string_view xml) const = 0;
    virtual std::u16string FromBytes(std::string_view bytes) const = 0;
    // Nothing for an element that is passed over.
    virtual std::optional<int32_t> TypeOf(const XmlElement& element) const = 0;
    virtual std::optional<int32_t> FaceOf(const XmlElement& element) const = 0;

private:
    void SetContect(CKZRichEditCtrl& edit, const XmlElement& root) const;
    // False when the edit is full.
    bool Insert(CKZRichEditCtrl& edit, const XmlElement& element) const;

    const uint32_t m_format;
    const std::string_view m_root;
};

// The room's own format, in GBK.
class ZRClipboardCode final : public CXmlClipboardCode
{
public:
    ZRClipboardCode();

private:
    std::optional<std::string> ToBytes(std::u16string_view xml) const override;
    std::u16string FromBytes(std::string_view bytes) const override;
    std::optional<int32_t> TypeOf(const XmlElement& element) const override;
    std::optional<int32_t> FaceOf(const XmlElement& element) const override;
};

// The format that the room shares with the messenger, in UTF-8.
class CWombatClipboardCode final : public CXmlClipboardCode
{
public:
    CWombatClipboardCode();

private:
    std::optional<std::string> ToBytes(std::u16string_view xml) const override;
    std::u16string FromBytes(std::string_view bytes) const override;
    std::optional<int32_t> TypeOf(const XmlElement& element) const override;
    std::optional<int32_t> FaceOf(const XmlElement& element) const override;
};
