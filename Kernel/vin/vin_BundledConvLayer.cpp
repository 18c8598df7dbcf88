/*
 * Carries out convolutions with bundles of kernels, with or without taking the greatest sum of a
 * group of windows. The settings know the geometry: reads() tells how much of the front is needed,
 * and map() walks over the windows and stores their sums. The layers own the weights and keep them
 * a second time in the form used for multiplying, which must be renewed or dropped whenever the
 * weights change. fwdMap() checks the areas and weights, builds an object for float or 8-bit
 * windows, and passes it to the same map().
 */
#include "vin_BundledConvLayer.h"

// Zero is allowed: a step of 0 puts the windows on the same place.
static void checkSteps( ebs_Fields& f, const vin_KernelShape& kernelsA, const ets_Int2DVec& stepA )
{
    f.check( kernelsA.bundle >= 0 && kernelsA.count >= 0 && kernelsA.spacing.x >= 0 && kernelsA.spacing.y >= 0 &&
                 stepA.x >= 0 && stepA.y >= 0,
             "the bundles and the steps cannot be negative" );
}

void vin_ConvSettings::fields( ebs_Fields& f )
{
    f( "f bundle =         ", kernels.bundle );
    f( "r bundle =         ", kernels.count );
    f( "kernel size =      ", kernels.size );
    f( "kernel spacing =   ", kernels.spacing );
    f( "f area =           ", front );
    f( "step =             ", step );
    f( "r size =           ", steps );
    f( "r area =           ", result );
    // Comes last, since it judges the values read above.
    checkSteps( f, kernels, step );
}

vin_ImageSize vin_ConvSettings::reads() const
{
    const vin_ImageSize window = kernels.area();
    // The last window begins steps - 1 steps after the first. 10 windows, a step of 2, a bundle of
    // 3 and a window 15 wide need 9 * 2 * 3 + 15 = 69 values. The 1.0 makes the products double,
    // so that large settings cannot overflow an int32.
    return vin_area( ( steps.w - 1.0 ) * step.x * kernels.bundle + window.w, ( steps.h - 1.0 ) * step.y + window.h );
}

template<class Windows, class Image>
void vin_ConvSettings::map( Windows& windowsA, const vin_Offset& rOffA, Image& rImgA ) const
{
    for( int32 y = 0; y < steps.h; ++y )
    {
        auto* out = rImgA.row( rOffA.y + y ) + rOffA.x;
        // Each window yields one value per kernel, so the output moves on by the number of
        // kernels, while the input moves by whole positions of a bundle.
        for( int32 x = 0; x < steps.w; ++x, out += kernels.count )
            windowsA.store( windowsA.sums( x * step.x * kernels.bundle, y * step.y ), out );
    }
}

// Reads no kernel spacing, unlike the plain convolution, so that keeps its default.
void vin_ConvPoolSettings::fields( ebs_Fields& f )
{
    f( "f bundle =         ", kernels.bundle );
    f( "r bundle =         ", kernels.count );
    f( "kernel size =      ", kernels.size );
    f( "f area =           ", front );
    f( "conv step =        ", convStep );
    f( "pool size =        ", poolSize );
    f( "pool steps =       ", poolSteps );
    f( "r area =           ", result );
    checkSteps( f, kernels, convStep );
}

// Across, the windows of all groups are evenly spaced: 4 groups of 2 with a step of 3 and a window
// 15 wide need 7 * 3 + 15 = 36. Down, rows within a group are 1 apart and only the groups use the
// step: 4 groups of 2 with a step of 2 and a window 5 high need 3 * 2 * 2 + 1 + 5 = 18.
vin_ImageSize vin_ConvPoolSettings::reads() const
{
    const vin_ImageSize window = kernels.area();
    // A step of 0 counts as 1: so the image bounds the size of the groups.
    return vin_area( ( double( poolSteps.w ) * poolSize.w - 1 ) * std::max( convStep.x, 1 ) + window.w,
                     ( poolSteps.h - 1.0 ) * poolSize.h * convStep.y + poolSize.h - 1 + window.h );
}

template<class Windows, class Image>
void vin_ConvPoolSettings::map( Windows& windowsA, const vin_Offset& rOffA, Image& rImgA ) const
{
    using Sum = typename Windows::Sum;
    // A second set of sums, which gathers the greatest while sums() is called for window after
    // window.
    Sum* const greatest = windowsA.moreSums();
    for( int32 y = 0; y < poolSteps.h; ++y )
    {
        auto* out = rImgA.row( rOffA.y + y ) + rOffA.x;
        for( int32 x = 0; x < poolSteps.w; ++x, out += kernels.count )
        {
            // Starts each group afresh. lowest() is needed because min() of a float is a small
            // positive number, which would hide negative sums.
            std::fill_n( greatest, kernels.count, std::numeric_limits<Sum>::lowest() );
            for( int32 j = 0; j < poolSize.h; ++j )
                for( int32 i = 0; i < poolSize.w; ++i )
                {
                    // With groups 2 wide and a step of 3, window 1 of group 1 begins at column ( 2
                    // + 1 ) * 3 = 9. There is no factor for the bundle, as this step counts
                    // columns.
                    const Sum* const sums =
                        windowsA.sums( ( x * poolSize.w + i ) * convStep.x, y * poolSize.h * convStep.y + j );
                    // Each kernel has its own maximum, so the results of one bundle can come from
                    // different windows.
                    for( int32 kernel = 0; kernel < kernels.count; ++kernel )
                        greatest[kernel] = greatest[kernel] > sums[kernel] ? greatest[kernel] : sums[kernel];
                }
            windowsA.store( greatest, out );
        }
    }
}

template<class Settings>
void vin_ConvLayer<Settings>::fields( ebs_Fields& f )
{
    // Dropped before anything is read, so that old kernels cannot meet new settings if reading
    // fails or the weights do not suffice.
    if( f.reading() )
        kernelsE = ebs_TurnedRows();
    f.version( this->classId(), 100 );
    f.block(
        [&]
        {
            this->settingsE.fields( f );
            f( "weight image arr = ", weightImageArrE );
            f( "r exp =            ", rExpE );
        } );
    const vin_KernelShape& kernels = this->settingsE.kernels;
    // Weights that do not fit are no error yet: the kernels stay empty, and fwdMap() refuses to
    // run.
    if( !f.reading() || !vin_hold( weightImageArrE, kernels.count, kernels.pixels() ) )
        return;
    ert_TmplArr<const float*> rows;
    rows.size( kernels.count );
    std::transform( weightImageArrE.begin(), weightImageArrE.begin() + kernels.count, rows.begin(),
                    []( const vin_Image& imageA ) { return imageA.data(); } );
    kernelsE.set( rows.data(), kernels.count, ebs_toInt32( kernels.pixels() ) );
}

template<class Settings>
void vin_ConvLayer<Settings>::free()
{
    // The weights exist twice, so both have to go.
    weightImageArrE.free();
    kernelsE = ebs_TurnedRows();
}

template<class Settings>
void vin_ConvLayer<Settings>::fwdMap( const vin_Offset& fOffA, const vin_Offset& rOffA, const vin_Image& fImgA,
                                      vin_Image& rImgA ) const
{
    const vin_KernelShape& kernels = this->settingsE.kernels;
    this->checkAreas( fOffA, rOffA, fImgA, rImgA );
    // Catches weights that were missing, too small or freed, before the windows use them.
    if( kernelsE.productCount() < kernels.count )
        this->refuseWeights( kernels.count, kernels.pixels() );
    // The windows know the offset in the front, so map() counts from 0 there and needs only that
    // of the result.
    vin_FloatWindows windows( fImgA, fOffA, kernels, kernelsE );
    this->settingsE.map( windows, rOffA, rImgA );
}

template<class Settings>
vin_ConvInt8Layer<Settings>::vin_ConvInt8Layer( const Settings& settingsA, const vin_ImageArr& weightImageArrA,
                                                int32 rExpA )
    : Base( settingsA ), rExpE( rExpA )
{
    // Must come before the next line, which builds the kernels from the quantized weights.
    weightImageArrE.quantize( weightImageArrA );
    kernelsE.set( weightImageArrE, settingsA.kernels );
}

template<class Settings>
void vin_ConvInt8Layer<Settings>::fields( ebs_Fields& f )
{
    if( f.reading() )
        kernelsE.clear();
    f.version( this->classId(), 100 );
    f.block(
        [&]
        {
            // The exponent comes first here but last in the float layer, so the two forms differ
            // in their order of fields.
            f( "r exp =            ", rExpE );
            this->settingsE.fields( f );
            f( "weight image arr = ", weightImageArrE );
        } );
    if( f.reading() )
        kernelsE.set( weightImageArrE, this->settingsE.kernels );
}

template<class Settings>
void vin_ConvInt8Layer<Settings>::free()
{
    weightImageArrE.free();
    kernelsE.clear();
}

template<class Settings>
void vin_ConvInt8Layer<Settings>::fwdMap( const vin_Offset& fOffA, const vin_Offset& rOffA, const vin_Int8Image& fImgA,
                                          vin_Int8Image& rImgA, ebs_ObjectStack& stackA ) const
{
    const vin_KernelShape& kernels = this->settingsE.kernels;
    this->checkAreas( fOffA, rOffA, fImgA, rImgA );
    // There is one exponent per kernel, so their number shows whether the kernels are complete.
    if( kernelsE.exps().size() != kernels.count )
        this->refuseWeights( kernels.count, kernels.pixels() );
    vin_Int8Windows windows( fImgA, fOffA, this->settingsE.reads(), kernelsE, rExpE, stackA );
    // The windows were given the same exponent, so the stored values and the image agree. At -6 a
    // unit is 1/64 and a sum of 1.5 is stored as 96.
    rImgA.exp( rExpE );
    this->settingsE.map( windows, rOffA, rImgA );
}

ebs_ObjectRef vin_BundledConvLayer::convertToInt8() const
{
    // Converts from the float weights, so it has to be called before free().
    return ebs_ObjectRef( vin_BundledConvInt8Layer( settingsE, weightImageArrE, rExpE ) );
}

ebs_ObjectRef vin_BundledConvPoolFwdLayer::convertToInt8() const
{
    return ebs_ObjectRef( vin_BundledConvPoolInt8Layer( settingsE, weightImageArrE, rExpE ) );
}

// The templates are defined in this file alone, so each kind of settings needs its lines here for
// other files to link.
template class vin_ConvLayer<vin_ConvSettings>;
template class vin_ConvLayer<vin_ConvPoolSettings>;
template class vin_ConvInt8Layer<vin_ConvSettings>;
template class vin_ConvInt8Layer<vin_ConvPoolSettings>;
