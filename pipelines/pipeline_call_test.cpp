#include "pipelines/pipeline_call.h"

#include <gmock/gmock.h>
#include <sys/resource.h>

#include <cmath>
#include <cstdlib>
#include <cstring>
#include <functional>

#include "pipelines/lut_filter.h"
#include "pipelines/picture_testing.h"
#include "platform/linux/log_lines.h"

// What all pipelines share, tried on one that takes a table and a strength.
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class PipelineCall : public testing::Test {
 protected:
  PipelineCall() { TakeLogLines(); }

  Picture<uint8_t> input{20, 10, 3}, lut{256}, output{20, 10, 3};
};

TEST_F(PipelineCall, AnswersMisuseWithCodeAndMessage) {
  struct {
    int code;
    const char* message;
    std::function<void(buffer_t& input, buffer_t& lut, float& strength, buffer_t& output)> misuse;
  } const cases[] = {
      {-3, "Input buffer input has type uint8 but elem_size of the buffer passed in is 4 instead of 1",
       [](auto& input, auto&, auto&, auto& output) { input.elem_size = 4, output.elem_size = 2; }},
      {-4, "Input buffer input is accessed at 19, which is beyond the max (18) in dimension 0",
       [](auto& input, auto&, auto&, auto&) { input.extent[0] = 19, input.stride[0] = 3; }},
      {-4, "Input buffer input is accessed at 0, which is before the min (1) in dimension 1",
       [](auto& input, auto& lut, auto&, auto&) { input.min[1] = 1, lut.extent[0] = 9; }},
      {-4, "Input buffer lut is accessed at 255, which is beyond the max (254) in dimension 0",
       [](auto&, auto& lut, auto&, auto&) { lut.extent[0] = 255; }},
      {-4, "Output buffer output is accessed at 2, which is beyond the max (1) in dimension 2",
       [](auto&, auto&, auto&, auto& output) { output.extent[2] = 2; }},
      {-8, "Constraint violated: input.stride.0 (3) == 1 (1)",
       [](auto& input, auto&, auto& strength, auto& output) {
         input.stride[0] = 3, output.stride[0] = 3, strength = 2;
       }},
      {-8, "Constraint violated: input.extent.2 (4) == 3 (3)",
       [](auto& input, auto&, auto&, auto&) { input.extent[2] = 4; }},
      {-8, "Constraint violated: lut.extent.0 (257) == 256 (256)",
       [](auto&, auto& lut, auto&, auto&) { lut.extent[0] = 257; }},
      {-5, "Total allocation for buffer input is 10737418240, which exceeds the maximum size of 2147483647",
       [](auto& input, auto&, auto& strength, auto&) { input.stride[1] = 1 << 30, strength = 2; }},
      {-6, "Product of extents for buffer input is 10737418240, which exceeds the maximum size of 2147483647",
       [](auto& input, auto&, auto&, auto&) { input.extent[0] = 1 << 30; }},
      {-9, "Parameter strength is -1.000000e+00 but must be at least 0.000000e+00",
       [](auto&, auto&, auto& strength, auto&) { strength = -1; }},
      {-10, "Parameter strength is 2.000000e+00 but must be at most 1.000000e+00",
       [](auto&, auto&, auto& strength, auto&) { strength = 2; }},
      {-10, "Parameter strength is inf but must be at most 1.000000e+00",
       [](auto&, auto&, auto& strength, auto&) { strength = NAN; }},
  };
  for (const auto& [code, message, misuse] : cases) {
    buffer_t from = input, table = lut, to = output;
    float strength = 1;
    misuse(from, table, strength, to);
    EXPECT_EQ(lut_filter(&from, &table, strength, &to), code);
    EXPECT_THAT(TakeLogLines(), ElementsAre(std::string("4 halide ") + message));
  }
  EXPECT_EQ(lut_filter(&input, nullptr, 1, nullptr), -12);
  EXPECT_THAT(TakeLogLines(), ElementsAre("4 halide Buffer argument lut is NULL"));
}

TEST_F(PipelineCall, FillsInQueriesAndNothingElse) {
  buffer_t from, table, to = output;
  to.min[0] = 5;
  to.extent[0] = 7;
  const buffer_t before = to;
  EXPECT_EQ(lut_filter(&from, &table, 99, &to), 0);
  EXPECT_THAT(from.min, ElementsAre(5, 0, 0, 0));
  EXPECT_THAT(from.extent, ElementsAre(7, 10, 3, 0));
  EXPECT_THAT(from.stride, ElementsAre(1, 7, 70, 0));
  EXPECT_EQ(from.elem_size, 1);
  EXPECT_THAT(table.extent, ElementsAre(256, 0, 0, 0));
  EXPECT_EQ(std::memcmp(&to, &before, sizeof to), 0);
  EXPECT_THAT(TakeLogLines(), IsEmpty());

  to.host = nullptr;
  to.extent[2] = 1;
  EXPECT_EQ(lut_filter(&input, &lut, 99, &to), 0);
  EXPECT_THAT(to.extent, ElementsAre(7, 10, 3, 0));
  EXPECT_THAT(input.extent, ElementsAre(20, 10, 3, 1));
}

TEST_F(PipelineCall, CoordinatesAreAbsolute) {
  for (int i = 0; i < 256; ++i) lut(i) = i;
  input(7, 4, 1) = 200;
  output.extent[0] = output.extent[1] = 3;
  output.min[0] = 6;
  output.min[1] = 4;
  EXPECT_EQ(lut_filter(&input, &lut, 1, &output), 0);
  EXPECT_EQ(output(7, 4, 1), 200);
  EXPECT_EQ(output(6, 4, 1), 0);
}

#if !defined(__SANITIZE_ADDRESS__) && !defined(__SANITIZE_THREAD__)  // they need memory of their own
TEST_F(PipelineCall, AnswersACodeWhenThereIsNoMemoryLeft) {
  const rlimit nothing = {0, RLIM_INFINITY};
  rlimit usual, limit;
  getrlimit(RLIMIT_AS, &usual);
  setrlimit(RLIMIT_AS, &nothing);
  getrlimit(RLIMIT_AS, &limit);
  setrlimit(RLIMIT_AS, &usual);
  if (limit.rlim_cur != 0) GTEST_SKIP() << "An emulator sets no limit: this would take all memory of the machine.";

  const auto call = [&] {
    setrlimit(RLIMIT_AS, &nothing);
    void* volatile taken;  // or the compiler takes nothing
    for (int size = 4096; size > 0; size -= 16) {
      while ((taken = std::malloc(size))) continue;
    }
    std::_Exit(-lut_filter(&input, &lut, 1, &output));
  };
  EXPECT_EXIT(call(), testing::ExitedWithCode(11), "");
}
#endif

}  // namespace
