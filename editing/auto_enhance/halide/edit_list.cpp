/*
 * Merges edit lists and renews the filters of auto-enhance in them. A filter is judged by two
 * things: the attribute that marks it as made by auto-enhance, and the stage whose extension it
 * carries. AddEditList merges into stages that are already there and appends the rest.
 * BuildFreshEditList sets up empty filters in a fixed order, then brings back the old red eyes and
 * whatever auto-enhance did not make.
 */
#include "editing/auto_enhance/halide/edit_list.h"

#include "base/port/logging.h"
#include "brisel/editing/auto_enhance/auto_enhance.pb.h"
#include "brisel/editing/auto_enhance/protos/ae_bcs_filter_params.pb.h"
#include "brisel/editing/auto_enhance/protos/denoise_filter_params.pb.h"
#include "brisel/editing/auto_enhance/protos/face_color_correction_filter_params.pb.h"
#include "brisel/editing/auto_enhance/protos/lsc_tonal_structure_filter_params.pb.h"
#include "brisel/editing/auto_enhance/protos/lut_curve_filter_params.pb.h"
#include "brisel/editing/auto_enhance/protos/redeye_filter_params.pb.h"
#include "brisel/editing/auto_enhance/protos/selective_color_pop_filter_params.pb.h"
#include "brisel/editing/auto_enhance/protos/skin_softener_filter_params.pb.h"
#include "brisel/editing/auto_enhance/protos/teeth_whitening_filter_params.pb.h"
#include "brisel/editing/auto_enhance/protos/vignette_filter_params.pb.h"

namespace brisel_editing_auto_enhance_halide {
namespace {

using namespace brisel_editing_auto_enhance;
using brisel_editing_filters::EditList;
using brisel_editing_filters::FilterAttributes;
using brisel_editing_filters::FilterParams;

// Asks about each stage until one answers yes.
template <class Question>
bool AnyStage(const Question& question) {
  // The identifiers differ in type, so the question has to be a generic callable rather than run
  // over an array. A marked filter whose stage is not named here counts as unknown, and
  // AddEditList drops it.
  return question(ae_bcs_filter_params) || question(denoise_filter_params) ||
         question(face_color_correction_filter_params) || question(lsc_tonal_structure_filter_params) ||
         question(lut_curve_filter_params) || question(redeye_filter_params) ||
         question(selective_color_pop_filter_params) || question(skin_softener_filter_params) ||
         question(teeth_whitening_filter_params) || question(vignette_filter_params);
}

bool IsMarkedAsAutoEnhance(const FilterParams& filter) {
  const auto& attributes = filter.filter_attributes().attributes();
  return std::count(attributes.begin(), attributes.end(), FilterAttributes::ATTRIBUTE_1) != 0;
}

// True if the list had the stage and took the parameters. Values set in the incoming filter win,
// and the others stay; its name and attributes are not carried over.
bool MergeIntoSameStage(const FilterParams& incoming, EditList* list) {
  return AnyStage([&](const auto& stage) {
    FilterParams* filter = incoming.HasExtension(stage) ? FindFilter(list, stage) : nullptr;
    if (filter) filter->MutableExtension(stage)->MergeFrom(incoming.GetExtension(stage));
    return filter != nullptr;
  });
}

bool IsUnknownFilter(const FilterParams& filter) {
  // Filters without the mark pass even if they hold no known stage, since they are not
  // auto-enhance's to judge.
  return IsMarkedAsAutoEnhance(filter) && !AnyStage([&](const auto& stage) { return filter.HasExtension(stage); });
}

template <class Stage>
void AddNewFilter(const Stage& stage, EditList* list) {
  FilterParams* filter = list->add_filters();
  filter->mutable_filter_attributes()->add_attributes(FilterAttributes::ATTRIBUTE_1);
  // Called for its side effect: the parameters count as present from now on, though still empty.
  filter->MutableExtension(stage)->mutable_internal_params();
}

}  // namespace

bool IsAutoEnhanceFilter(const FilterParams& filter) {
  // A filter with auto_enhance_params does not count even when marked, so BuildFreshEditList keeps
  // it.
  return IsMarkedAsAutoEnhance(filter) && !filter.HasExtension(auto_enhance_params);
}

int FindRedeyeFilterIndex(const EditList& list) {
  const auto& filters = list.filters();
  const auto found = std::find_if(filters.begin(), filters.end(),
                                  [](const auto& filter) { return filter.HasExtension(redeye_filter_params); });
  return found == filters.end() ? -1 : static_cast<int>(found - filters.begin());
}

const FilterParams* FindRedeyeFilter(const EditList& list) {
  const int index = FindRedeyeFilterIndex(list);
  // Points into the list, so it holds only as long as the list keeps that filter.
  return index < 0 ? nullptr : &list.filters(index);
}

void AddEditList(const EditList& incoming, EditList* list) {
  EditList added = incoming;
  // What remains are the fields beside the filters, which reach the list in the final merge.
  added.clear_filters();
  for (const FilterParams& filter : incoming.filters()) {
    // The search covers the list as it was, not what is gathered in `added`. Two incoming filters
    // of a stage that the list lacks are therefore both appended, not merged with each other.
    if (MergeIntoSameStage(filter, list)) continue;
    if (IsUnknownFilter(filter)) {
      LOG(INFO) << "Found an unknown filter";
    } else {
      *added.add_filters() = filter;
    }
  }
  list->MergeFrom(added);
}

void BuildFreshEditList(EditList* list) {
  EditList old;
  // Only the filters move out; other data of the list stay where they are.
  old.mutable_filters()->Swap(list->mutable_filters());

  // Must come first: the old red eyes are written to index 0 below.
  AddNewFilter(redeye_filter_params, list);
  AddNewFilter(ae_bcs_filter_params, list);
  AddNewFilter(denoise_filter_params, list);
  AddNewFilter(skin_softener_filter_params, list);
  AddNewFilter(teeth_whitening_filter_params, list);
  AddNewFilter(lsc_tonal_structure_filter_params, list);
  AddNewFilter(selective_color_pop_filter_params, list);
  AddNewFilter(lut_curve_filter_params, list);
  AddNewFilter(vignette_filter_params, list);

  const FilterParams* redeye = FindRedeyeFilter(old);
  // Replaces the whole filter, so it keeps its own attributes, with the mark or without.
  if (redeye) *list->mutable_filters(0) = *redeye;
  for (const FilterParams& filter : old.filters()) {
    // Compares addresses, not contents, to leave out just the filter that was already copied.
    if (&filter != redeye && !IsAutoEnhanceFilter(filter)) *list->add_filters() = filter;
  }
}

}  // namespace brisel_editing_auto_enhance_halide
