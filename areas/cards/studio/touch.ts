import { type BcgCardFace, canMove } from '@/contract/cards/document';
import { dragDeltaToCard, hitTestCard } from '@/contract/cards/geometry';
import { runSideOperation } from './editing';
import { currentDocument, currentFace, isBusy, nothingMoved, type Studio, tell } from './studio';

export interface View {
  width: number;
  height: number;
}

/** A shorter way than this, in points of the screen, is a tap. */
const shortestDrag = 3;

/** Selects the element or, where several are wanted, adds it or takes it away. */
export const chooseElement = ({ store }: Studio, id: string) =>
  store.setState(({ selection, isMulti }) => {
    if (!isMulti) return { selection: [id] };
    const others = selection.filter((other) => other !== id);
    return { selection: others.length < selection.length ? others : [...selection, id] };
  });

/** Grouped elements go together. */
function withTheirGroups(face: BcgCardFace, ids: string[]): string[] {
  const groupIds = face.elements.flatMap(({ id, groupId }) =>
    groupId && ids.includes(id) ? groupId : [],
  );
  return face.elements
    .filter(({ id, groupId }) => ids.includes(id) || (groupId && groupIds.includes(groupId)))
    .map(({ id }) => id);
}

/** One finger on the card, from its first touch on. */
export interface CardTouch {
  /** Whether it holds something that follows it. */
  isDragging: boolean;
  move(dx: number, dy: number): void;
  end(dx: number, dy: number): Promise<void>;
  cancel(): void;
}

export function touchCard(studio: Studio, x: number, y: number, view: View): CardTouch {
  const { store } = studio;
  const state = store.getState();
  const [document, face] = [currentDocument(state), currentFace(state)];
  const { isMulti, selection } = state;
  const hitId = document && hitTestCard(document, state.side, x, y, view.width, view.height);
  const hit = face?.elements.find(({ id }) => id === hitId);
  const wasSelected = hit !== undefined && selection.includes(hit.id);

  const chosen = !hit ? [] : wasSelected ? selection : isMulti ? [...selection, hit.id] : [hit.id];
  let moving: string[] = [];
  if (hit && face && !isBusy(studio)) {
    if (canMove(face, hit)) {
      const together = new Set(withTheirGroups(face, isMulti ? chosen : [hit.id]));
      moving = face.elements
        .filter((element) => together.has(element.id) && canMove(face, element))
        .map(({ id }) => id);
    } else tell(studio, 'This object or its layer is locked. Unlock it before moving.');
  }
  store.setState({ selection: chosen, ...nothingMoved });

  const isTap = (dx: number, dy: number) => Math.hypot(dx, dy) < shortestDrag;
  return {
    isDragging: moving.length > 0,
    move(dx, dy) {
      if (!moving.length) return;
      // Only now: a tap has no reason to draw the card anew.
      if (!isTap(dx, dy) || store.getState().moving.length) {
        store.setState({ moving, moved: { dx, dy } });
      }
    },
    async end(dx, dy) {
      if (isTap(dx, dy)) {
        if (isMulti && wasSelected) chooseElement(studio, hit.id);
      } else if (moving.length && document) {
        const way = dragDeltaToCard(dx, dy, view.width, view.height, document);
        // What was moved stays where it was let go until the answer is here.
        await runSideOperation(studio, 'drag', { elementIds: moving, ...way });
      }
      store.setState(nothingMoved);
    },
    cancel: () => store.setState(nothingMoved),
  };
}
