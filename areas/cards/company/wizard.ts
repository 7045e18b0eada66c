/*
 * Decides whether a step of the card wizard may be left, and adds two small list helpers.
 * refusalOf walks the step's row in checks and gives the message of the first check that fails, so
 * the order within a row decides what is said when several things are wrong. Nothing is stored
 * here: the answer depends on the details passed in.
 */
import { type BcgBusinessDetails, serviceLines, validateCardContact } from './details';
import { createStructuredBusinessCard } from './structuredCard';

export const wizardSteps = ['identity', 'contact', 'back', 'colour', 'review'] as const;
export type WizardStep = (typeof wizardSteps)[number];

/**
 * Builds the whole card just to see whether that throws, and drops the result. A throw for
 * whatever reason counts as a refusal, so the person reads the step's message and not the error's.
 */
const isRefused = (details: BcgBusinessDetails): boolean => {
  try {
    createStructuredBusinessCard(details);
    return false;
  } catch {
    return true;
  }
};

/**
 * Blank counts as missing: a name of two spaces trims to an empty string.
 */
const lacksIdentity = ({ company, name, position }: BcgBusinessDetails) =>
  [company, name, position].some((value) => !value.trim());

const lacksContact = ({ email, phone }: BcgBusinessDetails) => !email.trim() && !phone.trim();

type Check = [isWrong: (details: BcgBusinessDetails) => boolean, message: string];

/** What keeps the person on a step, in the order in which it is said. */
const checks: Record<WizardStep, Check[]> = {
  identity: [[lacksIdentity, 'Enter your company, name and position before continuing.']],
  contact: [
    [lacksContact, 'Add at least one contact method: email or phone.'],
    [
      ({ phone, email, website }) =>
        !Object.entries({ phone, email, website }).every(([kind, value]) =>
          validateCardContact(kind, value),
        ),
      'Check phone, email and website formats before continuing.',
    ],
  ],
  back: [
    [
      (details) => serviceLines(details).length > 6,
      'The back allows a maximum of six service lines.',
    ],
    [isRefused, 'Check the number of visible card fields.'],
  ],
  colour: [[isRefused, 'Enter valid colours for this arrangement.']],
  review: [
    [lacksIdentity, 'Company, person’s name and position are required.'],
    [lacksContact, 'Enter at least one contact method: email or phone.'],
    [(details) => serviceLines(details).length > 6, 'Use at most six services on the back.'],
  ],
};

/** Why a step can't be left yet, or "". */
export const refusalOf = (step: WizardStep, details: BcgBusinessDetails): string =>
  checks[step].find(([isWrong]) => isWrong(details))?.[1] ?? '';

/**
 * Its length caps resizeColours: a count of 7 still gives five colours. With a count of 3,
 * ['#111111', ''] becomes '#111111', '#EDBD69', '#4D879D'.
 */
const colourOfPlace = ['#7C9AAE', '#EDBD69', '#4D879D', '#4B5B75', '#E9DDCB'];

/** As many colours as wanted: the first ones stay, missing and empty ones are filled up. */
export const resizeColours = (colours: string[], count: number): string[] =>
  colourOfPlace.slice(0, count).map((usual, place) => colours[place] || usual);

export const toggled = <Item>(items: Item[], item: Item): Item[] =>
  items.includes(item) ? items.filter((other) => other !== item) : [...items, item];
