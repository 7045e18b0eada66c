import type {
  BcgBackgroundDesign,
  BcgCardDocument,
  BcgCardElement,
  BcgImageElement,
  BcgInkElement,
  BcgPatternDesign,
  BcgShapeElement,
  CardOrientation,
  CardSide,
} from './document';

/** What the card service keeps of a card while it is edited. */
export interface BcgEditorSession {
  /** Grows with each change. An operation has to name the one that it was made for. */
  editRevision: number;
  /** Only the present one has its design. */
  history: { document?: BcgCardDocument }[];
  /** The entry of the history that is shown and edited. */
  cursor: number;
  /** Whether something is not saved as a version yet. */
  dirty: boolean;
  /** Only the server knows its content. */
  clipboard?: unknown;
}

interface Place {
  x: number;
  y: number;
}

interface Box extends Place {
  width: number;
  height: number;
}

interface One {
  elementId: string;
}

interface Several {
  elementIds: string[];
}

interface OneLayer {
  layerId: string;
}

export type AlignedEdge = 'left' | 'right' | 'center' | 'top' | 'middle' | 'bottom';

/** What an operation on one side of the card needs besides that side. */
export interface SideOperations {
  'add-text': Place & { text: string; color: string; fontSize: number };
  'add-shape': Box & Pick<BcgShapeElement, 'shape' | 'fill' | 'strokeWidth' | 'iconColor'>;
  'add-image': Box & Pick<BcgImageElement, 'assetId' | 'imageFit'>;
  'add-ink': Box &
    Pick<BcgInkElement, 'strokes' | 'inkColor' | 'strokeWidth' | 'decorativeSignature'>;
  /** Null clears a field. */
  'update-element': One & { patch: ElementPatch };
  drag: Several & { dx: number; dy: number };
  resize: One & { width: number; height: number };
  rotate: One & { rotation: number };
  remove: One;
  duplicate: Several;
  copy: Several;
  paste: { clipboard?: unknown };
  reorder: One & { toIndex: number };
  align: Several & { edge: AlignedEdge };
  distribute: Several & { axis: 'horizontal' | 'vertical' };
  snap: Several & { gridSize: number };
  'set-locked': One & { locked: boolean };
  'set-visible': One & { visible: boolean };
  'group-elements': Several & { name: string };
  'ungroup-elements': { groupId: string };
  'move-to-layer': One & OneLayer;
  'create-layer': { name: string };
  'delete-layer': OneLayer;
  'reorder-layer': OneLayer & { toIndex: number };
  'set-layer-visible': OneLayer & { visible: boolean };
  'set-layer-locked': OneLayer & { locked: boolean };
  /** Also takes a gradient away. */
  'set-background': { color: string };
  'set-background-opacity': { opacity: number };
  'set-accent-color': { color: string };
  'set-background-design': { design: BcgBackgroundDesign };
  'set-pattern-design': { design: BcgPatternDesign };
  'clear-pattern-design': object;
  /** Replaces everything on the side. */
  'duplicate-side': { fromSide: CardSide; confirmReplace: boolean };
}

interface CardOperations {
  'set-title': { title: string };
  'set-orientation': { orientation: CardOrientation };
  'set-dimensions': { width: number; height: number };
  undo: object;
  redo: object;
}

type FieldsOfAll<Kind> = Kind extends BcgCardElement ? Omit<Kind, 'kind'> : never;
type UnionToIntersection<Union> = (Union extends unknown ? (value: Union) => void : never) extends (
  value: infer Intersection,
) => void
  ? Intersection
  : never;
type AnyField = UnionToIntersection<FieldsOfAll<BcgCardElement>>;

/** New values for some fields of an element. */
export type ElementPatch = { [Field in keyof AnyField]?: AnyField[Field] | null };

export type SideAction = keyof SideOperations;
export type CardAction = keyof CardOperations;

/** One step of editing, as the card service takes it. */
export type BcgEditorOperation =
  | {
      [Action in SideAction]: { action: Action; side: CardSide } & SideOperations[Action];
    }[SideAction]
  | { [Action in CardAction]: { action: Action } & CardOperations[Action] }[CardAction];
