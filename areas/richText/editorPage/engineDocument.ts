import { DOMParser, DOMSerializer, type Node, type Schema } from '@tiptap/pm/model';

import type { EngineNode } from '../engine';

/** What the engine writes for what nobody has chosen. */
const usual: Record<string, unknown> = { colspan: 1, rowspan: 1, start: 1 };

const chosen = (attributes: Record<string, unknown>): Record<string, unknown> =>
  Object.fromEntries(
    Object.entries(attributes).filter(([name, value]) => value !== null && value !== usual[name]),
  );

const withAttributes = (attributes: Record<string, unknown>) =>
  Object.keys(attributes).length ? { attrs: attributes } : {};

const writeMarks = (node: Node): EngineNode['marks'] =>
  node.marks
    .map((mark) => ({ type: mark.type.name, ...withAttributes(chosen(mark.attrs)) }))
    // What is left where somebody took back a size or a colour.
    .filter((mark) => mark.type !== 'textStyle' || 'attrs' in mark);

/** Nodes never change, so most of a document is written once, however often it is asked for. */
const written = new WeakMap<Node, EngineNode>();

/** A document as the app gave it, without the line that the engine keeps free below its last block. */
export function writeDocument(doc: Node): EngineNode {
  const document = writeNode(doc);
  const [before, last] = document.content?.slice(-2) ?? [];
  const isKeptFree =
    last?.type === 'paragraph' && !last.content && !last.attrs && before?.type !== 'paragraph';
  return isKeptFree ? { ...document, content: document.content?.slice(0, -1) } : document;
}

function writeNode(node: Node): EngineNode {
  const known = written.get(node);
  if (known) return known;
  const content: EngineNode[] = [];
  node.forEach((child) => content.push(writeNode(child)));
  const marks = writeMarks(node);
  const result: EngineNode = {
    type: node.type.name,
    ...withAttributes(chosen(node.attrs)),
    ...(node.text !== undefined && { text: node.text }),
    ...(marks?.length && { marks }),
    ...(content.length && { content }),
  };
  written.set(node, result);
  return result;
}

/** The engine refuses texts without a letter. */
const withoutEmptyTexts = (node: EngineNode): EngineNode => ({
  ...node,
  content: node.content
    ?.filter(({ type, text }) => type !== 'text' || Boolean(text))
    .map(withoutEmptyTexts),
});

/**
 * The engine's own form of a document. Documents nest in any way, the engine's don't: what stands
 * where it can't is moved to where it can.
 */
export function readDocument(schema: Schema, document: EngineNode): Node {
  const node = schema.nodeFromJSON(withoutEmptyTexts(document));
  try {
    node.check();
    return node;
  } catch {
    // An inert page: nothing in it loads.
    const page = window.document.implementation.createHTMLDocument();
    const html = DOMSerializer.fromSchema(schema).serializeFragment(node.content, {
      document: page,
    });
    const body = page.createElement('div');
    body.append(html);
    return DOMParser.fromSchema(schema).parse(body);
  }
}
