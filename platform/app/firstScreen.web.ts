/** In milliseconds. Only what is drawn asks for its fonts. */
const drawingTime = 100;

/** Resolves when nobody waits for the first screen's fonts any more, and the line is free for other things. */
export async function firstScreenShown(): Promise<void> {
  await new Promise((resolve) => setTimeout(resolve, drawingTime));
  await document.fonts.ready;
}
