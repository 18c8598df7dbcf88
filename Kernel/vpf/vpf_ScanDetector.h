#pragma once

#include "vbf_ScanDetector.h"

// The scanner of older data, in which the work image stands out.
class vpf_Scanner : public vbf_Scanner
{
    K_OBJECT( vpf_Scanner, vbf_Scanner )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vpf_Scanner>( &objectA ); }
    void fields( ebs_Fields& f ) override;
};

// A vbf_ScanDetector with a last judge, which looks at grey values: a patch feature. It can take over the other one.
class vpf_ScanDetector : public vbf_ScanDetector
{
    K_OBJECT( vpf_ScanDetector, vbf_ScanDetector )
    void fields( ebs_Fields& f ) override;

    ebs_ObjectRef patchFeature; // a vpf_Feature or none

protected:
    bool convert( const ebs_Object& objectA );
    void judgeLast( const vbf_Scanner& scannerA, std::vector<Hit>& hitsA, Peak& peakA ) const override;
    float droppedScore( const Peak& peakA ) const override { return peakA.act; }
};
