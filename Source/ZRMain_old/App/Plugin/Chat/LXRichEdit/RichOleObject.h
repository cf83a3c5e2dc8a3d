#pragma once

#include "Platform/Gui/IQVRichObject.h"

// What faces, pictures and mentions in a rich edit have in common.
class CKZRichOleObject : public ComExtension<CKZRichOleObject, IQVRichObject>
{
public:
    static constexpr GUID iid = "{51032F96-C58C-4E41-B8DE-967D2680ADEB}"_guid;

    // In pixels of the edit; empty while it is not in sight.
    RECT GetVisibleRect() const;
    // The whole object, in pixels from the corner of the edit's text.
    RECT GetClipRelativeRect() const;
    void ResetExtent() { SetExtent({1, 1}); }

    // Draws nothing while "bSkipOleObject" is set in the edit's record.
    void Draw(const CanvasPtr& canvas, const RECT& rect) final;

protected:
    virtual void DrawObject(const CanvasPtr& canvas, const RECT& rect) = 0;
};
using IKZRichOleObj = CKZRichOleObject;
