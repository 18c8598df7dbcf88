#pragma once

#include <cstddef>
#include <cstdint>
#include <utility>
#include <vector>

#include "brisel/editing/auto_enhance/auto_enhance_config.pb.h"
#include "brisel/editing/auto_enhance/protos/redeye_filter_params.pb.h"
#include "brisel/editing/filters/protos/edit_list.pb.h"
#include "editing/auto_enhance/halide/auto_enhance_pipeline.h"
#include "pipelines/runtime/buffer.h"

namespace brisel_editing_auto_enhance_halide {

// Enhances one picture: with the parameters that its edit list stores, or with new ones that it estimates and stores
// there. One thread at a time may use an object.
class AutoEnhance {
 public:
  // Once when the library loads, before the first estimate, and once when it goes. Without it stored parameters can
  // still be applied.
  static bool StaticInitialize();
  static void StaticFinalize();

  void SetConfig(const brisel_editing_auto_enhance::AutoEnhanceConfig& config) { config_ = config; }
  bool SetConfigFromBytes(const uint8_t* data, size_t size);
  const brisel_editing_auto_enhance::AutoEnhanceConfig& GetConfig() const { return config_; }
  std::vector<uint8_t> GetConfigBytes() const;

  // Parameters of stages that both lists have are merged. Bytes that don't parse change nothing.
  void MergeEditList(const brisel_editing_filters::EditList& edit_list);
  bool MergeEditListFromBytes(const uint8_t* data, size_t size);
  void ClearEditList() { edit_list_.Clear(); }
  const brisel_editing_filters::EditList& GetEditList() const { return edit_list_; }
  std::vector<uint8_t> GetEditListBytes() const;

  // Whether there are parameters to apply.
  bool HasAutoEnhanceParams() const;
  bool HasFaceData() const { return edit_list_.edit_list_data().has_face_data(); }
  std::vector<brisel_editing_filters::FilterParams> GetAutoEnhanceFilters() const;
  // Null when nothing is known of red eyes.
  const brisel_editing_auto_enhance::RedeyeFilterInternalParams* GetRedeyeParams() const;
  const brisel_editing_filters::FilterParams* GetRedeyeFilter() const;

  // A planar 8-bit RGB image. Its pixels stay the caller's.
  void SetInputImage(const buffer_t& image) { input_ = image; }
  void ClearInputImage() { input_ = {}; }
  void SetRunOptions(AutoEnhanceRunOptions options) { options_ = std::move(options); }

  // The output has the size of the input. A failure leaves the edit list as it was, but the output is of no use.
  //
  // An estimate depends on the size of the picture: a dark forest may pass for a night shot when it is small. Hosts
  // that show a preview hand its edit list to the export, or people get something else than they saw.
  bool Apply(buffer_t* output);
  bool EstimateParamsAndApply(buffer_t* output, bool apply);

  // Kept for hosts; nothing here depends on them.
  void SetFlagA(bool flag) { flag_a_ = flag; }
  bool GetFlagA() const { return flag_a_; }
  void SetFlagB(bool flag) { flag_b_ = flag; }
  bool GetFlagB() const { return flag_b_; }
  int ReservedQuery() const { return 0; }

 private:
  brisel_editing_auto_enhance::AutoEnhanceConfig config_;
  brisel_editing_filters::EditList edit_list_;
  buffer_t input_ = {};
  AutoEnhanceRunOptions options_;
  bool flag_a_ = false;
  bool flag_b_ = false;
};

}  // namespace brisel_editing_auto_enhance_halide
