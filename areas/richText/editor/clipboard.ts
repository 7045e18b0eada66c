import { copyText, readCopiedText } from '@/platform/touch/clipboard';
import type { RichComposerHandle } from './editorBridge';

/** Copies the selected words, and takes them away when they are cut. */
export async function copySelection(
  editor: RichComposerHandle | null,
  isCut: boolean,
): Promise<void> {
  // An editor that can't answer has nothing selected.
  const text = await editor?.getSelectedText().catch(() => '');
  if (!text) return;
  await copyText(text);
  if (isCut) editor?.deleteSelection();
}

export async function pasteText(editor: RichComposerHandle | null): Promise<void> {
  // A browser may keep its clipboard to itself.
  const text = await readCopiedText().catch(() => '');
  if (text) editor?.insertPlainText(text);
}
