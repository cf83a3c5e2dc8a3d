#pragma once

#include "Platform/Com/ComClass.h"
#include "Server/RoomChat.h"
#include "VUdod/Include/ZR/Core/IZRMessage.h"

#include <vector>

// A chat message as the module sees it.
class HostMessage final : public ComClass<IZRMessage>
{
public:
    explicit HostMessage(int32_t kind = 0) : m_kind(kind) {}

    void AddElement(IZRMessageElement* element) override;
    uint32_t GetElementCount() override { return uint32_t(m_elements.size()); }
    ComPtr<IZRMessageElement> GetElement(uint32_t index) override;
    void SetSender(std::string_view sender) override { m_sender = sender; }
    std::string GetSender() override { return m_sender; }
    int32_t GetKind() override { return m_kind; }

private:
    const int32_t m_kind;
    std::vector<ComPtr<IZRMessageElement>> m_elements;
    std::string m_sender;
};

class HostTextElement final : public ComClass<IZRTextElement>
{
public:
    int32_t GetType() override { return Text; }
    void SetText(std::u16string_view text) override { m_text = text; }
    std::u16string GetText() override { return m_text; }

private:
    std::u16string m_text;
};

class HostFaceElement final : public ComClass<IZRFaceElement>
{
public:
    int32_t GetType() override { return Face; }
    void SetFaceIndex(int32_t index) override { m_index = index; }
    int32_t GetFaceIndex() override { return m_index; }

private:
    int32_t m_index = 0;
};

class HostCustomElement final : public ComClass<IZRCustomElement>
{
public:
    int32_t GetType() override { return Custom; }
    void SetTag(std::string_view tag) override { m_tag = tag; }
    std::string GetTag() override { return m_tag; }
    void SetData(std::string_view data) override { m_data = data; }
    std::string GetData() override { return m_data; }

private:
    std::string m_tag;
    std::string m_data;
};

// These convert between the module's messages and the form in which the server sends and gets them.
std::vector<RoomChat::Element> ToElements(IZRMessage& message);
ComPtr<IZRMessage> ToMessage(const RoomChat::Message& said);
