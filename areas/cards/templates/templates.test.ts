/*
 * Checks the finished templates through createBcgTemplate, with the real palettes, layouts and
 * fitting. One test goes through every template and touches each of its words; the others take
 * single templates to pin down colours, numbering, monograms, empty details and the shrinking of
 * long names. Several of them rely on the exact make-up of a layout, so a changed layout may need
 * new numbers here.
 */
import { checkCardDocument } from '@/contract/cards/checkDocument';
import { cardSides } from '@/contract/cards/document';
import { hitTestCard } from '@/contract/cards/geometry';
import { BCG_TEMPLATE_PALETTES, BCG_TEMPLATES } from './catalogue';
import { createBcgTemplate } from './createTemplate';

/**
 * The front only, in drawing order.
 */
const textsOf = (...[id, contact]: Parameters<typeof createBcgTemplate>) =>
  createBcgTemplate(id, contact).faces.front.elements.flatMap((element) =>
    element.kind === 'text' ? element : [],
  );

// The blank card runs too. It has no elements, so only the check of the document applies to it.
test.each(BCG_TEMPLATES)('$name is a sound card whose words can be touched', ({ id }) => {
  const document = createBcgTemplate(id);
  expect(checkCardDocument(document)).toEqual(document);
  for (const side of cardSides) {
    for (const element of document.faces[side].elements) {
      if (element.kind !== 'text') continue;
      const { x, y, fontSize, textAlign } = element;
      // The anchor of a text lies on the very edge of its words, so the touch goes 4 units
      // inwards. A centred text is touched at its anchor.
      const inwards = { left: 4, center: 0, right: -4 }[textAlign ?? 'left'];
      // On a narrow phone.
      const [width, height] = [332, 189.7];
      // Card units become points of the view: an x of 302 is touched at 306 * 332 / 1050, about
      // 96.8.
      const touched = hitTestCard(
        document,
        side,
        ((x + inwards) * width) / 1050,
        ((y - fontSize * 0.3) * height) / 600,
        width,
        height,
      );
      // Fails when another element takes the touch, such as a shape placed over the words.
      expect(touched).toBe(element.id);
    }
  }
});

test('a template has the colours of its palette and numbered elements', () => {
  const { title, faces } = createBcgTemplate();
  const { bg, mid, end } = BCG_TEMPLATE_PALETTES['signature-navy'];
  expect(title).toBe('Signature Navy — My Business Card');
  expect(faces.back.background).toBe(bg);
  expect(faces.front.backgroundDesign?.stops.map(({ color }) => color)).toEqual([bg, mid, end]);
  // The front has 4 from the backdrop and 9 of its own. The back has the same 4, then 3, two for
  // each of the three contact lines, and the tagline.
  expect([faces.front, faces.back].map(({ elements }) => elements.length)).toEqual([13, 14]);
  expect(faces.front.elements.at(-1)?.id).toBe('bc030000-0000-4030-8030-000000000013');
  expect(faces.back.elements[0]?.id).toBe('bc030000-0000-4030-8030-000000000101');
});

test.each([
  ['  ada  ngozi okafor ', 'AN'],
  ['Ngozi', 'N'],
  ['   ', 'BC'],
])('the monogram of "%s" is %s', (name, monogram) => {
  // The monogram is the first text of this layout; what comes before it are shapes.
  expect(textsOf('signature-navy', { name })[0]?.text).toBe(monogram);
});

test('what is left empty stays empty, and its icon goes', () => {
  const texts = textsOf('signature-navy', { company: '' }).map(({ text }) => text);
  expect(texts).toContain('');
  expect(texts).toContain('YOUR NAME');
  const icons = createBcgTemplate('signature-navy', { website: '' }).faces.back.elements.filter(
    (element) => element.kind === 'shape' && element.shape === 'icon-globe',
  );
  expect(icons).toMatchObject([{ visible: false }]);
});

test('a long name gets smaller, and a short one keeps the size of the design', () => {
  const sizeOf = (name: string) =>
    textsOf('corporate-blue', { name }).find(({ text }) => text === name)?.fontSize;
  // The size that the corporate layout gives the name on the front.
  expect(sizeOf('Ngozi Okafor')).toBe(70);
  expect(sizeOf('Dr. Oluwaseun Adebayo-Williams')).toBeLessThan(60);
});
