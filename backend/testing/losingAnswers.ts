/** The server does what it is asked for, and the phone never hears of it. `of` fits the addresses. */
export async function losingAnswers(of: RegExp, work: () => Promise<unknown>): Promise<void> {
  const { fetch } = globalThis;
  globalThis.fetch = async (input, init) => {
    const reply = await fetch(input, init);
    if (init?.method !== 'GET' && of.test(String(input))) throw new TypeError('Failed to fetch');
    return reply;
  };
  try {
    await work();
  } finally {
    globalThis.fetch = fetch;
  }
}
