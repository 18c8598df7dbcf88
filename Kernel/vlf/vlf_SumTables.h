#pragma once

#include "ebs_ClassId.h"
#include "eim_ByteImage.h"
#include "eim_IntImage.h"
#include "vlf_Feature.h"

// The tables of sums of an image over which a patch moves from top to bottom. For large images they may hold so many
// rows only, which follow the patch.
class vlf_SumTables
{
public:
    // The image must stay as it is. Without a number of rows the tables hold all of them. Messages name the detector's
    // class.
    void start( const eim_ByteImage& imageA, int32 rowsA, int32 patchHeightA, const ebs_ClassId& detectorA );
    void cover( int32 firstA, int32 countA ); // these rows, which lie no higher than those before
    vlf_Patch patch( int32 widthA, int32 heightA, int32 xA, int32 yA ) const; // within the rows

private:
    void moveDown( int32 rowsA );

    const eim_ByteImage* imageE = nullptr;
    const ebs_ClassId* detectorE = nullptr;
    int32 rowsE = 0;  // of the image that the tables hold
    int32 firstE = 0; // of them
    eim_IntImage sumsE;
    eim_IntImage squaresE;
};
