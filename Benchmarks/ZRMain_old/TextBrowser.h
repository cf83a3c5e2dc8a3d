#pragma once

#include "Platform/Core/Format.h"
#include "Platform/Graphics/Private/Picture.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/RichImage/FaceMgrEx.h"

#include <QScrollBar>
#include <QTextBrowser>

// A chat line of about 40 characters: a name, then two lines of text and a face.
struct SampleLine
{
    static constexpr int32_t face = 0;

    explicit SampleLine(uint32_t number, uint32_t length = 30, bool isLatin = false)
        : nick(Format(u"月光下的人%u:", number % 50))
    {
        for (uint32_t i = 0; i < length; ++i)
        {
            const uint32_t dice = number * 31 + i * 7;
            text += isLatin ? char16_t(dice % 6 ? u'a' + dice % 26 : u' ') : char16_t(0x4E00 + dice % 500);
        }
    }

    std::u16string nick, text;
};

// Shows the same lines with Qt's own text view, scrolled to the end: our chat view is measured against it.
class TextBrowser
{
public:
    TextBrowser(int32_t kept, SIZE size) : m_picture(size.cx, size.cy, QImage::Format_RGB32)
    {
        QFont font("Noto Sans CJK SC");
        font.setPixelSize(13);
        m_browser.setFont(font);
        m_browser.setFrameShape(QFrame::NoFrame);
        m_browser.document()->setMaximumBlockCount(kept);
        m_browser.document()->addResource(QTextDocument::ImageResource, QUrl("face"),
                                          Picture::Load(TFACE::PathOf(SampleLine::face))->At({24, 24}));
        m_link.setAnchor(true);
        m_link.setAnchorHref("nick");
        m_link.setForeground(Qt::gray);
        m_link.setFontUnderline(true);
        m_browser.resize(size.cx, size.cy);
        m_browser.show();
    }

    void Append(const SampleLine& line)
    {
        QTextCursor cursor(m_browser.document());
        cursor.movePosition(QTextCursor::End);
        cursor.beginEditBlock();
        cursor.insertBlock();
        cursor.insertText(QString::fromStdU16String(line.nick), m_link);
        cursor.insertText(QChar(QChar::LineSeparator) + QString::fromStdU16String(line.text), {});
        cursor.insertImage("face");
        cursor.endEditBlock();
        ShowEnd();
    }
    void SetWidth(int32_t width)
    {
        m_browser.resize(width, m_picture.height());
        ShowEnd();
    }
    void Paint() { m_browser.render(&m_picture); }

private:
    // Asking for the height makes the document finish its layout.
    void ShowEnd() { m_browser.verticalScrollBar()->setValue(int(m_browser.document()->size().height())); }

    QTextBrowser m_browser;
    QTextCharFormat m_link;
    QImage m_picture;
};
