#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/RichEditCtrl.h"

#include "Platform/Core/Files.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Core/Text.h"
#include "Platform/Gui/IQVMenu.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/Utils/Withdrawn.h"
#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/RichOle.h"
#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/RichSysFace.h"

HRESULT CKZRichEditCtrl::Create(IQVElement* parent, IKZData* data)
{
    // Edit and callback hold each other until the edit is destroyed.
    const auto callback = Make<CWJRichOle>();
    callback->SetRichEdit(this);
    SetCallback(callback);
    m_ownListener.On(this, QVEvent::RichEditNotify,
                     [this](IKZData* notice)
                     {
                         if (m_bSkipObjectSelection &&
                             notice->GetNumber<uint32_t>("dwNotify") == SelectionChanged)
                             SkipSelectedElement();
                     });
    return IQVRichEdit::Create(parent, data);
}

// --- Content

HRESULT CKZRichEditCtrl::InsertSysFace(int32_t number)
{
    if (!(m_dwInsertFlags & Faces))
        return E_FAIL;
    const auto face = Make<CRichSysFace>();
    if (const HRESULT result = face->SetFaceIndex(number); FAILED(result))
        return result;
    return InsertObject(face, true) ? S_OK : E_FAIL;
}

HRESULT CKZRichEditCtrl::InsertPicture(const TRICHPICINFO& info, uint32_t* id, ComPtr<IWJRichPicObj>* picture)
{
    const ComPtr<IQVElement> held = this;
    if (info.path && FS::IsFileExist(*info.path))
    {
        const auto files = Make<IKZArray>();
        files->Append(*info.path);
        const auto notice = Make<IKZData>();
        notice->Set("arFiles", files);
        Fire(QVEvent::PictureFileInsert, notice);
    }
    else if (info.kind != TRICHPICINFO::Later && info.kind != TRICHPICINFO::Remote)
        KZAssert(u"!\"图片文件不存在\"");
    if (!(m_dwInsertFlags & Pictures))
        return E_FAIL;

    const auto object = Make<CWJRichPicObj>();
    object->SetInfo(info);
    object->SetHidden(info.kind == TRICHPICINFO::Later);
    if (const HRESULT result = object->Load(); FAILED(result))
        return result;
    if (!InsertObject(object, info.isBelowBaseline))
        return E_FAIL;
    if (m_bAutoFitWidth)
        object->FitWidth(-1);
    if (id)
        *id = object->m_idInEdit = ++m_nLastObjectId;
    if (picture)
        *picture = object;
    return S_OK;
}

HRESULT CKZRichEditCtrl::ShowPicture(IWJRichPicObj* picture, std::u16string_view path)
{
    if (!picture ||
        std::ranges::none_of(GetContent(), [=](const Piece& piece) { return piece.object.Get() == picture; }))
        return E_NOINTERFACE;
    picture->SetHidden(false);
    return picture->SetPath(path);
}

ComPtr<IWJRichPicObj> CKZRichEditCtrl::GetPictureById(uint32_t id) const
{
    for (const Piece& piece : GetContent())
        if (const auto picture = Query<IWJRichPicObj>(piece.object); picture && picture->m_idInEdit == id)
            return picture;
    return nullptr;
}

void CKZRichEditCtrl::DeleteRange(int32_t start, int32_t end)
{
    const Range selection = GetSel();
    SetSel(start, end);
    ReplaceSel({});
    SetSel(selection.start, selection.end);
}

ComPtr<IKZRichOleObj> CKZRichEditCtrl::HitTestObject(POINT screen, int32_t* index) const
{
    const RECT place = GetScreenRect();
    const POINT point{screen.x - place.left, screen.y - place.top};
    if (index)
    {
        const int32_t caret = CharFromPos(point);
        *index = caret - (caret > 0 && point.x < PosFromChar(caret).x);
    }
    return Query<IKZRichOleObj>(ObjectFromPos(point, index));
}

HRESULT CKZRichEditCtrl::WithdrawnPrivateChat() { return RefusePrivateChat(); }

// --- Settings

void CKZRichEditCtrl::SetStartIndent(int32_t twips)
{
    constexpr int32_t twipsInAUnit = 15;
    if (m_bStartIndent)
        SetIndent(twips / twipsInAUnit);
}

void CKZRichEditCtrl::SkipSelectedElement()
{
    constexpr GUID embeddedElement = "{5AF16B64-0B61-457B-9D56-6F20D155F4FC}"_guid;
    const Range selection = GetSel();
    const auto object = selection.end == selection.start + 1 ? GetContent(selection).front().object : nullptr;
    if (void* element = nullptr; object && SUCCEEDED(object->QueryInterface(embeddedElement, &element)))
    {
        object->Release();
        SetSel(selection.end, selection.end);
    }
}

void CKZRichEditCtrl::OnMessage(IQVElement* source, QVMessage& message)
{
    if (message.number == QVMsg::RightClick)
        message.handled = SUCCEEDED(ShowContextMenu(message.point));
    IQVRichEdit::OnMessage(source, message);
}

HRESULT CKZRichEditCtrl::ShowContextMenu(POINT screen)
{
    if (!m_bContextMenu)
        return E_FAIL;
    const auto menu = Make<IQVMenu>();
    const auto add = [&](uint32_t command, std::u16string_view key, bool isEnabled, auto act)
    {
        const auto item = menu->AddItem(Util::Text::FromNumber(command), KZLoadString(key));
        item->SetEnabled(isEnabled);
        m_ownListener.On(item, QVEvent::MenuItemClick, act);
    };
    constexpr uint32_t ID_EDIT_COPY = 57634, ID_EDIT_CUT = 57635, ID_EDIT_PASTE = 57637,
                       ID_EDIT_SELECT_ALL = 57642;
    const bool hasSelection = GetSel().start != GetSel().end;
    if (!IsReadOnly())
        add(ID_EDIT_CUT, u"Rich_Menu_Cut", hasSelection, [this] { Cut(); });
    add(ID_EDIT_COPY, u"Rich_Menu_Copy", hasSelection, [this] { Copy(); });
    if (!IsReadOnly())
        add(ID_EDIT_PASTE, u"Rich_Menu_Paste", CanPaste(), [this] { Paste(); });
    add(ID_EDIT_SELECT_ALL, u"Rich_Menu_SelectAll", GetLength() > 0, [this] { SetSel(0, -1); });
    menu->Popup(screen, this);
    return S_OK;
}
