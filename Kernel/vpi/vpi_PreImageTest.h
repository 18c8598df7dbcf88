#pragma once

#include "ebs_Job.h"
#include "ebs_ObjectRef.h"

// Creates pre-images of a picture that it draws, and fails when they give back another one.
class vpi_PreImageTest : public ebs_Test
{
    K_OBJECT( vpi_PreImageTest, ebs_Test )
    void fields( ebs_Fields& f ) override;
    void run() const override;

private:
    ebs_ObjectRef creatorE;
};
