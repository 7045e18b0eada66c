/*
 * Describes the tools of the expanded editor as data, grouped into lists. An entry says how its
 * button looks, when it is on and what a press does; nothing runs until press is called with the
 * editor of that moment. A press either sends a named command or calls the editor for the
 * clipboard, a tab, a sheet, plain text or more tools. Small builders make the runs of similar
 * tools, and some entries are spread into further lists with another label, text or icon.
 */
import type { Fields } from '@/base/fields';
import type { RichEditorSelectionState } from '../../editor/messages';
import { markTools } from '../toolbar/markTools';
import { type EditorTool, on, send } from './editorTool';

/**
 * Neither history tool has active, so their buttons carry no on or off state.
 */
const undo: EditorTool = { label: 'Undo', icon: 'arrow-undo', press: send('undo') };
const redo: EditorTool = { label: 'Redo', icon: 'arrow-redo', press: send('redo') };
export const historyTools = [undo, redo];

const superscript: EditorTool = {
  label: 'Superscript',
  text: 'x²',
  active: on('superscript'),
  press: send('toggleSuperscript'),
};
const subscript: EditorTool = {
  label: 'Subscript',
  text: 'x₂',
  active: on('subscript'),
  press: send('toggleSubscript'),
};

export const selectionTools: EditorTool[] = [
  {
    label: 'Copy selected text',
    text: 'Copy',
    icon: 'copy-outline',
    // The argument is isCut: false copies, and true in the next tool cuts.
    press: (editor) => editor.copySelection(false),
  },
  {
    label: 'Cut selected text',
    text: 'Cut',
    icon: 'cut-outline',
    press: (editor) => editor.copySelection(true),
  },
  {
    label: 'Paste text',
    text: 'Paste',
    icon: 'clipboard-outline',
    press: (editor) => editor.pasteClipboard(),
  },
  {
    label: 'Select all text',
    text: 'Select all',
    icon: 'scan-outline',
    press: send('selectAll'),
  },
];

/**
 * 'Small' and 120 give the label 'Image small' and the payload { width: 120 }, with no align or
 * wrap in it.
 */
const pictureWidth = (text: string, width: number): EditorTool => ({
  label: `Image ${text.toLowerCase()}`,
  text,
  press: send('updateImage', { width }),
});

/**
 * The word is both the face and the value: 'Left' is sent as align 'left'. Rewording or
 * translating the text would therefore change the command too.
 */
const picturePlace = (text: string): EditorTool => ({
  label: `Image ${text.toLowerCase()}`,
  text,
  press: send('updateImage', { align: text.toLowerCase(), wrap: 'block' }),
});

export const pictureTools: EditorTool[] = [
  pictureWidth('Small', 120),
  pictureWidth('Medium', 220),
  pictureWidth('Large', 340),
  picturePlace('Left'),
  picturePlace('Center'),
  picturePlace('Right'),
];

/**
 * Has no text or icon, so a list that spreads it must add a face: writeTools adds '• List' and
 * paragraphTools an icon. Without one the button would be blank, as the label isn't drawn.
 */
const bulletList: EditorTool = {
  label: 'Bulleted list',
  active: on('bulletList'),
  press: send('toggleBulletList'),
};
const orderedList: EditorTool = {
  label: 'Numbered list',
  active: on('orderedList'),
  press: send('toggleOrderedList'),
};

/** Behind the font, the marks and the colours. */
export const writeTools: EditorTool[] = [
  { ...bulletList, text: '• List' },
  { ...orderedList, text: '1. List' },
  { label: 'Select all', text: 'Select all', icon: 'scan-outline', press: send('selectAll') },
];

/**
 * The style goes out with the command, while state names the selection field that lights the tool;
 * the two can differ, as 'quote' and 'blockquote' do. Without a state, as for Title, active stays
 * undefined and the tool never shows as on.
 */
const namedStyle = (
  text: string,
  label: string,
  style: string,
  state?: keyof RichEditorSelectionState,
): EditorTool => ({
  label,
  text,
  active: state && on(state),
  press: send('applyNamedStyle', { style }),
});

export const styleTools: EditorTool[] = [
  namedStyle('Normal', 'Normal', 'normal'),
  namedStyle('Title', 'Title', 'title'),
  namedStyle('Subtitle', 'Subtitle', 'subtitle'),
  namedStyle('H1', 'Heading 1', 'heading1', 'heading1'),
  namedStyle('H2', 'Heading 2', 'heading2', 'heading2'),
  namedStyle('H3', 'Heading 3', 'heading3', 'heading3'),
  namedStyle('Quote', 'Quote', 'quote', 'blockquote'),
  namedStyle('Code', 'Code', 'code', 'codeBlock'),
  {
    label: 'Clear formatting',
    text: 'Clear',
    icon: 'remove-circle-outline',
    press: send('clearFormatting'),
  },
];

export const scriptTools = [superscript, subscript];

/**
 * 'left' gives the label 'Align left', while 'justify' stands alone as 'Justify'. Its look is a
 * text sign, since lines knows only left, center and right.
 */
const align = (
  name: string,
  state: keyof RichEditorSelectionState,
  look: Pick<EditorTool, 'lines' | 'text'>,
): EditorTool => ({
  label: name === 'justify' ? 'Justify' : `Align ${name}`,
  ...look,
  active: on(state),
  press: send('setTextAlign', { align: name }),
});

const lineSpacing = (text: string, label: string, lineHeight: string): EditorTool => ({
  label: `${label} line spacing`,
  text,
  // Compared as text, so a reported 1.5 lights the tool whether it comes as a number or as a
  // string. A selection without a line height lights none of the three.
  active: (state) => String(state.lineHeight ?? '') === lineHeight,
  press: send('setLineHeight', { lineHeight }),
});

const spacingStep = 4;
const mostSpacing = 48;

/** Steps from what the last press has set, without waiting for the editor. */
const spacing = (side: 'Before' | 'After', sign: 1 | -1, label: string): EditorTool => ({
  label,
  text: `${side} ${sign > 0 ? '+' : '−'}`,
  // The side builds both names: 'Before' reads paragraphSpacingBefore and sends
  // setParagraphSpacingBefore, so the field and the command must keep matching names.
  press({ selection, command }) {
    const current = Number(selection[`paragraphSpacing${side}`] ?? 0);
    // Held between 0 and 48: from 46 a plus gives 50 and is cut to 48, and from 2 a minus gives -2
    // and is raised to 0. At a bound the command still goes out, with the same value.
    const next = Math.min(Math.max(current + sign * spacingStep, 0), mostSpacing);
    command(`setParagraphSpacing${side}`, { spacing: next });
  },
});

export const paragraphTools: EditorTool[] = [
  align('left', 'alignLeft', { lines: 'left' }),
  align('center', 'alignCenter', { lines: 'center' }),
  align('right', 'alignRight', { lines: 'right' }),
  align('justify', 'alignJustify', { text: '≡' }),
  { ...bulletList, icon: 'list' },
  { ...orderedList, icon: 'list-circle-outline' },
  {
    label: 'Demote list level',
    text: 'List +',
    icon: 'return-down-forward-outline',
    press: send('sinkListItem'),
  },
  {
    label: 'Promote list level',
    text: 'List −',
    icon: 'return-up-back-outline',
    press: send('liftListItem'),
  },
  { label: 'Increase indent', icon: 'arrow-forward-outline', press: send('indentParagraph') },
  { label: 'Decrease indent', icon: 'arrow-back-outline', press: send('outdentParagraph') },
  lineSpacing('1×', 'Single', '1'),
  lineSpacing('1.5×', 'One and half', '1.5'),
  lineSpacing('2×', 'Double', '2'),
  spacing('Before', -1, 'Decrease spacing before'),
  spacing('Before', 1, 'Increase spacing before'),
  spacing('After', -1, 'Decrease spacing after'),
  spacing('After', 1, 'Increase spacing after'),
];

/**
 * None of these inserts anything by itself: they lead to the Table tab, the link sheet or further
 * tools.
 */
export const insertTools: EditorTool[] = [
  { label: 'Table', text: 'Table', icon: 'grid-outline', press: ({ openTab }) => openTab('Table') },
  {
    label: 'Link',
    text: 'Link',
    icon: 'link-outline',
    press: ({ openSheet }) => openSheet('link'),
  },
  {
    label: 'More insert tools',
    text: 'More',
    icon: 'ellipsis-horizontal',
    press: ({ showMoreTools }) => showMoreTools(),
  },
];

/**
 * Sets no active, so the header row tool adds its own. The cell alignment tools send the same
 * setTextAlign as the paragraph ones, but show no state.
 */
const tableTool = (text: string, label: string, name: string, payload?: Fields): EditorTool => ({
  label,
  text,
  press: send(name, payload),
});

export const tableTools: EditorTool[] = [
  tableTool('Row ↑', 'Row above', 'addRowBefore'),
  tableTool('Row ↓', 'Row below', 'addRowAfter'),
  tableTool('− Row', 'Delete row', 'deleteRow'),
  tableTool('Col ←', 'Column left', 'addColumnBefore'),
  tableTool('Col →', 'Column right', 'addColumnAfter'),
  tableTool('− Col', 'Delete column', 'deleteColumn'),
  {
    ...tableTool('Header row', 'Toggle header row', 'toggleHeaderRow'),
    active: on('tableHeader'),
  },
  tableTool('Header col', 'Toggle header column', 'toggleHeaderColumn'),
  tableTool('Merge', 'Merge selected cells', 'mergeCells'),
  tableTool('Split', 'Split cell', 'splitCell'),
  tableTool('Cell L', 'Cell align left', 'setTextAlign', { align: 'left' }),
  tableTool('Cell C', 'Cell align center', 'setTextAlign', { align: 'center' }),
  tableTool('Cell R', 'Cell align right', 'setTextAlign', { align: 'right' }),
  tableTool('Cell fill', 'Cell background', 'setCellBackground', { color: '#E8F8F4' }),
  tableTool('No fill', 'Clear cell background', 'setCellBackground', { color: '' }),
  tableTool('Solid', 'Solid borders', 'setCellBorderStyle', { style: 'solid' }),
  tableTool('Dashed', 'Dashed borders', 'setCellBorderStyle', { style: 'dashed' }),
  tableTool('Dotted', 'Dotted borders', 'setCellBorderStyle', { style: 'dotted' }),
  tableTool('Border', 'Orvanta border color', 'setCellBorderColor', { color: '#087F8C' }),
  tableTool('H 36', 'Compact row height', 'setCellMinHeight', { height: 36 }),
  tableTool('H 56', 'Tall row height', 'setCellMinHeight', { height: 56 }),
  tableTool('Prev cell', 'Previous cell', 'goToPreviousCell'),
  tableTool('Next cell', 'Next cell', 'goToNextCell'),
];

/**
 * Shared, so a change to its command reaches both pageTools and moreTools.
 */
const pageBreak: EditorTool = {
  label: 'Page break',
  text: 'Page break',
  icon: 'remove-outline',
  press: send('insertPageBreak'),
};

/**
 * The spacing tools here differ from those in paragraphTools by label alone; the step and the
 * limits are the same.
 */
export const pageTools: EditorTool[] = [
  { ...pageBreak, label: 'Insert page break' },
  spacing('Before', -1, 'Reduce space before paragraph'),
  spacing('Before', 1, 'Increase space before paragraph'),
  spacing('After', -1, 'Reduce space after paragraph'),
  spacing('After', 1, 'Increase space after paragraph'),
];

/**
 * '•' gives the text '• Symbol', and a press inserts just the sign.
 */
const symbol = (sign: string, label: string): EditorTool => ({
  label,
  text: `${sign} Symbol`,
  press: ({ insertText }) => insertText(sign),
});

export const moreTools: EditorTool[] = [
  { label: 'Select all', text: 'Select all', icon: 'scan-outline', press: send('selectAll') },
  {
    label: 'Paste',
    text: 'Paste',
    icon: 'clipboard-outline',
    // The function is taken out of the editor and called on its own, as send does with command, so
    // the editor's functions must not depend on this.
    press: ({ pasteClipboard }) => pasteClipboard(),
  },
  {
    label: 'Cut',
    text: 'Cut',
    icon: 'cut-outline',
    press: ({ copySelection }) => copySelection(true),
  },
  {
    label: 'Copy',
    text: 'Copy',
    icon: 'copy-outline',
    press: ({ copySelection }) => copySelection(false),
  },
  ...scriptTools,
  symbol('•', 'Insert bullet symbol'),
  symbol('—', 'Insert em dash'),
  {
    label: 'Horizontal divider',
    text: 'Divider',
    icon: 'remove-outline',
    press: send('setHorizontalRule'),
  },
  pageBreak,
  {
    label: 'Review tools',
    text: 'Review',
    icon: 'checkmark-done-outline',
    press: ({ openTab }) => openTab('Review'),
  },
];

/** The marks as tools of this editor. */
export const editorMarkTools: EditorTool[] = markTools.map(
  ({ mark, label, text, command, style }) => ({
    label,
    text,
    textStyle: style,
    active: on(mark),
    press: send(command),
  }),
);
