#pragma once

#include "ebs_Time.h"
#include "eim_Camera.h"
#include "ets_FloatPolygon.h"

// What is known about a picture beside its pixels. It travels with them from module to module.
class eim_ImageInfo : public ebs_Object
{
    K_OBJECT( eim_ImageInfo )
    void fields( ebs_Fields& f ) override;
    bool operator==( const ebs_Object& objectA ) const override;
    void free() override;
    virtual int32 infoTypeNumber() const { return 106; }

    int32 id = 0;
    int32 sequenceNumber = -1; // of the sequence that it belongs to
    int32 sequenceCounter = 0; // its place there
    int32 imageNumber = 0;
    ets_FloatRect boundingBox;        // the region of interest
    ets_FloatPolygon boundingPolygon; // the same more closely
    eim_Camera camera;
    ebs_String imageTag; // one line
    ets_Float3DMat principalMatrix = ets_Float3DMat::identity();
    ebs_Time acquisitionTime;
    double confidence = 0;
    bool backgroundSuppression = false; // whether that was done
    bool histogramEqualization = false;

private:
    void timeAndTag( ebs_Fields& f );
};
