package app.fieldwork;

import com.getcapacitor.BridgeActivity;

public class MainActivity extends BridgeActivity {}
