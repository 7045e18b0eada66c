/*
 * Draws whatever the parent process orders by message, and answers each order with either a result
 * or the message of the error. Replies carry no id, so the sender has to wait for one before it
 * sends the next order.
 */
import { paletteOf } from './palette';
import { renderPdf, renderPng, renderSvg } from './render';

const drawings = { png: renderPng, pdf: renderPdf, svg: renderSvg, palette: paletteOf };

export type Drawings = typeof drawings;

export type Order = {
  [Name in keyof Drawings]: { name: Name; given: Parameters<Drawings[Name]> };
}[keyof Drawings];

async function answer({ name, given }: Order): Promise<object> {
  const work = drawings[name] as (...given: unknown[]) => unknown;
  try {
    return { result: await work(...given) };
  } catch (error) {
    return { failure: (error as Error).message };
  }
}

/** The program of a process that draws for the server. */
process.on('message', (order: Order) => void answer(order).then((reply) => process.send?.(reply)));
process.once('disconnect', () => process.exit());
