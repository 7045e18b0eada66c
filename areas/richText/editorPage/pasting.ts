import { Fragment, type ResolvedPos, Slice } from '@tiptap/pm/model';

/** A copied text, with a paragraph for each of its lines. The engine would leave out the empty ones. */
export function linesOf(text: string, place: ResolvedPos): Slice {
  const { schema } = place.doc.type;
  const marks = place.marks();
  const lines = text
    .split(/\r\n?|\n/)
    .map((line) => schema.node('paragraph', null, line ? schema.text(line, marks) : undefined));
  return new Slice(Fragment.from(lines), 1, 1);
}

/** Changes a copied page so that the engine reads the lines that people saw. */
export function mendCopiedPage(html: string): string {
  // What this editor has copied itself says what it means.
  if (html.includes('data-pm-slice')) return html;
  const page = new DOMParser().parseFromString(html, 'text/html');
  page.querySelectorAll('br').forEach(readBreak);
  page.querySelectorAll<HTMLOListElement>('ol[start]').forEach(writeNumbers);
  return page.documentElement.innerHTML;
}

const lines = 'p, h1, h2, h3, h4, h5, h6, li, pre, td, th';
const blocks = `${lines}, body, div, ul, ol, table, blockquote, hr`;

/** Whether there is more in the line of a node, before or after it. */
function hasNeighbour(node: Node, side: 'previousSibling' | 'nextSibling'): boolean {
  const next = node[side];
  if (next instanceof Element) return !next.matches(blocks);
  if (next) return Boolean(next.textContent?.trim()) || hasNeighbour(next, side);
  const { parentElement } = node;
  return Boolean(
    parentElement && !parentElement.matches(blocks) && hasNeighbour(parentElement, side),
  );
}

/** Browsers show nothing of a break that ends a line with words, and an empty line where it is alone. */
function readBreak(lineBreak: HTMLBRElement): void {
  if (hasNeighbour(lineBreak, 'nextSibling')) return;
  const isLine = !lineBreak.closest(lines) && !hasNeighbour(lineBreak, 'previousSibling');
  if (isLine) lineBreak.replaceWith(document.createElement('p'));
  else lineBreak.remove();
}

/** Documents know only lists that begin with 1, so the numbers of others become words. */
function writeNumbers(list: HTMLOListElement): void {
  if (list.start === 1) return;
  [...list.children].forEach((item, index) => {
    const line = document.createElement('div');
    line.append(...item.childNodes);
    (line.querySelector('p') ?? line).prepend(`${list.start + index}. `);
    list.before(line);
  });
  list.remove();
}
