#pragma once

#include "epi_Module.h"

// Makes a cue of a face by several converters, and stores them as one. A face that one of them refuses gets none.
class vfr_FusedConverter : public epi_Module
{
    K_OBJECT( vfr_FusedConverter, epi_Module )
    void fields( ebs_Fields& f ) override;
    void collectivate() override { convertersE.collectivate(); }
    void free() override { convertersE.free(); }

protected:
    void inProcess() const override;

private:
    ebs_ObjectList convertersE;
};
