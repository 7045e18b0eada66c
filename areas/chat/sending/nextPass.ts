/** In milliseconds, between two tries to send what waits. */
export const passInterval = 6000;

/** Set while the outbox runs: plans its next pass, for what couldn't go out at once. */
export const nextPass = { plan: () => {} };
