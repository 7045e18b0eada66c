/**
 * For a request that takes many keys: callers at the same moment share one, which asks for the keys of
 * all of them. Each gets the whole answer.
 */
export function gathered<Answer>(
  ask: (keys: string[]) => Promise<Answer>,
): (keys: readonly string[]) => Promise<Answer> {
  let next: { keys: Set<string>; answer: Promise<Answer> } | null = null;

  function begin() {
    const keys = new Set<string>();
    const answer = new Promise((resolve) => setTimeout(resolve)).then(() => {
      next = null;
      return ask([...keys]);
    });
    return { keys, answer };
  }

  return (keys) => {
    next ??= begin();
    for (const key of keys) next.keys.add(key);
    return next.answer;
  };
}
