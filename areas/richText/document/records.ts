export const alignments = ['left', 'center', 'right', 'justify'] as const;
type RichAlignment = (typeof alignments)[number];

/** Where the text around a picture goes. */
export const wraps = ['inline', 'left', 'right', 'block'] as const;
export const borderStyles = ['solid', 'dashed', 'dotted', 'double'] as const;

export type OrvantaRichNodeType =
  | 'doc'
  | 'paragraph'
  | 'heading'
  | 'blockquote'
  | 'code_block'
  | 'bullet_list'
  | 'ordered_list'
  | 'list_item'
  | 'table'
  | 'table_row'
  | 'table_cell'
  | 'table_header'
  | 'inline_image'
  | 'text'
  | 'hard_break'
  | 'horizontal_rule'
  | 'page_break';

export type OrvantaRichMark =
  | { type: 'bold' | 'italic' | 'underline' | 'strike' | 'superscript' | 'subscript' }
  | { type: 'font_family'; attrs: { fontId: string } }
  /** "18px", and "1.5" for the height of a line. */
  | { type: 'font_size' | 'line_height'; attrs: { value: string } }
  | { type: 'text_color' | 'highlight'; attrs: { color: string } }
  | { type: 'link'; attrs: { href: string } };

/** Of paragraphs, headings, quotations and code. Spacings are in the unit of font sizes. */
export interface RichBlockAttributes {
  /** From 1 to 6, on headings only. */
  level?: number;
  textAlign?: RichAlignment;
  indent?: number;
  paragraphSpacing?: number;
  paragraphSpacingBefore?: number;
  paragraphSpacingAfter?: number;
}

export interface RichCellAttributes {
  colspan?: number;
  rowspan?: number;
  /** One for each column that the cell covers, as far as they are known. */
  colwidth?: number[];
  backgroundColor?: string;
  borderColor?: string;
  borderStyle?: (typeof borderStyles)[number];
  minHeight?: number;
}

export interface RichImageAttributes {
  src: string;
  /** Where the picture is on the web; "" while it is on this phone only. */
  mediaUrl: string;
  mediaId: string | null;
  storagePath: string | null;
  mimeType: string;
  /** The address holds a file that only the conversation's key opens. */
  encrypted: boolean;
  width: number;
  height: number | null;
  wrap: (typeof wraps)[number];
  align: RichAlignment;
  caption: string;
  alt: string;
  title: string;
}

export type RichAttributes = RichBlockAttributes &
  RichCellAttributes &
  Partial<RichImageAttributes>;

export interface OrvantaRichNode {
  type: OrvantaRichNodeType;
  /** On text nodes, where it may be empty. */
  text?: string;
  marks?: OrvantaRichMark[];
  attrs?: RichAttributes;
  content?: OrvantaRichNode[];
}

/** The body of a message, a caption or a draft. Any node may hold any other. */
export interface OrvantaRichDocument {
  type: 'doc';
  content: OrvantaRichNode[];
}
