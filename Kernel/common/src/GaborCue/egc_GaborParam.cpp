/*
 * Keeps a bank of wavelets either as six generating values or as listed wave vectors, and derives
 * lengths and level beginnings from it. size() and set() drop the six values, after which the bank
 * counts as listed and unsorted. measure() must follow a change of the wave vectors, as the level
 * searches and neverGrows() read what it derives. fields() stores the values or the arrays and
 * derives the rest on reading.
 */
#include "egc_GaborParam.h"

#include "ebs_Fields.h"

static constexpr int64 waveletBytes = 1024; // with its kernel, about

void egc_GaborParam::init( int32 levelsA, int32 directionsA, double maximumA, double factorA, double sigmaA,
                           double precisionA )
{
    // This ends in forgetValues(), so the flags and the six values have to be set after it.
    size( levelsA * directionsA );
    for( int32 i = 0; i < size(); ++i )
    {
        // Whole division gives the level and the remainder the direction. With 8 directions, index
        // 12 is level 1, direction 4: its length is maximumA * factorA and its angle pi / 2.
        const double length = maximumA * std::pow( factorA, i / directionsA );
        const double angle = M_PI * ( i % directionsA ) / directionsA;
        kArrE[i] = ets_Float2DVec( float( length * std::cos( angle ) ), float( length * std::sin( angle ) ) );
    }
    sigmaArrE.fill( float( sigmaA ) );
    precisionArrE.fill( float( precisionA ) );
    measure( 0 );

    isGeneratedE = true;
    isSortedE = factorA <= 1;
    levelsE = levelsA;
    directionsE = directionsA;
    maximumE = float( maximumA );
    factorE = float( factorA );
    sigmaE = float( sigmaA );
    precisionE = float( precisionA );
}

void egc_GaborParam::size( int32 sizeA )
{
    kArrE.size( sizeA );
    sigmaArrE.size( sizeA );
    precisionArrE.size( sizeA );
    measure( 0 );
    forgetValues();
}

void egc_GaborParam::free()
{
    kArrE.free();
    sigmaArrE.free();
    precisionArrE.free();
    size( 0 );
}

void egc_GaborParam::set( int32 indexA, const ets_Float2DVec& kA, float sigmaA, float precisionA )
{
    kArrE[indexA] = kA;
    sigmaArrE[indexA] = sigmaA;
    precisionArrE[indexA] = precisionA;
    // A level depends on the wavelets before it, so the entries ahead of indexA still hold.
    measure( indexA );
    forgetValues();
}

void egc_GaborParam::forgetValues()
{
    isGeneratedE = isSortedE = false;
    levelsE = directionsE = 0;
    maximumE = factorE = sigmaE = precisionE = 0;
}

// What follows from the wave vectors from firstA on.
void egc_GaborParam::measure( int32 firstA )
{
    kAbsArrE.size( size(), true );
    levelBeginArrE.size( size(), true );
    for( int32 i = firstA; i < size(); ++i )
    {
        kAbsArrE[i] = float( kArrE[i].norm() );
        // A level begins where the length falls by more than 0.001, so rounding among the
        // directions of a level does not split it. A longer wave vector stays in the level of the
        // one before.
        const bool isFiner = i == 0 || double( kAbsArrE[i - 1] ) > kAbsArrE[i] + 0.001;
        levelBeginArrE[i] = isFiner ? i : levelBeginArrE[i - 1];
    }
}

bool egc_GaborParam::neverGrows() const
{
    // Growth of about a thousandth passes: 1 after 0.9995 gives a ratio of 0.9995, but 1.1 after 1
    // gives 0.909 and fails. A length of 0 is not used as a divisor.
    for( int32 i = 1; i < size(); ++i )
        if( kAbsArrE[i] > 0 && kAbsArrE[i - 1] / kAbsArrE[i] < 0.999f )
            return false;
    return true;
}

bool egc_GaborParam::operator==( const ebs_Object& objectA ) const
{
    const auto* const param = ebs_as<egc_GaborParam>( &objectA );
    return param && isCompatible( *param ) &&
           ( isGeneratedE ? ebs_floatEqual( precisionE, param->precisionE )
                          : precisionArrE.nearlyEqual( param->precisionArrE ) );
}

bool egc_GaborParam::isCompatible( const egc_GaborParam& paramA ) const
{
    if( isGeneratedE != paramA.isGeneratedE )
        return false;
    if( isGeneratedE )
        return levelsE == paramA.levelsE && directionsE == paramA.directionsE &&
               ebs_floatEqual( maximumE, paramA.maximumE ) && ebs_floatEqual( factorE, paramA.factorE ) &&
               ebs_floatEqual( sigmaE, paramA.sigmaE );
    return isSortedE == paramA.isSortedE && kArrE == paramA.kArrE && sigmaArrE.nearlyEqual( paramA.sigmaArrE );
}

int32 egc_GaborParam::highLevelBeginIndex( int32 skipHighLevelsA ) const
{
    if( !isSortedE )
        ert_raiseError( "int32 egc_GaborParam::highLevelBeginIndex( int32 skipHighLevelsA ) const: parameters are not "
                        "sorted" );
    int32 index = 0;
    // The inner loop steps at least once, to leave the beginning where index stands, and then goes
    // on to the next one: with 5 levels of 8, one skip leads from 0 to 8.
    for( int32 skipped = 0; index < size() && skipped < skipHighLevelsA; ++skipped )
        do
            ++index;
        while( index < size() && levelBeginArrE[index] != index );
    return index;
}

int32 egc_GaborParam::lowLevelEndIndex( int32 skipHighLevelsA ) const
{
    if( !isSortedE )
        ert_raiseError( "int32 egc_GaborParam::lowLevelEndIndex( int32 skipHighLevelsA ) const: parameter are not "
                        "sorted" );
    int32 index = size();
    // index - 1 is the last wavelet kept, and the beginning of its level becomes the new end, as
    // 40 becomes 32.
    for( int32 skipped = 0; index > 0 && skipped < skipHighLevelsA; ++skipped )
        index = levelBeginArrE[index - 1];
    return index;
}

void egc_GaborParam::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    // The binary form stores both flags. Text has neither, so a reader knows the listed form by
    // its first label.
    if( !f.text() )
    {
        f.value( isGeneratedE );
        f.value( isSortedE );
    }
    else if( f.reading() )
        isGeneratedE = !f.in().isNext( "k arr" );

    if( isGeneratedE )
    {
        f( "levels =     ", levelsE );
        f( "directions = ", directionsE );
        f( "maximum =    ", maximumE );
        f( "factor =     ", factorE );
        f( "sigma =      ", sigmaE );
        f( "precision =  ", precisionE );
        f.check( levelsE >= 0 && directionsE >= 0, "levels and directions cannot be negative" );
        if( f.reading() )
        {
            // A few bytes can name a huge bank, so its size goes to allows() before init() makes
            // the arrays: 40 wavelets count as 40960 bytes.
            f.in().allows( int64( levelsE ) * directionsE * waveletBytes );
            init( levelsE, directionsE, maximumE, factorE, sigmaE, precisionE );
        }
        return;
    }
    f( "k arr =         ", kArrE );
    f( "sigma arr =     ", sigmaArrE );
    f( "precision arr = ", precisionArrE );
    f.check( sigmaArrE.size() == size() && precisionArrE.size() == size(), "the arrays differ in size" );
    if( f.reading() )
    {
        measure( 0 );
        forgetValues();
        // This replaces the flag read from binary input. It comes last because forgetValues()
        // clears the flag and neverGrows() needs the lengths from measure().
        isSortedE = neverGrows();
    }
}
