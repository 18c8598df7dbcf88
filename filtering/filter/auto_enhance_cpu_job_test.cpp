#include "filtering/filter/auto_enhance_cpu_job.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <future>

#include "base/port/flag_registry.h"
#include "filtering/filter/fake_application_if.h"

namespace brisel_mobile_tamm::filtering::filter {
namespace {

using brisel_editing_auto_enhance::Enums;

// The first pixel that the stand-in makes of a grey picture; without a level the edit list is empty.
std::vector<uint8_t> Tinted(int level) {
  FakeApplicationIF host;
  host.source = std::make_unique<base::image::ImageDataWrapper>(2, 2);
  std::fill_n(host.source->data(), 16, 100);
  brisel_editing_filters::EditList list;
  if (level) {
    auto* const data = list.mutable_edit_list_data()->mutable_auto_enhance_data();
    data->set_auto_enhance_level(static_cast<Enums::AutoEnhanceLevel>(level));
  }
  AutoEnhanceCpuJob job(list, 2, 2);
  job.Run(FakeJobProvider(&host));
  const auto image = job.TakeResultImage();
  return {image->data(), image->data() + 4};
}

TEST(AutoEnhanceCpuJob, HasAStandInThatTints) {
  base::FlagRegistry& flags = base::FlagRegistry::GetInstance();
  flags.SetFlagForTesting("mock_cpu_job", true);
  std::future<std::vector<uint8_t>> pixels[3];  // side by side, since each takes seconds
  for (int level = 0; level < 3; ++level) pixels[level] = std::async(std::launch::async, Tinted, level);
  EXPECT_THAT(pixels[0].get(), testing::ElementsAre(100, 100, 100, 100));
  EXPECT_THAT(pixels[1].get(), testing::ElementsAre(100, 100, 255, 100));
  EXPECT_THAT(pixels[2].get(), testing::ElementsAre(255, 100, 100, 100));
  flags.SetFlagForTesting("mock_cpu_job", false);
}

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::filter
