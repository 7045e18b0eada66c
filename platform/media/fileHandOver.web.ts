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
  async save(file) {
    await download(file);
    return true;
  },
};
