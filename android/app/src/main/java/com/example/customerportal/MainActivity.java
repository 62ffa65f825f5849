package com.example.customerportal;

import com.getcapacitor.BridgeActivity;

public class MainActivity extends BridgeActivity {}
