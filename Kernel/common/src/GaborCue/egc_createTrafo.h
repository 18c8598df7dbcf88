#pragma once

#include "ebs_Object.h"

class egc_GaborParam;

// The transform that makes cue images of pictures for cues of that class. Precision 0 keeps the responses small and
// interpolates when asked, 1 computes the jets of all pixels beforehand, 2 is as 0 but knows magnitudes between pixels;
// any other one computes each jet from the picture when it is asked for, as 2 does where phases are wanted.
ebs_ObjectPtr egc_createTrafo( const ebs_ClassId& cueCidA, const egc_GaborParam& gaborParamA, int32 precisionA );
