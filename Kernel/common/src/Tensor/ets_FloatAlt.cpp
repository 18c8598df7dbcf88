/*
 * Implements a map of the form mat * x + vec, with storing, comparing and importing from the
 * sparse and compact forms.
 */
#include "ets_FloatAlt.h"

#include "ebs_Fields.h"
#include "ets_CompactVec.h"
#include "ets_SparseMat.h"

void ets_FloatAlt::fields( ebs_Fields& f )
{
    // The version comes before the matrix and the vector, and this order is the stored layout.
    f.version( record(), 100 );
    f( "mat = ", mat );
    f( "vec = ", vec );
}

void ets_FloatAlt::import( const ets_SparseAlt& altA )
{
    altA.toFloatAlt( *this );
}
void ets_FloatAlt::import( const ets_CompactAlt& altA )
{
    mat.import( altA.mat );
    vec = altA.vec;
}
bool ets_FloatAlt::convert( const ebs_Object& objectA )
{
    return ebs_import<ets_SparseAlt, ets_CompactAlt>( *this, objectA );
}

void ets_FloatAlt::free()
{
    mat.free();
    vec.free();
}

bool ets_FloatAlt::operator==( const ebs_Object& objectA ) const
{
    // An object of another type gives null here and compares as unequal.
    const auto* const alt = ebs_as<ets_FloatAlt>( &objectA );
    return alt && mat == alt->mat && vec.nearlyEqual( alt->vec );
}

void ets_FloatAlt::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const
{
    // The matrix acts first, so vec is an offset in the output space.
    outVecA = ets_floatVecSum( vec, mat.map( inVecA ) );
}
