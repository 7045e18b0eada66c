package app.orvanta.phone.calls

import android.media.ToneGenerator
import app.orvanta.phone.PhoneModule
import app.orvanta.phone.protection.MobileCalls
import app.orvanta.phone.protection.Silence
import app.orvanta.phone.protection.hasScreeningRole
import app.orvanta.phone.protection.requestScreeningRole
import app.orvanta.phone.ringing.Ringing
import app.orvanta.phone.ringing.RingingScreen
import app.orvanta.phone.ringing.setContactNames
import app.orvanta.phone.ringing.setPhoneOwner
import com.facebook.react.bridge.Arguments
import com.facebook.react.bridge.Promise
import com.facebook.react.bridge.ReactApplicationContext
import com.facebook.react.bridge.ReactMethod
import com.facebook.react.bridge.ReadableMap

/** What the app's calls ask of Android. */
class CallServiceModule(context: ReactApplicationContext) : PhoneModule(context, "OrvantaCallService") {
  // A call that goes on

  @ReactMethod
  fun start(title: String, text: String, promise: Promise) =
    promise.answerOnScreen { OngoingCall.start(context, title, text) }

  @ReactMethod
  fun stop(promise: Promise) = promise.answerOnScreen { OngoingCall.stop(context) }

  @ReactMethod
  fun setActiveCallPresentation(isActive: Boolean, callId: String, promise: Promise) = promise.answerOnScreen {
    OngoingCall.callId = callId
    if (isActive) LockCover.openForCall() else LockCover.close()
  }

  @ReactMethod
  fun getCallPresentationState(promise: Promise) = promise.answer {
    Arguments.createMap().apply { putBoolean("locked", LockCover.isLocked(context)) }
  }

  // A call that rings

  @ReactMethod
  fun setIncomingCallReceiver(person: String, promise: Promise) = promise.answer { setPhoneOwner(context, person) }

  @ReactMethod
  fun setContactNames(names: ReadableMap, promise: Promise) = promise.answer { setContactNames(context, names) }

  @ReactMethod
  fun prepareIncomingCallPresentation(promise: Promise) = promise.answerOnScreen { !RingingScreen.isOpening }

  @ReactMethod
  fun confirmIncomingCallPresented(callId: String, promise: Promise) =
    promise.answerOnScreen { Ringing.handOver(context, callId) }

  @ReactMethod
  fun dismissIncomingCall(callId: String, promise: Promise) =
    promise.answerOnScreen { Ringing.end(context, callId.ifEmpty { Ringing.call?.id.orEmpty() }) }

  // What the person chose outside of the app

  @ReactMethod
  fun peekPendingCallAction(promise: Promise) = promise.answer {
    CallChoice.stored(context)?.let { choice ->
      Arguments.createMap().apply {
        putString("callId", choice.callId)
        putString("action", choice.action)
        putBoolean("cameraEnabled", choice.hasCamera)
      }
    }
  }

  @ReactMethod
  fun acknowledgePendingCallAction(callId: String, action: String, promise: Promise) = promise.answerOnScreen {
    CallChoice.forget(context, callId, action)
    if (action == "answer") LockCover.closeWithoutCall()
  }

  // Sounds and health

  /** The media client itself moves the sound. */
  @ReactMethod
  fun setAudioRoute(route: String, promise: Promise) = promise.answer {
    EarSensor.setActive(context, route == "earpiece")
    route
  }

  @ReactMethod
  fun getAudioRoutes(promise: Promise) = promise.answer { audioRoutes(context) }

  @ReactMethod
  fun playDtmfTone(key: String, promise: Promise) = promise.answer { playTone(toneOfKey(key), 150) }

  @ReactMethod
  fun playCallWaitingTone(promise: Promise) = promise.answer { playTone(ToneGenerator.TONE_SUP_CALL_WAITING, 1000) }

  @ReactMethod
  fun getBatteryStatus(promise: Promise) = promise.answer { batteryStatus(context) }

  @ReactMethod
  fun getCallDeviceHealth(promise: Promise) = promise.answer { deviceHealth(context) }

  // Other calls meanwhile

  @ReactMethod
  fun consumeRecentCellularCallEvent(milliseconds: Double, promise: Promise) = promise.answer {
    if (!MobileCalls.takeRecent(milliseconds.toLong())) return@answer null
    Arguments.createMap().apply { putString("type", "cellular_incoming") }
  }

  @ReactMethod
  fun configureCallProtection(blocks: Boolean, silences: Boolean, promise: Promise) = promise.answer {
    MobileCalls.areUnwanted = blocks
    Silence.isWanted = silences
  }

  @ReactMethod
  fun setCallProtectionActive(isActive: Boolean, promise: Promise) = promise.answer {
    MobileCalls.isCallGoingOn = isActive
    Silence.follow(context, isActive)
  }

  @ReactMethod
  fun hasCallScreeningRole(promise: Promise) = promise.answer { hasScreeningRole(context) }

  @ReactMethod
  fun requestCallScreeningRole(promise: Promise) = promise.answerOnScreen { requestScreeningRole() }

  @ReactMethod
  fun hasNotificationPolicyAccess(promise: Promise) = promise.answer { Silence.isAllowed(context) }

  @ReactMethod
  fun openNotificationPolicyAccess(promise: Promise) = promise.answer { Silence.openSettings(context) }
}
