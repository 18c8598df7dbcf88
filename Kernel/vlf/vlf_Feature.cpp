#include "vlf_Feature.h"

#include "ebs_Fields.h"
#include "ebs_Number.h"
#include "eim_Scaling.h"

void vlf_Specs::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 101 );
    f( "tilt =      ", tilt );
    f( "pan =       ", pan );
    f( "roll =      ", roll );
    f( "tilt dev =  ", tiltDev );
    f( "pan dev =   ", panDev );
    f( "roll dev =  ", rollDev );
    f( "trans dev = ", transDev );
    f( "scale dev = ", scaleDev );
    if( version > 100 )
        f( "ref distance = ", refDistance );
    for( const float value : { tilt, pan, roll, tiltDev, panDev, rollDev, transDev } )
        f.check( std::isfinite( value ), "a pose has finite angles" );
}

void vlf_Specs::rollBy( float angleA )
{
    roll = ebs_wrapAngle( roll + angleA );
}

void vlf_Specs::mirror( float angleA )
{
    if( angleA != 0 && angleA != 90 )
        ert_raiseError( "%s:\nonly angle values 0, 90 are allowed", "void vlf_Specs::mirror( float angleA )" );
    pan = -pan;
    roll = angleA == 0 ? -roll : roll > 0 ? 180 - roll : -180 - roll;
}

float vlf_Specs::rollOverlap( float startA, float widthA ) const
{
    const float first = ebs_wrapAngle( roll - rollDev ), start = ebs_wrapAngle( startA );
    float overlap = -360;
    for( const float turn : { -360, 0, 360 } )
        overlap = std::max( overlap,
                            std::min( first + 2 * rollDev, start + turn + widthA ) - std::max( first, start + turn ) );
    return overlap;
}

bool vlf_Specs::covers( float tiltA, float panA, float rollA, float tolA ) const
{
    return std::fabs( tiltA - tilt ) <= tolA + tiltDev && std::fabs( panA - pan ) <= tolA + panDev &&
           std::fabs( rollA - roll ) <= tolA + rollDev;
}

void vlf_Patch::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "width =     ", width );
    f( "height =    ", height );
    f( "img width = ", imgWidth );
    f( "img height = ", imgHeight );
    f( "int width = ", intWidth );
    f( "x =         ", x );
    f( "y =         ", y );
    f( "stride =    ", stride );
    if( !f.reading() )
        return;
    pixels = nullptr;
    sums = squares = nullptr;
}

void vlf_Patch::attach( const eim_ByteImage& imageA, eim_IntImage& sumsA, eim_IntImage& squaresA )
{
    eim_integrate( imageA, sumsA, squaresA );
    *this = vlf_Patch( imageA.width(), imageA.height(), imageA.width(), imageA.height(), sumsA.width() );
    pixels = imageA.data();
    sums = reinterpret_cast<const uint32*>( sumsA.data() );
    squares = reinterpret_cast<const uint32*>( squaresA.data() );
}

bool vlf_Patch::move( int32 dxA, int32 dyA )
{
    const int64 newX = int64( x ) + dxA, newY = int64( y ) + dyA;
    if( newX < 0 || newX + width > imgWidth || newY < 0 || newY + height > imgHeight )
        return false;
    x = int32( newX );
    y = int32( newY );
    const int64 entries = dxA + int64( intWidth ) * dyA;
    pixels += dxA + int64( imgWidth ) * dyA;
    sums += entries;
    squares += entries;
    return true;
}

void vlf_Patch::check( int32 widthA, int32 heightA ) const
{
    if( !sums || !squares )
        ert_raiseError( "vlf_Patch: the patch belongs to no image" );
    if( x + std::max( width, widthA ) > imgWidth || y + std::max( height, heightA ) > imgHeight )
        ert_raiseError( "vlf_Patch: %i x %i pixels at (%i, %i) reach beyond an image of %i x %i",
                        std::max( width, widthA ), std::max( height, heightA ), x, y, imgWidth, imgHeight );
}

void vlf_Opinion::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "activity =   ", activity );
    f( "stage =      ", stage );
    f( "stages =     ", stages );
    f( "status =     ", status );
    f( "confidence = ", confidence );
    f( "hit = ", hit );
}

double vlf_Opinion::score() const
{
    return ( status > 0 ? stages : stage ) + 0.5 + 0.5 * ebs_tanhHalf( confidence * 0.001f );
}
int32 vlf_Opinion::missing( int32 stagesA ) const
{
    return int32( std::max<int64>( int64( stagesA ) - stage, 0 ) );
}
float vlf_Opinion::weight( int32 stagesA, float baseA ) const
{
    return status == -1 ? float( std::pow( baseA, missing( stagesA ) ) * confidence ) : confidence;
}

esm_InStream& vlf_PatchSize::read( esm_InStream& inA )
{
    if( !inA.isText() || !inA.accept( "(" ) )
        return ebs_Object::read( inA );
    inA.read( width );
    inA.expect( "," );
    inA.read( height );
    inA.expect( ")" );
    return inA;
}

void vlf_PatchSize::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "width =           ", width );
    f( "height =          ", height );
}

[[noreturn]] static void refuse( const vlf_Feature& featureA, const char* signatureA, const char* whatA = "function" )
{
    ert_raiseError( "%s:\n%s is not available in %s", signatureA, whatA, featureA.classId().name() );
}

int32 vlf_Feature::transStep() const
{
    return ebs_toInt32( std::floor( 2.0 * specs().transDev ) );
}
int32 vlf_Feature::atoms() const
{
    refuse( *this, "int32 vlf_Feature::atoms() const" );
}
int32 vlf_Feature::stages() const
{
    refuse( *this, "int32 vlf_Feature::stages() const" );
}
int32 vlf_Feature::activeStages() const
{
    refuse( *this, "int32 vlf_Feature::activeStages() const" );
}
void vlf_Feature::activeStages( int32 )
{
    refuse( *this, "void vlf_Feature::activeStages( int32 stagesA )", "Function" );
}
void vlf_Feature::resetActiveStages()
{
    refuse( *this, "void vlf_Feature::resetActiveStages()", "Function" );
}
float vlf_Feature::fpr( int32 ) const
{
    refuse( *this, "float vlf_Feature::fpr( int32 stagesA ) const" );
}
const vlf_Specs& vlf_Feature::specs() const
{
    refuse( *this, "const vlf_Specs& vlf_Feature::specs() const" );
}
void vlf_Feature::specs( const vlf_Specs& )
{
    ert_raiseError( "%s:\ncannot set specs in %s", "void vlf_Feature::specs( const vlf_Specs& specsA ) const",
                    classId().name() );
}
int32 vlf_Feature::patchWidth() const
{
    refuse( *this, "virtual int32 vlf_Feature::patchWidth() const", "Function" );
}
int32 vlf_Feature::patchHeight() const
{
    refuse( *this, "virtual int32 vlf_Feature::patchHeight() const", "Function" );
}
void vlf_Feature::checkIntegrity() const
{
    refuse( *this, "void vlf_Feature::checkIntegrity() const", "Function" );
}

int32 vlf_Feature::evaluate( const vlf_Patch& patchA, float, vlf_Opinion& opinionA ) const
{
    return evaluate( patchA, opinionA );
}
int32 vlf_Feature::evaluate( const vlf_Patch& patchA ) const
{
    vlf_Opinion opinion;
    return evaluate( patchA, opinion );
}
int32 vlf_Feature::evaluate( const vlf_Patch& patchA, float invDevA ) const
{
    vlf_Opinion opinion;
    return evaluate( patchA, invDevA, opinion );
}
