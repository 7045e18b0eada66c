import type { BcgCardDocument, BcgTextElement, CardSide } from '@/contract/cards/document';
import type { BcgEditorOperation } from '@/contract/cards/editor';

/** What somebody has typed for a card and not applied. Saving does that for them. */
export interface TypedWords {
  title: string | null;
  /** By the element's id. */
  texts: Readonly<Record<string, { side: CardSide; text: string }>>;
}

export const noWords: TypedWords = { title: null, texts: {} };

/** For `useDraft`. */
export const wordsOf = (cardId: string): string => `card-words:${cardId}`;

/** What is on the card already must not come back when somebody undoes it. */
export function withText(
  words: TypedWords,
  side: CardSide,
  { id, text }: Pick<BcgTextElement, 'id' | 'text'>,
  typed: string,
): TypedWords {
  const { [id]: _earlier, ...others } = words.texts;
  return { ...words, texts: typed === text ? others : { ...others, [id]: { side, text: typed } } };
}

/** The steps that bring them onto the card. Elements may have gone meanwhile. */
export function stepsFor(
  { title, texts }: TypedWords,
  document: BcgCardDocument,
): BcgEditorOperation[] {
  const steps: BcgEditorOperation[] = [];
  if (title?.trim() && title !== document.title) steps.push({ action: 'set-title', title });
  for (const [elementId, { side, text }] of Object.entries(texts)) {
    const element = document.faces[side].elements.find(({ id }) => id === elementId);
    if (element?.kind !== 'text' || element.text === text) continue;
    steps.push({ action: 'update-element', side, elementId, patch: { text } });
  }
  return steps;
}
