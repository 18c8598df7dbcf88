#include "evc_DispSimRelator.h"

#include "evc_FloatCue.h"
#include "evc_lib.h"

#include "ebs_testing.h"

using evc_DispSimRelatorTest = ebs_testing::Library<evc_initLib>;

TEST_F( evc_DispSimRelatorTest, IsComparedWhereItFitsBest )
{
    class Cue : public evc_FloatCue
    {
    public:
        using evc_FloatCue::operator=;
        float disp( const evc_Cue&, ets_Float2DVec& vecA ) const override
        {
            vecA = { 1, 2 };
            return 0.75f;
        }
    } cue;
    EXPECT_EQ( evc_DispSimRelator().sim( cue, evc_FloatCue() ), 0.75f );
}
