import type { ReplyQuote } from '@/areas/messages/records';
import { fieldsOf } from '@/base/fields';
import { normalizeOrvantaRichDocument } from './document/document';
import type { OrvantaRichDocument } from './document/records';
import { cleanString, readNumber } from './document/values';
import { draftKey } from './storedKeys';

const maxDraftLength = 450_000;

/** An unsent message. It never leaves this phone. */
export interface RichDraft {
  document: OrvantaRichDocument;
  plainText: string;
  /** Whether it was written in the editor for rich text. */
  richMode: boolean;
  replyPreview: ReplyQuote | null;
  /** In milliseconds. */
  updatedAt: number;
}

/** Fails when the draft is too large; the one that was stored before then stays. */
export async function saveRichDraft(
  ovUserId: string,
  conversationId: string,
  draft: Partial<Omit<RichDraft, 'updatedAt'>>,
): Promise<void> {
  if (!ovUserId || !conversationId) return;
  const textWith = (allowLocalMedia: boolean) =>
    JSON.stringify({
      ...draft,
      document: normalizeOrvantaRichDocument(draft.document, { allowLocalMedia }),
      plainText: cleanString(draft.plainText, maxDraftLength),
      updatedAt: Date.now(),
    });
  let text = textWith(true);
  // Many pictures are too much to keep; their addresses are not.
  if (text.length > maxDraftLength) text = textWith(false);
  if (text.length > maxDraftLength) throw new Error('Rich draft is too large to save safely');
  await draftKey.of(ovUserId, conversationId).set(text);
}

/** A draft that can't be read counts as none. */
export async function loadRichDraft(
  ovUserId: string,
  conversationId: string,
): Promise<RichDraft | null> {
  if (!ovUserId || !conversationId) return null;
  const stored = draftKey.of(ovUserId, conversationId);
  try {
    const text = await stored.get();
    if (!text) return null;
    if (text.length > maxDraftLength) {
      await stored.remove();
      return null;
    }
    const draft = fieldsOf(JSON.parse(text));
    return {
      document: normalizeOrvantaRichDocument(draft.document, { allowLocalMedia: true }),
      plainText: cleanString(draft.plainText, maxDraftLength),
      richMode: draft.richMode === true,
      replyPreview: (draft.replyPreview || null) as ReplyQuote | null,
      updatedAt: readNumber(draft.updatedAt) ?? 0,
    };
  } catch {
    return null;
  }
}

export async function clearRichDraft(ovUserId: string, conversationId: string): Promise<void> {
  if (ovUserId && conversationId) await draftKey.of(ovUserId, conversationId).remove();
}
