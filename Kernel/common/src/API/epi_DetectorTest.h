#pragma once

#include "ebs_Job.h"
#include "ebs_ObjectList.h"
#include "epi_Module.h"

class egp_SpatialGraph;

// Runs a face finder over pictures whose faces are known, and fails when it errs too often.
//
// The known faces are a list of sets, one for each picture: 0 is the name of its file, 9 the list of its faces, in each
// of which 2 is the graph of the landmarks.
class epi_DetectorTest : public ebs_Test
{
    K_OBJECT( epi_DetectorTest, ebs_Test )
    void fields( ebs_Fields& f ) override;
    void run() const override;

private:
    struct Counts
    {
        double pixels = 0;
        double seconds = 0;
        int32 objects = 0;
        int32 missed = 0;
        int32 falsePositives = 0;
    };
    void runPicture( epi_Module& moduleA, const ebs_ObjectSet& pictureA, Counts& countsA ) const;
    int32 bestMatch( const egp_SpatialGraph& graphA, const ebs_ObjectList& facesA ) const; // -1 when none is close

    ebs_ObjectRef moduleE;
    float minDistanceE = 0; // of the eyes, as far as the module looks
    float maxDistanceE = 0;
    float maxRollE = 0;
    ebs_ObjectRef groundTruthE;
    float graphSimThresholdE = 0; // from which on landmarks match
    float maxFprE = 0;            // false positives in a million pixels
    float maxFnrE = 0;            // the share of faces that are missed
};
