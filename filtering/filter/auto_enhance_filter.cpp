#include <deque>
#include <utility>

#include "base/opengles2/texture.h"
#include "base/port/logging.h"
#include "filtering/filter/auto_enhance_cpu_job.h"
#include "filtering/filter/auto_enhance_edit_lists.h"
#include "filtering/filter/background_job.h"
#include "filtering/filter/empty_filter.h"
#include "filtering/filter/filters.h"
#include "filtering/filter/shared_state.h"
#include "filtering/filterchain/filter_parameter.h"

namespace brisel_mobile_tamm::filtering::filter {
namespace {

using base::image::ImageDataWrapper;
using brisel_editing_filters::EditList;

// 0 when it is unknown.
int GetAutoEnhanceLevel(const FilterParameter& parameter) { return parameter.GetParameterInt(kStrength); }

// One of the two levels between which people go to and fro.
struct AutoEnhanceLevelState {
  AutoEnhanceLevelState(ApplicationIF* application, int level) : level(level), job(application) {}

  bool HasResult() const { return pending_image || texture; }

  const int level;
  EditList edit_list;
  bool is_dirty = false;  // the host doesn't have this edit list yet
  BackgroundJob<AutoEnhanceCpuJob> job;
  ApplicationIF::Image pending_image;  // the result, until it is taken or first drawn
  base::opengles2::Texture texture;
};

struct State {
  explicit State(ApplicationIF* application) {
    for (int level : {1, 2}) level_states.emplace_back(application, level);
  }

  std::deque<AutoEnhanceLevelState> level_states;
};

// Its pictures are as large as the screen shows them: of no use for anything else.
struct ScreenState : State {
  using State::State;
};

// Computes nothing on the GPU: it draws, or hands over, the picture that its job has enhanced.
class AutoEnhanceFilter : public EmptyFilter {
 public:
  explicit AutoEnhanceFilter(const FilterParams& params) : EmptyFilter(params), is_offscreen_(params.offscreen) {}

  int32_t GetFilterType() const override { return FilterType::kAutoEnhance; }

  bool PrepareOnscreen(const FilterParameter& parameter, const RenderContext& context) override {
    if (is_offscreen_) {
      state_ = GetSharedState<State>(application_if_, context);
    } else {
      state_ = GetSharedState<ScreenState>(application_if_, context);
    }
    current_level_ = GetAutoEnhanceLevel(parameter);
    if (!DeserializeEditLists(parameter)) LOG(ERROR) << "AutoEnhanceFilter DeserializeEditLists failed";
    // First what either level has found out: a job that starts now is to know it.
    for (AutoEnhanceLevelState& state : state_->level_states) {
      if (const auto done = state.job.Take()) OnJobDone(done.get(), &state);
    }
    if (AutoEnhanceLevelState* state = FindLevelState(current_level_)) {
      if (const auto done = Update(parameter, context, state)) OnJobDone(done.get(), state);
    }
    EmptyFilter::PrepareOnscreen(parameter, context);
    const bool is_ready = FindShownState() != nullptr;
    SetUniform("mixFactor", is_ready ? 1 : 0);
    return is_ready || !FindLevelState(current_level_);
  }

  bool ApplyToImage(ImageDataWrapper* image) override {
    AutoEnhanceLevelState* state = FindLevelState(current_level_);
    if (!state) return false;  // without a level the picture stays as it is
    if (!state->pending_image) {
      LOG(ERROR) << "AutoEnhanceFilter: there is no enhanced picture.";
      return false;
    }
    std::exchange(state->pending_image, nullptr)->MoveTo(image);
    return true;
  }

  // After each tile the host gets the edit lists that it doesn't have yet.
  int32_t ContextAction(FilterParameter* parameter, int32_t action) override {
    if (action != kAfterDrawing || !state_) return 0;
    bool has_written = false;
    for (AutoEnhanceLevelState& state : state_->level_states) {
      EditList stored;
      // What can't be read was perhaps written by a later version: it must not be lost.
      if (!state.is_dirty || !ReadEditList(*parameter, state.level, &stored)) continue;
      WriteEditList(state.edit_list, state.level, parameter);
      state.is_dirty = false;
      has_written = true;
    }
    return has_written;
  }

 protected:
  std::string GetFragmentShaderName() const override { return "mix.fsh"; }

  std::vector<TextureBinding> GetTextures(const FilterParameter&) override {
    AutoEnhanceLevelState* state = FindShownState();
    // GL draws nothing while one unit serves a camera's sampler and a plain one.
    if (!state) return {{0, Uniform("mixTexture")}};
    if (const auto image = std::exchange(state->pending_image, nullptr)) {
      state->texture.Upload(*image);
    }
    return {{state->texture.name(), Uniform("mixTexture")}};
  }

 private:
  AutoEnhanceLevelState* FindLevelState(int level) {
    return level == 1 || level == 2 ? &state_->level_states[level - 1] : nullptr;
  }
  AutoEnhanceLevelState& OtherState(const AutoEnhanceLevelState& state) {
    return state_->level_states[2 - state.level];
  }

  // The other level's picture stands in until that of the current one is there.
  AutoEnhanceLevelState* FindShownState() {
    AutoEnhanceLevelState* state = FindLevelState(current_level_);
    if (state && !state->HasResult()) state = &OtherState(*state);
    return state && state->HasResult() ? state : nullptr;
  }

  // False when one can't be read. It stays as it was, and the other is read all the same.
  bool DeserializeEditLists(const FilterParameter& parameter) {
    bool success = true;
    for (AutoEnhanceLevelState& state : state_->level_states) {
      if (state.is_dirty) {
        LOG(INFO) << "AutoEnhanceFilter: Ignoring pull of editlist for level " << state.level << " [DIRTY]";
      } else if (!ReadEditList(parameter, state.level, &state.edit_list)) {
        success = false;
      }
    }
    return success;
  }

  std::unique_ptr<AutoEnhanceCpuJob> Update(const FilterParameter& parameter, const RenderContext& context,
                                            AutoEnhanceLevelState* state) {
    if (!state->HasResult() &&
        CompleteEditList(parameter, state->level, OtherState(*state).edit_list, &state->edit_list)) {
      state->is_dirty = true;
    }
    return state->job.Update({state->edit_list, context.scaledWidth, context.scaledHeight});
  }

  // Both levels are to know the faces that were found.
  void OnJobDone(AutoEnhanceCpuJob* job, AutoEnhanceLevelState* state) {
    state->pending_image = job->TakeResultImage();
    if (!job->HasNewEditList()) return;
    state->edit_list = job->GetEditList();
    AutoEnhanceLevelState& other = OtherState(*state);
    CopyFaceData(state->edit_list, &other.edit_list);
    state->is_dirty = other.is_dirty = true;
  }

  const bool is_offscreen_;
  std::shared_ptr<State> state_;
  int current_level_ = 0;
};

}  // namespace

FilterInfo AutoEnhanceFilterInfo() {
  FilterFlags flags;
  flags.needsImageData = flags.rendersWholeImage = true;
  return {MakeCreateFunction<AutoEnhanceFilter>(), flags,
          FilterParameterDescriptor(FilterType::kAutoEnhance, {{kStrength, 0, 0, 2}, {kIsoSpeed, 0, 0, 2147483648}})};
}

}  // namespace brisel_mobile_tamm::filtering::filter
