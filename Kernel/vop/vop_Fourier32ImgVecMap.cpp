#include "vop_Fourier32ImgVecMap.h"

#include "ebs_Fields.h"
#include "eim_ByteImage.h"
#include "ert_Clones.h"
#include "ets_FloatVec.h"

#include <array>
#include <cmath>

static constexpr int32 side = 32;

// 32 rows of samples. The transform runs down the columns, all of them at once.
struct Plane
{
    int16 at[side][side];
};
struct Samples
{
    Plane re;
    Plane im;
};

void vop_Fourier32ImgVecMap::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "f min = ", fMinE );
    f( "f max = ", fMaxE );
    f.optional( "normalize = ", normalizeE );
    f.check( fMaxE <= 3.1415927f, "no picture has frequencies above pi" );
    if( f.reading() )
        frequenciesE.clear();
}

// Half of the spectrum, since the other half mirrors it.
const std::vector<vop_Fourier32ImgVecMap::Frequency>& vop_Fourier32ImgVecMap::frequencies() const
{
    std::vector<Frequency>& frequencies = *frequenciesE;
    if( !frequencies.empty() )
        return frequencies;
    const auto weight = []( float frequencyA ) { return std::lrint( std::pow( frequencyA * 64 / M_PI, 2 ) ); };
    const int64 min = weight( fMinE ), max = weight( fMaxE );
    const int32 half = side / 2;
    for( int32 v = half; v >= 1; --v )
        for( int32 u = 0; u < side; ++u )
        {
            const int32 distance = 16 * ( ( half - u ) * ( half - u ) + v * v );
            if( min <= distance && distance < max )
                frequencies.push_back( u < half ? Frequency{ u, half - v, distance }
                                                : Frequency{ side - u, half + v, distance } );
        }
    return frequencies;
}

// 16384 in the middle, falling to 0 around a circle.
static const Plane& softWindow()
{
    static const Plane window = []
    {
        Plane plane;
        for( int32 y = 0; y < side; ++y )
            for( int32 x = 0; x < side; ++x )
            {
                const double distance = float( std::hypot( side / 2 - y, side / 2 - x ) );
                plane.at[y][x] =
                    int16( std::lrint( 16384 * float( 1 / ( 1 + std::exp( 0.5 * ( distance - 12 ) ) ) ) ) );
            }
        return plane;
    }();
    return window;
}

// Each row of the picture becomes a column, faded to the mean at the edge and centred on a grey of 128.
static void fillSamples( const eim_ByteImage& imageA, Samples& samplesA )
{
    int32 sum = 0;
    for( int32 y = 0; y < side; ++y )
        for( int32 x = 0; x < side; ++x )
            sum += imageA.row( y )[x];
    const int32 mean = sum * 256 >> 10;
    const Plane& window = softWindow();
    for( int32 y = 0; y < side; ++y )
        for( int32 x = 0; x < side; ++x )
        {
            const int32 weight = window.at[y][x];
            const int32 pixel = ( weight * imageA.row( y )[x] + 32 ) >> 6;
            samplesA.re.at[x][y] = int16( pixel - 32768 + ( ( mean * ( 16384 - weight ) + 8192 ) >> 14 ) );
            samplesA.im.at[x][y] = 0;
        }
}

static int32 reversed( int32 indexA )
{
    int32 result = 0;
    for( int32 bit = 0; bit < 5; ++bit )
        result |= ( indexA >> bit & 1 ) << ( 4 - bit );
    return result;
}

// The first two levels, whose twiddles are 1 and -i.
ERT_CLONES static void transformQuads( const Samples& __restrict sourceA, Samples& __restrict resultA )
{
    for( int32 row = 0; row < side; row += 4 )
    {
        const int32 a = reversed( row ), b = reversed( row + 1 ), c = reversed( row + 2 ), d = reversed( row + 3 );
        const auto& [re, im] = sourceA;
        for( int32 i = 0; i < side; ++i )
        {
            const int32 sumRe = re.at[a][i] + re.at[b][i], sumIm = im.at[a][i] + im.at[b][i];
            const int32 diffRe = re.at[a][i] - re.at[b][i], diffIm = im.at[a][i] - im.at[b][i];
            const int32 sum2Re = re.at[c][i] + re.at[d][i], sum2Im = im.at[c][i] + im.at[d][i];
            const int32 diff2Re = re.at[c][i] - re.at[d][i], diff2Im = im.at[c][i] - im.at[d][i];
            resultA.re.at[row][i] = int16( ( sumRe + sum2Re + 2 ) >> 2 );
            resultA.im.at[row][i] = int16( ( sumIm + sum2Im + 2 ) >> 2 );
            resultA.re.at[row + 1][i] = int16( ( diffRe + diff2Im + 2 ) >> 2 );
            resultA.im.at[row + 1][i] = int16( ( diffIm - diff2Re + 2 ) >> 2 );
            resultA.re.at[row + 2][i] = int16( ( sumRe - sum2Re + 2 ) >> 2 );
            resultA.im.at[row + 2][i] = int16( ( sumIm - sum2Im + 2 ) >> 2 );
            resultA.re.at[row + 3][i] = int16( ( diffRe - diff2Im + 2 ) >> 2 );
            resultA.im.at[row + 3][i] = int16( ( diffIm + diff2Re + 2 ) >> 2 );
        }
    }
}

// Joins two rows by a twiddle; each result is halved.
ERT_CLONES static void joinRows( int16* __restrict aRe, int16* __restrict aIm, int16* __restrict bRe,
                                 int16* __restrict bIm, int32 cosineA, int32 sineA )
{
    for( int32 i = 0; i < side; ++i )
    {
        const int32 turnedRe = cosineA * bRe[i] + sineA * bIm[i], turnedIm = cosineA * bIm[i] - sineA * bRe[i];
        const int32 re = 32768 * aRe[i] + 32768, im = 32768 * aIm[i] + 32768;
        aRe[i] = int16( ( re + turnedRe ) >> 16 );
        aIm[i] = int16( ( im + turnedIm ) >> 16 );
        bRe[i] = int16( ( re - turnedRe ) >> 16 );
        bIm[i] = int16( ( im - turnedIm ) >> 16 );
    }
}

// The Fourier transform of each column, divided by 32. Frequency 0 comes first.
static void transformColumns( const Samples& sourceA, Samples& resultA )
{
    static const auto sines = []
    {
        std::array<int32, 24> table;
        for( int32 i = 0; i < 24; ++i )
            table[i] = int32( std::lrint( 32768 * std::sin( 2 * M_PI * i / side ) ) );
        return table;
    }();
    transformQuads( sourceA, resultA );
    for( int32 span = 4; span < side; span *= 2 )
        for( int32 row = 0; row < side; ++row )
        {
            const int32 angle = row % span * ( side / 2 / span );
            auto& [re, im] = resultA;
            if( ( row & span ) == 0 )
                joinRows( re.at[row], im.at[row], re.at[row + span], im.at[row + span], sines[angle + 8],
                          sines[angle] );
        }
}

static void transpose( const Samples& sourceA, Samples& resultA )
{
    for( int32 y = 0; y < side; ++y )
        for( int32 x = 0; x < side; ++x )
        {
            resultA.re.at[x][y] = sourceA.re.at[y][x];
            resultA.im.at[x][y] = sourceA.im.at[y][x];
        }
}

void vop_Fourier32ImgVecMap::map( const eim_Image& imageA, ets_FloatVec& vecA ) const
{
    const char* const signature =
        "void vop_Fourier32ImgVecMap::map( const eim_Image& imageA, ets_FloatVec& vecA ) const";
    const auto* const image = ebs_as<eim_ByteImage>( &imageA );
    if( !image )
        ert_raiseError( "%s:\nimageA (%s) must be eim_ByteImage", signature, imageA.classId().name() );
    if( image->width() != side || image->height() != side )
        ert_raiseError( "%s:\nsize of imageA must be 32x32", signature );

    const std::vector<Frequency>& frequencies = this->frequencies();
    vecA.size( int32( frequencies.size() ) );
    vecA.fill( 0 );
    if( std::equal( image->begin() + 1, image->end(), image->begin() ) ) // rounding would pass for contrast
        return;

    Samples samples, spectrum;
    fillSamples( *image, samples );
    transformColumns( samples, spectrum );
    transpose( spectrum, samples );
    transformColumns( samples, spectrum );
    for( int32 i = 0; i < vecA.size(); ++i )
    {
        const auto& [row, column, weight] = frequencies[i];
        const int32 y = ( column + side / 2 ) % side, x = ( row + side / 2 ) % side;
        const int32 re = spectrum.re.at[y][x], im = spectrum.im.at[y][x];
        vecA[i] = std::sqrt( float( re * re + im * im ) * float( weight ) );
    }
    if( normalizeE )
        vecA.normalize();
}
