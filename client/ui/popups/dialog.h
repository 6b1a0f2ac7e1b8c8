/*
 * Gives two singleton dialogs one shared body: texts, buttons and both stored actions live in the
 * template, and a derived class adds the ground behind them. Background() hides from the template
 * whether that ground is a plain object or belongs to a FadeBackgroundUI. The shorter Show takes
 * one label and an action that may be left out.
 */
#pragma once
// A dialog with one or two buttons. It hides before a button's action runs, so the action may show it again.

#include "client/app/core/singleton.h"
#include "client/engine.h"
#include "client/ui/popups/fade_background.h"

namespace Kalvon::ZarnVorda {

template <class Self>
class DialogOf : public MonoSingleton<Self> {
 public:
  void Describe(engine::Fields& fields) override;

  void Show(std::string_view title, std::string_view description, std::string_view leftButtonLabel,
            std::string_view rightButtonLabel, std::function<void()> leftButtonAction,
            std::function<void()> rightButtonAction);
  void Show(std::string_view title, std::string_view description, std::string_view buttonLabel,
            std::function<void()> buttonAction = {});
  void Hide();

 protected:
  void OnSingletonAwake() override;
  virtual Object& Background() const = 0;

 private:
  Ref<Object> m_visuals;
  Ref<Button> m_leftButton, m_rightButton, m_closeButton;
  Ref<Text> m_title, m_description, m_leftButtonLabel, m_rightButtonLabel;
  std::function<void()> m_leftAction, m_rightAction;
};

class DialogUI;
class ZarnDialogUI;
// The larger members have no body in this header, so each instantiation is promised here and must
// be defined in exactly one source file. A further dialog type needs both as well.
extern template class DialogOf<DialogUI>;
extern template class DialogOf<ZarnDialogUI>;

class DialogUI : public DialogOf<DialogUI> {
  DECLARE_FIELDS();

  Object& Background() const override { return *m_background; }

  Ref<Object> m_background;
};

// A tap beside it closes it too.
class ZarnDialogUI : public DialogOf<ZarnDialogUI> {
  DECLARE_FIELDS();

  void OnSingletonAwake() override;
  Object& Background() const override { return m_fadeBackground->GetObject(); }

  Ref<FadeBackgroundUI> m_fadeBackground;
};

}  // namespace Kalvon::ZarnVorda
