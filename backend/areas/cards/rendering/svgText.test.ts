/*
 * Checks that typed markup comes out as plain text and that symbols are split from the words
 * around them.
 */
import { svg, svgText } from '../../../../contract/cards/drawing/svgNode';
import { svgToText } from './svgText';
import { symbolsApart } from './symbolsApart';

test('what people type stays text, and attributes get their names in SVG', () => {
  const words = svgText(
    'text',
    { fill: '"#000"', fontSize: 20 },
    'A & B</text><image href="x"/>\u0007',
  );
  const picture = svg('svg', { viewBox: '0 0 1 1' }, [words]);
  // The control character at the end of the words is dropped, not escaped.
  expect(svgToText(picture)).toBe(
    '<svg viewBox="0 0 1 1"><text fill="&quot;#000&quot;" font-size="20">' +
      'A &amp; B&lt;/text&gt;&lt;image href=&quot;x&quot;/&gt;</text></svg>',
  );
});

test('symbols stand apart from the words, in their order', () => {
  const look = { x: 100, fontSize: 20, fontFamily: 'Share', textAnchor: 'start' };
  const pieces = symbolsApart(svgText('text', look, '☎ 123'));
  expect(pieces.map(({ text }) => text)).toEqual(['☎', ' 123']);
  expect(pieces[0]?.attributes.x).toBe(100);
  // The second piece starts after the symbol and also after its own leading space.
  expect(Number(pieces[1]?.attributes.x)).toBeGreaterThan(120);
  const party = symbolsApart(svgText('text', look, 'Ṣadé 👩🏾‍🍳🎉!'));
  // The joined cook and the emoji after it stay one piece.
  expect(party.map(({ text }) => text)).toEqual(['Ṣadé ', '👩🏾‍🍳🎉', '!']);
});
