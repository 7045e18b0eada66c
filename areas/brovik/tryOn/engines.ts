/**
 * Lists the try-on engines with their keys and texts, and tells which of them can be used. Only
 * `tamsel2m` is written out, with `active` set to true; the other entries come from `later`, which
 * sets it to false. An engine that becomes usable therefore has to be written out like the first
 * one.
 */
interface TryOnEngine {
  key: string;
  label: string;
  subtitle: string;
  active: boolean;
}

const later = (key: string, label: string, subtitle: string): TryOnEngine => ({
  key,
  label,
  subtitle,
  active: false,
});

export const TRYON_ENGINES: readonly TryOnEngine[] = [
  {
    key: 'tamsel2m',
    label: 'TAMSEL2M',
    subtitle: 'Shows the chosen style and fabric on your photo',
    active: true,
  },
  later('fabric2m', 'FABRIC2M', 'Fabric-to-Model: AI proposes styles from your fabric'),
  later('design2m', 'DESIGN2M', 'Design-to-Model: place a design on your body'),
  later('text2m', 'TEXT3M', 'Text-to-Model: describe outfit and generate try-on'),
  later('fabric2d', 'FABRIC2D', 'Fabric-to-Design: discover what to sew with your material'),
  later('design_remix', 'REMIX', 'Design Remix: create variations of a style'),
  later('bodymatch', 'BODYMATCH', 'Body-to-Design recommendations'),
  later('colormatch', 'COLORMATCH', 'Color and accessory recommendation engine'),
  later('celebrity_tryon', 'CELEBRITY', 'Reference-to-Model inspired style recreation'),
  later('family_tryon', 'FAMILY', 'Coordinated family outfit try-on'),
];
