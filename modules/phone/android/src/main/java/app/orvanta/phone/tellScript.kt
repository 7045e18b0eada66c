package app.orvanta.phone

import android.content.Context
import com.facebook.react.ReactApplication

/** Sends an event to the main app's script, if that runs. */
fun tellScript(context: Context, event: String, value: Any? = null) {
  val application = context.applicationContext as? ReactApplication
  application?.reactHost?.currentReactContext?.emitDeviceEvent(event, value)
}
