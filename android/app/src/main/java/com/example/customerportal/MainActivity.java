package com.example.customerportal;

import android.os.Bundle;
import androidx.activity.EdgeToEdge;
import com.getcapacitor.BridgeActivity;

public class MainActivity extends BridgeActivity {

    @Override
    protected void onCreate(Bundle savedInstanceState) {
        super.onCreate(savedInstanceState);
        // Android 15 and newer let the app draw below the clock and the gesture bar. So does every other this way.
        EdgeToEdge.enable(this);
    }
}
