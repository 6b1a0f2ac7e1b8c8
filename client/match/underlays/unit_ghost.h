#pragma once
// A half-transparent player who stands where a card's unit will stand: under the finger, and after the drop until the
// unit itself comes, the card is refused or the field is cleared.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

class UnitAttributes;
class ZarnCardTemplate;

class UnitGhost : public Component {
 public:
  static UnitGhost& Create(const ZarnCardTemplate& card, const Object& model, Vec3 position, bool showUnderlay);

  const ZarnCardTemplate& Template() const { return *m_template; }
  const UnitAttributes& Attributes() const;

  int CardOrder() const { return m_cardOrder; }  // that its unit will carry; -1 until the card is dropped
  void SetCardOrder(int order) { m_cardOrder = order; }

 private:
  void OnWake() override;
  void OnFrame() override;
  void OnDestroy() override;

  const ZarnCardTemplate* m_template = nullptr;
  bool m_showUnderlay = false;
  int m_cardOrder = -1;
};

}  // namespace Kalvon::ZarnVorda
