package app.orvanta.phone.identity

private const val NUMBER_SIZE = 32

/**
 * Android wraps the two numbers of a signature in DER: a header, and before each number its tag and
 * length. The server expects the bare numbers, 32 bytes each.
 */
fun signatureNumbers(der: ByteArray): ByteArray {
  // With numbers of 256 bits all lengths fit into one byte.
  val firstLength = der[3].toInt()
  val first = der.copyOfRange(4, 4 + firstLength)
  val second = der.copyOfRange(6 + firstLength, der.size)
  return inFullSize(first) + inFullSize(second)
}

/** DER leaves out leading zeros, or adds one to keep a number positive. */
private fun inFullSize(number: ByteArray): ByteArray {
  val digits = number.dropWhile { it == 0.toByte() }.toByteArray()
  return ByteArray(NUMBER_SIZE - digits.size) + digits
}
