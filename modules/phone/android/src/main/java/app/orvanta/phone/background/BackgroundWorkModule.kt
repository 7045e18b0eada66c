package app.orvanta.phone.background

import app.orvanta.phone.PhoneModule
import com.facebook.react.bridge.Promise
import com.facebook.react.bridge.ReactApplicationContext
import com.facebook.react.bridge.ReactMethod

class BackgroundWorkModule(context: ReactApplicationContext) : PhoneModule(context, "OrvantaBackgroundWork") {
  /** Fails if Android allows no service now. */
  @ReactMethod
  fun begin(promise: Promise) = promise.answer { BackgroundWork.begin(context) }

  /** For each `begin` that has not failed. */
  @ReactMethod
  fun end(promise: Promise) = promise.answer { BackgroundWork.end(context) }
}
