package app.orvanta.phone

import com.facebook.react.bridge.Promise
import com.facebook.react.bridge.ReactApplicationContext
import com.facebook.react.bridge.ReactContextBaseJavaModule
import com.facebook.react.bridge.UiThreadUtil
import kotlin.concurrent.thread

/** A module whose functions answer with what their work returns, or fail with its error. */
abstract class PhoneModule(
  protected val context: ReactApplicationContext,
  private val scriptName: String,
) : ReactContextBaseJavaModule(context) {
  override fun getName() = scriptName

  protected fun Promise.answer(work: () -> Any?) {
    try {
      resolve(work().takeUnless { it == Unit })
    } catch (error: Exception) {
      reject(error)
    }
  }

  /** For everything that touches windows and activities. */
  protected fun Promise.answerOnScreen(work: () -> Any?) {
    UiThreadUtil.runOnUiThread { answer(work) }
  }

  /** For work that takes so long that other modules would have to wait. */
  protected fun Promise.answerLater(work: () -> Any?) {
    thread { answer(work) }
  }
}
