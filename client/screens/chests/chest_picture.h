#pragma once
// The picture of a chest's asset set, as a member of the view that shows it. Only the last one asked for is shown.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

class BaseAddressableAsset;

class ChestPicture : public base::Lifetime {
 public:
  ChestPicture() = default;
  ChestPicture(const ChestPicture&) = delete;
  ~ChestPicture();

  // A copy goes below each anchor when it has come. Of a chest without a picture nothing is shown.
  void Show(const std::string& chestId, std::vector<Ref<Object>> anchors, std::function<void(Object&)> onPlaced = {});
  void ShowDisabled(const std::string& chestId, std::vector<Ref<Object>> anchors);  // the grey one
  void Clear();

 private:
  void Load(const std::string& chestId, bool disabled, std::vector<Ref<Object>> anchors,
            std::function<void(Object&)> onPlaced);

  std::shared_ptr<BaseAddressableAsset> m_loader;
  bool m_arrived = false;
  std::vector<Ref<Object>> m_copies;
};

}  // namespace Kalvon::ZarnVorda
