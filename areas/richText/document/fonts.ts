/**
 * Lists the fonts that a document may use, each with the id that is stored and the name by which
 * it is drawn. The map at the end is built from the list, so a font added there can be looked up
 * at once, and an unknown id gives undefined. Changing an id would cut off the documents that
 * already store it, while a name can change without touching them.
 */
export interface OrvantaFont {
  /** What documents store. */
  id: string;
  /** What the editor and the display call the font. */
  name: string;
  category: string;
  weight: number;
  style: string;
  embedded: boolean;
}

/**
 * All fonts of the list share weight, style and embedding, so an entry gives only what differs.
 */
const font = (id: string, name: string, category: string): OrvantaFont => ({
  id,
  name,
  category,
  weight: 400,
  style: 'normal',
  embedded: true,
});

/** In the order in which people choose from them. */
export const ORVANTA_FONT_CATALOG: readonly OrvantaFont[] = [
  font('orvanta_sans', 'Inter', 'Sans Serif'),
  font('orvanta_sans_roboto', 'Roboto', 'Sans Serif'),
  font('orvanta_sans_open', 'Open Sans', 'Sans Serif'),
  font('orvanta_sans_montserrat', 'Montserrat', 'Sans Serif'),
  font('orvanta_sans_poppins', 'Poppins', 'Sans Serif'),
  font('orvanta_sans_nunito', 'Nunito', 'Sans Serif'),
  font('orvanta_sans_oswald', 'Oswald', 'Display Sans'),
  font('orvanta_serif', 'Lora', 'Serif'),
  font('orvanta_serif_merriweather', 'Merriweather', 'Serif'),
  font('orvanta_serif_libre', 'Libre Baskerville', 'Serif'),
  font('orvanta_mono', 'JetBrains Mono', 'Monospace'),
  font('orvanta_mono_source', 'Source Code Pro', 'Monospace'),
  font('orvanta_display', 'Playfair Display', 'Display'),
  font('orvanta_handwriting', 'Caveat', 'Handwriting'),
  font('orvanta_script', 'Dancing Script', 'Script'),
  font('orvanta_script_pacifico', 'Pacifico', 'Script'),
  font('orvanta_calligraphy', 'Great Vibes', 'Calligraphy'),
  font('orvanta_decorative', 'Cinzel Decorative', 'Decorative'),
];

/** By the id that documents store. */
export const fontNameOf: ReadonlyMap<unknown, string> = new Map(
  ORVANTA_FONT_CATALOG.map(({ id, name }) => [id, name]),
);
