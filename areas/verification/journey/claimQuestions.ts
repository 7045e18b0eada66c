/*
 * Defines the questions about the person, and the empty answers they start from. The order of the
 * list is the order of the pages. Drafts store the page as an index into it, so moving or
 * inserting a question changes where a saved draft continues.
 */
import type { ClaimField, HumanVerificationClaims } from '@/contract/verification/records';

export interface ClaimQuestion {
  /**
   * The key of the answer in the claims.
   */
  field: ClaimField;
  title: string;
  guidance: string;
  /**
   * The country questions have none.
   */
  placeholder?: string;
  /** A text if undefined. */
  kind?: 'date' | 'country';
  isOptional?: boolean;
}

/** Each has its own page. */
export const claimQuestions: readonly ClaimQuestion[] = [
  {
    field: 'legalGivenNames',
    title: 'What is your Given Name (First Name)?',
    guidance:
      'Enter your given or first name exactly as it appears on your government identity document.',
    placeholder: 'Given Name (First Name)',
  },
  {
    field: 'legalSurname',
    title: 'What is your legal surname?',
    guidance: 'Use the same spelling and order shown on your identity document.',
    placeholder: 'Surname',
  },
  {
    field: 'otherNames',
    title: 'Do you have other legal names?',
    guidance: 'Middle names or other names printed on the document. You can skip this question.',
    placeholder: 'Other names',
    isOptional: true,
  },
  {
    field: 'dateOfBirth',
    title: 'What is your date of birth?',
    guidance: 'Select your date of birth exactly as recorded on your government identity document.',
    placeholder: 'Select date of birth',
    kind: 'date',
  },
  {
    field: 'nationalityCode',
    title: 'What is your nationality?',
    guidance: 'Choose the country printed on your document. You can search for its code, too.',
    kind: 'country',
  },
  {
    field: 'countryOfResidenceCode',
    title: 'Which country do you live in?',
    guidance: 'Your residence GPS evidence will be requested later.',
    kind: 'country',
  },
  {
    field: 'sexAsRecordedOnDocument',
    title: 'What sex is recorded on your identity document?',
    guidance:
      'Enter this exactly as it appears on the government identity evidence you will provide.',
    placeholder: 'As recorded on document',
  },
];

/**
 * An index, not a count: seven questions give 6. Stepping back from the review page leads there.
 */
export const lastQuestion = claimQuestions.length - 1;

/**
 * The first state of each journey shares this object, so copy it instead of changing it. Drafts
 * are laid over it, which fills in fields that a draft lacks.
 */
export const emptyClaims: HumanVerificationClaims = {
  legalGivenNames: '',
  legalSurname: '',
  otherNames: '',
  dateOfBirth: '',
  nationalityCode: '',
  countryOfResidenceCode: '',
  sexAsRecordedOnDocument: '',
};
