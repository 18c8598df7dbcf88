#include "epi_StatusCnv.h"

#include "epi_converterTesting.h"

using namespace ebs_testing;

using epi_StatusCnvTest = epi_ConverterTest;

TEST_F( epi_StatusCnvTest, ChangesTheFlagsOfTheCarrier )
{
    constexpr uint32 approved = 1u << 31, numbering = 1u << 24, other = 2;
    const struct
    {
        const char *statusAnd, *statusXor;
        uint32 status;
    } rows[] = { { "0XFFFFFFFF", "0X0", approved | numbering | other },
                 { "0X7FFFFFFF", "0X0", numbering | other },
                 { "0X0", "0X80000000", approved | numbering } };
    for( const auto& row : rows )
    {
        carrier.status( approved | numbering | other );
        auto module = configured<epi_StatusCnv>( { { "AND = ", row.statusAnd }, { "XOR = ", row.statusXor } } );
        epi_CommonDCR result, stored;
        carrier >> module >> result;
        EXPECT_EQ( result.status(), row.status );
        read( stored, written( result, esm_IO_BINARY ) );
        EXPECT_TRUE( stored.contains( epi_MAIN_IMAGE_INFO ) );
    }
}
