#pragma once

#include "Platform/Gui/IQVRichEdit.h"
#include "Platform/Gui/Listener.h"
#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/RichPicObj.h"

// A rich edit for text with faces, pictures and mentions, which it copies and pastes in the room's formats. A
// mention is a CRichAtPeerObj, given to InsertObject. A control that can do more extends this one.
class CKZRichEditCtrl : public ComExtension<CKZRichEditCtrl, IQVRichEdit>
{
public:
    static constexpr GUID iid = "{0F895987-CCDA-491B-A230-BC33D30C8E3E}"_guid;
    static constexpr GUID clsid = "{BC359A9A-EAE7-43A6-99A0-2D5767D3A184}"_guid;

    enum InsertFlags : uint32_t
    {
        Faces = 1,
        Pictures = 2
    };

    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;

    // --- Content. What is inserted takes the place of the selection, if the flags and the limit let it.

    void SetInsertFlags(uint32_t flags) { m_dwInsertFlags = flags; }
    uint32_t GetInsertFlags() const { return m_dwInsertFlags; }
    HRESULT InsertSysFace(int32_t number);
    // Raises QVEvent::PictureFileInsert for a file that exists. A picture gets an id, from 1 on, only if `id`
    // is given.
    HRESULT InsertPicture(const TRICHPICINFO& info, uint32_t* id = nullptr,
                          ComPtr<IWJRichPicObj>* picture = nullptr);
    // Gives a hidden picture its file.
    HRESULT ShowPicture(IWJRichPicObj* picture, std::u16string_view path);
    // Null unless it is in the text.
    ComPtr<IWJRichPicObj> GetPictureById(uint32_t id) const;
    int32_t GetTextLength() const { return GetLength(); }
    // The selection keeps its positions.
    void DeleteRange(int32_t start, int32_t end);
    // Null when there is no object at the point. The index is always that of the character there.
    ComPtr<IKZRichOleObj> HitTestObject(POINT screen, int32_t* index = nullptr) const;
    HRESULT WithdrawnPrivateChat();

    // --- Settings

    void SetStartIndent(int32_t twips);
    void EnableStartIndent(bool enable) { m_bStartIndent = enable; }
    // For the pictures that come from now on.
    void SetAutoFitWidth(bool fit) { m_bAutoFitWidth = fit; }
    // An embedded element is stepped over, not selected.
    void SetSkipObjectSelection(bool skip) { m_bSkipObjectSelection = skip; }
    void EnableContextMenu(bool enable) { m_bContextMenu = enable; }
    HRESULT ShowContextMenu(POINT screen);

protected:
    void OnMessage(IQVElement* source, QVMessage& message) override;

private:
    void SkipSelectedElement();

    uint32_t m_dwInsertFlags = 8 | Faces;
    uint32_t m_nLastObjectId = 0;
    bool m_bStartIndent = true;
    bool m_bAutoFitWidth = false;
    bool m_bSkipObjectSelection = true;
    bool m_bContextMenu = true;
    QVListener m_ownListener;
};
using IWJRichEditCtrl = CKZRichEditCtrl;
