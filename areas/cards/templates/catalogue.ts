/** The details that fill a template. */
export interface BcgTemplateContact {
  /**
   * The monogram is built from the first two words of this, so a new name can change both.
   */
  name: string;
  role: string;
  company: string;
  /**
   * Phone, e-mail and website each stand beside an icon on the back. Where one is blank, its icon
   * is hidden.
   */
  phone: string;
  email: string;
  website: string;
  tagline: string;
}

/**
 * Layouts name a colour by its key here and never by its value, so one layout can serve several
 * palettes. Renaming a key means renaming it in the layouts too.
 */
export interface Palette {
  /** The three stops of the background. */
  bg: string;
  /**
   * Reached at 0.64 of the gradient, so the change from bg to mid takes more of the way than the
   * change from mid to end. The creative layout also fills its two ellipses with it.
   */
  mid: string;
  end: string;
  /** Decoration and highlights. */
  accent: string;
  /**
   * Besides what the layouts paint with it, the background's pattern and the icons of the contact
   * lines take this colour.
   */
  secondary: string;
  ink: string;
  /**
   * Fills the ellipses behind the monogram in the classic and corporate layouts, so the accent has
   * to be readable on it.
   */
  logo: string;
}

interface CardTemplate {
  id: string;
  name: string;
  category: string;
  description: string;
}

/**
 * The ids stay literal types through "as const", and TemplateId is derived from them. A new entry
 * therefore doesn't compile until it has both a layout and a palette below.
 */
export const BCG_TEMPLATES = [
  {
    id: 'signature-navy',
    name: 'Signature Navy',
    category: 'Executive',
    description: 'Deep navy, gold and teal — a confident executive identity.',
  },
  {
    id: 'corporate-blue',
    name: 'Corporate Blue',
    category: 'Corporate',
    description: 'Structured corporate blue and crisp typography.',
  },
  {
    id: 'executive-charcoal',
    name: 'Executive Charcoal',
    category: 'Executive',
    description: 'Executive charcoal with gold-accented details.',
  },
  {
    id: 'technology-cyan',
    name: 'Technology Cyan',
    category: 'Technology',
    description: 'Dark technology canvas with electric cyan highlights.',
  },
  {
    id: 'creative-coral',
    name: 'Creative Coral',
    category: 'Creative',
    description: 'Expressive coral and purple for creative professionals.',
  },
  {
    id: 'luxury-onyx',
    name: 'Luxury Onyx',
    category: 'Luxury',
    description: 'Onyx and warm metallic styling for premium businesses.',
  },
  {
    id: 'minimalist-paper',
    name: 'Minimalist Paper',
    category: 'Minimalist',
    description: 'Elegant off-white canvas with understated slate lettering.',
  },
  {
    id: 'fashion-rose',
    name: 'Fashion Rose',
    category: 'Fashion & Beauty',
    description: 'Blush and wine tones for beauty and fashion businesses.',
  },
  {
    id: 'education-forest',
    name: 'Education Forest',
    category: 'Education',
    description: 'Learning-focused forest green with ivory highlights.',
  },
  {
    id: 'healthcare-mint',
    name: 'Healthcare Mint',
    category: 'Healthcare',
    description: 'Clean, welcoming healthcare mint palette.',
  },
  {
    id: 'engineering-steel',
    name: 'Engineering Steel',
    category: 'Engineering',
    description: 'Steel-blue drafting-style engineering identity.',
  },
  {
    id: 'construction-earth',
    name: 'Construction Earth',
    category: 'Construction',
    description: 'Industrial earth, sandstone and orange.',
  },
  {
    id: 'professional-slate',
    name: 'Professional Slate',
    category: 'Professional Services',
    description: 'Professional slate, cream and measured geometry.',
  },
  {
    id: 'blank',
    name: 'Blank Canvas',
    category: 'Blank',
    description: 'A clean canvas without required layout or content.',
  },
] as const satisfies CardTemplate[];

export type TemplateId = (typeof BCG_TEMPLATES)[number]['id'];
/**
 * The blank card is returned before a palette or a layout is looked up, so it needs neither.
 */
type StyledTemplateId = Exclude<TemplateId, 'blank'>;

/**
 * The cast holds because a TemplateId can only be an id from the list. An id forced into that type
 * from elsewhere would give undefined.
 */
export const templateOf = (id: TemplateId): CardTemplate =>
  BCG_TEMPLATES.find((template) => template.id === id) as CardTemplate;

/**
 * Thirteen templates share five layouts: "minimal" serves four of them, "industrial" one. The
 * check here asks only for a string for each styled template. That the string names a real layout
 * shows where createBcgTemplate looks it up in layouts, and for this the values must stay literal.
 */
export const layoutOfTemplate = {
  'signature-navy': 'classic',
  'corporate-blue': 'corporate',
  'executive-charcoal': 'classic',
  'technology-cyan': 'corporate',
  'creative-coral': 'creative',
  'luxury-onyx': 'classic',
  'minimalist-paper': 'minimal',
  'fashion-rose': 'creative',
  'education-forest': 'minimal',
  'healthcare-mint': 'minimal',
  'engineering-steel': 'corporate',
  'construction-earth': 'industrial',
  'professional-slate': 'minimal',
} as const satisfies Record<StyledTemplateId, string>;

/**
 * Exactly seven, so a missing colour doesn't compile. All are plain strings, though, so two in the
 * wrong order go unnoticed by the compiler.
 */
type Colours = [string, string, string, string, string, string, string];

/**
 * Names the colours by their position. In "signature-navy" the fourth, #EDBD69, becomes the accent
 * and the sixth, #F5FAFF, the ink.
 */
const palette = (...[bg, mid, end, accent, secondary, ink, logo]: Colours): Palette => ({
  bg,
  mid,
  end,
  accent,
  secondary,
  ink,
  logo,
});

/**
 * Not every palette is light on dark: "minimalist-paper" and "healthcare-mint" have pale
 * backgrounds with dark ink, and their accent and secondary are the same colour. A layout can't
 * count on those two to tell things apart.
 */
export const BCG_TEMPLATE_PALETTES: Record<StyledTemplateId, Palette> = {
  'signature-navy': palette(
    '#061225',
    '#0B2741',
    '#123646',
    '#EDBD69',
    '#56D9D0',
    '#F5FAFF',
    '#07152C',
  ),
  'corporate-blue': palette(
    '#062C56',
    '#0F3D68',
    '#103E75',
    '#BDE9FF',
    '#69C5E8',
    '#FFFFFF',
    '#073764',
  ),
  'executive-charcoal': palette(
    '#141B26',
    '#2B3443',
    '#3C4655',
    '#E3BE77',
    '#B4C4D2',
    '#F9F5EC',
    '#17212C',
  ),
  'technology-cyan': palette(
    '#061C2A',
    '#0A3643',
    '#104654',
    '#4DF6D6',
    '#51B5F5',
    '#F6FFFF',
    '#09293C',
  ),
  'creative-coral': palette(
    '#392A62',
    '#50315A',
    '#653D6A',
    '#FFC9A3',
    '#FFE0C9',
    '#FFFFFF',
    '#4B2E71',
  ),
  'luxury-onyx': palette(
    '#111111',
    '#292522',
    '#43372C',
    '#DFC18C',
    '#BB9F75',
    '#FFF8EA',
    '#161616',
  ),
  'minimalist-paper': palette(
    '#FAF6EC',
    '#FAF7F0',
    '#EDEAE1',
    '#344A58',
    '#344A58',
    '#182D3B',
    '#F4F1E8',
  ),
  'fashion-rose': palette(
    '#542B45',
    '#633049',
    '#77405A',
    '#FFE9CD',
    '#E9BFC3',
    '#FFFFFF',
    '#6B3350',
  ),
  'education-forest': palette(
    '#0F3C37',
    '#1B4C43',
    '#235546',
    '#F2E4B7',
    '#B1E1C0',
    '#FFFFFF',
    '#164B42',
  ),
  'healthcare-mint': palette(
    '#ECFAF5',
    '#DDF5EF',
    '#B7E6D8',
    '#146C63',
    '#146C63',
    '#143E49',
    '#EDF9F4',
  ),
  'engineering-steel': palette(
    '#183147',
    '#234052',
    '#2F5464',
    '#E9C27A',
    '#A8D9DF',
    '#FFFFFF',
    '#1F425B',
  ),
  'construction-earth': palette(
    '#47362B',
    '#5B3C2C',
    '#604331',
    '#FFCF87',
    '#FFDFAC',
    '#FFFFFF',
    '#583D2B',
  ),
  'professional-slate': palette(
    '#293F51',
    '#344859',
    '#3D5362',
    '#F4E5BB',
    '#BDD4DB',
    '#FFFFFF',
    '#314A5A',
  ),
};
