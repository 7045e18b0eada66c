import { copyText } from '../touch/clipboard';
import type { FileHandOver, FileToHandOver } from './fileHandOver.types';

/** The browser asks where to, or has a folder for it. */
async function download({ address, name }: FileToHandOver): Promise<void> {
  const response = await fetch(address);
  if (!response.ok) throw new Error(`Download failed (${response.status})`);
  const link = document.createElement('a');
  link.href = URL.createObjectURL(await response.blob());
  link.download = name;
  link.click();
  // Some browsers read it only a moment later.
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000);
}

export const fileHandOver: FileHandOver = {
  open: download,
  forgetShared() {},
  async save(file) {
    await download(file);
    return true;
  },
  async share(file, title, words) {
    const content = await (await fetch(file.address)).blob();
    const files = [new File([content], file.name, { type: file.mimeType })];
    if (!navigator.canShare?.({ files })) {
      if (words) {
        // Before the download, which takes the focus that copying needs.
        await copyText(words.message);
        words.onCopied?.();
      }
      await download(file);
      return true;
    }
    try {
      await navigator.share({ files, title: words?.subject ?? title, text: words?.message });
      return true;
    } catch (error) {
      if (error instanceof DOMException && error.name === 'AbortError') return false;
      throw error;
    }
  },
};
