/*
 * Lets a network judge an image patch. Both activity() and evaluate() go through netActivity(),
 * which copies the patch into an image of the network's kind, normalizes it if the settings ask
 * for that and runs the network. evaluate() then applies factor and threshold and enters the
 * outcome in the opinion. The two forms of normalize() bring a patch to mean 0 and variance 1; the
 * 8-bit one puts part of the scale into the exponent of the image.
 */
#include "vin_Feature.h"

#include "vin_Sample.h"
#include "vin_Stage.h"

// classId() tells the class of the object itself, so both kinds of feature share these fields
// under their own names.
template<class Net>
void vin_NetFeature<Net>::netFields( ebs_Fields& f )
{
    f.version( classId(), 100 );
    f.block(
        [&]
        {
            f( "patch width =        ", patchWidthE );
            f( "patch height =       ", patchHeightE );
            f( "ground variance =    ", groundVarianceE );
            f( "min variance =       ", minVarianceE );
            f( "specs =              ", specsE );
            f( "factor =             ", factorE );
            f( "rej thr =            ", rejThrE );
            f( "normalize variance = ", normalizeVarianceE );
            f( "net =                ", netE );
            f( "classic confidence = ", classicConfidenceE );
        } );
}

template<class Net>
void vin_NetFeature<Net>::checkIntegrity() const
{
    const auto refuse = [this]( const ebs_String& textA )
    { ert_raiseError( "void %s::checkIntegrity() const:\n%s", classId().name(), textA.text() ); };
    // Has to come first, since the next refusal reads a class name through netE. A refusal leaves
    // the function by raising an error.
    if( !netE )
        refuse( "network is missing" );
    const auto* const net = netE.as<Net>();
    if( !net )
        refuse( { "incorrect network (%s); %s expected.", netE.get()->classId().name(), Net::record().name() } );
    const vin_ImageSize front = net->fArea(), result = net->rArea();
    if( front.w != patchWidthE || front.h != patchHeightE )
        refuse( { "network front area (%ix%i) differs from patch size (%ix%i).", front.w, front.h, patchWidthE,
                  patchHeightE } );
    if( result.w == 0 || result.h == 0 )
        refuse( "network has no output" );
}

template<class Net>
void vin_NetFeature<Net>::normalize( const vlf_Patch& patchA, vin_Image& sampleA ) const
{
    float sum = 0, squares = 0;
    for( int32 y = 0; y < patchA.height; ++y )
    {
        // Rows of a patch lie imgWidth apart, as it may be part of a wider image.
        const uint8* const pixels = patchA.pixels + int64( y ) * patchA.imgWidth;
        std::copy_n( pixels, patchA.width, sampleA.row( y ) );
        for( int32 x = 0; x < patchA.width; ++x )
        {
            const float value = pixels[x];
            sum += value;
            squares += value * value;
        }
    }
    const auto share = float( 1.0 / sampleA.size() );
    const float mean = sum * share;
    // Pixels 132, 128, 128, 132 have mean 130 and variance 4 and become 1, -1, -1, 1. A ground
    // variance of 12 makes the variance 16, which halves them.
    const float variance = std::max( groundVarianceE + squares * share - mean * mean, minVarianceE );
    // A flat patch can have variance 0 here. Scale 0 then turns it into zeros without a division
    // by zero.
    const float scale = variance > 0 ? float( 1 / std::sqrt( double( variance ) ) ) : 0;
    for( float& value : sampleA )
        value = ( value - mean ) * scale;
}

template<class Net>
void vin_NetFeature<Net>::normalize( const vlf_Patch& patchA, vin_Int8Image& sampleA ) const
{
    int64 sum = 0, squares = 0;
    vin_fromGrey( patchA.pixels, patchA.imgWidth, sampleA );
    for( const int8 value : sampleA )
    {
        sum += value;
        squares += value * value;
    }
    const auto count = float( sampleA.size() );
    const float mean = float( sum ) / count;
    const float variance = float( squares ) / count + groundVarianceE - mean * mean;
    float scale = variance > 0 ? float( 1 / std::sqrt( double( variance ) ) ) : 0;
    int32 exp = 0; // the scale without it is above 0.25 and up to 0.5
    // Both loops keep scale times two to the power of exp the same: 0.577 becomes 0.289 with
    // exponent 1. A number is at most 255 away from the mean, so a scale up to 0.5 keeps results
    // within 127.5. Scale 0 must skip the loop, as doubling would never end it.
    for( ; scale > 0 && scale < 0.5f; scale *= 2 )
        --exp;
    for( ; scale > 0.5f; scale /= 2 )
        ++exp;
    sampleA.exp( exp );
    for( int8& value : sampleA )
        value = vin_toInt8( ( float( value ) - mean ) * scale );
}

// Needs a network, which both callers test first. They also apply the factor. functionA is a
// format that takes the class name.
template<class Net>
float vin_NetFeature<Net>::netActivity( const vlf_Patch& patchA, const char* functionA ) const
{
    if( patchA.width != patchWidthE || patchA.height != patchHeightE )
        ert_raiseError( "%s:\npatch size mismatch", ebs_String( functionA, classId().name() ).text() );
    patchA.check( patchWidthE, patchHeightE );
    typename Net::Image sample;
    sample.size( patchA.width, patchA.height );
    if( normalizeVarianceE )
        normalize( patchA, sample );
    else
        vin_fromGrey( patchA.pixels, patchA.imgWidth, sample );
    return netE.object<Net>().activity( sample );
}

template<class Net>
float vin_NetFeature<Net>::activity( const vlf_Patch& patchA ) const
{
    return netE ? factorE * netActivity( patchA, "float %s::activity( const vlf_Patch& patchA ) const" ) : 0;
}

template<class Net>
int32 vin_NetFeature<Net>::evaluate( const vlf_Patch& patchA, vlf_Opinion& opinionA ) const
{
    // The opinion keeps its stage counts, activity and confidence.
    if( !netE )
        return opinionA.status = 0;
    const float activity =
        netActivity( patchA, "int32 %s::evaluate( const vlf_Patch& patchA, vlf_Opinion& opinionA ) const" );
    ++opinionA.stages;
    ++opinionA.stage;
    const float margin = vin_judge( activity * factorE, rejThrE, opinionA );
    opinionA.confidence += classicConfidenceE ? std::max( margin, 0.0f ) : vin_confidence( margin );
    return opinionA.status;
}

template<class Net>
void vin_NetFeature<Net>::roll( float )
{
    ert_raiseError( "void %s::roll( float angleA ):\nFunction is not implemented", classId().name() );
}
template<class Net>
void vin_NetFeature<Net>::mirror( float )
{
    ert_raiseError( "void %s::mirror( float angleA ):\nFunction is not implemented", classId().name() );
}

// The templates are defined in this source file, so only the kinds named here can be linked
// elsewhere.
template class vin_NetFeature<vin_Net>;
template class vin_NetFeature<vin_Int8Net>;

// After reading, a network of floats is replaced by its 8-bit form, which is what gets written
// later. An 8-bit network or none stays as it is.
void vin_Int8Feature::fields( ebs_Fields& f )
{
    netFields( f );
    if( !f.reading() || !netE || netE.as<vin_Int8Net>() )
        return;
    const auto* const net = netE.as<vin_Net>();
    if( !net )
        ert_raiseError( "%s:\ninvalid network (%s)", "esm_InStream& vin_Int8Feature::read( esm_InStream& inA )",
                        netE.get()->classId().name() );
    // The conversion is complete before the assignment lets go of the network that net points
    // into.
    netE = net->convertToInt8();
}
