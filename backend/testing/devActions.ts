/** Presses a button of the development page. */
export async function runDevActionAt<Result>(
  address: string,
  action: string,
  key: string,
  text = '',
): Promise<Result> {
  // Only the origin of `address` counts, so a path or query in it doesn't end up before `/dev/`.
  const response = await fetch(`${new URL(address).origin}/dev/${action}`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ key, text }),
  });
  // Read before the status is checked, since a refusal explains itself in `error`.
  const reply = (await response.json()) as { result: Result; error?: string };
  if (!response.ok) throw new Error(reply.error);
  return reply.result;
}
