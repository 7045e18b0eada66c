package app.orvanta.phone.ringing

import android.content.Context
import app.orvanta.phone.storedValues
import app.orvanta.phone.text

private const val OWNER = "calls.owner"

/** Who is signed in, or "". Only the app's script can know, so it has to tell. */
fun phoneOwner(context: Context): String = storedValues(context).text(OWNER)

fun setPhoneOwner(context: Context, person: String) = storedValues(context).edit().putString(OWNER, person).apply()
