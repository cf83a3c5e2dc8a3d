#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/RichOleObject.h"

#include "Platform/Core/Rects.h"
#include "Platform/Gui/IQVRichEdit.h"

RECT CKZRichOleObject::GetVisibleRect() const
{
    const IQVRichEdit* const edit = GetContainer();
    return edit ? IntersectRect(edit->GetObjectRect(*this), edit->GetClientRect()) : RECT();
}

RECT CKZRichOleObject::GetClipRelativeRect() const
{
    const IQVRichEdit* const edit = GetContainer();
    const RECT place = edit ? edit->GetObjectRect(*this) : RECT();
    return place.IsEmpty() ? RECT()
                           : OffsetRect(place, -edit->GetClientRect().left, -edit->GetClientRect().top);
}

void CKZRichOleObject::Draw(const CanvasPtr& canvas, const RECT& rect)
{
    if (IQVRichEdit* const edit = GetContainer();
        !edit || !edit->GetData()->GetNumber<int32_t>("bSkipOleObject"))
        DrawObject(canvas, rect);
}
