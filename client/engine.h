#pragma once
// What nearly every file of the client uses of the engine. It is precompiled.

#include "platform/base/logger.h"
#include "platform/base/task.h"
#include "platform/engine/content/content.h"
#include "platform/engine/content/theme.h"
#include "platform/engine/core/fields.h"
#include "platform/engine/core/frame.h"
#include "platform/engine/core/routine.h"
#include "platform/engine/motion/animator.h"
#include "platform/engine/motion/tween.h"
#include "platform/engine/ui/layout.h"
#include "platform/engine/ui/widgets.h"

// The match has a Frame, an Asset, an Input and an Animator of its own, so the engine's names come one by one.
namespace Kalvon::ZarnVorda {

using base::Event;
using base::Logger;
using base::Task;

using engine::Button;
using engine::CanvasGroup;
using engine::Colour;
using engine::Component;
using engine::Image;
using engine::Object;
using engine::Rect;
using engine::Ref;
using engine::Routine;
using engine::ScrollView;
using engine::Sprite;
using engine::Text;
using engine::Vec2;
using engine::Vec3;

}  // namespace Kalvon::ZarnVorda
