/*
 * Reads and writes one sampling point, and works out from it how many wavelets it stands for, how
 * far they reach and what they measure. fields() chooses among three layouts by the kind of stream
 * and the version. The same calls serve reading and writing, so their order and their labels are
 * the format of stored data. Sizes and logarithms are derived anew on each call, because the
 * fields are public and may change in between.
 */
#include "vfv_CueInfo.h"

#include "ebs_Fields.h"
#include "ets_Float2DAlt.h"
#include "vfv_Sampling.h"

void vfv_CueInfo::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 103, ebs_INLINE );
    if( f.text() )
        version > 100 ? textFields( f ) : oldTextFields( f );
    else
        binaryFields( f, version );
}

void vfv_CueInfo::textFields( ebs_Fields& f )
{
    f.inLine( "score=%5.3f", score );
    f.inLine( " pos=(%+6.2f,%+6.2f,%+6.2f)", position.x, position.y, position.z );
    f.inLine( " surface=(%+5.3f,%+5.3f,%+5.3f)", surface.x, surface.y, surface.z );
    f.inLine( " k=%5.3f", kAbs );
    f.inLine( " factor=%5.3f", factor );
    // Left out when zero, which is what a new object holds anyway, so nothing is lost.
    f.inLineIf( sigma != 0, " sigma=%5.3f", sigma );
    f.inLineIf( radius != 0, " radius=%5.3f", radius );
    f.inLine( " ang=%5.1f", angle );
    f.inLine( " axp=%5.3f", axp );
    f.inLine( " prec=%5.1f", precision );
    f.inLine( " levels=%i", levels );
    f.inLine( " spin=%i", spin );
    f.inLineIf( bool( ivmap ), " ivmap= %s", ivmap );
    f.inLineIf( bool( map ), " map= %s", map );
}

void vfv_CueInfo::oldTextFields( ebs_Fields& f )
{
    f.optional( "position = ", position );
    f.optional( "surface = ", surface );
    f.optional( "k abs = ", kAbs );
    f.optional( "factor = ", factor );
    f.optional( "sigma = ", sigma );
    f.optional( "levels = ", levels );
    f.optional( "spin = ", spin );
    f.optional( "precision = ", precision );
    f.optional( "score = ", score );
}

void vfv_CueInfo::binaryFields( ebs_Fields& f, int32 versionA )
{
    f.value( position );
    f.value( surface );
    f.value( kAbs );
    f.value( factor );
    f.value( sigma );
    // Data of version 101 hold thirteen numbers and no maps. Reading one value too many here would
    // shift all that follow.
    if( versionA > 101 )
    {
        f.value( radius );
        f.value( angle );
        f.value( axp );
    }
    f.value( levels );
    f.value( spin );
    f.value( precision );
    f.value( score );
    if( versionA > 102 )
        f.value( ivmap );
    if( versionA > 101 )
        f.value( map );
}

int32 vfv_CueInfo::jetSize() const
{
    // The product is taken in 64 bits, where it cannot overflow. Three levels with a spin of -8
    // give 24, and negative levels give 0.
    const int64 size = std::max( levels, 0 ) * std::abs( int64( spin ) );
    if( size > 32768 )
        ert_raiseError( "%s:\n%lli wavelets are too many", "int32 vfv_CueInfo::jetSize() const", size );
    return int32( size );
}

float vfv_CueInfo::logPrecision( const char* signatureA ) const
{
    // Put as a negation so that NaN is refused too. 0 passes and becomes 100, whose logarithm is
    // 4.605.
    if( precision != 0 && !( precision >= 1 ) )
        ert_raiseError( "%s:\nprecision < 1", signatureA );
    return float( std::log( precision != 0 ? precision : 100.0 ) );
}

float vfv_CueInfo::effRadius() const
{
    // The envelope exp( -(r k / sigma)^2 / 2 ) falls to 1 / precision at r = sigma * sqrt( 2 ln
    // precision ) / k. The last level supplies k, which is the smallest one as long as factor is
    // below 1.
    const double widths = std::sqrt( 2.0 * logPrecision( "float vfv_CueInfo::effRadius() const" ) );
    return float( sigma * widths / ( kAbs * std::pow( double( factor ), levels - 1 ) ) );
}

void vfv_CueInfo::mirror( float xCenterA )
{
    // With the plane at 2, an x of 14 becomes -10. Angle and spin change sign together, so the
    // wavelets run the other way round; jetSize() ignores the sign and stays the same.
    position.x = float( 2.0 * xCenterA - position.x );
    surface.x = -surface.x;
    angle = -angle;
    spin = -spin;
}

void vfv_CueInfo::share( const vfv_CueInfo& infoA )
{
    // Assigns only the plain numbers; the maps are passed on as pointers, which spares a clone for
    // each mirrored point.
    vfv_SamplePoint::operator=( infoA );
    ivmap.share( infoA.ivmap.pointer() );
    map.share( infoA.map.pointer() );
}

void vfv_CueInfo::getAbsGaborJet( const eim_ByteImage& imageA, const ets_Float3DAlt& poseA, const ets_VectorMap2D& mapA,
                                  const vfv_Gabor& gaborA, ets_FloatVec& jetA ) const
{
    vfv_jetAt( mapA.map( ets_xy( poseA.apply( position ) ) ), vfv_frame( surface, poseA.mat ), *this, imageA, gaborA,
               jetA, "void vfv_CueInfo::getAbsGaborJet(....)" );
}
