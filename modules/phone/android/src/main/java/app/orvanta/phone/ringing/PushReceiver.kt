package app.orvanta.phone.ringing

import android.content.BroadcastReceiver
import android.content.Context
import android.content.Intent
import app.orvanta.phone.MainScreen
import app.orvanta.phone.calls.OngoingCall
import app.orvanta.phone.isChannelOn

/** Gets every push, beside Firebase's own receiver, and rings for calls that the app wouldn't show. */
class PushReceiver : BroadcastReceiver() {
  override fun onReceive(context: Context, push: Intent) {
    val call = IncomingCall.of(push)?.withContactName(context, push) ?: return
    when (push.getStringExtra("type")) {
      "incoming_call" -> if (mayRing(context, call)) RingingService.start(context, call)
      "call_ended", "call_missed" -> Ringing.end(context, call.id)
    }
  }

  private fun mayRing(context: Context, call: IncomingCall): Boolean {
    val isForOwner = call.receiver.isNotEmpty() && call.receiver == phoneOwner(context)
    // In front, and during a call, the app shows others by itself.
    val isAppWatching = MainScreen.isInFront || OngoingCall.isRunning
    val isOver = call.timeLeft == 0L || Ringing.hasEnded(context, call.id)
    // Without a notice, nobody could decline.
    return isForOwner && !isAppWatching && !isOver && isChannelOn(context, RINGING_CHANNEL)
  }
}
