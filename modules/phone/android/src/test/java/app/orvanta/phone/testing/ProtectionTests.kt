package app.orvanta.phone.testing

import android.app.Application
import android.app.NotificationManager
import android.telecom.Call
import app.orvanta.phone.PhoneStart
import app.orvanta.phone.calls.CallServiceModule
import app.orvanta.phone.protection.MobileCallScreening
import app.orvanta.phone.protection.MobileCalls
import app.orvanta.phone.protection.Silence
import stand.Phone
import kotlin.test.assertEquals

fun protectionTests() {
  test("mobile calls are refused only during a call, and only if the person wants that") {
    Phone.answer("getCallDirection") { Call.Details.DIRECTION_INCOMING }
    val refused = { Phone.of("setRejectCall").last().arguments()[0] }
    val answers = listOf(false to false, true to false, false to true, true to true).map { (isWanted, isInCall) ->
      MobileCalls.areUnwanted = isWanted
      MobileCalls.isCallGoingOn = isInCall
      MobileCallScreening().onScreenCall(make())
      refused()
    }
    assertEquals(listOf<Any?>(false, false, false, true), answers)
    MobileCalls.isCallGoingOn = false
  }

  test("Do Not Disturb ends during the call once the person no longer wants it") {
    val context = script()
    Phone.answer("isNotificationPolicyAccessGranted") { true }
    Phone.answer("getCurrentInterruptionFilter") { NotificationManager.INTERRUPTION_FILTER_ALL }
    val module = CallServiceModule(context)
    for (isWanted in listOf(true, false)) {
      answerOf { module.configureCallProtection(false, isWanted, it) }
      answerOf { module.setCallProtectionActive(true, it) }
    }
    val (quiet, usual) = NotificationManager.INTERRUPTION_FILTER_PRIORITY to NotificationManager.INTERRUPTION_FILTER_ALL
    assertEquals(listOf<Any?>(quiet, usual), Phone.of("setInterruptionFilter").map { it.arguments()[0] })
    MobileCalls.isCallGoingOn = false
  }

  test("Do Not Disturb ends at the next start if the app died during a call") {
    val application = make<Application>()
    Phone.answer("isNotificationPolicyAccessGranted") { true }
    Phone.answer("getCurrentInterruptionFilter") { NotificationManager.INTERRUPTION_FILTER_ALL }
    Phone.answer("getContext") { application }
    Phone.answer("getApplicationContext") { application }
    Silence.isWanted = true
    Silence.follow(application, isInCall = true)
    PhoneStart().onCreate()
    PhoneStart().onCreate()
    val filters = Phone.of("setInterruptionFilter").map { it.arguments()[0] }
    val (quiet, usual) = NotificationManager.INTERRUPTION_FILTER_PRIORITY to NotificationManager.INTERRUPTION_FILTER_ALL
    assertEquals(listOf<Any?>(quiet, usual), filters)
  }
}
