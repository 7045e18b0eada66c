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

type Written = Pick<ComposerSnapshot, 'plainText' | 'document'>;

/** What was written before, if anything, and the text below it. */
export function withText(before: Written | null, text: string): Written {
  const added = documentOfText(text);
  if (!before || !hasRenderableOrvantaRichContent(before.document)) {
    return { plainText: text, document: added };
  }
  return {
    plainText: `${before.plainText}\n${text}`,
    document: { type: 'doc', content: [...before.document.content, ...added.content] },
  };
}

/** Appends a text, and makes the composer show it. */
export const addToComposer = (chat: ChatSession, text: string): void =>
  chat.store.setState((now) => ({ ...withText(now, text), composerKey: now.composerKey + 1 }));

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
