/*
 * Renders small documents and checks what a reader can press, see and read. The modules that leave
 * the app are mocked, so pressing a link records its address and opens nothing. Several documents
 * are deliberately malformed, since the renderer has to cope with whatever another person's app
 * has sent.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';

import { openBrowser } from '@/platform/links/browser';
import { openPhoneApp } from '@/platform/links/phoneApps';
import { legibleOn } from './legibleColor';
import { OrvantaRichDocumentRenderer } from './OrvantaRichDocumentRenderer';

// The mocks return promises because openLink attaches a catch to the result.
jest.mock('@/platform/links/browser', () => ({ openBrowser: jest.fn(async () => {}) }));
jest.mock('@/platform/links/phoneApps', () => ({ openPhoneApp: jest.fn(async () => {}) }));

const text = (words: string, ...marks: object[]) => ({ type: 'text', text: words, marks });
const link = (href: string) => ({ type: 'link', attrs: { href } });

function draw(...content: object[]) {
  const document = { type: 'doc', content };
  render(
    <OrvantaRichDocumentRenderer
      document={document}
      background="#17243A"
      maxWidth={280}
      pictureKeys={async () => []}
    />,
  );
}

test('links lead to the web, to mail and to the dialler, by their mark or by their words', () => {
  // The heading's words carry two link marks, and the one with a full https address is the one
  // opened. The cell has no table around it, and its address is found in the words alone.
  draw(
    {
      type: 'heading',
      content: [text('the shop', link('www.a.example'), link('https://b.example'))],
    },
    { type: 'table_cell', content: [text('see c.example', { type: 'bold' })] },
    {
      type: 'paragraph',
      content: [text('call', link('tel:0800')), text('write', link('Mailto:a@b.example'))],
    },
  );
  for (const each of screen.getAllByRole('link')) fireEvent.press(each);
  // An address without a scheme, found in the words, is opened with https.
  expect(jest.mocked(openBrowser).mock.calls).toEqual([
    ['https://b.example'],
    ['https://c.example'],
  ]);
  // A scheme is recognised in any case, yet the address is passed on as it was written.
  expect(jest.mocked(openPhoneApp).mock.calls).toEqual([['tel:0800'], ['Mailto:a@b.example']]);
});

test('whatever stands where it does not belong still shows', () => {
  draw(
    text('alone'),
    { type: 'table', content: [text('no row'), { type: 'table_row', content: [text('no cell')] }] },
    { type: 'list_item', content: [{ type: 'ordered_list', content: [text('no item')] }] },
  );
  // getByText throws when the words are missing, so each of them must have been drawn.
  for (const words of ['alone', 'no row', 'no cell', 'no item'])
    expect(screen.getByText(words)).toBeTruthy();
});

test('a colour that was chosen on a white page can be read on a dark bubble', () => {
  const bubble = '#17243A';
  // A colour with enough contrast comes back unchanged; black on the dark bubble and near-white on
  // white must both be shifted.
  expect(legibleOn(bubble, '#FFF59D')).toBe('#FFF59D');
  expect(legibleOn(bubble, '#000000')).not.toBe('#000000');
  expect(legibleOn('#FFFFFF', '#F4F8FC')).not.toBe('#F4F8FC');
});
