#pragma once

#include "ebs_ObjectRef.h"

class ebs_Fields;

// What all detectors need to know that move a window over an image at growing scales.
struct vde_ScanSettings
{
    int32 patchWidth = -1; // of the window; -1: that of the feature
    int32 patchHeight = -1;
    float minDefScale = 1;  // the scales to search, unless somebody tells how large the faces are
    float maxDefScale = -1; // below 0 only the image limits it
    float scaleStep = 1.07176995f;
    float overlapThr = 0.25f; // windows that share more of their area show the same face; from 1 on none do
    int32 borderWidth = 6;    // around the image, so that faces at its edge are found
    int32 borderHeight = 8;
    ebs_ObjectRef refGraph; // landmarks within the window
    int32 refId1 = 0;       // those whose distance is the size of a face
    int32 refId2 = 1;

    // Sets up a scanner, which has members of these names. Scales of -1 are those of the settings.
    template<class Scanner>
    void applyTo( Scanner& scannerA, float minScaleA, float maxScaleA ) const
    {
        scannerA.minScale = minScaleA == -1 ? minDefScale : minScaleA;
        scannerA.maxScale = maxScaleA == -1 ? maxDefScale : maxScaleA;
        scannerA.scaleStep = scaleStep;
        scannerA.borderWidth = borderWidth;
        scannerA.borderHeight = borderHeight;
    }
    void windowFields( ebs_Fields& f, bool hasBorderA = true ); // up to the border
};
