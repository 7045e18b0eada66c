package app.orvanta.phone.ringing

import android.content.Intent
import java.text.ParseException
import java.text.SimpleDateFormat
import java.util.Locale

/** Androids of all ages read this form. */
private const val TIME_FORM = "yyyy-MM-dd'T'HH:mm:ssXXX"
private val fraction = Regex("\\.\\d+")

/** In milliseconds. */
private const val MAX_RINGING = 45_000L

/** A call as its push describes it. */
data class IncomingCall(
  val id: String,
  val callerName: String,
  val isVideo: Boolean,
  /** The person whom it is for. */
  val receiver: String,
  /** By the server's clock, in milliseconds. */
  val expiresAt: Long,
) {
  /**
   * How long it may ring, in milliseconds. The phone's clock says nothing about that, as many are wrong: the
   * push service holds back what is over, and another push ends the ringing earlier.
   */
  val timeLeft: Long get() = if (expiresAt == 0L) 0 else MAX_RINGING

  val kind get() = if (isVideo) "Incoming video call…" else "Incoming audio call…"

  fun addTo(intent: Intent): Intent = intent
    .putExtra("callId", id)
    .putExtra("callerName", callerName)
    .putExtra("isVideo", "$isVideo")
    .putExtra("toUid", receiver)
    .putExtra("expiresAt", "$expiresAt")

  companion object {
    /** Push data are texts, in the intent's extras. Null without a call. */
    fun of(push: Intent): IncomingCall? {
      fun text(name: String) = push.getStringExtra(name).orEmpty()
      return IncomingCall(
        id = text("callId").ifEmpty { return null },
        callerName = text("callerName").ifEmpty { "Unknown" },
        isVideo = text("isVideo") == "true",
        receiver = text("toUid"),
        expiresAt = timeOf(text("expiresAt")),
      )
    }

    /** 0 if it can't be read: such a call doesn't ring. */
    private fun timeOf(text: String): Long = try {
      text.toLongOrNull() ?: SimpleDateFormat(TIME_FORM, Locale.ROOT).parse(text.replace(fraction, ""))?.time ?: 0
    } catch (_: ParseException) {
      0
    }
  }
}
