#include <gtest/gtest.h>

#include "brisel/editing/algorithms/face_color/dependent_gaussian_model_data.pb.h"
#include "protos/embedded_message.h"

namespace embedded {
extern const unsigned char teeth_prior[], not_teeth_prior[];
}

namespace {

TEST(TeethPriors, AreDistributionsAlongOrthonormalAxes) {
  for (const unsigned char* prior : {embedded::teeth_prior, embedded::not_teeth_prior}) {
    brisel_editing_algorithms_face_color::DependentGaussianModelData model;
    ASSERT_TRUE(ParseEmbeddedMessage(prior, &model));
    EXPECT_EQ(model.ByteSizeLong(), 81u);
    ASSERT_EQ(model.mean_size(), 3);
    ASSERT_EQ(model.scale_size(), 3);
    ASSERT_EQ(model.transform_size(), 9);
    for (int a = 0; a < 3; ++a) {
      for (int b = 0; b < 3; ++b) {
        float product = 0;
        for (int i = 0; i < 3; ++i) product += model.transform(3 * a + i) * model.transform(3 * b + i);
        EXPECT_NEAR(product, a == b, 1e-5);
      }
    }
  }
}

}  // namespace
