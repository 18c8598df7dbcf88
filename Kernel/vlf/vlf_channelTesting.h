#pragma once

#include "vde_faceTesting.h"
#include "vlf_CompactRectFeature.h"
#include "vlf_lib.h"

// A cascade that knows drawn faces and counts its copies. exb_initLib() starts its library with that of detectors.
class exb_Feature : public vlf_CompactRectFeature
{
    K_OBJECT( exb_Feature, vlf_CompactRectFeature )
    ebs_ObjectPtr clone() const override
    {
        ++clones;
        return vlf_CompactRectFeature::clone();
    }
    static std::string text( const char* transDevA = "0.5" )
    {
        return vde_testing::faceCascade( "exb_Feature",
                                         std::string( "vlf_Specs 1.00 tilt = 0 pan = 0 roll = 0 tilt dev "
                                                      "= 0 pan dev = 0 roll dev = 20 trans dev = " ) +
                                             transDevA + " scale dev = 0" );
    }

    inline static int32 clones = 0;
};

inline ebs_ClassId exb_classIds[] = { { 6 << 12, "exb_NoClass", "exb_NoClass" },
                                      { 6 << 12 | 1, "exb_Feature", "vlf_CompactRectFeature" } };
inline const ebs_ClassId& exb_Feature::record()
{
    return exb_classIds[1];
}

inline void exb_initLib()
{
    vlf_initLib();
    if( !ebs_isRegistered( exb_Feature::record().id() ) )
        ebs_registerLib( 6, exb_classIds, int32( std::size( exb_classIds ) ),
                         []( uint32 ) -> ebs_Object* { return new exb_Feature; } );
}
