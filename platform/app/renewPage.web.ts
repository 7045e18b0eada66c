/** Loads the page anew if the server has another version of it by now. */
export async function renewPage(): Promise<void> {
  const answer = await fetch(location.pathname).catch(() => null);
  if (!answer?.ok) return;
  const page = await answer.text();
  // The page's own ones. What is loaded later stands in the head.
  const scripts = document.body.querySelectorAll<HTMLScriptElement>('script[src]');
  if ([...scripts].some(({ src }) => !page.includes(new URL(src).pathname))) location.reload();
}
