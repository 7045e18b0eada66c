/*
 * Sets out which nodes, marks and attributes a document can have, and how they turn into HTML and
 * back. Tiptap's extensions give the basis; the code here adds formatting attributes, a page break
 * and a picture. The HTML is more than a view: `readDocument` sends badly nested documents through
 * it, and copying uses it, so what is rendered must also be parsed again. Commands and written
 * documents use the same names, which therefore have to change together.
 */
import { Extension, Node } from '@tiptap/core';
import { Highlight } from '@tiptap/extension-highlight';
import { Subscript } from '@tiptap/extension-subscript';
import { Superscript } from '@tiptap/extension-superscript';
import { Table, TableCell, TableHeader, TableRow } from '@tiptap/extension-table';
import { TextStyle } from '@tiptap/extension-text-style';
import { StarterKit } from '@tiptap/starter-kit';

/**
 * Quotes hold blocks rather than text, so `updateBlocks` passes them by. They are listed so that
 * such attributes in a given document are kept.
 */
const blocks = ['paragraph', 'heading', 'blockquote', 'codeBlock'];
const cells = ['tableCell', 'tableHeader'];

/**
 * An attribute that documents keep, and how it shows. What is copied from other pages has none of
 * them: their colours and sizes rarely fit here.
 */
function kept(name: string, styleOf: (value: string | number) => string, isNumber = false) {
  // HTML does not tell letter cases apart in attribute names: fontFamily becomes data-fontfamily.
  const attribute = `data-${name.toLowerCase()}`;
  return {
    [name]: {
      default: null,
      parseHTML: (element: HTMLElement) => {
        const text = element.getAttribute(attribute);
        // Null has to stay null, as Number(null) would turn a missing attribute into 0.
        return text !== null && isNumber ? Number(text) : text;
      },
      renderHTML: (attributes: Record<string, string | number | null>) => {
        const value = attributes[name] ?? null;
        if (value === null) return {};
        // The value becomes part of a style, where a semicolon or quotation mark would end the
        // declaration early. '#132033' passes; 'rgb(1, 2, 3)' does not, so it is kept in the data
        // attribute but not drawn.
        const isOneValue = /^[\w#. -]+$/.test(String(value));
        return { [attribute]: String(value), ...(isOneValue && { style: styleOf(value) }) };
      },
    },
  };
}

const Looks = Extension.create({
  name: 'looks',
  // The order of the spacings matters: margin-block comes first, so the single sides can override
  // it. A spacing of 12 with 4 before shows 4 above and 12 below.
  addGlobalAttributes: () => [
    {
      types: ['textStyle'],
      attributes: {
        ...kept('fontFamily', (value) => `font-family: "${value}"`),
        ...kept('fontSize', (value) => `font-size: ${value}`),
        ...kept('color', (value) => `color: ${value}`),
        ...kept('lineHeight', (value) => `line-height: ${value}`),
      },
    },
    {
      types: blocks,
      attributes: {
        ...kept('textAlign', (value) => `text-align: ${value}`),
        ...kept('indent', (value) => `margin-left: ${Number(value) * 18}px`, true),
        ...kept('paragraphSpacing', (value) => `margin-block: ${value}px`, true),
        ...kept('paragraphSpacingBefore', (value) => `margin-top: ${value}px`, true),
        ...kept('paragraphSpacingAfter', (value) => `margin-bottom: ${value}px`, true),
      },
    },
    {
      types: cells,
      attributes: {
        ...kept('backgroundColor', (value) => `background-color: ${value}`),
        ...kept('borderColor', (value) => `border-color: ${value}`),
        ...kept('borderStyle', (value) => `border-style: ${value}`),
        ...kept('minHeight', (value) => `height: ${value}px`, true),
      },
    },
  ],
});

const PageBreak = Node.create({
  name: 'pageBreak',
  group: 'block',
  atom: true,
  // The class alone marks a page break, so it must be the same here and in renderHTML. The words
  // in the span are only for show and are not read back as text.
  parseHTML: () => [{ tag: 'div.orvanta-page-break' }],
  renderHTML: () => ['div', { class: 'orvanta-page-break' }, ['span', 'Page break']],
});

/** Stands for a picture until the app has decrypted it. */
const blank = 'data:image/gif;base64,R0lGODlhAQABAAAAACH5BAEKAAEALAAAAAABAAEAAAICTAEAOw==';

/**
 * Attributes missing from this list are dropped when a document is read or a picture inserted.
 */
const imageAttributes = [
  'src',
  'mediaUrl',
  'mediaId',
  'storagePath',
  'mimeType',
  'encrypted',
  'width',
  'height',
  'wrap',
  'align',
  'caption',
  'alt',
  'title',
];

/** A picture that the app has put here. Those of pasted pages are left out: they lie elsewhere. */
const OrvantaImage = Node.create({
  name: 'orvantaImage',
  group: 'inline',
  inline: true,
  atom: true,
  draggable: true,
  // None is rendered as an attribute of its own. They go together into the JSON of data-picture,
  // where a width stays a number and `encrypted` a boolean.
  addAttributes: () =>
    Object.fromEntries(imageAttributes.map((name) => [name, { default: null, rendered: false }])),
  parseHTML: () => [
    {
      tag: 'img[data-picture]',
      getAttrs: (element) => ({
        ...JSON.parse(element.dataset.picture ?? '{}'),
        ...(element.getAttribute('src') !== blank && { src: element.getAttribute('src') }),
      }),
    },
  ],
  renderHTML({ node }) {
    const { src, ...others } = node.attrs;
    // Only embedded image data is drawn. It then stands in src alone and is left out of the JSON,
    // which would otherwise hold it a second time. Any other address goes into the JSON while the
    // blank is shown, so the page does not load it.
    const isShown = /^data:image\//i.test(src ?? '');
    // Missing sizes are filled in for the view only: 180 by 120.6 with neither, 300 by 201 with
    // just a width of 300. The node's own attributes stay null.
    const { width, height, wrap, align, alt, caption } = others;
    return [
      'img',
      {
        src: isShown ? src : blank,
        alt: alt || caption || 'Picture',
        'data-picture': JSON.stringify(isShown ? others : node.attrs),
        'data-wrap': wrap ?? 'inline',
        'data-align': align ?? 'left',
        style: `width: ${width ?? 180}px; aspect-ratio: ${width ?? 180} / ${height ?? (width ?? 180) * 0.67}`,
      },
    ];
  },
});

/** Everything that a document can hold, under the names of the stored form's conversion. */
export const extensionsOf = (placeholder: Extension) => [
  StarterKit.configure({
    code: false,
    link: {
      openOnClick: false,
      autolink: false,
      linkOnPaste: false,
      HTMLAttributes: { target: null, rel: null },
    },
  }),
  TextStyle,
  Highlight.configure({ multicolor: true }),
  Superscript.extend({ excludes: 'superscript subscript' }),
  Subscript.extend({ excludes: 'superscript subscript' }),
  Table.configure({ resizable: true, allowTableNodeSelection: true }),
  TableRow,
  TableCell,
  TableHeader,
  Looks,
  PageBreak,
  OrvantaImage,
  placeholder,
];
