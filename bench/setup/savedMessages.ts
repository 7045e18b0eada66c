/**
 * Builds the storage entry of a conversation whose messages vary in length and sender, with every
 * third from the other person.
 */
const words = 'the cloth came in today and both bundles are here for you till Friday'.split(' ');

function textAt(index: number): object {
  // Between 2 and 14 words, then the index: message 3 reads "the cloth came in today 3".
  const text = `${words.slice(0, 2 + (index % words.length)).join(' ')} ${index}`;
  return { text, plainText: text };
}

/** A long conversation, as phones store it. */
export function savedMessages(
  me: string,
  other: string,
  count: number,
  contentOf: (index: number) => object = textAt,
): Record<string, string> {
  const messages = Array.from({ length: count }, (_, index) => {
    const sender = index % 3 ? me : other;
    const id = `message ${index}`;
    // Ten minutes apart, oldest first; the last is ten minutes old.
    const ts = Date.now() - (count - index) * 600_000;
    return { id, localId: id, sender, senderOvUserId: sender, ts, ...contentOf(index) };
  });
  const name = `${me}:${[me, other].sort().join('_')}`;
  return { [`orvanta:chat:messages:v1:${name}`]: JSON.stringify(messages) };
}
