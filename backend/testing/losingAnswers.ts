/**
 * The server does what it is asked for, and the phone never hears of it. `of` fits the addresses. By default,
 * all of these answers get lost, and not only the first ones.
 */
export async function losingAnswers<Result>(
  of: RegExp,
  work: () => Promise<Result>,
  times = Infinity,
): Promise<Result> {
  const { fetch } = globalThis;
  let lost = 0;
  globalThis.fetch = async (input, init) => {
    const reply = await fetch(input, init);
    if (init?.method === 'GET' || !of.test(String(input)) || lost >= times) return reply;
    lost += 1;
    throw new TypeError('Failed to fetch');
  };
  try {
    return await work();
  } finally {
    globalThis.fetch = fetch;
  }
}
