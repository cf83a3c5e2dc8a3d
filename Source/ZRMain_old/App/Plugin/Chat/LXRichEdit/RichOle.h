#pragma once

#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/ClipboardCode.h"

// The callback of a rich edit: an ordered list of codecs. On the way out each adds its format; on the way in
// the first that takes the data inserts it.
class CRichOleBase : public ComClass<IQVRichEditCallback>
{
public:
    ~CRichOleBase() override;

    // The edit that it serves; null ends that.
    void SetRichEdit(CKZRichEditCtrl* edit);

    ClipboardData GetClipboardData() override;
    bool CanPaste(const ClipboardData& data) override;
    HRESULT Paste(const ClipboardData& data) override;

protected:
    CRichOleBase();

    std::vector<std::unique_ptr<CWJClipboardCode>> m_codecs;

private:
    ComPtr<CKZRichEditCtrl> m_edit;
};

// Text, faces and mentions. Every CKZRichEditCtrl starts with one.
class CWJRichOle : public ComExtension<CWJRichOle, CRichOleBase>
{
public:
    static constexpr GUID iid = "{8ECB63A2-A7B7-49DE-A68D-1BBA1D1285F0}"_guid;
    static constexpr GUID clsid = "{91C3599C-085B-4DB6-8E3F-B7AF78AE00B1}"_guid;

    CWJRichOle();
};

// Bitmaps and dropped files, for an edit that allows pictures:
//
//     callback->SetRichEdit(edit);
//     edit->SetCallback(callback);
class CKZRichOle : public ComExtension<CKZRichOle, CRichOleBase>
{
public:
    static constexpr GUID iid = "{C57782C3-D9A1-4FDD-97DC-6654EBA5DB83}"_guid;
    static constexpr GUID clsid = "{86703A7A-B225-4149-B026-252FBC364432}"_guid;

    CKZRichOle();
};
