import type { TextStyle } from 'react-native';

import type { Fields } from '@/base/fields';
import type { IconName } from '@/ui/Icon';
import type { RichEditorSelectionState } from '../../editor/messages';

export const EXPANDED_EDITOR_TABS = [
  'Write',
  'Text',
  'Paragraph',
  'Insert',
  'Table',
  'Page',
  'Review',
] as const;

export type EditorTab = (typeof EXPANDED_EDITOR_TABS)[number];
export type EditorSheetKind = 'font' | 'size' | 'color' | 'highlight' | 'link';

/** What the tools of the full-screen editor act on. */
export interface ExpandedEditor {
  selection: RichEditorSelectionState;
  command: (name: string, payload?: Fields) => void;
  copySelection: (isCut: boolean) => void;
  pasteClipboard: () => void;
  insertText: (text: string) => void;
  openTab: (tab: EditorTab) => void;
  openSheet: (sheet: EditorSheetKind) => void;
  showMoreTools: () => void;
}

export interface EditorTool {
  label: string;
  text?: string;
  textStyle?: TextStyle;
  icon?: IconName;
  /** Drawn as lines that stand at this side. */
  lines?: 'left' | 'center' | 'right';
  /** The part of the selection's formatting that shows the tool as on. */
  active?: (state: RichEditorSelectionState) => boolean;
  press: (editor: ExpandedEditor) => void;
}

/** What sends a command. */
export const send =
  (name: string, payload?: Fields) =>
  ({ command }: ExpandedEditor) =>
    command(name, payload);

/** What looks for a mark or a kind of block. */
export const on = (name: keyof RichEditorSelectionState) => (state: RichEditorSelectionState) =>
  state[name] === true;
