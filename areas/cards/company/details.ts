/** What a company's card is built from. */
export interface BcgBusinessDetails {
  company: string;
  name: string;
  position: string;
  email: string;
  website: string;
  phone: string;
  registration: string;
  /** One per line. */
  services: string;
  slogan: string;
  companyPlacement: CompanyPlacement;
  colourArrangement: 'solid' | 'gradient' | 'mixed' | 'sectional';
  /** One to five. */
  colours: string[];
  sloganFont: string;
  sloganSize: number;
  identityType: 'business' | 'professional' | 'personal';
  hiddenFields: HideableField[];
  extraFields: BcgAdditionalField[];
}

export type CompanyPlacement = 'same-row' | 'under-logo' | 'left' | 'center' | 'right';
export type HideableField = 'registration' | 'phone' | 'email' | 'website';

export const frontKinds = ['phone', 'email', 'website', 'address', 'social'] as const;
export const backKinds = ['qualifications', 'expertise', 'description', 'custom'] as const;

/** One more line of information, on the side that its kind belongs to. */
export interface BcgAdditionalField {
  id: string;
  kind: (typeof frontKinds)[number] | (typeof backKinds)[number];
  /** Printed before the value on the back. */
  label: string;
  value: string;
  visible: boolean;
  icon: keyof typeof fieldSymbols;
}

/** Printed before the value on the front. */
export const fieldSymbols = {
  none: '',
  phone: '☎ ',
  mail: '✉ ',
  globe: '⌘ ',
  pin: '⌖ ',
  star: '★ ',
};

export const mostExtraFields = 12;

export const BCG_DEFAULT_BUSINESS_DETAILS: BcgBusinessDetails = {
  company: '',
  name: '',
  position: '',
  email: '',
  website: '',
  phone: '',
  registration: '',
  services: '',
  slogan: '',
  companyPlacement: 'same-row',
  colourArrangement: 'solid',
  colours: ['#102B48', '#E9BB68'],
  sloganFont: 'Share',
  sloganSize: 22,
  identityType: 'business',
  hiddenFields: [],
  extraFields: [],
};

export const serviceLines = ({ services }: BcgBusinessDetails): string[] =>
  services
    .split(/\r?\n/)
    .map((line) => line.trim())
    .filter(Boolean);

export const emailForm = /^[^\s@]+@[^\s@]+\.[^\s@]+$/;
export const phoneForm = /^\+?[\d ()-]{7,25}$/;

const contactForms: Record<string, RegExp> = {
  email: emailForm,
  phone: phoneForm,
  website: /^(https?:\/\/)?[a-z\d-]+(\.[a-z\d-]+)+(\/\S*)?$/i,
};

/** Whether a contact looks like one of its kind. None at all is fine. */
export function validateCardContact(kind: string, value: string): boolean {
  const contact = value.trim();
  return !contact || (contactForms[kind]?.test(contact) ?? contact.length <= 300);
}
