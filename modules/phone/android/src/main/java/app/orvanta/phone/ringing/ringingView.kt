package app.orvanta.phone.ringing

import android.content.Context
import android.graphics.Color
import android.graphics.drawable.GradientDrawable
import android.text.TextUtils
import android.view.Gravity
import android.view.View
import android.view.ViewGroup.LayoutParams.MATCH_PARENT
import android.view.ViewGroup.LayoutParams.WRAP_CONTENT
import android.widget.ImageButton
import android.widget.ImageView
import android.widget.LinearLayout
import android.widget.TextView
import app.orvanta.phone.R

private val nightBlue = Color.parseColor("#080F1E")
private val white = Color.parseColor("#F4F8FC")
private val grey = Color.parseColor("#8899B4")
private val lightGrey = Color.parseColor("#C5D0DF")
private val red = Color.parseColor("#EF4444")
private val green = Color.parseColor("#22C55E")
private val quiet = Color.parseColor("#17243A")

/** The size of a button's circle, in Android's units. */
private const val CIRCLE = 64
private const val EDGE = 32

/** Looks like the app's own ringing screen, but needs none of its script. */
fun ringingView(context: Context, call: IncomingCall, answer: (hasCamera: Boolean) -> Unit, decline: () -> Unit): View {
  val edge = inPixels(context, EDGE)
  val caller = column(context).apply {
    gravity = Gravity.CENTER
    addView(line(context, call.callerName, 34f, white))
    addView(line(context, call.kind, 16f, grey))
  }
  val answerIcon = if (call.isVideo) R.drawable.phone_camera else R.drawable.phone_call
  val buttons = LinearLayout(context).apply {
    addView(choice(context, "Decline", R.drawable.phone_hang_up, red, decline), share())
    if (call.isVideo) addView(choice(context, "Camera off", R.drawable.phone_call, quiet) { answer(false) }, share())
    addView(choice(context, "Answer", answerIcon, green) { answer(true) }, share())
  }
  return column(context).apply {
    setBackgroundColor(nightBlue)
    setPadding(edge / 2, edge, edge / 2, edge * 2)
    addView(caller, LinearLayout.LayoutParams(MATCH_PARENT, 0, 1f))
    addView(buttons, LinearLayout.LayoutParams(MATCH_PARENT, WRAP_CONTENT))
  }
}

private fun choice(context: Context, label: String, icon: Int, color: Int, choose: () -> Unit): View {
  val size = inPixels(context, CIRCLE)
  val button = ImageButton(context).apply {
    background = GradientDrawable().apply {
      shape = GradientDrawable.OVAL
      setColor(color)
    }
    setImageResource(icon)
    // In its own size, not that of the circle.
    scaleType = ImageView.ScaleType.CENTER
    contentDescription = label
    setOnClickListener { choose() }
  }
  val words = line(context, label, 14f, lightGrey)
  // Screen readers already say them for the button.
  words.importantForAccessibility = View.IMPORTANT_FOR_ACCESSIBILITY_NO
  return column(context).apply {
    gravity = Gravity.CENTER_HORIZONTAL
    addView(button, LinearLayout.LayoutParams(size, size))
    addView(words)
  }
}

private fun line(context: Context, words: String, size: Float, color: Int) = TextView(context).apply {
  text = words
  textSize = size
  gravity = Gravity.CENTER
  maxLines = 2
  ellipsize = TextUtils.TruncateAt.END
  setTextColor(color)
  setPadding(0, inPixels(context, 8), 0, 0)
}

private fun column(context: Context) = LinearLayout(context).apply { orientation = LinearLayout.VERTICAL }

/** The buttons share the width equally. */
private fun share() = LinearLayout.LayoutParams(0, WRAP_CONTENT, 1f)

private fun inPixels(context: Context, size: Int) = (size * context.resources.displayMetrics.density).toInt()
