#pragma once

#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/RichImage/RichImgMgr.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/RichText/IRichTextEvent.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/UIBase/Canvas.h"

// What all items of a view share.
struct TRICHOBJECTS
{
    CFontTable fonts;
    CLinkMgrEx links;
    CRichImgMgr pictures;
};

// A picture to be added.
struct TRICHIMAGE
{
    std::u16string path;
    RunKind kind = RunKind::Photo;
    std::u16string caption; // its tip
    bool isLink = false;
    uint32_t param1 = 0;
    uint32_t param2 = 0;
    int32_t faceNumber = -1;       // the number under which a face is copied
    std::optional<SIZE> size = {}; // in units; by default, the file's own
};

struct TSELCOLORS
{
    COLORREF active = 0x6A240A;
    COLORREF inactive = 0x7E7E7E;
    COLORREF text = 0xFFFFFF;
};

// The content of one item: a row of runs, each one cluster or one picture, and the lines that they make. A
// line may break between any two runs, unless they are letters that join. It is measured at once, and shaped
// when it is first seen or touched.
//
// Distances are set in units. Sizes and places are returned in pixels from the text's top left corner, as of
// the last Compose. Positions count runs; -1 is the end.
class CRichText
{
public:
    enum class Align
    {
        Left,
        Centre,
        Right
    };
    enum class VAlign
    {
        Top,
        Bottom,
        Centre
    };
    struct Selection
    {
        int32_t start = -1;
        int32_t end = -1; // the one that the pointer moves

        bool operator==(const Selection&) const = default;
    };
    struct Hit
    {
        enum Where
        {
            Outside,
            BeforeLine,
            AfterLine,
            OnRun
        };
        Where where = Outside;
        int32_t caret = -1;
        int32_t run = -1; // this and the rectangle are set only for OnRun
        RECT rect;
    };

    static constexpr COLORREF defaultLinkColour = 0xCA7B00;

    CRichText() = default;
    virtual ~CRichText() = default;
    CRichText(const CRichText&) = delete;
    CRichText& operator=(const CRichText&) = delete;

    // --- Set-up and content (RichText.cpp)

    void SetObjects(TRICHOBJECTS* objects) { m_objects = objects; }
    void SetEventSink(IRichTextEvent* sink) { m_sink = sink; }
    void SetMargins(const RECT& margins);
    void SetLineParams(int32_t firstIndent, int32_t otherIndent);
    void SetLineSpacing(int32_t spacing);
    void SetAlign(Align align);
    void SetVAlign(VAlign align);
    // A colour that is noColour leaves the old one.
    void SetSelColors(const TSELCOLORS& colours);
    void SetShowPressed(bool show) { m_showsPressed = show; }

    // These settings are for later content. By default, links are underlined only under the pointer.
    void SetFont(std::u16string_view name, int32_t size, uint32_t style);
    void SetTextColor(COLORREF colour, COLORREF background = noColour);
    void SetLinkUnderline(bool always) { m_underlinesLinks = always; }
    // Whether the text that is added from now on is said by somebody: then a paragraph runs as the script of
    // its first letter does. What the room itself says runs to the right, also when it begins with a name.
    void SetSpeech(bool isSpeech) { m_isSpeech = isSpeech; }

    // Text, links and pictures are added at the end. CR breaks the line; LF, like every other control
    // character, becomes a blank. AddText returns the number of UTF-16 units.
    int32_t AddText(std::u16string_view text);
    // The functions below return the id of what they have added, or 0.
    uint32_t AddLink(TRICHLINK link, COLORREF colour = noColour);
    // A mention has the direction that it would have alone. Its id must not be 0, and separates it from a
    // mention that follows.
    uint32_t AddAtText(uint32_t mentionId, std::u16string_view name, COLORREF colour);
    uint32_t AddImage(const TRICHIMAGE& image, uint32_t* linkId = nullptr);
    uint32_t ReplaceImage(uint32_t placementId, const TRICHIMAGE& image, uint32_t* linkId = nullptr);
    uint32_t UpdateLink(uint32_t linkId, std::u16string_view text, COLORREF colour, COLORREF background);
    void RemoveLink(uint32_t linkId) { UpdateLink(linkId, {}, noColour, noColour); }
    // The link's text stays, as plain text.
    void ClearLinkFlag(uint32_t linkId);
    void Clear();

    bool IsEmpty() const { return m_runs.empty(); }
    bool HasImages() const;
    bool HasAnimation() const;

    // --- Lines (RichTextLines.cpp)

    // Breaks the text into lines again, if its content or this width makes that necessary.
    virtual void Compose(int32_t width);
    // Between SuspendCompose and ResumeCompose, the lines stay as they are.
    void SuspendCompose() { m_isSuspended = true; }
    void ResumeCompose();
    bool IsComposeSuspended() const { return m_isSuspended; }
    virtual int32_t GetWidth() const;
    int32_t GetHeight() const { return m_height; }
    // Paints the text with its corner at the origin; only the lines that reach into the clip.
    void OnPaint(CCanvas& canvas, POINT origin, const RECT& clip) const;
    Hit HitTest(POINT point) const;
    std::vector<RECT> GetPlacesOf(const TRICHIMGEX& picture) const;

    // --- Pointer and selection (RichTextMouse.cpp). True means that the text looks different now.

    void OnLButtonDown(POINT point);
    void OnLButtonUp(POINT point);
    void OnLButtonDblClk(POINT point);
    void OnRButtonUp(POINT point);
    bool OnMouseMove(POINT point);
    // The origin is the text's corner in the view.
    void OnMouseHover(POINT point, POINT origin);
    bool OnMouseLeave();
    // The path of the photo's file; empty if there is no photo.
    std::u16string GetPhotoAt(POINT point) const;

    bool SetSel(int32_t start, int32_t end);
    Selection GetSel() const { return m_selection; }
    bool SelectAll() { return SetSel(0, -1); }
    void CollapseSelection();
    void ClearPressed() { m_pressedPicture = -1; }
    int32_t GetSelCount() const;
    // Pictures become blanks.
    std::u16string GetSelText() const;
    // The selection as XML elements for the clipboard: texts and faces.
    std::u16string GetSelRichFmt() const;

protected:
    // Called for a click that was on no link.
    virtual void OnPlainClick() {}
    // Keeps pixels free above and below the text, for an element that belongs to it.
    void Reserve(int32_t above, int32_t below);
    void MarkChanged();
    IRichTextEvent* GetSink() const { return m_sink; }
    const RECT& GetMarginsInPixels() const { return m_margins; }

private:
    struct Looks
    {
        const TextRuler* font = nullptr;
        COLORREF colour = 0;
        COLORREF background = noColour;
        uint32_t linkId = 0; // of a mention or a picture that is no link: the caller's number
        bool isLink = false;
        bool isUnderlined = false;
        bool isSpeech = false;
    };
    struct TRICHOBJTEX
    {
        RunKind kind;
        Looks looks;
        double width = 0;
        int32_t height = 0;
        std::u16string text = {}; // empty for a picture and a line break
        bool isJoined = false;    // to the letter before it
        const TRICHIMGPOS* placement = nullptr;

        bool IsBreak() const { return text.empty() && !placement; }
        // A mention, or the sender's name: it has the direction that it would have alone.
        bool IsName() const { return looks.linkId && !placement && !(looks.isLink && looks.isSpeech); }
        std::u16string_view GetText() const { return IsBreak() ? u"\r\n" : std::u16string_view(text); }
    };
    struct TRICHLINEEX
    {
        int32_t top;
        int32_t height;
        int32_t width; // without the indent
        int32_t first;
        int32_t last; // one past; the break that ends a line is not in it
        bool runsLeft;
        // Null before the line is first seen or touched.
        mutable std::unique_ptr<const TextLine> text;
    };
    using Runs = std::vector<TRICHOBJTEX>;

    int32_t Count() const { return int32_t(m_runs.size()); }
    bool HasObjects() const;
    Looks PlainLooks();
    Looks LinkLooks(uint32_t linkId, COLORREF colour, COLORREF background);
    static Runs MakeRuns(std::u16string_view text, const Looks& looks);
    std::optional<TRICHOBJTEX> MakePicture(const TRICHIMAGE& image);
    uint32_t NewLink(TRICHLINK link);
    void Append(Runs runs);
    // Releases the pictures of the replaced runs, and then these links.
    void Replace(int32_t first, int32_t last, Runs runs, const std::vector<uint32_t>& goneLinks);

    void ComposeLine();
    // The index after the last run that fits into so many pixels.
    int32_t FindLineEnd(int32_t first, int32_t room);
    bool FitPicture(TRICHOBJTEX& run) const;
    bool RunsLeft(int32_t paragraph) const;
    int32_t Indent(int32_t firstRun) const { return firstRun ? m_otherIndent : m_firstIndent; }
    int32_t LineLeft(const TRICHLINEEX& line) const;
    // How far a run of that height stands below the top of the line.
    int32_t RunTop(const TRICHLINEEX& line, int32_t height) const;
    std::span<const TRICHOBJTEX> RunsOf(const TRICHLINEEX& line) const
    {
        return std::span(m_runs).subspan(line.first, line.last - line.first);
    }
    const TextLine& Shaped(const TRICHLINEEX& line) const;
    // As wide as the run, and as high as the line.
    RECT ColumnRect(const TRICHLINEEX& line, int32_t index) const;
    RECT RunRect(const TRICHLINEEX& line, int32_t index) const;
    void PaintLine(CCanvas& canvas, const TRICHLINEEX& line, POINT origin, const RECT& clip) const;
    void PaintSelectedText(CCanvas& canvas, const TRICHLINEEX& line, POINT origin) const;
    void PaintPicture(CCanvas& canvas, int32_t index, const RECT& rect) const;

    // The first selected run, and one past the last.
    std::pair<int32_t, int32_t> SelectedRange() const;
    bool IsSelected(int32_t index) const;
    const TRICHOBJTEX* RunOf(const Hit& hit) const { return hit.run < 0 ? nullptr : &m_runs[hit.run]; }
    std::optional<TRICHLINK> LinkOf(const Hit& hit) const;
    void Press(const Hit& hit);
    // Answers whether this is another link than before.
    bool HoverLink(uint32_t linkId);
    void TellPictureDblClick(const TRICHOBJTEX& run);
    std::u16string TipOf(const TRICHOBJTEX& run) const;
    void HideTip();

    TRICHOBJECTS* m_objects = nullptr;
    IRichTextEvent* m_sink = nullptr;

    TRICHFONT m_font;
    COLORREF m_colour = 0;
    COLORREF m_background = noColour;
    bool m_underlinesLinks = false;
    bool m_isSpeech = false;
    Runs m_runs;
    std::vector<uint32_t> m_linkIds;

    RECT m_margins;
    int32_t m_reservedAbove = 0;
    int32_t m_reservedBelow = 0;
    int32_t m_firstIndent = 0;
    int32_t m_otherIndent = 0;
    int32_t m_lineSpacing = 0;
    Align m_align = Align::Left;
    VAlign m_vAlign = VAlign::Bottom;

    std::vector<TRICHLINEEX> m_lines;
    int32_t m_width = 0;
    int32_t m_height = 0;
    int32_t m_widestOther = 0; // of the lines after the first, with their indent
    bool m_isCramped = false;  // more room would change the lines
    bool m_isChanged = true;
    bool m_isSuspended = false;

    TSELCOLORS m_selColours;
    bool m_showsPressed = true;
    Selection m_selection;
    int32_t m_pressedPicture = -1;
    int32_t m_tippedRun = -1;
    uint32_t m_hoveredLink = 0;
    std::optional<POINT> m_pressPoint; // while a release could make a click
    std::optional<uint64_t> m_lastClick;
};
