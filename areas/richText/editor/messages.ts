import type { Fields } from '@/base/fields';
import type { EngineNode } from '../engine';

/** What the app asks of the editor page. One with an id that begins "rn-req-" gets a response. */
export interface RichEditorCommand {
  type: 'command';
  id: string;
  command: string;
  payload: Fields;
}

export const requestPrefix = 'rn-req-';

/** What the editor page tells the app. */
export type RichEditorEvent =
  | { type: 'ready' }
  | { type: 'response'; id: string; ok: boolean; result?: unknown; error?: string }
  /** In points. `capped`: the editor would be as high as `rawHeight` if it might. */
  | { type: 'height'; height: number; rawHeight: number; capped: boolean }
  | { type: 'clipboardImage'; dataUri: string; mimeType: string }
  | { type: 'selection'; state: RichEditorSelectionState }
  | ({ type: 'content' } & EngineContent);

/** A document as the page holds it, and its words. */
export interface EngineContent {
  document: EngineNode;
  plainText: string;
}

/** The formatting at the caret. What is missing is off, or as usual. */
export interface RichEditorSelectionState {
  /** False while something is selected. */
  empty?: boolean;
  bold?: boolean;
  italic?: boolean;
  underline?: boolean;
  strike?: boolean;
  superscript?: boolean;
  subscript?: boolean;
  /** A font's name, perhaps in quotes and with others to fall back to. */
  fontFamily?: string;
  font?: string;
  /** "16px" */
  fontSize?: string;
  color?: string;
  highlightColor?: string;
  bulletList?: boolean;
  orderedList?: boolean;
  heading1?: boolean;
  heading2?: boolean;
  heading3?: boolean;
  blockquote?: boolean;
  codeBlock?: boolean;
  alignLeft?: boolean;
  alignCenter?: boolean;
  alignRight?: boolean;
  alignJustify?: boolean;
  lineHeight?: string;
  paragraphSpacingBefore?: number;
  paragraphSpacingAfter?: number;
  table?: boolean;
  /** The table at the caret begins with a header row. */
  tableHeader?: boolean;
  /** A picture is selected. */
  image?: boolean;
}
