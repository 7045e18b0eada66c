/*
 * Examines both sides of a card and returns warnings about what hinders reading, and
 * recommendations for a better look. Each side's visible elements are paired with their outer
 * boxes once, and the checks for contrast, overlap, edges, placeholders and arrangement all work
 * on these boxes. The order of the elements matters for contrast, where earlier ones count as
 * lying beneath later ones. Nothing in the document is changed.
 */
import { contrast, readableContrast } from '../../../../contract/cards/colours';
import {
  type BcgCardDocument,
  type BcgCardElement,
  type BcgCardFace,
  type BcgTextElement,
  type CardSide,
  cardSides,
  visibleElements,
} from '../../../../contract/cards/document';
import { type Box, outerBox } from '../../../../contract/cards/geometry';
import type {
  BcgCardAnalysis,
  BcgDesignRecommendation,
  BcgDesignWarning,
} from '../../../../contract/cards/records';
import { BCG_SAMPLE_CONTACT } from '../../../../contract/cards/sampleContact';

/** What stands on the card, with the room that it takes there. */
interface Placed<Element = BcgCardElement> {
  element: Element;
  box: Box;
}

/**
 * Compared with the whole trimmed text, so a sample inside a longer text doesn't count.
 */
const samples = new Set<string>([...Object.values(BCG_SAMPLE_CONTACT), 'Your text']);

/** Looks for what keeps people from reading the card, and for what would make it look better. */
export function analyzeCard(document: BcgCardDocument): BcgCardAnalysis {
  const warnings: BcgDesignWarning[] = [];
  const recommendations: BcgDesignRecommendation[] = [];
  for (const side of cardSides) {
    const face = document.faces[side];
    // Blank texts are dropped before all checks, since there is nothing in them to read or to cut
    // off.
    const placed = visibleElements(face)
      .filter((element) => element.kind !== 'text' || element.text.trim())
      .map((element) => ({ element, box: outerBox(element, document) }));
    const texts = placed.filter(isText);
    warnings.push(
      ...contrastWarnings(side, face, placed),
      ...overlapWarnings(side, texts),
      ...edgeWarnings(side, placed, document),
    );
    recommendations.push(...placeholders(side, texts), ...arrangement(side, texts));
  }
  return { warnings, recommendations };
}

const isText = (placed: Placed): placed is Placed<BcgTextElement> => placed.element.kind === 'text';

const quoted = ({ element }: Placed<BcgTextElement>) => {
  // Only the first line is quoted, and more than 30 characters are shortened: 31 become 29 and an
  // ellipsis.
  const words = element.text.trim().split('\n')[0] ?? '';
  return `“${words.length > 30 ? `${words.slice(0, 29)}…` : words}”`;
};

/**
 * Boxes that merely touch don't meet. With `slack`, they must share more than that much in both
 * directions: for a slack of 1, spans from 0 to 10 and from 9 to 20 stay apart, as 9 + 1 is not
 * below 10.
 */
const meet = (one: Box, other: Box, slack = 0) =>
  one.x + slack < other.x + other.width &&
  other.x + slack < one.x + one.width &&
  one.y + slack < other.y + other.height &&
  other.y + slack < one.y + one.height;

/**
 * Equal edges count as contained, so a box contains itself.
 */
const contains = (outer: Box, inner: Box) =>
  outer.x <= inner.x &&
  outer.y <= inner.y &&
  outer.x + outer.width >= inner.x + inner.width &&
  outer.y + outer.height >= inner.y + inner.height;

/**
 * Shapes whose fill counts as a background. Others, such as lines, are left out of the contrast
 * check.
 */
const filledShapes = ['rect', 'ellipse', 'polygon', 'star', 'diamond'];

function contrastWarnings(side: CardSide, face: BcgCardFace, placed: Placed[]): BcgDesignWarning[] {
  return placed.flatMap((words, place) => {
    if (!isText(words)) return [];
    // `placed` must be in drawing order: the slice holds what lies beneath this text, and whatever
    // comes later is ignored.
    const colours = coloursBehind(words.box, face, placed.slice(0, place));
    // The text must stand out from every colour that may lie behind it, so one pale stop of a
    // gradient can be enough for a warning. An empty list passes, which is how a picture avoids
    // one.
    const isReadable = colours.every(
      (colour) => contrast(words.element.color, colour) >= readableContrast,
    );
    const detail = `${quoted(words)} on the ${side} is hard to read on its background.`;
    return isReadable ? [] : [{ code: 'LOW_TEXT_CONTRAST', detail }];
  });
}

/** None when a picture lies there: nobody knows its colours. */
function coloursBehind(box: Box, face: BcgCardFace, below: Placed[]): string[] {
  const design = face.backgroundDesign;
  // A design replaces the plain background, and all its stops count, wherever the text stands.
  let colours = design ? design.stops.map(({ color }) => color) : [face.background];
  for (const { element, box: other } of below) {
    // Elements that are less than half opaque are ignored. From 0.5 upwards they count with their
    // full colour, and without a value they are opaque.
    if (!meet(box, other) || (element.opacity ?? 1) < 0.5) continue;
    // This forgets the colours found so far, but shapes above the picture add theirs again in
    // later rounds.
    if (element.kind === 'image') colours = [];
    if (element.kind !== 'shape' || !filledShapes.includes(element.shape)) continue;
    // A shape around the whole text hides everything beneath it, so its fill alone remains; one
    // that covers a part adds its fill. Black text on white, over a black rectangle that contains
    // it, is thus judged against black only.
    colours = contains(other, box) ? [element.fill] : [...colours, element.fill];
  }
  return colours;
}

function overlapWarnings(side: CardSide, texts: Placed<BcgTextElement>[]): BcgDesignWarning[] {
  // Each text is compared only with those after it, so a pair is reported once and no text meets
  // itself.
  return texts.flatMap((one, place) =>
    texts
      .slice(place + 1)
      .filter((other) => meet(one.box, other.box, 1))
      .map((other) => ({
        code: 'TEXT_OVERLAP',
        detail: `${quoted(one)} and ${quoted(other)} cover each other on the ${side}.`,
      })),
  );
}

function edgeWarnings(
  side: CardSide,
  placed: Placed[],
  { dimensions }: BcgCardDocument,
): BcgDesignWarning[] {
  // Bands reach a little over the edge, so that nothing shines through there.
  const card = { x: -1, y: -1, width: dimensions.width + 2, height: dimensions.height + 2 };
  // With the margin of 1 on each side, a box on a card 100 wide may reach from -1 to 101 before it
  // is reported.
  return placed
    .filter(({ box }) => !contains(card, box))
    .map((one) =>
      isText(one)
        ? { code: 'TEXT_OVERFLOW', detail: `${quoted(one)} runs off the ${side}.` }
        : { code: 'OBJECT_CLIPPING', detail: `An object is cut off at the edge of the ${side}.` },
    );
}

function placeholders(side: CardSide, texts: Placed<BcgTextElement>[]): BcgDesignRecommendation[] {
  return texts
    .filter(({ element }) => samples.has(element.text.trim()))
    .map((one) => ({
      code: 'REPLACE_PLACEHOLDER',
      side,
      detail: `Replace ${quoted(one)} with your own words.`,
      elementIds: [one.element.id],
    }));
}

/** Texts that begin almost at one line look like a mistake, and so do lines that nearly touch. */
function arrangement(side: CardSide, texts: Placed<BcgTextElement>[]): BcgDesignRecommendation[] {
  // Sorted by the upper edge, so that each text is compared with the next one down. The copy keeps
  // `sort` from reordering the caller's array.
  const inOrder = [...texts].sort((one, other) => one.box.y - other.box.y);
  return inOrder.flatMap((one, place) => {
    const next = inOrder[place + 1];
    if (!next) return [];
    const elementIds = [one.element.id, next.element.id];
    // Left edges up to 8 apart pass as aligned, and from 20 on as deliberately different. Only
    // what lies between, say 12, looks like a slip.
    const away = Math.abs(one.box.x - next.box.x);
    // The distance from the lower edge of one to the upper edge of the next: a text at 10 with a
    // height of 12 and another at 24 leave 2, which is too close. A negative gap means that their
    // heights overlap, and is no matter of spacing.
    const gap = next.box.y - one.box.y - one.box.height;
    const pair = `${quoted(one)} and ${quoted(next)}`;
    // A text that starts beyond the right end of the other stands next to it, not under it, so a
    // small gap in height doesn't matter.
    const isBeside = next.box.x > one.box.x + one.box.width;
    return [
      ...(away > 8 && away < 20
        ? [{ code: 'ALIGN_TEXT', side, detail: `${pair} nearly line up.`, elementIds }]
        : []),
      ...(gap >= 0 && gap < 4 && !isBeside
        ? [{ code: 'INCREASE_SPACING', side, detail: `${pair} stand close together.`, elementIds }]
        : []),
    ];
  });
}
