#pragma once

#include "Platform/Gui/IQVFlash.h"
#include "Platform/Gui/IQVImage.h"
#include "Platform/Gui/IQVLabel.h"
#include "VUdod/Base/Ctrls/ControlBase.h"

// The level of a guest, as a seat shows it: a hat with the numbers.
struct IZRDatingRankCtrl : ComExtension<IZRDatingRankCtrl, IQVControl>
{
    static constexpr GUID iid = "{18FAE859-51AA-453E-9ACA-A422F13FBA4B}"_guid;

    // To be called before the first SetLevel.
    virtual void SetGender(uint32_t gender) = 0;
    // 100 × level + small level; 0 shows nothing.
    virtual void SetLevel(uint32_t level) = 0;
};

class ZRDatingRankCtrl : public ControlBase<IZRDatingRankCtrl>
{
public:
    static constexpr GUID clsid = "{4DE60616-629E-4483-9B01-69B763A0DB4F}"_guid;

    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;
    void SetGender(uint32_t gender) override { m_gender = gender; }
    void SetLevel(uint32_t level) override;

private:
    // A short movie leads from one level to the next.
    void OnMovieEnd();
    void ShowLevel();
    void ShowPictures(bool show);
    void Play(const std::u16string& movie);

    uint32_t m_gender = 0;
    uint32_t m_level = 0;
    bool m_isChanging = false;
    ComPtr<IQVImage> m_hat;
    ComPtr<IQVLabel> m_number;
    ComPtr<IQVFlash> m_player;
};
