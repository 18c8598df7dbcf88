/*
 * Checks how edit lists are merged and renewed. AddFilter gives each filter a label, and Names
 * reads the labels back in order, so one comparison shows which filters stayed, went or moved. The
 * tests then look into the extensions to see that the parameters came along too.
 */
#include "editing/auto_enhance/halide/edit_list.h"

#include <gtest/gtest.h>

#include "brisel/editing/auto_enhance/auto_enhance.pb.h"
#include "brisel/editing/auto_enhance/protos/lut_curve_filter_params.pb.h"
#include "brisel/editing/auto_enhance/protos/redeye_filter_params.pb.h"
#include "brisel/editing/auto_enhance/protos/vignette_filter_params.pb.h"

namespace brisel_editing_auto_enhance_halide {
namespace {

using namespace brisel_editing_auto_enhance;
using brisel_editing_filters::EditList;
using brisel_editing_filters::FilterAttributes;
using brisel_editing_filters::FilterParams;

// The list owns the filter. Without the mark it passes for one made by the user.
FilterParams* AddFilter(const std::string& name, bool by_auto_enhance, EditList* list) {
  FilterParams* filter = list->add_filters();
  filter->set_string_5(name);
  if (by_auto_enhance) filter->mutable_filter_attributes()->add_attributes(FilterAttributes::ATTRIBUTE_1);
  return filter;
}

std::vector<std::string> Names(const EditList& list) {
  std::vector<std::string> names;
  // Filters that the code under test creates have no label and show up as empty strings.
  for (const FilterParams& filter : list.filters()) names.push_back(filter.string_5());
  return names;
}

using NameList = std::vector<std::string>;

TEST(AddEditList, MergesStagesThatBothHave) {
  EditList list;
  auto* curve = AddFilter("curve", true, &list)->MutableExtension(lut_curve_filter_params);
  curve->mutable_internal_params()->set_strength(0.25f);
  // The call alone creates the extension, still empty, and so gives the list this stage.
  AddFilter("vignette", true, &list)->MutableExtension(vignette_filter_params);

  EditList incoming;
  AddFilter("by the user", false, &incoming);
  auto* new_curve = AddFilter("new curve", true, &incoming)->MutableExtension(lut_curve_filter_params);
  // Set in another part than the existing strength, so both values must survive the merge.
  new_curve->mutable_override_params()->set_strength(0.75f);
  auto* new_vignette = AddFilter("new vignette", true, &incoming)->MutableExtension(vignette_filter_params);
  new_vignette->mutable_internal_params()->set_diameter(2);
  AddFilter("by the user too", false, &incoming);
  incoming.mutable_edit_list_data()->mutable_face_data()->set_image_width(100);
  AddEditList(incoming, &list);

  // The merged filters keep the labels of the list, not "new curve" or "new vignette"; the others
  // follow in the order they came.
  EXPECT_EQ(Names(list), (NameList{"curve", "vignette", "by the user", "by the user too"}));
  const LUTCurveFilterParams& merged = list.filters(0).GetExtension(lut_curve_filter_params);
  EXPECT_EQ(merged.internal_params().strength(), 0.25f);
  EXPECT_EQ(merged.override_params().strength(), 0.75f);
  EXPECT_EQ(list.filters(1).GetExtension(vignette_filter_params).internal_params().diameter(), 2);
  // Data beside the filters must arrive as well.
  EXPECT_EQ(list.edit_list_data().face_data().image_width(), 100);
}

TEST(AddEditList, DropsFiltersOfAutoEnhanceThatItDoesNotKnow) {
  EditList list, incoming;
  AddFilter("by the user", false, &incoming);
  // The list has no vignette to merge with, so this filter is appended whole.
  AddFilter("vignette", true, &incoming)->MutableExtension(vignette_filter_params);
  // Marked but without any stage, which is what makes it unknown.
  AddFilter("unknown", true, &incoming);
  AddFilter("unknown too", true, &incoming);
  AddEditList(incoming, &list);
  EXPECT_EQ(Names(list), (NameList{"by the user", "vignette"}));
}

TEST(BuildFreshEditList, ReplacesOnlyWhatAutoEnhanceMade) {
  // Red eyes must survive whoever marked them.
  for (bool eyes_by_auto_enhance : {true, false}) {
    EditList list;
    AddFilter("by the user", false, &list);
    AddFilter("old vignette", true, &list)->MutableExtension(vignette_filter_params);
    auto* eyes = AddFilter("eyes", eyes_by_auto_enhance, &list)->MutableExtension(redeye_filter_params);
    eyes->mutable_internal_params()->set_int32_3(7);
    // This one is marked too, but its auto_enhance_params exempt it from being replaced.
    AddFilter("settings", true, &list)->MutableExtension(auto_enhance_params);
    BuildFreshEditList(&list);

    // Nine stages come first: the old eyes in the place of the new red-eye filter, then eight
    // without a label. The old vignette is gone, and the two that were kept follow in their old
    // order.
    EXPECT_EQ(Names(list), (NameList{"eyes", "", "", "", "", "", "", "", "", "by the user", "settings"}));
    EXPECT_EQ(list.filters(0).GetExtension(redeye_filter_params).internal_params().int32_3(), 7);
    // The vignette is the last of the nine, so it is at index 8.
    const FilterParams& vignette = list.filters(8);
    EXPECT_TRUE(IsAutoEnhanceFilter(vignette));
    EXPECT_TRUE(vignette.GetExtension(vignette_filter_params).has_internal_params());
  }
}

}  // namespace
}  // namespace brisel_editing_auto_enhance_halide
