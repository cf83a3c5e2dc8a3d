#pragma once

#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/IChatEventEx.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/ItemFrames.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/ItemLayout.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/Press.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/RepaintGate.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/RichImage/FaceMgrEx.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/ViewSelection.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/Utils/QVEventHelper.h"

// A list of messages that scrolls, drawn into one element. An item is begun, then filled:
//
//     view.NewItem(type);
//     view.AddLink({.text = nick, .param1 = uid});
//     view.AddText(u"你好");
//     view.AddSysFace(4);
//
// Changes are laid out when the layout is next needed, and only visible items are painted. The view follows
// its newest item until the user scrolls away from it; from then on, the visible items stay in place.
//
// Distances are set in units, and fonts in points; scroll positions and offsets are pixels.
class CChatViewEx : public CDuiCtrl, protected IRichTextEvent, private IQVEventHandler
{
public:
    // Indexes for SetColor.
    enum Colour : size_t
    {
        WarningTips = 6,
        AlarmTips = 7,
        OtherTips = 8,
        TicketLinks = 9,
        UrlLinks = 13
    };
    // Kinds of tips, by their icons. Any other number is red, in the colour of warnings.
    enum Tips : int32_t
    {
        NoIcon = -1,
        Notice = 0,
        Remind = 1,
        Warning = 2,
        Red = 3,
        Green = 4,
        Yellow = 5,
        Bare = 8
    };
    struct ScrollInfo
    {
        int32_t max; // the height of all content
        int32_t pos;
    };

    static constexpr int32_t tipsItemType = 2;

    CChatViewEx();
    ~CChatViewEx() override;

    // --- Life and set-up (ChatViewEx.cpp)

    bool Create(IQVElement* parent);
    // Called automatically when the parent is destroyed.
    void Destroy();
    IQVElement* GetElement() const { return m_element; }
    void SetVisible(bool show) override;
    void ShowElement(bool show) { SetVisible(show); }
    // The margins of the element in its parent.
    void SetViewRect(const RECT& margins);
    void AddEventHandler(IChatEventEx* handler);
    void RemoveEventHandler(IChatEventEx* handler) { m_handlers.Remove(handler); }

    // Below 1: no limit. The oldest items are removed when the next one is added.
    void SetMaxItem(int32_t count);
    void SetAppendAtBottom(bool atBottom) { m_layout.newestIsLast = atBottom; }
    void SetColor(size_t index, COLORREF colour);
    void SetTipIcon(int32_t kind, std::u16string_view path);
    void SetFontSizeRange(int32_t least, int32_t most) { m_fontSizes = std::minmax(least, most); }
    void SetImageMaxSize(SIZE size) { m_objects.pictures.maxSize = size; }
    void AddKeyword(TTEXTKEYWORD keyword) { m_filter.AddKeyword(std::move(keyword)); }
    void RemoveKeyword(std::u16string_view text) { m_filter.RemoveKeyword(text); }

    // These settings apply to items that are added from now on.
    void SetLinkUnderline(bool always) { m_itemLooks.underlinesLinks = always; }
    void SetItemPadding(const RECT& padding) { m_itemLooks.padding = padding; }
    void SetShowPressed(bool show) { m_itemLooks.showsPressed = show; }
    void SetSelColors(const TSELCOLORS& colours) { m_itemLooks.selection = colours; }

    // --- Items and their content (ChatViewEx.cpp)

    // Adds an item, which is the current one from now on. Null if no item can be made.
    CViewItemBase* NewItem(int32_t type, bool atTop = false, uint32_t param = 0);
    CViewItemBase* GetCurrentItem() const { return m_current; }
    bool RemoveItem(int32_t index);
    int32_t RemoveItemsByType(int32_t type);
    void Clear();
    bool IsEmpty() const { return m_items.IsEmpty(); }

    // For the current item. Without one, font and colours apply to all later items.
    void SetFont(std::u16string_view name, int32_t size, uint32_t style, COLORREF colour);
    void SetTextColor(COLORREF colour, COLORREF background = noColour);
    void SetItemLineSpacing(int32_t spacing);
    void SetItemLinkUnderline(bool always);

    // These functions add to the current item. An id of 0 means that nothing was added.
    bool AddText(std::u16string_view text, bool parseAddresses = false, bool parseTickets = false);
    uint32_t AddLink(TRICHLINK link, COLORREF colour = noColour);
    bool AddSysFace(int32_t number);
    uint32_t AddImage(const TRICHIMAGE& image, uint32_t* linkId = nullptr);
    // The view places and shows the element, and destroys it with its item. See QVObjt for the values.
    uint32_t AddQVObjt(IQVFrame* element, uint32_t value1 = 0, uint32_t value2 = 0);
    // Adds the tip as an item of its own. Without a colour, the tip has that of its kind.
    bool AddTips(std::u16string_view text, COLORREF colour, int32_t kind);

    uint32_t ReplaceImg(uint32_t placementId, const TRICHIMAGE& image, uint32_t* linkId = nullptr);
    uint32_t UpdateItemLink(uint32_t linkId, CViewItemBase* item, std::u16string_view text, COLORREF colour,
                            COLORREF background = noColour);
    bool ClearItemLink(CViewItemBase* item, uint32_t linkId);
    uint32_t GetQVObjtValue(uint32_t id) const;
    bool RemoveQVObjt(const IQVFrame* element);
    bool RemoveQVObjtById(uint32_t id);

    // --- Layout, scrolling and painting (ChatViewExLayout.cpp)

    void SetMargins(const RECT& margins);
    void SetBottomSpace(int32_t height);
    void SetBackground(bool transparent, COLORREF colour);
    void SetEmptyImage(std::u16string_view path);
    void SetScrollBarWidth(int32_t width);
    void SetScrollBarImage(uint32_t part, uint32_t state, std::u16string_view path, const RECT& nineGrid);

    // While scrolling is locked, the view does not follow its newest item.
    void SetScrollLock(bool lock);
    bool GetScrollLock() const { return m_layout.IsHeld(); }
    ScrollInfo GetScrollInfo();
    void SetScrollPos(int32_t position);
    void ScrollToEnd(bool bottom) { SetScrollPos(bottom ? INT32_MAX : 0); }
    bool IsScrollAtEnd();
    // The item's top in the content; no value if the item is not in the view, or has another tag.
    std::optional<int32_t> GetItemOffset(const CViewItemBase* item, uint32_t tag);
    // False also if the picture's item has been removed.
    bool IsPictureInSight(uint32_t placementId);

    void Redraw();
    // Gathers the repaints of 100 ms into one.
    void SetTimerPaint(bool gather) { m_repaints.SetGathers(gather); }
    // Between BeginUpdate and EndUpdate, the view asks for no repaint.
    void BeginUpdate() { m_repaints.Close(); }
    void EndUpdate() { m_repaints.Open(); }

    // --- Selection and clipboard (ChatViewExMouse.cpp)

    void SelectAll();
    // The number of selected runs, as CRichText counts them.
    int32_t GetSelectedCount() const { return m_selection.CountRuns(); }
    void Copy();
    bool CopyText(std::u16string_view text);
    // The photo that was last right-clicked or double-clicked.
    const std::u16string& GetPicturePath() const { return m_picturePath; }
    bool CopyImage();
    bool SaveImage(std::u16string_view path);

protected:
    // --- For views that extend this one

    // A view that keeps a pool of items takes them from there, and gets them back empty.
    virtual std::unique_ptr<CViewItemBase> CreateItem(int32_t type, uint32_t param);
    virtual void DeleteItem(std::unique_ptr<CViewItemBase>) {}
    virtual void ReleaseAllItems() {}
    // InitScrollBar and InitTipIcons are called during Create.
    virtual void InitScrollBar() {}
    virtual void InitTipIcons();
    // Tells the handlers that a tip is shown; null when the tip has gone.
    void OnHoverTip(IUnknown* tip, uint32_t value);

    CDuiScrollBar& GetScrollBar() { return m_bar; }
    void SetDefaultFace(std::u16string_view name) { m_itemLooks.font.name = name; }
    void SetImageFixedSize(SIZE size) { m_objects.pictures.fixedSize = size; }
    void SetItemAlign(CRichText::Align align, CRichText::VAlign vAlign);

    void OnLinkClick(const TRICHLINK& link) override;
    void OnLinkRClick(const TRICHLINK& link) override;
    void OnItemClick(const TCLICKDATA&) override {}
    void OnPictureDblClick(RunKind kind, uint32_t placementId, uint32_t linkId,
                           const std::u16string& path) override;
    void ShowTip(std::u16string_view, const RECT&, uint32_t) override {}
    bool IsActive() const override { return true; }

private:
    struct ItemLooks
    {
        TRICHFONT font;
        COLORREF colour = 0;
        COLORREF background = noColour;
        CRichText::Align align = CRichText::Align::Left;
        CRichText::VAlign vAlign = CRichText::VAlign::Centre;
        RECT padding{0, 2, 0, 2};
        TSELCOLORS selection;
        bool underlinesLinks = true;
        bool showsPressed = false;
    };

    // ChatViewEx.cpp
    bool HasCurrent() const;
    void Prepare(CViewItemBase& item);
    void Trim();
    void RemoveAllItems();
    void OnLinkRemove(const TRICHLINK& link);
    void OnFrameRemove(IQVFrame* element, uint32_t recordId, uint32_t value2) final;

    // ChatViewExLayout.cpp
    void OnTextChanged(const CRichText& text) final;
    // To be called when the items from this index on may have moved.
    void RecalcLayout(int32_t from = 0);
    void EnsureLayout();
    void PlaceFrames();
    void OnVScroll(Scroll code, int32_t position) override;
    bool OnMouseWheel(uint32_t flags, int32_t delta, POINT point) override;
    void OnSize(SIZE size) override;
    void Invalidate();
    void OnRepaintRequest(const CDuiCtrl& sender) override { m_repaints.Ask(sender.GetRect()); }
    void OnNextFrame(const TRICHIMGEX& picture);
    void OnPaint(const CanvasPtr& surface, const RECT& dirty) override;
    void DrawEmptyImage(CCanvas& canvas);

    // ChatViewExMouse.cpp
    POINT ToItem(int32_t index, POINT point) const;
    // What a press there is meant for: the item that stood there when the hand set out, and the point in it.
    // Without items, the index is -1.
    std::pair<int32_t, POINT> AimOf(POINT point) const;
    bool IsOnBar(POINT point) const { return m_bar.IsVisible() && m_bar.GetRect().Contains(point); }
    void OnLButtonDown(uint32_t flags, POINT point) override;
    void OnLButtonUp(uint32_t flags, POINT point) override;
    void OnRButtonDown(uint32_t flags, POINT point) override;
    void OnRButtonUp(uint32_t flags, POINT point) override;
    void OnMouseMove(uint32_t flags, POINT point) override;
    void OnMouseHover(POINT point) override;
    void OnMouseLeave() override;
    bool OnKeyDown(uint32_t key, uint32_t flags) override;
    QVCursor OnSetCursor() override { return m_cursor; }
    void SetCursorType(QVCursor cursor) final { m_cursor = cursor; }
    bool IsLButtonDown() const final { return m_press.IsDown(); }
    void MatchButton(bool isDown);
    void ScrollAtEdges(POINT point);
    void Hover(CViewItemBase* item);

    ComPtr<IQVElement> m_element;
    RECT m_viewRect{0, 8, 8, 10};
    QVEventHelper m_events;
    QVListener m_listener;
    SinkList<IChatEventEx> m_handlers;

    TRICHOBJECTS m_objects;
    CFaceMgrEx m_faces;
    TextFilter m_filter;
    ItemLooks m_itemLooks;
    std::pair<int32_t, int32_t> m_fontSizes{8, 22};
    std::array<COLORREF, UrlLinks + 1> m_colours{};
    std::vector<std::u16string> m_tipIcons;

    CItemStack m_items;
    CViewItemBase* m_current = nullptr;
    int32_t m_maxItems = -1;
    CItemFrames m_frames{m_items};
    CDuiScrollBar m_bar;
    CItemLayout m_layout{*this, m_items, m_bar};

    std::optional<COLORREF> m_background = 0x222023;
    std::u16string m_unloadedEmptyImage;
    CTinyImage m_emptyImage;
    CRepaintGate m_repaints;

    CViewSelection m_selection{m_items};
    CPress m_press;
    POINT m_pressInItem;
    CViewItemBase* m_rightPressed = nullptr;
    POINT m_rightPressInItem;
    CViewItemBase* m_hovered = nullptr;
    QVCursor m_cursor = QVCursor::Text;
    bool m_isMouseInside = false;
    bool m_isTipShown = false;
    std::u16string m_picturePath;
};
