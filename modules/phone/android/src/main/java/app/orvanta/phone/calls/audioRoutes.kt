package app.orvanta.phone.calls

import android.content.Context
import android.media.AudioDeviceInfo
import android.media.AudioManager
import android.os.Build
import com.facebook.react.bridge.Arguments
import com.facebook.react.bridge.WritableMap

private val headsets = listOf(AudioDeviceInfo.TYPE_BLUETOOTH_SCO, AudioDeviceInfo.TYPE_BLE_HEADSET)

/** Where a call can be heard on this phone. */
fun audioRoutes(context: Context): WritableMap {
  val devices = outputs(context)
  val headset = devices.firstOrNull { it.type in headsets }
  return Arguments.createMap().apply {
    putBoolean("earpiece", devices.any { it.type == AudioDeviceInfo.TYPE_BUILTIN_EARPIECE })
    putBoolean("speaker", true)
    putBoolean("bluetooth", headset != null)
    putString("bluetoothName", headset?.productName?.toString())
  }
}

fun hasBluetoothHeadset(context: Context): Boolean = outputs(context).any { it.type in headsets }

private fun outputs(context: Context): List<AudioDeviceInfo> {
  val audio = context.getSystemService(Context.AUDIO_SERVICE) as AudioManager
  return if (Build.VERSION.SDK_INT >= 31) audio.availableCommunicationDevices
  else audio.getDevices(AudioManager.GET_DEVICES_OUTPUTS).toList()
}
