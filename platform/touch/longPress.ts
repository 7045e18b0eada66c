/** A finger that lifts after a long press presses nothing else here. */
export const ignoreLiftedFinger = (): void => {};
