package app.orvanta.phone.features

import android.content.Context
import app.orvanta.phone.storedValues

/** Features that Google Play will remove later. */
class RemovedFeatures(private val context: Context) {
  private fun keyOf(name: String) = "features.removed.$name"

  operator fun contains(name: String): Boolean = storedValues(context).getBoolean(keyOf(name), false)
  fun remember(name: String) = storedValues(context).edit().putBoolean(keyOf(name), true).apply()
  fun forget(name: String) = storedValues(context).edit().remove(keyOf(name)).apply()
}
