/** What a drawing needs to know of where it will be shown. */
export interface DrawingPlace {
  /** Begins the ids inside the drawing, which may stand beside others on one page. */
  name: string;
  /** Which face draws a family there. */
  letteringOf: (family: string | undefined, isBold: boolean) => Lettering;
  /** The pictures, by their asset. One that is missing leaves a frame. */
  imageUris: Readonly<Record<string, string>>;
}

export interface Lettering {
  fontFamily: string;
  fontWeight: 'normal' | 'bold';
  /** The face has no bold letters: a thin outline makes them so. */
  isThickened?: boolean;
}
