/*
 * Affine maps of the plane and of space, each a matrix applied first and a vector added
 * afterwards. Maps about a centre are built by choosing the vector so that the centre stays where
 * it is, and inversion derives the new vector from the inverted matrix. The two kinds convert into
 * each other by dropping or adding the z parts. The names of the map kinds are kept in one table
 * that serves both directions.
 */
#include "ets_Float2DAlt.h"

#include "ebs_Fields.h"

void ets_Float2DAlt::fields( ebs_Fields& f )
{
    f( "mat = ", mat );
    f( "vec = ", vec );
}

void ets_Float3DAlt::fields( ebs_Fields& f )
{
    // Only text being read can take this form. The scaling sets both members, so the usual fields
    // are not expected after it.
    if( f.reading() && f.text() && f.in().isNext( "center" ) ) // a scaling, as it is written by hand
    {
        ets_Float3DVec center;
        float factor = 0;
        f( "center = ", center );
        f( "scale = ", factor );
        setScale( factor, center );
        return;
    }
    f( "mat = ", mat );
    f( "vec = ", vec );
}

// The class must match too, so an object of a derived class is not equal to a plain map with the
// same numbers.
bool ets_Float2DAlt::operator==( const ebs_Object& objectA ) const
{
    const auto* const alt = ebs_as<ets_Float2DAlt>( &objectA );
    return alt && alt->classId().id() == classId().id() && alt->vec == vec && alt->mat == mat;
}
bool ets_Float3DAlt::operator==( const ebs_Object& objectA ) const
{
    const auto* const alt = ebs_as<ets_Float3DAlt>( &objectA );
    return alt && alt->classId().id() == classId().id() && alt->vec == vec && alt->mat == mat;
}

bool ets_Float2DAlt::convert( const ebs_Object& objectA )
{
    return ebs_import<ets_Float3DAlt>( *this, objectA );
}
bool ets_Float3DAlt::convert( const ebs_Object& objectA )
{
    return ebs_import<ets_Float2DAlt>( *this, objectA );
}

void ets_Float2DAlt::import( const ets_Float3DAlt& altA )
{
    // Takes the upper left 2 x 2 part, row by row; whatever the map does with z is lost.
    mat = { altA.mat.at[0][0], altA.mat.at[0][1], altA.mat.at[1][0], altA.mat.at[1][1] };
    vec = ets_xy( altA.vec );
}
void ets_Float3DAlt::import( const ets_Float2DAlt& altA )
{
    // The 1 at the end of the diagonal passes z through, and the zeros keep it apart from x and y.
    mat = { altA.mat.xx, altA.mat.xy, 0, altA.mat.yx, altA.mat.yy, 0, 0, 0, 1 };
    vec = altA.vec;
}

// With vec = center - mat * center the centre maps to itself. Scaling by 2 about (3, 1) gives vec
// = (3, 1) - (6, 2) = (-3, -1), and (3, 1) goes to (6, 2) + (-3, -1) = (3, 1).
ets_Float2DAlt& ets_Float2DAlt::setAbout( const ets_Float2DVec& centerA, const ets_Float2DMat& matA )
{
    return set( ets_float2DVecDiff( centerA, matA.apply( centerA ) ), matA );
}
ets_Float2DAlt& ets_Float2DAlt::setRotation( double angleA, const ets_Float2DVec& centerA )
{
    return setAbout( centerA, ets_Float2DMat().setRotation( angleA ) );
}
ets_Float2DAlt& ets_Float2DAlt::setScale( float factorA, const ets_Float2DVec& centerA )
{
    return setAbout( centerA, { factorA, 0, 0, factorA } );
}
ets_Float3DAlt& ets_Float3DAlt::setScale( float factorA, const ets_Float3DVec& centerA )
{
    const ets_Float3DMat scaling = ets_Float3DMat::diagonal( factorA, factorA, factorA );
    return set( ets_float3DVecDiff( centerA, scaling.apply( centerA ) ), scaling );
}

// From y = mat * x + vec follows x = inverse * y - inverse * vec, so the matrix must be inverted
// before the vector is computed. A scale of 2 with vec (-3, -1) becomes 0.5 with (1.5, 0.5).
ets_Float2DAlt& ets_Float2DAlt::invert()
{
    mat.invert();
    vec = mat.apply( vec ) *= -1;
    return *this;
}
ets_Float3DAlt& ets_Float3DAlt::invert()
{
    mat.invert();
    vec = mat.apply( vec ) *= -1;
    return *this;
}

// The argument only selects the overload for this enumeration. The table is built at the first
// call; a new enumerator needs an entry here, or its name cannot be converted either way.
const ebs_Names& ebs_names( ets_AltType )
{
    static const ebs_Names names( "ebs_String ets_string( ets_AltType altTypeA ): invalid type number '%i'",
                                  "ets_AltType ets_altType( ebs_String stringA ): invalid string '%s'",
                                  { { ets_IDENTITY, "ets_IDENTITY" },
                                    { ets_TRANS, "ets_TRANS" },
                                    { ets_TRANS_SCALE, "ets_TRANS_SCALE" },
                                    { ets_RIGID, "ets_RIGID" },
                                    { ets_LINEAR, "ets_LINEAR" },
                                    { ets_TRANS_SCALE_XYZ, "ets_TRANS_SCALE_XYZ" },
                                    { ets_RIGID_MIRROR, "ets_RIGID_MIRROR" },
                                    { ets_RIGID_L2, "ets_RIGID_L2" },
                                    { ets_RIGID_MIRROR_L2, "ets_RIGID_MIRROR_L2" } } );
    return names;
}

const char* ets_string( ets_AltType altTypeA )
{
    return ebs_names( altTypeA ).name( altTypeA );
}

ets_AltType ets_altType( const ebs_String& stringA )
{
    // ets_AltType() is 0, which is none of the kinds, and serves only to pick the table.
    return ets_AltType( ebs_names( ets_AltType() ).value( stringA.text() ) );
}
