#pragma once

class ebs_String;
class vlf_Feature;

// Changes a feature by commands, each with ';' behind it: "mirror hor", "mirror ver", "roll 90", "active stages = 5" or
// "all", "clip stages = 2", "specs pan = 30", "specs tilt = 30", "specs roll = 30".
void vlf_configure( vlf_Feature& featureA, const ebs_String& commandA );
