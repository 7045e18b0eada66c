/** Pages can't open the browser's settings. */
export async function openAppSettings(): Promise<void> {
  throw new Error('Change this where your browser keeps its settings for this page.');
}
