import { bodyLimit } from 'hono/body-limit';

import { Refusal } from './areas/refusal';

export const tooLarge = (): never => {
  throw new Refusal(413, 'too_large', 'This is too large to be sent.');
};

/** Refuses larger requests before they are read. In bytes. */
export const atMost = (maxSize: number) =>
  bodyLimit({
    maxSize,
    onError(context) {
      // Nobody reads the rest, so nothing else can follow it.
      context.header('connection', 'close');
      return tooLarge();
    },
  });

/** For what isn't in `contract/`, whose paths have limits of their own. Without a session, `usualBody` holds. */
export const bodyLimits = {
  '/rest/v1/*': 10_000_000,
  '/realtime/v1/*': 1_000_000,
};

/** For what imitates the outside world, and knows no sessions. */
export const outsideLimits = {
  /** A piece of a backup. */
  '/clouds/*': 10_000_000,
  '/dev/*': 10_000_000,
};

/** Of the storage: films and backups. It is written to the disk while it comes. */
export const maxFile = 250_000_000;

/** The same for what comes in pieces: three minutes of film in the best quality. */
export const maxFileInPieces = 2_000_000_000;

/** Of `/functions` and `/api`, where `contract/` says nothing. */
export const usualBody = 100_000;

/** Shorter answers aren't compressed: they would hardly get smaller. In bytes. */
export const shortAnswer = 300;

/** Of one message through a socket. */
export const maxMessage = 1_000_000;
