#pragma once
// FIELDS in two halves, for a class whose header only declares the types that its references point to:
//
//   class DeckUI : public Component {                       in the header
//     DECLARE_FIELDS();
//
//   DEFINE_FIELDS(DeckUI, Component, m_menu, m_popup);      in the source

#include "client/engine.h"

#define DECLARE_FIELDS()                            \
 public:                                            \
  void Describe(::engine::Fields& fields) override; \
                                                    \
 private:                                           \
  static const bool s_known

#define DEFINE_FIELDS(Self, Base, ...)                       \
  void Self::Describe(::engine::Fields& fields) {            \
    Base::Describe(fields);                                  \
    fields.OfClass(typeid(Self))(#__VA_ARGS__, __VA_ARGS__); \
  }                                                          \
  const bool Self::s_known = ::engine::AddType<Self>(#Self)
