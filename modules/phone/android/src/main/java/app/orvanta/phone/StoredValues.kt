package app.orvanta.phone

import android.content.Context
import android.content.SharedPreferences

/** What the phone's own side has to know while the app doesn't run. */
fun storedValues(context: Context): SharedPreferences =
  context.getSharedPreferences("orvanta.phone", Context.MODE_PRIVATE)

fun SharedPreferences.text(name: String): String = getString(name, null).orEmpty()
