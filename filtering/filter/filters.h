#pragma once

#include "filtering/filter/filter_info.h"

// Every filter type. Each stands in a file of its own, beside its shader:
//
//   FilterType      ./run             *_filter.cpp      class                     *.fsh
//   kUnchanged                        empty             EmptyFilter               texturedraw_fsh
//   kControlPoints  control-points    control_points    TolvarOnScreenFilter      (control_points_program.cpp)
//   kTuneImage      tune              tune_image        TuneImageQVXFilter        tuneimage2
//   kCrop                             crop              CropFilterStub
//   kBlackAndWhite  black-and-white   black_and_white   BWQVXFilter               bwconversion
//   kDrama          drama             drama             DramaQVXFilter            drama
//   kCenterFocus    center-focus      center_focus      CenterFocusQVXFilter      centerfocus
//   kDetails        details           details           DetailsQVXFilter          details
//   kTiltAndShift   tilt-shift        tilt_and_shift    TiltAndShiftQVXFilter     tiltandshift
//   kRetro          retro             retro             RetroQVXFilter            retro
//   kFrames         frames            frames            FixedFrameQVXFilter       fixedframes
//   kAutoEnhance    auto-enhance      auto_enhance      AutoEnhanceFilter         mix
//   kGradedEdit     graded-edit       graded_edit       GradEditQVXFilter         gradedit
//   kFilm           film              film              FilmBaseQVXFilter         film_base
//   kVintage        vintage           film              Vintage2QVXFilter         film_base
//
// A new one also stands in filter_type.h, in filter_registry.cpp, without which photos are saved unedited, and in the
// tables of host/test: PropertiesTest, StoredNumbersTest and LiveEditorTest. If people place it on the photo, it has a
// case in parameter_transforms.cpp. For ./run it has a line in host/java/host/Effect.java, and host/java/host draws the
// pictures that it asks for.
namespace brisel_mobile_tamm::filtering::filter {

FilterInfo EmptyFilterInfo();
FilterInfo TuneImageFilterInfo();
FilterInfo DetailsFilterInfo();
FilterInfo DramaFilterInfo();
FilterInfo BWFilterInfo();
FilterInfo FilmBaseFilterInfo();
FilterInfo VintageFilterInfo();
FilterInfo RetroFilterInfo();
FilterInfo FixedFrameFilterInfo();
FilterInfo CenterFocusFilterInfo();
FilterInfo TiltAndShiftFilterInfo();
FilterInfo GradEditFilterInfo();
FilterInfo TolvarFilterInfo();  // colour control points
FilterInfo CropFilterInfo();
FilterInfo AutoEnhanceFilterInfo();

// Whether a frame looks different when it is mirrored.
bool FrameShouldShuffle(int frame);

}  // namespace brisel_mobile_tamm::filtering::filter
