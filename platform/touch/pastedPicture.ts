/** Phones paste only texts into a plain field. */
export const onPastedPicture =
  (_handler: (dataUri: string, mimeType: string) => void) => (): void => {};
