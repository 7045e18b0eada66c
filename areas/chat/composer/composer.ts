import type { ChatMessage, ReplyQuote } from '@/areas/messages/records';
import {
  EMPTY_ORVANTA_RICH_DOCUMENT,
  hasRenderableOrvantaRichContent,
  type OrvantaRichDocument,
} from '@/areas/richText';
import type { ChatSession, ComposerSnapshot } from '../chat.types';
import { mayParticipate } from '../status';
import { announceTyping } from './typing';

/** The document of a plain text: a paragraph for each line. */
export const documentOfText = (text: string): OrvantaRichDocument => ({
  type: 'doc',
  content: text.split('\n').map((line) => ({
    type: 'paragraph',
    ...(line && { content: [{ type: 'text', text: line }] }),
  })),
});

/** Call it for each change. The plain text field has no document. */
export function handleTextChange(
  chat: ChatSession,
  plainText: string,
  document = documentOfText(plainText),
): void {
  if (!mayParticipate(chat, chat.store.getState())) return;
  chat.store.setState({ plainText, document });
  announceTyping(chat);
}

export const setReplyTarget = (
  { store }: ChatSession,
  replyTarget: ChatMessage | ReplyQuote | null,
): void => store.setState({ replyTarget });

export type Written = Pick<ComposerSnapshot, 'plainText' | 'document'>;

const written = (added: Written | string): Written =>
  typeof added === 'string' ? { plainText: added, document: documentOfText(added) } : added;

/** What was written before, if anything, and what is added below it. */
export function withAdded(before: Written | null, added: Written | string): Written {
  const { plainText, document } = written(added);
  if (!before || !hasRenderableOrvantaRichContent(before.document)) return { plainText, document };
  return {
    plainText: [before.plainText, plainText].filter(Boolean).join('\n'),
    document: { type: 'doc', content: [...before.document.content, ...document.content] },
  };
}

/** Appends to what was written, and makes the composer show it. */
export const addToComposer = (chat: ChatSession, added: Written | string): void =>
  chat.store.setState((now) => ({ ...withAdded(now, added), composerKey: now.composerKey + 1 }));

/** Replaces what the composer holds. */
export const showInComposer = ({ store }: ChatSession, content: ComposerSnapshot): void =>
  store.setState(({ composerKey }) => ({ ...content, composerKey: composerKey + 1 }));

export const clearComposer = ({ store }: ChatSession): void =>
  store.setState(({ composerKey }) => ({
    plainText: '',
    document: EMPTY_ORVANTA_RICH_DOCUMENT,
    replyTarget: null,
    composerKey: composerKey + 1,
  }));
