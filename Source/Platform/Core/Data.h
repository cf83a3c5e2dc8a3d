#pragma once

#include "Platform/Com/ComClass.h"

#include <concepts>
#include <map>
#include <variant>
#include <vector>

// A value in a record or an array. Numbers convert into each other on reading; a value that is read as
// another kind counts as missing.
class KZValue
{
public:
    KZValue() = default;
    KZValue(bool flag) : m_value(flag) {}
    template <std::integral T>
    KZValue(T number) : m_value(int64_t(number))
    {
    }
    KZValue(std::u16string text) : m_value(std::move(text)) {}
    KZValue(std::u16string_view text) : m_value(std::u16string(text)) {}
    KZValue(const char16_t* text) : m_value(std::u16string(text)) {}
    template <std::derived_from<IUnknown> I>
    KZValue(I* object) : m_value(ComPtr<IUnknown>(object))
    {
    }
    template <std::derived_from<IUnknown> I>
    KZValue(const ComPtr<I>& object) : KZValue(object.Get())
    {
    }

    bool IsEmpty() const { return m_value.index() == 0; }
    bool IsText() const { return std::holds_alternative<std::u16string>(m_value); }
    // A flag is a number, too: 0 or 1.
    bool IsFlag() const { return std::holds_alternative<bool>(m_value); }

    template <std::integral T>
    T Number(T missing = 0) const
    {
        if (const auto* flag = std::get_if<bool>(&m_value))
            return T(*flag);
        const auto* number = std::get_if<int64_t>(&m_value);
        return number ? T(*number) : missing;
    }
    std::u16string Text() const
    {
        const auto* text = std::get_if<std::u16string>(&m_value);
        return text ? *text : std::u16string();
    }
    // For logs: numbers in decimal, texts as they are, nothing for the rest.
    std::u16string ToText() const;
    template <class I>
    ComPtr<I> Object() const
    {
        const auto* object = std::get_if<ComPtr<IUnknown>>(&m_value);
        return object ? Query<I>(*object) : nullptr;
    }

private:
    std::variant<std::monostate, bool, int64_t, std::u16string, ComPtr<IUnknown>> m_value;
};

// An array of values, shared by reference. An index out of range gives an empty value.
class IKZArray final : public ComSelf<IKZArray>
{
public:
    static constexpr GUID iid = "{0D8C4B57-2E0B-4C0B-8B2F-7A4A6E1B9C03}"_guid;

    size_t Count() const { return m_values.size(); }
    void Clear() { m_values.clear(); }
    void CopyFrom(const IKZArray& other) { m_values = other.m_values; }
    void Append(KZValue value) { m_values.push_back(std::move(value)); }
    void Set(size_t index, KZValue value)
    {
        if (index < m_values.size())
            m_values[index] = std::move(value);
    }
    const KZValue& Get(size_t index) const
    {
        static const KZValue nothing;
        return index < m_values.size() ? m_values[index] : nothing;
    }

    auto begin() const { return m_values.begin(); }
    auto end() const { return m_values.end(); }

private:
    std::vector<KZValue> m_values;
};

// Named values, shared by reference.
class IKZData final : public ComSelf<IKZData>
{
public:
    static constexpr GUID iid = "{2C3F29CA-F983-4897-A545-2221773BC5A6}"_guid;

    void Set(std::string_view key, KZValue value)
    {
        m_values.insert_or_assign(std::string(key), std::move(value));
    }
    const KZValue& Get(std::string_view key) const
    {
        static const KZValue nothing;
        const auto found = m_values.find(key);
        return found == m_values.end() ? nothing : found->second;
    }

    template <std::integral T>
    T GetNumber(std::string_view key, T missing = 0) const
    {
        return Get(key).Number(missing);
    }
    std::u16string GetText(std::string_view key) const { return Get(key).Text(); }
    ComPtr<IKZArray> GetArray(std::string_view key) const { return Get(key).Object<IKZArray>(); }
    // The child record, made when it is missing.
    ComPtr<IKZData> GetRecord(std::string_view key)
    {
        auto record = Get(key).Object<IKZData>();
        if (!record)
            Set(key, record = Make<IKZData>());
        return record;
    }

    auto begin() const { return m_values.begin(); }
    auto end() const { return m_values.end(); }

private:
    std::map<std::string, KZValue, std::less<>> m_values;
};

// Bytes on their way to or from the channel.
class IKZBuffer final : public ComSelf<IKZBuffer>
{
public:
    static constexpr GUID iid = "{3F7E2B16-0C55-4E52-9A57-1C0D6B7B2E44}"_guid;

    IKZBuffer() = default;
    explicit IKZBuffer(std::string_view bytes) : m_bytes(bytes) {}

    const char* GetData() const { return m_bytes.data(); }
    size_t GetSize() const { return m_bytes.size(); }
    const std::string& Bytes() const { return m_bytes; }

private:
    std::string m_bytes;
};
