import { Resvg } from '@resvg/resvg-js';
import PdfDocument from 'pdfkit';

import type { BcgCardDocument, CardSide } from '../../../../contract/cards/document';
import { drawFace } from '../../../../contract/cards/drawing/drawFace';
import type { DrawingPlace } from '../../../../contract/cards/drawing/place';
import { type SvgNode, svg } from '../../../../contract/cards/drawing/svgNode';
import { fontFiles, letteringOf, usualFamily } from './fontFiles';
import { svgToText } from './svgText';
import { symbolsApart } from './symbolsApart';

type ImageUris = DrawingPlace['imageUris'];

/** A drawing of this size, or a multiple of it. Its pictures can't be WebP. */
export function renderSvg(
  { width, height }: { width: number; height: number },
  nodes: SvgNode[],
  scale = 1,
): Buffer {
  const frame = { xmlns: 'http://www.w3.org/2000/svg', viewBox: `0 0 ${width} ${height}` };
  const renderer = new Resvg(svgToText(svg('svg', { ...frame, width, height }, nodes)), {
    fitTo: { mode: 'zoom', value: scale },
    font: { fontFiles, loadSystemFonts: false, defaultFontFamily: usualFamily },
  });
  return renderer.render().asPng();
}

/** A face as it is printed, in the card's own pixels or a multiple of them. */
export async function renderPng(
  document: BcgCardDocument,
  side: CardSide,
  imageUris: ImageUris = {},
  scale = 1,
): Promise<Buffer> {
  const place = { name: side, letteringOf, imageUris };
  const face = drawFace(document, side, place).flatMap(symbolsApart);
  return renderSvg(document.dimensions, face, scale);
}

/** Cards are drawn for 300 pixels to the inch; a page has 72 points to it. */
const pointsPerPixel = 72 / 300;
/** Twice as fine as on a screen, as long as the picture stays small enough to handle. */
const printScale = (width: number, height: number) => (width * height <= 4_000_000 ? 2 : 1);

/** One page for each side, in the size that the card has in the hand. */
export async function renderPdf(
  document: BcgCardDocument,
  sides: readonly CardSide[],
  imageUris: ImageUris = {},
): Promise<Buffer> {
  const { width, height } = document.dimensions;
  const size: [number, number] = [width * pointsPerPixel, height * pointsPerPixel];
  const pdf = new PdfDocument({ autoFirstPage: false, info: { Title: document.title } });
  const parts: Buffer[] = [];
  const finished = new Promise<Buffer>((resolve, reject) => {
    pdf.on('data', (part: Buffer) => parts.push(part));
    pdf.on('end', () => resolve(Buffer.concat(parts)));
    pdf.on('error', reject);
  });
  for (const side of sides) {
    const picture = await renderPng(document, side, imageUris, printScale(width, height));
    pdf.addPage({ size, margin: 0 }).image(picture, 0, 0, { width: size[0], height: size[1] });
  }
  pdf.end();
  return finished;
}
