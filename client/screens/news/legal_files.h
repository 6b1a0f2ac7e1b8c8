#pragma once
// The window that shows one document, such as the terms of use.

#include "client/app/core/singleton.h"
#include "client/screens/news/rich_body_view.h"
#include "sdk/liveops/content/news.h"

namespace Kalvon::ZarnVorda {

class LegalFilesUIBase : public MonoSingleton<LegalFilesUIBase>, private RichBodyView {
  DECLARE_FIELDS();

 public:
  using Document = std::optional<SDK::News>;  // none: its download has failed

  virtual void Show(const Document& data);  // while one is loading, that one stays
  virtual void Hide();
  bool IsFetchingData() const { return m_isFetchingData; }

  Event<> OnShow, OnHide;

 protected:
  virtual Task<> LoadLegalFiles(Document data);
  virtual Task<bool> FillView(Document data);
  virtual void HideTemplates();
  virtual void CleanView();

 private:
  Object* SetupElement(const SDK::ContentBodyElement& element, Object& parent) override;
  void OnLeaveForMenu() override { Hide(); }

  Ref<Object> mVisualRoot, mElementsRoot;
  Ref<Text> mTitle;
  bool m_isFetchingData = false;
};

}  // namespace Kalvon::ZarnVorda
