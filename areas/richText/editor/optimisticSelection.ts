/*
 * Predicts how a command will change the formatting state, so that a result exists before the
 * editor reports back. A map leads from the command's name to a function that gives only the
 * fields it changes, and the exported function lays these over the given state. Nothing is mutated
 * or remembered between calls, and a command without an entry gives a copy with the same values.
 */
import type { Fields } from '@/base/fields';
import type { RichEditorSelectionState } from './messages';

type State = RichEditorSelectionState;
type Change = (state: State, payload: Fields) => Partial<State>;

const flip =
  (name: keyof State): Change =>
  (state) => ({ [name]: !state[name] });

/** Switching one on switches the other off. */
const flipEither =
  (name: keyof State, other: keyof State): Change =>
  (state) =>
    state[name] ? { [name]: false } : { [name]: true, [other]: false };

/**
 * Falls through on any falsy value, not just a missing one: an empty fontSize with '14px' in the
 * state gives '14px', and '16px' only when the state has none either.
 */
const take =
  (name: keyof State, byDefault: unknown): Change =>
  (state, payload) => ({ [name]: payload[name] || state[name] || byDefault });

/**
 * Gives all five flags each time, so that the new style clears the old one: 'heading2' sets
 * heading2 and clears the other four. A style that is not among them, such as 'normal' or 'title',
 * clears all five.
 */
const blockFlags = (style: unknown): Partial<State> => ({
  heading1: style === 'heading1',
  heading2: style === 'heading2',
  heading3: style === 'heading3',
  blockquote: style === 'quote',
  codeBlock: style === 'code',
});

/**
 * The keys must match those of `commands` in the editor page.
 */
const changes = new Map<string, Change>([
  ['toggleBold', flip('bold')],
  ['toggleItalic', flip('italic')],
  ['toggleUnderline', flip('underline')],
  ['toggleStrike', flip('strike')],
  ['toggleHeaderRow', flip('tableHeader')],
  ['toggleSuperscript', flipEither('superscript', 'subscript')],
  ['toggleSubscript', flipEither('subscript', 'superscript')],
  ['toggleBulletList', flipEither('bulletList', 'orderedList')],
  ['toggleOrderedList', flipEither('orderedList', 'bulletList')],
  ['setFontFamily', take('fontFamily', 'Inter')],
  ['setFontSize', take('fontSize', '16px')],
  ['setColor', take('color', '#132033')],
  ['setLineHeight', (_, { lineHeight = '1' }) => ({ lineHeight: String(lineHeight) })],
  ['toggleHighlight', (_, { color = '' }) => ({ highlightColor: String(color) })],
  [
    'setParagraphSpacingBefore',
    (_, { spacing = 0 }) => ({ paragraphSpacingBefore: Number(spacing) }),
  ],
  [
    'setParagraphSpacingAfter',
    (_, { spacing = 0 }) => ({ paragraphSpacingAfter: Number(spacing) }),
  ],
  [
    'setTextAlign',
    (_, { align = 'left' }) => ({
      alignLeft: align === 'left',
      alignCenter: align === 'center',
      alignRight: align === 'right',
      alignJustify: align === 'justify',
    }),
  ],
  ['applyNamedStyle', (_, { style }) => blockFlags(style)],
  [
    'clearFormatting',
    () => ({
      ...blockFlags('normal'),
      bold: false,
      italic: false,
      underline: false,
      strike: false,
      superscript: false,
      subscript: false,
      bulletList: false,
      orderedList: false,
      highlightColor: '',
    }),
  ],
]);

/** The formatting as it will be after a command. The editor's next report decides. */
export const optimisticSelectionForCommand = (
  state: State,
  command: string,
  payload: Fields = {},
): State => ({ ...state, ...changes.get(command)?.(state, payload) });
