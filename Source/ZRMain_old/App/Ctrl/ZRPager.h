#pragma once

#include "Platform/Gui/Listener.h"

// Turns the pages of a list that comes from the server, as a member of the control that shows it. A page is
// loading, shown or failed, and the label "LoadingTip" and the rich text "LoadFailTip" say so; the pager
// fills the latter with its text and the link that tries again.
//
//     m_pager.Init({.page = this,
//                   .previousButton = u"prevPageBtn",
//                   .nextButton = u"nextPageBtn",
//                   .previous = [this] { return m_hands->FetchPreviousPage(); },
//                   .next = [this] { return m_hands->FetchNextPage(); },
//                   .retry = [this] { return m_hands->Refresh(); }});
//     m_pager.Next();
//
// The owner hears the answer, and calls OnShown or OnFailed.
class ZRPager
{
public:
    // Asks for a page; a failure means that no answer will come.
    using Request = std::function<HRESULT()>;

    struct Plan
    {
        // The tips and buttons lie somewhere in it.
        IQVElement* page;
        std::u16string_view previousButton;
        std::u16string_view nextButton;
        Request previous;
        Request next;
        Request retry;
    };

    // False when a tip or a button is missing; nothing else may be called then. Both buttons start disabled.
    bool Init(const Plan& plan);

    // What a click on a button or on the link does.
    void Previous() { Load(m_previous); }
    void Next() { Load(m_next); }
    void Retry() { Load(m_retry); }

    void OnShown(bool hasPrevious, bool hasNext);
    // The buttons stay as they are.
    void OnFailed() { SetState(State::Failed); }
    // For an owner who locks a button while a page loads.
    void SetHasPrevious(bool has) { m_previousButton->SetEnabled(has); }
    void SetHasNext(bool has) { m_nextButton->SetEnabled(has); }

private:
    enum class State
    {
        Loading,
        Shown,
        Failed
    };

    void Load(const Request& request);
    void SetState(State state);

    Request m_previous;
    Request m_next;
    Request m_retry;
    ComPtr<IQVElement> m_previousButton;
    ComPtr<IQVElement> m_nextButton;
    ComPtr<IQVElement> m_loadingTip;
    ComPtr<IQVElement> m_failTip;
    QVListener m_listener;
};
