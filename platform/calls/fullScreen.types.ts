/**
 * Gives a call the whole screen, without the bars of the phone or browser. Returns the function that
 * ends this. `onLeft` runs if the person leaves it in another way.
 */
export type EnterFullScreen = (onLeft: () => void) => () => void;
