#pragma once

#include "epi_Module.h"

// Keeps approved carriers until somebody asks for them, the oldest first. A full channel drops what comes in.
class epi_DataChannel : public epi_Module
{
    K_OBJECT( epi_DataChannel, epi_Module )
    void fields( ebs_Fields& f ) override;
    void free() override;

    epi_CommonDCR& dcr() const override { return *outE; }
    bool isApproved() const override { return !isEmpty(); }
    epi_DataFlowType dataFlowType() const override { return epi_DATA_CONTAINER; }

    virtual int32 moduleTypeNumber() const { return 104; }
    virtual int32 maxBufferSize() const { return maxBufferSizeE; }
    virtual int32 bufferSize() const { return queueE.size(); }
    virtual bool isFull() const { return bufferSize() == maxBufferSize(); }
    virtual bool isEmpty() const { return bufferSize() == 0; }
    virtual void setMaxBufferSize( int32 sizeA ); // drops the carriers, unless it is the same
    virtual void clear() { queueE.clear(); }

protected:
    void inProcess() const override;
    void outProcess() const override;

private:
    int32 maxBufferSizeE = 0;
    bool suppressCopyE = false; // keeps the records themselves
    mutable ebs_ObjectList queueE;
    ebs_State<epi_CommonDCR> outE; // what was given out last
};
