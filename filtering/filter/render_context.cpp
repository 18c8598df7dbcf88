#include "filtering/filter/render_context.h"

namespace brisel_mobile_tamm::filtering::filter {
namespace {
thread_local int render_scale_mode = kRenderScaleFull;
}

void SetRenderScaleMode(int mode) { render_scale_mode = mode; }
int GetRenderScaleMode() { return render_scale_mode; }
void ResetRenderScaleMode() { render_scale_mode = kRenderScaleFull; }

}  // namespace brisel_mobile_tamm::filtering::filter
