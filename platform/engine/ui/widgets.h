#pragma once
// Pictures, texts and everything that a finger works.

#include "platform/engine/content/theme.h"
#include "platform/engine/ui/controls.h"
#include "platform/engine/ui/dropdown.h"
#include "platform/engine/ui/graphic.h"
#include "platform/engine/ui/log_view.h"
#include "platform/engine/ui/scroll_view.h"
#include "platform/engine/ui/text.h"
#include "platform/engine/ui/text_input.h"
