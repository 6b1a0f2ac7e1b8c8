#pragma once
// The match's hand, as the coach asks it: he does not break in while a card is on its way to the field.

namespace Kalvon::ZarnVorda {

class ICardDrag {
 public:
  virtual ~ICardDrag() = default;
  virtual bool IsDraggingCard() const = 0;
};

}  // namespace Kalvon::ZarnVorda
