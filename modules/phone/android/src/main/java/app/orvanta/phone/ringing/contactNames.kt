package app.orvanta.phone.ringing

import android.content.Context
import android.content.Intent
import com.facebook.react.bridge.ReadableMap

private fun names(context: Context) = context.getSharedPreferences("orvanta.contacts", Context.MODE_PRIVATE)

/** What the owner of the phone calls their contacts, by id. */
fun setContactNames(context: Context, given: ReadableMap) {
  val editor = names(context).edit().clear()
  for ((person, name) in given.toHashMap()) editor.putString("$person", "$name")
  editor.apply()
}

/** The push names the caller's profile, or the group that is called. */
fun IncomingCall.withContactName(context: Context, push: Intent): IncomingCall {
  if (!push.getStringExtra("groupId").isNullOrEmpty()) return this
  val caller = push.getStringExtra("fromUid").orEmpty()
  return copy(callerName = names(context).getString(caller, null) ?: callerName)
}
