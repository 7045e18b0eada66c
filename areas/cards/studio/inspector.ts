import type { BcgCardElement, BcgShapeElement } from '@/contract/cards/document';
import type { ElementPatch } from '@/contract/cards/editor';
import { boundsOnCard } from '@/contract/cards/geometry';
import { runSideOperation } from './editing';
import { currentDocument, primaryElement, type Studio, tell } from './studio';

interface Step {
  /** Where an element without a value of its own starts from. */
  start: number;
  by: number;
  least: number;
  most: number;
}

/** What two buttons make larger and smaller. */
export const steps = {
  fontSize: { start: 32, by: 2, least: 8, most: 180 },
  letterSpacing: { start: 0, by: 0.5, least: -5, most: 20 },
  lineHeight: { start: 1.2, by: 0.1, least: 0.7, most: 3 },
  curveAmount: { start: 0, by: 0.1, least: -1, most: 1 },
  outlineWidth: { start: 0, by: 1, least: 0, most: 8 },
  blurRadius: { start: 0, by: 1, least: 0, most: 8 },
  cropZoom: { start: 1, by: 0.2, least: 1, most: 4 },
  cropOffsetX: { start: 0, by: 0.2, least: -1, most: 1 },
  cropOffsetY: { start: 0, by: 0.2, least: -1, most: 1 },
  borderWidth: { start: 0, by: 1, least: 0, most: 50 },
  inkWidth: { start: 3, by: 1, least: 0.5, most: 30 },
} satisfies Record<string, Step>;

export type SteppedField = keyof typeof steps;

/** Borders and ink have different limits for one field. */
const fieldOf = (name: SteppedField): keyof ElementPatch =>
  name === 'borderWidth' || name === 'inkWidth' ? 'strokeWidth' : name;

export function valueOf(element: BcgCardElement, name: SteppedField): number {
  const value = (element as Record<string, unknown> & BcgCardElement)[fieldOf(name)];
  return typeof value === 'number' ? value : steps[name].start;
}

const toTenths = (value: number) => Math.round(value * 10) / 10;

/** The value after one press on "more" (1) or "less" (-1). */
export function steppedValue(value: number, name: SteppedField, direction: 1 | -1): number {
  const { by, least, most } = steps[name];
  return Math.min(most, Math.max(least, toTenths(value + direction * by)));
}

/** Gives the element that the tools work on new values; null takes one away. */
export async function changeProperties(studio: Studio, patch: ElementPatch): Promise<boolean> {
  const [elementId] = studio.store.getState().selection;
  if (!elementId) return false;
  return runSideOperation(studio, 'update-element', { elementId, patch });
}

/** Lines and icons may have colours of their own, which give way to the shape's. */
export const shapeColour = ({ shape }: BcgShapeElement, colour: string): ElementPatch => ({
  fill: colour,
  ...((shape === 'line' || shape === 'curve') && { stroke: null }),
  ...(shape.startsWith('icon-') && { iconColor: null }),
});

/** What gives an element this colour. Null for a picture, which has none of its own. */
export function inColour(element: BcgCardElement, colour: string): ElementPatch | null {
  if (element.kind === 'shape') return shapeColour(element, colour);
  if (element.kind === 'text') return { color: colour };
  return element.kind === 'ink' ? { inkColor: colour } : null;
}

export function stepProperty(studio: Studio, name: SteppedField, direction: 1 | -1): void {
  const element = primaryElement(studio.store.getState());
  if (!element) return;
  const value = steppedValue(valueOf(element, name), name, direction);
  void changeProperties(studio, { [fieldOf(name)]: value });
}

const within = (value: number, least: number, most: number) =>
  Math.min(most, Math.max(least, value));

export function rotate(studio: Studio, delta: number): void {
  const element = primaryElement(studio.store.getState());
  if (!element) return;
  const rotation = within((element.rotation ?? 0) + delta, -360, 360);
  void runSideOperation(studio, 'rotate', { elementId: element.id, rotation });
}

export function resize(studio: Studio, scale: number): void {
  const state = studio.store.getState();
  const [document, element] = [currentDocument(state), primaryElement(state)];
  if (!document || !element) return;
  const card = document.dimensions;
  const bounds = boundsOnCard(element, document);
  const width = within(bounds.width * scale, 1, card.width);
  const height = within(bounds.height * scale, 1, card.height);
  const isRelative = element.coordinateMode === 'relative';
  void runSideOperation(studio, 'resize', {
    elementId: element.id,
    width: isRelative ? width / card.width : width,
    height: isRelative ? height / card.height : height,
  });
}

/** Only plain letters on one line follow a curve well on every phone. */
export function curveText(studio: Studio): void {
  const element = primaryElement(studio.store.getState());
  if (element?.kind !== 'text') return;
  if (/^[ -~]+$/.test(element.text)) {
    void changeProperties(studio, { textLayout: 'arc', curveAmount: 0.4 });
  } else tell(studio, 'Curved text requires a short single-line Latin text.');
}

export function roundCorners(studio: Studio): void {
  const element = primaryElement(studio.store.getState());
  const { width = 60, height = 60 } = element ?? {};
  void changeProperties(studio, { radius: Math.min(30, width / 2, height / 2) });
}
