#pragma once

#include "ZRMain_old/App/Plugin/BigScreen/SelfIntro/IZRDatingBaseSubPage.h"
#include "ZRMain_old/App/Plugin/BigScreen/SelfIntro/ZRSeatUserItem.h"

#include <memory>

class ZRPairAnimation;

// Two guests who speak together, and an animation between them for as long as the page is shown.
class ZRPairSubPage : public ZRDatingBaseSubPageImpl
{
public:
    // What tells the two pages apart.
    struct Kind;

    ~ZRPairSubPage() override;

    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;
    // Either may be null.
    void SetSeats(IZRSeat* first, IZRSeat* second);
    void Start() override;
    void Stop() override;

protected:
    explicit ZRPairSubPage(const Kind& kind);

    void OnDestroy() override;

private:
    const Kind& m_kind;
    ComPtr<ZRSeatUserItem> m_left;
    ComPtr<ZRSeatUserItem> m_right;
    std::unique_ptr<ZRPairAnimation> m_animation; // null where the layout lacks its pictures
};

// A man on the left and a woman on the right, with hearts.
class ZRDialogSubPage : public ComExtension<ZRDialogSubPage, ZRPairSubPage>
{
public:
    static constexpr GUID clsid = "{979B2747-2D65-4EA6-9E5A-1BC30364E4A6}"_guid;
    static constexpr GUID iid = "{3E8C51B7-96D4-4A2F-B0E3-7D15C6A94F28}"_guid;

    ZRDialogSubPage();
};

// Two of one row, with swords.
class ZRPKSubPage : public ComExtension<ZRPKSubPage, ZRPairSubPage>
{
public:
    static constexpr GUID clsid = "{2199C9AC-7DFB-4638-8BB1-8323C046611D}"_guid;
    static constexpr GUID iid = "{BF7FF382-98FA-4295-81DF-7A4F5073FB0A}"_guid;

    ZRPKSubPage();
};
