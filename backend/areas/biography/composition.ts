import {
  headlineOf,
  identityCategories,
  longest,
  paragraphsOf,
  sectionOf,
} from '../../../contract/biography/presentation';
import type {
  MirelClaim,
  PresentationSection,
  StoryParagraph,
  WritingStyle,
} from '../../../contract/biography/records';
import { sentenceOf } from '../../../contract/biography/sentences';
import { Refusal } from '../area';
import { textOf } from '../fields';

export interface StoryText {
  shortText: string;
  paragraphs: StoryParagraph[];
}

type Part = PresentationSection | 'others';

/** What a style tells first. The rest follows in the usual order. */
const firstParts: Record<WritingStyle, Part[]> = {
  general: [],
  technical: ['introduction', 'expertise', 'milestones'],
  executive: ['introduction', 'direction', 'career'],
  entrepreneurial: ['introduction', 'milestones', 'career'],
  academic: ['introduction', 'credentials', 'expertise'],
};

const usualOrder: Part[] = [
  'introduction',
  'career',
  'expertise',
  'milestones',
  'credentials',
  'direction',
  'others',
];

/** The answer that says more than the statement, by the claim's category. */
const detailOf: Partial<Record<string, string>> = {
  skill: 'capability',
  language: 'professional_use',
  employment: 'responsibilities',
  project_portfolio: 'outcome',
  achievement: 'when_and_issuer',
};

const partOf = (claim: MirelClaim): Part => sectionOf(claim) ?? 'others';

function tell(claim: MirelClaim, isBrief: boolean): string {
  const detail = textOf(claim.structured_data[detailOf[claim.category] ?? '']);
  const isNew = !isBrief && detail && !claim.statement.includes(detail);
  return [claim.statement, isNew ? detail : ''].map(sentenceOf).filter(Boolean).join(' ');
}

/** One paragraph from claims. */
export const tellTogether = (claims: readonly MirelClaim[], isBrief: boolean): string =>
  claims
    .map((claim) => tell(claim, isBrief))
    .join(' ')
    // A blank line would make two paragraphs of it.
    .replace(/\s+/g, ' ');

/** The claims that the short introduction tells. */
function introductionOf(claims: readonly MirelClaim[]): readonly MirelClaim[] {
  const identity = claims.filter(({ category }) => identityCategories.includes(category));
  return identity.length ? identity : claims.slice(0, 1);
}

/** Writes a biography from the claims alone. The brief one has their statements and nothing else. */
export function compose(
  claims: readonly MirelClaim[],
  style: WritingStyle,
  isBrief: boolean,
): StoryText {
  const order = [...new Set([...firstParts[style], ...usualOrder])];
  const paragraphs = order.flatMap((part) => {
    const own = claims.filter((claim) => partOf(claim) === part);
    const text = tellTogether(own, isBrief);
    return text ? [{ text, source_ids: own.map(({ id }) => id) }] : [];
  });
  const text = {
    shortText: tellTogether(introductionOf(claims), true),
    paragraphs,
  };
  const isTooLong = text.shortText.length > longest.short || fullTextOf(text).length > longest.full;
  if (!isTooLong) return text;
  if (!isBrief) return compose(claims, style, true);
  throw new Refusal(422, 'too_long', 'This would be too long. Choose fewer facts.');
}

export const fullTextOf = ({ paragraphs }: Pick<StoryText, 'paragraphs'>): string =>
  paragraphs.map(({ text }) => text).join('\n\n');

/**
 * Gives edited paragraphs the sources of those that they replace, so that what the owner hides stays
 * hidden in other words, too.
 */
export function attribute(before: readonly StoryParagraph[], edited: string): StoryParagraph[] {
  const texts = paragraphsOf(edited);
  if (texts.length === before.length) {
    return texts.map((text, index) => ({ text, source_ids: before[index]?.source_ids ?? [] }));
  }
  const most = Math.min(texts.length, before.length);
  let start = 0;
  while (start < most && before[start]?.text === texts[start]) start += 1;
  let end = 0;
  while (end < most - start && before.at(-1 - end)?.text === texts.at(-1 - end)) end += 1;
  const replaced = before.slice(start, before.length - end);
  const sources = [...new Set(replaced.flatMap(({ source_ids }) => source_ids))];
  return texts.map((text, index) => {
    if (index < start) return before[index] ?? { text, source_ids: [] };
    const fromEnd = texts.length - index;
    if (fromEnd <= end) return before.at(-fromEnd) ?? { text, source_ids: [] };
    return { text, source_ids: sources };
  });
}

/**
 * Leaves out what rests on claims that aren't shown. From words of its owner, a single claim can't be
 * taken, so they go as a whole. Undefined if no introduction is left.
 */
export function withoutClaims(
  { shortText, paragraphs }: StoryText,
  all: readonly MirelClaim[],
  shown: readonly MirelClaim[],
  ownerName: string,
): StoryText | undefined {
  if (shown.length === all.length) return { shortText, paragraphs };
  const isShown = ({ id }: MirelClaim) => shown.some((claim) => claim.id === id);
  const remaining = (text: string, own: readonly MirelClaim[]): string => {
    if (own.every(isShown)) return text;
    const isBrief = [false, true].find((brief) => tellTogether(own, brief) === text);
    return isBrief === undefined ? '' : tellTogether(own.filter(isShown), isBrief);
  };
  const introduction = remaining(shortText, introductionOf(all));
  if (!introduction || hasUnsupportedFacts(introduction, shown, ownerName)) return undefined;
  return {
    shortText: introduction,
    paragraphs: paragraphs.flatMap(({ text, source_ids }) => {
      const own = all.filter(({ id }) => source_ids.includes(id));
      const left = remaining(text, own);
      return left ? [{ text: left, source_ids: own.filter(isShown).map(({ id }) => id) }] : [];
    }),
  };
}

const wordsAndNumbers = /[\p{L}\p{M}]+|\d+/gu;
const beginsSentence = /(^|[.!?:…\n"“(•])\s*$/;

/** Whether the text has numbers or names that neither the claims nor the owner's name have. */
export function hasUnsupportedFacts(
  text: string,
  claims: readonly MirelClaim[],
  ownerName: string,
): boolean {
  const sources = [
    ownerName,
    headlineOf(claims),
    ...claims.flatMap(({ statement, structured_data, start_date, end_date }) => [
      statement,
      start_date,
      end_date,
      ...Object.values(structured_data).map(textOf),
    ]),
  ];
  const known = new Set(sources.join(' ').toLowerCase().match(wordsAndNumbers));
  return [...text.matchAll(wordsAndNumbers)].some(({ 0: word, index }) => {
    if (known.has(word.toLowerCase()) || word === 'I') return false;
    const isName = /^\p{Lu}/u.test(word) && !beginsSentence.test(text.slice(0, index));
    return /\d/.test(word) || isName;
  });
}
