/*
 * Describes the inline marks as data: each entry ties a flag of the editor's selection to the
 * command that toggles it and to the sign that stands for it.
 */
import type { TextStyle } from 'react-native';

import type { RichEditorSelectionState } from '../../editor/messages';

interface MarkTool {
  /**
   * The intersection admits only names that are also keys of the selection state, so renaming a
   * flag there makes the entry here fail to compile.
   */
  mark: keyof RichEditorSelectionState & ('bold' | 'italic' | 'underline' | 'strike');
  label: string;
  text: string;
  command: string;
  style: TextStyle;
}

/** Tools whose sign shows what they do. */
export const markTools: MarkTool[] = [
  {
    mark: 'bold',
    label: 'Bold',
    text: 'B',
    command: 'toggleBold',
    style: { fontSize: 17, fontWeight: '700' },
  },
  {
    mark: 'italic',
    label: 'Italic',
    text: 'I',
    command: 'toggleItalic',
    style: { fontSize: 17, fontFamily: 'serif', fontStyle: 'italic' },
  },
  {
    mark: 'underline',
    label: 'Underline',
    text: 'U',
    command: 'toggleUnderline',
    style: { fontSize: 17, textDecorationLine: 'underline' },
  },
  {
    mark: 'strike',
    label: 'Strikethrough',
    text: 'S\u0336',
    command: 'toggleStrike',
    style: { fontSize: 17 },
  },
];
