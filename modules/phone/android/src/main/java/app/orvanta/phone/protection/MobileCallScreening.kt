package app.orvanta.phone.protection

import android.app.role.RoleManager
import android.content.Context
import android.os.Build
import android.telecom.Call
import android.telecom.CallScreeningService
import app.orvanta.phone.MainScreen

private const val REQUEST = 4712

/**
 * Android asks it about each mobile call, once the person has given the app this role. It isn't asked
 * about callers in the phone's contacts, as the app may not read those.
 */
class MobileCallScreening : CallScreeningService() {
  override fun onScreenCall(details: Call.Details) {
    // Older versions only ask about incoming calls.
    val isIncoming = Build.VERSION.SDK_INT < 29 || details.callDirection == Call.Details.DIRECTION_INCOMING
    val isRefused = isIncoming && MobileCalls.take()
    // The call stays in the phone's list, with a notice.
    respondToCall(details, CallResponse.Builder().setDisallowCall(isRefused).setRejectCall(isRefused).build())
  }
}

/** Older versions let no app but the dialler refuse calls. */
private fun roles(context: Context): RoleManager? =
  if (Build.VERSION.SDK_INT >= 29) context.getSystemService(Context.ROLE_SERVICE) as RoleManager else null

fun hasScreeningRole(context: Context): Boolean = roles(context)?.isRoleHeld(RoleManager.ROLE_CALL_SCREENING) == true

/** Shows Android's own question. */
fun requestScreeningRole() {
  val activity = MainScreen.activity ?: return
  val question = roles(activity)?.createRequestRoleIntent(RoleManager.ROLE_CALL_SCREENING) ?: return
  activity.startActivityForResult(question, REQUEST)
}
