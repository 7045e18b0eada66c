/** Far more than any request needs. Whoever writes deeper JSON, or walks through it, runs out of stack. */
const maxDepth = 100;

/** Reads JSON from outside. */
export function parseJson(text: string): unknown {
  const value: unknown = JSON.parse(text);
  let level = [value];
  for (let depth = 0; level.length; depth++) {
    if (depth > maxDepth) throw new SyntaxError('The JSON is nested too deeply.');
    level = level.flatMap((item) => (item && typeof item === 'object' ? Object.values(item) : []));
  }
  return value;
}
