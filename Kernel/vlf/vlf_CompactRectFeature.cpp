/*
 * Evaluates a cascade of rectangle patterns in whole numbers. A record weights the corners of its
 * pattern in the integral image, scales the response by a normaliser made from the patch's
 * contrast, and looks up one of 16 activities. addStage sums these for one stage; activity uses it
 * to go through the active stages without rejecting, while both forms of evaluate hand it to run.
 */
#include "vlf_CompactRectFeature.h"

void vlf_CompactRectData::fields( ebs_Fields& f )
{
    grid.fields( f );
    f.word( " type = " );
    f.value( type );
    f.line( "" );
    f.word( "arg offset = " );
    f.value( argOffset );
    f.word( " arg weight = " );
    f.value( argWeight );
    f.line( "" );
    vde_byteList( f, "act arr = (", actArr );
    f( "act shift = ", actShift );
}

bool vlf_CompactRectData::inside( int32 patchWidthA, int32 patchHeightA ) const
{
    // An unknown type raises an error instead of giving false, and does so before the pattern is
    // looked up by it.
    if( type >= vde_CellPattern::count )
        ert_raiseError( "%s:\ninvalid type",
                        "bool vlf_CompactRectData::inside( int32 patchWidthA, int32 patchHeightA ) const" );
    const vde_CellPattern& pattern = vde_CellPattern::of( type );
    return grid.isInside( pattern.columns, pattern.rows, patchWidthA, patchHeightA );
}

void vlf_CompactRectData::checkIntegrity( int32 patchWidthA, int32 patchHeightA ) const
{
    if( !inside( patchWidthA, patchHeightA ) )
        ert_raiseError( "%s:\nIntegrity test failed",
                        "void vlf_CompactRectData::checkIntegrity( int32 patchWidthA, int32 patchHeightA ) const" );
}

void vlf_CompactRectData::turn( vde_Turn turnA, int32 patchWidthA, int32 patchHeightA )
{
    const vde_CellPattern& pattern = vde_CellPattern::of( type );
    // The grid needs the columns and rows of the old pattern, so it is turned before type is
    // replaced.
    grid.turn( turnA, pattern.columns, pattern.rows, patchWidthA, patchHeightA );
    bool isNegative = false;
    type = uint8( vde_CellPattern::turned( type, turnA, isNegative ) );
    if( isNegative )
        negate();
}

void vlf_CompactRectData::negate()
{
    // Keeps the value when the response changes its sign: the scaled sum s becomes ( 1 << 28 ) - 1
    // - s, and so step n becomes 15 - n, which the reversed table makes up for. A sum of 3 << 24
    // is step 3 before and step 12 after.
    argOffset = ( 1 << 28 ) - 1 - argOffset;
    std::reverse( std::begin( actArr ), std::end( actArr ) );
}

int32 vlf_CompactRectData::value( const vlf_Patch& patchA, int32 normaliserA ) const
{
    const uint32* const corner = patchA.sums + grid.x + grid.y * patchA.intWidth;
    uint32 response = 0;
    for( const vde_CellPattern::Corner& place : vde_CellPattern::of( type ) )
        response += place.weight * corner[place.column * grid.w + place.row * grid.h * patchA.intWidth];
    // The products are formed unsigned, and the cast restores the sign before the shift. Sums from
    // 0 to ( 1 << 28 ) - 1 spread over the 16 steps; a sum of -1 shifts to -1 and is clamped to 0.
    const int32 step = int32( response * argWeight * uint32( normaliserA ) + uint32( argOffset ) ) >> 24;
    return vde_shifted( actArr[std::clamp( step, 0, 15 )], actShift );
}

void vlf_CompactRectFeature::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 101 );
    f( "patch width =     ", patchWidthE );
    f( "patch height =    ", patchHeightE );
    f( "inv area =        ", invAreaE );
    // Data of version 100 has no such entry, and the member keeps the value it had.
    if( version > 100 )
        f( "ground variance = ", groundVarianceE );
    f( "min variance =    ", minVarianceE );
    f( "stage size arr =  ", stageSizeArrE );
    f( "rej thr arr =     ", rejThrArrE );
    f( "fpr arr = ", fprArrE );
    f( "specs =   ", specsE );
    f( "active stages = ", activeStagesE );
    records( f );
}

// The sum over the whole patch.
static float patchSum( const vlf_Patch& patchA, const uint32* tableA )
{
    const uint32* const bottom = tableA + patchA.height * patchA.intWidth;
    return float( tableA[0] - tableA[patchA.width] + bottom[patchA.width] - bottom[0] );
}

float vlf_CompactRectFeature::variance( const vlf_Patch& patchA ) const
{
    patchA.check( patchWidthE, patchHeightE );
    const float mean = patchSum( patchA, patchA.sums ) * invAreaE;
    // The mean of the squares less the square of the mean: equal numbers of pixels at 10 and 20
    // give 250 - 225 = 25, to which the ground variance is added.
    return groundVarianceE + patchSum( patchA, patchA.squares ) * invAreaE - mean * mean;
}

static int32 normaliser( float varianceA )
{
    // A fixed-point factor: a variance of 256 gives 1024. The variance has to be above 0, which
    // both callers test.
    return ebs_round( float( 16384 / std::sqrt( double( varianceA ) ) ) );
}

// The values are whole numbers of 1 / 65536.
static float addStage( float activityA, const vlf_CompactRectData* firstA, const vlf_CompactRectData* endA,
                       const vlf_Patch& patchA, int32 normaliserA )
{
    int32 sum = 0;
    for( const vlf_CompactRectData* data = firstA; data < endA; ++data )
        sum += data->value( patchA, normaliserA );
    // Only the total of a stage is turned into a fraction, so the order of records within it does
    // not matter: 98304 adds 1.5.
    return float( activityA + sum / 65536.0 );
}

float vlf_CompactRectFeature::activity( const vlf_Patch& patchA ) const
{
    // A patch with too little contrast is not rejected here but treated as if it had the minimum.
    // If that is not above 0 either, the normaliser is 0 and each record is looked up by its
    // offset alone.
    const float variance = std::max( this->variance( patchA ), minVarianceE );
    const int32 normal = variance > 0 ? normaliser( variance ) : 0;
    const int32 limit = activeStagesE < 0 ? stages() : activeStagesE;
    float activity = 0;
    const vlf_CompactRectData* record = dataArrE.begin();
    for( int32 stage = 0; stage < limit; ++stage )
    {
        // The cast reads a negative 16-bit size as unsigned, so -32768 stands for 32768 records.
        const vlf_CompactRectData* const end = record + uint16( stageSizeArrE[stage] );
        activity = addStage( activity, record, end, patchA, normal );
        record = end;
    }
    return activity;
}

int32 vlf_CompactRectFeature::evaluate( const vlf_Patch& patchA, vlf_Opinion& opinionA ) const
{
    const float variance = this->variance( patchA );
    // The second test also catches 0 and a variance that is not a number, whatever the minimum is.
    // Only the status is set then.
    if( variance < minVarianceE || !( variance > 0 ) )
        return opinionA.status = -1;
    return evaluateNormalised( patchA, normaliser( variance ), opinionA );
}

int32 vlf_CompactRectFeature::evaluate( const vlf_Patch& patchA, float invDevA, vlf_Opinion& opinionA ) const
{
    // variance is not called on this path, so the size is checked here, and no minimum is applied:
    // the caller answers for the contrast.
    patchA.check( patchWidthE, patchHeightE );
    return evaluateNormalised( patchA, ebs_round( invDevA * 16384.0f ), opinionA );
}

int32 vlf_CompactRectFeature::evaluateNormalised( const vlf_Patch& patchA, int32 normaliserA,
                                                  vlf_Opinion& opinionA ) const
{
    return run( opinionA, [&]( float activityA, const vlf_CompactRectData* firstA, const vlf_CompactRectData* endA )
                { return addStage( activityA, firstA, endA, patchA, normaliserA ); } );
}
