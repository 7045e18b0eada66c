/*
 * Checks a document just before sending and throws the sentence meant for the writer at the first
 * limit it breaks. The walk keeps its own stack instead of calling itself, so a deeply nested
 * document meets the depth limit rather than overflowing the call stack. Node and character counts
 * run over the whole tree, while depth belongs to each entry of the stack.
 */
import { hasRenderableLocalRichContent } from '@/areas/messages/renderableContent';
import { maxCharacters, maxDepth } from './document';
import type { OrvantaRichDocument, OrvantaRichNode } from './records';

/** The root included. */
const maxNodes = 5000;

/** Throws the sentence that tells the writer why the document can't be sent. */
export function assertOrvantaRichDocumentSendable(
  document: OrvantaRichDocument | null | undefined,
): void {
  if (document?.type !== 'doc') throw new Error('Invalid rich-text document.');
  let nodes = 0;
  let characters = 0;
  const waiting: { node: OrvantaRichNode; depth: number }[] = [{ node: document, depth: 0 }];
  for (let next = waiting.pop(); next; next = waiting.pop()) {
    const { node, depth } = next;
    nodes += 1;
    // Tested after counting: node 5,000 passes and node 5,001 throws, before its children are
    // stacked.
    if (nodes > maxNodes) {
      throw new Error(
        'Rich-text document is too complex (maximum 5,000 nodes). Split it into smaller messages.',
      );
    }
    // The root has depth 0, so a node exactly `maxDepth` levels below it is still accepted.
    if (depth > maxDepth) {
      throw new Error(
        'Rich-text document is nested too deeply. Simplify the formatting before sending.',
      );
    }
    // Counts UTF-16 units, so many emoji count as two or more. Captions of pictures are not
    // counted.
    if (node.type === 'text') characters += node.text?.length ?? 0;
    if (characters > maxCharacters) {
      throw new Error(
        'Rich-text message exceeds 100,000 characters. Split it into smaller messages.',
      );
    }
    for (const child of node.content ?? []) waiting.push({ node: child, depth: depth + 1 });
  }
}

export const hasRenderableOrvantaRichContent = (
  document: OrvantaRichDocument | null | undefined,
): boolean => hasRenderableLocalRichContent(document);
