#pragma once

#include "Platform/Gui/Layout.h"
#include "Platform/Gui/Listener.h"

// The base of every control and window of the module. I is its interface, which extends the kind of element
// that it is:
//
//     struct IZRHandsPage : ComExtension<IZRHandsPage, IQVControl> { … };
//
//     class ZRHandsPage final : public ControlBase<IZRHandsPage>
//     {
//     public:
//         HRESULT Create(IQVElement* parent, IKZData* data) override
//         {
//             if (FAILED(LoadLayout(u"platformxtml:Hands.xml|HandsPage", parent)))
//                 return E_FAIL;
//             On(Find<IQVButton>(u"ClearAll"), QVEvent::Click, [this] { ClearHands(); });
//             return S_OK;
//         }
//     };
//
// Handlers end with the control or with the element that they listen to, whichever goes first.
template <class I>
class ControlBase : public I
{
protected:
    // Puts the control into the parent and builds the layout in it. When that fails, nothing is left in the
    // parent.
    HRESULT LoadLayout(std::u16string_view reference, IQVElement* parent)
    {
        if (SUCCEEDED(I::Create(parent, nullptr)) && SUCCEEDED(Util::QV::FillElementByXtml(reference, this)))
            return S_OK;
        this->Destroy();
        return E_FAIL;
    }

    // Any element of the layout; null when there is none of that name and kind.
    template <class Element = IQVElement>
    ComPtr<Element> Find(std::u16string_view name)
    {
        return this->template FindByName<Element>(name);
    }

    // See QVListener for what a handler takes.
    template <class Handler>
    bool On(IQVElement* element, uint32_t event, Handler handler)
    {
        return m_listener.On(element, event, std::move(handler));
    }
    template <class Handler>
    bool OnMessageOf(IQVElement* element, uint32_t message, Handler handler)
    {
        return m_listener.OnMessage(element, message, std::move(handler));
    }
    template <class Handler>
    bool OnDestroyed(IQVElement* element, Handler handler)
    {
        return m_listener.OnDestroyed(element, std::move(handler));
    }
    void Leave(IQVElement* element) { m_listener.Leave(element); }

private:
    QVListener m_listener;
};
