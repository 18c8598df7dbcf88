#include "ets_FloatVecArr.h"

#include "ebs_Elements.h"

void ets_FloatVecArr::fields( ebs_Fields& f )
{
    f.version( ets_FloatVecArr::record(), 100, ebs_NAMED );
    ebs_elementLines( f, *this );
}
void ets_DoubleVecArr::fields( ebs_Fields& f )
{
    f.version( ets_DoubleVecArr::record(), 100, ebs_NAMED );
    ebs_elementLines( f, *this );
}

template<class Arr>
static bool nearlyEqual( const Arr& arrA, const Arr* otherA )
{
    return otherA &&
           std::equal( arrA.begin(), arrA.end(), otherA->begin(), otherA->end(),
                       []( const auto& rowA, const auto& otherRowA ) { return rowA.nearlyEqual( otherRowA ); } );
}
bool ets_FloatVecArr::operator==( const ebs_Object& objectA ) const
{
    return nearlyEqual( *this, ebs_as<ets_FloatVecArr>( &objectA ) );
}
bool ets_DoubleVecArr::operator==( const ebs_Object& objectA ) const
{
    return nearlyEqual( *this, ebs_as<ets_DoubleVecArr>( &objectA ) );
}

void ets_FloatVecArr::map( const ets_FloatVec&, ets_FloatVec& ) const
{
    ert_raiseError( "const ets_VectorMap& ets_FloatVecArr::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) "
                    "const:\nFunction is not available in %s",
                    classId().name() );
}
