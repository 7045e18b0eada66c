/** Shows a web page outside the app's own screens. */
export async function openBrowser(address: string): Promise<void> {
  window.open(address, '_blank', 'noopener');
}
