import { randomUUID } from 'node:crypto';
import { setTimeout } from 'node:timers/promises';

import type { ChatSession } from '@/areas/chat';
import type { Phone } from './phones';

const shown = (chat: ChatSession, text: string) =>
  new Promise<void>((resolve) => {
    const stop = chat.store.subscribe(({ messages }) => {
      if (messages.at(-1)?.text !== text) return;
      stop();
      resolve();
    });
  });

/** Lets the receipts, pushes and typing of the previous message finish. */
export const rest = () => setTimeout(300);

/** From pressing "send" until the other phone shows the message. */
export const sending = (ann: Phone, from: ChatSession, to: ChatSession) => async () => {
  const text = `Hello ${randomUUID()}`;
  ann.handleTextChange(from, text);
  await rest();
  const start = performance.now();
  const arrival = shown(to, text);
  void ann.sendText(from);
  await arrival;
  return performance.now() - start;
};
