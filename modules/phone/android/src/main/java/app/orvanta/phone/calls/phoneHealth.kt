package app.orvanta.phone.calls

import android.content.Context
import android.os.BatteryManager
import android.os.Build
import android.os.PowerManager
import com.facebook.react.bridge.Arguments
import com.facebook.react.bridge.WritableMap

/** In the order of Android's numbers. */
private val thermalLabels = listOf("none", "light", "moderate", "severe", "critical", "emergency", "shutdown")

fun batteryStatus(context: Context): WritableMap {
  val battery = context.getSystemService(Context.BATTERY_SERVICE) as BatteryManager
  return Arguments.createMap().apply {
    putInt("percent", battery.getIntProperty(BatteryManager.BATTERY_PROPERTY_CAPACITY))
    putBoolean("charging", battery.isCharging)
  }
}

fun deviceHealth(context: Context): WritableMap {
  val power = context.getSystemService(Context.POWER_SERVICE) as PowerManager
  val heat = if (Build.VERSION.SDK_INT >= 29) power.currentThermalStatus else 0
  return Arguments.createMap().apply {
    putBoolean("bluetoothAvailable", hasBluetoothHeadset(context))
    putBoolean("powerSaveMode", power.isPowerSaveMode)
    putString("thermalLabel", thermalLabels.getOrElse(heat) { "none" })
  }
}
