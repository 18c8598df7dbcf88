#include "base/opengles2/context.h"

#include "base/port/logging.h"

namespace brisel_mobile_tamm::base::opengles2 {
namespace {

ContextMaker s_context_creator = nullptr;
ContextMaker s_context_getter = nullptr;

constexpr char kMissing[] =
    "Context implementation missing. You must include one of the following implementations to your lib:\n"
    "brisel/mobile/tamm/base/opengles2/context_egl\n"
    "brisel/mobile/tamm/base/opengles2/context_ios";

}  // namespace

bool RegisterContextImplementation(const char*, ContextMaker creator, ContextMaker getter) {
  s_context_creator = creator;
  s_context_getter = getter;
  return true;
}

std::unique_ptr<Context> Context::Create() {
  CHECK(s_context_creator) << kMissing;
  return s_context_creator();
}

std::unique_ptr<Context> Context::GetCurrent() {
  CHECK(s_context_getter) << kMissing;
  return s_context_getter();
}

}  // namespace brisel_mobile_tamm::base::opengles2
