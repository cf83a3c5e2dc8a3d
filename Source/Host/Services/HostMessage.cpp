#include "Host/Services/HostMessage.h"

void HostMessage::AddElement(IZRMessageElement* element)
{
    if (element)
        m_elements.push_back(element);
}

ComPtr<IZRMessageElement> HostMessage::GetElement(uint32_t index)
{
    return index < m_elements.size() ? m_elements[index] : nullptr;
}

std::vector<RoomChat::Element> ToElements(IZRMessage& message)
{
    std::vector<RoomChat::Element> elements;
    for (uint32_t i = 0; i < message.GetElementCount(); ++i)
    {
        const auto element = message.GetElement(i);
        if (const auto text = Query<IZRTextElement>(element))
            elements.push_back({.type = RoomChat::Element::Text, .text = text->GetText()});
        else if (const auto face = Query<IZRFaceElement>(element))
            elements.push_back({.type = RoomChat::Element::Face, .face = face->GetFaceIndex()});
        else if (const auto custom = Query<IZRCustomElement>(element))
            elements.push_back(
                {.type = RoomChat::Element::Custom, .tag = custom->GetTag(), .data = custom->GetData()});
    }
    return elements;
}

static ComPtr<IZRMessageElement> ToMessageElement(const RoomChat::Element& element)
{
    if (element.type == RoomChat::Element::Text)
    {
        const auto text = Make<HostTextElement>();
        text->SetText(element.text);
        return text;
    }
    if (element.type == RoomChat::Element::Face)
    {
        const auto face = Make<HostFaceElement>();
        face->SetFaceIndex(element.face);
        return face;
    }
    const auto custom = Make<HostCustomElement>();
    custom->SetTag(element.tag);
    custom->SetData(element.data);
    return custom;
}

ComPtr<IZRMessage> ToMessage(const RoomChat::Message& said)
{
    const auto message = Make<HostMessage>(said.kind);
    message->SetSender(std::to_string(said.sender));
    for (const RoomChat::Element& element : said.elements)
        message->AddElement(ToMessageElement(element));
    return message;
}
