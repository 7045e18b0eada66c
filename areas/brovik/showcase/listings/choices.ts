/**
 * Lists what a seller can choose for a garment's condition and features and for the listing's
 * status.
 */
export const conditions = [
  { value: 'new', label: 'New' },
  { value: 'pre_owned', label: 'Pre-owned' },
  { value: 'sample', label: 'Sample' },
  { value: 'display_piece', label: 'Display Piece' },
];

export const features = [
  ...['Lined', 'Unlined', 'Embroidered', 'Beaded', 'With Trousers', 'With Cap', 'Two-Piece'],
  ...['Three-Piece', 'Hand-finished'],
];

/**
 * Kept as literals, matching the form's listingStatus type.
 */
export const listingStatuses = [
  { value: 'live', label: 'Live' },
  { value: 'paused', label: 'Paused' },
] as const;
