/*
 * Describes the business registration as a list of sections and works out what a given form still
 * lacks. Fields carry functions of the form, so what is asked and offered follows from earlier
 * answers, such as the entity, the industry or the address switch. `missingForSection` checks one
 * section: uploaded papers for the evidence section, field values for the others. `nameOfItem`
 * turns its results into words for people, and `completedSections` counts the sections for which
 * it finds nothing. Nothing is stored here; form and evidence are passed in on each call.
 */
import { REGISTRATION_COUNTRIES } from '../countries';
import { type FormData, type FormField, missingFields, textField } from './forms';
import { AUTHORITY, ENTITIES, INDUSTRIES, INFORMAL, OTHER, ROLES } from './registrationChoices';

export { textField };

/** What a business registration asks, by the key of each field. */
export type RegistrationFormData = FormData;

/**
 * A field's `choices` is a function of the form; this one suits lists that don't depend on it.
 */
const chooseFrom = (values: readonly string[]) => () => choicesOf(values);
/**
 * The label is also the stored value, so rewording an entry changes what new forms hold, and forms
 * saved with the old words no longer match a choice.
 */
const choicesOf = (values: readonly string[]) => values.map((value) => ({ value, label: value }));

/**
 * `more` is spread last, so it adds to or overrides what the helper sets.
 */
const text = (key: string, label: string, limit = 180, more: Partial<FormField> = {}) =>
  ({ key, label, kind: 'text', limit, ...more }) satisfies FormField;
const long = (key: string, label: string, limit: number, more: Partial<FormField> = {}) =>
  ({ key, label, kind: 'long', limit, ...more }) satisfies FormField;

const required = { isRequired: true };
/**
 * The fields with this hint have a limit of 10, the length of the pattern.
 */
const isDate = { placeholder: 'YYYY-MM-DD' };

/** Whether the business stands in a register, which has papers to show. */
export function registered(form: RegistrationFormData): boolean {
  // No answer counts as not registered, so an empty form isn't asked for register details yet.
  // "Partnership" gives true, and so does OTHER: an entity in the applicant's own words still
  // needs an authority and a number.
  const entity = textField(form, 'entity');
  return entity !== '' && entity !== INFORMAL;
}

/**
 * Required and shown go together: a hidden field isn't reported as missing, so an informal
 * business can complete the first section without a registration number.
 */
const ifRegistered = { ...required, isShown: registered };
/**
 * `key` is the choice field to watch, not the field that receives these settings: `customEntity`
 * watches `entity`.
 */
const ifOther = (key: string) => ({
  ...required,
  isShown: (form: FormData) => textField(form, key) === OTHER,
});

const categoriesOf = (form: FormData): readonly string[] => {
  // The industry comes from form data and may be any text. `Object.hasOwn` keeps inherited names
  // out: "toString" gives an empty list, not a function.
  const industry = textField(form, 'industry');
  return Object.hasOwn(INDUSTRIES, industry) ? (INDUSTRIES[industry] ?? []) : [];
};

/**
 * `Icon` is a parameter so that the literal names survive in the type of `SECTIONS`; a plain
 * string type here would lose them.
 */
interface Section<Icon> {
  title: string;
  detail: string;
  icon: Icon;
  /** Above the fields. */
  note?: string;
  fields: readonly FormField[];
}

/** Keeps the icons' names, which the app checks. */
const sections = <Icon extends string>(list: readonly Section<Icon>[]) => list;

/** The last one is the review of the others. */
export const SECTIONS = sections([
  {
    title: 'Business identity',
    detail: 'Legal identity and jurisdiction',
    icon: 'business-outline',
    fields: [
      text('legalName', 'Legal business name', 180, required),
      text('tradingName', 'Trading / brand name'),
      {
        key: 'entity',
        label: 'Legal entity type',
        kind: 'choice',
        choices: chooseFrom(ENTITIES),
        ...required,
      },
      text('customEntity', 'Specify legal entity', 180, ifOther('entity')),
      {
        key: 'country',
        label: 'Country of registration',
        kind: 'choice',
        // Countries come as finished choices with labels of their own, so they don't go through
        // `choicesOf`.
        choices: () => REGISTRATION_COUNTRIES,
        ...required,
      },
      text('region', 'Registration state / region'),
      text('authority', 'Registration authority', 180, ifRegistered),
      text('regNumber', 'Registration number', 80, ifRegistered),
      text('incorporated', 'Incorporation date', 10, { ...ifRegistered, ...isDate }),
      text('established', 'Business establishment date', 10, isDate),
    ],
  },
  {
    title: 'Classification',
    detail: 'Industries and business activities',
    icon: 'layers-outline',
    fields: [
      {
        key: 'industry',
        label: 'Industry',
        kind: 'choice',
        choices: chooseFrom(Object.keys(INDUSTRIES)),
        resets: { category: '', customCategory: '', activities: [] },
        ...required,
      },
      {
        key: 'category',
        label: 'Primary business category',
        kind: 'choice',
        // OTHER is added even when the industry has no categories, so this required field can
        // still be answered. The list depends on the industry, which is why that field names this
        // one in its `resets`: an old category would belong to another list.
        choices: (form) => choicesOf([...categoriesOf(form), OTHER]),
        ...required,
      },
      text('customCategory', 'Your business category', 180, ifOther('category')),
      {
        key: 'activities',
        label: 'Additional activities — select all that apply.',
        kind: 'several',
        // The primary category is left out, as it would otherwise be offered a second time as an
        // additional activity.
        choices: (form) =>
          choicesOf(categoriesOf(form).filter((one) => one !== textField(form, 'category'))),
      },
      long('otherActivities', 'Other activities / specializations', 3000),
      long('description', 'Business overview', 4000),
    ],
  },
  {
    title: 'Contact & locations',
    detail: 'Official communication and offices',
    icon: 'location-outline',
    fields: [
      text('email', 'Official business email', 254, {
        ...required,
        input: 'email',
        isValid: (email) => /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email),
      }),
      text('phone', 'Official telephone', 80, { ...required, input: 'phone' }),
      text('website', 'Website', 500, { input: 'url' }),
      long('address', 'Registered / principal office address', 1000, required),
      text('city', 'City / town', 180, required),
      text('state', 'State / province', 180, required),
      { key: 'sameAddress', label: 'Operational address is the same', kind: 'switch' },
      long('operationAddress', 'Operational address', 1000, {
        ...required,
        // A switch nobody has touched has no value, which counts as a different address: the
        // operational address is asked for until the switch is exactly true.
        isShown: ({ sameAddress }) => sameAddress !== true,
      }),
      long('branches', 'Branch locations', 4000),
      long('coverage', 'Service areas / geographical coverage', 3000),
    ],
  },
  {
    title: 'Authority & governance',
    detail: 'Your role and company structure',
    icon: 'people-outline',
    note: 'Your Orvanta identity does not automatically establish ownership or permission to act.',
    fields: [
      {
        key: 'role',
        label: 'Your relationship to the business',
        kind: 'choice',
        choices: chooseFrom(ROLES),
        ...required,
      },
      text('jobTitle', 'Position / job title'),
      {
        key: 'authorityBasis',
        label: 'Basis of authority',
        kind: 'choice',
        choices: chooseFrom(AUTHORITY),
        ...required,
      },
      long('authorityDetails', 'Explain your authority', 4000, required),
      long('owners', 'Owners / partners / shareholders, where applicable', 4000),
      long('directors', 'Directors / management, where applicable', 4000),
    ],
  },
  {
    title: 'Legal & regulatory',
    detail: 'Tax, licences and corporate history',
    icon: 'shield-checkmark-outline',
    note: 'Supply information applicable to your entity and jurisdiction. Country-specific verification rules will be determined by CC.',
    fields: [
      text('tax', 'Tax identification number'),
      text('regulator', 'Regulatory authority'),
      long('licences', 'Operating licences / permits', 4000),
      long('previousNames', 'Previous legal names', 3000),
      long('affiliates', 'Parent companies, subsidiaries and affiliates', 4000),
    ],
  },
  {
    title: 'Evidence room',
    detail: 'Private documents and company pictures',
    icon: 'folder-open-outline',
    note: 'Private evidence is not published. A received file is not a verified document. Use PDF, JPEG, PNG or WebP, up to 10 MiB each.',
    fields: [],
  },
  {
    title: 'Declarations',
    detail: 'Accuracy and authority',
    icon: 'document-text-outline',
    note: 'I declare that the information supplied is accurate and that I have a legitimate basis to apply on behalf of the business. I understand that evidence must be reviewed by Ridaviv Ozozaz before business approval.',
    fields: [
      { key: 'declaration', label: 'I confirm this declaration', kind: 'switch', ...required },
    ],
  },
  {
    title: 'Review application',
    detail: 'Check readiness before submission',
    icon: 'checkmark-done-outline',
    fields: [],
  },
]);

/**
 * These two are positions in `SECTIONS`, counted from 0. Adding, removing or moving a section
 * before them means changing them too, or the papers would be checked for the wrong section.
 */
export const evidenceSection = 5;
export const reviewSection = 7;

/** Kinds of papers that prove a registration. */
export const EVIDENCE_SLOTS = [
  { key: 'legal', title: 'Company registration documents' },
  { key: 'authority', title: 'Authority to act' },
  { key: 'tax', title: 'Tax documents' },
  { key: 'licence', title: 'Operating licences' },
  { key: 'address', title: 'Proof of address' },
  { key: 'premises', title: 'Company premises photographs' },
  { key: 'other', title: 'Other supporting evidence' },
] as const;

/**
 * The keys have to match `EVIDENCE_SLOTS`, from which `nameOfItem` takes the titles. An informal
 * business has no register papers, so "legal" is left out.
 */
export const requiredEvidence = (form: RegistrationFormData): string[] =>
  registered(form) ? ['legal', 'authority', 'address'] : ['authority', 'address'];

/**
 * Just the two properties the check reads, so stored evidence fits without conversion.
 */
interface GivenEvidence {
  slot: string;
  upload_state: string;
}

/** Whether the server has a file of the kind. It keeps this state through corrections. */
const hasEvidence = (evidence: readonly GivenEvidence[], slot: string): boolean =>
  evidence.some((one) => one.slot === slot && one.upload_state === 'received_unreviewed');

/** What a section still lacks, by the keys of its fields and papers. */
export function missingForSection(
  index: number,
  form: RegistrationFormData,
  evidence: readonly GivenEvidence[],
): string[] {
  // The evidence section has no fields; without this branch it would count as complete with no
  // file at all.
  if (index === evidenceSection) {
    return requiredEvidence(form).filter((slot) => !hasEvidence(evidence, slot));
  }
  // An index outside the list yields no fields and so nothing missing, the same answer as for a
  // complete section.
  return missingFields(SECTIONS[index]?.fields ?? [], form);
}

/** How people know what `missingForSection` has found. */
export function nameOfItem(index: number, item: string): string {
  // An item is a bare key for an empty field, or "valid " and the key for a value that fails its
  // check. "valid email" becomes "Official business email (not valid)", "email" just the label.
  const key = item.replace(/^valid /, '');
  if (index === evidenceSection) {
    // An unknown key is shown as it is.
    return EVIDENCE_SLOTS.find((slot) => slot.key === key)?.title ?? key;
  }
  const label = SECTIONS[index]?.fields?.find((field) => field.key === key)?.label ?? key;
  return item === key ? label : `${label} (not valid)`;
}

/**
 * The review is last, so its index, 7, is also the number of sections before it.
 */
export const checklistLength = reviewSection;

/**
 * The slice starts at 0, so the index in the filter is the section's own index, on which the
 * evidence check relies. The result runs from 0 to `checklistLength`, and a form that is ready to
 * submit reaches the latter.
 */
export const completedSections = (
  form: RegistrationFormData,
  evidence: readonly GivenEvidence[],
): number =>
  SECTIONS.slice(0, checklistLength).filter(
    (_section, index) => missingForSection(index, form, evidence).length === 0,
  ).length;
