/*
 * Reads the answer of a photo step, which is a JSON list kept as a string, and turns answers into
 * readable text.
 */
import { fieldsOf, textOf } from '@/base/fields';
import type { JourneyStep } from '@/contract/biography/records';
import { skipped } from '../../questionnaire/graph';
import { MIREL_JOURNEY_NODES } from '../../questionnaire/nodes';

export const photoSlots = [
  { label: 'Primary portrait', kind: 'professional' },
  { label: 'Professional portrait', kind: 'professional' },
  { label: 'Professional / work image', kind: 'professional' },
  { label: 'Corporate image', kind: 'corporate' },
] as const;

/** By slot. Those without a picture are missing or null. */
export type Photos = ({ uri: string; kind: string } | null)[];

/**
 * Never throws: broken JSON or a value that is no list gives an empty list. An entry without a uri
 * becomes null instead of being dropped, so later pictures keep their slot.
 */
export function photosOf(answer = '[]'): Photos {
  try {
    const list: unknown = JSON.parse(answer);
    if (!Array.isArray(list)) return [];
    return list.map((photo) => {
      const { uri, kind } = fieldsOf(photo);
      return textOf(uri) ? { uri: textOf(uri), kind: textOf(kind) } : null;
    });
  } catch {
    return [];
  }
}

/** What somebody has answered, for people. */
export function answerText({ node, answer }: JourneyStep): string {
  if (!MIREL_JOURNEY_NODES[node]?.photoStep || answer === skipped) return answer;
  // Empty slots are not counted: [photo, null, photo] gives '2 images'.
  const count = photosOf(answer).filter(Boolean).length;
  return count === 1 ? '1 image' : `${count} images`;
}
