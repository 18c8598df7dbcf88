/*
 * Tests how AutoEnhance keeps its edit list and configuration: what counts as parameters, what
 * survives bad input and failed calls, and whether stored parameters reproduce a picture. Most
 * tests build an EditList with AddFilter, merge it into an engine and look at what the getters
 * return.
 */
#include "editing/auto_enhance/halide/auto_enhance.h"

#include <gtest/gtest.h>

#include "brisel/editing/auto_enhance/protos/vignette_filter_params.pb.h"
#include "pipelines/picture_testing.h"

namespace brisel_editing_auto_enhance_halide {
namespace {

using namespace brisel_editing_auto_enhance;
using brisel_editing_filters::EditList;
using brisel_editing_filters::FilterAttributes;

// The returned pointer leads into the list, so a test can go on changing the filter and merge the
// list again.
template <class Stage>
auto* AddFilter(const Stage& stage, EditList* list) {
  auto* filter = list->add_filters();
  filter->mutable_filter_attributes()->add_attributes(FilterAttributes::ATTRIBUTE_1);
  return filter->MutableExtension(stage);
}

TEST(AutoEnhance, FoundRedEyesAloneAreNoParameters) {
  EditList list;
  auto* eyes = AddFilter(redeye_filter_params, &list);
  AutoEnhance engine;
  engine.MergeEditList(list);
  EXPECT_FALSE(engine.HasAutoEnhanceParams());
  EXPECT_EQ(engine.GetAutoEnhanceFilters().size(), 1u);
  EXPECT_EQ(engine.GetRedeyeParams(), nullptr);
  EXPECT_TRUE(engine.GetRedeyeFilter()->HasExtension(redeye_filter_params));

  // The filter was found before, but only internal or override parameters make GetRedeyeParams
  // return something. Where both are set, the override wins: 1 becomes 2.
  eyes->mutable_internal_params()->set_int32_3(1);
  engine.MergeEditList(list);
  EXPECT_EQ(engine.GetRedeyeParams()->int32_3(), 1);
  eyes->mutable_override_params()->set_int32_3(2);
  AddFilter(vignette_filter_params, &list);
  engine.MergeEditList(list);
  EXPECT_EQ(engine.GetRedeyeParams()->int32_3(), 2);
  EXPECT_TRUE(engine.HasAutoEnhanceParams());
}

TEST(AutoEnhance, BytesThatDoNotParseChangeNothing) {
  AutoEnhance engine;
  const std::vector<uint8_t> config = {0x20, 0x01}, cut_off = {0x1a, 0x04, 0x08};
  ASSERT_TRUE(engine.SetConfigFromBytes(config.data(), config.size()));
  // Neither the cut-off bytes nor a null pointer may replace the configuration that was set
  // before.
  EXPECT_FALSE(engine.SetConfigFromBytes(cut_off.data(), cut_off.size()));
  EXPECT_FALSE(engine.SetConfigFromBytes(nullptr, 0));
  EXPECT_EQ(engine.GetConfigBytes(), config);

  const std::vector<uint8_t> list = {0x10, 0x07};
  ASSERT_TRUE(engine.MergeEditListFromBytes(list.data(), list.size()));
  EXPECT_FALSE(engine.MergeEditListFromBytes(cut_off.data(), cut_off.size()));
  EXPECT_EQ(engine.GetEditListBytes(), list);
}

// Compares the serialized lists, so that even a partly written estimate would be noticed.
TEST(AutoEnhance, AFailureLeavesTheEditListAsItWas) {
  EditList list;
  AddFilter(vignette_filter_params, &list)->mutable_internal_params()->set_diameter(2);
  AutoEnhance engine;
  engine.MergeEditList(list);
  buffer_t output;
  EXPECT_FALSE(engine.Apply(&output));                         // without what an estimate found out
  EXPECT_FALSE(engine.EstimateParamsAndApply(&output, true));  // before StaticInitialize
  EXPECT_EQ(engine.GetEditList().SerializeAsString(), list.SerializeAsString());
}

TEST(AutoEnhance, StoredParametersGiveTheSamePictureAgain) {
  Picture<uint8_t> photo(160, 120, 3), estimated(160, 120, 3), applied(160, 120, 3);
  for (int c = 0; c < 3; ++c) {
    for (int y = 0; y < 120; ++y) {
      // A slope, a tint in the upper half and a fine pattern. The largest sum is 40 + 79 + 40 + 31
      // = 190, which fits into a byte.
      for (int x = 0; x < 160; ++x) photo(x, y, c) = 40 + x / 2 + (y < 60 ? 20 * c : 0) + (x * 31 + y * 17) % 32;
    }
  }
  EditList faces;
  faces.mutable_edit_list_data()->mutable_face_data();
  ASSERT_TRUE(AutoEnhance::StaticInitialize());
  AutoEnhance engine;
  engine.MergeEditList(faces);
  engine.SetInputImage(photo);
  EXPECT_TRUE(engine.EstimateParamsAndApply(&estimated, true));
  // Done before the second engine runs, so applying stored parameters has to work without the
  // static state.
  AutoEnhance::StaticFinalize();
  // Without a visible change the comparison at the end would prove little.
  EXPECT_TRUE(estimated.elements != photo.elements);

  AutoEnhance later;
  const std::vector<uint8_t> stored = engine.GetEditListBytes();
  ASSERT_TRUE(later.MergeEditListFromBytes(stored.data(), stored.size()));
  ASSERT_TRUE(later.HasAutoEnhanceParams());
  later.SetInputImage(photo);
  ASSERT_TRUE(later.Apply(&applied));
  EXPECT_TRUE(applied.elements == estimated.elements);
}

}  // namespace
}  // namespace brisel_editing_auto_enhance_halide
