/*
 * Checks the translation between stored documents and those of the editing engine in both
 * directions. The first test sends one document to the engine and back, and so shows where the
 * marks for style are merged and split again. The second feeds in a report with unknown, empty and
 * missing values and pins down what is left of it.
 */
import { engineToOrvantaDocument, orvantaToEngineDocument } from './engine';

const bold = { type: 'bold' };

test('the editor gets its own names, and one mark for all that is style', () => {
  // The marks are out of order and the colour is there twice, to show that the later one, #333,
  // wins and that `textStyle` comes last whatever stood before it.
  const stored = {
    type: 'doc',
    content: [
      {
        type: 'list_item',
        content: [
          {
            type: 'text',
            text: 'word',
            marks: [
              { type: 'line_height', attrs: { value: '1.5' } },
              { type: 'font_family', attrs: { fontId: 'orvanta_serif' } },
              bold,
              { type: 'text_color', attrs: { color: '#111' } },
              { type: 'highlight', attrs: { color: '#222' } },
              { type: 'text_color', attrs: { color: '#333' } },
            ],
          },
        ],
      },
      { type: 'heading', attrs: { level: 3 } },
    ],
  };
  const engine = orvantaToEngineDocument(stored);
  expect(engine.content).toEqual([
    {
      type: 'listItem',
      content: [
        {
          type: 'text',
          text: 'word',
          marks: [
            bold,
            { type: 'highlight', attrs: { color: '#222' } },
            { type: 'textStyle', attrs: { lineHeight: '1.5', fontFamily: 'Lora', color: '#333' } },
          ],
        },
      ],
    },
    { type: 'heading', attrs: { level: 3 } },
  ]);
  // On the way back the one `textStyle` falls apart into separate marks, in the order font,
  // colour, line height and not in that of the stored input.
  expect(engineToOrvantaDocument(engine).content[0]?.content?.[0]?.marks).toEqual([
    bold,
    { type: 'highlight', attrs: { color: '#222' } },
    { type: 'font_family', attrs: { fontId: 'orvanta_serif' } },
    { type: 'text_color', attrs: { color: '#333' } },
    { type: 'line_height', attrs: { value: '1.5' } },
  ]);
});

test('what the editor reports is stored without what it does not know', () => {
  const styled = (attrs: object) => ({
    type: 'text',
    text: 'word',
    marks: [{ type: 'textStyle', attrs }, { type: 'highlight' }, { type: 'blink' }],
  });
  const highlight = { type: 'highlight', attrs: { color: '#FFD54F' } };
  const picture = (width: unknown) => ({
    type: 'orvantaImage',
    attrs: { src: 'file:///a', width },
  });
  // Six nodes go in and five come out: the video is dropped with its content, and the node without
  // a type becomes a paragraph. The empty colour, the font "Comic" and the mark `blink` vanish
  // too.
  const report = {
    type: 'anything',
    content: [
      styled({ fontFamily: 'Lora', fontSize: '18px', color: '' }),
      styled({ fontFamily: 'Comic', lineHeight: 2 }),
      picture(0),
      picture(60),
      { type: 'video', content: [styled({})] },
      { content: [{ type: 'hardBreak' }] },
    ],
  };
  const { type, content } = engineToOrvantaDocument(report);
  expect(type).toBe('doc');
  // Shows for each node what matters about it: its marks, else its width, else the whole node. The
  // width 0 has become 180, while 60 stays.
  expect(content.map((node) => node.marks ?? node.attrs?.width ?? node)).toEqual([
    [
      { type: 'font_family', attrs: { fontId: 'orvanta_serif' } },
      { type: 'font_size', attrs: { value: '18px' } },
      highlight,
    ],
    [{ type: 'line_height', attrs: { value: '2' } }, highlight],
    180,
    60,
    { type: 'paragraph', content: [{ type: 'hard_break' }] },
  ]);
});
