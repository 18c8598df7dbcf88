/*
 * Keeps the bank behind the transforms into cue images, compares and stores it, and raises the
 * error for a cue image of the wrong class.
 */
#include "egc_GaborTrf.h"

#include "ebs_Fields.h"

bool egc_GaborTrf::operator==( const ebs_Object& objectA ) const
{
    if( !ebs_Object::operator==( objectA ) )
        return false;
    const auto& trafo = static_cast<const egc_GaborTrf&>( objectA );
    const int32 width1 = preparedWidth(), width2 = trafo.preparedWidth();
    // A transform that has seen no picture yet equals one prepared for whatever width.
    return gaborParamE == trafo.gaborParamE && ( width1 == width2 || width1 == 0 || width2 == 0 );
}

void egc_GaborTrf::setGaborParam( const egc_GaborParam& gaborParamA )
{
    // transform() rebuilds its kernels when the width changes, not when the bank does, so the old
    // kernels must go along with the old bank.
    gaborParamE = gaborParamA;
    *this = static_cast<const ebs_Object&>( *this ); // empties the caches
}

void egc_GaborTrf::trfFields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "gabor param = ", gaborParamE );
}

void egc_GaborTrf::refuse( const evc_CueImage& cueImageA, const char* imageParameterA ) const
{
    ert_raiseError( "evc_CueImage& %s::transform( %s, evc_CueImage& outCueImageA ) const: outCueImageA '%s' must be "
                    "'%s'",
                    classId().name(), imageParameterA, cueImageA.classId().name(), cueImageClassId().name() );
}
