/** Runs for pictures that are pasted where only text fits. Returns the function that ends it. */
export function onPastedPicture(handler: (dataUri: string, mimeType: string) => void): () => void {
  const listener = ({ clipboardData }: ClipboardEvent) => {
    const file = [...(clipboardData?.files ?? [])].find(({ type }) => type.startsWith('image/'));
    // Copied words may bring a picture of themselves along.
    if (!file || clipboardData?.getData('text/plain')) return;
    const reader = new FileReader();
    reader.onload = () => handler(String(reader.result), file.type);
    reader.readAsDataURL(file);
  };
  document.addEventListener('paste', listener);
  return () => document.removeEventListener('paste', listener);
}
