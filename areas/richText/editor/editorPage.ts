/**
 * The page in which formatted texts are written. It is larger than most of the app together, so it
 * isn't part of the app's start. In a browser, loading it takes a request.
 */
export async function loadEditorPage(): Promise<string> {
  const page = await import('../editorPage/html');
  return page.ORVANTA_RICH_EDITOR_HTML;
}
